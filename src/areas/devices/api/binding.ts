export interface BindResult {
  deviceId: string
  isSuccess: boolean
  /** A `BindFailure`. */
  failType?: number
  message?: string
}

export interface BatchResult {
  successTotal: number
  failTotal: number
  failHouseIdList: string[]
}

/** Devices stand under the key of their vendor, in that vendor's fields: see `areas/binding/rules`. */
export interface BindRequest {
  brand: number
  /** Missing for a device without a vendor. */
  authAccountId?: string
  [key: string]: unknown
}

export interface HouseInfo {
  houseId?: string
  /** The room and the house as the vendor numbers them. */
  deviceHouseId?: string | number
  deviceHousePid?: string | number
  /** A place that is no house of the company's. */
  fullAddress?: string
  virtualAddress?: boolean
}

export interface SingleBinding extends BindRequest {
  houseInfo: HouseInfo
}
