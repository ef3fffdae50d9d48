import type { CodeOf, StateLooks } from '@/core/codes'

export const BillStatus = { unsettled: 1, settled: 2, badDebt: 8, void: 9 } as const
export type BillStatus = CodeOf<typeof BillStatus>

export const billStates: StateLooks<BillStatus> = {
  [BillStatus.unsettled]: { text: '未结算', tone: 'overdue' },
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
} as const
export type BillSubStatus = CodeOf<typeof BillSubStatus>

/** `sceneStatus`: whether a payment of the bill is under way. */
export const BillScene = { none: 0, underWay: 2 } as const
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

export const invoiceStates: StateLooks<InvoiceStatus> = {
  [InvoiceStatus.requested]: { text: '待开票', tone: 'due' },
  [InvoiceStatus.issued]: { text: '已开票', tone: 'let' },
  [InvoiceStatus.closed]: { text: '未开票', tone: 'off' },
}

export const TaxRateType = { rated: 1, taxFree: 2, notTaxable: 3 } as const
export type TaxRateType = CodeOf<typeof TaxRateType>
