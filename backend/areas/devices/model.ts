import type { GuardPlace } from '@/areas/devices/codes'

export interface EntranceGuard {
  id: string
  tenantId: string
  locationType: GuardPlace
  communityId: string
  buildingNo: string
  unit: string
  brand: number
  brandName: string
  sn: string
  uuid: string
}
