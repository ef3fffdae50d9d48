import { AuditScene } from '@/areas/approvals/codes'
import { FlowStatus } from '@/areas/bills/codes'
import { directionWord } from '@/areas/bills/rules/amounts'
import { formatMoney, type Fen } from '@/core/money'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { submitForApproval } from '../approvals/actions'
import { defineScene } from '../approvals/scenes'
import { settleLines, voidBill, voidFlow, type Payment, type Settling } from './bills'
import type { Bill, Flow } from './model'
import { amountsOf, payerOf } from './state'
import { addressOfBill, billOfFlow } from './views'

/** What an approver reads first about money on a bill: who pays or gets it, how much, and what is waived with it. */
export const summaryOf = (
  store: Store,
  bill: Bill,
  money: Fen,
  { party = payerOf(store, bill).payerName, exempt = 0 } = {},
): string[] =>
  [
    ['账单', bill.name],
    ['房源', addressOfBill(store, bill)],
    [money < 0 ? '收款人' : '付款人', party],
    [`${directionWord(money)}款金额`, formatMoney(Math.abs(money), { unit: true })],
    [`免${directionWord(exempt)}金额`, exempt && formatMoney(Math.abs(exempt), { unit: true })],
  ].flatMap(([label, text]) => (text ? [`${label}：${text}`] : []))

/** The money has come, so the flow counts at once; a refusal takes it back. */
const flowScene = defineScene(AuditScene.billFlow, {
  refused(store, { bizId, submitterId }, how) {
    const flow = store.billFlows.get(bizId)!
    if (flow.status !== FlowStatus.void)
      voidFlow(store, flow, submitterId, how === 'rejected' ? '审批驳回' : '审批撤销')
  },
})

export const entryScene = defineScene(AuditScene.billEntry, { isEditable: true })

export const billVoidScene = defineScene<{ reason: string }>(AuditScene.billVoid, {
  passed: (store, { bizId, submitterId, data }) => voidBill(store, store.bills.get(bizId)!, submitterId, data.reason),
  forgetsRefusal: true,
})

export const flowVoidScene = defineScene<{ reason: string }>(AuditScene.flowVoid, {
  passed: (store, { bizId, submitterId, data }) =>
    voidFlow(store, store.billFlows.get(bizId)!, submitterId, data.reason),
  forgetsRefusal: true,
})

/** Books what an employee has received, paid or waived. It waits for the accountants, and for approval where that is ruled. */
export function bookByHand(store: Store, by: Employee, settlings: Settling[], payment: Omit<Payment, 'empId'>): Flow {
  const flow = settleLines(store, settlings, { ...payment, empId: by.empId, status: FlowStatus.toEnter })
  const { money, exempt } = amountsOf(flow)
  const lines = summaryOf(store, billOfFlow(store, flow), money, { exempt })
  submitForApproval(store, flowScene, { by, bizId: flow.id, lines })
  return flow
}
