import { post, type Sent, type Stamp } from '@/core/endpoint'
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
/** Nobody may come as no number. */
const nobody = { quantity: 0, percentage: 0 }
const counted = { read: (sent: Sent<Share[]>) => sent.map(share => ({ ...nobody, ...share! })) }

/** Of those who rent now; the period is that in which their contracts began. */
export const tenantShares = {
  gender: shares('/app2b/da/renter_signer/list_gender_analysis', counted),
  age: shares('/app2b/da/renter_signer/list_age_analysis', counted),
  interest: shares('/app2b/da/renter_signer/list_interest_analysis', counted),
  profession: shares('/app2b/da/renter_signer/list_profession_analysis', counted),
  period: shares('/app2b/da/renter_signer/list_period_analysis', counted),
  education: shares('/app2b/da/renter_signer/list_education_analysis', counted),
}

/** Of those who broke their contracts within the period. */
export const breachShares = {
  reason: shares('/app2b/da/renter_signer/list_quite_reason_analysis', counted),
  /** The counts of the five lengths, in their order. */
  stay: post<Scope & Span, Share[]>('/app2b/da/renter_signer/list_live_date_analysis', {
    read: counts => (counts.length ? stayLengths.map((name, index) => ({ ...nobody, ...counts[index], name })) : []),
  }),
  age: shares('/app2b/da/renter_signer/list_break_age_analysis', counted),
  period: shares('/app2b/da/renter_signer/list_break_period_analysis', counted),
  profession: shares('/app2b/da/renter_signer/list_break_profession_analysis', counted),
}
