import type { Fen } from '@/core/money'
import type { Payer, UrgeChannel } from '@/areas/bills/api/bills'
import type { BillKind, Closing, FeeDirection, FlowStatus } from '@/areas/bills/codes'

/** What a bill is about. */
export type BillSource =
  | 'house'
  | 'tenantContract'
  | 'ownerContract'
  | 'reservation'
  | 'checkIn'
  | 'employee'
  | 'project'
  | 'supplier'
  | 'split'
  | 'other'

/** Its amounts are without sign. What was paid of it stands in the flows. */
export interface BillLine {
  id: string
  subjectId: string
  subjectName: string
  direction: FeeDirection
  money: Fen
  /** Granted with the line itself; a flow may waive or deduct more. */
  exempt: Fen
  coupon: Fen
  begin: number
  end: number
  comment?: string
  /** It came into a bill of a contract's terms, and is none of them. */
  isAdded?: boolean
  /** The line from which it was split or taken over. */
  originId?: string
  /** It is a later part of a line that was split. */
  isInstalment?: boolean
  /** It is for the rooms that joined the contract then, and not for the others (`withJoined`). */
  joining?: string
  /** Power or water, which is passed on and no income. */
  isOfMeter?: boolean
}

export interface BillEvent {
  time: number
  empId: string
  action: string
  content: string
}

/** Whether it is settled or overdue follows from its flows and the day. */
export interface Bill {
  id: string
  tenantId: string
  number: string
  name: string
  source: BillSource
  /** Empty while it names a house or a contract that isn't in the system. */
  sourceId: string
  /** The record that brought it about, where that isn't its source. */
  cause?: { kind: 'reimbursement' | 'roomChange' | 'quit' | 'workOrder' | 'meter' | 'split'; id: string }
  /** What somebody else owes the company for paying it, each for one of its lines. */
  advances?: (Charge & { expenseId: string })[]
  kind?: BillKind
  roomIds: string[]
  /** As it was typed, for a bill without a room. */
  address?: string
  /** Empty where the payer is no customer. */
  customerId: string
  /** Who pays or is paid instead of the customer, or of the payee of an owner's contract; or another account. */
  payer?: Partial<Payer> & {
    /** Of the contract's payee, without an account of its own: it goes once the contract names another. */
    isCorrection?: boolean
  }
  /** Those of its house, unless said here. */
  deptId?: string
  maintainerId?: string
  begin: number
  end: number
  due: number
  remindAt?: number
  createTime: number
  updateTime: number
  /** Who entered it by hand. */
  empId?: string
  lines: BillLine[]
  comment?: string
  fileIds?: string[]
  labels: string[]
  isLocked: boolean
  /** Its terms have given way to others, whose bills credit what was paid on it. */
  isReplaced?: boolean
  /** The payment that is under way for it; nothing else settles it meanwhile. */
  paymentId?: string
  closed?: Closing
  /** It is void because a settlement or another bill has taken over what it asked for. */
  gaveWay?: boolean
  closeReason?: string
  urges: { time: number; empId: string; channels: UrgeChannel[] }[]
  events: BillEvent[]
}

/** The line that a reading or the fee of an order has made. */
export interface Charge {
  billId: string
  lineId: string
}

/** What a flow does to one line; without sign. It names subject and direction itself, as a void flow may outlive the line. */
export interface FlowPart extends Pick<BillLine, 'subjectName' | 'direction'> {
  billId: string
  lineId: string
  money: Fen
  exempt: Fen
  coupon: Fen
}

/** Money received, paid or waived, for the lines of one bill or of several. It counts until it is void. */
export interface Flow {
  id: string
  tenantId: string
  parts: FlowPart[]
  methodId: string
  practicalTime: number
  createTime: number
  /** Empty where the payer paid without an employee. */
  empId: string
  status: FlowStatus
  /** Who paid or was paid, whomever the bill names by now. */
  party: Pick<Bill, 'customerId' | 'payer'>
  note?: string
  serialNo?: string
  voucherIds?: string[]
  /** The customer's coupons that it has spent. */
  couponIds?: string[]
  /** The line of a wallet's statement that it was settled with afterwards. */
  walletFlowId?: string
  /** How the accountants have entered it. */
  entry?: { time: number; deptId: string; remark: string; empId: string }
  voidReason?: string
  isDeleted?: boolean
}
