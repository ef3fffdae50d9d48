import { changesBetween, type Change, type Likeness } from '@/core/changes'
import { formatDate } from '@/core/date'
import type { Fen } from '@/core/money'
import type { QuitLine, QuitRequest } from '../api'
import type { Handling } from '../codes'
import { isCarried, isCleaning, isLessees, netOf } from './settlement'

const isBalance = (line: QuitLine) => Boolean(line.belongingMeterId || line.belongingDeviceType)

/** What a line is about. Balances are known by their meter, whatever they are called. */
const subjectOf = (line: QuitLine): string =>
  [
    isLessees(line),
    ...(isBalance(line) ? [line.belongingMeterId, line.belongingDeviceType] : [line.feeSubjectId, line.feeDirection]),
  ].join()

/** Some records come back without it. */
const mayShareRemark = (one: QuitLine, other: QuitLine) =>
  !one.comment || !other.comment || one.comment === other.comment

/** Lines have no id, and some come twice with the same amount: then the remark tells them apart. */
export const likeness: Likeness<QuitLine> = {
  isKin: (one, other) => subjectOf(one) === subjectOf(other),
  // A meter runs on while the form is open, so its balance is the same line at any amount.
  isSame: (one, other) =>
    likeness.isKin(one, other) &&
    (isBalance(one) ||
      (one.amount === other.amount &&
        formatDate(one.beginDate) === formatDate(other.beginDate) &&
        mayShareRemark(one, other))),
  // A balance that moves along does so whole, also where somebody had struck it out before.
  isFixed: isCarried,
}

/** The same for lines of one moment, when no balance has run on between them. */
const likenessAtOnce: Likeness<QuitLine> = {
  ...likeness,
  isSame: (one, other) =>
    likeness.isSame(one, other) &&
    one.feeSubjectId === other.feeSubjectId &&
    one.feeDirection === other.feeDirection &&
    one.amount === other.amount,
}

/** Lines as an answer has them, which may not say who made them. The cleaning fee follows its own row of the form. */
export const workedOut = (lines: readonly QuitLine[]): QuitLine[] =>
  lines.flatMap(line => (isCleaning(line) ? [] : [{ ...line, systemFul: true }]))

/** One side of a settlement that was sent before. */
export interface SettledSide {
  lines: QuitLine[]
  cleaning?: QuitLine
  /** The lines as they had been worked out, where the gateway tells. */
  worked?: QuitLine[]
  handling?: Handling
  /** What it came to; undefined where it had no lines. */
  net?: Fen
}

export interface Settled {
  own: SettledSide
  owner?: SettledSide
}

export const settledSide = (
  sent: readonly QuitLine[] = [],
  worked: readonly QuitLine[] = [],
  handling?: Handling,
): SettledSide => ({
  lines: sent.filter(line => !isCleaning(line)),
  cleaning: sent.find(isCleaning),
  worked: worked.length ? workedOut(worked) : undefined,
  net: sent.length ? netOf(sent) : undefined,
  handling,
})

/** The settlement of a refused move, of which nothing has been paid. */
export const settledIn = ({ billDetails, originalQuitBill }: Partial<QuitRequest>): Settled => ({
  own: settledSide(
    billDetails?.map(line => ({ ...line, isOccur: 0 })),
    originalQuitBill?.quitBillInfoList,
  ),
})

/**
 * What staff had changed in a settlement. Where nobody tells what had been worked out, a line may have been changed that
 * isn't worked out like that again, and stands for a decision. `first`: the lines as they are when the form is opened.
 */
export function changesIn({ lines, worked }: SettledSide, first: readonly QuitLine[] = []): Change<QuitLine>[] {
  if (worked) return changesBetween(worked, lines, likenessAtOnce)
  return lines.flatMap((to): Change<QuitLine>[] => {
    if (isAdded(to)) return [{ to }]
    const beside = lines.filter(one => one !== to && !isAdded(one) && likeness.isKin(one, to))
    return isBalance(to) || first.some(one => likeness.isSame(one, to)) ? [] : [{ on: to, to, beside }]
  })
}

const isAdded = (line: QuitLine) => line.systemFul === false

/**
 * The lines beneath the changes of a quit that stands. While nothing has changed from which they follow, they are those
 * of its settlement. After that `newest` may hold what staff had added to it, which is among the changes already.
 */
export function linesBeneath({ lines, worked }: SettledSide, newest: readonly QuitLine[] | undefined): QuitLine[] {
  if (!newest) return worked ?? lines.filter(line => !isAdded(line))
  const added = lines.filter(isAdded)
  return newest.filter(line => !added.some(one => likeness.isSame(one, line)))
}

/** The lines that nothing in a settlement `before` can have become. */
export const newSince = (before: readonly QuitLine[], newest: readonly QuitLine[]): QuitLine[] =>
  changesBetween(before, newest, likeness).flatMap(({ on, to }) => (on || !to ? [] : [to]))

/** The same for the lines of two answers but for the balances, which run on. */
export const gistOf = (lines: readonly QuitLine[]): string =>
  lines
    .flatMap(line =>
      isBalance(line) ? [] : [[line.feeSubjectId, line.feeDirection, line.feeBearer, line.amount].join()],
    )
    .sort()
    .join(' ')
