import type { ContractFee, PlanBill, PlanGroup, PlanLine, PlanTerms, RentStage } from '@/areas/billPlan/api'
import { FirstBillDay, FreePosition, GroupName } from '@/areas/billPlan/codes'
import {
  addDays,
  endOfLength,
  freeLength,
  later,
  lengthText,
  lengthUnits,
  monthsOf,
  withDayOfMonth,
  type Length,
} from '@/areas/billPlan/rules/dates'
import { dueDay, isPaidAfterwards } from '@/areas/billPlan/rules/payday'
import { billsOf, isOfLessee, totalOf } from '@/areas/billPlan/rules/plan'
import { waivedRent } from '@/areas/billPlan/rules/stages'
import { FeeDirection } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { AmountRule, FeeBearer, PayCycle } from '@/areas/fees/codes'
import { isDeposit, subjectsOf } from '@/areas/fees/rules/subjects'
import { formatDate, getMonthDays } from '@/core/date'
import { feeSubjectTag } from '@/core/dictionaries'
import { formatYuan, type Fen } from '@/core/money'
import { requireAmount } from '../../checks'
import { fail } from '../../context'
import { feeSubjectGroups } from '../../core/dictionaries'
import { scatteredRent, scatteredSides, splitPeriods } from './periods'

// The one place where terms become bills. It reads no records and writes none.

export const feeSubjects = subjectsOf(feeSubjectGroups)
const tagged = (tag: string) => feeSubjects.find(subject => subject.tag === tag)!
const rentSubject = tagged(feeSubjectTag.rent)
const depositSubject = tagged(feeSubjectTag.deposit)

export interface PlanOptions {
  /** Of rent and deposit: `pay` in a contract with an owner. */
  direction?: FeeDirection
  /** A rent-free day costs a thirtieth of the month's rent, however long the month is. */
  hasThirtyDayMonths?: boolean
  /** The deposit of the contract before: only the difference is billed. */
  depositHeld?: Fen
  /** Money that was paid earlier. It is taken off the bills in the order in which they fall due. */
  credits?: Credit[]
  /** What a framework contract bears of a line of rent or fees. It gets bills of its own. */
  frameworkShare?(line: PlanLine, months: number): Fen
}

export interface Credit {
  name: string
  amount: Fen
  /** It was paid for this fee, and is taken off no other. */
  subjectId?: string
  /** As in a `PlanGroup`: whose money it was. */
  feeBearer?: FeeBearer
}

/** The line by which a reservation's deposit is taken off a bill. */
export const EARNEST_CREDIT = '定金抵扣'
/** The lines by which the payments under a record's former terms are. */
export const RECEIVED_CREDIT = '已收款抵扣'
export const PAID_CREDIT = '已付款抵扣'

// What is left of a credit has its name with an ending.
type Named = { subjectName: string }
export const isEarnestCredit = ({ subjectName }: Named): boolean => subjectName.startsWith(EARNEST_CREDIT)
export const isPaymentCredit = ({ subjectName }: Named): boolean =>
  [EARNEST_CREDIT, RECEIVED_CREDIT, PAID_CREDIT].some(name => subjectName.startsWith(name))

type RentOptions = Pick<PlanOptions, 'hasThirtyDayMonths'> & { direction: FeeDirection }

/** The lines of one bill. Those of the rent know for how many months they are: fees that come with it are for as many. */
type Lines = (PlanLine & { months?: number })[]

const opposite = (direction: FeeDirection) => (direction === FeeDirection.pay ? FeeDirection.receive : FeeDirection.pay)

const lineOf = (
  subject: { id: string; name: string },
  feeDirection: FeeDirection,
  amount: Fen,
  beginDate: string,
  endDate: string,
): PlanLine => ({
  feeSubjectId: subject.id,
  feeSubjectName: subject.name,
  feeDirection,
  amount,
  beginDate,
  endDate,
})

/** Takes the amount off the lines, one after the other. */
function deduct(lines: readonly PlanLine[], amount: Fen, why: string): void {
  for (const line of lines) {
    const share = Math.min(line.amount, amount)
    if (share <= 0) continue
    Object.assign(line, { amount: line.amount - share, comment: `${why}，减${formatYuan(share)}` })
    amount -= share
  }
}

const freeText = (free: Length) => `免租${lengthText(free)}`
const freeRent = (
  periodBeginTime: string,
  { year, month, day }: Length,
  price: Fen,
  { hasThirtyDayMonths }: RentOptions,
) => waivedRent({ price, freeMonth: 12 * year + month, freeDays: day, periodBeginTime }, hasThirtyDayMonths)

function rentLines(
  { beginTime, endTime, price, periodMonth }: Pick<RentStage, 'beginTime' | 'endTime' | 'price' | 'periodMonth'>,
  direction: FeeDirection,
): Lines {
  return splitPeriods(beginTime, endTime, periodMonth).map(({ begin, end, months }) => ({
    ...lineOf(rentSubject, direction, Math.round(price * months), begin, end),
    months,
  }))
}

function stagedRent(terms: PlanTerms, stages: readonly RentStage[], options: RentOptions): Lines[] {
  const starts = [terms.beginTime, ...stages.map(({ endTime }) => addDays(endTime, 1))]
  if (stages.some((stage, index) => stage.beginTime !== starts[index]) || stages.at(-1)!.endTime !== terms.endTime)
    fail('自定义付款周期与合同周期不一致，请重新设置')
  return stages.flatMap(stage => {
    const price = requireAmount(stage.price, '分阶租金', { min: 0 })
    const lines = rentLines({ ...stage, price }, options.direction)
    const free = freeLength(stage)
    const from = (first: number) => [...lines.slice(first), ...lines.slice(0, first)]
    const { periodBeginTime, exemptMoney = 0 } = stage
    if (periodBeginTime) {
      const first = lines.findIndex(({ endDate }) => endDate >= periodBeginTime)
      deduct(from(first), stage.cycleFree ? Infinity : exemptMoney, freeText(free))
    } else {
      const waived = freeRent(stage.beginTime, free, price, options)
      deduct(from((stage.periodNumValue ?? 1) - 1), waived, freeText(free))
      deduct(lines, exemptMoney, '减免')
    }
    return lines.map(line => [line])
  })
}

function evenRent(terms: PlanTerms, options: RentOptions): Lines[] {
  const { direction, hasThirtyDayMonths } = options
  const { price, beginTime, endTime } = terms
  const { before, after } = scatteredSides(terms)
  const between = {
    beginTime: before ? addDays(before.endTime, 1) : beginTime,
    endTime: after ? addDays(after.beginTime, -1) : endTime,
  }
  const bills = rentLines({ ...terms, ...between }, direction).map(line => [line])
  for (const [side, add, neighbour] of [
    [before, 'unshift', 0],
    [after, 'push', -1],
  ] as const) {
    if (!side) continue
    const amount = scatteredRent(side, price).amount
    const months = monthsOf(side.beginTime, side.endTime)
    const line = {
      ...lineOf(rentSubject, direction, amount, side.beginTime, side.endTime),
      comment: '零散租期',
      months,
    }
    if (side.isMerge && bills.length) bills.at(neighbour)![add](line)
    else bills[add]([line])
  }

  const free = freeLength(terms)
  if (!lengthUnits(free)) return bills
  if ((terms.freePeriodPosition ?? FreePosition.inside) === FreePosition.inside) {
    deduct(bills.flat(), freeRent(beginTime, free, price, options), freeText(free))
  } else {
    const daysInMonth = hasThirtyDayMonths ? 30 : getMonthDays(addDays(endTime, 1 - free.day))
    const months = 12 * free.year + free.month + free.day / daysInMonth
    deduct(bills.flat().reverse(), Math.round(price * months), freeText(free))
  }
  return bills
}

/** What a month costs by then. */
const rentOn = ({ price, customizeInfoList: stages }: PlanTerms, day: string): Fen =>
  stages?.find(({ endTime }) => day <= endTime)?.price ?? price

function feeBills(fee: ContractFee, terms: PlanTerms, rentPeriods: Lines[]): Lines[] {
  const subject = feeSubjects.find(({ id }) => id === fee.feeSubjectId) ?? fail('请选择费用科目')
  const isPercent = fee.type === AmountRule.percentOfRent
  const fixed = isPercent ? 0 : requireAmount(fee.price, `${subject.name}金额`, { min: 0 })
  const priceFrom = (day: string) => (isPercent ? (rentOn(terms, day) * Number(fee.percent)) / 100 : fixed)
  const direction = fee.feeDirection === FeeDirection.pay ? FeeDirection.pay : FeeDirection.receive
  const [begin, end] = [formatDate(fee.beginTime) || terms.beginTime, formatDate(fee.endTime) || terms.endTime]
  const cycle = fee.periodMonth ?? PayCycle.once
  const periods =
    cycle === PayCycle.once || cycle === PayCycle.withFirstBill || isDeposit(subject)
      ? [{ begin, end, months: 1 }]
      : cycle === PayCycle.withRent
        ? rentPeriods.map(lines => ({ ...spanOf(lines), months: sumOf(lines, line => line.months!) }))
        : splitPeriods(begin, end, cycle)
  return periods.map(period => [
    lineOf(subject, direction, Math.round(priceFrom(period.begin) * period.months), period.begin, period.end),
  ])
}

const spanOf = (lines: Lines) => ({ begin: lines[0]!.beginDate, end: lines.at(-1)!.endDate })

/** A group's first bill is due as agreed for first bills, and none of the others before it. */
function groupOf(name: string, bills: Lines[], terms: PlanTerms, isUpFront = false): PlanGroup {
  const { beginTime, signTime, downPaymentBillDate, followPeriodsNum } = terms
  const firstDay = (downPaymentBillDate === FirstBillDay.onSigning && signTime) || beginTime
  const isByPattern = !isUpFront && (downPaymentBillDate === FirstBillDay.byPattern || isPaidAfterwards(terms))
  const planned: PlanBill[] = []
  for (const lines of bills.filter(lines => lines.some(({ amount }) => amount > 0))) {
    const billDetails = lines.map(({ months: _months, ...line }): PlanLine => line)
    const { begin, end } = spanOf(billDetails)
    const usual = dueDay(terms, begin, end)
    const own = isByPattern ? usual : begin === beginTime ? firstDay : later(usual, firstDay)
    const followed = followPeriodsNum ? planned[followPeriodsNum - 1] : undefined
    const billDate = followed ? withDayOfMonth(own, Number(followed.billDate.slice(8))) : own
    planned.push({ billDate, beginDate: begin, endDate: end, totalAmount: totalOf(billDetails), billDetails })
  }
  return { name, feeDirection: planned[0]?.billDetails[0]!.feeDirection ?? FeeDirection.receive, bills: planned }
}

/** The group without what the framework contract bears, and a group of that. */
function withFramework(group: PlanGroup, share: PlanOptions['frameworkShare']): PlanGroup[] {
  if (!share) return [group]
  const borne = (line: PlanLine) =>
    share(line, group.name === GroupName.rent || group.bills.length > 1 ? monthsOf(line.beginDate, line.endDate) : 1)
  const billsWith = (amountOf: (line: PlanLine) => Fen) =>
    group.bills.flatMap(bill => {
      const billDetails = bill.billDetails
        .map(line => ({ ...line, amount: amountOf(line) }))
        .filter(line => line.amount)
      return billDetails.length ? { ...bill, billDetails, totalAmount: totalOf(billDetails) } : []
    })
  return [
    { ...group, bills: billsWith(line => line.amount - borne(line)) },
    { ...group, name: `${group.name}（框架合同承担）`, feeBearer: FeeBearer.tenant, bills: billsWith(borne) },
  ]
}

/** Answers what is left of the credit. */
function takeCredit(groups: PlanGroup[], { name, amount, subjectId }: Credit, direction: FeeDirection): Fen {
  const bills = billsOf(groups.filter(group => group.feeDirection === direction))
  for (const bill of bills.toSorted((one, other) => one.billDate.localeCompare(other.billDate))) {
    const own = subjectId ? bill.billDetails.filter(line => line.feeSubjectId === subjectId) : bill.billDetails
    const share = Math.min(Math.abs(bill.totalAmount), Math.abs(totalOf(own)), amount)
    if (share <= 0) continue
    const subject = { id: own[0]!.feeSubjectId, name }
    bill.billDetails.push({
      ...lineOf(subject, opposite(direction), share, bill.beginDate, bill.endDate),
      unchangeable: 1,
    })
    bill.totalAmount = totalOf(bill.billDetails)
    amount -= share
  }
  return amount
}

const LONGEST_TERM = { year: 50, month: 0, day: 0 }

/** The deposits, the rent period by period, a group for each other fee, and what is to be given back. */
export function planBills(given: PlanTerms, options: PlanOptions = {}): PlanGroup[] {
  const {
    direction = FeeDirection.receive,
    hasThirtyDayMonths,
    depositHeld = 0,
    credits = [],
    frameworkShare,
  } = options
  const terms = { ...given, beginTime: formatDate(given.beginTime), endTime: formatDate(given.endTime) }
  const { beginTime, endTime, customizeInfoList: stages } = terms
  if (!beginTime || !endTime) fail('请选择合同期限')
  if (beginTime > endTime) fail('开始时间不能大于结束时间')
  if (endTime > endOfLength(beginTime, LONGEST_TERM)) fail('合同期限不能超过50年')
  requireAmount(terms.price, '月租金', { min: 0 })
  const deposit = requireAmount(terms.deposit, '押金', { min: 0 }) - depositHeld
  const isBilled = terms.isProduceRentDeposit !== 0

  const rentOptions = { direction, hasThirtyDayMonths }
  const rent = stages?.length ? stagedRent(terms, stages, rentOptions) : evenRent(terms, rentOptions)
  const fees = (terms.otherExpenses ?? [])
    .filter(({ isNotCalculate }) => !isNotCalculate)
    .map(fee => ({
      fee,
      bills: feeBills(fee, terms, rent),
      isDeposit: isDeposit(feeSubjects.find(({ id }) => id === fee.feeSubjectId)),
    }))
  const once = (name: string, way: FeeDirection, amount: Fen, id = depositSubject.id) =>
    amount > 0 ? [lineOf({ id, name }, way, amount, beginTime, endTime)] : []
  const deposits = [
    ...once(depositHeld ? '押金补差' : depositSubject.name, direction, isBilled ? deposit : 0),
    ...fees.filter(fee => fee.isDeposit).flatMap(({ bills }) => bills.flat()),
  ]
  const charges = [
    groupOf(GroupName.rent, isBilled ? rent : [], terms),
    ...fees
      .filter(fee => !fee.isDeposit)
      .map(({ fee, bills }) =>
        groupOf(bills[0]![0]!.feeSubjectName, bills, terms, fee.periodMonth === PayCycle.withFirstBill),
      ),
  ]
  const groups = [
    groupOf(GroupName.deposit, [deposits], terms, true),
    ...charges.flatMap(group => withFramework(group, frameworkShare)),
  ]
  const leftOver = (ofFramework: boolean) => {
    const isTheirs = (one: { feeBearer?: FeeBearer }) => isOfLessee(one) === ofFramework
    return credits
      .filter(isTheirs)
      .flatMap(credit =>
        once(
          `${credit.name}余额`,
          opposite(direction),
          takeCredit(groups.filter(isTheirs), credit, direction),
          credit.subjectId,
        ),
      )
  }
  const refunds = [...once('押金退差', opposite(direction), isBilled ? -deposit : 0), ...leftOver(false)]
  return [
    ...groups,
    groupOf(GroupName.refund, [refunds], terms, true),
    { ...groupOf(`${GroupName.refund}（框架合同）`, [leftOver(true)], terms, true), feeBearer: FeeBearer.tenant },
  ].filter(({ bills }) => bills.length)
}
