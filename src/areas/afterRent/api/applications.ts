import type { QuitPayee } from '@/areas/people/rules/payee'
import { change, post, type ById, type Page, type PageQuery } from '@/core/endpoint'
import type { RoomApply } from './ofHouse'

export interface AfterRentApply extends RoomApply, QuitPayee {
  /** 0 while a passed one hasn't been carried out. */
  processingStatus: number
  houseId: string
  houseType: number
  /** The house that is lived in now. */
  houseAddress: string
  deptId: string
  tenantId: string
  checkInId?: string
  recordList: { recordType: number; createTime: number; name: string; comment?: string }[]
}

export interface ApplyListQuery extends PageQuery {
  id?: string
  status?: number | string
  houseType?: number | null
  createTimeBegin?: string | number
  createTimeEnd?: string | number
  completeTimeBegin?: string | number
  completeTimeEnd?: string | number
  fuzzyKeyword?: string
}

const endpointsOf = (family: string) => ({
  list: post<ApplyListQuery, Page<AfterRentApply>>(`/app2b/${family}/list`),
  view: post<ById, AfterRentApply>(`/app2b/${family}/view`),
  pass: change<ById>(`/app2b/${family}/pass`),
  reject: change<ById & { rejectReason: string }>(`/app2b/${family}/reject`),
  invalidate: change<ById & { invalidReason?: string }>(`/app2b/${family}/invalidate`),
  remove: change<ById>(`/app2b/${family}/delete`),
})

export const applyEndpoints = {
  quit: endpointsOf('room_quit_apply'),
  change: endpointsOf('room_change_apply'),
  extend: endpointsOf('room_extend_apply'),
}

export const preHandleRoomQuitApply = post<
  ById,
  { isAllowOperation: number; notAllowReason?: string; contractId?: string; checkInId?: string; beginTime?: number }
>('/app2b/room_quit_apply/pre_handle', { fresh: true })
