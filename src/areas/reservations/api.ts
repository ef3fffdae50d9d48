import type { AuditStatus } from '@/areas/approvals/codes'
import type { HouseType } from '@/areas/houses/codes'
import {
  change,
  eachRecord,
  get,
  post,
  type ById,
  type Day,
  type Page,
  type PageQuery,
  type Sent,
  type Stamp,
} from '@/core/endpoint'
import type { Fen, Yuan } from '@/core/money'
import type { FileRecord } from '@/core/api/files'
import type { Audit } from '@/areas/approvals/api'
import type { HouseOrRoom } from '@/areas/houses/api/records'
import type { ContractFee } from '@/areas/billPlan/api'
import type { CertificateKind, Sex } from '@/areas/people/codes'
import type { SignInvitation } from '@/areas/signing/api'
import type { Discount, DiscountScheme } from '@/areas/tenantContracts/rules/leaseDiscount'
import type { BookStatus, QueueStatus, RefundMode } from './codes'
import { withVouchers } from './rules/record'

export interface BookEntry extends Audit {
  id: string
  houseId: string
  housePid: string
  houseAddress: string
  roomName: string
  gender: Sex
  name: string
  phone: string
  certificateType: CertificateKind
  certificateNo: string
  bookStatus: BookStatus
  bookStatusName: string
  signDate: Stamp
  money: Fen
  createTime: Stamp
  picList: FileRecord[]
}

/** What is agreed for the contract that is to follow. */
export interface BookTerms {
  applyTypeId?: string
  rentYear?: number
  rentMonth?: number
  rentDay?: number
  agreePrice?: Fen
  agreeDeposit?: Fen
  agreeDepositMonth?: number
  agreePeriodMonth?: number
  leaseDiscountValue?: Discount
  leaseDiscountSchemeId?: string | null
}

/** What isn't agreed goes out as an empty text, so that a former amount doesn't stay. */
export type SentTerms = Omit<BookTerms, 'agreePrice' | 'agreeDeposit'> & {
  agreePrice: Fen | ''
  agreeDeposit: Fen | ''
}

export interface OnlinePayInfo {
  /** 1 once a share of it has been passed on to somebody else. */
  isAllocationTx: 0 | 1
  isOverOneYear: 0 | 1
  amount: Yuan
}

export interface BookRecord extends BookEntry, BookTerms {
  bookType: number
  cityName: string
  areaName: string
  townName: string
  houseType?: HouseType
  deptId: string
  deptName: string
  signEmpId: string
  signEmpName: string
  maintainerId: string
  maintainerName: string
  domicileAddress?: string
  /** The expected day of the contract; `signDate` is that of moving in. */
  preSignDate?: Stamp
  leaseDiscountName?: string
  otherExpenseList: ContractFee[]
  comment: string
  paymentMethod?: string
  practicalTime?: Stamp
  /** The bill that a collection works on. */
  billId: string
  /** 1 while its money waits for approval; with `feeInProcessAllDeduction` 1 it counts for a contract all the same. */
  billFlowAuditStatus: AuditStatus
  feeInProcessAllDeduction?: number
  onlinePayInfo: OnlinePayInfo | null
  templateId?: string
  econtractId?: string
  isSign: 0 | 1
  isSendEcontract: 0 | 1
  isCancelSign: 0 | 1
  cancelSignReason?: string
  paySignDecision: number
  /** Why it was cancelled. */
  refundComment?: string
  /** Why it was declared invalid. */
  obsoleteReason?: string
  /** What it has become. */
  contractId?: string
  checkInId?: string
  isDelete: 0 | 1
  // For the forms of a contract or a check-in alone
  /** What its house is offered for. */
  actualPrice?: Fen
  /** What it may be let for at the least. */
  basePrice?: Fen
  isHaveHouse?: number
  talentCategory?: string
  talentEducationId?: string
  politicalOutlook?: number
  subsidyPrice?: Fen
  discount?: Discount
}

export const houseBookList = post<HouseOrRoom, BookEntry[]>('/app2b/house/house_book_list')
/** Those that still hold the house. */
export const listHouseReservations = post<{ houseId: string }, BookRecord[]>('/app2b/house/list_open_book')

export interface BookCriteria {
  bookStatus?: number | null
  fuzzyKeyword?: string
  houseType?: HouseType
  signEmpDeptId?: string
  signEmpId?: string
  applyTypeId?: string
  isSign?: number
  isPractical?: number
  practicalTimeBegin?: Day
  practicalTimeEnd?: Day
  preSignDateStart?: Day
  preSignDateEnd?: Day
  signDateStart?: Day
  signDateEnd?: Day
  rentTotalDayStart?: number
  rentTotalDayEnd?: number
  createTimeBegin?: Day
  createTimeEnd?: Day
}

export type BookCounts = Record<'toBePay' | 'toBeUseQuantity' | 'usedQuantity' | 'cancelQuantity' | 'invalid', number>

export interface BookChange {
  id: string
  createTime: Stamp
  empName: string
  empPhone: string
  /** The JSON text of a list of `{ key, original, newValue }`. */
  content: string
}

export const listReservations = post<BookCriteria & PageQuery, Page<BookRecord>>('/app2b/house_book/list')
export const countReservations = post<BookCriteria, BookCounts>('/app2b/house_book/status_stat', {
  always: { current: 1, size: 10 },
})
export const viewReservation = post<ById, BookRecord>('/app2b/house_book/view?id')
export const reservationAuditView = post<ById, BookRecord>('/app2b/house_book/audit_view?id', {
  read: withVouchers,
})
export const listReservationChanges = post<ById, BookChange[]>('/app2b/house_book/list_change_record')
export const reserveLeaseDiscountOptions = post<{ storeId: string }, DiscountScheme | undefined>(
  '/app2b/house_book/list_lease_discount_options',
)

/** Days are "YYYY-MM-DD". */
export interface BookPayload extends SentTerms {
  fullAddress: string
  houseId: string
  housePid: string
  name: string
  gender: Sex
  phone: string
  certificateType?: CertificateKind
  certificateNo: string
  domicileAddress: string
  money: Fen
  bookType: number
  paymentMethod?: string
  practicalTime?: Stamp
  signDate: string
  preSignDate: string
  deptId: string
  maintainerId: string
  signEmpId: string
  /** With it the agreement goes out for signing. */
  templateId: string
  otherExpenseList: ContractFee[]
  comment: string
  picIdList: string[]
  certificatePicIdList: string[]
  resubmit?: 1
  originalBookId?: string
  /** Where the customer comes from: 1 a lead, 2 a viewing that was booked online. */
  bizId?: string
  bizType?: number
}

export interface SavedReservation extends Partial<SignInvitation> {
  id: string
  name: string
  phone: string
  bookStatus: BookStatus
  templateId?: string
  h5PayUrl?: string
  isSendEcontract: 0 | 1
  auditFlag?: 0 | 1
}

/** Days are the moments at which they begin in UTC. */
export type TermsEdit = ById & SentTerms & { signDate?: Stamp; preSignDate?: Stamp }
type HandlerEdit = ById & { signEmpId: string; signEmpName: string }

export interface Cancellation extends ById {
  refundMoney: Fen
  refundMode: RefundMode
  refundComment: string
  picIdList: string[]
}

export interface DepositAppend extends ById {
  /** The same one adds nothing a second time. */
  traceId: string
  money: Fen
  receiptStatus: number
  paymentMethod?: string
  practicalTime?: Stamp
  signDate?: string
}

export const addReservation = change<BookPayload, SavedReservation>('/app2b/house_book/add')
export const editReservation = change<TermsEdit | HandlerEdit>('/app2b/house_book/edit')
export const cancelReservation = change<Cancellation>('/app2b/house_book/cancel')
export const restoreDeposit = change<ById>('/app2b/house_book/cancel_revert')
export const checkRestoreAndSign = post<ById>('/app2b/house_book/validate_revert_sign', { fresh: true })
export const changeReservedHouse = change<ById & { houseId: string }>('/app2b/house_book/change_house')
export const invalidateReservation = change<ById & { obsoleteReason: string }>('/app2b/house_book/obsolete')
export const deleteReservation = change<ById>('/app2b/house_book/delete')
export const cancelSigning = change<ById & { cancelSignReason: string }>('/app2b/house_book/cancel_sign')
export const appendDeposit = change<DepositAppend>('/app2b/house_book/deposit_append')
export const getSecondsToPay = get<ById, { seconds?: number }>('/app2b/house_book/get_seconds_remaining?id', {
  fresh: true,
})
export const sendPaymentInvitation = get<ById>('/app2b/house_book/send_payment_msg?id', { change: true })

/** Somebody who waits for a house. */
export interface RoomQueueEntry {
  id: string
  name: string
  phone: string
  queneNo: string
  queneStatus: QueueStatus
  queneStatusName: string
  /** How many are ahead. */
  waitingNum: number
  fullAddress: string
  rentYear: number
  rentMonth: number
  rentDay: number
  applyTypeId: string
  applyTypeName?: string
  comment?: string
}

export interface RoomQueueQuery extends PageQuery {
  id?: string
  queneStatus?: QueueStatus | null
  applyTypeId?: string
  createTimeBegin?: string
  createTimeEnd?: string
  fuzzyKeyword?: string
  clueType?: string
}

const readEntry = (sent: Sent<RoomQueueEntry>) => ({ waitingNum: 0, ...sent })
export const listRoomQueue = post<RoomQueueQuery, Page<RoomQueueEntry>>('/app2b/room_queue/list', {
  read: eachRecord(readEntry),
})
export const viewRoomQueueEntry = post<ById, RoomQueueEntry>('/app2b/room_queue/view', { read: readEntry })
export const invalidateRoomQueueEntry = change<ById>('/app2b/room_queue/invalidate', { always: { cancelSource: '2' } })
