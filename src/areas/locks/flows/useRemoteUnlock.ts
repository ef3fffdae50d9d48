import { ref } from 'vue'
import { usePoll } from '@/components/common/usePoll'
import { confirm } from '@/components/overlay/dialogs'
import { toast } from '@/core/feedback'
import { answerOf, okReply } from '@/core/request'
import { getRemoteUnlockResult, remoteOpenDoorLock, type DoorLockView } from '../api/locks'
import type { LockLink } from '../bluetooth/useLockLink'
import { LockNetwork } from '../codes'
import { flagsOf, REMOTE_UNLOCK_TIME } from '../rules/locks'

const ASKS_EVERY = 10_000

/** Until when each 4G lock is waited for, also once its screen has closed. */
const awaited = new Map<string, number>()

/** Opens a door from afar. A 4G lock does so when it next wakes, and is waited for. */
export function useRemoteUnlock(onOpened: () => void) {
  const poll = usePoll()
  /** Until when the lock is waited for; 0 while it isn't. */
  const deadline = ref(0)
  const showsWait = ref(false)

  async function waitFor(id: string, expiry: number): Promise<void> {
    deadline.value = expiry
    awaited.set(id, expiry)
    const left = Math.max(expiry - Date.now(), 1)
    const end = await poll.run({
      ask: async () => (await okReply(getRemoteUnlockResult({ id })))?.data ?? false,
      until: isOpen => isOpen || Date.now() >= expiry,
      first: left % ASKS_EVERY || ASKS_EVERY,
      every: ASKS_EVERY,
    })
    if (end.how === 'stopped') return
    awaited.delete(id)
    deadline.value = 0
    showsWait.value = false
    toast(end.value ? '开锁成功' : '远程开锁超时')
    if (end.value) onOpened()
  }

  async function unlock(lock: DoorLockView, link: LockLink): Promise<void> {
    if (deadline.value) return void (showsWait.value = true)
    let isSent = false
    async function submit() {
      if (flagsOf(lock).isRemoteUnlockOn !== 1) toast('远程开锁方式已禁用！请先在设置中打开远程开锁开关')
      else {
        link.release()
        isSent = !!(await okReply(remoteOpenDoorLock({ id: lock.id })))
      }
      return true
    }
    await confirm({ title: '确定远程开锁吗？', icon: 'warning', tips: '门将被打开，请先确认门口人员的身份', submit })
    if (!isSent) return
    if (lock.type === LockNetwork.fourG) {
      showsWait.value = true
      return void waitFor(lock.id, Date.now() + REMOTE_UNLOCK_TIME)
    }
    toast('开锁成功', 4000)
    onOpened()
  }

  /** Takes up the wait for an opening that was asked for before this screen, unless the door has opened meanwhile. */
  async function resume({ id }: DoorLockView): Promise<void> {
    const expiry = awaited.get(id) ?? 0
    if (expiry <= Date.now() || deadline.value) return
    if ((await answerOf(getRemoteUnlockResult({ id })))?.data) awaited.delete(id)
    else if (!deadline.value) await waitFor(id, expiry)
  }

  return { deadline, showsWait, unlock, resume }
}
