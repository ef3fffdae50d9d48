/*
 * Adds up money for the analysis in two ways: flowsIn picks cash flows by the day they took place,
 * and collectionOver picks bills by the day they fall due. The two therefore need not agree for
 * the same month. Both narrow the scope with the same test on the bill. The summary of cash flow
 * groups the flows by the department or person that keeps their bill, and totals each group.
 */
import { getCashFlowSummary } from '@/areas/analysis/api/money'
import type { Scope } from '@/areas/analysis/api/scope'
import { RankKind } from '@/areas/analysis/codes'
import { FlowStatus } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import type { Fen } from '@/core/money'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { nameOfDepartment } from '../accounts/departments'
import { billTests } from '../bills/filters'
import type { Flow } from '../bills/model'
import { collectedOf, keepersOf } from '../bills/state'
import { billOfFlow, cashOf } from '../bills/views'
import { groupBy } from '../houses/boards'
import { staffOf } from '../houses/staff'
import { isIn, spanOf, type Span } from './spans'

/** The test that the lists of bills and flows use, so that their totals are these. */
const billsWithin = (context: Context, { deptId, empId }: Scope) => billTests(context, { deptId, maintainerId: empId })

/**
 * A flow has no scope of its own: the bill behind it is tested. This comes last, so that no bill
 * is looked up for flows that are deleted, void or outside the span.
 */
export function flowsIn(context: Context, scope: Scope, span: Span): Flow[] {
  const { store } = context
  const suits = billsWithin(context, scope)
  return store.billFlows
    .all()
    .filter(flow => !flow.isDeleted && flow.status !== FlowStatus.void && isIn(span, flow.practicalTime))
    .filter(flow => suits(billOfFlow(store, flow)))
}

function totalsOf(flows: readonly Flow[]): { income: Fen; expend: Fen; diff: Fen } {
  const amounts = flows.map(cashOf)
  // Both sums are positive, split by sign: 500, -200 and 300 give an income of 800, an expend of
  // 200 and a diff of 600.
  const [income, expend] = [sumOf(amounts, money => Math.max(money, 0)), sumOf(amounts, money => Math.max(-money, 0))]
  return { income, expend, diff: income - expend }
}

/** What the bills that are due within each span ask for, and what has come of that. No two spans overlap. */
export function collectionOver(context: Context, scope: Scope, spans: readonly Span[]) {
  const { store } = context
  const suits = billsWithin(context, scope)
  // One sum for each span, in the same order; callers rely on the index.
  const sums = spans.map(() => ({ receivable: 0, collected: 0 }))
  // Thousands of bills fall due on the same few days.
  const dueOn = new Map<number, (typeof sums)[number] | undefined>()
  const sumOn = (due: number) => {
    // A day outside all spans gives index -1 and so undefined, which is stored as well. That is
    // why the test is `has` and not the value.
    if (!dueOn.has(due)) dueOn.set(due, sums[spans.findIndex(span => isIn(span, due))])
    return dueOn.get(due)
  }

  for (const bill of store.bills.all()) {
    const sum = sumOn(bill.due)
    // Bills closed in some other way than 'void' still count.
    if (!sum || bill.closed === 'void' || !suits(bill)) continue
    const { total, occurred } = collectedOf(store, bill)
    // A bill with a negative total is left out of both sums, so it does not lower what is
    // receivable.
    if (total < 0) continue
    sum.receivable += total
    sum.collected += occurred
  }
  return sums
}

export const cashFlowHandlers = withRight('mk_fin_bill_flow', [
  answer(getCashFlowSummary, ({ groupMode, deptId, practicalTimeBegin, practicalTimeEnd }, context) => {
    const { store } = context
    const flows = flowsIn(context, { deptId }, spanOf({ beginTime: practicalTimeBegin, endTime: practicalTimeEnd }))
    const byPerson = Number(groupMode) === RankKind.employees
    // Serves both to group the flows and to name the groups, so that id and group cannot drift
    // apart.
    const keeperOf = (flow: Flow) => keepersOf(store, billOfFlow(store, flow))[byPerson ? 'maintainerId' : 'deptId']
    const dataList = groupBy(flows, keeperOf).map(own => {
      // A group holds at least one flow and all its flows share the key, so the first one speaks
      // for all.
      const id = keeperOf(own[0]!)
      const { income, expend, diff } = totalsOf(own)
      const name = (byPerson ? staffOf(store, id).name : nameOfDepartment(store, id)) || '未分配'
      return {
        id,
        [byPerson ? 'empName' : 'deptName']: name,
        incomeAmount: income,
        expendAmount: expend,
        totalBalance: diff,
      }
    })
    // Taken from the flows themselves and not from the rows.
    const { income, expend, diff } = totalsOf(flows)
    return {
      incomeSummary: income,
      expendSummary: expend,
      diffSummary: diff,
      dataList: dataList.sort((one, other) => other.incomeAmount - one.incomeAmount),
    }
  }),
])
