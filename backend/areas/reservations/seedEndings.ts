/*
 * Adds four reservations that have a typed address and no room. The inner `reserve` books each one
 * in the past and returns it with the store as of that day and a way to pay, so later steps can
 * carry the same date. Two are paid and sent for approval, one is paid and then cancelled, and one
 * is voided without ever being paid.
 */
import { AuditStatus } from '@/areas/approvals/codes'
import { RefundMode } from '@/areas/reservations/codes'
import { addDays, at, today } from '../../clock'
import type { Store } from '../../store'
import { playApproval, sampleEmployee } from '../approvals/seed'
import { collectBill } from '../bills/bills'
import { MAIN_COMPANY } from '../houses/seed/stage'
import { addCustomer } from '../people/customers'
import { book, invalidate } from './actions'
import { submitReservation } from './booking'
import { cancel } from './cancelling'
import { unpaidBill } from './state'

/** Reservations for flats that aren't in the system yet: two that wait for their approval or failed it, and two that are over. */
export function seedEndings(store: Store): void {
  const agent = sampleEmployee(store, 'agent')
  const { empId: bookkeeperId } = sampleEmployee(store, 'bookkeeper')

  function reserve(name: string, phone: string, flat: string, daysAgo: number) {
    // The same records seen with an earlier clock; the callers use it again for what follows the
    // booking.
    const then = at(store, addDays(store.now(), -daysAgo))
    // The entry date is ten days after the booking: booked 8 days ago it lies 2 days ahead, booked
    // 12 days ago it is 2 days past.
    const reservation = book(then, {
      tenantId: MAIN_COMPANY,
      customerId: addCustomer(store, { tenantId: MAIN_COMPANY, name, phone }).id,
      address: `云栖雅苑${flat}`,
      money: 50_000,
      signDate: addDays(today(store), 10 - daysAgo),
      ...{ signEmpId: agent.empId, maintainerId: agent.empId, deptId: agent.deptId },
      terms: { rentYear: 1, agreePrice: 320_000, agreeDeposit: 320_000, agreeDepositMonth: 1, agreePeriodMonth: 3 },
    })
    // Looks for the bill only when called, so a caller can leave it unpaid. It works while a
    // deposit bill is unsettled, hence once per reservation here.
    const pay = () => collectBill(then, { billId: unpaidBill(store, reservation)!.id, empId: bookkeeperId })
    return { reservation, then, pay }
  }

  const asked = [
    [reserve('邵文博', '13757120316', '3幢1单元502', 1), AuditStatus.running],
    [reserve('温雨桐', '13757120428', '3幢2单元801', 3), AuditStatus.rejected],
  ] as const
  // The order matters: the deposit is collected, the reservation is submitted, and only then is
  // there an approval for `playApproval` to bring to its outcome.
  for (const [{ reservation, then, pay }, outcome] of asked) {
    pay()
    submitReservation(then, agent, reservation)
    playApproval(store, reservation.id, outcome, '约定租金低于底价，请核对')
  }

  const cancelled = reserve('卢嘉禾', '13757120573', '5幢1单元303', 8)
  cancelled.pay()
  // Nothing is paid back of the 50,000 fen that were collected just before.
  const refund = { refundMoney: 0, refundMode: RefundMode.byHand, refundComment: '工作调动，不再租房', picIdList: [] }
  cancel(cancelled.then, cancelled.reservation, refund, agent.empId)

  // `pay` is never called, so the deposit bill is still open when the reservation is voided, as
  // the reason says.
  const dropped = reserve('严思远', '13757120659', '5幢2单元1102', 12)
  invalidate(dropped.then, dropped.reservation, 'void', '一直未付定金，联系不上')
}
