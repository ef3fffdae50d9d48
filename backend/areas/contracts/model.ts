import type { ChangedField, ContractInfo, DiffValues, PastBill, CustomFieldValue } from '@/areas/contracts/api'
import type { ChangeType, Party } from '@/areas/contracts/codes'
import type { Fen } from '@/core/money'
import type { Store } from '../../store'
import type { Terms } from '../tenantContracts/model'

interface Entry {
  id: string
  contractId: string
  createTime: number
  empId: string
  comment?: string
}

export interface Reset extends Entry {
  /** What the contract said before, where its terms were made anew. */
  valuesBefore?: DiffValues
  beforeBillList: PastBill[]
  afterBillList: PastBill[]
}

export interface Change extends Entry {
  changeType: ChangeType
  fields: ChangedField[]
  fileIds?: string[]
  resetRecordId?: string
}

export interface Delay extends Entry {
  originalEndTime: number
  endTime: number
  money: Fen
  fileIds?: string[]
}

/** Its document and signature are a `Signing` under its id. */
export interface Agreement {
  id: string
  tenantId: string
  party: Party
  contractId: string
  /** The contract's signer, number and term as they were when it was added. */
  customerId: string
  facts: [label: string, text: string][]
}

export type AnyContract = Terms & { id: string; tenantId: string; number: string; ended?: { how: string } }

/** What the shared edits change. */
export interface EditableDetails extends Partial<Omit<ContractInfo, 'contractNo'>> {
  addExplanation?: string
  fileIds?: string[]
  customFieldConfigList?: CustomFieldValue[]
}

/** What the shared pieces need to know of one kind of contract. */
export interface ContractKind<Contract extends AnyContract = AnyContract> {
  table(store: Store): { get(id: string | undefined): Contract | undefined; all(): Contract[] }
  statusOf(store: Store, contract: Contract): number
  /** The object that edits write into. */
  detailsOf(contract: Contract): EditableDetails
  /** The contract that it renews or replaces. */
  predecessorOf(contract: Contract): string | undefined
  /** For the comparison with that one; `diffValues` names the keys. */
  valuesOf(store: Store, contract: Contract): DiffValues
}
