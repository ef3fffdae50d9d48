import type { HouseType } from '@/areas/houses/codes'
import type { Day, Stamp } from '@/core/endpoint'
import type { Audit } from '@/areas/approvals/api'
import type { WithSubject } from '@/areas/fees/api'
import type { FollowUp } from '@/areas/followUps/api'
import type { GoodsOwner } from '@/areas/goods/codes'
import type { OpenLockDoorTarget } from '@/areas/locks/rules/errands'
import type { FileRecord } from '@/core/api/files'
import type { Fen } from '@/core/money'
import type { GoodsChannel, OrderSource, OrderStatus, StepType, Undertaker } from '../codes'

/** Who gets the money that the company pays. */
export interface Payee {
  payName?: string
  payPhone?: string
  /** Empty when the name was typed. */
  userId?: string
}

/** One fee that an order has caused. */
export interface ExpenseItem extends WithSubject, Payee {
  undertaker?: Undertaker
  undertakerName?: string
  /** The subject's group, and the subject. What a gateway knows the row by instead goes back as it came. */
  id?: string[] | string
  money?: Fen
  beginTime?: Stamp
  endTime?: Stamp
  remarks?: string
  /** 1: the company pays first and recovers it from the bearer. */
  replacePayment?: number
  billId?: string
  /** Locks on rows that the company has preset. */
  undertakerUnEditable?: number
  feeSubjectIdUnEditable?: number
  moneyUnEditable?: number
}

/** A kind of goods (`goodsId`) and an item of it (`goodsSubId`). */
export interface GoodsItem {
  goodsId?: string
  goodsName?: string
  goodsSubId?: string
  goodsSubName?: string
}

export interface RequestedGoods extends GoodsItem {
  id?: string
  goodsType?: number
  goodsSubType?: number
  quantity?: number
  price?: Fen
  promotionDesc?: string
}

export interface ActualGoods extends Omit<RequestedGoods, 'id'>, WithSubject, Payee {
  houseId: string
  totalPrice: Fen
  distributionChannel: GoodsChannel
  feeSubjectIdList?: string[]
  ownerType: GoodsOwner
  undertaker: Undertaker
  remarks?: string
  /** The requested line. */
  distributionGoodsId?: string
  /** Of goods from a warehouse. */
  assetsId?: string
  serialNumber?: string
}

export interface ContractSummary {
  contractNo?: string
  beginTime?: Stamp
  endTime?: Stamp
  price: Fen
  deposit?: Fen
  depositMonth?: number
  periodMonth?: number
  signTime?: Stamp
  signEmpName?: string
  signEmpPhone?: string
  deptName?: string
  maintainerName?: string
  maintainerPhone?: string
}

/** What is asked for. Each kind fills the fields that it has. */
export interface OrderRequest {
  sourceType?: OrderSource
  applyName: string
  applyPhone: string
  applyComment?: string
  promotionDesc?: string
  channelSourceId?: string
  /** Empty while the order has only a typed address. */
  houseId: string
  housePid: string
  fullAddress: string
  /** The tenant's contract. */
  bizId?: string
  subBizId?: string
  /** The inspection that found it. */
  bizSceneId?: string
  maintainerId?: string
  maintainerName?: string
  deptId?: string
  deptName?: string
  /** Hours of the day; those of one digit travel as texts with a leading zero. */
  visitBeginTime?: string | number
  visitEndTime?: string | number
  /** Of a cleaning; an edit sends it back as it came. */
  visitTime?: string | number

  repairTypeId?: string
  repairTypeName?: string
  repairArticleTypeId?: string
  repairArticleTypeName?: string
  repairBrandTypeId?: string
  repairBrandTypeName?: string
  cleanTypeId?: string
  complaintTypeId?: string
  universalTypeId?: string

  /** Who receives a delivery. */
  userType?: number
  userName?: string
  userPhone?: string
  gender?: number
}

/** The body of the requests that add, edit and resubmit an order. */
export interface OrderEntry extends OrderRequest {
  id?: string
  belongType?: number
  contractMainId?: string
  constituteType?: number
  together?: Person
  /** "YYYY-MM-DD" */
  visitDate?: Day | null
  expectCompleteDate?: Day
  restriction?: number
  upperLimit?: number
  picVideoList: FileRecord[]
  /** The same files: a complaint that is dispatched from its form names them twice. */
  complaintPicIdList?: FileRecord[]
  rmPicVideoIdList?: string[]
  distributionGoodsList?: RequestedGoods[]
  removeGoodsIdList?: string[]
}

export interface Person {
  name: string
  phone: string
}

export interface Dispatch {
  handler: string
  handName: string
  dispatchComment: string
  isExpedited?: number
}

export interface Finisher {
  finisherId?: string
  finisherName?: string
  finisherPhone?: string
}

/** How a supplier is paid. */
export interface Settlement {
  settlementMethod?: number
  settlementType?: number
}

/** What was done, under the name that the kind has for it. */
export type WorkDone = Partial<
  Record<`${'repair' | 'clean' | 'complaint' | 'distribution' | 'universal'}Content`, string>
>

interface CompletionFacts extends Finisher, Settlement, WorkDone {
  completeDate?: Stamp
  completeIsSolve?: number
  isMergeRecentBill?: number | null
  completeIsLiable?: number
  completePersonLiableId?: string
  completePersonLiableName?: string
  actualGoodsList?: ActualGoods[]
}

export interface Completion extends CompletionFacts {
  id: string
  completePicIdList: string[]
  expenseBillFormList?: ExpenseItem[]
}

interface AcceptanceFacts {
  acceptingResult?: number
  acceptingComment?: string
  acceptingIsLiable?: number
  acceptingPersonLiableId?: string
  acceptingPersonLiableName?: string
}

export interface Acceptance
  extends AcceptanceFacts, Settlement, Pick<CompletionFacts, 'completeDate' | 'completeIsSolve' | 'isMergeRecentBill'> {
  id: string
  acceptingPicIdList: string[]
  expenseBillFormList?: ExpenseItem[]
}

export interface Appraisal {
  star: number
  appraiseIsSolve: number
  appraiseContent: string
}

/** An order as a house lists it. */
export interface WorkOrderEntry {
  id: string
  roomName: string
  applyName: string
  applyPhone: string
  status: OrderStatus
  statusName: string
  createTime: Stamp
  visitDate?: Stamp
  visitTimePart?: string
  /** Of a delivery. */
  expectCompleteDate?: Stamp
}

/** An order as its own list and its detail show it. */
export interface WorkOrder
  extends
    WorkOrderEntry,
    OrderRequest,
    OpenLockDoorTarget,
    Partial<Audit>,
    Partial<Dispatch>,
    CompletionFacts,
    AcceptanceFacts,
    Partial<Appraisal> {
  /** Which of its two approvals the `Audit` fields tell of. */
  bizScene?: number
  isDelete: 0 | 1
  houseType?: HouseType
  jumpHouseId?: string
  createrName: string
  /** 1: a cleaning that a cleaning period has made. */
  isPeriodAutoGen?: number

  faultPicList?: FileRecord[]
  cleanPicList?: FileRecord[]
  fileDTOList?: FileRecord[]
  completePicList?: FileRecord[]
  acceptingPicList?: FileRecord[]
  expenseBillList?: ExpenseItem[]
  distributionGoodsDTOList?: RequestedGoods[]

  acceptDate?: Stamp
  appraiseDate?: Stamp
  showAppraisalButton: number
  cancelReason?: string

  /** Of a complaint. */
  isAcceptance?: number
  appraiseResult?: number
  contractInfo?: ContractSummary
}

/** A step in the life of an order, or a note on it. */
export interface OrderFollowUp extends FollowUp {
  type: StepType
  typeName?: string
  comment: string
  currentHandlerName?: string
  star?: number
  /** Of a complaint: how it came out; `resultType` 0 for the bad. */
  result?: string
  resultType?: number
  picVideoList: FileRecord[]
}
