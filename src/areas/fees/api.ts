import { change, post, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'

export interface WithSubject {
  feeSubjectId?: string
  feeSubjectName?: string
}

/** What a check-in pays besides its rent. */
export interface CheckInFee extends WithSubject {
  feeSubjectLable?: string
  periodMonth?: number
  /** A month's, or the whole where it is paid once. */
  feeAmount?: Fen
  beginTime?: Stamp
  endTime?: Stamp
  /** The occupant's share, in hundredths of a percent. */
  bearPercent?: number
  /** 1: the cycle is fixed. */
  unEditable?: number
}

/** A month's property fee of these houses together. */
export const getHousesPropertyFee = post<{ idList: string[] }, Fen>('/app2b/house/get_houses_property_fee')
/** The occupant's share of a fee under a contract, in hundredths of a percent. */
export const getContractFeeBearPercent = post<
  { contractId: string; feeSubjectId?: string; feeSubjectTag?: string },
  number
>('/app2b/renter_contract/get_contract_fee_bear_percent')
export const editOtherFee = change<{ checkInId: string; otherFeeList: CheckInFee[] }>(
  '/app2b/house_check_in/edit_other_fee',
)
