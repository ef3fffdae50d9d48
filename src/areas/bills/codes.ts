import type { CodeOf, StateLooks } from '@/core/codes'

export const BillStatus = { unsettled: 1, settled: 2, badDebt: 8, void: 9 } as const
export type BillStatus = CodeOf<typeof BillStatus>
/** The ways in which a bill ends without being settled. */
export type Closing = Exclude<keyof typeof BillStatus, 'unsettled' | 'settled'>
export type ClosedStatus = (typeof BillStatus)[Closing]

export const billStates: StateLooks<BillStatus> = {
  [BillStatus.unsettled]: { text: '未结算', tone: 'due' },
  [BillStatus.settled]: { text: '已结算', tone: 'let' },
  [BillStatus.badDebt]: { text: '坏账', tone: 'overdue' },
  [BillStatus.void]: { text: '已作废', tone: 'off' },
}

/** `exBillStatusList`: closer states that a list can narrow to. */
export const BillSubStatus = {
  overdue: 11,
  toReceive: 12,
  toPay: 13,
  underWay: 14,
  received: 16,
  paid: 17,
  toBalance: 18,
} as const
export type BillSubStatus = CodeOf<typeof BillSubStatus>

/** The company's bill list reads 14 and 15 as the bills that the workbench counts. */
export const DueSet = { sevenDays: 14, today: 15 } as const
export type DueSet = CodeOf<typeof DueSet>

/** `feeDirection` in the address of the company's bill list: the quick filter that it opens with. */
export const QuickFilter = {
  toReceive: 1,
  toPay: 2,
  received: 3,
  paid: 4,
  all: 5,
  paying: 6,
  toBalance: 18,
} as const
export type QuickFilter = CodeOf<typeof QuickFilter>

/** `type`: the tabs of the company's bill list. A balancing bill's lines cancel each other out. */
export const BillTab = { all: 0, receivable: 1, payable: 2, balancing: 3 } as const
export type BillTab = CodeOf<typeof BillTab>

/** `sceneStatus`: whether a payment of the bill is under way. */
export const BillScene = { none: 0, underWay: 2, busy: 3 } as const
export type BillScene = CodeOf<typeof BillScene>

/** A bill's `bizType`: whom or what it is with. */
export const BillParty = {
  house: 1,
  tenant: 2,
  owner: 3,
  split: 4,
  charge: 5,
  checkIn: 6,
  employee: 7,
  sideBusiness: 8,
  other: 9,
  shop: 10,
  shortStay: 11,
  project: 12,
  supplier: 33,
} as const
export type BillParty = CodeOf<typeof BillParty>

export const partyNames: Record<BillParty, string> = {
  [BillParty.house]: '房源',
  [BillParty.tenant]: '租客',
  [BillParty.owner]: '业主',
  [BillParty.split]: '分账',
  [BillParty.charge]: '手续费',
  [BillParty.checkIn]: '入住',
  [BillParty.employee]: '员工',
  [BillParty.sideBusiness]: '多经',
  [BillParty.other]: '其他',
  [BillParty.shop]: '商城',
  [BillParty.shortStay]: '短租',
  [BillParty.project]: '项目',
  [BillParty.supplier]: '供应商',
}

/** The fields that lists of bills and flows are searched in. */
export const billKeywords = [
  '综合检索',
  '房源编号',
  '房源地址',
  '门牌号',
  '收/付款人',
  '收/付款人电话',
  '账单编号',
  '摘要/标签',
].map((name, id) => ({ id, name }))

/** `constituteType`: a statement gathers the lines of several houses; so does the bill of a contract over several rooms. */
export const Composition = { single: 0, statement: 1, gathered: 2, severalRooms: 11 } as const
export type Composition = CodeOf<typeof Composition>

/** `billType`: how a bill came about. Deposits of reservations and final settlements stay whole. */
export const BillKind = { usual: 1, earnest: 3, finalSettlement: 12 } as const
export type BillKind = CodeOf<typeof BillKind>

/** `solution`: what becomes of the part of a line that isn't settled now. */
export const Rest = { remind: 1, waive: 2 } as const
export type Rest = CodeOf<typeof Rest>

/** `paymentType`: from the shop's wallet into another, or outside the platform. */
export const PaymentType = { wallet: 1, offline: 2 } as const
export type PaymentType = CodeOf<typeof PaymentType>

/** `splitTypeList`: which of a bill's lines are divided. */
export const SplitType = { rent: 1, otherFees: 2 } as const
export type SplitType = CodeOf<typeof SplitType>

/** `type` of a note on a bill. */
export const NoteType = { followUp: 1, lock: 2 } as const
export type NoteType = CodeOf<typeof NoteType>

export const FeeDirection = { receive: 1, pay: 2 } as const
export type FeeDirection = CodeOf<typeof FeeDirection>

/** Of money that was received or paid for a bill. */
export const FlowStatus = { toEnter: 0, entered: 1, void: 2 } as const
export type FlowStatus = CodeOf<typeof FlowStatus>

export const flowStates: StateLooks<FlowStatus> = {
  [FlowStatus.toEnter]: { text: '待入账', tone: 'due' },
  [FlowStatus.entered]: { text: '已入账', tone: 'info' },
  [FlowStatus.void]: { text: '已作废', tone: 'off' },
}

/** Of a request for an invoice. */
export const InvoiceStatus = { requested: 1, issued: 2, closed: 3 } as const
export type InvoiceStatus = CodeOf<typeof InvoiceStatus>

export const TaxRateType = { rated: 1, taxFree: 2, notTaxable: 3 } as const
export type TaxRateType = CodeOf<typeof TaxRateType>

export const ReceiptStatus = { pending: 1, issued: 2, refused: 3, void: 4 } as const
export type ReceiptStatus = CodeOf<typeof ReceiptStatus>

export const receiptStates: StateLooks<ReceiptStatus> = {
  [ReceiptStatus.pending]: { text: '待开具', tone: 'due' },
  [ReceiptStatus.issued]: { text: '已开', tone: 'let' },
  [ReceiptStatus.refused]: { text: '已拒绝', tone: 'overdue' },
  [ReceiptStatus.void]: { text: '已作废', tone: 'off' },
}

export const ReceiptType = { paper: 1, electronic: 2 } as const
export type ReceiptType = CodeOf<typeof ReceiptType>
export const receiptTypeNames: Record<ReceiptType, string> = { 1: '纸质收据', 2: '电子收据' }

/** What the search for a bill's target looks for. */
export const TargetSearch = { tenant: 1, owner: 2, house: 4 } as const

/** How a contract of a house stands to which a bill could be made out. */
export const ContractStanding = { running: 1, quit: 2, void: 3, unapproved: 5 } as const
export type ContractStanding = CodeOf<typeof ContractStanding>

/** The same where several tenants or owners are chosen. */
export const TenantStanding = { underContract: 1, left: 2 } as const
export const OwnerStanding = { toSign: 1, underContract: 2, left: 3 } as const
export type PartyStanding = CodeOf<typeof TenantStanding> | CodeOf<typeof OwnerStanding>

export const channelNames = { sms: '短信', pushMsg: '消息推送' } as const

export const MOST_LABELS = 10
