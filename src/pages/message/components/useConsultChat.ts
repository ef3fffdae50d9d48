/*
 * Runs one chat with polling. `load` gets the two users, then the latest messages, and then starts
 * a poll for news; a pull gets older ones. These replies go through `take`, which widens the known
 * span of times and joins the messages to those shown. The span's ends are what the next requests
 * start from: `latest` for the poll, `oldest` for the history. The users come first because
 * `userId` prefers the receiver's id to the one in the route.
 */
import { nextTick, reactive, shallowRef } from 'vue'
import {
  getConsultUsers,
  pollConsultMessages,
  sendConsultMessage,
  viewConsultMessages,
  type ConsultMessage,
  type ConsultUser,
} from '@/areas/messages/api'
import { CONSULT_PAGE, joinMessages, toChatMessages, type ChatMessage } from '@/areas/messages/rules/consult'
import { usePoll } from '@/components/common/usePoll'
import { useSubmit } from '@/components/form/useSubmit'
import { useScreen, useScreenContext } from '@/core/navigation'
import { okReply } from '@/core/request'

const POLL_EVERY = 2000

/** One conversation: its latest messages, older ones on a pull, and new ones for as long as the screen is on top. */
export function useConsultChat() {
  const { query, onPullDown } = useScreen<'pages/message/tamsinRentConsultChat'>()
  const screen = useScreenContext()!
  const poll = usePoll()
  const messages = shallowRef<ChatMessage[]>([])
  const chat = reactive({
    messages,
    state: 'loading' as 'loading' | 'failed' | 'shown',
    hasMoreHistory: true,
    currentUser: {} as ConsultUser,
    receiverUser: {} as ConsultUser,
    input: '',
  })
  const userId = () => chat.receiverUser.id || query.userId
  /** The times of the first and last message handed out by the back end, hidden ones included; never the phone's. */
  let oldest: number | undefined
  let latest: number | undefined

  // With a span from 100 to 200, messages of 90 and 250 widen it to 90 and 250. A message without
  // a time doesn't move the span but is still joined.
  function take(received: ConsultMessage[]): void {
    for (const { createTime } of received) {
      if (!createTime) continue
      if (!oldest || createTime < oldest) oldest = createTime
      if (!latest || createTime > latest) latest = createTime
    }
    messages.value = joinMessages(messages.value, toChatMessages(received))
  }

  async function scrollToEnd(): Promise<void> {
    // The new messages must be rendered first, or the height would be that of the old content.
    await nextTick()
    screen.scroller?.scrollTo({ top: screen.scroller.scrollHeight })
  }

  async function load(): Promise<void> {
    chat.state = 'loading'
    const users = await okReply(getConsultUsers({ id: query.id }, { silent: true }))
    chat.currentUser = users?.data?.currentUser ?? {}
    chat.receiverUser = users?.data?.receiverUser ?? {}
    const reply = await okReply(viewConsultMessages({ id: query.id, userId: userId() }))
    // Only the messages decide whether the chat is shown. If the users can't be fetched, they stay
    // empty and the id from the route is used.
    chat.state = reply ? 'shown' : 'failed'
    if (!reply) return
    take(reply.data ?? [])
    void scrollToEnd()
    void poll.run({ every: POLL_EVERY, ask: loadNews, until: () => false })
  }

  async function loadNews(): Promise<void> {
    const reply = await okReply(pollConsultMessages({ userId: userId(), createTime: latest }))
    // Scrolling only when the list has grown keeps a poll without news from pulling the user away
    // from older messages.
    const before = messages.value.length
    take(reply?.data ?? [])
    if (messages.value.length > before) await scrollToEnd()
  }

  onPullDown(async () => {
    if (!chat.hasMoreHistory || !oldest) return
    const reply = await okReply(viewConsultMessages({ id: query.id, userId: userId(), createTime: oldest }))
    const box = screen.scroller
    if (!reply || !box) return
    // What the user was reading stays where it is.
    const fromEnd = box.scrollHeight - box.scrollTop
    // Less than a full page means that the history has ended, and later pulls return at once.
    chat.hasMoreHistory = (reply.data?.length ?? 0) >= CONSULT_PAGE
    take(reply.data ?? [])
    await nextTick()
    // With a height of 1000 scrolled to 100, `fromEnd` is 900. If older messages add 600, the new
    // position is 1600 - 900 = 700.
    box.scrollTop = box.scrollHeight - fromEnd
  })

  const { busy: sending, submit: send } = useSubmit(async () => {
    const typed = chat.input
    const content = typed.trim()
    if (!content) return
    const message = { content, contentType: 'TEXT' } as const
    const before = new Set(messages.value)
    const reply = await okReply(sendConsultMessage({ ...message, receiverUser: userId(), createTime: Date.now() }))
    if (!reply) return
    // The poll's place stays: what the other side wrote just before is still to be fetched.
    const stored = reply.data?.id && reply.data.createTime ? reply.data : undefined
    // A reply without id and time can't be matched by them. So a message of the user's with the
    // same text that appeared during the request is taken for this one, and it isn't added twice.
    const isPolled =
      !stored && messages.value.some(one => !before.has(one) && one.from === 'me' && one.text === content)
    if (!isPolled)
      messages.value = joinMessages(messages.value, toChatMessages([{ ...stored, ...message, direction: 1 }]))
    // The user may have typed on meanwhile: after sending "Hello", "Hello there" leaves " there".
    // Text that no longer begins with what was sent is left alone.
    if (chat.input.startsWith(typed)) chat.input = chat.input.slice(typed.length)
    await scrollToEnd()
  })

  void load()
  return { chat, sending, send, load }
}
