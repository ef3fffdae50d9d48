/*
 * Carries out what staff do with an existing reservation: relating or changing its house,
 * cancelling, restoring, voiding, deleting, signing and asking for payment. A handler first loads
 * the reservation under a mark, either with `findReservation` alone or with `allowing`, which also
 * asks the menu rules. Only then does it pass the record to the actions, the signing or the bill
 * payment, so a refusal comes before the handler's own writes. `fail` doesn't return, which is why
 * the checks need no else branch.
 */
import { relateHouse } from '@/areas/houses/api/links'
import {
  cancelReservation,
  cancelSigning,
  changeReservedHouse,
  checkRestoreAndSign,
  deleteReservation,
  getSecondsToPay,
  invalidateReservation,
  restoreDeposit,
  sendPaymentInvitation,
} from '@/areas/reservations/api'
import { orderRefusal, reservationOperations, type BookingOperation } from '@/areas/reservations/rules/menu'
import { getHouseBookCode, inviteToSignHouseBook } from '@/areas/signing/api'
import type { Mark } from '@/core/marks'
import { formatYuan } from '@/core/money'
import { answer, fail, type Context } from '../../context'
import { stateOf } from '../bills/bills'
import { billPayment } from '../bills/payment'
import { findRoom } from '../houses/rooms'
import { customerOf } from '../people/customers'
import { checkRestorable, invalidate, moveReservation, restore } from './actions'
import { cancel } from './cancelling'
import { findReservation, roomToReserve } from './guards'
import type { Reservation } from './model'
import { reservationSigning } from './signing'
import { receivedFor, unpaidBill } from './state'
import { toBooking } from './views'

/** The reservation, as long as the rule that draws its menu offers the operation. */
function allowing(context: Context, id: string, operation: BookingOperation, mark: Mark): Reservation {
  // Loaded under the mark first, so the menu rules are asked only about a reservation that was
  // found.
  const reservation = findReservation(context, id, mark)
  // The menu rules read the client's record, not the stored one, so `toBooking` has to run before
  // them.
  const record = toBooking(context, reservation)
  // Screens can be stale: an operation that was on the menu when the page was drawn is refused
  // here once the reservation has moved on.
  if (!reservationOperations(record, context.me.marks).some(({ type }) => type === operation))
    fail('预定状态已变化，不可进行此操作')
  // A second rule can still refuse an offered operation; its text becomes the message, and without
  // a text the reservation is handed back.
  const refusal = orderRefusal(operation, record)
  return refusal ? fail(refusal) : reservation
}

const empIdOf = ({ me }: Context) => me.employee.empId

export const operationHandlers = [
  answer(relateHouse.reservation, ({ id, houseId }, context) => {
    const reservation = findReservation(context, id, 'mk_contract_reserve_glfy')
    // Relating is for a reservation without a room. One that has a room goes through
    // `changeReservedHouse`, which asks the menu rules too.
    if (reservation.roomId) fail('预定已关联房源')
    // An ended reservation just needs a room that can be found, while a live one must pass
    // `roomToReserve`, the same guard as for a change of house.
    const room = (reservation.ended ? findRoom : roomToReserve)(context, houseId)
    moveReservation(context.store, reservation, room.id, empIdOf(context))
  }),
  answer(changeReservedHouse, ({ id, houseId }, context) => {
    const reservation = allowing(context, id, 'changeHouse', 'mk_contract_reserve_bgydfy')
    // `roomToReserve` runs while the arguments are built, so its refusal leaves the reservation
    // where it was.
    moveReservation(context.store, reservation, roomToReserve(context, houseId).id, empIdOf(context))
  }),

  answer(cancelReservation, (query, context) =>
    cancel(context.store, findReservation(context, query.id, 'mk_contract_reserve_td'), query, empIdOf(context)),
  ),
  answer(checkRestoreAndSign, ({ id }, context) =>
    checkRestorable(context.store, findReservation(context, id, 'mk_contract_reserve_hydj')),
  ),
  answer(restoreDeposit, ({ id }, context) => {
    const reservation = findReservation(context, id, 'mk_contract_reserve_hydj')
    // A restored reservation claims its room again, so the room has to pass the guard once more.
    // With only a typed address there is no room to check.
    if (reservation.roomId) roomToReserve(context, reservation.roomId)
    restore(context.store, reservation, empIdOf(context))
  }),
  answer(invalidateReservation, ({ id, obsoleteReason = '' }, context) =>
    invalidate(context.store, allowing(context, id, 'invalid', 'mk_contract_reserve_zf'), 'void', obsoleteReason),
  ),
  answer(deleteReservation, ({ id }, context) => {
    const reservation = allowing(context, id, 'delete', 'mk_contract_reserve_sc')
    // `toBooking` derives `isDelete` from the reservation's absence in this collection, so no flag
    // is set here.
    context.store.reservations.remove(reservation)
  }),

  answer(inviteToSignHouseBook, (query, context) => {
    const reservation = allowing(context, query.id, 'signature', 'mk_contract_reserve_yqqz')
    const invitation = reservationSigning.invite(context, query)
    // Read after the invitation, because the signing comes from it. The copy on the reservation is
    // what `agreementOf` falls back to when there is no signing.
    reservation.templateId = reservationSigning.signingOf(context.store, query.id)?.templateId
    return invitation
  }),
  answer(getHouseBookCode, ({ id }, context) => {
    // Called for its refusals only; the reservation it returns isn't needed.
    allowing(context, id, 'signature', 'mk_contract_reserve_yqqz')
    return reservationSigning.invite(context, { id }).signUrl
  }),
  answer(cancelSigning, ({ id, cancelSignReason }, context) => {
    const reservation = allowing(context, id, 'cancel', 'mk_contract_reserve_qxqz')
    // The reason is kept on the reservation because `agreementOf` reports a cancelled signing from
    // it once no signing is found.
    reservation.cancelSignReason = cancelSignReason?.trim()
    reservationSigning.withdraw(context.store, id)
  }),

  answer(getSecondsToPay, ({ id }, context) => {
    const { store } = context
    const reservation = findReservation(context, id, 'mk_contract_reserve_yqzkzf')
    const { payBy } = reservation
    // Without a deadline, or once part of the deposit has come, the answer is empty. Otherwise
    // seconds are rounded up and never fall below 1: with 2,500 ms left it says 3, and 4,000 ms
    // after the deadline it says 1.
    return payBy && !receivedFor(store, reservation)
      ? { seconds: Math.max(Math.ceil((payBy - store.now()) / 1000), 1) }
      : {}
  }),
  answer(sendPaymentInvitation, ({ id }, context) => {
    const { store } = context
    const reservation = allowing(context, id, 'tenantCollection', 'mk_contract_reserve_yqzkzf')
    // The `!` rests on the menu rules offering `tenantCollection` only while a deposit bill is
    // unsettled; `unpaidBill` gives undefined otherwise.
    const bill = unpaidBill(store, reservation)!
    const link = billPayment.link(store, { billId: bill.id })
    // The message names the bill's outstanding amount, not the reservation's agreed money, so the
    // two can differ.
    store.send({
      to: customerOf(store, reservation).phone,
      text: `请支付预定定金${formatYuan(stateOf(store, bill).outstanding)}：${link}`,
    })
  }),
]
