import { isRent } from '@/areas/fees/rules/subjects'
import { daysBetween, formatPeriod } from '@/core/date'
import type { Fen } from '@/core/money'
import type { BillEntry } from '../api/bills'
import type { Period, SplitLine, SplitPart } from '../api/regrouping'
import { SplitType } from '../codes'
import { shareOut, sumOf } from './amounts'

export const MOST_PARTS = 12

/** What can be split of a bill, and over which days. */
export interface SplitScope extends Period {
  billName: string
  splitTypeList: SplitType[]
  rentalBeginTime: number
  rentalEndTime: number
  /** The subjects of the fees that a preview names by their ids alone. */
  feeNames: Record<string, string>
  /** The days of those that a merged bill has more than once. */
  feeDays: Record<string, string>
}

/** Only what is still open can be split. */
export function splitScope(
  { billName, beginTime, endTime = beginTime, feeInfoList }: BillEntry,
  rentSubjectIds: readonly string[],
): SplitScope {
  const open = feeInfoList.filter(line => line.notOccurredMoney)
  const rents = open.filter(line => isRent(line, rentSubjectIds))
  return {
    billName,
    beginTime,
    endTime,
    splitTypeList: [
      ...(rents.length ? [SplitType.rent] : []),
      ...(rents.length < open.length ? [SplitType.otherFees] : []),
    ],
    rentalBeginTime: Math.min(...rents.map(line => line.beginTime || beginTime)),
    rentalEndTime: Math.max(...rents.map(line => line.endTime || endTime)),
    feeNames: Object.fromEntries(feeInfoList.map(line => [line.id, line.feeSubjectName])),
    feeDays: Object.fromEntries(
      feeInfoList
        .filter(line => feeInfoList.some(other => other !== line && other.feeSubjectName === line.feeSubjectName))
        .map(line => [line.id, formatPeriod(line.beginTime, line.endTime)]),
    ),
  }
}

export const daysOf = ({ beginTime, endTime }: Period): number => daysBetween(beginTime, endTime) + 1

export const linesOfPart = (part: SplitPart): SplitLine[] => [...part.rentalFeeList, ...part.otherFeeList]

/** The rent alone is divided over its own days, anything else over the bill's. */
export const splitPeriod = (scope: SplitScope, types: readonly SplitType[]): Period =>
  types.length === 1 && types[0] === SplitType.rent
    ? { beginTime: scope.rentalBeginTime, endTime: scope.rentalEndTime }
    : { beginTime: scope.beginTime, endTime: scope.endTime }

/** With years of 365 days and months of 30. */
const durationOf = (days: number) => ({
  year: Math.floor(days / 365),
  month: Math.floor((days % 365) / 30),
  days: (days % 365) % 30,
})

/** "1年2个月5天" */
export const durationText = (totalDays: number): string =>
  Object.values(durationOf(totalDays))
    .map((count, index) => (count ? `${count}${['年', '个月', '天'][index]}` : ''))
    .join('')

/** What a preview says of its parts for its own use. */
const ofPreview = ['timeDateList', 'originYears', 'originMonths', 'originDays', 'index']

/** The parts as they are saved: all that the preview said goes back, but for what is its own. */
export const toSavedParts = (parts: readonly SplitPart[]): SplitPart[] =>
  parts.map(part => {
    const kept = Object.entries(part).filter(([name]) => !ofPreview.includes(name))
    return { ...(Object.fromEntries(kept) as unknown as SplitPart), ...durationOf(part.totalDays) }
  })

const linesOfFee = (parts: readonly SplitPart[], feeId: string) =>
  parts.flatMap(linesOfPart).filter(line => line.feeId === feeId)

/** The most that a part can take of a fee: what it and the later parts hold. */
export const ceilingOf = (parts: readonly SplitPart[], index: number, feeId: string): Fen =>
  sumOf(linesOfFee(parts.slice(index), feeId), line => line.amount)

export const isSharedLater = (parts: readonly SplitPart[], index: number, feeId: string): boolean =>
  linesOfFee(parts.slice(index + 1), feeId).length > 0

/** Gives a part this much of a fee; the later parts that hold the fee share the rest, so the fee's sum never changes. */
export function withAmount(parts: readonly SplitPart[], index: number, feeId: string, wanted: Fen): SplitPart[] {
  const ceiling = ceilingOf(parts, index, feeId)
  const later = linesOfFee(parts.slice(index + 1), feeId)
  const own = later.length ? Math.min(wanted, ceiling) : ceiling
  const amounts = [
    own,
    ...shareOut(
      ceiling - own,
      later.map(() => 1),
    ),
  ]
  const change = (lines: SplitLine[]) =>
    lines.map(line => (line.feeId === feeId ? { ...line, amount: amounts.shift()! } : line))
  return parts.map((part, place) =>
    place < index
      ? part
      : { ...part, rentalFeeList: change(part.rentalFeeList), otherFeeList: change(part.otherFeeList) },
  )
}

export const hasEmptyPart = (parts: readonly SplitPart[]): boolean =>
  parts.some(part => linesOfPart(part).every(line => !line.amount))
