/*
 * Corrects, enters, voids and deletes flows that already exist. Changes go through flowToChange,
 * which asks for the right, finds the flow and refuses one that is void or under approval;
 * flowToCorrect adds the rule for online payments. Voiding only submits a request for approval,
 * while the other changes are written straight into the stored flow. Deleting takes only what is
 * already void.
 */
import {
  deleteBillFlow,
  editBillFlow,
  editBillFlowPracticalTime,
  getBillFlowEarnestUse,
  voidBillFlow,
} from '@/areas/bills/api/flows'
import { FlowStatus } from '@/areas/bills/codes'
import { mayEditOnlinePayment } from '@/areas/bills/rules/decisions'
import { isWaiverMethod, unchangeableMethods } from '@/areas/bills/rules/flowOperations'
import type { Mark } from '@/core/marks'
import { requireRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import type { Store } from '../../store'
import { departmentsBelow, departmentTree } from '../accounts/departments'
import { submitForApproval } from '../approvals/actions'
import { refuseUnderApproval } from '../approvals/state'
import { flowVoidScene, summaryOf } from './approvals'
import { refuseRestricted } from './changing'
import { requireDay, requireMethod, requireReason, tagOfMethod } from './guards'
import type { Flow } from './model'
import { amountsOf, billIdsOf, keepersOf } from './state'
import { billOfFlow, isCarryOver, isOnline } from './views'

/**
 * A deleted flow stays in the table with a flag, so it has to be answered here as one that doesn't
 * exist.
 */
const findFlow = (context: Context, id: string): Flow => {
  const flow = ownRecord(context, context.store.billFlows.get(id), '流水不存在')
  return flow.isDeleted ? fail('流水不存在', 404) : flow
}

/**
 * One bill whose reservation ended as used is enough. A bill from another source finds no
 * reservation under its sourceId and doesn't count.
 */
const isUsedEarnest = (store: Store, flow: Flow) =>
  billIdsOf(flow).some(id => store.reservations.get(store.bills.known(id)?.sourceId)?.ended?.how === 'used')

/** Voiding would ask for money again that lies in the wallet, or that another bill has handed on. */
function refuseMoved(flow: Flow): void {
  if (isOnline(flow) && !flow.walletFlowId) fail('线上收付的流水不可作废，请另建退款账单')
  if (isCarryOver(flow)) fail('结转的流水不可单独作废，请另建账单调整')
}

/**
 * The first reason that holds is the one told. In voidBillFlow, flowToChange has already asked
 * about a running approval, so there the last check finds nothing more.
 */
export function refuseVoiding(store: Store, flow: Flow): void {
  if (isUsedEarnest(store, flow)) fail('已被签约抵扣，不可作废')
  refuseMoved(flow)
  refuseUnderApproval(store, flow.id, '流水正在审批中，不可作废')
}

/**
 * The right comes first, so whoever lacks it doesn't learn whether the flow exists. The flow
 * returned is the stored one, and callers write into it.
 */
function flowToChange(context: Context, id: string, mark: Mark): Flow {
  requireRight(context, mark)
  const flow = findFlow(context, id)
  if (flow.status === FlowStatus.void) fail('流水已作废')
  refuseUnderApproval(context.store, id)
  return flow
}

/** For changes to how and when it was paid. */
function flowToCorrect(context: Context, id: string): Flow {
  const { store } = context
  const flow = flowToChange(context, id, 'mk_finance_bill_flow_bjsfktj')
  // The setting is read for the department that keeps the bill, not for that of the person who
  // asks.
  const { deptId } = keepersOf(store, billOfFlow(store, flow))
  return isOnline(flow) && !decided(store, mayEditOnlinePayment, deptId) ? fail('线上收付的流水不可修改') : flow
}

export const flowHandlers = [
  answer(editBillFlow, (query, context) => {
    const { store, me } = context
    // Two forms share this endpoint, and the presence of the key, whatever its value, tells a
    // change of method from an entry into the books.
    if ('updateType' in query) {
      const flow = flowToCorrect(context, query.id)
      if (isWaiverMethod(tagOfMethod(flow.methodId))) fail('免收、免付的流水不可修改途径')
      if (isCarryOver(flow)) fail('结转的流水不可修改途径')
      flow.methodId = requireMethod(query.paymentMethod, unchangeableMethods)
      return
    }
    // The status decides which right is needed, so the flow has to be looked up before
    // flowToChange can ask for it.
    const isEntered = findFlow(context, query.id).status === FlowStatus.entered
    const flow = flowToChange(
      context,
      query.id,
      isEntered ? 'mk_finance_bill_flow_bjrzxx' : 'mk_finance_bill_flow_qrrz',
    )
    const time = requireDay(query.settleTime, '入账日期')
    // These are the departments of the flow's own tenant. All is checked before the entry is
    // written, so a refusal leaves the flow as it was.
    const departments = departmentsBelow(store, departmentTree(store, flow.tenantId).id)
    if (!departments.includes(query.settleDeptId)) fail('请选择入账门店(部门)')
    flow.entry = { time, deptId: query.settleDeptId, remark: query.settleRemark, empId: me.employee.empId }
    flow.status = FlowStatus.entered
  }),

  answer(editBillFlowPracticalTime, ({ id, practicalTime }, context) => {
    const flow = flowToCorrect(context, id)
    // Put as a negation, this also refuses a missing time or NaN, for which both comparisons are
    // false.
    if (!(practicalTime > 0 && practicalTime <= context.store.now())) fail('实际收付款时间不能晚于当前时间')
    flow.practicalTime = practicalTime
  }),

  /** Asked before the reason is typed, so it also tells what can't be voided at all. */
  answer(getBillFlowEarnestUse, ({ id }, context) => {
    const flow = findFlow(context, id)
    refuseMoved(flow)
    if (isUsedEarnest(context.store, flow)) fail('已被签约抵扣，不可作废')
    for (const billId of billIdsOf(flow)) refuseRestricted(context, context.store.bills.known(billId)!)
  }),

  answer(voidBillFlow, ({ id, invalidReason }, context) => {
    const { store, me } = context
    const flow = flowToChange(context, id, 'mk_finance_bill_flow_zf')
    refuseVoiding(store, flow)
    for (const billId of billIdsOf(flow)) refuseRestricted(context, store.bills.known(billId)!)
    const reason = requireReason(invalidReason, '请输入作废原因')
    // The reason goes in twice: as a line for the approver to read, and as data for the scene.
    const lines = [...summaryOf(store, billOfFlow(store, flow), amountsOf(flow).money), `作废原因：${reason}`]
    return submitForApproval(store, flowVoidScene, { by: me.employee, bizId: id, lines, data: { reason } })
  }),

  answer(deleteBillFlow, ({ id }, context) => {
    requireRight(context, 'mk_finance_bill_flow_sc')
    const flow = findFlow(context, id)
    if (flow.status !== FlowStatus.void) fail('只有已作废的流水可以删除')
    flow.isDeleted = true
  }),
]
