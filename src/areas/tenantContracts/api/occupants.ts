import type { CheckInEntry } from '@/areas/checkIns/api'
import { post, type Page, type PageQuery } from '@/core/endpoint'

export interface OccupantCriteria {
  contractId: string
  fuzzyKeyword?: string
  /** A `CheckInStatus`; all but the void ones without it. */
  status?: number
  /** When they are expected to leave. */
  endTimeBegin?: string
  endTimeEnd?: string
}

/** Those who have moved in under a contract. */
export const listContractCheckIns = post<OccupantCriteria & PageQuery, Page<CheckInEntry>>(
  '/app2b/renter_contract/list_check_ins',
)
export const statContractCheckIns = post<
  OccupantCriteria,
  Record<`${'total' | 'checkedIn' | 'checkedOut'}Quantity`, number>
>('/app2b/renter_contract/stat_check_ins')
