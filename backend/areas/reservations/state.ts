// How a reservation stands. Nothing here changes anything.
import { BillStatus } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { BookStatus } from '@/areas/reservations/codes'
import type { Fen } from '@/core/money'
import type { Store } from '../../store'
import type { Bill, Flow } from '../bills/model'
import { stateOf, validFlows } from '../bills/state'
import { anyRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import type { Reservation } from './model'

/**
 * The room's address wins; the typed one serves when there is no room or its address is empty.
 */
export const addressOf = (store: Store, { roomId, address }: Reservation): string =>
  placeOf(store, roomId).fullAddress || (address ?? '')

/**
 * Each of the two falls back on its own, so the department may be the reservation's while the
 * maintainer comes from the home.
 */
export function keepersOf(store: Store, { roomId, deptId, maintainerId }: Reservation) {
  const home = anyRoom(store, roomId)?.home
  return { deptId: deptId || home?.deptId || '', maintainerId: maintainerId || home?.maintainerId || '' }
}

/**
 * A refund's bill has the same source as the deposit's, so it must be left out or it would count
 * as deposit. Without a refund nothing is dropped.
 */
export const depositBills = (store: Store, { id, refund }: Reservation): Bill[] =>
  store.bills.by('source', id).filter(bill => bill.id !== refund?.billId)

/**
 * The first one in the store's order; undefined means that nothing is left to pay.
 */
export const unpaidBill = (store: Store, reservation: Reservation): Bill | undefined =>
  depositBills(store, reservation).find(bill => stateOf(store, bill).status === BillStatus.unsettled)

export const depositFlows = (store: Store, reservation: Reservation): Flow[] =>
  depositBills(store, reservation).flatMap(bill => validFlows(store, bill))

/**
 * Part payments count too, so a positive sum doesn't mean that the deposit is settled.
 */
export const receivedFor = (store: Store, reservation: Reservation): Fen =>
  sumOf(depositBills(store, reservation), bill => stateOf(store, bill).occurred)

/** The deposit's payments that lie in a wallet. */
export const onlinePayments = (store: Store, reservation: Reservation) => {
  const ids = depositBills(store, reservation).map(({ id }) => id)
  // A flow without an employee was not collected by staff. One such flow is enough to go through
  // the wallet; without any, the scan is spared.
  const isOnline = depositFlows(store, reservation).some(flow => !flow.empId)
  return isOnline
    ? store.wallet.transactions.all().filter(one => one.completedTime && one.payeeId && ids.includes(one.billId ?? ''))
    : []
}

/**
 * Has an entry for each way of ending, so `bookStatus` can look one up without a fallback.
 */
const endStatus = {
  used: BookStatus.movedIn,
  cancelled: BookStatus.cancelled,
  void: BookStatus.void,
  lapsed: BookStatus.lapsed,
}

/** It takes effect once the deposit has come. */
export function bookStatus(store: Store, reservation: Reservation): BookStatus {
  // The ending is asked first: a void reservation reads as void even if its deposit was never
  // paid. A live one without any deposit bill counts as awaited.
  if (reservation.ended) return endStatus[reservation.ended.how]
  return unpaidBill(store, reservation) ? BookStatus.unpaid : BookStatus.awaited
}
