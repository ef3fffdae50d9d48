import { formatMoney, type Fen } from '@/core/money'
import type { BillFee } from '../api/bills'
import type { FeeLineRecord } from '../api/desk'
import type { BillFlow } from '../api/flows'
import { directionWord, signed, signedSum } from './amounts'

type Settled = Pick<BillFee, 'occurredMoney' | 'exemptMoney' | 'couponMoney'>

/** What was asked and what became of it, from signed amounts. Whatever runs against the total reads negative. */
export function amountFigures(total: Fen, { occurredMoney, exemptMoney, couponMoney }: Settled) {
  const word = directionWord(total)
  const figure = (label: string, money: Fen) => ({ label, value: formatMoney(total < 0 ? 0 - money : money) })
  return [
    figure(`应${word}`, total),
    figure(`已${word}`, occurredMoney),
    figure(`免${word}`, exemptMoney),
    ...(total < 0 ? [] : [figure('优惠', couponMoney)]),
  ]
}

export const lineFigures = ({ feeDirection, originalMoney, occurredMoney, exemptMoney, couponMoney }: BillFee) =>
  amountFigures(signed(feeDirection, originalMoney), {
    occurredMoney: signed(feeDirection, occurredMoney),
    exemptMoney: signed(feeDirection, exemptMoney),
    couponMoney,
  })

/** What a flow has moved and waived, with their signs. */
export const flowTotals = ({
  totalMoney,
  exemptMoney,
  flowItemList = [],
}: Pick<BillFlow, 'totalMoney' | 'exemptMoney' | 'flowItemList'>) => ({
  money: totalMoney || signedSum(flowItemList, item => item.amount),
  exempt: exemptMoney || signedSum(flowItemList, item => item.exemptAmount),
})

type Paid = Pick<FeeLineRecord, 'feeDirection' | 'occurredMoney' | 'feeInfoList'>

/** A line that nothing was paid of may have an entry all the same. */
export const paymentsOf = ({ feeInfoList }: Paid) => feeInfoList.filter(({ occurredMoney }) => occurredMoney)

/** Without a sign. Not every gateway sums up what was paid of a single line. */
export const settledOf = ({ feeDirection, occurredMoney, feeInfoList }: Paid): Fen =>
  occurredMoney ||
  signed(
    feeDirection,
    signedSum(feeInfoList, paid => paid.occurredMoney),
  )

/** "已收 500.00 · 待收 1,300.00", for a line that something has happened to. */
export function progressText(line: Settled & Partial<BillFee>): string {
  const word = directionWord(signed(line.feeDirection, 1))
  const done = [
    [`已${word}`, line.occurredMoney],
    [`免${word}`, line.exemptMoney],
    ['优惠', line.couponMoney],
  ] as const
  if (done.every(([, money]) => !money)) return ''
  return [...done, [`待${word}`, line.notOccurredMoney] as const]
    .flatMap(([label, money]) => (money ? [`${label} ${formatMoney(money)}`] : []))
    .join(' · ')
}
