import type { QueueStatus } from '@/areas/reservations/codes'
import type { ContractFee } from '@/areas/billPlan/api'
import type { BookTerms, RoomQueueEntry } from '@/areas/reservations/api'
import type { Fen } from '@/core/money'

export interface Reservation {
  id: string
  tenantId: string
  /** Missing until it is linked to a house. */
  roomId?: string
  customerId: string
  /** As it was typed, while there is no room. */
  address?: string
  /** With all that was added later. */
  money: Fen
  bookType: number
  /** A deposit that is paid online must have come by then. */
  payBy?: number
  paySignDecision: number
  terms: BookTerms
  otherExpenseList: ContractFee[]
  preSignDate?: number
  /** Those of its house, unless said here. */
  deptId?: string
  maintainerId?: string
  domicileAddress?: string
  fileIds: string[]
  /** 1 a lead, 2 a viewing that was booked online. */
  lead?: { id: string; type: number }
  templateId?: string
  cancelSignReason?: string
  /** The requests by which the deposit was raised. */
  traceIds: string[]
  moves: { time: number; empId: string; from: string; to: string }[]
  refund?: { money: Fen; penalty: Fen; billId?: string; fileIds: string[] }
  signDate: number
  createTime: number
  signEmpId: string
  comment: string
  /** Used by a contract or a check-in, cancelled, declared void, or not paid in time. */
  ended?: { how: 'used' | 'cancelled' | 'void' | 'lapsed'; time: number; reason: string }
}

/** Somebody who waits for a room. Their place follows from who came before and still waits. */
export interface QueueEntry {
  id: string
  tenantId: string
  roomId: string
  customerId: string
  number: string
  status: QueueStatus
  createTime: number
  wish: Pick<RoomQueueEntry, 'rentYear' | 'rentMonth' | 'rentDay' | 'applyTypeId' | 'comment'>
}
