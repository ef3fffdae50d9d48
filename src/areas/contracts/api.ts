import type { FollowUp } from '@/areas/followUps/api'
import type { SignInvitation } from '@/areas/signing/api'
import type { CustomFieldConfig } from '@/core/api/configuration'
import type { FileRecord } from '@/core/api/files'
import { change, post, type ById, type Day, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { AgreementStatus, ChangeType, Party } from './codes'

// What the details of tenants' and of owners' contracts both ask.

const ofBoth = <Endpoint>(declare: (family: string) => Endpoint): Record<Party, Endpoint> => ({
  tenant: declare('/app2b/renter_contract'),
  owner: declare('/app2b/owner_contract'),
})

// Records

interface Entry {
  id: string
  createTime: Stamp
  createrName: string
  comment?: string
}

export const contractFollowUpList = ofBoth(family =>
  post<PageQuery & { contractId: string }, Page<FollowUp>>(`${family}_follow_up/list`),
)
export const contractFollowUpAdd = ofBoth(family =>
  change<ById & { content: string; picIdList: string[]; isManual: 1 }>(`${family}_follow_up/add`),
)

export type ResetRecord = Entry

export const contractResetList = ofBoth(family =>
  post<{ contractId: string }, Page<ResetRecord>>(`${family}_reset/list`),
)

/** A bill as it stood at a reset. */
export interface PastBill {
  id: string
  billName: string
  billStatusName?: string
  /** 1: a refund that is planned for the end of the term. */
  subBizType?: number
  payerName?: string
  payerPhone?: string
  totalMoney: Fen
  beginTime: Stamp
  endTime: Stamp
  predictTime: Stamp
  comment?: string
}

export const viewBillResetRecord = post<
  { bizId: string; recordId: string },
  { snapshot?: { beforeBillList?: PastBill[]; afterBillList?: PastBill[] } }
>('/app2b/finance/bill_reset_record/view')

/** One field of a change record's `content`. */
export interface ChangedField {
  key: string
  original?: unknown
  newValue?: unknown
  change: 0 | 1
}

export interface ChangeRecord extends Entry {
  changeType?: ChangeType
  /** A list of `ChangedField` as JSON text. */
  content: string
  fileList?: FileRecord[]
}

export const contractChangeList = ofBoth(family =>
  post<{ renterContractId?: string; ownerContractId?: string; size: -1 }, Page<ChangeRecord>>(`${family}_change/list`),
)

export interface DelayRecord extends Entry {
  /** The further days. */
  delayBeginTime: Day
  delayEndTime: Day
  /** What the further days cost. */
  money?: Fen
  fileList?: FileRecord[]
}

export const contractDelayFeeRecordList = post<PageQuery & { renterContractId: string }, Page<DelayRecord>>(
  '/app2b/renter_contract_delay_fee_record/list',
)

// What differs from the contract before

/** By field key: "contractPrice", "signerName". */
export type DiffValues = Record<string, unknown>

export interface ContractDiff {
  /** "2" an owner's contract. */
  contractType?: '1' | '2'
  rcDiffNew?: DiffValues
  rcDiffOld?: DiffValues
  ocDiffNew?: DiffValues
  ocDiffOld?: DiffValues
  diffNum?: number
  /** A row each: its keys, joined by "@". */
  diffColumnList?: string[]
}

export const contractDiffView = post<ById, ContractDiff>('/app2b/contract_pub/contract_diff_view')

// Edits

export interface ContractInfo {
  contractNo: string
  signType: number
  internalComment?: string
  lableList: string[]
  /** Of tenants' contracts, as `vacantDay` is. */
  isAllowApplyInvoice?: number
  vacantDay?: number
  /** Of owners' contracts, as `deliveryTime` is. */
  rentalTypeList?: number[]
  deliveryTime?: Day
}

/** The attachments have a request of their own; here their list is always empty. */
export const editContractInfo = ofBoth(family =>
  change<ById & ContractInfo>(`${family}/edit`, { always: { fileIds: [] } }),
)
export const editContractAttachments = ofBoth(family =>
  change<ById & { fileIds: string[]; rmAnnexIdList: string[] }>(`${family}/edit_attachment`),
)
export const editContractExplanation = ofBoth(family =>
  change<ById & { addExplanation: string }>(`${family}/edit_explanation`),
)

export const saveBizSceneCustomField = change<{
  bizScene: number
  bizId: string
  customFieldConfigList: CustomFieldValue[]
}>('/app2b/biz_custom_field_config/biz_scene_edit')

// Supplementary agreements

export interface Agreement {
  id: string
  templateName: string
  status: AgreementStatus
  addAgreementSignDate?: Stamp
}

export const saveSupplementaryAgreement = change<{ templateId: string; bizId: string; bizType: number }>(
  '/app2b/contract_add_agreement/save',
)
export const deleteAgreement = change<ById>('/app2b/contract_add_agreement/del')
export const getAgreementUrl = post<ById, string | undefined>('/app2b/contract_add_agreement/get_econtact_url', {
  fresh: true,
})
/** Without a link once it is signed. */
export const inviteToSignAgreement = change<ById & { isResign?: 1 }, Partial<SignInvitation>>(
  '/app2b/contract_add_agreement/invite_to_sign',
  { repeatable: true },
)
export const sendAgreementSms = change<ById>('/app2b/contract_add_agreement/invite_sign')

export interface CustomFieldValue {
  mark: string
  name: string
  type: number
  /** A day is milliseconds. */
  value: CustomFieldConfig['value']
  /** Only in the save of a contract. */
  required?: number
}
