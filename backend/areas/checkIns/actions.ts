import { CheckInModel, CheckInStatus, Deduction, MONTHLY } from '@/areas/checkIns/codes'
import { WHOLE_SHARE } from '@/areas/fees/codes'
import { CustomerType } from '@/areas/people/codes'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { fail } from '../../context'
import type { Store } from '../../store'
import { cancelApproval } from '../approvals/actions'
import { dropBill } from '../bills/bills'
import { claimRoom } from '../houses/admission'
import { takeUpReservation } from '../reservations/actions'
import type { TenantContract } from '../tenantContracts/model'
import type { CheckIn } from './model'

export const checkInStatus = ({ ended }: CheckIn): CheckInStatus =>
  !ended ? CheckInStatus.checkedIn : ended.how === 'left' ? CheckInStatus.checkedOut : CheckInStatus.void

export const residents = (store: Store, roomId: string): CheckIn[] =>
  store.checkIns.by('room', roomId).filter(({ ended }) => !ended)

/** Whoever is to leave holds the room through that day, however early that was entered. */
export const hasLeftBy = ({ ended }: { ended?: { how: string; time: number } }, day: number): boolean =>
  !!ended && (ended.how === 'void' || ended.time < day)

/** With `day`, also one who is to leave then or later. */
export const residentWithoutContract = (store: Store, roomId: string, day = Infinity): CheckIn | undefined =>
  store.checkIns.by('room', roomId).find(stay => !stay.contractId && !hasLeftBy(stay, day))

export const headcount = (stays: readonly Pick<CheckIn, 'coResidents'>[]): number =>
  stays.reduce((count, { coResidents }) => count + 1 + coResidents.length, 0)

/** A person who rents one house moves in with the contract. Under all other contracts, people are checked in one by one. */
export const takesOccupants = (store: Store, contract: TenantContract): boolean =>
  contract.modelType !== ContractModel.oneHouse ||
  store.customers.get(contract.customerId)?.type !== CustomerType.person

export const modelUnder = (store: Store, contract: TenantContract): CheckInModel =>
  takesOccupants(store, contract) ? CheckInModel.alone : CheckInModel.ofContract

export type NewCheckIn = Pick<CheckIn, 'tenantId' | 'roomId' | 'customerId' | 'begin' | 'signEmpId'> & Partial<CheckIn>

/** Why somebody can't live in the room, under this contract or without one; empty when they can. */
export function roomObstacle(
  store: Store,
  { id, roomId, contractId, begin }: Pick<NewCheckIn, 'id' | 'roomId' | 'contractId' | 'begin'>,
): string {
  if (contractId) return ''
  if (store.tenantContracts.by('room', roomId).some(contract => !hasLeftBy(contract, begin)))
    return '所选房源已有租客合同，无法办理入住'
  const other = residentWithoutContract(store, roomId, begin)
  return other && other.id !== id ? '所选房源已有入住信息，无法办理入住' : ''
}

/** Moves somebody in. Bills of their own are made by `billStay`. */
export function checkIn(store: Store, stay: NewCheckIn): CheckIn {
  claimRoom(store, stay.roomId, '入住', stay)
  const obstacle = roomObstacle(store, stay)
  if (obstacle) fail(obstacle)
  if (stay.reservationId) takeUpReservation(store, stay.reservationId)
  return store.checkIns.add({
    signTime: store.now(),
    devicesOpenAt: store.now(),
    ...{ price: 0, deposit: 0, share: WHOLE_SHARE, periodMonth: MONTHLY, otherFeeList: [], plannedBillIds: [] },
    ...{ coResidents: [], explanation: '', annexIds: [], deduction: Deduction.charged },
    ...stay,
    id: store.newId(),
    createTime: store.now(),
  })
}

export function endCheckIn(resident: CheckIn, how: 'left' | 'void', time: number, reason: string): void {
  resident.ended = { how, time, reason }
}

/** The stay ends because its contract does: its approval ends too, and so do the bills for the days after. */
export function endWithContract(
  store: Store,
  resident: CheckIn,
  how: 'left' | 'void',
  time: number,
  reason: string,
): void {
  endCheckIn(resident, how, time, reason)
  cancelApproval(store, resident.id)
  for (const bill of store.bills.by('source', resident.id))
    if (how === 'void' || bill.begin > time) dropBill(store, bill, how === 'left')
}
