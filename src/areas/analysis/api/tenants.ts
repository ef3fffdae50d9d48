import { post, type Stamp } from '@/core/endpoint'
import { stayLengths } from '../codes'
import type { Period, Scope } from './scope'

/** How many tenants have something in common. */
export interface Share {
  name: string
  quantity: number
  percentage: number
}

interface Span {
  beginTime?: Stamp | Period['beginTime']
  endTime?: Stamp | Period['endTime']
}

const shares = post<Scope & Span, Share[]>

/** Of those who rent now; the period is that in which their contracts began. */
export const tenantShares = {
  gender: shares('/app2b/da/renter_signer/list_gender_analysis'),
  age: shares('/app2b/da/renter_signer/list_age_analysis'),
  interest: shares('/app2b/da/renter_signer/list_interest_analysis'),
  profession: shares('/app2b/da/renter_signer/list_profession_analysis'),
  period: shares('/app2b/da/renter_signer/list_period_analysis'),
  education: shares('/app2b/da/renter_signer/list_education_analysis'),
}

/** Of those who broke their contracts within the period. */
export const breachShares = {
  reason: shares('/app2b/da/renter_signer/list_quite_reason_analysis'),
  /** The counts of the five lengths, in their order. */
  stay: post<Scope & Span, Share[]>('/app2b/da/renter_signer/list_live_date_analysis', {
    read: counts =>
      counts.length ? stayLengths.map((name, index) => ({ quantity: 0, percentage: 0, ...counts[index], name })) : [],
  }),
  age: shares('/app2b/da/renter_signer/list_break_age_analysis'),
  period: shares('/app2b/da/renter_signer/list_break_period_analysis'),
  profession: shares('/app2b/da/renter_signer/list_break_profession_analysis'),
}
