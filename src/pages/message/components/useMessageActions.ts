/*
 * Keeps which messages are selected, and marks them read or deletes them. The one piece of state
 * is `chosen`: undefined outside selecting, a list of ids, or 'all' for whatever matches the
 * criteria; the count and the check state are derived from it. Requests go through `run`, which on
 * success shows a toast, ends the selecting and reloads, and on failure leaves the selection for
 * another try.
 */
import { computed, reactive, ref } from 'vue'
import {
  batchDeletePushMessages,
  batchReadPushMessages,
  deleteAllPushMessages,
  readAllPushMessages,
  type MessageFilter,
  type PushMessage,
} from '@/areas/messages/api'
import type { PagedList } from '@/components/list/usePagedList'
import { confirm } from '@/components/overlay/dialogs'
import { useStepBack } from '@/components/overlay/useStepBack'
import type { CheckState } from '@/components/pickers/checked'
import { formatMoment } from '@/core/date'
import { toast, withLoading } from '@/core/feedback'
import { isOk, okReply, type Envelope } from '@/core/request'
import { openVibrate } from '@/platform/haptics'

async function deleteByIds(ids: string[]): Promise<boolean> {
  // A rejected request carries an envelope as well, so turning it into a value lets one check
  // cover both kinds of failure.
  const reply: Envelope = await batchDeletePushMessages(ids).catch((failure: Envelope) => failure)
  if (!isOk(reply)) toast((Number(reply.code) !== 500 && reply.msg) || '网络错误，请稍后再试')
  return isOk(reply)
}

/** Reading and deleting: one message, those that are ticked, or with "全选" all that match, loaded or not. */
export function useMessageActions(list: PagedList<PushMessage>, criteria: () => MessageFilter, reload: () => unknown) {
  /** Undefined while nothing is being selected. */
  const chosen = ref<string[] | 'all'>()
  // Built from the loaded rows, so an id whose row is gone drops out. For 'all' it covers just the
  // loaded part, which is why `count` takes the list's total then.
  const ids = computed(() =>
    list.rows.map(({ id }) => id).filter(id => chosen.value === 'all' || chosen.value?.includes(id)),
  )
  const count = computed(() => (chosen.value === 'all' ? list.total : ids.value.length))
  const has = ({ id }: PushMessage) => ids.value.includes(id)
  const cancel = () => void (chosen.value = undefined)
  useStepBack(computed({ get: () => chosen.value !== undefined, set: cancel }))

  async function run(request: Promise<unknown>, done = '操作成功'): Promise<boolean> {
    // Nothing is shown here on failure; `deleteByIds` has already given its own message.
    if (!(await request)) return false
    toast(done)
    cancel()
    void reload()
    return true
  }

  return reactive({
    isSelecting: computed(() => chosen.value !== undefined),
    count,
    state: computed((): CheckState => (!count.value ? 'none' : count.value === list.total ? 'all' : 'some')),
    has,
    cancel,
    begin({ id }: PushMessage) {
      openVibrate()
      // While a selection is open, another `begin` doesn't replace it.
      chosen.value ??= [id]
    },
    toggle(message: PushMessage) {
      // Taking one away from 'all' turns it into a list of loaded ids: with 20 rows loaded out of
      // 50, 19 stay chosen and the 30 others are no longer meant.
      chosen.value = has(message) ? ids.value.filter(id => id !== message.id) : [...ids.value, message.id]
    },
    toggleAll: () => void (chosen.value = count.value === list.total ? [] : 'all'),

    readOne: ({ id }: PushMessage) => run(withLoading(okReply(batchReadPushMessages([id])))),
    // For 'all' the criteria are sent in place of ids, so that messages not loaded yet are
    // included.
    readChosen: () =>
      run(
        withLoading(
          okReply(chosen.value === 'all' ? readAllPushMessages(criteria()) : batchReadPushMessages(ids.value)),
        ),
      ),
    deleteOne: ({ id, title, createTime }: PushMessage) =>
      confirm({
        title: '确定要删除这条消息吗？',
        tips: `${formatMoment(createTime)} ${title}`,
        danger: '删除',
        submit: () => run(deleteByIds([id])),
      }),
    deleteChosen: () =>
      confirm({
        title: `已选择${count.value}条消息，确定要删除吗`,
        danger: '删除',
        submit: () =>
          run(
            chosen.value === 'all' ? okReply(deleteAllPushMessages(criteria())) : deleteByIds(ids.value),
            '消息删除成功',
          ),
      }),
  })
}
