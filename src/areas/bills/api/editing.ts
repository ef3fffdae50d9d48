import type { FileRecord } from '@/core/api/files'
import type { DateValue } from '@/core/date'
import { change, post, type ById, type Day, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { BillParty, ContractStanding, FeeDirection } from '../codes'
import type { BillFee, Payer } from './bills'

export interface SentLine {
  /** Empty for a new one. */
  id?: string
  feeSubjectId: string
  feeDirection: FeeDirection
  originalMoney: Fen
  beginTime?: Day | DateValue
  endTime?: Day | DateValue
  comment?: string
  /** 1: it is settled as the bill is added. */
  isOccur?: number
}

/** Period, due day and remark of a new bill, or the bill that its lines join instead. */
export interface BillTerms {
  beginTime: string
  endTime: string
  predictTime: string
  comment: string
  ascriptionBillId: string
  ascriptionBillName: string
}

/** Whom a bill is made out to, and who pays it. */
export interface BilledParty extends Partial<Omit<Payer, 'bankAccountType'>> {
  /** Empty for accounts that aren't bank cards. */
  bankAccountType?: number | ''
  bizType: BillParty
  bizId: string
  houseId: string
  housePid: string
  fullAddress: string
  deptId: string
  deptName: string
}

export interface BillAddForm extends BillTerms, BilledParty {
  /** Of a batch: houses, tenants or owners' contracts. */
  bizIdList: string[]
  houseAlias: string
  projectId?: string
  projectName?: string
  checkInName?: string
  maintainerId: string
  maintainerName: string
  fileIdList: string[]
  feeInfoList: SentLine[]
  payInfo: { paymentMethod?: string; practicalTime?: Stamp | string; paymentNote?: string; voucherIdList?: string[] }
  /** 1: the company advances it, and the tenant or owner of `replaceInfo` is billed the same. */
  replacePayment: 0 | 1
  replaceInfo?: BillTerms & BilledParty & { currentfullAddress?: string }
}

export interface HouseContract {
  bizId: string
  houseId: string
  housePid: string
  deptId: string
  deptName: string
  name: string
  phone: string
  /** Whom an owner's contract pays. */
  payeeName?: string
  payeePhone?: string
  beginTime: Stamp
  endTime: Stamp
  status: ContractStanding
}

export const addBillRequest = change<BillAddForm, { id: string; auditFlag?: 0 | 1 }>('/app2b/bill/add')
/** The bills are made one after the other once it has been answered. Where no batch is named, nobody can follow it. */
export const batchAddBills = change<BillAddForm, ById>('/app2b/bill/batch_add')
/** `result`: 1 under way, 2 done. */
export const getBatchAddResult = post<ById, { result: number }>('/app2b/bill/batch_add_result', { fresh: true })
export const listHouseContracts = post<{ houseId: string; bizType: BillParty }, HouseContract[]>(
  '/app2b/bill/list_house_contracts',
)
/** The fee subjects that a bill with tax may have. */
export const getTaxSubjectIds = post<void, string[]>('/app2b/fee_subject_tax/get_config_id_list')

export interface BillForEdit extends Payer {
  id: string
  billNumber: string
  billName: string
  bizType: BillParty
  bizId: string
  fullAddress: string
  beginTime: Stamp
  endTime: Stamp
  predictTime: Stamp
  comment?: string
  deptId: string
  deptName: string
  maintainerId: string
  maintainerName: string
  billAnnexList: FileRecord[]
  feeInfoList: BillFee[]
}

export interface BillEdit extends Payer {
  id: string
  billNumber: string
  bizType: BillParty
  predictTime: string
  comment: string
  deptId: string
  deptName: string
  maintainerId: string
  maintainerName: string
  billAnnexList: FileRecord[]
  feeInfoList: SentLine[]
  deletedFeeIdList: string[]
  /** Twice the same: those that were kept or added. */
  billAnnexIdList: string[]
  fileIdList: string[]
  rmBillAnnexIdList: string[]
}

export const getBillForEdit = post<ById, BillForEdit>('/app2b/bill/edit_view', { fresh: true })
/** The term of the contract behind a tenant's or an owner's bill. */
export const getBillBizTerm = post<
  { bizId: string; bizType: BillParty },
  { beginTime: Stamp; endTime: Stamp } | undefined
>('/app2b/bill/biz_term')
export const saveBillEdit = change<BillEdit, { auditFlag?: 0 | 1 }>('/app2b/bill/edit')
