// What a split gives the owner of one payment. It reads no records and writes none.
import { addDays, earlier, endOfWholeMonths, later, monthsOf } from '@/areas/billPlan/rules/dates'
import { sumOf } from '@/areas/bills/rules/amounts'
import { WHOLE_SHARE } from '@/areas/fees/codes'
import type { OfSubject, SplitConfig, SplitPeriod, SplitRule } from '@/areas/ownerContracts/api/split'
import type { OwnerDetails } from '@/areas/ownerContracts/api/record'
import { CommissionBearer, ShareType } from '@/areas/ownerContracts/codes'
import { newRule } from '@/areas/ownerContracts/rules/split'
import type { Fen } from '@/core/money'

/** What was paid of one line of a tenant's bill; negative where it was paid back. */
export interface Income {
  subjectId: string
  subjectName: string
  /** The first and the last day that it pays for. */
  day: string
  lastDay: string
  money: Fen
  /** How much of its line it is, from -1 to 1: fixed amounts are shared in that proportion. */
  part: number
}

export interface SharedIncome extends Income {
  /** The owner's, before anything is withheld. */
  share: Fen
}

export interface Withholding extends OfSubject {
  reason: 'management' | 'commission' | 'recovery' | 'handling'
  money: Fen
}

export interface Days {
  begin: string
  end: string
}

const percentOf = (money: Fen, rate = 0) => Math.round((money * rate) / WHOLE_SHARE)

const periodOn = (config: SplitConfig | undefined, day: string): SplitPeriod | undefined =>
  config?.allocationDetailList.find(({ beginDate = '', endDate = '' }) => beginDate <= day && day <= endDate)

/** The stretch of so many months, counted from `begin`, that holds the day. */
export function stretchOf(begin: string, months: number, day: string): { first: string; last: string } {
  let before = 0
  while (endOfWholeMonths(begin, before + months) < day) before += months
  return { first: addDays(endOfWholeMonths(begin, before), 1), last: endOfWholeMonths(begin, before + months) }
}

/** A share that is paid for several months is earned month by month. */
export function earnedIn({ day, lastDay, share }: SharedIncome, first: string, last: string): Fen {
  const [from, until] = [later(day, first), earlier(lastDay, last)]
  return from > until ? 0 : Math.round((share * monthsOf(from, until)) / monthsOf(day, lastDay))
}

/** The period's rule for the subject; where it has none, the contract's simpler share. */
function ruleFor(details: OwnerDetails, period: SplitPeriod | undefined, subjectId: string): SplitRule | undefined {
  const own = period?.costAllocationList.find(rule => period.isWholeAllocation || rule.feeSubjectId === subjectId)
  if (own) return own
  if (details.isWholeAllocation) return { ...newRule(), value: details.wholeAllocationPercent ?? 0 }
  const row = details.costAllocation.find(({ feeSubjectId }) => feeSubjectId === subjectId)
  return row && { ...newRule(), type: row.allocationType, value: row.allocationValue }
}

const shareBy = (type: number, value: number | undefined, { money, part }: Pick<Income, 'money' | 'part'>) =>
  type === ShareType.percent
    ? percentOf(money, value)
    : Math.sign(money) * Math.min(Math.round((value ?? 0) * Math.abs(part)), Math.abs(money))

/** Undefined for a fee that isn't shared. The rule is that of the first day. */
export function shareOf(details: OwnerDetails, income: Income, received: readonly Income[]): SharedIncome | undefined {
  const period = periodOn(details.ownerContractAllocationConfig, income.day)
  const rule = ruleFor(details, period, income.subjectId)
  if (!rule) return undefined
  if (!rule.isGain || !period) return { ...income, share: shareBy(rule.type, rule.value, income) }

  const months = rule.month || 1
  const { first, last } = stretchOf(period.beginDate!, months, income.day)
  const isAlike = ({ day, subjectId }: Income) =>
    first <= day && day <= last && (period.isWholeAllocation === 1 || subjectId === income.subjectId)
  const before = sumOf(received.filter(isAlike), ({ money }) => money)
  // A threshold in percent is one of the expected rent.
  const threshold =
    rule.gainType === ShareType.percent
      ? percentOf((details.predictRent ?? 0) * months, rule.gainJump)
      : (rule.gainJump ?? 0)
  const gainAt = (total: Fen) => Math.max(total - threshold, 0)
  const ownerGainAt = (total: Fen) => shareBy(rule.divideType, rule.divideMoney, { money: gainAt(total), part: 1 })
  const after = before + income.money
  const money = income.money - (gainAt(after) - gainAt(before))
  const usual = shareBy(rule.type, rule.value, { money, part: (income.part * money) / income.money })
  return { ...income, share: usual + ownerGainAt(after) - ownerGainAt(before) }
}

/** The last days after which another rule holds or the gain is counted anew. */
function bordersIn(details: OwnerDetails, { subjectId, day, lastDay }: Income): string[] {
  const borders: string[] = []
  for (let first = day; first <= lastDay;) {
    const period = periodOn(details.ownerContractAllocationConfig, first)
    if (!period) break
    const rule = ruleFor(details, period, subjectId)
    const stretch = rule?.isGain ? stretchOf(period.beginDate!, rule.month || 1, first).last : lastDay
    const last = earlier(stretch, period.endDate!)
    borders.push(last)
    first = addDays(last, 1)
  }
  return borders
}

/** Cuts the income at the borders, each piece with as much of the money as of the time. */
function cutAt(borders: readonly string[], income: Income): Income[] {
  const { day, lastDay, money, part } = income
  const months = monthsOf(day, lastDay)
  const ends = [...new Set([...borders.filter(border => day <= border && border < lastDay), lastDay])].sort()
  const upTo = (end: string) => (end === lastDay ? 1 : monthsOf(day, end) / months)
  return ends.map((end, index) => {
    const before = ends[index - 1]
    const [from, until] = [before ? upTo(before) : 0, upTo(end)]
    return {
      ...income,
      ...{ day: before ? addDays(before, 1) : day, lastDay: end },
      ...{ money: Math.round(money * until) - Math.round(money * from), part: part * (until - from) },
    }
  })
}

/**
 * The owner's shares of one income, piece by piece where several rules hold for its time. What it pays for outside the
 * contract's `days` is the company's. `received`: what has come in under the contract so far.
 */
export function sharesOf(
  details: OwnerDetails,
  { begin, end }: Days,
  income: Income,
  received: readonly Income[],
): SharedIncome[] {
  const shared: SharedIncome[] = []
  const inTerm = cutAt([addDays(begin, -1), end], income).filter(({ day }) => begin <= day && day <= end)
  for (const piece of inTerm.flatMap(whole => cutAt(bordersIn(details, whole), whole))) {
    const share = piece.money && shareOf(details, piece, [...received, ...shared])
    if (share) shared.push(share)
  }
  return shared
}

export interface Circumstances {
  isOnline: boolean
  /** How much of its bill is paid, from -1 to 1: a fixed management fee is kept in that proportion. */
  part: number
  /** What the owner still owes for the letting, and of the amount that the company takes first. */
  commissionDue: Fen
  recoveryDue: Fen
}

/** What the company keeps of the owner's shares. What is owed for longer takes no more than is left. */
export function withholdingsOf(
  config: SplitConfig,
  incomes: readonly SharedIncome[],
  { isOnline, part, commissionDue, recoveryDue }: Circumstances,
): Withholding[] {
  const shares = sumOf(incomes, ({ share }) => share)
  const paid = sumOf(incomes, ({ money }) => money)
  const kept: Withholding[] = []
  const left = () => Math.max(shares - sumOf(kept, ({ money }) => money), 0)
  const keep = (reason: Withholding['reason'], money: Fen, { feeSubjectId, feeSubjectName }: OfSubject = {}) =>
    money && kept.push({ reason, money, feeSubjectId, feeSubjectName })

  for (const period of config.allocationDetailList.filter(({ isApartmentManage }) => isApartmentManage)) {
    const { type, value } = period.apartmentManageDetail
    const money = sumOf(
      incomes.filter(({ day }) => periodOn(config, day) === period),
      one => one.money,
    )
    if (money)
      keep('management', shareBy(type, value, { money, part: (part * money) / paid }), period.apartmentManageDetail)
  }
  if (isOnline && config.isOwnerExtraHandlingFee) keep('handling', percentOf(left(), config.ownerExtraHandlingFeeRate))
  keep('commission', Math.min(commissionDue, left()), config.commissionDetail)
  keep('recovery', Math.min(recoveryDue, left()), config.apartmentDetail)
  return kept
}

/** The owner's commission for a letting: a percentage is one of the monthly rent for each year of the term. */
export function commissionOf(
  { isApartmentCommission, commissionDetail: { type, value = 0, feeBearer, signTypeList } }: SplitConfig,
  letting: { price: Fen; months: number; signType: number },
): Fen {
  const applies = !signTypeList.length || signTypeList.includes(letting.signType)
  if (!isApartmentCommission || feeBearer !== CommissionBearer.owner || !applies) return 0
  return type === ShareType.percent ? percentOf((letting.price * letting.months) / 12, value) : value
}
