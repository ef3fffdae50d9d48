import { PAID_AT_ONCE, AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { formatYuan } from '@/core/money'
import type { ContractSummary } from '../api/records'

export function contractPaymentText({ deposit, depositMonth, periodMonth }: ContractSummary): string {
  if (periodMonth === undefined) return ''
  const isAtOnce = periodMonth === PAID_AT_ONCE
  if (depositMonth === AMOUNT_OF_ITS_OWN)
    return `押 ${formatYuan(deposit)} ${isAtOnce ? '一次性付' : `付${periodMonth}`}`
  return isAtOnce ? '一次性付' : `押 ${depositMonth ?? 0} 付 ${periodMonth}`
}
