import type { PaymentMode, WaterKind } from '@/areas/meters/codes'
import type { Yuan } from '@/core/money'

export interface Meter {
  id: string
  roomId: string
  /** Missing for an electric meter. */
  water?: WaterKind
  brand: number
  sn: string
  paymentMode: PaymentMode
  balance: Yuan
  /** What it has counted during the present lease. */
  usedInLease: number
  isOnline: boolean
  /** It takes orders and never answers them. */
  isSilent?: boolean
  isCutOff: boolean
  reading: number
}
