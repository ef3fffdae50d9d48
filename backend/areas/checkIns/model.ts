import type { Fen } from '@/core/money'
import type { AppointmentStatus } from '@/areas/checkIns/codes'
import type { CheckInFee } from '@/areas/fees/api'

export interface CheckIn {
  id: string
  tenantId: string
  roomId: string
  customerId: string
  /** Of whoever rents the room; somebody may also live there without a contract. */
  contractId?: string
  begin: number
  end?: number
  price: Fen
  periodMonth: number
  otherFeeList?: CheckInFee[]
  createTime: number
  signEmpId: string
  ended?: { how: 'left' | 'void'; time: number; reason: string }
}

/** Somebody who would like to move in between two hours. */
export interface Appointment {
  id: string
  tenantId: string
  roomId: string
  customerId: string
  status: AppointmentStatus
  begin: number
  end: number
}
