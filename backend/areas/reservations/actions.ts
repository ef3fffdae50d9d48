import { FeeDirection } from '@/areas/bills/codes'
import { BookType, PaySignOrder } from '@/areas/reservations/codes'
import { bookingRule } from '@/areas/reservations/rules/decisions'
import type { Fen } from '@/core/money'
import { addDays, addMonths, today } from '../../clock'
import { fail } from '../../context'
import { decided } from '../../core/companySettings'
import type { Store } from '../../store'
import { cancelApproval } from '../approvals/actions'
import { followReservation } from '../clues/actions'
import { isApproved } from '../approvals/state'
import { addBill, depositSubject, dropOpenBills, moveBills, stateOf, voidBill } from '../bills/bills'
import type { Bill } from '../bills/model'
import { claimRoom } from '../houses/admission'
import type { Reservation } from './model'
import { addressOf, receivedFor } from './state'

export const openReservations = (store: Store, roomId: string): Reservation[] =>
  store.reservations.by('room', roomId).filter(({ ended }) => !ended)

export type NewReservation = Pick<Reservation, 'tenantId' | 'customerId' | 'signDate' | 'signEmpId' | 'money'> &
  Partial<Omit<Reservation, 'id' | 'createTime'>>

type WantedStay = Pick<Reservation, 'signDate' | 'terms'>

/** The days for which the room is kept: with no end where nobody has said how long. */
function daysOf(store: Store, { signDate, terms: { rentYear = 0, rentMonth = 0, rentDay = 0 } }: WantedStay) {
  const begin = signDate || today(store)
  const end = addDays(addMonths(begin, rentYear * 12 + rentMonth), rentDay - 1)
  return { begin, end: end >= begin ? end : undefined }
}

export function checkRoomIsFree(store: Store, roomId: string, wanted: WantedStay): void {
  const { home } = claimRoom(store, roomId, '预定', daysOf(store, wanted))
  if (decided(store, bookingRule, home.deptId).isExclusive && openReservations(store, roomId).length)
    fail('所选房源已有预定，无法添加预定')
}

/** What all bills of a reservation have in common. */
export function billOf(
  store: Store,
  { id, tenantId, customerId, roomId, address, deptId, maintainerId, signDate }: Reservation,
) {
  const day = today(store)
  return {
    ...{ tenantId, customerId, deptId, maintainerId, source: 'reservation' as const, sourceId: id },
    ...{ roomIds: roomId ? [roomId] : [], address, begin: day, end: Math.max(signDate, day), due: day },
  }
}

export const depositLine = (money: Fen, direction: FeeDirection = FeeDirection.receive) => ({
  subjectId: depositSubject.id,
  subjectName: '定金',
  direction,
  money,
})

export const billDeposit = (store: Store, reservation: Reservation, money: Fen, name = '预定定金'): Bill =>
  addBill(store, { ...billOf(store, reservation), name, lines: [depositLine(money)] })

/** Keeps a room for somebody, against a deposit that is due at once. */
export function book(store: Store, wanted: NewReservation): Reservation {
  const { roomId, terms = {} } = wanted
  if (roomId) checkRoomIsFree(store, roomId, { ...wanted, terms })
  const reservation = store.reservations.add({
    ...{ bookType: BookType.offline, paySignDecision: PaySignOrder.any, terms, comment: '' },
    ...{ otherExpenseList: [], fileIds: [], traceIds: [], moves: [] },
    ...wanted,
    id: store.newId(),
    createTime: store.now(),
  })
  if (wanted.money) billDeposit(store, reservation, wanted.money)
  return reservation
}

export function takeUpReservation(store: Store, id: string): void {
  const reservation = store.reservations.get(id) ?? fail('预定不存在')
  if (reservation.ended) fail('预定已使用或已失效')
  if (!isApproved(store, id)) fail('预定审批未通过，不可使用')
  reservation.ended = { how: 'used', time: store.now(), reason: '' }
}

/**
 * The contract or the stay that it became is void, and its open bills are dropped. Unless money has moved on them,
 * the deposit went into nothing: the reservation waits again, so that it can be used anew or cancelled with a refund.
 */
export function releaseReservation(
  store: Store,
  successor: { id: string; reservationId?: string },
  empId: string,
): void {
  const reservation = store.reservations.get(successor.reservationId)
  const bills = store.bills.by('source', successor.id).filter(({ closed }) => !closed)
  if (reservation?.ended?.how !== 'used' || !receivedFor(store, reservation)) return
  if (bills.some(bill => bill.paymentId || stateOf(store, bill).occurred)) return
  for (const bill of bills) voidBill(store, bill, empId, '定金退回预定')
  reservation.ended = undefined
  successor.reservationId = undefined
}

/** Gives the reservation its first room, or another one. One that has ended only notes which room was meant. */
export function moveReservation(
  store: Store,
  reservation: Reservation,
  roomId: string,
  empId: string,
  wanted: WantedStay = reservation,
): void {
  if (roomId === reservation.roomId) fail('新预定房源不能与原房源相同')
  if (!reservation.ended) checkRoomIsFree(store, roomId, wanted)
  const from = addressOf(store, reservation)
  store.reservations.change(reservation, { roomId, address: undefined, deptId: undefined, maintainerId: undefined })
  moveBills(store, reservation.id, [roomId])
  for (const bill of store.bills.by('source', reservation.id))
    Object.assign(bill, { address: undefined, deptId: undefined, maintainerId: undefined })
  reservation.moves.push({ time: store.now(), empId, from, to: addressOf(store, reservation) })
}

/** What has come stays in the books, and so does a refund that is owed. */
export function invalidate(store: Store, reservation: Reservation, how: 'void' | 'lapsed', reason: string): void {
  if (!reservation.ended) dropOpenBills(store, reservation.id)
  cancelApproval(store, reservation.id)
  reservation.ended = { how, time: store.now(), reason }
  followReservation(store, reservation, reservation.signEmpId)
}

export function lapseUnpaid(store: Store): void {
  for (const reservation of store.reservations.all()) {
    const { payBy = Infinity, ended } = reservation
    if (ended || payBy > store.now()) continue
    if (receivedFor(store, reservation)) reservation.payBy = undefined
    else invalidate(store, reservation, 'lapsed', '超时未支付定金')
  }
}

export function checkRestorable(store: Store, reservation: Reservation): void {
  const { ended, refund, roomId } = reservation
  if (ended?.how !== 'cancelled') fail('只有已退定的预定才可还原定金')
  const bill = store.bills.get(refund?.billId)
  if (bill && (stateOf(store, bill).occurred || bill.paymentId)) fail('定金已退还或正在退款，不可还原')
  if (roomId) checkRoomIsFree(store, roomId, reservation)
}

/** Undoes a cancellation, as long as no money has gone back. */
export function restore(store: Store, reservation: Reservation, empId: string): void {
  checkRestorable(store, reservation)
  const bill = store.bills.get(reservation.refund?.billId)
  if (bill && !bill.closed) voidBill(store, bill, empId, '还原定金')
  Object.assign(reservation, { ended: undefined, refund: undefined })
  followReservation(store, reservation, empId)
}
