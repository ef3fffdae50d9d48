import type { CheckInEntry } from '@/areas/checkIns/api'
import { CheckInStatus } from '@/areas/checkIns/codes'
import { parseDate } from '@/core/date'
import { eachRecord, post, type Page, type PageQuery, type Sent } from '@/core/endpoint'
import { ResidentStatus } from '../codes'

export interface OccupantCriteria {
  contractId: string
  fuzzyKeyword?: string
  /** A `CheckInStatus`; all but the void ones without it. */
  status?: number
  /** When they are expected to leave. */
  endTimeBegin?: string
  endTimeEnd?: string
}

export interface ContractStay extends CheckInEntry {
  checkInId?: string
  checkInStatus?: ResidentStatus
}

/** Under a contract, stays have names and states of their own. */
function readStay(stay: Sent<ContractStay> & { checkInName?: string; checkInPhone?: string }): Sent<ContractStay> {
  const { checkInId, checkInStatus, endTime, actualEndTime = endTime, checkInName, checkInPhone } = stay
  const hasLeft = checkInStatus === ResidentStatus.left && !(Number(parseDate(actualEndTime)) > Date.now())
  const status = checkInStatus ? (hasLeft ? CheckInStatus.checkedOut : CheckInStatus.checkedIn) : stay.status
  return {
    ...stay,
    id: checkInId ?? stay.id,
    name: stay.name || checkInName,
    phone: stay.phone || checkInPhone,
    status,
  }
}

/** Those who have moved in under a contract. */
export const listContractCheckIns = post<OccupantCriteria & PageQuery, Page<ContractStay>>(
  '/app2b/renter_contract/list_check_ins',
  { read: eachRecord(readStay) },
)
export const statContractCheckIns = post<
  OccupantCriteria,
  Record<`${'total' | 'checkedIn' | 'checkedOut'}Quantity`, number>
>('/app2b/renter_contract/stat_check_ins')
