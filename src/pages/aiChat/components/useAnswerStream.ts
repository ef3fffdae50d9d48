import { onScopeDispose } from 'vue'
import type { AnswerPiece } from '@/areas/office/api/assistant'
import { buildSettings } from '@/core/settings'
import { newUniqueId, parseJsonSafe } from '@/core/text'

const FIRST_PAUSE = 500
const LONGEST_PAUSE = 15_000

/** The connection over which answers come. It is made anew whenever it breaks, for as long as the screen lives. */
export function useAnswerStream(onPiece: (piece: AnswerPiece) => void, onLost: () => void) {
  const sessionId = newUniqueId()
  const address = new URL(`${buildSettings.assistantUrl}/ws/${sessionId}`, location.href)
  // Only a host that is itself without TLS, such as the local back end, gets a plain socket.
  address.protocol = address.protocol === 'http:' ? 'ws:' : 'wss:'
  let socket: WebSocket
  let timer: ReturnType<typeof setTimeout> | undefined
  let pause = FIRST_PAUSE

  function connect(): void {
    socket = new WebSocket(address)
    socket.onopen = () => (pause = FIRST_PAUSE)
    socket.onmessage = ({ data }) => onPiece(parseJsonSafe<AnswerPiece | null>(String(data), null) ?? {})
    socket.onclose = () => {
      onLost()
      timer = setTimeout(connect, pause)
      pause = Math.min(pause * 2, LONGEST_PAUSE)
    }
  }

  connect()
  onScopeDispose(() => {
    clearTimeout(timer)
    socket.onclose = null
    socket.close()
  })

  const isOpen = () => socket.readyState === WebSocket.OPEN
  return {
    sessionId,
    isOpen,
    stop: (traceId: string) => isOpen() && socket.send(JSON.stringify({ action: 'stopOutput', traceId })),
  }
}
