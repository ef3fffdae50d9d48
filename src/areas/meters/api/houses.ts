import { post } from '@/core/endpoint'
import type { ValveStatus } from '@/areas/devices/codes'
import type { WaterKind } from '../codes'

/** A house or room with the electric meter that it has. */
export interface HouseElectricMeter {
  houseId: string
  /** "公区" for a public area. */
  name: string
  roomName: string
  houseStatus: number
  electricMeterId?: string
  valveStatus?: ValveStatus
  onlineStatus?: number
}

export interface HouseWaterMeter {
  houseId: string
  roomName: string
  houseStatus: number
  meterType: WaterKind
  /** Empty where there is none. */
  waterMeterId: string
  valveStatus?: ValveStatus
  onlineStatus?: number
}

export const listHouseElectricMeters = post<{ idList: string[] }, HouseElectricMeter[]>(
  '/app2b/sd/electric_meter/list_house_electric_meter_simple',
)
export const listHouseWaterMeters = post<{ houseIdList: string[]; meterType: WaterKind }, HouseWaterMeter[]>(
  '/app2b/sd/water_meter/list_house_water_meter_simple',
)
