import { get, post, type Sent, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { Audit } from '@/areas/approvals/api'
import type { QuitSync } from '@/areas/tenantContracts/codes'
import type { OwnerMode, OwnerStatus } from '../codes'

export interface OwnerContractEntry extends Audit {
  id: string
  contractNo: string
  status: OwnerStatus
  statusName: string
  name: string
  phone: string
  managerName: string
  managerPhone: string
  beginTime: Stamp
  endTime: Stamp
  ownerEndTime: Stamp
  price: Fen
  deposit: Fen
  depositMonth: number
  periodMonth: number
  ownerContractMode: OwnerMode
  /** JSON text. */
  signDecision?: string
  breakIsSyncTenant?: QuitSync
  breakIsSign?: number
}

interface OfHouse {
  housePid: string
}

interface OwnerNames {
  ownerName?: string
  ownerPhone?: string
}

export interface ModeOfRecord {
  contractMode?: OwnerMode
}

/** The contract's own record calls its mode so, and lists may hold that record. */
export const withMode = <Contract extends { ownerContractMode?: OwnerMode | null }>({
  contractMode,
  ...contract
}: Contract & ModeOfRecord) => ({ ...contract, ownerContractMode: contract.ownerContractMode ?? contractMode })

/** The house's panel knows the owner by these names, so its lists may too. */
const withOwner = ({ ownerName = '', ownerPhone = '', ...contract }: OwnerContractEntry & OwnerNames) => ({
  ...contract,
  name: contract.name || ownerName,
  phone: contract.phone || ownerPhone,
  ownerEndTime: contract.ownerEndTime ?? contract.endTime,
  endTime: contract.endTime ?? contract.ownerEndTime,
})
const read = (contracts: Sent<OwnerContractEntry[]>) =>
  contracts.map(contract => contract && withOwner(withMode(contract)))

export const ownerlistContractSimpleForHouse = post<OfHouse, OwnerContractEntry[]>(
  '/app2b/owner_contract/list_contract_simple_for_house',
  { read },
)
/** This one writes the house's id with a capital "I". */
export const ownerContractList = get<{ housePId: string }, OwnerContractEntry[]>(
  '/app2b/owner_contract/list_contract_simple_by_housePId?housePId',
  { read },
)

export interface OwnerPeriod {
  beginTime: Stamp
  endTime: Stamp
  /** 1: tenants may move in before the owner's contract begins, by so many days. */
  isEarlyBegin: 0 | 1
  earlyBeginDate?: Stamp
  earlyBeginDay?: number
  /** 1: tenants may stay after it ends. */
  isLateEnd: 0 | 1
  lateEndDate?: Stamp
  lateEndDay?: number
}

export const getOwnerContractPeriod = post<OfHouse, OwnerPeriod | undefined>('/app2b/owner_contract/get_period', {
  silent: true,
})
