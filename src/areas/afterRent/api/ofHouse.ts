import { post, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { HouseOrRoom } from '@/areas/houses/api/records'
import type { ApplyStatus } from '../codes'

/** What a tenant has applied for. */
export interface RoomApply {
  id: string
  name: string
  phone: string
  roomName: string
  status: ApplyStatus
  statusName: string
  createTime: Stamp
  contractId: string
  /** Where to, of a change. */
  fullAddress?: string
  /** When, of a quit. */
  quitTime?: Stamp
  /** How much longer, of an extension. */
  renewalPeriod?: string
  /** When, of a sublet. */
  subletTime?: Stamp
}

export type ApplyQuery = PageQuery & HouseOrRoom

export const roomChangeApplyList = post<ApplyQuery, Page<RoomApply>>('/app2b/house/room_change_apply_list')
export const roomQuitApplyList = post<ApplyQuery, Page<RoomApply>>('/app2b/house/room_quit_apply_list')
export const roomExtendApplyList = post<ApplyQuery, Page<RoomApply>>('/app2b/house/room_extend_apply_list')
