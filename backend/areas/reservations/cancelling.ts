import { FeeDirection } from '@/areas/bills/codes'
import { payMethodTag } from '@/areas/fees/rules/payment'
import type { Cancellation } from '@/areas/reservations/api'
import { BookStatus, RefundMode } from '@/areas/reservations/codes'
import { DEPOSIT_UNDER_APPROVAL, wayBackObstacles } from '@/areas/reservations/rules/record'
import { BelongType } from '@/areas/wallet/codes'
import type { Fen } from '@/core/money'
import { requireAmount } from '../../checks'
import { fail } from '../../context'
import type { Store } from '../../store'
import { refuseUnderApproval } from '../approvals/state'
import { feeSubjects } from '../billPlan/generator'
import { addBill, collectBill, methodByTag } from '../bills/bills'
import type { Bill } from '../bills/model'
import { followReservation } from '../clues/actions'
import { customerOf } from '../people/customers'
import { book as bookInWallet } from '../wallet/ledger'
import { billOf, depositLine } from './actions'
import { isDepositUnderApproval } from './guards'
import type { Reservation } from './model'
import { bookStatus, onlinePayments, receivedFor } from './state'
import { onlinePayInfo } from './views'

const penaltySubject = feeSubjects.find(({ name }) => name === '违约金')!

/** No more goes back than came online; the rest stays on the bill. */
function refundOnline(store: Store, reservation: Reservation, bill: Bill, refund: Fen): void {
  const [obstacle] = wayBackObstacles(onlinePayInfo(store, reservation))
  if (obstacle) fail(`${obstacle}，不支持原路退回`)
  const party = customerOf(store, reservation).name
  let left = refund
  for (const { tenantId, payeeId: payerId, amount: paid } of onlinePayments(store, reservation)) {
    const amount = Math.min(paid, left)
    if (amount)
      bookInWallet(store, {
        tenantId,
        payerId,
        type: BelongType.refund,
        amount,
        party,
        summary: bill.name,
        billId: bill.id,
      })
    left -= amount
  }
  collectBill(store, { billId: bill.id, money: refund - left, methodId: methodByTag(payMethodTag.platform), empId: '' })
}

/** One bill gives the whole deposit back and charges the penalty against it: what is left on it is the refund. */
export function cancel(store: Store, reservation: Reservation, query: Omit<Cancellation, 'id'>, empId: string): void {
  if (bookStatus(store, reservation) !== BookStatus.awaited) fail('只有待入住的预定才可退定')
  refuseUnderApproval(store, reservation.id, '预定正在审批中，不可退定')
  if (isDepositUnderApproval(store, reservation)) fail(DEPOSIT_UNDER_APPROVAL)
  const deposit = receivedFor(store, reservation)
  const money = requireAmount(query.refundMoney, '退还金额', { min: 0, max: deposit })
  const penalty = deposit - money
  const penaltyLine = {
    subjectId: penaltySubject.id,
    subjectName: penaltySubject.name,
    direction: FeeDirection.receive,
    money: penalty,
  }
  const lines = [depositLine(deposit, FeeDirection.pay), ...(penalty ? [penaltyLine] : [])]
  const bill = deposit
    ? addBill(store, { ...billOf(store, reservation), name: '退定退款', comment: query.refundComment, lines })
    : undefined
  reservation.refund = { money, penalty, billId: bill?.id, fileIds: query.picIdList ?? [] }
  reservation.ended = { how: 'cancelled', time: store.now(), reason: query.refundComment ?? '' }
  followReservation(store, reservation, empId)
  if (bill && !money) collectBill(store, { billId: bill.id, methodId: methodByTag(payMethodTag.carryOver), empId })
  else if (bill && query.refundMode === RefundMode.wayItCame) refundOnline(store, reservation, bill, money)
}
