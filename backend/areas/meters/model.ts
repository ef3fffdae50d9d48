import type { WaterKind } from '@/areas/meters/codes'

export interface Meter {
  id: string
  roomId: string
  /** Missing for an electric meter. */
  water?: WaterKind
  brand: number
  isOnline: boolean
  /** It takes orders and never answers them. */
  isSilent?: boolean
  isCutOff: boolean
  reading: number
}
