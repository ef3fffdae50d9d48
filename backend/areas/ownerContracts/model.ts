import type { OwnerDetails, OwnerQuitState, OwnerSigner } from '@/areas/ownerContracts/api/record'
import type { OwnerMode } from '@/areas/ownerContracts/codes'
import type { Confirmation } from '@/areas/tenantContracts/codes'
import type { Fen } from '@/core/money'
import type { Terms } from '../tenantContracts/model'
import type { SharedIncome, Withholding } from './shares'

export type OwnerEnd = 'quit' | 'breach' | 'void'

export interface OwnerContract extends Terms {
  id: string
  tenantId: string
  number: string
  /** One house, or those of a project; none until a contract with a typed address is tied to a house. */
  homeIds: string[]
  mode: OwnerMode
  /** What its form sent besides the fields above. */
  details: OwnerDetails
  /** The owner as this contract names them; the customer's record has name, phone and certificate. */
  signer: Partial<OwnerSigner>
  /** The bills that its terms made, in contrast to those that were added later. */
  plannedBillIds: string[]
  /** The owner's, of a contract on paper. */
  confirmation: Confirmation
  /** Each time that its split was switched on or off; until the first, it runs. */
  splitSwitches: { createTime: number; empId: string; isOn: boolean }[]
  /** The renewal that takes its place once its term is over. */
  renewedBy?: string
  /** What was filled into its template. */
  customParamList?: string
  /** `auditBizId`: the id under which the quit is approved, where that isn't the contract's. */
  quit?: OwnerQuitState & { auditBizId?: string }
  ended?: { how: OwnerEnd; time: number; reason: string }
}

/** What the split has made of a tenant's payment or of a stretch of the guarantee, so that none is shared twice. */
export interface OwnerShare {
  id: string
  contractId: string
  flowId?: string
  tenantContractId?: string
  incomes: SharedIncome[]
  withheld: Withholding[]
  /** Of a stretch of the guarantee: what the owner is to have at least, and what the company has made up so far. */
  guarantee?: { promised: Fen; madeUp: Fen }
  /** The owner's bill, where it came to one. */
  billId?: string
  /** The wallet that has received the payment, and pays the bill by itself. */
  walletId?: string
  isTakenBack?: boolean
}
