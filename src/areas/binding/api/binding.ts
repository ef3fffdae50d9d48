import type { DeviceType } from '../codes'
import type { BatchResult, BindRequest, BindResult, SingleBinding } from '@/areas/devices/api/binding'
import type { DeviceSearch } from '@/areas/devices/rules/search'
import { batchBindDoorLocks, bindDoorLock } from '@/areas/locks/api/binding'
import { change, post, type Page, type PageQuery } from '@/core/endpoint'

export interface BindableHouse {
  houseId: string
  fullAddress: string
  /** What the lock of a house without a vendor begins with. */
  remark?: string
  /** 1 for a public area, and for what the rooms of a house share. */
  isPubArea?: number
  /** Of a house's main meter, where sub meters are bound: its record, and its id at the vendor. */
  electricMeterId?: string
  meterId?: string
  subMeterCount?: number
}

export interface BindableQuery extends DeviceSearch, PageQuery {
  deviceType: DeviceType
  /** The kind of water meter, under both its names. */
  meterType?: number
  waterMeterType?: number
  brand: number
  authAccountId: string
  xOpenClientId?: string
  /** Only these houses. */
  houseIdList?: readonly string[]
}

export const listUnboundHouses = post<BindableQuery, Page<BindableHouse>>('/app2b/house_pub/list_unbind_smart_device')
export const listMainMeters = post<BindableQuery, Page<BindableHouse>>(
  '/app2b/sd/electric_meter/list_main_electric_meter',
)

export const bindDevice = {
  lock: bindDoorLock,
  electric: change<SingleBinding, BindResult>('/app2b/sd/electric_meter/single_bind'),
  water: change<SingleBinding, BindResult>('/app2b/sd/water_meter/bind'),
}

export const batchBindDevices = {
  lock: batchBindDoorLocks,
  electric: change<BindRequest, BatchResult>('/app2b/sd/electric_meter/batch_bind'),
  water: change<BindRequest, BatchResult>('/app2b/sd/water_meter/batch_bind'),
}
