/*
 * Fills one company's rooms with sample stays, using the functions that real registrations go
 * through. The inner moveIn checks in and bills against `then`, the store as of the first day,
 * while questions about rooms and contracts are asked of the store as it is today. Rooms under
 * running contracts get stays whose approvals differ in outcome; a vacant room gets one stay that
 * is over and one that was voided.
 */
import { AuditStatus } from '@/areas/approvals/codes'
import { QuitType } from '@/areas/endings/codes'
import { RoomStatus } from '@/areas/houses/codes'
import { addDays, at, today } from '../../clock'
import type { Store } from '../../store'
import { submitForApproval } from '../approvals/actions'
import { playApproval, sampleEmployee } from '../approvals/seed'
import { collectBill, dropOpenBills } from '../bills/bills'
import type { Room } from '../houses/model'
import { lockOf } from '../houses/roomLock'
import { isLettable } from '../houses/rooms'
import { createStages, MAIN_COMPANY } from '../houses/seed/stage'
import { statusOf } from '../houses/state'
import { checkIn, endCheckIn, residents, takesOccupants, type NewCheckIn } from './actions'
import { checkInScene, stayLines } from './approvals'
import { billStay } from './billing'

/** A company's people in its rooms, one for each way that an approval goes, and stays that are over. */
export function seedStays(store: Store): void {
  const { stageOf } = createStages(store, MAIN_COMPANY)
  const rooms = store.houses.rooms
    .by('tenant', MAIN_COMPANY)
    .filter(room => isLettable(room) && !lockOf(store, room) && !room.setStatus)
  const agent = sampleEmployee(store, 'agent')

  function moveIn(room: Room, daysAgo: number, terms: Partial<NewCheckIn>) {
    const { people, signEmpId } = stageOf(room)
    const begin = addDays(today(store), -daysAgo)
    const then = at(store, begin)
    const monthly = { settlementDay: 1, settlementMonth: 1, prePayDays: 3 }
    const person = { tenantId: MAIN_COMPANY, customerId: people.person().id }
    // `terms` comes last, so a caller can replace any default, such as the signing employee or the
    // settlement day.
    const stay = checkIn(then, { ...person, ...monthly, roomId: room.id, begin, signEmpId, ...terms })
    billStay(then, stay, signEmpId)
    return { stay, then }
  }

  const ofCompanies = rooms.flatMap(room => {
    const contract = store.tenantContracts.by('room', room.id).find(({ ended }) => !ended)
    // The earliest stay below begins three days ago, so the contract has to have begun before that
    // for the stay to lie within it.
    const isRunning = contract && contract.begin < addDays(today(store), -3) && contract.end > today(store)
    return isRunning && takesOccupants(store, contract) && !residents(store, room.id).length ? { room, contract } : []
  })
  const outcomes = [AuditStatus.passed, AuditStatus.running, AuditStatus.rejected]
  // The first of the rooms stays empty for whoever comes next.
  for (const [index, { room, contract }] of ofCompanies.slice(1, 1 + outcomes.length).entries()) {
    const terms = { contractId: contract.id, end: contract.end, deposit: 50_000, templateId: 'tpl-convention' }
    // The index runs from 0 to 2, so the stays begin three, two and one days ago.
    const { stay, then } = moveIn(room, 3 - index, { ...terms, signEmpId: agent.empId })
    submitForApproval(then, checkInScene, { by: agent, bizId: stay.id, lines: stayLines(store, stay) })
    playApproval(store, stay.id, outcomes[index]!, '请补充入住人的证件照片')
  }

  // A room that has a contract, even an ended one, is passed over, so this can't be one of the
  // rooms used above.
  const empty = rooms.findLast(
    room => statusOf(store, room) === RoomStatus.vacant && !store.tenantContracts.by('room', room.id).length,
  )!
  // From 70 to 41 days ago, so it is over before the next stay in the same room begins 30 days
  // ago.
  const { stay: guest, then } = moveIn(empty, 70, { price: empty.price, end: addDays(today(store), -41) })
  // Its planned bills are collected before it ends, so the guest leaves with these paid.
  for (const billId of guest.plannedBillIds) collectBill(then, { billId, empId: guest.signEmpId })
  endCheckIn(guest, 'left', guest.end!, '到期离房')
  guest.quit = { terminateType: QuitType.normal, billIds: [] }

  const { stay: mistake } = moveIn(empty, 30, { price: empty.price })
  // Voided as of its own first day, after which its open bills are dropped too.
  endCheckIn(mistake, 'void', mistake.begin, '')
  dropOpenBills(store, mistake.id)
}
