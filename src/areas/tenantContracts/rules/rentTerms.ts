import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { formatYuan, type Fen } from '@/core/money'
import { orDash } from '@/core/text'
import { AMOUNT_OF_ITS_OWN } from '../codes'

/** What is paid ahead: "押1付3", or "押1500元付1" where the deposit is no number of rents; empty where a record tells neither. */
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
