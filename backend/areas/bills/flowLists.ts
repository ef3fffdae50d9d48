/*
 * Answers the list of flows and the totals over them. flowsAsked checks the right and gathers the
 * candidates, and select narrows them by the tests of the flow and of its bill. The list and the
 * totals both start from select, so the same query means the same flows, except that the totals
 * leave out void ones unless a status is asked for.
 */
import { AuditStatus } from '@/areas/approvals/codes'
import { billOwner } from '@/areas/bills/api/bills'
import { billFlowList, billFlowStat, type BillFlowQuery } from '@/areas/bills/api/flows'
import { FeeDirection, FlowStatus } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { requireRight } from '../../checks'
import { answer, type Context } from '../../context'
import { newestFirst, page } from '../../queries'
import { departmentOfEmployee, departmentsBelow } from '../accounts/departments'
import { approvalOf, auditStatusOf } from '../approvals/state'
import { billsOf } from './billLists'
import { allOf, billTests, isSet, withinAmounts, withinDays } from './filters'
import { recordMarks } from './guards'
import type { Flow } from './model'
import { amountsOf } from './state'
import { billOfFlow, cashOf, entryOf, toFlow } from './views'

/** Those of a house or room, for whoever sees its bills, or of the whole company. */
function flowsAsked(context: Context, { id, houseId, housePid }: BillFlowQuery): Flow[] {
  const { billFlows } = context.store
  requireRight(context, houseId || housePid ? recordMarks : 'mk_fin_bill_flow')
  // An id wins over a house, but select still tests what is found, so a deleted flow stays out.
  if (id) return billFlows.among([id])
  if (!houseId && !housePid) return billFlows.all()
  // A house that is its own parent stands for all that belongs to it.
  const house = { bizType: billOwner.house, id: houseId === housePid ? '' : (houseId ?? ''), pid: housePid }
  // A flow that settles two of these bills is found under both. The Set keeps it once, so that it
  // is neither listed nor summed twice.
  return [...new Set(billsOf(context, house).flatMap(({ bill }) => billFlows.by('bill', bill.id)))]
}

function select(context: Context, query: BillFlowQuery): Flow[] {
  const { store } = context
  const suitsBill = billTests(context, query)
  const confirming = departmentsBelow(store, query.affirmEmpDeptId)
  // Without a passed approval there is no time, and a flow without one fails as soon as either
  // bound is set.
  const passedAt = ({ id }: Flow) =>
    auditStatusOf(store, id) === AuditStatus.passed ? approvalOf(store, id)!.endTime : undefined
  // Where no money moved, the sign of the exemption decides: money 0 with exempt -500 is an
  // expense.
  const isIncome = (flow: Flow) => (amountsOf(flow).money || amountsOf(flow).exempt) >= 0
  // The range of amounts ignores direction: an expense of -500 is found between 400 and 600.
  return flowsAsked(context, query).filter(
    allOf<Flow>(
      flow => !flow.isDeleted,
      isSet(query.status) && (flow => flow.status === Number(query.status)),
      query.feeDirection && (flow => isIncome(flow) === (Number(query.feeDirection) === FeeDirection.receive)),
      query.auditStatus && (flow => auditStatusOf(store, flow.id) === Number(query.auditStatus)),
      query.paymentMethodList?.length && (flow => query.paymentMethodList!.includes(flow.methodId)),
      query.affirmEmpId && (flow => entryOf(store, flow)?.empId === query.affirmEmpId),
      confirming.length && (flow => confirming.includes(departmentOfEmployee(store, entryOf(store, flow)?.empId))),
      withinDays(query.practicalTimeBegin, query.practicalTimeEnd, flow => flow.practicalTime),
      withinDays(query.auditPassDateStart, query.auditPassDateEnd, passedAt),
      withinAmounts(query.totalMoneyRangeStart, query.totalMoneyRangeEnd, flow => Math.abs(amountsOf(flow).money)),
      flow => suitsBill({ ...billOfFlow(store, flow), party: flow.party }),
    ),
  )
}

export const flowListHandlers = [
  answer(billFlowList, (query, context) => {
    const { records, ...totals } = page(newestFirst(select(context, query)), query)
    return { ...totals, records: records.map(flow => toFlow(context, flow)) }
  }),
  /** Void flows count only where nothing else is asked for. */
  answer(billFlowStat, (query, context) => {
    // Where a status is asked for, select has left no other, so void flows pass only if they were
    // asked for.
    const amounts = select(context, query)
      .filter(flow => flow.status !== FlowStatus.void || isSet(query.status))
      .map(cashOf)
    const incomeAmountTotal = sumOf(amounts, money => Math.max(money, 0))
    const expendAmountTotal = sumOf(amounts, money => Math.min(money, 0))
    // Expenses stay negative, hence the sum: 500 and -200 make a difference of 300.
    return { incomeAmountTotal, expendAmountTotal, amountDiffTotal: incomeAmountTotal + expendAmountTotal }
  }),
]
