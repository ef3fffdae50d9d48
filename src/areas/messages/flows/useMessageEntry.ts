import { HOME, relaunch, screens, useScreen, useScreenContext } from '@/core/navigation'
import { readPushMessage } from '../api'

const MESSAGES = 'pages/message/index'

/** For a screen that takes `FromMessage`: marks the message as read, and leads back to the message centre after a push,
 * unless the user was at work on another screen. */
export function useMessageEntry(backAfterPush?: () => void): void {
  const { query, onBack } = useScreen()
  const { entry } = useScreenContext()!
  // The screen opens whether or not this works.
  if (query.msgId) readPushMessage({ id: query.msgId }, { silent: true }).catch(() => {})
  onBack(() => {
    const below = screens[screens.indexOf(entry) - 1]
    // Along a trail of related records the last of them comes first.
    if (entry.trail || (below && below.route !== HOME) || query.source !== 'pushMsg') return false
    if (backAfterPush) backAfterPush()
    else relaunch(MESSAGES, { type: query.pushMsgType })
    return true
  })
}
