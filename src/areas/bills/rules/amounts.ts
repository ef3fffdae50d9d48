import type { Fen } from '@/core/money'
import { FeeDirection } from '../codes'

/** Gateways may leave out an amount of nothing. */
type Sent = Fen | null | undefined

export const signed = (direction: number | undefined, money: Fen): Fen =>
  direction === FeeDirection.receive ? money : 0 - money

/** Lines carry their amounts without sign: what is received counts up, everything else down. */
export const signedSum = <Line extends { feeDirection?: number }>(
  lines: readonly Line[],
  amountOf: (line: Line) => Sent,
): Fen => lines.reduce((sum, line) => sum + signed(line.feeDirection, amountOf(line) ?? 0), 0)

export const sumOf = <Row>(rows: readonly Row[], amountOf: (row: Row) => Sent): Fen =>
  rows.reduce((sum, row) => sum + (amountOf(row) ?? 0), 0)

/** What was neither settled nor waived of a bill. */
export const restOfBill = ({
  totalMoney,
  occurredMoney,
  exemptMoney,
  couponMoney,
}: Partial<Record<'totalMoney' | 'occurredMoney' | 'exemptMoney' | 'couponMoney', Sent>>): Fen =>
  (totalMoney ?? 0) - (occurredMoney ?? 0) - (exemptMoney ?? 0) - (couponMoney ?? 0)

/** What has been paid, waived or deducted of a line already. */
export const settledOf = (line: Partial<Record<'occurredMoney' | 'exemptMoney' | 'couponMoney', Sent>>): Fen =>
  (line.occurredMoney ?? 0) + (line.exemptMoney ?? 0) + (line.couponMoney ?? 0)

/** Divides an amount by weights. The last share takes what rounding down leaves, so that the shares add up. */
export function shareOut(money: Fen, weights: readonly number[]): Fen[] {
  const whole = sumOf(weights, weight => weight)
  const shares = weights
    .slice(0, -1)
    .map(weight => Math.floor(whole ? (money * weight) / whole : money / weights.length))
  return weights.length ? [...shares, money - sumOf(shares, share => share)] : []
}

/** "收" or "付", for texts such as "待收". Nothing at all counts as received. */
export const directionWord = (money: Fen) => (money < 0 ? '付' : '收')
