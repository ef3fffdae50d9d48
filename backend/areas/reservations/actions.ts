import type { Fen } from '@/core/money'
import { BillStatus, FeeDirection } from '@/areas/bills/codes'
import { BookStatus } from '@/areas/reservations/codes'
import { today } from '../../clock'
import { fail } from '../../context'
import type { Store } from '../../store'
import { addBill, depositSubject, moveBills, stateOf } from '../bills/bills'
import { claimRoom } from '../houses/admission'
import type { Reservation } from './model'

const endStatus = { used: BookStatus.movedIn, cancelled: BookStatus.cancelled, void: BookStatus.void }

/** It takes effect once the deposit has come. */
export function bookStatus(store: Store, { id, ended }: Reservation): BookStatus {
  if (ended) return endStatus[ended.how]
  const isUnpaid = store.bills.by('source', id).some(bill => stateOf(store, bill).status === BillStatus.unsettled)
  return isUnpaid ? BookStatus.unpaid : BookStatus.awaited
}

export const openReservations = (store: Store, roomId: string): Reservation[] =>
  store.reservations.by('room', roomId).filter(({ ended }) => !ended)

export type NewReservation = Pick<Reservation, 'tenantId' | 'customerId' | 'signDate' | 'signEmpId'> & {
  roomId?: string
  money: Fen
  comment?: string
}

function checkRoomIsFree(store: Store, roomId: string): void {
  claimRoom(store, roomId, '预定')
  if (openReservations(store, roomId).length) fail('所选房源已有预定，无法新增预定')
}

/** Keeps a room for somebody, against a deposit that is due at once. */
export function book(store: Store, { money, comment = '', ...reservation }: NewReservation): Reservation {
  const { tenantId, customerId, roomId, signDate } = reservation
  if (roomId) checkRoomIsFree(store, roomId)
  const id = store.newId()
  const day = today(store)
  addBill(store, {
    tenantId,
    customerId,
    name: '预定定金',
    source: 'reservation',
    sourceId: id,
    roomIds: roomId ? [roomId] : [],
    begin: day,
    end: signDate,
    due: day,
    lines: [{ subjectId: depositSubject.id, subjectName: '定金', direction: FeeDirection.receive, money }],
  })
  return store.reservations.add({ ...reservation, id, money, comment, createTime: store.now() })
}

export function takeUpReservation(store: Store, id: string): void {
  const reservation = store.reservations.get(id) ?? fail('预定不存在')
  if (reservation.ended) fail('预定已使用或已失效')
  reservation.ended = { how: 'used', time: store.now(), reason: '' }
}

/** Gives the reservation its first room, or another one. */
export function moveReservation(store: Store, reservation: Reservation, roomId: string): void {
  if (reservation.ended) fail('预定已使用或已失效')
  checkRoomIsFree(store, roomId)
  store.reservations.change(reservation, { roomId })
  moveBills(store, reservation.id, [roomId])
}
