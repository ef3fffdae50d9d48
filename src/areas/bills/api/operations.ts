import type { FollowUp } from '@/areas/followUps/api'
import type { DateValue } from '@/core/date'
import { change, post, type ById, type IdName, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { BillParty, NoteType } from '../codes'
import type { UrgeChannel } from './bills'

/** 1: it waits for approval. */
type Awaited = { auditFlag: 0 | 1 }

export const checkBillVoid = post<ById, void>('/app2b/bill/invalid_check', { fresh: true })
export const voidBill = change<{ id: string; invalidReason: string }, Awaited>('/app2b/bill/invalid')
export const markBadDebt = change<{ id: string; badDebtReason: string }>('/app2b/bill/bad_debt')
/** Opens a void bill or a bad debt again. */
export const recoverBill = change<ById>('/app2b/bill/recover')
export const deleteBill = change<ById>('/app2b/bill/remove')
export const lockBills = change<{ billIdList: string[]; lockType: 0 | 1; lockReason: string }>('/app2b/bill/lock')
/** Code 506 where none of them can be urged. */
export const urgeBills = change<{ billIdList: string[]; sendMsgType: UrgeChannel[] }>('/app2b/bill/urge')
export const editBillPeriod = change<{
  idList: string[]
  beginTime: DateValue
  endTime: DateValue
  /** 1: the lines that share the bill's period move with it. */
  syncSameDetailPeriod: 0 | 1
}>('/app2b/bill/edit_period')
/** The labels that the company's bills carry. */
export const billLabelList = post<void, IdName[]>('/app2b/bill/label_list')
export const saveBillLabels = change<{ billId: string; labelList: string[] }>('/app2b/bill/save_label')
/** Ties a bill that was entered with a typed name or address to its house or contract. */
export const relateBillTarget = change<{ id: string; relationType: BillParty; houseId: string; bizId?: string }>(
  '/app2b/bill/relate',
)

export interface BillNote extends FollowUp {
  type: NoteType
  lockType?: 0 | 1
  lockReason?: string
}

export const listBillNotes = post<PageQuery & { billId: string; type: NoteType | null }, Page<BillNote>>(
  '/app2b/bill_follow_up/list',
)
export const addBillNote = change<{ id: string; content: string; picIdList: string[] }>('/app2b/bill_follow_up/add', {
  always: { type: 1, isManual: 1, followType: '带看', reserveSeeTime: null, checked: false },
})
export const removeBillNote = change<ById>('/app2b/bill_follow_up/remove')

export interface BillLogEntry extends Pick<FollowUp, 'id' | 'picList'> {
  operatorTime: Stamp
  operatorName: string
  operatorFunctionName: string
  content: string
}

export const listBillOperationLog = post<PageQuery & { billId: string }, Page<BillLogEntry>>(
  '/app2b/bill/operation_log',
)
