import type { AuditStatus } from '@/areas/approvals/codes'
import { withSignDeadline } from '@/areas/signing/rules/deadline'
import { eachRecord, post, type Day, type Page, type PageQuery } from '@/core/endpoint'
import type { ContractMedium, QuitSync, SigningKind } from '../codes'
import type { ContractEntry } from './ofHouse'

export interface ContractCriteria {
  id?: string
  /** Only those under this framework contract. */
  frameworkId?: string
  /** 2 takes all that are in force and 6 all that have ended; without one, all but the void ones. */
  status?: number
  isSettlement?: number
  breakIsSyncTenant?: QuitSync
  /** 0 while the tenant's face is still to be verified. */
  authFlag?: number
  fuzzyKeyword?: string
  fuzzyQueryType?: number
  signTypeList?: number[]
  contractHouseSignType?: number
  periodMonth?: number
  roomTypeIdList?: string[] | null
  customerResource?: string
  transactionChannel?: string
  toBeSignType?: number
  auditStatus?: AuditStatus
  quiteAuditStatus?: AuditStatus | null
  signDeptId?: string
  signEmpId?: string
  deptId?: string
  maintainerId?: string
  signTimeStart?: Day
  signTimeEnd?: Day
  effectiveTimeStart?: Day
  effectiveTimeEnd?: Day
  quiteDateStart?: Day
  quiteDateEnd?: Day
  /** 1 as agreed, 2 in breach, 3 by subletting. */
  terminateTypeList?: number[] | null
  /** 1 for another room, 2 for a renewal, 3 by subletting. */
  terminateBizTypeList?: number[] | null
}

export interface ContractRow extends ContractEntry {
  signType: SigningKind
  contractMedium: ContractMedium
  signEmpName: string
  lableList: string[]
  /** How long the link to sign with still works. */
  signTimeoutSeconds?: number
  /** When it stops working, worked out from that. */
  signDeadline?: number
  isSettlement?: number
  breakIsSyncTenant?: QuitSync
  auditBreakInstanceId?: string
  isPartBreak?: number
}

export type ContractCounts = Record<
  `${'toBeSign' | 'waitAuth' | 'inRent' | 'moveIn' | 'moveOut' | 'expired' | 'cancel' | 'unsettlement' | 'breakSyncTenant' | 'withdrawSyncTenant' | 'obsoleted'}Quantity`,
  number
>

export const pageRenterContract = post<ContractCriteria & PageQuery, Page<ContractRow>>('/app2b/renter_contract/page', {
  read: eachRecord<ContractRow>(withSignDeadline),
})
export const getRenterContractStatusCount = post<ContractCriteria, ContractCounts>(
  '/app2b/renter_contract/status_count',
)
