import type { ContractDecision } from '@/areas/tenantContracts/api/autoRules'
import type { Commission, ContractDetails, SignedHouse, Signer } from '@/areas/tenantContracts/api/record'
import type { Fen } from '@/core/money'
import type { ContractModel, ContractType, QuitSync } from '@/areas/tenantContracts/codes'
import type { BillSnapshot } from '@/areas/tenantContracts/api/afterQuit'

/** How a contract came to its end; each has a status of its own. */
export type TenantEnd = 'quit' | 'breach' | 'void' | 'renewed' | 'changed' | 'extended' | 'sublet'

/** What contracts with tenants and with owners both say. */
export interface Terms {
  customerId: string
  begin: number
  end: number
  /** A month's rent. */
  price: Fen
  deposit: Fen
  /** `AMOUNT_OF_ITS_OWN`: the deposit is not a number of rents. */
  depositMonth: number
  periodMonth: number
  createTime: number
  signEmpId: string
  /** False while somebody still has to sign. */
  isSigned: boolean
}

/** What a room paid a month when it left, and the lines of bills that were made for it too and stay as they are. */
export interface LeftRent {
  price?: Fen
  lineIds?: string[]
}

export interface TenantContract extends Terms {
  id: string
  tenantId: string
  number: string
  roomIds: string[]
  modelType: ContractModel
  contractType: ContractType
  /** The tenant still has to confirm it. */
  awaitsConfirmation: boolean
  confirmedAt?: number
  /** The rooms that it had, and that left before its end. */
  leftRooms?: ({ roomId: string; time: number } & LeftRent)[]
  /** What each room pays, once some have joined, and with which of them it came. */
  joined?: Record<string, { price: Fen; deposit: Fen; joining?: string }>
  signedHouse?: SignedHouse
  commission?: Commission
  /** Its own automatic rules. */
  decisions?: ContractDecision[]
  /** The keys and meters that those rules have frozen or cut off, and the last day on which they reminded. */
  suspendedIds?: string[]
  remindedOn?: number
  /** When its meters' accounts were opened by hand, ahead of the term. */
  devicesOpenedAt?: number
  /** What was left on meters that have changed since, until the checkout; negative where something is owed for them. */
  keptBalances: { meterId: string; money: Fen }[]
  /** What occupants pay of a fee, by subject and in hundredths of a percent; all of it where nothing is said. */
  occupantShares?: Record<string, number>
  /** What its form sent besides the fields above. */
  details: ContractDetails
  /** The tenant as this contract names them; the customer's record has name, phone and certificate. */
  signer: Partial<Signer>
  /** The bills that its terms made, in contrast to those that were added later. */
  plannedBillIds: string[]
  /** Those bills as they were confirmed at the signing. Contracts from former books have none. */
  signedBills?: BillSnapshot['actualContractBill']
  reservationId?: string
  /** The renewal that takes its place once its term is over. */
  renewedBy?: string
  /** What was filled into its template. */
  customParamList?: string
  /** How its quit stands; the list filters by these. */
  quit?: { isSettlement?: 0 | 1; breakIsSyncTenant?: QuitSync; auditBizId?: string }
  /** A quit from former books keeps here what was noted on it since. */
  ended?: { how: TenantEnd; time: number; reason: string; quiteComment?: string; fileIds?: string[] }
}
