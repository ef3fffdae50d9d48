import type { GuardAlarm, NewPass, Passage } from '@/areas/entrances/api'
import type { GuardPlace } from '@/areas/entrances/codes'
import type { Told } from '../devices/grants'

/** A gate's device in a vendor's account; its id is the vendor's code for it. */
export interface VendorGuard {
  id: string
  sn: string
  authAccountId: string
}

export interface Guard {
  id: string
  tenantId: string
  brand: number
  authAccountId: string
  sn: string
  uuid: string
  locationType: GuardPlace
  communityId: string
  buildingNo: string
  unit: string
  custName: string
  remark: string
  maintainerId: string
  isOnline: boolean
  bindTime: number
}

export interface StoredPass extends Told, Omit<NewPass, 'entranceGuardIdList' | 'brand' | 'passModeTypeList'> {
  id: string
  guardId: string
  /** The stay or the contract under which its person lives there. */
  bizId: string
  /** The gate knows the person's face; `fileId` where it came as a photo. */
  hasFace: boolean
  fileId?: string
  isFrozen: boolean
  /** Deleted, but the gate still lets the person in. */
  isRemoving?: boolean
  empId: string
  createTime: number
}

export type StoredPassage = Omit<Passage, 'personImage'> & { guardId: string; passId?: string }
export type StoredAlarm = GuardAlarm & { guardId: string }
