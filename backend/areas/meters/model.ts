import type { WaterKind } from '@/areas/meters/codes'

export interface Meter {
  id: string
  roomId: string
  /** Missing for an electric meter. */
  water?: WaterKind
  isOnline: boolean
  isCutOff: boolean
  reading: number
}
