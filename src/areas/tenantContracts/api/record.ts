import type { HouseType } from '@/areas/houses/codes'
import type { FrameworkAmount, DiscountType, FeeBearer } from '@/areas/fees/codes'
import type { Audit } from '@/areas/approvals/api'
import type { ContractFee, RentFree, RentStage, ScatteredPeriod } from '@/areas/billPlan/api'
import type { FreePosition, PayPattern, Scattered } from '@/areas/billPlan/codes'
import type { Agreement, CustomFieldValue } from '@/areas/contracts/api'
import type { FrameworkFee } from '@/areas/fees/flows/checkInFees'
import type { HouseEntry } from '@/areas/houses/api/houses'
import type { PersonDetails, Principal } from '@/areas/people/api/customers'
import type { CertificateKind, CustomerType, Sex } from '@/areas/people/codes'
import type { FileRecord } from '@/core/api/files'
import { post, type ById, type Day, type IdName, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type {
  ContractMedium,
  ContractModel,
  ContractType,
  TenantStatus,
  BearerSide,
  Confirmation,
  FrameworkStage,
  OpenSigning,
  ResidentStatus,
  QuitSync,
  SigningKind,
} from '../codes'
import { readView } from '../rules/view'
import type { QuitHandling } from '@/areas/endings/api'

// A tenant contract as its form sends it and its view gives it back. Amounts are fen; days are "YYYY-MM-DD" unless
// their type says otherwise.

/** A co-resident, or somebody who manages an enterprise's contract. */
export interface Companion extends PersonDetails {
  id?: string
  name: string
  gender: Sex
  phone: string
  certificationType?: CertificateKind
  certificateNo?: string
  customerResource?: string
  customerResourceName?: string
  customerLableList?: string[]
  professionName?: string
  /** Their stay; whoever has moved out left on its last day. */
  beginTime?: Day
  endTime?: Day
  /** Only in replies. */
  checkInStatus?: ResidentStatus
  /** Their face, where doors open to it. */
  submitPhoto?: string
  /** Their papers, under the codes of `photoSchemes.person`. Requests carry the ids. */
  fileDTOList?: FileRecord[]
  fileIds?: string[]
  /** Their hobbies, as replies name them. */
  interestIdList?: string[]
  /** Only in the save of a contract that exists: the papers that were taken away. */
  rmPicVideoIdList?: string[]
}

export interface Signer extends PersonDetails, Principal {
  customerType: CustomerType
  name: string
  phone: string
  gender: Sex
  certificateType: CertificateKind
  certificateNo: string
  legalPersonName?: string
  customerResource?: string
  customerLableList: string[]
  /** 1: the next fields hold, for somebody whose rent is subsidized. */
  isSelectTalent?: number
  talentCategory?: string
  talentEducationId?: string
  isHaveHouse?: number
  /** The rent before the subsidy for talents, and that subsidy. */
  payablePrice?: Fen
  subsidyPrice?: Fen
  togetherList: Companion[]
  managerList: Companion[]
  /** Their papers and the principal's. */
  fileIds?: string[]
}

export interface InvoiceInfo {
  kind?: number
  name?: string
  /** Of the buyer: 1 a person, who has no tax number. */
  type?: number
  taxNumber?: string
  address?: string
  phone?: string
  bank?: string
  bankAccount?: string
  notifyPhone?: string
  notifyEmail?: string
}

/** What a framework contract grants off the rent or the deposit. */
export interface CheckInDiscount {
  feeSubjectId: string
  feeSubjectName: string
  feeSubjectTag: string
  discountType: DiscountType
  /** Fen, or a hundred times the tenths that are left to pay; none where it is missing. */
  discountValue?: number
}

/** How one fee is shared. */
export interface FeeShare {
  feeSubjectId?: string
  feeSubjectName?: string
  feeSubjectTag?: string
  /** The subject's group. */
  fId?: string
  fName?: string
  /** Group and subject, one after the other. */
  id?: string[]
  /** A percentage when missing. */
  amountType?: FrameworkAmount
  /** What the tenant bears: fen, or hundredths of a percent. */
  tenantFeePercent?: number
  /** The rest of a percentage. */
  checkInFeePercent?: number
}

export interface CostBearing {
  /** Who bears the fees that no share names. */
  notSelectFeeBearer?: BearerSide
  smartDeviceFeeBearer?: BearerSide
  feeSubjectBearerDetailList?: FeeShare[]
}

/** The terms for those who move in under a contract. */
export interface FeeBearerDetail extends CostBearing {
  payPattern?: PayPattern
  payPatternValue?: number | string
  depositMonth?: number
  periodMonth?: number
  checkInOtherFeeList?: FrameworkFee[]
  checkInDiscountList?: CheckInDiscount[]
}

/** What every list tells of a contract. */
export interface ContractTerms {
  modelType: ContractModel
  contractType: ContractType
  contractNo: string
  houseId: string
  housePid: string
  houseIdList: string[]
  beginTime: string
  endTime: string
  price: Fen
  deposit: Fen
  depositMonth: number
  periodMonth: number
  signEmpId: string
}

/** Everything else that its form asks. */
export interface ContractDetails extends RentFree {
  signType: SigningKind
  /** The contract that it follows. */
  contractPid?: string
  frameworkId?: string
  /** Counts only while the contract has no house. */
  fullAddress: string
  openSignType?: OpenSigning
  signArea?: number
  signRooms?: number
  deptId: string
  maintainerId: string
  assistEmpId?: string
  signTime: string
  transactionChannel?: string

  contractMedium: ContractMedium
  templateId?: string
  certPlatform?: number
  /** 1: the tenant of a paper contract is told by SMS. */
  sendFlg: number

  predictBeginTime?: string
  predictEndTime?: string
  freePeriodPosition: FreePosition
  payPattern?: PayPattern
  payPatternValue?: number | string
  /** A code: when the first bills are due. */
  downPaymentBillDate?: number
  zeroRentPeriod: Scattered
  scatteredInfoBefore?: ScatteredPeriod
  scatteredInfoAfter?: ScatteredPeriod
  customizeInfoList: RentStage[]
  otherExpenses: ContractFee[]

  /** Tenths of the rent; under a framework contract, what was done to the rent in words. */
  discount?: string | number
  discountType?: number
  leaseDiscountSchemeId?: string | null
  /** The rent before a discount or a dynamic price. */
  primevalPrice?: Fen
  isPreferential?: number
  originalPrice?: Fen
  /** 2 while the rent follows the company's price rules. */
  isDynamicPricing?: number

  isProduceRentDeposit: 0 | 1
  /** 1: what was paid for the reservation counts towards the bills. */
  isUseBook: 0 | 1
  isRevertSign?: number
  isAllowApplyInvoice: 0 | 1
  isTmallTrade: 0 | 1
  feeBearer?: FeeBearer
  contractFeeBearerDetail: FeeBearerDetail

  invoiceInfo: InvoiceInfo
  addExplanation?: string
  internalComment?: string
  lableList: string[]
  customFieldConfigList: CustomFieldValue[]
  /** Its attachments. */
  fileIds: string[]
}

export type Dated = 'beginTime' | 'endTime' | 'signTime' | 'predictBeginTime' | 'predictEndTime'

/** A framework contract, as those under it name it. */
export interface FrameworkEntry extends IdName {
  phone: string
  customerType: CustomerType
  beginTime: Stamp
  endTime?: Stamp
  contractStatus: FrameworkStage
}

/** What the houses were offered for and measured when the contract was signed. */
export interface SignedHouse {
  primevalPrice?: Fen
  primevalBasePrice?: Fen
  houseArea?: number
  houseInnerArea?: number
  roomTypeName?: string
}

export interface Commission {
  /** Missing while none is settled. */
  settledCommission?: Fen
  /** In percent of a month's rent. */
  innerCommission?: number
}

/** What a contract says of its quit. */
export interface QuitFacts extends QuitHandling {
  quiteDate?: Stamp
  quiteReason?: string
  quiteComment?: string
  breakFileDTOList?: FileRecord[]
  /** 0: it is still to be settled. */
  isSettlement?: number
  breakIsSyncTenant?: QuitSync
  /** 0: it is too old a record to be taken back. */
  isCanBeRestored?: number
  contratBreakId?: string
  breakEcontractId?: string
  auditBreakInstanceId?: string
}

type Untold = 'isProduceRentDeposit' | 'isUseBook' | 'isAllowApplyInvoice'

export interface ContractRecord
  extends Omit<ContractTerms & ContractDetails, Dated | Untold>, Audit, QuitFacts, Commission, SignedHouse {
  id: string
  /** The company. */
  tenantId: string
  status: TenantStatus
  /** Why it is void; some gateways keep it where the reason of a quit stands. */
  invalidReason?: string
  /** By this one, with the same codes, goes whether the channel of the deal may be corrected. */
  contractStatus?: TenantStatus
  /** Worked out from the approval: a room change or sublet that this person submitted and that was refused. */
  refusedMoveId?: string
  beginTime: Stamp
  endTime: Stamp
  signTime: Stamp
  predictBeginTime?: Stamp
  predictEndTime?: Stamp
  /** On unless the record says otherwise, and it may not say. So is `isUseBook`. */
  isProduceRentDeposit?: 0 | 1
  isUseBook?: 0 | 1
  /** An approval may not tell it. */
  isAllowApplyInvoice?: 0 | 1
  createTime: Stamp
  houseAlias?: string
  houseType?: HouseType
  /** The house to open. */
  jumpHouseId?: string
  roomQuantity: number
  deptName: string
  maintainerName: string
  signEmpName: string
  assistEmpName?: string
  isSendEcontract: 0 | 1
  econtractId?: string
  frameworkContract?: FrameworkEntry
  /** For how many days the house stood empty before it. */
  vacantDay?: number
  isSyncTenant: Confirmation
  /** 0 while the tenant's face is still to be verified. */
  authFlag: number
  smartDeviceOpenButtonShow?: 0 | 1
  isDelete: 0 | 1
  contractAddAgreementList: Agreement[]
  /** The same as the view's own, which some gateways leave out. */
  totalActualPrice?: Fen
  /** Its other fees, as replies name them. */
  otherExpenseDTOList?: ContractFee[]
  /** The same of its `customizeInfoList`. */
  stagedList?: RentStage[]
  invoicingList: InvoicingSummary[]
  fileDTOList: FileRecord[]
}

export interface InvoicingSummary {
  feeSubjectName: string
  occurredMoney?: Fen
  billedInvoicePrice?: Fen
  /** What has been applied for. */
  invoicingPrice?: Fen
}

export interface SignerRecord extends Signer {
  id: string
  contractId: string
  /** One of the contract's houses, which itself may name none where it has several. */
  houseId?: string
  customerResourceName?: string
  interestIdList?: string[]
  fileDTOList: FileRecord[]
}

export interface ContractHouse extends HouseEntry {
  /** Square metres. */
  houseArea?: number
  /** 1: it is let as a whole. */
  rentalMode?: number
  /** A `RoomStatus`. */
  status?: number
  /** The contract that it is let under. */
  renterContractId?: string
}

export interface ContractView {
  renterContractViewDTO: ContractRecord
  contractSigner: SignerRecord
  /** Its houses. */
  renterContractViewDTOList: ContractHouse[]
  houseData?: ContractHouse
  /** What its houses are offered for together. */
  totalActualPrice: Fen
  /** 1: its people may be edited while it is under approval. */
  auditingAllowModify: 0 | 1
}

/** Code 404 when it is gone. */
export const getTenantContractView = post<ById, ContractView>('/app2b/renter_contract/view', { read: readView })
