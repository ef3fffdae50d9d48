import type { CheckOutLine, QuitFeeLine } from '@/areas/fees/flows/settlementLines'
import type { DeliveryForm, PropertyDelivery } from '@/areas/handover/api'
import type { QuitPayee } from '@/areas/people/rules/payee'
import type { FileRecord } from '@/core/api/files'
import { change, get, post, type ById, type Day, type IdName, type Stamp } from '@/core/endpoint'
import type { Fen, Yuan } from '@/core/money'
import type { HandledBy, Handling, QuitType } from './codes'
import type { MeterKind } from '@/areas/meters/codes'
import type { CertificateKind, CustomerType } from '@/areas/people/codes'

export interface QuitLine extends QuitFeeLine {
  /** The cleaning fee, which follows its own row of the form. */
  autoGenFee?: boolean
  /** Its subject's group and its subject. */
  feeSubjectIdList?: string[]
  /** Of the bill that it settles: what was still open, and what had been paid. */
  billDetailExt?: { feeDirection: number; extNotOccurredMoney: Fen; extOccurredMoney: Fen }
  /** 1: it is settled on the spot. */
  isOccur?: number
  /** The same in the save of a contract's move. */
  isDealWith?: 0 | 1
  /** Of an occupant's line; the lessee's are billed on the contract. */
  feeBearer?: number
  /** It pays out what is left on this prepaid meter; without one, in the contract's account for this kind of meter. */
  belongingMeterId?: string
  belongingDeviceType?: MeterKind
  /** In a room change: the balance isn't paid out, but moves to this meter and house. */
  changeRoomMeterId?: string
  changeRoomId?: string
  virtualDevice?: boolean
}

export interface PayInfo {
  paymentMethod?: string
  practicalTime?: Day
  paymentNote?: string
  voucherIdList?: string[]
}

/** A request that was sent earlier, with what a form needs to show it again. */
export type StoredQuit = QuitRequest & { files: FileRecord[]; handover?: PropertyDelivery }

/** A settlement as it was confirmed. */
export interface QuitBill {
  isNeedCleanFee?: number
  cleanFee?: Yuan
  predictTime?: Day
  renterPayMethodType?: Handling
  /** What of the refund was carried over to the next record. */
  totalBreakDeductAmount?: Yuan
  quitBillInfoList: QuitLine[]
}

/** What one edition also notes of a quit. */
export interface QuitHandling {
  handleMethodFlag?: HandledBy
  entrustUserName?: string
  entrustPhone?: string
  /** 1: the receipt of the deposit came back, 2: it didn't. */
  depositReceiptFlag?: number
}

export interface QuitRequest extends ById, QuitPayee, QuitHandling {
  terminateType: QuitType
  quiteDate: Day
  predictTime?: Day
  quiteReason?: string
  /** The reason's name. */
  cancelArrVal?: string
  quiteComment?: string
  fileIds?: string[]
  isSendConfirm?: number
  templateId?: string
  notifyUserIdList?: string[]
  /** The same employees as records. */
  selectUserRows?: (IdName & { empId: string; empName: string })[]
  billDetails?: QuitLine[]
  renterPayMethodType?: Handling
  renterPayInfo?: PayInfo
  badDebtReason?: string
  ownerBillDetails?: QuitLine[]
  ownerPayMethodType?: Handling
  ownerPayInfo?: PayInfo
  ownerPayMethodRemark?: string
  otherAllocationList?: object[]
  actualQuitBill?: QuitBill
  originalQuitBill?: QuitBill
  propertyDelivery?: DeliveryForm
  /** 0: the money is left to a later checkout. */
  isSettlement?: 0
  /** It takes the place of the quit that stands. */
  isEdit?: 1
  /** It is a part of a room change (1) or of a sublet (3). */
  terminateBizType?: number
  resubmit?: 1
  contratBreakId?: string
  extraScene?: { bizId: string; mark: string }
}

export interface QuitReply {
  isAllowHandleBusiness: boolean
  auditFlag?: 0 | 1
  /** Only where its confirmation was asked for and can be given by now. */
  quiteConfirmId?: string
  /** Of an owner's contract, as JSON text: its `type` is a `QuitSigning`. */
  signDecision?: string
}

/** What the form of an ending shows of a contract or a stay. */
export interface EndingRecord extends ById {
  deptId: string
  /** Of a tenant's contract. */
  modelType?: number
  /** Missing unless it is about one house. */
  houseId?: string
  housePid?: string
  fullAddress: string
  contractNo?: string
  name: string
  phone: string
  beginTime: Stamp
  endTime?: Stamp
  price?: Fen
  deposit?: Fen
  signType?: number
  predictEndTime?: Stamp
  /** So many days ahead a checkout can still be made a normal quit. */
  canLaterDay?: number
  /** A normal quit is dated on the last day of the term. */
  breakDateAllowEqual?: boolean
  /** The same where a quit is settled later. */
  unEditable?: boolean
  /** 1: a normal quit that settles nothing needs its bills paid first. */
  isNeedSettled?: number
  /** The room's row in the contract where one room is quit. */
  contratBreakId?: string
}

/** A contract, or one of its rooms, with the quit that stands, waits or was refused last. */
export interface ContractToQuit extends EndingRecord, QuitPayee, QuitHandling {
  /** The refund is proposed to go to them. */
  contractSigner?: QuitSigner
  customerType?: CustomerType
  /** Of an enterprise. */
  managerPhone?: string
  /** Like all that follows, of the quit. */
  terminateType?: QuitType
  quiteDate?: Day
  predictTime?: Day
  quiteReason?: string
  quiteComment?: string
  breakFileDTOList: FileRecord[]
  isSendConfirm?: number
  templateId?: string
  billDetails?: QuitLine[]
  ownerBillDetails?: QuitLine[]
  actualQuitBill?: QuitBill
  originalQuitBill?: QuitBill
  propertyDelivery?: PropertyDelivery
}

export interface QuitSigner extends Omit<QuitPayee, `payment${'Name' | 'Phone' | 'IdType' | 'IdNo'}`> {
  customerType?: CustomerType
  name: string
  phone: string
  certificateType?: CertificateKind
  certificateNo?: string
  managerPhone?: string
  principalIdType?: CertificateKind
  principalIdNo?: string
}

export type FeeListQuery = Pick<QuitRequest, 'id' | 'terminateType' | 'quiteDate' | 'propertyDelivery'> & {
  quitApplyId?: string
  recalculateFlag?: 1
  isChangeRoom?: 1
  /** Of a room change; 2: it isn't the tenant's doing. */
  changeReasonType?: number
  /** Of a room change: the houses that go on under the new contract, with what is on their meters. */
  keptHouseIdList?: string[]
}

export interface FeeList<Line = QuitLine> {
  detailList: Line[]
  ownerDetailList: Line[]
  /** It goes back with the quit as it came. */
  otherAllocationList: object[]
  /** True: the net may not be written off. */
  markBadDebtFlag?: boolean
}

/** `isAlwaysView` 1: as a refused quit or room change has left it. */
export const viewContractForQuit = get<ById & { isAlwaysView?: 0 | 1 }, ContractToQuit>(
  '/app2b/renter_contract/break_view?id&isAlwaysView',
)
export const getQuitFeeList = post<FeeListQuery, FeeList>('/app2b/renter_contract/break_list', { fresh: true })
export const saveQuit = change<QuitRequest, QuitReply>('/app2b/renter_contract/break_rent')
export const saveQuitWithoutSettlement = change<QuitRequest, QuitReply>(
  '/app2b/renter_contract/break_without_settlement',
)
export const saveQuitCheckout = change<QuitRequest, QuitReply>('/app2b/renter_contract/break_checkout')
export const checkContractBillsSettled = post<
  { bizId: string; direction: 1; bizType: 2; billTypeList: [1] },
  { isSettled?: 0 | 1 }
>('/app2b/bill/check_contract_bills_settled', { fresh: true })
export const updateBreakInfo = change<ById & { quiteComment?: string; fileIds?: string[]; removeIdList?: string[] }>(
  '/app2b/renter_contract/update_break_info',
)

export const viewRoomForQuit = get<ById, ContractToQuit>('/app2b/renter_contract_extra/break_view?id')
export const getRoomQuitFeeList = post<FeeListQuery, FeeList>('/app2b/renter_contract_extra/break_list', {
  fresh: true,
})

/** The quit of an owner's contract that stands, waits or was refused last. */
export type OwnerQuit = Pick<
  ContractToQuit,
  | 'terminateType'
  | 'quiteDate'
  | 'predictTime'
  | 'quiteReason'
  | 'quiteComment'
  | 'isSendConfirm'
  | 'templateId'
  | 'billDetails'
  | 'propertyDelivery'
  | keyof QuitPayee
>
export const viewOwnerQuit = get<ById, OwnerQuit>('/app2b/owner_contract/break_rent_view?id')
/** `isAllow` 0: tenants still live there. */
export const checkOwnerHouse = post<ById & { housePid: string }, { isAllow?: 0 | 1; renterCount: number }>(
  '/app2b/owner_contract/check_break_house',
  { fresh: true },
)
export const getOwnerQuitFeeList = post<FeeListQuery, FeeList>('/app2b/owner_contract/break_list', { fresh: true })
export const saveOwnerQuit = change<QuitRequest, QuitReply>('/app2b/owner_contract/break_owner')

/** Requests name the days of a line otherwise than replies do. */
export type StayLine = CheckOutLine &
  Pick<
    QuitLine,
    | 'beginDate'
    | 'endDate'
    | 'comment'
    | 'unchangeable'
    | 'belongingMeterId'
    | 'changeRoomMeterId'
    | 'changeRoomId'
    | 'virtualDevice'
  >
export type StayReplyLine = Omit<StayLine, 'beginTime' | 'endTime' | 'fromSys'>

export interface CheckOutRequest extends Pick<
  QuitRequest,
  | 'id'
  | 'terminateType'
  | 'quiteReason'
  | 'badDebtReason'
  | 'isSendConfirm'
  | 'templateId'
  | 'propertyDelivery'
  | 'otherAllocationList'
  | 'resubmit'
  | 'extraScene'
> {
  actualEndTime: Stamp
  quitComment?: string
  annexIdList?: string[]
  /** Missing where the lines were entered by hand. */
  checkinQuitPayMethodType?: Handling
  feeList: StayLine[]
  payInfo: PayInfo
  payeeInfo: QuitPayee
}

export const getCheckOutFeeList = post<
  Pick<FeeListQuery, 'id' | 'propertyDelivery'> & { quiteDate: Stamp },
  FeeList<StayReplyLine>
>('/app2b/house_check_in/break_list', { fresh: true })
export const saveCheckOut = change<CheckOutRequest, QuitReply>('/app2b/house_check_in/quit')

/** The settlement of an owner's contract or a stay that has ended, or whose ending waits for approval. */
export const viewSettlement = post<ById, QuitBill | undefined>('/app2b/contract_pub/view_break_bill', { silent: true })

/** A meter of the old house and its like in the new one. "P": the meter of the flat, which its rooms share. */
export interface MeterPair {
  deviceAllow?: boolean
  originDeviceId?: string
  newDeviceId?: string
  newDeviceHouseId?: string
  pDeviceAllow?: boolean
  originPDeviceId?: string
  newPDeviceId?: string
  virtualDevice?: boolean
}

export type MeterTransfer = Partial<
  Record<'electricMeter' | 'coldWaterMeter' | 'recycledWaterMeter' | 'hotWaterMeter', MeterPair>
>

export const getMeterTransfer = post<
  { originDeviceHousePid?: string; originDeviceHouseId: string; newDeviceHousePid?: string; newDeviceHouseId: string },
  MeterTransfer
>('/app2b/contract_pub/view_change_room_device_transfer')
