// The money of a move, whatever its two records are.
import type { PlanGroup } from '@/areas/billPlan/api'
import { billsOf, carriedOf, isCovered } from '@/areas/billPlan/rules/plan'
import type { PayInfo } from '@/areas/endings/api'
import { payMethodTag } from '@/areas/fees/rules/payment'
import type { CarryOverQuery, MovePreview } from '@/areas/moves/api'
import { carriedIn, paidFrom, refundOf } from '@/areas/moves/rules/carryOver'
import { parseDate } from '@/core/date'
import { formatYuan } from '@/core/money'
import { requireRight } from '../../checks'
import { fail, type Context } from '../../context'
import type { Store } from '../../store'
import { bookByHand } from '../bills/approvals'
import { collectBill, methodByTag, spreadOver, stateOf } from '../bills/bills'
import { redeemCoupons } from '../coupons/actions'
import { billsOfEnding } from '../endings/state'

export const carryOverMethod = methodByTag(payMethodTag.carryOver)

export function previewMove(
  plan: PlanGroup[],
  { quitBillDetailList = [], isBreakDeduct }: Partial<CarryOverQuery>,
): MovePreview {
  const addCalDtoList = paidFrom(isBreakDeduct ? refundOf(quitBillDetailList) : 0, plan)
  const paidMoney = carriedIn(addCalDtoList)
  const comment = paidMoney ? `结转抵扣${formatYuan(paidMoney)}` : undefined
  return { addCalDtoList, quitBillDetailList, paidMoney, comment }
}

/** The plan from which the new bills are made. Its ticks and coupons wait for `settleMove`, as the refund comes first. */
export const unsettled = (billInfos: readonly PlanGroup[]): PlanGroup[] =>
  billInfos.map(group => ({
    ...group,
    bills: group.bills.map(bill => ({ ...bill, isDealWith: 0, couponInfo: undefined })),
  }))

export interface MoveMoney {
  /** The record that has just been ended and settled. */
  fromId: string
  /** The new record's bills, in the order of the plan that they were made from. */
  billIds: readonly string[]
  billInfos: readonly PlanGroup[]
  isBreakDeduct: 0 | 1
  payInfo?: PayInfo
}

/** The refund leaves the settlement and enters the new bills by flows of the same sum, so no money comes or goes. */
function carryOver(store: Store, empId: string, { fromId, billIds, billInfos, isBreakDeduct }: MoveMoney): void {
  const money = carriedIn(billInfos)
  if (!money) return
  const settlement = billsOfEnding(store, fromId).find(({ sourceId }) => sourceId === fromId)
  if (!isBreakDeduct || !settlement || money > -stateOf(store, settlement).outstanding)
    fail('结转金额与退租费用不一致，请重新预览账单')
  const payment = { methodId: carryOverMethod, empId }
  collectBill(store, { ...payment, money, billId: settlement.id, note: '结转至新账单' })
  for (const [index, planned] of billsOf(billInfos).entries()) {
    const [billId, share] = [billIds[index]!, carriedOf(planned)]
    if (!share) continue
    if (share > stateOf(store, store.bills.get(billId)!).outstanding) fail('结转金额不能超过账单的应收金额')
    collectBill(store, { ...payment, billId, money: share, note: `由账单${settlement.number}结转` })
  }
}

/** Carries the refund over, then spends the coupons and books what was paid on the spot. */
export function settleMove(context: Context, move: MoveMoney): void {
  const { store, me } = context
  const { paymentMethod: methodId, paymentNote: note, voucherIdList: voucherIds, practicalTime } = move.payInfo ?? {}
  carryOver(store, me.employee.empId, move)
  for (const [index, planned] of billsOf(move.billInfos).entries()) {
    if (!planned.isDealWith || isCovered(planned)) continue
    requireRight(context, 'mk_finance_bill_sk', '您无权限收款，请取消勾选已收付的账单')
    const bill = store.bills.get(move.billIds[index])!
    if (planned.couponInfo) redeemCoupons(store, bill, planned.couponInfo.couponReceiveIdList)
    const state = stateOf(store, bill)
    if (!state.outstanding) continue
    const payment = { note, voucherIds, methodId: methodId || fail('请选择支付方式') }
    bookByHand(store, me.employee, spreadOver(state, bill.id), {
      ...payment,
      time: parseDate(practicalTime)?.getTime(),
    })
  }
}
