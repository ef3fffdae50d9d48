import { FeeDirection } from '@/areas/bills/codes'
import { directionWord, signed, signedSum } from '@/areas/bills/rules/amounts'
import { formatDay } from '@/core/date'
import type { Day } from '@/core/endpoint'
import type { Mark } from '@/core/marks'
import { formatMoney, type Fen } from '@/core/money'
import type { QuitLine } from '../api'
import { AllowedWay, Handling } from '../codes'
import { CLEANING_FEE, FeeBearer } from '@/areas/fees/codes'

/** A meter's balance that moves to the new room counts in no total. */
export const isCarried = (line: Pick<QuitLine, 'changeRoomMeterId'>): boolean => Boolean(line.changeRoomMeterId)
export const isLessees = (line: Pick<QuitLine, 'feeBearer'>): boolean => line.feeBearer === FeeBearer.tenant

/** What is settled with whoever leaves. */
export const ownLines = (lines: readonly QuitLine[]) => lines.filter(line => !isCarried(line) && !isLessees(line))
/** What the lessee of an occupant's contract bears. */
export const lesseeLines = (lines: readonly QuitLine[]) => lines.filter(line => !isCarried(line) && isLessees(line))

export const lesseeNetOf = (lines: readonly QuitLine[]): Fen => signedSum(lesseeLines(lines), line => line.amount)

/** What the other party owes; negative when it is the company that pays. */
export const netOf = (lines: readonly QuitLine[]): Fen => signedSum(ownLines(lines), line => line.amount)

/** "租金 +800.00" */
export const sayLine = ({ feeSubjectName = '', feeDirection, amount }: QuitLine): string =>
  `${feeSubjectName} ${formatMoney(signed(feeDirection, amount ?? 0), { signed: true })}`

export function handlingName(handling: number | undefined, net: Fen): string {
  const word = directionWord(net)
  return [`生成待${word}账单`, `线下${word}款`, '申请付款', '标记坏账'][(handling ?? 0) - 1] ?? ''
}

export interface HandlingRights {
  holds: (mark: Mark) => boolean
  allowed: readonly number[]
  markBadDebtFlag?: boolean
}

export function handlingsFor(net: Fen, { holds, allowed, markBadDebtFlag }: HandlingRights) {
  const offered: [Handling, boolean][] = [
    [Handling.bill, true],
    [
      Handling.offline,
      allowed.includes(AllowedWay.offline) && holds(net < 0 ? 'mk_finance_bill_fk' : 'mk_finance_bill_sk'),
    ],
    [Handling.apply, allowed.includes(AllowedWay.apply) && net < 0 && holds('mk_finance_bill_sqfk')],
    [Handling.badDebt, allowed.includes(AllowedWay.badDebt) && !markBadDebtFlag],
  ]
  return offered.flatMap(([id, isOffered]) => (isOffered ? [{ id, name: handlingName(id, net) }] : []))
}

/** A quit that stands gives its cleaning fee back without the form's own mark. */
export const isCleaning = (line: QuitLine): boolean => Boolean(line.autoGenFee || line.comment?.includes(CLEANING_FEE))

export type LineSubject = Pick<QuitLine, 'feeSubjectId' | 'feeSubjectName' | 'feeSubjectIdList'>

export interface Cleaning {
  amount: Fen | null | undefined
  subject: LineSubject | undefined
  quiteDate: Day
  beginDate: Day
  endDate?: Day
}

/** The line for the cleaning fee, which follows its own row of the form. */
export function cleaningLine({ amount, subject, quiteDate, ...term }: Cleaning): QuitLine[] {
  if (!amount || !subject) return []
  const fixed = { feeDirection: FeeDirection.receive, unchangeable: 1, autoGenFee: true, systemFul: true }
  return [{ ...fixed, ...term, ...subject, amount, comment: formatDay(quiteDate) + CLEANING_FEE }]
}
