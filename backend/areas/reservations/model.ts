import type { Fen } from '@/core/money'

export interface Reservation {
  id: string
  tenantId: string
  /** Missing until it is linked to a house. */
  roomId?: string
  customerId: string
  money: Fen
  signDate: number
  createTime: number
  signEmpId: string
  comment: string
  /** Used by a contract or a check-in, cancelled or declared void. */
  ended?: { how: 'used' | 'cancelled' | 'void'; time: number; reason: string }
}
