import { lengthOf } from '@/areas/billPlan/rules/dates'
import type { RiskFindings, RiskQuery } from '@/areas/people/api/customers'
import { formatDate, formatDay } from '@/core/date'
import { flag } from '../../queries'
import type { Store } from '../../store'

export const isBlacklisted = (
  store: Store,
  tenantId: string,
  { phone, idCardNo }: { phone?: string; idCardNo?: string },
): boolean =>
  store.customers
    .all()
    .filter(customer => customer.isBlacklisted && customer.tenantId === tenantId)
    .some(
      customer =>
        (phone && [customer.phone, customer.managerPhone].includes(phone)) ||
        (idCardNo && customer.certificateNo === idCardNo),
    )

const OF_AGE = 18
const ELDERLY = 75

/** The sample companies let to no minors, and want a second look at the very old. */
export function riskOf(
  store: Store,
  { birthday, certificateNo }: Pick<RiskQuery, 'birthday' | 'certificateNo'>,
): RiskFindings {
  const born =
    /^\d{6}(\d{4})(\d\d)(\d\d)\w{4}$/
      .exec(certificateNo ?? '')
      ?.slice(1)
      .join('-') ?? birthday?.slice(0, 10)
  if (!born) return { sign: 0 }
  const age = lengthOf(born, formatDate(store.now())).year
  if (age >= OF_AGE && age < ELDERLY) return { sign: 0 }
  return { birthday: formatDay(born), age: `${age}岁`, sign: flag(age < OF_AGE) }
}
