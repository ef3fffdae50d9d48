import type { FeeBearer } from '@/areas/fees/codes'
import type { CustomerType } from '@/areas/people/codes'
import { change, post, type Stamp } from '@/core/endpoint'
import type { HouseEntry, HouseSearch } from './houses'

/** A contract as the searches list it: once for each of its houses. */
export interface ContractHouseEntry extends HouseEntry {
  /** The contract. */
  bizId: string
  /** The same, where somebody is to be checked in under it. */
  contractId?: string
  subBizId?: string
  contractNo?: string
  customerType?: CustomerType
  managerName?: string
  managerPhone?: string
  feeBearer?: FeeBearer
  /** Nobody can be checked in under it: its tenant lives there. */
  disabled?: boolean
  contractMainId?: string
  /** 2 where others than the signer live there. */
  constituteType?: number
  name: string
  phone: string
  viewAddress: string
  beginTime: Stamp
  endTime: Stamp
  contractStatus: number
  contractStatusName: string
  /** Above 1 no bill can be made out to it, as `statusName` says. */
  status?: number
  statusName?: string
  /** False for somebody who has checked in without a contract. */
  rentContract?: boolean
  /** Who lives there: the JSON text of a list of `{ name, phone }`. */
  together?: string
}

/** Tenants' contracts; with `relationType` 3, owners'. */
export const searchContracts = post<HouseSearch, ContractHouseEntry[]>(
  '/app2b/contract_pub/list_auto_complete_search',
  {
    read: rows => rows.map(row => row && { ...row, bizId: row.bizId || row.contractId || '' }),
  },
)
/** Tenants' contracts that are still open. */
export const searchContractHouses = post<HouseSearch, ContractHouseEntry[]>(
  '/app2b/contract_pub/manyhouse_auto_complete_search',
)

export interface HouseLink {
  /** The record. */
  id: string
  houseId: string
  fullAddress: string
  housePid?: string
}

const link = (family: string) => change<HouseLink>(`/app2b/${family}/related`)

/** Ties a record that was made with a typed address to a house. */
export const relateHouse = {
  tenantContract: link('renter_contract'),
  ownerContract: link('owner_contract'),
  reservation: link('house_book'),
  repair: link('repair'),
  clean: link('clean'),
  complaint: link('complaint'),
  distribution: link('distribution'),
  universal: link('universal'),
}

export type LinkedKind = keyof typeof relateHouse
