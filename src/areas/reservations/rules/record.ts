import type { Length } from '@/areas/billPlan/rules/dates'
import type { Payment } from '@/areas/billPlan/rules/payment'
import type { FileRecord } from '@/core/api/files'
import type { Sent } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { BookRecord, BookTerms, OnlinePayInfo } from '../api'
import { bookFiles } from '../codes'

export const stayOf = ({ rentYear, rentMonth, rentDay }: BookTerms): Length => ({
  year: rentYear ?? 0,
  month: rentMonth ?? 0,
  day: rentDay ?? 0,
})

/** Months count 31 days and years 372, as the list's filter does. */
export function stayInDays(terms: BookTerms): number {
  const { year, month, day } = stayOf(terms)
  return 372 * year + 31 * month + day
}

/** Beside a period, 0 months are an agreement, too: no deposit. Otherwise nothing was agreed. */
export const agreedDepositMonth = ({ agreeDepositMonth, agreePeriodMonth }: BookTerms): number | undefined =>
  agreePeriodMonth ? agreeDepositMonth : agreeDepositMonth || undefined

/** Deposit and period together; neither is anything alone. */
export const agreedPayment = ({
  agreeDepositMonth: depositMonth,
  agreePeriodMonth: periodMonth,
}: BookTerms): Payment | undefined =>
  depositMonth !== undefined && periodMonth ? { depositMonth, periodMonth } : undefined

export function discountText({
  leaseDiscountValue: value,
  leaseDiscountName,
}: BookTerms & { leaseDiscountName?: string }): string {
  return Number(value) ? leaseDiscountName || `${value}折` : '无折扣'
}

/** Amounts of 0 were left open. */
export const feesAgreedIn = <Fee extends { price?: Fen | null; percent?: number | null }>({
  otherExpenseList = [],
}: {
  otherExpenseList?: readonly Fee[]
}): Fee[] => otherExpenseList.filter(({ price, percent }) => price || percent)

type VoucherLists = Partial<Record<'bookVoucherList' | 'refundVoucherList', FileRecord[] | null>>

/** Approvers get the vouchers in lists of their own, which don't say what they are. */
export function withVouchers(sent: Sent<BookRecord> & VoucherLists): Sent<BookRecord> {
  const { bookVoucherList, refundVoucherList, picList, ...record } = sent
  const marked = (files: FileRecord[] | null | undefined, { subBizType }: { subBizType: number }) =>
    (files ?? []).map(file => ({ ...file, subBizType }))
  const vouchers = [...marked(bookVoucherList, bookFiles.voucher), ...marked(refundVoucherList, bookFiles.refund)]
  const others = (picList ?? []).filter(file => !vouchers.some(({ subBizType }) => subBizType === file.subBizType))
  return { ...record, picList: [...others, ...vouchers] }
}

/** Why a refund can't go back the way that the deposit came. */
export function wayBackObstacles(paid: OnlinePayInfo | null): string[] {
  if (!paid) return ['定金属于线下交易']
  return [...(paid.isOverOneYear ? ['定金超过1年'] : []), ...(paid.isAllocationTx ? ['已产生分账交易'] : [])]
}

/** What staff are told of the time that the tenant has left to pay; undefined when it is too short to invite them. */
export function timeToPayText(seconds: number | undefined): string | undefined {
  if (!seconds) return ''
  const minutes = Math.floor(seconds / 60)
  return minutes > 3 ? `租客还有${minutes}分钟支付时间，超时自动失效，您可重新发起` : undefined
}

export const DEPOSIT_UNDER_APPROVAL = '该预定已收定金现处于审批状态，暂时无法退定，请催办或撤销流水审批后再试。'
