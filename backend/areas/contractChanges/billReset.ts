/*
 * Replaces a contract's unpaid bills for a stretch of days with newly planned ones. Bills are
 * first split into open ones, which may give way, and fixed ones, which limit where the stretch
 * may begin. viewBillReset supplies the form, and readBillReset turns the form into a plan and a
 * list of bills to drop. resetBills works that plan out again, compares it with what was sent, and
 * then swaps the bills before it updates the contract. Parts of dropped bills that the new plan
 * doesn't cover return as bills of their own.
 */
import type { ContractFee, PlanBill, PlanGroup, PlanLine, RentStage } from '@/areas/billPlan/api'
import { FirstBillDay, FreePosition, Scattered } from '@/areas/billPlan/codes'
import { addDays, earlier, endWithout, freeLength, later, lengthUnits, monthsOf } from '@/areas/billPlan/rules/dates'
import { billsOf as billsOfPlan, totalOf } from '@/areas/billPlan/rules/plan'
import { changeWindow, fitStages, newStage } from '@/areas/billPlan/rules/stages'
import { BillStatus } from '@/areas/bills/codes'
import { isRecurring, PayCycle } from '@/areas/fees/codes'
import type { BillResetInfo, BillResetTerms, ContractChange, ResetGroup } from '@/areas/ownerContracts/api/changes'
import { formatDate, formatPeriod } from '@/core/date'
import { fail, type Context } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { planBills } from '../billPlan/generator'
import { withCheckedWaivers } from '../billPlan/periods'
import { depositSubject, dropBill, logBill, rentSubject, stateOf } from '../bills/bills'
import type { Bill, BillLine } from '../bills/model'
import { recordReset } from '../contracts/history'
import { hasThirtyDayMonths, keepStages, stagesOf } from '../contracts/rent'
import { customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { timeOf } from '../tenantContracts/calculators'
import { amend, checkChange, whyNoChange } from './amending'
import type { AnyContract, Side } from './sides'

// Making a contract's bills anew from some day on. A bill that anything has happened to stays as it is, and the
// days that it covers are billed no second time.

interface Days {
  /**
   * Both days are included. They are date strings, compared as text throughout.
   */
  beginTime: string
  endTime: string
}

const daysOf = ({ begin, end }: BillLine): Days => ({ beginTime: formatDate(begin), endTime: formatDate(end) })

function billsOf(store: Store, { plannedBillIds }: AnyContract): { open: Bill[]; fixed: Bill[] } {
  const bills = store.bills.among(plannedBillIds).filter(({ closed }) => closed !== 'void')
  // A bill is open only if nothing at all is settled on it: one line that is partly paid, a
  // payment under way or a lock makes the whole bill fixed.
  const open = bills.filter(bill => {
    const { status, isUnderWay, lines } = stateOf(store, bill)
    return (
      status === BillStatus.unsettled &&
      !isUnderWay &&
      !bill.isLocked &&
      lines.every(({ line, open }) => open === line.money)
    )
  })
  // Whatever isn't open is fixed, so a bill that isn't void is in exactly one of the two lists.
  return { open, fixed: bills.filter(bill => !open.includes(bill)) }
}

/** The day after the last one that these bills cover of a subject; empty when they cover none. */
const dayAfter = (bills: Bill[], subjectId: string | undefined): string =>
  bills
    .flatMap(bill =>
      bill.lines.filter(line => line.subjectId === subjectId).map(line => addDays(daysOf(line).endTime, 1)),
    )
    .reduce(later, '')

/**
 * With a change the future term counts, though the contract still holds the present one.
 */
const termOf = ({ begin, end }: AnyContract, change?: ContractChange): Days => ({
  beginTime: formatDate(change?.newBeginTime ?? begin),
  endTime: formatDate(change?.newEndTime ?? end),
})

/** The days whose bills can be made anew; none when they begin after their end. */
function resettableDays(store: Store, contract: AnyContract, change?: ContractChange): Days {
  const { beginTime, endTime } = termOf(contract, change)
  // Fixed rent lines alone push the first day back; a paid deposit or fee doesn't. If rent is paid
  // from January 1st to March 31st, the reset can begin on April 1st. If it is paid to the end of
  // the term, the first day falls after the last.
  return { beginTime: later(beginTime, dayAfter(billsOf(store, contract).fixed, rentSubject.id)), endTime }
}

/** The contract's stages; where it has none, one that says the same as its terms. */
function presentStages(contract: AnyContract): RentStage[] {
  // Stages that were stored earlier win over the plain terms.
  if (stagesOf(contract).length) return stagesOf(contract)
  const terms = { ...termOf(contract), price: contract.price, periodMonth: contract.periodMonth }
  const free = freeLength(contract.details)
  const { beginTime, endTime } = terms
  // Without a free period, or with one inside the term, a single stage is enough. One year and two
  // months free become 14 free months.
  if (!lengthUnits(free) || contract.details.freePeriodPosition === FreePosition.inside)
    return [newStage(beginTime, endTime, terms, terms, { freeMonth: 12 * free.year + free.month, freeDays: free.day })]
  // Otherwise the free days are the last ones of the term, so they are set apart as a window that
  // runs to its end.
  return changeWindow(
    [newStage(beginTime, endTime, terms, terms)],
    0,
    addDays(endWithout(endTime, free), 1),
    endTime,
    terms,
  )
}

/**
 * A deposit that stands on a fixed bill can't be changed, nor can that of a contract with a
 * contractPid.
 */
const mayChangeDeposit = (store: Store, side: Side, contract: AnyContract) =>
  side.kind === 'tenant' &&
  !contract.details.contractPid &&
  !dayAfter(billsOf(store, contract).fixed, depositSubject.id)

export function checkBillReset(context: Context, side: Side, contract: AnyContract) {
  // A reason from the contract's state comes before one from its side. Type 1 below carries no
  // reason, so that requireResettable can tell it apart.
  const descirbe = whyNoChange(context, contract) || side.whyNoBillReset(contract)
  if (descirbe) return { isCanReset: flag(false), descirbe }
  // It has no bills for its rent that could be replaced.
  return contract.details.isProduceRentDeposit ? { isCanReset: flag(true) } : { isCanReset: flag(false), type: 1 }
}

function requireResettable(context: Context, side: Side, contract: AnyContract, change?: ContractChange): void {
  const { isCanReset, type, descirbe = '该合同不支持重置账单' } = checkBillReset(context, side, contract)
  // A tenant contract without rent bills may get its first ones here, but not together with a
  // change of terms.
  const getsItsFirst = type === 1 && side.kind === 'tenant' && !change
  if (!isCanReset && !getsItsFirst) fail(descirbe)
}

export function viewBillReset(context: Context, side: Side, contract: AnyContract): BillResetInfo {
  const { store, me } = context
  const { id, price, periodMonth, details } = contract
  requireResettable(context, side, contract)
  // A longer term may have days to bill where the present one has none.
  const days = resettableDays(store, contract)
  const { deptId, payPattern, payPatternValue, signTime, signType } = details
  const { type: customerType, phone, managerPhone } = customerOf(store, contract)
  // The reset days go out as times, and the stages are fitted to them rather than to the whole
  // term. Deposit fields are sent for tenants alone.
  return {
    ...{ id, deptId, price, periodMonth, payPattern, payPatternValue, signTime, signType },
    beginTime: contract.begin,
    endTime: contract.end,
    resetBeginTime: timeOf(days.beginTime),
    resetEndTime: timeOf(days.endTime),
    stagedList: fitStages(presentStages(contract), {
      ...days,
      price,
      periodMonth,
      thirtyDays: hasThirtyDayMonths(store, contract),
    }),
    ...(side.kind === 'tenant' && {
      contractDeposit: contract.deposit,
      depositEditable: flag(mayChangeDeposit(store, side, contract)),
    }),
    ...{ houseId: side.houseIdOf(contract), customerType },
    phone: phoneFor(me, side.kind, phone),
    managerPhone: phoneFor(me, side.kind, managerPhone),
  }
}

/** What is left of a line that recurs: its share for the days of the contract that lie outside the reset. */
function remainsOf(line: PlanLine, term: Days, reset: Days): PlanLine[] {
  // One stretch before the reset and one after it, both cut to the term. Days that a shorter new
  // term leaves out are therefore not kept.
  const stretches = [
    [later(line.beginDate, term.beginTime), earlier(line.endDate, addDays(reset.beginTime, -1))],
    [later(line.beginDate, addDays(reset.endTime, 1)), earlier(line.endDate, term.endTime)],
  ] as const
  // A stretch that begins after its end is empty and falls away. For a line of 900,000 from
  // January 1st to March 31st and a reset from February 1st to December 31st, January remains with
  // 900,000 × 1 / 3 = 300,000, and the second stretch is empty.
  return stretches
    .filter(([begin, end]) => begin <= end)
    .map(([beginDate, endDate]) => ({
      ...line,
      beginDate,
      endDate,
      amount: Math.round((line.amount * monthsOf(beginDate, endDate)) / monthsOf(line.beginDate, line.endDate)),
    }))
}

/** The open bills that give way, and what they held that the new ones don't cover. */
function displaced(open: Bill[], replace: (line: PlanLine) => PlanLine[]): { bills: Bill[]; kept: PlanBill[] } {
  // The bill's lines are put into the form of a plan first, so that what remains can be billed
  // like anything planned.
  const changed = open.flatMap(bill => {
    const lines = bill.lines.map((line): PlanLine => {
      const { beginTime: beginDate, endTime: endDate } = daysOf(line)
      return {
        feeSubjectId: line.subjectId,
        feeSubjectName: line.subjectName,
        feeDirection: line.direction,
        amount: line.money,
        beginDate,
        endDate,
      }
    })
    const left = lines.flatMap(replace)
    // A bill whose lines all come back the same stays untouched. If one line differs the whole
    // bill gives way, and its unchanged lines are kept too. The comparison depends on the order of
    // keys, which remainsOf preserves by spreading the line first.
    return JSON.stringify(left) === JSON.stringify(lines) ? [] : [{ bill, left }]
  })
  // Each remaining line becomes a bill of its own. If its start was cut off it is due on its new
  // first day, otherwise on the due day of the old bill.
  const kept = changed.flatMap(({ bill, left }) =>
    left.map(line => ({
      billDate: line.beginDate > formatDate(bill.begin) ? line.beginDate : formatDate(bill.due),
      beginDate: line.beginDate,
      endDate: line.endDate,
      totalAmount: totalOf([line]),
      billDetails: [line],
    })),
  )
  return { bills: changed.map(({ bill }) => bill), kept }
}

/** A fee is billed from where its paid bills end. */
function feesWithin(
  fees: ContractFee[],
  fixed: Bill[],
  { beginTime, endTime }: Days,
  periodMonth: number,
): ContractFee[] {
  return fees.flatMap(fee => {
    // Rent and a fee may be paid up to different days, so each recurring fee finds its own start.
    // Fees charged once begin with the reset.
    const from = isRecurring(fee) ? later(beginTime, dayAfter(fixed, fee.feeSubjectId)) : beginTime
    // A fee that follows the rent but starts later than the reset can't share its periods, so it
    // gets the same number of months as a cycle of its own.
    const cycle = fee.periodMonth === PayCycle.withRent && from > beginTime ? periodMonth : fee.periodMonth
    return from > endTime ? [] : [{ ...fee, periodMonth: cycle, beginTime: from, endTime }]
  })
}

export function readBillReset(context: Context, side: Side, contract: AnyContract, terms: BillResetTerms) {
  const { store } = context
  const change = terms.isChangeAndReset ? terms.changeRecordAddForm : undefined
  // The change is passed on because it rules out the exception for a contract's first bills.
  requireResettable(context, side, contract, change)
  if (change) checkChange(context, side, contract, change)
  // Measured against the new term if there is one, so a reset can reach into days that the change
  // adds.
  const possible = resettableDays(store, contract, change)
  const reset = { beginTime: formatDate(terms.beginTime), endTime: formatDate(terms.endTime) }
  // The reset may be shorter than the possible days on either side, but never reach beyond them.
  if (reset.beginTime < possible.beginTime || reset.endTime > possible.endTime)
    fail('重置周期须在合同期内，且不能包含已收付的账单')
  const { open, fixed } = billsOf(store, contract)

  // The form sends times, while planning works with date strings. An unset waiver period is passed
  // on as undefined.
  const sent = terms.stagedList.map(({ periodBeginTime, periodEndTime, ...stage }) => ({
    ...stage,
    beginTime: formatDate(stage.beginTime),
    endTime: formatDate(stage.endTime),
    periodBeginTime: formatDate(periodBeginTime || undefined),
    periodEndTime: formatDate(periodEndTime || undefined),
  }))
  const stages = withCheckedWaivers(sent, hasThirtyDayMonths(store, contract))
  // Where the deposit is fixed, a different amount in the form is ignored rather than refused.
  const deposit = mayChangeDeposit(store, side, contract)
    ? (terms.contractDeposit ?? contract.deposit)
    : contract.deposit
  const isNewDeposit = deposit !== contract.deposit
  // Taken from the contract's present fees, not from those in the form, because the open bills
  // were made from them.
  const recurring = [rentSubject.id, ...contract.details.otherExpenses.filter(isRecurring).map(fee => fee.feeSubjectId)]
  const { bills, kept } = displaced(open, line => {
    // What was paid earlier and counts towards a bill goes the other way, and is kept whole.
    const isCredit =
      line.feeDirection !== side.direction && [rentSubject.id, depositSubject.id].includes(line.feeSubjectId)
    // Has to come before the other cases: a credit on rent would otherwise be cut like a rent
    // line.
    if (isCredit) return [line]
    // A changed deposit is billed anew in full, so its old line goes. An unchanged one stays, and
    // the plan below gets 0 for it.
    if (line.feeSubjectId === depositSubject.id) return isNewDeposit ? [] : [line]
    return recurring.includes(line.feeSubjectId) ? remainsOf(line, termOf(contract, change), reset) : [line]
  })
  // Needs at least one stage; an empty list throws here.
  const { periodMonth } = stages[0]!
  // The pay pattern sets the first due day when the reset begins after the term does. A reset from
  // the very first day is due when it begins.
  const planned = planBills(
    {
      ...terms,
      ...reset,
      periodMonth,
      deposit: isNewDeposit ? deposit : 0,
      customizeInfoList: stages,
      otherExpenses: feesWithin(terms.otherExpenses, fixed, reset, periodMonth),
      downPaymentBillDate:
        reset.beginTime > termOf(contract, change).beginTime ? FirstBillDay.byPattern : FirstBillDay.onBegin,
    },
    { direction: side.direction, hasThirtyDayMonths: hasThirtyDayMonths(store, contract) },
  )
  // Kept parts form a group of their own, so they show up in the preview and are added along with
  // the new bills.
  const plan: PlanGroup[] = kept.length
    ? [...planned, { name: '原账单保留部分', feeDirection: side.direction, bills: kept }]
    : planned
  return { plan, bills, stages, deposit, reset, change }
}

/** The contract takes these stages, and keeps its former ones for the days before and after them. */
export function keepStagesWith(contract: AnyContract, stages: RentStage[], former = presentStages(contract)): void {
  // Read from the contract as it is now, so after a change this is the new term.
  const term = termOf(contract)
  // Nothing is added where the new stages already reach the edge of the term.
  const formerWithin = (beginTime: string, endTime: string) =>
    beginTime <= endTime
      ? fitStages(former, { beginTime, endTime, price: contract.price, periodMonth: contract.periodMonth })
      : []
  // The order is by time: former stages, new ones, former ones again.
  keepStages(contract, [
    ...formerWithin(term.beginTime, addDays(stages[0]!.beginTime, -1)),
    ...stages,
    ...formerWithin(addDays(stages.at(-1)!.endTime, 1), term.endTime),
  ])
  Object.assign(contract.details, {
    zeroRentPeriod: Scattered.none,
    scatteredInfoBefore: undefined,
    scatteredInfoAfter: undefined,
  })
}

/** Amounts and due days may have been changed in the preview, but what is billed for which days is fixed. */
const billedDays = (groups: { bills: Pick<PlanBill, 'billDetails'>[] }[]) =>
  billsOfPlan(groups)
    .flatMap(({ billDetails }) => billDetails.map(line => [line.feeSubjectId, line.beginDate, line.endDate]))
    .join()

/**
 * Nothing is written until the plan has been worked out afresh and compared. After that the order
 * of steps matters, because amend checks and changes the same contract that the last steps
 * overwrite.
 */
export function resetBills(
  context: Context,
  side: Side,
  contract: AnyContract,
  terms: BillResetTerms & { billInfoList: ResetGroup[]; paymentMethod?: string },
): void {
  const { store, me } = context
  const { plan, bills, stages, deposit, reset, change } = readBillReset(context, side, contract, terms)
  // Also catches a payment that came in since the preview: it makes a bill fixed, which moves the
  // days that the plan covers.
  if (billedDays(terms.billInfoList) !== billedDays(plan)) fail('账单已发生变化，请返回后重新打开')
  const billInfos = terms.billInfoList.map(group => ({
    ...group,
    bills: group.bills.map(bill => ({
      ...bill,
      billDate: formatDate(bill.billDate),
      beginDate: formatDate(bill.beginDate),
      endDate: formatDate(bill.endDate),
    })),
  }))
  // Must be read before amend, which changes the term and rent that these stages may be derived
  // from.
  const former = presentStages(contract)
  const { empId } = me.employee
  const comment = `重置账单：${formatPeriod(reset.beginTime, reset.endTime)}`
  // The bills are swapped inside the callback, and the record that comes back links the change
  // below to this reset.
  const record = recordReset(store, { contractId: contract.id, empId, comment }, () => {
    // Old bills go before new ones come, and the log entry says why.
    for (const bill of bills) {
      dropBill(store, bill, true)
      logBill(store, bill, empId, '作废账单', '作废原因：重置账单')
    }
    side.addBills(store, contract, { billInfos, paymentMethod: terms.paymentMethod }, empId)
  })
  // Has to run before the price is assigned below: amend compares the contract with the terms that
  // the request started from, and would refuse a price that is already new.
  if (change) amend(context, side, contract, change, record.id)

  // Comes after amend, so that the former stages are fitted to the new term.
  keepStagesWith(contract, stages, former)
  Object.assign(contract, { price: terms.price, deposit })
  // Fees charged once stay as they were, and the recurring ones are replaced by those of the form.
  // A fee set by percentage keeps no price of its own. With the flag set, later resets no longer
  // count as the first.
  Object.assign(contract.details, {
    isProduceRentDeposit: flag(true),
    payPattern: terms.payPattern,
    payPatternValue: terms.payPatternValue,
    otherExpenses: [
      ...contract.details.otherExpenses.filter(fee => !isRecurring(fee)),
      ...terms.otherExpenses.map(fee => ({ ...fee, price: fee.percent == null ? fee.price : undefined })),
    ],
  })
}
