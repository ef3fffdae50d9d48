import type { BillFeeStat } from '@/areas/bills/api/bills'
import { BillStatus } from '@/areas/bills/codes'
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import type { Fen } from '@/core/money'
import { feeSubjectGroups } from '../../core/dictionaries'
import type { BillLine } from './model'
import type { BillState, LineState } from './state'
import type { BillWithState } from './views'

/** The signed amounts of a bill or of one line. */
export type Amounts = Pick<BillState, 'total' | 'occurred' | 'outstanding' | 'exempt' | 'coupon'>

const subjectsOf = (lable: string) =>
  new Set(feeSubjectGroups.find(group => group.lable === `FEESUBJECT@${lable}`)!.metaList.map(({ id }) => id))
const [deposits, rents] = [subjectsOf('DEPOSIT'), subjectsOf('RENT')]
export const isDepositLine = ({ subjectId }: Pick<BillLine, 'subjectId'>) => deposits.has(subjectId)
export const isRentLine = ({ subjectId }: BillLine) => rents.has(subjectId)

export const DEPOSITS_ONLY = 2

export function amountsOfLine({ line, occurred, exempt, coupon, open }: LineState, { status }: BillState): Amounts {
  const sign = (money: Fen) => signed(line.direction, money)
  return {
    total: sign(line.money),
    occurred: sign(occurred),
    exempt: sign(exempt),
    coupon: sign(coupon),
    outstanding: status === BillStatus.unsettled ? sign(open) : 0,
  }
}

/** Income and expense by themselves, the expense negative, and what remains. */
export function inAndOut(
  rows: readonly Amounts[],
  amountOf: (row: Amounts) => Fen,
): [income: Fen, expense: Fen, difference: Fen] {
  let [income, expense] = [0, 0]
  for (const row of rows) {
    const amount = amountOf(row)
    if (amount >= 0) income += amount
    else expense += amount
  }
  return [income, expense, income + expense]
}

export function statOf(rows: readonly Amounts[]): BillFeeStat {
  const [incomeNeedAmountTotal, expendNeedAmountTotal, needAmountDiffTotal] = inAndOut(rows, row => row.total)
  const [incomePaidAmountTotal, expendPaidAmountTotal, paidAmountDiffTotal] = inAndOut(rows, row => row.occurred)
  const [incomeUnpaidAmountTotal, expendUnpaidAmountTotal, unpaidAmountDiffTotal] = inAndOut(
    rows,
    row => row.outstanding,
  )
  const [exemptRecvAmountTotal, exemptPayAmountTotal] = inAndOut(rows, row => row.exempt)
  return {
    incomeNeedAmountTotal,
    expendNeedAmountTotal,
    needAmountDiffTotal,
    incomePaidAmountTotal,
    expendPaidAmountTotal,
    paidAmountDiffTotal,
    incomeUnpaidAmountTotal,
    expendUnpaidAmountTotal,
    unpaidAmountDiffTotal,
    exemptRecvAmountTotal,
    exemptPayAmountTotal,
    couponAmountTotal: sumOf(rows, row => row.coupon),
  }
}

interface Counted {
  billStatus?: number | string | null
  feeBizType?: number | string | null
}

/** Void bills ask for nothing, so they count only where they are asked for. */
export function countedAmounts(shown: readonly BillWithState[], { billStatus, feeBizType }: Counted): Amounts[] {
  const asksVoid = Number(billStatus) === BillStatus.void
  const states = shown.map(({ state }) => state).filter(({ status }) => asksVoid || status !== BillStatus.void)
  if (Number(feeBizType) !== DEPOSITS_ONLY) return states
  return states.flatMap(state =>
    state.lines.filter(({ line }) => isDepositLine(line)).map(line => amountsOfLine(line, state)),
  )
}

export const feesOf = (shown: readonly BillWithState[], counted: Counted): BillFeeStat =>
  statOf(countedAmounts(shown, counted))
