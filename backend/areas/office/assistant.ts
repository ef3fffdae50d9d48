/*
 * Plays an assistant that types out a prepared answer piece by piece. The client's WebSocket is
 * stored under the tail of its path, and a question sent over HTTP finds that socket by its access
 * token, so tail and token must be equal. The request returns a trace id at once, while a timer
 * keeps sending pieces over the socket. The same id lets the user stop that one answer.
 */
import type { WebSocket } from 'ws'
import { askAssistant, type AnswerPiece } from '@/areas/office/api/assistant'
import { parseJsonSafe } from '@/core/text'
import { withRight } from '../../checks'
import { answer, fail, type SocketHandlers } from '../../context'

const PACE = 60
const PIECE = 2
/** Characters of context that the service takes. */
const LONGEST_CONTEXT = 2000

const answerTo = (question: string) =>
  `这是本地后台的示例回答，没有连接真正的智能服务。您的问题是：“${question.slice(0, 100)}”。` +
  '连接正式服务后，回答会像这样逐字出现；想中途结束可以点“停止输出”，想换个问题可以点“新话题”。'

/** Sends the text in pieces, until it is all sent, the user stops it or the connection ends. */
function stream(socket: WebSocket, traceId: string, bizMark: string, text: string): void {
  // Spreading splits by code point, so an emoji made of two UTF-16 units isn't cut in half between
  // two pieces.
  const characters = [...text]
  const timer = setInterval(() => {
    // The splice for `data` runs before `isDone` looks at what is left. Five characters go out as
    // 2, 2 and 1, and the third piece carries isDone 1.
    const piece: AnswerPiece = {
      bizMark,
      data: characters.splice(0, PIECE).join(''),
      isDone: characters.length ? 0 : 1,
    }
    socket.send(JSON.stringify(piece))
    if (piece.isDone) end()
  }, PACE)
  function hear(data: Buffer): void {
    const message = parseJsonSafe<{ action?: string; traceId?: string } | null>(data.toString(), null)
    if (message?.action === 'stopOutput' && message.traceId === traceId) end()
  }
  // The socket outlives an answer, so both listeners must go; otherwise each further question
  // would leave another pair on it.
  function end(): void {
    clearInterval(timer)
    socket.off('message', hear).off('close', end)
  }
  socket.on('message', hear).on('close', end)
}

export const assistantSockets: SocketHandlers = {
  '/ws/'(socket, { store, tail }) {
    store.assistantChats.set(tail, socket)
    socket.on('error', () => socket.terminate())
    // After a reconnect with the same tail the map holds the newer socket, which the late close of
    // the older one must not delete.
    socket.on('close', () => store.assistantChats.get(tail) === socket && store.assistantChats.delete(tail))
  },
}

export const assistantHandlers = withRight('mk_aiChat_ck', [
  answer(askAssistant, ({ bizMark, accessToken, messageList }, { store }) => {
    const socket = store.assistantChats.get(accessToken) ?? fail('会话已断开，请稍后再试')
    const question = messageList.at(-1)?.content || fail('请输入')
    const traceId = store.newId()
    stream(socket, traceId, bizMark, answerTo(question))
    const length = messageList.reduce((sum, { content }) => sum + content.length, 0)
    return { traceId, isMaxTokensLimit: length > LONGEST_CONTEXT ? 1 : 0 }
  }),
])
