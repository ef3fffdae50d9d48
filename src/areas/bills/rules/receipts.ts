import type { Fen } from '@/core/money'
import type { ReceiptLine } from '../api/receipts'

/** What has changed hands on a line and isn't on a receipt yet. What was paid out is negative, as all amounts of its line. */
export function unreceipted({
  occurredMoney,
  issuedAmount,
  appliedAmount,
  availableAmount,
}: Pick<ReceiptLine, 'occurredMoney' | 'issuedAmount' | 'appliedAmount' | 'availableAmount'>): Fen {
  const sign = availableAmount < 0 ? -1 : 1
  return sign * Math.min(Math.max(sign * (occurredMoney - issuedAmount - appliedAmount), 0), sign * availableAmount)
}
