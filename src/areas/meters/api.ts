import { apiPost } from '@/core/request'

/** A house or room with the electric meter that it has. */
export interface HouseElectricMeter {
  houseId: string
  /** "公区" for a public area. */
  name: string
  roomName: string
  houseStatus: number
  electricMeterId?: string
  /** 2: cut off. */
  valveStatus?: number
  onlineStatus?: number
  /** Kilowatt hours on the meter. */
  reading?: number
}

export interface HouseWaterMeter {
  houseId: string
  roomName: string
  houseStatus: number
  /** 1 cold, 2 hot, 3 reclaimed. */
  meterType: number
  /** Empty where there is none. */
  waterMeterId: string
  valveStatus?: number
  onlineStatus?: number
  /** Cubic metres on the meter. */
  reading?: number
}

export const listHouseElectricMeters = (idList: string[]) =>
  apiPost<HouseElectricMeter[]>('/app2b/sd/electric_meter/list_house_electric_meter_simple', { idList })
export const listHouseWaterMeters = (query: { houseIdList: string[]; meterType: 1 | 2 | 3 }) =>
  apiPost<HouseWaterMeter[]>('/app2b/sd/water_meter/list_house_water_meter_simple', query)
