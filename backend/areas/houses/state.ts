import { daysBetween } from '../../../src/core/date'
import type { BusinessStatus, RoomStatus } from '../../../src/areas/houses/rules/houseStatus'
import { today } from '../../clock'
import type { Store } from '../../store'
import { stateOf } from '../bills/bills'
import { currentContract, remainingDays, tenantStatus } from '../tenantContracts/actions'
import { openReservations } from '../reservations/actions'
import { residentWithoutContract } from '../checkIns/actions'
import type { Lock, Room } from './model'

// How a room stands follows from the records; only what staff set by hand is kept with it.

export function statusOf(store: Store, room: Room): RoomStatus {
  if (room.setStatus === 8) return 8
  if (currentContract(store, room.id)) return 3
  if (residentWithoutContract(store, room.id)) return 2
  return room.setStatus ?? 1
}

/** Let, or lived in without a contract: both read "已租". */
export const isOccupied = (status: RoomStatus): boolean => status === 2 || status === 3

/** The lock in force now. */
export function lockOf(store: Store, { lock }: Room): Lock | undefined {
  if (!lock?.begin || !lock.end) return lock
  const day = today(store)
  return lock.begin <= day && day <= lock.end ? lock : undefined
}

/** Since the last tenant left, or since it can be let. */
export function vacantDays(store: Store, room: Room): number {
  if (isOccupied(statusOf(store, room))) return 0
  const { contracts, checkIns } = store.business
  const left = [...contracts.by('room', room.id), ...checkIns.by('room', room.id)].map(({ ended }) =>
    ended?.how === 'void' ? 0 : (ended?.time ?? 0),
  )
  return Math.max(daysBetween(Math.max(room.readySince, ...left), today(store)), 0)
}

/** The bills of a room that somebody still has to pay, by when they are due. */
export function openBills(store: Store, roomId: string): { isReceivable: boolean; isOverdue: boolean } {
  const day = today(store)
  const due = store.business.bills.by('room', roomId).filter(bill => bill.due <= day && !bill.closed)
  const open = due.filter(bill => stateOf(store, bill).outstanding > 0)
  return { isReceivable: open.some(bill => bill.due === day), isOverdue: open.some(bill => bill.due < day) }
}

/** How it stands with the tenant; nothing while there is none. */
export function businessStatus(store: Store, room: Room): BusinessStatus | undefined {
  const contract = currentContract(store, room.id)
  if (!contract) return undefined
  const status = tenantStatus(store, contract)
  if (status === 1 || status === 4 || status === 5) return status
  return contract.awaitsConfirmation ? 2 : 3
}

export function hasBusinessStatus(store: Store, room: Room, wanted: BusinessStatus): boolean {
  if (wanted === 6) return openBills(store, room.id).isReceivable
  if (wanted === 7) return openBills(store, room.id).isOverdue
  return businessStatus(store, room) === wanted
}

export const isBooked = (store: Store, room: Room): boolean => openReservations(store, room.id).length > 0

/** Days until the lease ends; nothing without one. */
export function renterRemainingDays(store: Store, room: Room): number | undefined {
  const contract = currentContract(store, room.id)
  return contract && remainingDays(store, contract)
}
