import { locationCity, type City } from '@/core/api/regions'
import { okReply } from '@/core/request'
import type { Position } from '@/platform/location'
import { reverseGeocode } from '@/platform/map'

export const LOCATION_REFUSED = '检测到您没打开获取定位功能权限,请去设置打开定位权限'
export const CITY_UNKNOWN = '未能确定所在城市，请手动选择'
export const CITY_CLOSED = '您所处的城市未开放，请联系管理员开放'

/** The platform's city that a position lies in, with that position in the place of its middle. */
export async function cityAt(position: Position): Promise<City | undefined> {
  const address = await reverseGeocode(position)
  if (!address.ok || !address.value.city) return undefined
  const city = (await okReply(locationCity({ name: address.value.city })))?.data
  return city && { ...city, ...position }
}
