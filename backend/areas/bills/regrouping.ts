// Splitting a bill, and making one of several.
import { AuditStatus } from '@/areas/approvals/codes'
import {
  billSplitPreview,
  combineBills,
  listCombinableBills,
  splitBill,
  type Period,
  type SplitPart,
} from '@/areas/bills/api/regrouping'
import { BillStatus, SplitType } from '@/areas/bills/codes'
import { shareOut, sumOf } from '@/areas/bills/rules/amounts'
import { daysOf, linesOfPart, MOST_PARTS, splitPeriod, splitScope } from '@/areas/bills/rules/split'
import { rentSubjectIds } from '@/areas/fees/rules/subjects'
import { requireAmount, requireRight } from '../../checks'
import { addDays } from '../../clock'
import { answer, fail, type Context } from '../../context'
import { feeSubjectGroups } from '../../core/dictionaries'
import type { Store } from '../../store'
import { auditStatusOf } from '../approvals/state'
import { addBill, logBill } from './bills'
import { nameAfter } from './entering'
import { billToChange } from './changing'
import { findBill, isRefusedEntry, refuseStale, requireDay, requirePeriod } from './guards'
import type { Bill, BillLine } from './model'
import { awaitedRechargeOf, payerOf, stateOf, validFlows } from './state'
import { anyContract } from '../contracts/find'
import { toBill } from './views'

const rents = rentSubjectIds(feeSubjectGroups)
const typeOf = ({ subjectId }: BillLine) => (rents.includes(subjectId) ? SplitType.rent : SplitType.otherFees)
const openLines = (store: Store, bill: Bill) => stateOf(store, bill).lines.filter(({ open }) => open > 0)

/** The bills that the terms of a contract or a stay have made, where this is one of them. */
function plannedWith(store: Store, { id, sourceId }: Bill) {
  const record = anyContract(store, sourceId) ?? store.checkIns.get(sourceId)
  return record?.plannedBillIds.includes(id) ? record.plannedBillIds : undefined
}

function billToSplit(context: Context, id: string): Bill {
  const bill = billToChange(context, id, 'split')
  return awaitedRechargeOf(context.store, bill) ? fail('待支付的充值账单不可拆分') : bill
}

/** The periods that the user has fixed, and the days that are left in even parts. */
function layOut(whole: Period, count: number, fixed: Period[]): Period[] {
  const periods = fixed.slice(0, count).map(({ beginTime, endTime }) => {
    const { begin, end } = requirePeriod(beginTime, endTime)
    return { beginTime: begin, endTime: end }
  })
  // A part that begins later or earlier takes the end of the one before it along.
  periods.forEach((period, index) => index && (periods[index - 1]!.endTime = addDays(period.beginTime, -1)))
  if (
    periods.some(period => period.beginTime < whole.beginTime || period.endTime > whole.endTime || daysOf(period) < 1)
  )
    fail('拆分周期须在账单周期内，且不能重叠')
  let beginTime = periods.length ? addDays(periods.at(-1)!.endTime, 1) : whole.beginTime
  for (let left = count - periods.length; left > 0; left--) {
    const days = Math.floor(daysOf({ beginTime, endTime: whole.endTime }) / left)
    if (days < 1) fail(`账单周期不足以拆分${count}次`)
    periods.push({ beginTime, endTime: addDays(beginTime, days - 1) })
    beginTime = addDays(beginTime, days)
  }
  return periods
}

/** Bills that were combined come apart as they were, where there are to be as many. */
function periodsBefore(whole: Period, count: number, lines: readonly BillLine[]): Period[] {
  // What begins in the midst of a line was no bill of its own, but was put on that one's, as a meter's fee.
  const isBorder = (day: number) =>
    day > whole.beginTime && day <= whole.endTime && !lines.some(({ begin, end }) => begin < day && day <= end)
  const begins = lines.map(({ begin }) => begin).filter(isBorder)
  const own = [...new Set([whole.beginTime, ...begins])].sort((one, other) => one - other)
  const endOf = (index: number) => (index + 1 < own.length ? addDays(own[index + 1]!, -1) : whole.endTime)
  return own.length === count ? own.map((beginTime, index) => ({ beginTime, endTime: endOf(index) })) : []
}

const requireCount = (count: number) => (count >= 2 && count <= MOST_PARTS ? count : fail('拆分次数须在2至12次之间'))

type Days = Pick<BillLine, 'begin' | 'end'>

/** Of a line's days, those in a part. Bills of several months may have been combined, so each line has its own. */
function daysIn(line: Days, part: Days): Days | undefined {
  const days = { begin: Math.max(line.begin, part.begin), end: Math.min(line.end, part.end) }
  return days.begin <= days.end ? days : undefined
}

/** Where none of its lines is for just the days of the part, a bill has those of its lines. */
const daysOfBill = (lines: readonly Days[], part: Days): Days =>
  lines.some(({ begin, end }) => begin === part.begin && end === part.end)
    ? part
    : { begin: Math.min(...lines.map(({ begin }) => begin)), end: Math.max(...lines.map(({ end }) => end)) }

/** The bill stays as the first part, with all that was booked on it. */
function split(context: Context, bill: Bill, parts: SplitPart[]): void {
  const { store, me } = context
  const open = openLines(store, bill)
  const shareOf = (part: SplitPart, { id }: BillLine) =>
    sumOf(linesOfPart(part), ({ feeId, amount }) => (feeId === id ? requireAmount(amount, '拆分金额', { min: 0 }) : 0))
  if (open.some(({ line, open: money }) => sumOf(parts, part => shareOf(part, line)) !== money))
    fail('各期金额之和须等于拆分前的金额')
  if (parts.some(part => open.every(({ line }) => !shareOf(part, line))))
    fail('此条账单的费用项金额至少保证一条不能为0')

  const [first, ...later] = parts.map(part => ({ part, period: requirePeriod(part.beginTime, part.endTime) }))
  const { name, number } = bill
  const {
    id: _id,
    advances: _advances,
    events: _events,
    urges: _urges,
    remindAt: _remindAt,
    ...about
  } = structuredClone(bill)
  later.forEach(({ part, period }, index) => {
    const lines = open
      .map(({ line }) => ({
        ...{ ...line, ...daysIn(line, period), money: shareOf(part, line) },
        ...{ exempt: 0, coupon: 0, isInstalment: true },
      }))
      .filter(line => line.money)
    const days = daysOfBill(lines, period)
    const made = addBill(store, {
      ...about,
      ...days,
      name: `${name}(${index + 2}/${parts.length})`,
      due: Math.max(period.begin, days.begin, bill.due),
      empId: me.employee.empId,
      lines,
    })
    plannedWith(store, bill)?.push(made.id)
    logBill(store, made, me.employee.empId, '账单拆分', `由账单${number}拆分而来`)
  })
  /** What was paid before, or isn't divided, is for all the days. */
  const ownLines = bill.lines.flatMap(line => {
    const left = open.find(one => one.line === line)?.open ?? 0
    const own = shareOf(first!.part, line)
    if (own === left) return line
    const part = { ...line, ...daysIn(line, first!.period), money: own }
    if (line.money === left) return part
    const rest = { ...part, id: store.newId(), exempt: 0, coupon: 0, isInstalment: true }
    return [{ ...line, money: line.money - left }, rest]
  })
  const lines = ownLines.filter(line => line.money)
  Object.assign(bill, daysOfBill(lines, first!.period), { name: `${name}(1/${parts.length})`, lines })
  logBill(store, bill, me.employee.empId, '账单拆分', `拆分为${parts.length}笔`)
}

const canCombine = (store: Store, bill: Bill) =>
  !bill.closed &&
  !bill.isLocked &&
  !bill.paymentId &&
  !validFlows(store, bill).length &&
  auditStatusOf(store, bill.id) !== AuditStatus.running &&
  !isRefusedEntry(store, bill)

export const regroupingHandlers = [
  answer(billSplitPreview, ({ billId, splitNumber, splitTypeList, splitDataList = [] }, context) => {
    const { store } = context
    const bill = billToSplit(context, billId)
    const scope = splitScope(toBill(context, { bill, state: stateOf(store, bill) }), rents)
    const open = openLines(store, bill)
    const isDivided = (line: BillLine) => splitTypeList.includes(typeOf(line))
    const [whole, count] = [splitPeriod(scope, splitTypeList), requireCount(splitNumber)]
    const divided = open.flatMap(({ line }) => (isDivided(line) ? line : []))
    const fixed = splitDataList.length ? splitDataList : periodsBefore(whole, count, divided)
    const periods = layOut(whole, count, fixed)
    // What isn't divided stays whole in the first part.
    function sharesOf(line: BillLine, money: number) {
      if (!isDivided(line)) return [money]
      const days = periods.map(({ beginTime, endTime }) => daysIn(line, { begin: beginTime, end: endTime }))
      return shareOut(
        money,
        days.map(own => (own ? daysOf({ beginTime: own.begin, endTime: own.end }) : 0)),
      )
    }
    const listOf = (type: SplitType, index: number) =>
      open.flatMap(({ line, open: money }) => {
        const amount = typeOf(line) === type ? sharesOf(line, money)[index] : undefined
        return amount === undefined ? [] : [{ feeId: line.id, feeDirection: line.direction, amount }]
      })
    return {
      originUpdateTime: bill.updateTime,
      originFeeList: open.map(({ line, open: amount }) => ({ feeId: line.id, amount })),
      splitDataList: periods.map((period, index) => ({
        ...period,
        totalDays: daysOf(period),
        rentalFeeList: listOf(SplitType.rent, index),
        otherFeeList: listOf(SplitType.otherFees, index),
      })),
    }
  }),

  answer(splitBill, ({ billId, originUpdateTime, splitDataList }, context) => {
    const bill = billToSplit(context, billId)
    refuseStale(bill, originUpdateTime)
    requireCount(splitDataList.length)
    split(context, bill, splitDataList)
  }),

  answer(listCombinableBills, ({ id }, context) => {
    const { store } = context
    requireRight(context, 'mk_finance_bill_zdhb')
    return store.bills
      .by('source', findBill(context, id).sourceId)
      .map(bill => ({ bill, state: stateOf(store, bill) }))
      .filter(({ state }) => state.status === BillStatus.unsettled)
      .sort((one, other) => one.bill.due - other.bill.due)
      .map(row => {
        const { feeInfoList, ...bill } = toBill(context, row)
        const billDetailList = feeInfoList.map(({ feeSubjectName, ...line }) => ({
          ...line,
          feeSubjectValue: feeSubjectName,
          predictTime: bill.predictTime,
        }))
        const disabled = !canCombine(store, row.bill) || !!awaitedRechargeOf(store, row.bill)
        return { ...bill, billDetailList, comment: row.bill.comment, disabled }
      })
  }),

  answer(combineBills, ({ idList, predictTime, comment }, context) => {
    const { store, me } = context
    const bills = [...new Set(idList)].map(id => billToChange(context, id, 'combine'))
    const [kept, ...others] = bills
    if (!kept || !others.length) return fail('请至少选择两个账单')
    if (!kept.sourceId || others.some(bill => bill.sourceId !== kept.sourceId)) fail('只能合并同一合同的账单')
    if (!bills.every(bill => canCombine(store, bill))) fail('已有收付款记录或已作废的账单不可合并')
    const whoPays = (bill: Bill) => `${bill.customerId} ${payerOf(store, bill).payerName}`
    if (others.some(bill => whoPays(bill) !== whoPays(kept))) fail('只能合并同一付款人的账单')
    if (bills.some(bill => awaitedRechargeOf(store, bill))) fail('待支付的充值账单不可合并')
    const planned = bills.map(bill => plannedWith(store, bill))
    const lines = bills.flatMap(({ lines }, index) => lines.map(line => ({ isAdded: !planned[index], ...line })))
    if (!planned[0]) planned.find(Boolean)?.push(kept.id)
    Object.assign(kept, {
      name: `${nameAfter(lines)}(合并)`,
      lines: lines.sort((one, other) => one.begin - other.begin),
      begin: Math.min(...bills.map(bill => bill.begin)),
      end: Math.max(...bills.map(bill => bill.end)),
      due: requireDay(predictTime, '应收日期'),
      comment,
      fileIds: bills.flatMap(bill => bill.fileIds ?? []),
    })
    for (const bill of others) {
      bill.closed = 'void'
      logBill(store, bill, me.employee.empId, '账单合并', `已并入账单${kept.number}`)
      store.bills.remove(bill)
    }
    logBill(store, kept, me.employee.empId, '账单合并', `并入账单${others.map(bill => bill.number).join('、')}`)
  }),
]
