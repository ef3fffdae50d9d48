import { post, type ById, type IdName, type Page, type PageQuery } from '@/core/endpoint'
import type { Audit } from '@/areas/approvals/api'
import type { HouseOrRoom } from '@/areas/houses/api/records'
import type { ContractModel } from '@/areas/tenantContracts/codes'
import type { AppointmentStatus, CheckInStatus } from './codes'

export interface CheckInEntry extends Audit {
  id: string
  houseId: string
  housePid: string
  fullAddress: string
  roomName: string
  name: string
  phone: string
  gender: number
  status: CheckInStatus
  statusName: string
  beginTime: number
  endTime?: number
  actualEndTime?: number
  modelType?: ContractModel
  contractId?: string
  renterContract?: { id: string; name: string; phone: string; beginTime: number; endTime: number }
  periodMonth: number
  deduction: number
  quiteIsSyncTenant?: number
  quiteSignFlag?: number
}

export const listCheckIns = post<PageQuery & Partial<HouseOrRoom>, Page<CheckInEntry>>('/app2b/house_check_in/list')
export const listCheckedInByHouseId = post<ById, IdName[]>('/app2b/house/list_checked_in_by_house_id')
export const listCheckInPersonsByHouse = post<ById, (IdName & { phone: string })[]>(
  '/app2b/house_check_in_person/get_list_by_house_id',
)

/** Somebody who wants to move in at a given time. */
export interface CheckInApply {
  id: string
  status: AppointmentStatus
  gender: number
  applyName: string
  applyPhone: string
  beginTime: number
  endTime: number
  fullAddress: string
}

export const checkInApplyList = post<PageQuery & { houseId: string }, Page<CheckInApply>>(
  '/app2b/check_in_pre_apply/list',
)
