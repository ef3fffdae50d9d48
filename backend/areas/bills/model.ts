import type { Fen } from '@/core/money'
import type { FeeDirection, FlowStatus } from '@/areas/bills/codes'

/** What a bill is about. */
export type BillSource = 'house' | 'tenantContract' | 'ownerContract' | 'reservation' | 'checkIn'

export interface BillLine {
  id: string
  subjectId: string
  subjectName: string
  direction: FeeDirection
  money: Fen
  exempt: Fen
  coupon: Fen
  comment?: string
}

/** Whether it is settled or overdue follows from its flows and the day. */
export interface Bill {
  id: string
  tenantId: string
  number: string
  name: string
  source: BillSource
  sourceId: string
  roomIds: string[]
  customerId: string
  begin: number
  end: number
  due: number
  createTime: number
  lines: BillLine[]
  comment?: string
  fileIds?: string[]
  isLocked: boolean
  closed?: 'void' | 'badDebt'
}

/** Money received or paid for a bill; without sign, as the bill has one. */
export interface Flow {
  id: string
  billId: string
  money: Fen
  methodId: string
  practicalTime: number
  createTime: number
  empId: string
  status: FlowStatus
}
