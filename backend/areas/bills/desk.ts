// The company's bills and fee lines. Rows and sums come from one selection.
import {
  billBizStatNew,
  billDetailBizStat,
  billDetailList,
  billList,
  type DeskCriteria,
  type DeskStat,
} from '@/areas/bills/api/desk'
import { BillScene, BillStatus, BillSubStatus, BillTab, DueSet } from '@/areas/bills/codes'
import { withRight } from '../../checks'
import { addDays, today } from '../../clock'
import { answer, type Context } from '../../context'
import { page } from '../../queries'
import type { Store } from '../../store'
import { closerStates } from './billLists'
import { allOf, billTests, isSet, withinAmounts, withinDays } from './filters'
import { listMarks } from './guards'
import { billOfLine, toFeeLine, type LineOfBill } from './lines'
import type { Bill, BillLine } from './model'
import { stateOf } from './state'
import { amountsOfLine, countedAmounts, DEPOSITS_ONLY, isDepositLine, statOf, type Amounts } from './totals'
import { isUntied, toBill, type BillWithState } from './views'

type Query = DeskCriteria & { id?: string }

const tabSigns: Record<number, number> = { [BillTab.receivable]: 1, [BillTab.payable]: -1, [BillTab.balancing]: 0 }

const lineTest = ({ feeSubjectIdList, feeBizType }: Query) =>
  allOf<BillLine>(
    feeSubjectIdList?.length && (line => feeSubjectIdList.includes(line.subjectId)),
    Number(feeBizType) === DEPOSITS_ONLY && isDepositLine,
  )

/** What bills and their lines are both narrowed by, and the `further` test. */
function candidates(
  context: Context,
  query: Query,
  bills: readonly Bill[],
  further?: (row: BillWithState) => boolean,
): BillWithState[] {
  const { store } = context
  const suitsLine = lineTest(query)
  const sign = tabSigns[Number(query.type)]
  const wantsOverdue = query.isOverdue || query.exBillStatusList?.includes(BillSubStatus.overdue)
  const now = store.now()
  const suitsBill = allOf<Bill>(
    query.freeBill && isUntied,
    isSet(query.isLock) && (bill => bill.isLocked === !!Number(query.isLock)),
    // Spares working out the state of all that are still to come.
    wantsOverdue && (bill => bill.due < now),
    withinDays(query.predictTimeBegin, query.predictTimeEnd, bill => bill.due),
    withinDays(query.createTimeBegin, query.createTimeEnd, bill => bill.createTime),
    bill => bill.lines.some(suitsLine),
    billTests(context, query),
  )
  const suitsState = allOf<BillWithState>(
    sign !== undefined && (({ state }) => Math.sign(state.total) === sign),
    withinDays(query.practicalTimeBegin, query.practicalTimeEnd, ({ state }) => state.settledAt),
    withinAmounts(query.overdueDayMin, query.overdueDayMax, ({ state }) => state.overdueDays),
    ...(query.exBillStatusList ?? []).map(code => closerTest(store, Number(code))),
    further,
  )
  // In one pass: to keep the states of all bills until the end would take longer than to work them out.
  const found: BillWithState[] = []
  for (const bill of bills.filter(suitsBill)) {
    const row = { bill, state: stateOf(store, bill) }
    if (suitsState(row)) found.push(row)
  }
  return found
}

function closerTest(store: Store, code: number): ((row: BillWithState) => boolean) | undefined {
  const day = today(store)
  if (code === DueSet.sevenDays || code === DueSet.today)
    return withinDays(day, addDays(day, code === DueSet.today ? 0 : 6), ({ bill }) => bill.due)
  // Here the bills that balance have a state of their own.
  if (code === BillSubStatus.toReceive) return ({ state }) => state.outstanding > 0
  return ({ state }) => closerStates[code]?.(state) ?? true
}

function selectBills(context: Context, query: Query): BillWithState[] {
  const { bills } = context.store
  const { notOccurredMoneyRangeStart: least, notOccurredMoneyRangeEnd: most } = query
  return candidates(
    context,
    query,
    query.id ? bills.among([query.id]) : bills.all(),
    allOf<BillWithState>(
      query.billStatus && (({ state }) => state.status === Number(query.billStatus)),
      Number(query.sceneStatus) === BillScene.underWay && (({ state }) => state.isUnderWay),
      withinAmounts(least, most, ({ state }) => Math.abs(state.outstanding)),
    ),
  )
}

function selectLines(context: Context, query: Query): LineOfBill[] {
  const { store } = context
  const suitsLine = lineTest(query)
  const { notOccurredMoneyRangeStart: least, notOccurredMoneyRangeEnd: most } = query
  const isOpen = ({ state, own }: LineOfBill) => state.status === BillStatus.unsettled && own.open > 0
  return candidates(context, query, query.id ? [billOfLine(store, query.id) ?? []].flat() : store.bills.all())
    .flatMap(({ bill, state }) => (bill.closed === 'void' ? [] : state.lines.map(own => ({ bill, state, own }))))
    .filter(
      allOf<LineOfBill>(
        query.id && (({ own }) => own.line.id === query.id),
        ({ own }) => suitsLine(own.line),
        query.feeDirection && (({ own }) => own.line.direction === Number(query.feeDirection)),
        isSet(query.isOccur) && (Number(query.isOccur) ? ({ own }) => own.open === 0 : isOpen),
        query.isBadDebt && (({ state, own }) => state.status === BillStatus.badDebt && own.open > 0),
        query.isOverdue && (row => isOpen(row) && row.state.overdueDays > 0),
        withinAmounts(least, most, ({ own }) => own.open),
      ),
    )
}

const sortValues: Record<string, (row: BillWithState) => number> = {
  fb_predict_time: ({ bill }) => bill.due,
  fbd_predict_time: ({ bill }) => bill.due,
  fb_finish_time: ({ state }) => state.settledAt ?? 0,
  fb_update_time: ({ bill }) => bill.updateTime,
}

/** The newest first, unless asked otherwise. */
function sorted<Row extends BillWithState>(rows: Row[], { sort = '', order }: Query): Row[] {
  const valueOf = sortValues[sort]
  if (!valueOf) return rows.sort((one, other) => other.bill.createTime - one.bill.createTime)
  const direction = order === 'desc' ? -1 : 1
  return rows.sort((one, other) => direction * (valueOf(one) - valueOf(other)))
}

function toStat(amounts: Amounts[]): DeskStat {
  const stat = statOf(amounts)
  return {
    ...stat,
    incomeAmountTotal: stat.incomeNeedAmountTotal,
    expendAmountTotal: stat.expendNeedAmountTotal,
    amountDiffTotal: stat.needAmountDiffTotal,
  }
}

export const deskHandlers = withRight(listMarks, [
  answer(billList, (query, context) => {
    const { records, ...totals } = page(sorted(selectBills(context, query), query), query)
    return { ...totals, records: records.map(row => toBill(context, row)) }
  }),
  answer(billBizStatNew, (query, context) => toStat(countedAmounts(selectBills(context, query), query))),
  answer(billDetailList, (query, context) => {
    const { records, ...totals } = page(sorted(selectLines(context, query), query), query)
    return { ...totals, records: records.map(row => toFeeLine(context, row)) }
  }),
  answer(billDetailBizStat, (query, context) =>
    toStat(selectLines(context, query).map(({ own, state }) => amountsOfLine(own, state))),
  ),
])
