/*
 * Fetches the cleaning, delivery, repair and general orders of a house or room in pages; the four
 * calls share one query and one row type and differ only in path.
 */
import { post, type Page, type PageQuery } from '@/core/endpoint'
import type { HouseOrRoom } from '@/areas/houses/api/records'
import type { OrderStatus } from './codes'

export interface WorkOrderEntry {
  id: string
  roomName: string
  applyName: string
  applyPhone: string
  status: OrderStatus
  statusName: string
  createTime: number
  visitDate?: number
  visitTimePart?: string
  /** Of a delivery. */
  expectCompleteDate?: number
}

/**
 * Partial lets a query without house or room compile, so the type won't catch a caller that leaves
 * it out.
 */
export type WorkOrderQuery = PageQuery & Partial<HouseOrRoom>

export const cleanlistForHouse = post<WorkOrderQuery, Page<WorkOrderEntry>>('/app2b/clean/list_for_house')
export const distributionlistForHouse = post<WorkOrderQuery, Page<WorkOrderEntry>>('/app2b/distribution/list_for_house')
export const repairlistForHouse = post<WorkOrderQuery, Page<WorkOrderEntry>>('/app2b/repair/list_for_house')
export const universallistForHouse = post<WorkOrderQuery, Page<WorkOrderEntry>>('/app2b/universal/list_for_house')
