import { post } from '@/core/endpoint'
import type { ValveStatus } from '@/areas/devices/codes'
import type { WaterKind } from '../codes'

/** A house or room with the electric meter that it has. */
export interface HouseElectricMeter {
  houseId: string
  name: string
  roomName: string
  electricMeterId?: string
  valveStatus?: ValveStatus
}

/** Which room it is stands in the house's record. */
export interface HouseWaterMeter {
  houseId: string
  meterType: WaterKind
  /** Empty where there is none. */
  waterMeterId: string
  valveStatus?: ValveStatus
}

export const listHouseElectricMeters = post<{ idList: string[] }, HouseElectricMeter[]>(
  '/app2b/sd/electric_meter/list_house_electric_meter_simple',
)
export const listHouseWaterMeters = post<{ houseIdList: string[]; meterType: WaterKind }, HouseWaterMeter[]>(
  '/app2b/sd/water_meter/list_house_water_meter_simple',
)
