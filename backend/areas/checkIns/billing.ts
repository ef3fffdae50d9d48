import type { ConfirmedPlan, ContractFee, PlanGroup } from '@/areas/billPlan/api'
import { PAID_AT_ONCE, PayPattern, Scattered } from '@/areas/billPlan/codes'
import { addDays, earlier, later, withDayOfMonth } from '@/areas/billPlan/rules/dates'
import { timeOfDay } from '@/areas/checkIns/rules/person'
import { runsWithStay } from '@/areas/checkIns/rules/record'
import { AmountRule, FeeBearer, PayCycle, WHOLE_SHARE } from '@/areas/fees/codes'
import { addMonthsWithinMonth, formatDate } from '@/core/date'
import { feeSubjectTag } from '@/core/dictionaries'
import type { Fen } from '@/core/money'
import { isApproved } from '../approvals/state'
import type { Store } from '../../store'
import { earnestUsedBy, paidLinesOf, paidOn, replacePlannedBills, addPlannedBills } from '../billPlan/actions'
import {
  isEarnestCredit,
  RECEIVED_CREDIT,
  EARNEST_CREDIT,
  feeSubjects,
  planBills,
  type Credit,
} from '../billPlan/generator'

import { isLesseesBill, lesseeOf } from '../tenantContracts/lessees'
import type { CheckIn, Terms } from './model'

// How the terms of a stay become bills. Days are "YYYY-MM-DD".

type Billable = Terms & Pick<Partial<CheckIn>, 'contractId' | 'reservationId' | 'plannedBillIds'>

const rentSubjectId = feeSubjects.find(({ tag }) => tag === feeSubjectTag.rent)!.id
const shareOf = (amount: Fen = 0, share = WHOLE_SHARE): Fen => Math.round((amount * share) / WHOLE_SHARE)

/** The first day from this one on that begins a whole period. */
function nextSettlement({ settlementDay }: Terms, day: string): string {
  if (!settlementDay) return day
  const inThisMonth = withDayOfMonth(day, settlementDay)
  return inThisMonth >= day ? inThisMonth : withDayOfMonth(addMonthsWithinMonth(day, 1), settlementDay)
}

function endOfPeriod(terms: Terms, first: string): string {
  const settlement = nextSettlement(terms, first)
  if (settlement > first) return addDays(settlement, -1)
  const next = addMonthsWithinMonth(first, terms.settlementMonth ?? 1)
  return addDays(terms.settlementDay ? withDayOfMonth(next, terms.settlementDay) : next, -1)
}

/** A stay without an end is billed period by period, as each falls due, and not beyond its contract. */
function lastBillableDay(store: Store, terms: Billable, from: string): string {
  if (terms.end) return formatDate(terms.end)
  const due = addDays(formatDate(store.now()), terms.prePayDays ?? 0)
  let last = endOfPeriod(terms, from)
  while (last < due) last = endOfPeriod(terms, addDays(last, 1))
  return earlier(last, formatDate(store.tenantContracts.get(terms.contractId)?.end))
}

/** What is paid once belongs to the first span of a stay. */
function feesWithin(terms: Terms, begin: string, end: string): ContractFee[] {
  const isFirst = begin === formatDate(terms.begin)
  return terms.otherFeeList.flatMap(fee => {
    const { feeSubjectId, periodMonth = PayCycle.once } = fee
    const line = { feeSubjectId, periodMonth, type: AmountRule.fixed, price: shareOf(fee.feeAmount, fee.bearPercent) }
    const beginTime = later(begin, formatDate(fee.beginTime))
    if (periodMonth === PayCycle.once)
      return isFirst ? { ...line, beginTime, endTime: later(beginTime, formatDate(fee.endTime)) } : []
    const endTime = runsWithStay(fee) ? end : earlier(end, formatDate(fee.endTime))
    return beginTime <= endTime ? { ...line, beginTime, endTime } : []
  })
}

function planSpan(terms: Terms, beginTime: string, endTime: string, credits?: Credit[]): PlanGroup[] {
  const isOnce = terms.periodMonth === PAID_AT_ONCE
  const rent = shareOf(terms.price, terms.share)
  const wholeRent = { feeSubjectId: rentSubjectId, periodMonth: PayCycle.once, type: AmountRule.fixed, price: rent }
  const settlement = nextSettlement(terms, beginTime)
  return planBills(
    {
      ...{ beginTime, endTime, payPattern: PayPattern.daysBefore, payPatternValue: terms.prePayDays ?? 0 },
      price: isOnce ? 0 : rent,
      deposit: beginTime === formatDate(terms.begin) ? terms.deposit : 0,
      periodMonth: terms.settlementMonth ?? 1,
      otherExpenses: [...(isOnce ? [wholeRent] : []), ...feesWithin(terms, beginTime, endTime)],
      ...(settlement > beginTime && {
        zeroRentPeriod: Scattered.before,
        scatteredInfoBefore: { beginTime, endTime: earlier(endTime, addDays(settlement, -1)), isMerge: 0 },
      }),
    },
    { credits },
  )
}

/** What occupants don't bear of their fees is billed to the lessee. The rest of the rent isn't: the contract bills that. */
function planForLessee(terms: Terms, beginTime: string, endTime: string, credits?: Credit[]): PlanGroup[] {
  const otherFeeList = terms.otherFeeList.flatMap(fee => {
    const feeAmount = (fee.feeAmount ?? 0) - shareOf(fee.feeAmount, fee.bearPercent)
    return feeAmount ? { ...fee, feeAmount, bearPercent: WHOLE_SHARE } : []
  })
  return planSpan({ ...terms, price: 0, deposit: 0, otherFeeList }, beginTime, endTime, credits).map(group => ({
    ...group,
    name: `${group.name}（承租方承担）`,
    feeBearer: FeeBearer.tenant,
  }))
}

/**
 * What was paid on the stay's bills counts for the fee that it was paid for, so that a deposit stays a deposit.
 * Of the reservation's deposit only that is left which no paid bill has used.
 */
function creditsOf(store: Store, { reservationId, plannedBillIds = [] }: Partial<Billable>): Credit[] {
  const booked = store.bills.by('source', reservationId).map(({ id }) => id)
  const earnest = { name: EARNEST_CREDIT, amount: paidOn(store, booked) - earnestUsedBy(store, plannedBillIds) }
  const paid = new Map<string, Fen>()
  for (const { line, paid: money } of paidLinesOf(store, plannedBillIds))
    if (!isEarnestCredit(line)) paid.set(line.subjectId, (paid.get(line.subjectId) ?? 0) + money)
  return [...[...paid].map(([subjectId, amount]) => ({ name: RECEIVED_CREDIT, amount, subjectId })), earnest]
}

/** The bills of a whole stay, less what was paid for its reservation and on its earlier bills. */
export function planStay(store: Store, terms: Billable): PlanGroup[] {
  const begin = formatDate(terms.begin)
  const end = lastBillableDay(store, terms, begin)
  const billsOf = (ofLessee: boolean) =>
    terms.plannedBillIds?.filter(id => isLesseesBill(store, store.bills.get(id)) === ofLessee)
  return [
    ...planSpan(terms, begin, end, creditsOf(store, { ...terms, plannedBillIds: billsOf(false) })),
    ...planForLessee(terms, begin, end, creditsOf(store, { plannedBillIds: billsOf(true) })),
  ]
}

function addBills(store: Store, stay: CheckIn, plan: ConfirmedPlan, until: string, empId: string): void {
  const { tenantId, customerId, id: sourceId, roomId } = stay
  const bills = addPlannedBills(
    store,
    {
      tenantId,
      customerId,
      source: 'checkIn',
      sourceId,
      roomIds: [roomId],
      lesseeId: lesseeOf(store, sourceId)?.customerId,
    },
    plan,
    empId,
  )

  stay.plannedBillIds.push(...bills.map(({ id }) => id))
  stay.billedUntil = timeOfDay(until)
}

/** Makes the bills of the stay's present terms; those of earlier terms that are still open give way. */
export function billStay(store: Store, stay: CheckIn, empId: string, plan?: ConfirmedPlan): void {
  replacePlannedBills(store, stay.plannedBillIds)
  const until = lastBillableDay(store, stay, formatDate(stay.begin))
  addBills(store, stay, plan ?? { billInfos: planStay(store, stay) }, until, empId)
}

/** Bills the days after those that are billed already. `terms` may depart from the stay's, for these days only. */
export function billOnward(store: Store, stay: CheckIn, empId: string, terms: Billable = stay): void {
  const from = addDays(formatDate(stay.billedUntil), 1)
  const until = lastBillableDay(store, terms, from)
  if (from > until) return
  const billInfos = [...planSpan(terms, from, until), ...planForLessee(terms, from, until)].map(group =>
    stay.end ? { ...group, name: `续住${group.name}` } : group,
  )
  addBills(store, stay, { billInfos }, until, empId)
}

export function billOpenStays(store: Store): void {
  for (const stay of store.checkIns.all()) {
    if (stay.end || stay.ended || !stay.billedUntil) continue
    const isDue = formatDate(stay.billedUntil) < addDays(formatDate(store.now()), stay.prePayDays ?? 0)
    if (isDue && isApproved(store, stay.id)) billOnward(store, stay, stay.signEmpId)
  }
}
