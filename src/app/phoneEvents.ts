import { watch } from 'vue'
import { onAppLink, onAppVisibility, onBackKey } from '@/platform/app'
import { getPushClientId, listenForPush, setBadge, showNotification, type PushMessage } from '@/platform/push'
import { isPhone } from '@/platform/result'
import { startDrafts } from '@/components/form/useDraft'
import { askToLeave } from '@/components/form/useLeaveQuestion'
import { getNowDay } from '@/core/date'
import {
  formatPath,
  goBack,
  HOME,
  isFormOpen,
  LOGIN,
  openPath,
  parsePath,
  showAgain,
  topScreen,
} from '@/core/navigation'
import { followNotification, leaveVisit, resumePush } from '@/areas/messages/flows/task'
import { session } from '@/core/session'
import { parseJsonSafe } from '@/core/text'
import { refreshUnread } from '@/areas/messages/flows/unread'

/** A message as the notification that announces it. */
function notificationOf({ title, content, payload }: PushMessage): Required<PushMessage> {
  const about = parseJsonSafe<PushMessage>(payload, {})
  return {
    title: title || about.title || '您有一条新消息',
    content: content || about.content || '请点击查看详情',
    payload: payload ?? {},
  }
}

function toFront(): void {
  setBadge(0)
  void resumePush()
}

let day = getNowDay()
/** What the screen on top says of "today" and "yesterday" is out of date in the morning. */
function followDay(): void {
  if (day === getNowDay()) return
  day = getNowDay()
  showAgain()
}

async function followLink(path: string): Promise<void> {
  const place = parsePath(path)
  const isOnTop = place && topScreen.value && formatPath(place) === formatPath(topScreen.value)
  // What the login leads to, such as the notice of maintenance, would show as the app's own what the link says.
  const isStep = place?.route.startsWith('pages/login/') && place.route !== LOGIN
  if (!path || isOnTop || isStep) return
  const closesAll = session.isGuest() || place?.route === HOME || place?.route === LOGIN
  if (closesAll && isFormOpen() && !(await askToLeave())) return
  leaveVisit()
  openPath(path)
}

/** Nobody is asked for notifications, and no push service hears of the phone, before somebody works with the app. */
async function awaitMessages(): Promise<void> {
  void getPushClientId()
  const { checkNotifyPermission } = await import('@/areas/messages/flows/notificationPrompt')
  await checkNotifyPermission()
}

/** Connects the phone's own events with the app; called once the first screen is there. */
export function startPhoneEvents(): void {
  onBackKey(goBack)
  onAppLink(followLink)
  onAppVisibility(visible => {
    if (!visible) return
    toFront()
    followDay()
    void refreshUnread()
  })
  listenForPush({
    click(payload) {
      setBadge(0)
      followNotification(payload)
    },
    receive(message) {
      void showNotification(notificationOf(message))
      void refreshUnread()
    },
  })
  toFront()
  if (!isPhone) return
  startDrafts()
  const isAtWork = () => session.isSignedIn.value && !session.isGuest()
  watch(isAtWork, isNow => isNow && void awaitMessages(), { immediate: true })
}
