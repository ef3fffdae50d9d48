// What the company allows of a quit. The form keeps to the same rules; these hold for whatever else is sent.
import type { FeeListQuery, QuitRequest } from '@/areas/endings/api'
import { QuitType } from '@/areas/endings/codes'
import { isInWindow, quitDateWindow, type DaySettings } from '@/areas/endings/rules/days'
import { checkOutLineRights, quitLineRights } from '@/areas/endings/rules/decisions'
import { likeness } from '@/areas/endings/rules/lineChanges'
import type { LineRights } from '@/areas/fees/rules/lineRights'
import { changesBetween } from '@/core/changes'
import { formatDate, formatDay, formatPeriod } from '@/core/date'
import { fail } from '../../context'
import { decided, fieldsOf } from '../../core/companySettings'
import type { Store } from '../../store'
import { openContracts } from '../tenantContracts/actions'
import { leavingDay, settlementLines } from './lines'
import type { Leaver } from './model'
import { endingOf } from './state'

/** With `unEditable`, a normal quit falls on the term's last day. */
export const daySettingsOf = (store: Store, deptId: string): DaySettings & { unEditable?: number } =>
  fieldsOf(store, 'contract.cancelByMaintainer', deptId).quiteDate ?? {}

export function checkDay(store: Store, leaver: Leaver, deptId: string, request: QuitRequest): void {
  const { quiteDate, terminateType, extraScene, isSettlement } = request
  const standing = endingOf(store, leaver)?.request
  const isCheckout = standing?.isSettlement === 0 && !request.isEdit
  if (leaver.kind !== 'tenantContract' || standing?.quiteDate === quiteDate) return
  const next = leaver.roomIds
    .flatMap(roomId => openContracts(store, roomId))
    .find(({ id, begin }) => id !== leaver.id && begin > leaver.begin && begin <= leavingDay(quiteDate))
  if (next) fail(`该房源自${formatDay(next.begin)}起已签约，离房日期须早于该日`)
  if (isCheckout) return
  const settings = daySettingsOf(store, deptId)
  const lastDays = [formatDate(leaver.end), store.tenantContracts.get(leaver.id)!.details.predictEndTime]
  const isFixed = settings.unEditable && terminateType === QuitType.normal
  if (isFixed && !lastDays.includes(quiteDate)) fail('当前日期不可进行正常退租，仅支持违约退租')
  const applied = isSettlement === 0 ? '' : formatDate(store.applications.get(extraScene?.bizId)?.time)
  const begin = formatDate(leaver.begin)
  const window = quitDateWindow(settings, { today: formatDate(store.now()), begin, applied })
  // A contract that begins after the window can still be quit on its first day.
  if (!isInWindow(isFixed ? lastDays[0]! : quiteDate, window) && !(quiteDate === begin && begin > window.max))
    fail(`实际离房日期须在${formatPeriod(window.min, window.max)}之间`)
}

/** A move edits its lines under the rules of two departments, so it is enough that one of them allows it. */
export function checkLines(store: Store, leaver: Leaver, deptIds: string[], request: QuitRequest & FeeListQuery): void {
  const isStay = leaver.kind === 'checkIn'
  const isByHand = isStay && !request.renterPayMethodType
  if (leaver.kind === 'ownerContract' || isByHand || !request.billDetails) return
  const allowed = deptIds.map(id => decided(store, isStay ? checkOutLineRights : quitLineRights, id))
  const sent = request.billDetails.filter(line => !line.autoGenFee)
  const hold = (word: string, isAllowed: (rights: LineRights) => boolean) =>
    allowed.some(isAllowed) || fail(`不支持${word}该费用，请重新计算`)
  for (const { on, to } of changesBetween(settlementLines(store, leaver, request), sent, likeness)) {
    if (!on) hold('添加', ({ addList }) => addList.some(direction => direction === to!.feeDirection))
    else if (!to) hold('删除', rights => rights.delete)
    // Everybody may change remarks, and an occupant's amounts.
    else if (!isStay && on.amount !== to.amount) hold('修改', ({ edit }) => edit)
  }
}
