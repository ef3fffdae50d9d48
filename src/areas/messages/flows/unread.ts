import { ref } from 'vue'
import { getNotReadStat } from '../api'
import { inBackground } from '@/core/background'
import { session } from '@/core/session'

/** Messages that the user hasn't read yet; the tab bar shows a dot for them. */
export const unreadCount = ref(0)

let countedIn = 0

export async function refreshUnread(): Promise<void> {
  if (!session.isSignedIn.value || session.isGuest()) return
  if (countedIn !== session.number()) unreadCount.value = 0
  countedIn = session.number()
  const reply = await inBackground(getNotReadStat())
  if (reply) unreadCount.value = reply.data ?? 0
}
