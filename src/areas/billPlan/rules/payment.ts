import { PAID_AT_ONCE, AMOUNT_OF_ITS_OWN } from '../codes'
import { formatYuan, type Fen } from '@/core/money'
import { orDash } from '@/core/text'

export interface Payment {
  depositMonth: number
  periodMonth: number
}

const months = Array.from({ length: 12 }, (_, index) => index + 1)
/** The two columns of the picker. */
export const paymentColumns = [
  ['自定义', ...months.map(n => `押${n}`)],
  [...months.map(n => `付${n}`), '一次性付'],
]

export const paymentFromPicker = ([deposit = 0, period = 0]: readonly number[]): Payment => ({
  depositMonth: deposit || AMOUNT_OF_ITS_OWN,
  periodMonth: period === 12 ? PAID_AT_ONCE : period + 1,
})

export const pickerFrom = ({ depositMonth, periodMonth }: Payment): [number, number] => [
  depositMonth === AMOUNT_OF_ITS_OWN ? 0 : depositMonth,
  periodMonth === PAID_AT_ONCE ? 12 : periodMonth - 1,
]

export const depositText = (depositMonth: number | undefined): string =>
  depositMonth === AMOUNT_OF_ITS_OWN ? '押金自定义' : `押${orDash(depositMonth)}`

export const paymentText = ({ depositMonth, periodMonth }: Payment): string =>
  `${depositText(depositMonth)} ${periodMonth === PAID_AT_ONCE ? '一次性付' : `付${periodMonth}`}`

/** The pairs on offer, and the one that was agreed: after a slip it can be chosen again. */
export function withAgreed(offered: readonly Payment[], agreed: Payment): readonly Payment[] {
  const { depositMonth, periodMonth } = agreed
  const isOffered = offered.some(payment => paymentText(payment) === paymentText(agreed))
  return isOffered ? offered : [...offered, { depositMonth, periodMonth }]
}

/**
 * What is paid ahead: "押1付3", or "押1500元付1" where the deposit is no number of rents; empty where a record tells neither.
 * Work orders, differences between contracts and change records set the same words with spaces of their own.
 */
export function rentTermsText({
  depositMonth,
  periodMonth,
  deposit,
}: {
  depositMonth?: number
  periodMonth?: number
  deposit?: Fen
}): string {
  if (depositMonth === undefined && periodMonth === undefined) return ''
  if (periodMonth === PAID_AT_ONCE) return '一次性付'
  const months = depositMonth === AMOUNT_OF_ITS_OWN ? (deposit ? formatYuan(deposit) : '-') : orDash(depositMonth)
  return `押${months ?? '-'}付${orDash(periodMonth)}`
}
