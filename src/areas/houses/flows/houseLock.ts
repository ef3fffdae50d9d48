import { lazy } from '@/components/common/lazy'
import { LockType } from '../codes'
import { housePubLock } from '../api/houses'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { confirm, openPopup } from '@/components/overlay/dialogs'

const LockPopup = lazy(() => import('../components/LockPopup.vue'))

/** Takes a house or room off the market, after asking why and for how long. True once it is locked. */
export const lockHouse = async (house: { houseId: string; name: string }): Promise<boolean> =>
  (await openPopup(LockPopup, house)) !== undefined

/** Asks, and lets it be rented again. True once it is unlocked. */
export const unlockHouse = ({ houseId, name }: { houseId: string; name: string }): Promise<boolean> =>
  confirm({
    title: '确定要解锁该房源吗？',
    tips: name,
    async submit() {
      const reply = await okReply(housePubLock({ houseId, lockedType: LockType.unlocked }))
      if (reply) toast('解锁成功')
      return reply !== undefined
    },
  })
