/*
 * Lists owner contracts page by page and counts them by state. Both requests take the same
 * `OwnerCriteria` and the same fixed matching flag, so a filter added there reaches the rows and
 * the counts alike. Only the rows are reshaped on arrival.
 */
import type { SigningKind } from '@/areas/tenantContracts/codes'
import type { OwnerMode } from '../codes'
import type { Medium } from '@/areas/signing/rules/medium'
import type { ContractCriteria } from '@/areas/tenantContracts/api/list'
import { withSignDeadline } from '@/areas/signing/rules/deadline'
import { eachRecord, post, type Page, type PageQuery } from '@/core/endpoint'
import { withMode, type ModeOfRecord, type OwnerContractEntry } from './ofHouse'

type Shared =
  | 'id'
  | 'fuzzyKeyword'
  | 'fuzzyQueryType'
  | 'signTypeList'
  | 'toBeSignType'
  | 'auditStatus'
  | 'signDeptId'
  | 'signEmpId'
  | 'deptId'
  | 'maintainerId'
  | 'signTimeStart'
  | 'signTimeEnd'
  | 'quiteDateStart'
  | 'quiteDateEnd'
  | 'terminateTypeList'
  | 'terminateBizTypeList'

/**
 * The picked names are tied to `ContractCriteria`: renaming one there fails to compile until
 * `Shared` follows.
 */
export interface OwnerCriteria extends Pick<ContractCriteria, Shared> {
  /** A `ListedState`; without one, all but the void ones. */
  status?: number
  contractMode?: OwnerMode
  contractMedium?: Medium
  sort?: 'signTime' | 'endTime' | 'price' | ''
  order?: 'asc' | 'desc' | ''
}

export interface OwnerRow extends OwnerContractEntry {
  fullAddress: string
  signType: SigningKind
  contractMedium: Medium
  signEmpName: string
  lableList: string[]
  /** How long the link to sign with still works. */
  signTimeoutSeconds?: number
  /** When it stops working, worked out from that. */
  signDeadline?: number
}

/**
 * The template yields one numeric key per word, such as `toBeSignQuantity`.
 */
export type OwnerCounts = Record<
  `${'toBeSign' | 'inRent' | 'moveOut' | 'expired' | 'cancel' | 'obsoleted'}Quantity`,
  number
>

/** A part of the word will do. */
const isCompleteMatch = 0

/**
 * `withMode` runs first and settles the mode under `ownerContractMode`, where a value already
 * present wins over `contractMode`; the deadline is then added to that record.
 */
export const pageOwnerContracts = post<OwnerCriteria & PageQuery, Page<OwnerRow>>('/app2b/owner_contract/page', {
  always: { isCompleteMatch },
  read: eachRecord<OwnerRow, ModeOfRecord>(contract => withSignDeadline(withMode(contract))),
})
/**
 * `OwnerCriteria` has no paging fields, so a fixed first page goes along with the count.
 */
export const countOwnerContracts = post<OwnerCriteria, OwnerCounts>('/app2b/owner_contract/status_stat', {
  always: { isCompleteMatch, current: 1, size: 10 },
})
