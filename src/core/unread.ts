import { ref } from 'vue'
import { getNotReadStat } from '@/api/message'
import { inBackground } from './background'
import { session } from './session'

/** Messages that the user hasn't read yet; the tab bar shows a dot for them. */
export const unreadCount = ref(0)

export async function refreshUnread(): Promise<void> {
  if (!session.isSignedIn.value) return
  const reply = await inBackground(getNotReadStat())
  if (reply) unreadCount.value = reply.data ?? 0
}
