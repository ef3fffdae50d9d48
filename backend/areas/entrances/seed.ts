/*
 * Fills the store with sample gates, passes, passages and alarms around house h2. The gates come
 * first, because the other records refer to them by id, and the passes come before the passages,
 * which name the tenant's pass.
 */
import { Brand } from '@/areas/devices/rules/brands'
import { GuardPlace, guardPlaceName, OpenResult, UnlockMode } from '@/areas/entrances/codes'
import { AuthType } from '@/areas/locks/codes'
import { at, DAY, HOUR, today } from '../../clock'
import type { Store } from '../../store'
import { inRoom } from '../houses/seed/stage'
import { occupantsOf } from '../locks/people'
import { grantPass } from './actions'
import type { Guard, StoredPass } from './model'

/** Gates on the way to one house: of its community, its building and its unit. The building's has lost its network. */
function addGuards(store: Store): Guard[] {
  const { tenantId, communityId, buildingNo, unit, maintainerId } = inRoom(store, 'h2').room.home
  const authAccountId = `account_${tenantId}_${Brand.dahua}`
  return Object.values(GuardPlace).map(locationType => {
    // The vendor's device is stored first, because the gate copies its serial number and keeps its
    // id as uuid.
    const device = store.vendorGuards.add({
      id: `GUARD-90010${locationType}`,
      sn: `MJ26030090010${locationType}`,
      authAccountId,
    })
    return store.entranceGuards.add({
      ...{ id: `guard_${locationType}`, tenantId, brand: Brand.dahua, authAccountId, sn: device.sn, uuid: device.id },
      ...{ locationType, communityId, maintainerId, remark: '' },
      buildingNo: locationType === GuardPlace.community ? '' : buildingNo,
      unit: locationType === GuardPlace.unit ? unit : '',
      custName: locationType === GuardPlace.community ? '南门人行道闸' : `${guardPlaceName(locationType)}门口机`,
      isOnline: locationType !== GuardPlace.building,
      bindTime: store.now() - (60 + locationType) * DAY,
    })
  })
}

export function seedEntrances(store: Store): void {
  const { people, signEmpId, chance } = inRoom(store, 'h2')
  const guards = addGuards(store)
  const gate = guards[0]!
  // Both from and days count in days, and a pass starts nine hours into its first day. What more
  // holds is spread last, so it can replace the drawn name and phone.
  function grant(guard: Guard, authType: AuthType, from: number, days: number, more: Partial<StoredPass> = {}) {
    const { name: personName, phone: personPhone } = people.person()
    const startTime = today(store) + from * DAY + 9 * HOUR
    // The pass is granted at its start or an hour ago, whichever is earlier. One that starts in
    // two days is thus created an hour ago and not in the future.
    return grantPass(at(store, Math.min(startTime, store.now() - HOUR)), {
      ...{ guardId: guard.id, authType, personName, personPhone, startTime, comment: '' },
      ...{ endTime: startTime + days * DAY, hasFace: true, isFrozen: false, empId: signEmpId },
      ...more,
    })
  }
  const { personName, personPhone } = occupantsOf(store, 'h2')[0]!
  // The same occupant gets a pass at each gate; the first one belongs to the gate used below, and
  // the passages refer to it.
  const [tenant] = guards.map(guard => grant(guard, AuthType.checkIn, -40, 365, { personName, personPhone }))
  // These four show different states: over for about eight days, frozen with about four days left,
  // not yet begun, and running without a face.
  grant(gate, AuthType.viewing, -9, 1)
  grant(gate, AuthType.repair, -3, 7, { isFrozen: true, comment: '外墙维修，已停工' })
  grant(gate, AuthType.delivery, 2, 1)
  grant(gate, AuthType.cleaning, -1, 30, { hasFace: false })

  for (let number = 0; number < 14; number++) {
    // True for 4 and 10, so two of the fourteen passages are refused strangers, who have no pass
    // to refer to.
    const isStranger = number % 6 === 4
    store.passages.add({
      ...{ id: store.newId(), guardId: gate.id, unlockMode: UnlockMode.face },
      time: store.now() - (2 + number * 11) * HOUR - chance.between(0, 59) * 60_000,
      openDoorResult: isStranger ? OpenResult.refused : OpenResult.opened,
      ...(isStranger ? { personName: '陌生人', personPhone: '' } : { personName, personPhone, passId: tenant!.id }),
    })
  }
  const alarm = (guard: Guard, hoursAgo: number, content: string) =>
    store.guardAlarms.add({ id: store.newId(), guardId: guard.id, time: store.now() - hoursAgo * HOUR, content })
  alarm(gate, 31, '门超时未关')
  alarm(gate, 100, '连续5次识别失败')
  alarm(guards[1]!, 1000, '设备离线')
}
