import type { HouseType } from '@/areas/houses/codes'
import type { AuditStatus } from '@/areas/approvals/codes'
import type { CertificateKind, CustomerType, Sex } from '@/areas/people/codes'
import type { FileRecord } from '@/core/api/files'
import { change, post, type ById, type Day, type IdName, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { Audit } from '@/areas/approvals/api'
import type { ConfirmedPlan, PlanGroup } from '@/areas/billPlan/api'
import type { FeeDirection } from '@/areas/bills/codes'
import type { QuitType } from '@/areas/endings/codes'
import type { CheckInFee } from '@/areas/fees/api'
import type { FeeBearer } from '@/areas/fees/codes'
import type { FollowUp } from '@/areas/followUps/api'
import type { DeliveryForm } from '@/areas/handover/api'
import type { HouseOrRoom } from '@/areas/houses/api/records'
import type { ContactFields, PersonDetails } from '@/areas/people/api/customers'
import type { SignInvitation, SignQuery } from '@/areas/signing/api'
import type {
  CheckInModel,
  CheckInStatus,
  CheckInStep,
  UndoObstacle,
  CheckInType,
  CheckOutConfirmer,
  Deduction,
  SignFlag,
} from './codes'
import { readPlan } from './rules/stayFees'

export interface EmergencyContact {
  /** How they are related. */
  type?: string | number
  name: string
  phone: string
}

export interface Identity {
  /** A person, when left out. */
  customerType?: CustomerType
  name: string
  /** Who acts for an enterprise. `phone` is theirs then. */
  managerName?: string
  gender?: Sex
  phone: string
  idType?: CertificateKind
  idNo: string
}

/** An occupant or a co-resident, as requests and replies carry them. */
export interface Occupant
  extends Identity, Omit<PersonDetails, 'birthday' | 'maritalDate' | 'nation' | 'nationality' | 'interest'> {
  id?: string
  /** The ethnic group. */
  nation?: string
  country?: string
  birthday?: Stamp
  maritalDate?: Stamp
  age?: number
  interestList?: (string | ById)[]
  employerContactPerson?: string
  employerContactPhone?: string
  emergencyList?: EmergencyContact[]
  /** With a convention to sign, a certificate number is needed. */
  templateId?: string
  /** Replies carry the files, requests their ids. */
  fileList?: FileRecord[]
  fileIds?: string[]
}

/** How a check-out is confirmed. */
export interface QuitConfirmation {
  quiteConfirmType?: CheckOutConfirmer
  /** 2 once the occupant has confirmed. */
  quiteIsSyncTenant?: number
  quiteTemplateId?: string
}

export interface CheckInEntry extends Audit, QuitConfirmation {
  id: string
  tenantId: string
  houseId: string
  housePid: string
  houseType: HouseType
  deptId: string
  fullAddress: string
  roomName: string
  name: string
  phone: string
  gender: Sex
  managerName?: string
  managerPhone?: string
  status: CheckInStatus
  statusName: string
  beginTime: Stamp
  endTime?: Stamp
  actualEndTime?: Stamp
  createTime: Stamp
  modelType?: CheckInModel
  contractId?: string
  renterContract?: { id: string; name: string; phone: string; beginTime: Stamp; endTime: Stamp }
  /** `SHORT_RENT` where an order of that module made it. */
  bizType?: number
  periodMonth: number
  deduction: Deduction
  isEvaluated: 0 | 1
  /** Of the convention. */
  signFlag: SignFlag
  isShowSign: 0 | 1
  quiteSignFlag?: number
  quitAuditStatus?: AuditStatus
  templateId?: string
  perfectInfo: QuitConfirmation & { econtractId?: string }
}

/** What a stay costs, and when that is due. */
export interface StayTerms {
  contractId?: string
  beginTime: Stamp
  endTime?: Stamp
  /** A month's; the whole where it is paid at once. */
  price?: Fen
  deposit: Fen
  /** 1: the rent is the house's own. */
  followRentPrice: number
  /** The occupant's share of the rent, in hundredths of a percent. */
  priceBearPercent?: number
  /** 1 monthly, or `PAID_AT_ONCE`. */
  periodMonth: number
  /** Periods begin on this day of the month and last `settlementMonth` months; each is due `prePayDays` before. */
  settlementDay?: number
  settlementMonth?: number
  prePayDays?: number
}

export interface CheckInRecord extends CheckInEntry, PersonInRecord, Omit<StayTerms, 'contractId'> {
  idType?: CertificateKind
  idNo?: string
  perfectInfo: Occupant & CheckInEntry['perfectInfo']
  togetherPersonList: Occupant[]
  otherFeeList: CheckInFee[]
  annexList: FileRecord[]
  addExplanation: string
  signTime: Stamp
  signEmpId: string
  signEmpName: string
  templateName?: string
  isAutoSettlement: 0 | 1
  isDelete: 0 | 1
  /** 0: its approval can't be submitted anew from here. Left out, it can. */
  isSameAudit?: 0 | 1
  smartDeviceOpenButtonShow: boolean
  terminateType?: QuitType
  quiteReason?: string
  quitComment?: string
}

// Lists

type Chosen = number | string | null
type DayRange<Name extends string> = Partial<Record<`${Name}${'Begin' | 'End'}`, Chosen>>

export interface CheckInCriteria
  extends Partial<HouseOrRoom>, DayRange<'beginTime' | 'endTime' | 'signTime' | 'actualEndTime'> {
  contractId?: string
  fuzzyKeyword?: string
  status?: Chosen
  checkInType?: Chosen
  signFlag?: Chosen
  houseType?: Chosen
  terminateType?: Chosen
  quiteConfirmType?: Chosen
  auditStatus?: Chosen
  quitAuditStatus?: Chosen
  /** Of the house. */
  deptId?: string
  maintainerId?: string
  /** Of whoever handled it. */
  checkInDeptId?: string
  checkInEmpId?: string
}

export type CheckInCounts = Record<`${'total' | 'checkedIn' | 'checkedOut' | 'invalid'}Quantity`, number>

export const listCheckIns = post<PageQuery & CheckInCriteria, Page<CheckInEntry>>('/app2b/house_check_in/list')
export const checkInStat = post<CheckInCriteria, CheckInCounts>('/app2b/house_check_in/stat')

export interface PersonStay extends Pick<
  CheckInEntry,
  'id' | 'fullAddress' | 'status' | 'modelType' | 'contractId' | 'periodMonth' | 'endTime'
> {
  checkInType: CheckInType
  contractStatus?: number
  beginTime?: Stamp
  price: Fen
  payInfo?: string
  signPeriod?: string
}

/** Where the number came masked, the record that it was shown with tells whose it is. */
export const listStaysOfPerson = post<{ phone: string; checkInId?: string; contractId?: string }, PersonStay[]>(
  '/app2b/house_check_in/list_by_person',
)

export interface CheckInPeriod extends Pick<CheckInEntry, 'id' | 'fullAddress' | 'beginTime' | 'endTime'> {
  cityName?: string
  areaName?: string
}

/** Where somebody is checked in now. */
export const listCheckInPeriods = post<{ phone: string }, CheckInPeriod[]>('/app2b/house_check_in/check_in_period')

// One record

export const viewCheckIn = post<ById, CheckInRecord>('/app2b/house_check_in/view')
/** The occupant's papers stand in `annexList`, whatever else is told of them. */
export const checkInAuditView = post<ById, CheckInRecord>('/app2b/house_check_in/audit_view', {
  read: sent => ({ ...sent, perfectInfo: { ...sent.perfectInfo!, fileList: sent.perfectInfo?.fileList ?? [] } }),
})

export const listCheckInFollowUps = post<PageQuery & { checkInId: string }, Page<FollowUp>>(
  '/app2b/house_check_in_follow_up/list',
)
export const addCheckInFollowUp = change<{ checkInId: string; content: string; picIdList: string[]; isManual: 1 }>(
  '/app2b/house_check_in_follow_up/add',
)

// Registering

export interface FeePreviewQuery extends StayTerms {
  /** The check-in that is submitted anew: what was paid for it counts. */
  id?: string
  houseId: string
  otherFeeInfoList: CheckInFee[]
  houseBookId?: string
}

/** What a record may tell of its person in itself, and not in the profile. A move by application sends it so. */
interface PersonInRecord
  extends ContactFields, Pick<PersonDetails, 'profession' | 'employer' | 'paymentType' | 'paymentNo' | 'bank'> {
  customerType?: CustomerType
  professionName?: string
}

export interface CheckInPayload extends StayTerms, Identity, PersonInRecord {
  /** Only of a move by application. */
  isAutoSettlement?: number
  /** The check-in that is submitted anew, or that moves to another room. */
  id?: string
  houseId: string
  housePid: string
  fullAddress: string
  deptId?: string
  feeBearer?: FeeBearer
  signTime: Stamp
  signEmpId: string
  signEmpName: string
  templateId: string
  addExplanation: string
  annexIdList: string[]
  /** Of an enterprise, whose own `phone` is empty here. */
  managerPhone?: string
  certPictureIdList: string[]
  perfectInfo: Occupant
  togetherPersonList: Occupant[]
  otherFeeList: CheckInFee[]
  propertyDelivery?: DeliveryForm
  extraScene?: { bizId: string; mark: 'house_book' }
}

/** A fee of a check-in's bills. */
export interface StayFee {
  id: string
  feeSubjectId: string
  feeSubjectName: string
  feeDirection: FeeDirection
  /** Without a sign. */
  feeAmount: Fen
  feeBearer?: FeeBearer
  beginDate?: Day
  endDate?: Day
  payDate?: Day
  comment?: string
  /** What the refund of the old check-in pays of it. */
  occurredMoney?: Fen
  /** 1: it can't be changed. */
  unchangeable?: number
  /** 1: it has been paid. */
  isOccur?: number
  couponIdList?: string[]
  couponAmount?: Fen
}

export const previewCheckInFees = post<FeePreviewQuery, { feeInfoList: PlanGroup[] }>(
  '/app2b/house_check_in/add/fee_preview',
  { fresh: true, read: ({ feeInfoList }) => ({ feeInfoList: readPlan(feeInfoList ?? []) }) },
)

/** `billFeeList`: the same bills as `billInfos`, fee by fee. */
type CheckInSave = CheckInPayload & Partial<ConfirmedPlan> & { billFeeList?: StayFee[] }

const saving = (name: string) => change<CheckInSave, ById & { auditFlag?: 0 | 1 }>(`/app2b/house_check_in/${name}`)

export const addCheckIn = saving('add')
export const resubmitCheckIn = saving('resubmit')

// Changing

export interface CheckInEdit extends ById {
  housePid: string
  /** Both "YYYY-MM-DD". */
  beginTime: Day
  endTime: Day | null
  /** Null leaves it as it is. */
  price: Fen | null
  deposit: Fen
  deduction: Deduction
  isAutoSettlement: 0 | 1
  settlementDay: number | null
  settlementMonth: number | null
  addExplanation: string
  annexIdList: string[]
  rmAnnexIdList: string[]
}

export const editCheckIn = change<CheckInEdit>('/app2b/house_check_in/edit')
export const editCheckInHandler = change<ById & Pick<CheckInRecord, 'isAutoSettlement' | 'signEmpId' | 'signTime'>>(
  '/app2b/house_check_in/edit_handler',
)

/** `type` is a `PersonRole`. */
type PersonChange = Occupant & { checkInId: string; type: number }

export const addCheckInPerson = change<PersonChange>('/app2b/house_check_in_person/add')
export const editCheckInPerson = change<PersonChange & { rmPicVideoIdList: string[] }>(
  '/app2b/house_check_in_person/edit',
)

export const renewCheckIn = change<{
  checkInId: string
  remark: string
  fileIdList: string[]
  newBeginTime: Stamp
  newEndTime: Stamp
}>('/app2b/house_check_in/renew')

// Operations

export const checkInOperationCheck = post<
  ById & { operation: CheckInStep },
  { isAllowOperation: number; notAllowReason?: string }
>('/app2b/house_check_in/operation_check', { fresh: true })

export const setCheckInDeduction = change<ById & { deduction: Deduction }>('/app2b/house_check_in/set_deduction')
export const voidCheckIn = change<ById>('/app2b/house_check_in/void')
export const deleteCheckIn = change<ById>('/app2b/house_check_in/delete')
export const sendEvaluationInvite = change<ById>('/app2b/house_check_in/invite_evaluate')
export const openSmartDeviceAccounts = change<ById>('/app2b/house_check_in/open_smart_device')

/** Without a `signUrl` there is nothing left to sign. */
export const getCheckInSignLink = change<SignQuery, Partial<SignInvitation>>('/app2b/house_check_in/get_sign_link', {
  repeatable: true,
})
export const sendCheckInSignSms = change<ById>('/app2b/house_check_in/invite_sign')

export const getQuitAgreementUrl = post<{ checkInId: string; templateId: string }, string | undefined>(
  '/app2b/house_check_in/get_break_preview_url',
)
export const getQuitConfirmLink = post<ById & { templateId?: string }, { confirmUrl?: string }>(
  '/app2b/house_check_in/get_quit_confirm_link',
)
export const checkUndoCheckOut = post<ById, { isCanReduction: number; noType?: UndoObstacle }>(
  '/app2b/house_check_in/pre_reduction',
  { fresh: true },
)
export const undoCheckOut = change<ById>('/app2b/house_check_in/reduction')

// Of a house

export const listCheckedInByHouseId = post<ById, IdName[]>('/app2b/house/list_checked_in_by_house_id')
export const listCheckInPersonsByHouse = post<ById, (IdName & { phone: string })[]>(
  '/app2b/house_check_in_person/get_list_by_house_id',
)
