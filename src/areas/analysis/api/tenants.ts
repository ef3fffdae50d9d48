import { post } from '@/core/endpoint'
import type { Period, Scope } from './scope'

/** How many tenants have something in common. */
export interface Share {
  name: string
  quantity: number
  percentage: number
}

const shares = (name: string) => post<Scope & Period, Share[]>(`/app2b/da/renter_signer/list_${name}_analysis`)

/** Of those who rent now; the period is that in which their contracts began. */
export const tenantShares = {
  gender: shares('gender'),
  age: shares('age'),
  interest: shares('interest'),
  profession: shares('profession'),
  period: shares('period'),
  education: shares('education'),
}

/** Of those who broke their contracts within the period. */
export const breachShares = {
  reason: shares('quite_reason'),
  stay: shares('live_date'),
  age: shares('break_age'),
  period: shares('break_period'),
  profession: shares('break_profession'),
}
