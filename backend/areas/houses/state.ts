import { TenantStatus } from '@/areas/tenantContracts/codes'
import { BusinessStatus, RoomStatus } from '@/areas/houses/codes'
import { daysBetween } from '@/core/date'
import { today } from '../../clock'
import type { Store } from '../../store'
import { stateOf } from '../bills/bills'
import { currentContract, remainingDays, tenantStatus } from '../tenantContracts/actions'
import { openReservations } from '../reservations/actions'
import { residentWithoutContract } from '../checkIns/actions'
import type { Room } from './model'

// How a room stands follows from the records; only what staff set by hand is kept with it.

export function statusOf(store: Store, room: Room): RoomStatus {
  if (room.setStatus === RoomStatus.closed) return RoomStatus.closed
  if (currentContract(store, room.id)) return RoomStatus.let
  if (residentWithoutContract(store, room.id)) return RoomStatus.livedIn
  return room.setStatus ?? RoomStatus.vacant
}

/** Let, or lived in without a contract: both read "已租". */
export const isOccupied = (status: RoomStatus): boolean => status === RoomStatus.livedIn || status === RoomStatus.let

/** When the last people left a room; one that nobody has lived in has stood empty since it was ready. */
export function vacantSince({ tenantContracts, checkIns }: Store, room: Room): number {
  const left = [...tenantContracts.by('room', room.id), ...checkIns.by('room', room.id)].map(({ ended }) =>
    ended?.how === 'void' ? 0 : (ended?.time ?? 0),
  )
  // A contract over several rooms can go on without one of them.
  const given = tenantContracts
    .by('leftRoom', room.id)
    .flatMap(({ leftRooms = [] }) => leftRooms.flatMap(({ roomId, time }) => (roomId === room.id ? time : [])))
  return Math.max(room.readySince, ...left, ...given)
}

export const vacantDays = (store: Store, room: Room): number =>
  isOccupied(statusOf(store, room)) ? 0 : Math.max(daysBetween(vacantSince(store, room), today(store)), 0)

/** The bills of a room that somebody still has to pay, by when they are due. */
export function openBills(store: Store, roomId: string): { isReceivable: boolean; isOverdue: boolean } {
  const day = today(store)
  const due = store.bills.by('room', roomId).filter(bill => bill.due <= day && !bill.closed)
  const open = due.filter(bill => stateOf(store, bill).outstanding > 0)
  return { isReceivable: open.some(bill => bill.due === day), isOverdue: open.some(bill => bill.due < day) }
}

/** How it stands with the tenant; nothing while there is none. */
export function businessStatus(store: Store, room: Room): BusinessStatus | undefined {
  const contract = currentContract(store, room.id)
  if (!contract) return undefined
  const status = tenantStatus(store, contract)
  if (status === TenantStatus.toSign) return BusinessStatus.unsigned
  if (status === TenantStatus.movingOut) return BusinessStatus.endsSoon
  if (status === TenantStatus.expired) return BusinessStatus.expired
  return contract.awaitsConfirmation ? BusinessStatus.unconfirmed : BusinessStatus.running
}

export function hasBusinessStatus(store: Store, room: Room, wanted: BusinessStatus): boolean {
  if (wanted === BusinessStatus.dueToday) return openBills(store, room.id).isReceivable
  if (wanted === BusinessStatus.overdue) return openBills(store, room.id).isOverdue
  return businessStatus(store, room) === wanted
}

export const isBooked = (store: Store, room: Room): boolean => openReservations(store, room.id).length > 0

/** Days until the lease ends; nothing without one. */
export function renterRemainingDays(store: Store, room: Room): number | undefined {
  const contract = currentContract(store, room.id)
  return contract && remainingDays(store, contract)
}
