import { isRoute, relaunch, useScreen } from '@/core/navigation'
import { readPushMessage } from '../api'

const MESSAGES = 'pages/message/index'

/** For a screen that takes `FromMessage`: marks the message as read, and leads back to the message centre after a push. */
export function useMessageEntry(): void {
  const { query, onBack } = useScreen()
  // The screen opens whether or not this works.
  if (query.msgId) readPushMessage({ id: query.msgId }, { silent: true }).catch(() => {})
  onBack(() => {
    if (query.source !== 'pushMsg' || !isRoute(MESSAGES)) return false
    relaunch(MESSAGES, { type: query.pushMsgType })
    return true
  })
}
