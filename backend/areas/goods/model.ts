import type { GoodsDetails } from '@/areas/goods/api'
import { Table } from '../../table'

export interface Warehouse {
  id: string
  tenantId: string
  name: string
}

/** A room or public area, or a warehouse; scrap lies apart from what can be given out. */
export type GoodsPlace =
  | { roomId: string; warehouseId?: undefined; isScrap?: undefined }
  | { warehouseId: string; roomId?: undefined; isScrap?: true }

export interface GoodsEvent {
  id: string
  content: string
  createTime: number
  empId: string
}

/** Equal pieces in one place. A record without pieces is removed. */
export interface GoodsRecord {
  id: string
  tenantId: string
  details: GoodsDetails
  quantity: number
  place: GoodsPlace
  createTime: number
  history: GoodsEvent[]
}

export const createGoodsData = () => ({
  warehouses: new Table<Warehouse, 'tenant'>({ tenant: warehouse => warehouse.tenantId }),
  records: new Table<GoodsRecord, 'place'>({ place: ({ place }) => place.roomId ?? place.warehouseId }),
})

export type GoodsData = ReturnType<typeof createGoodsData>
