/*
 * Opens a door for staff on a repair, cleaning or inspection errand. A configured decision tells
 * both whether this is offered at all and which ways the popup allows. `open` turns the target
 * into doors, lets the user choose a door and a way, and then shows a temporary password, unlocks
 * over Bluetooth, or says in a toast why neither is possible.
 */
import { computed } from 'vue'
import { Brand } from '@/areas/devices/rules/brands'
import { lazy } from '@/components/common/lazy'
import { useDecision } from '@/components/configured/useDecision'
import { openPopup } from '@/components/overlay/dialogs'
import { formatMoment } from '@/core/date'
import { toast, withLoading } from '@/core/feedback'
import { useLockLink } from '../bluetooth/useLockLink'
import { AccessPurpose, PwdType } from '../codes'
import { lockCan } from '../rules/abilities'
import { inspectionAccess, workOrderAccess } from '../rules/decisions'
import { doorsOf, type OpenLockDoorTarget } from '../rules/errands'
import { wholeAddress } from '../rules/locks'
import { MINI_PROGRAM_ONLY, showPassword, takeAccess, unlockOverBluetooth } from './unlock'

const OpenLockDoor = lazy(() => import('../components/OpenLockDoor.vue'))

export type Errand = 'repair' | 'cleaning' | 'inspection'

const purposes: Record<Errand, AccessPurpose> = {
  repair: AccessPurpose.repair,
  cleaning: AccessPurpose.cleaning,
  inspection: AccessPurpose.other,
}

/** Lets staff into a house in which they have work to do, where the company allows that. */
export function useDoorOpening(errand: Errand) {
  const isInspection = errand === 'inspection'
  // `undefined` means that the errand may not open doors; an empty list means that it may, but
  // with no way configured. `isOffered` rests on that difference.
  const allowed = useDecision(isInspection ? inspectionAccess : workOrderAccess)
  const linkTo = useLockLink()

  async function open(target: OpenLockDoorTarget): Promise<void> {
    const address = wholeAddress(target)
    const doors = doorsOf(target, isInspection)
    const choice = await openPopup(OpenLockDoor, { address, doors, allowed: allowed.value ?? [] })
    if (!choice) return
    // The house comes from the chosen door, not from the target: for the outer door of two it is
    // `housePid`.
    const { houseId, doorLockId, brand } = choice.door
    const query = { bizType: purposes[errand], checkWorkorder: 1, houseId } as const
    // `isSameDoorLock` is compared with `undefined` because 0 is an answer too. Where the target
    // says nothing of locks, a missing `doorLockId` doesn't prove that none is bound, so Bluetooth
    // is tried instead of reporting that.
    const tellsOfLocks = target.isSameDoorLock !== undefined || target.doorLockId || target.doorLockPid

    // Comes before any look at the brand, so a temporary password is asked for even where
    // Bluetooth would be refused.
    if (choice.pwdType === PwdType.temporary) {
      const access = await withLoading(takeAccess({ ...query, pwdType: PwdType.temporary }), '获取临时密码中...')
      if (!access) return
      const end = formatMoment(access.endTime)
      await showPassword({ title: '临时密码', pwd: access.pwdContent ?? '', end, address })
    } else if (brand === Brand.lumio || !tellsOfLocks) await unlockOverBluetooth(linkTo, query)
    else if (!doorLockId) toast('房源未绑定门锁')
    else toast(lockCan(brand, 'needsMiniProgram') ? MINI_PROGRAM_ONLY : '此门锁不支持蓝牙开门')
  }

  return { isOffered: computed(() => allowed.value !== undefined), open }
}
