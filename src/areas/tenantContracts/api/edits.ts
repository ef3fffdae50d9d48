import type { FileRecord } from '@/core/api/files'
import { change, type ById, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { Companion, InvoiceInfo, SignedHouse, Signer } from './record'

// The edits of a contract that leave its terms and bills as they are. Days are "YYYY-MM-DD" unless their type says otherwise.

export interface SignInfo {
  deptId: string
  maintainerId: string
  signEmpId: string
  assistEmpId?: string
  signTime: Stamp
  predictEndTime?: string
  transactionChannel?: string
}

export const editSignInfo = change<ById & SignInfo>('/app2b/renter_contract/edit_sign_info')
export const editPredictTime = change<ById & { predictBeginTime?: string; predictEndTime?: string }>(
  '/app2b/renter_contract/edit_predict_time',
)
/** An empty text takes an amount away; what is left out stays. */
export const editContractCommission = change<{
  contractIdList: string[]
  settledCommission: Fen | ''
  innerCommission?: number | ''
}>('/app2b/renter_contract/edit_commission')
export const updateSignHouseInfo = change<ById & Omit<SignedHouse, 'roomTypeName'> & { houseType?: number }>(
  '/app2b/renter_contract/update_sign_house_info',
)
export const saveInvoiceInfo = change<InvoiceInfo & { contractId: string }>('/app2b/renter_contract/save_invoice_info')

type NotEdited = 'customerType' | 'isSelectTalent' | 'togetherList' | 'managerList' | 'fileIds'

/** Co-residents and managers stay as they are. */
export interface SignerEdit extends Omit<Signer, NotEdited | 'payablePrice' | 'subsidyPrice'> {
  /** The signer's, like that of the next endpoint. */
  id: string
  /** Of a person, as `subsidyPrice` is; null where there is none. */
  payablePrice?: Fen | null
  subsidyPrice?: Fen | null
  picVideoList: FileRecord[]
  /** The papers that were taken away. */
  rmPicVideoIdList: string[]
}

export const editContractSigner = change<SignerEdit>('/app2b/renter_contract/edit_signer')
export const saveContractTogetherList = change<ById & { togetherList: Companion[]; rmTogetherIdList: string[] }>(
  '/app2b/renter_contract/save_together_list',
)
export const saveContractManagerList = change<{
  contractId: string
  managerFormList: Companion[]
  rmManagerIdList: string[]
}>('/app2b/renter_contract/save_manager_list')
/** `id` is the co-resident's. */
export const moveOutCoResident = change<ById & { contractId: string; quiteDate: string; comment: string }>(
  '/app2b/renter_contract/together_quit',
)
