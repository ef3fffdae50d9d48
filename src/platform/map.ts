import { buildSettings, settings } from '@/core/settings'
import { openUrl } from './app'
import { attempt, isPhone, phoneSystem, refused, type PlatformResult } from './result'

export interface Position {
  lat: number
  lng: number
}

/** What the map knows of a position. */
export interface MapAddress {
  address: string
  formatted_addresses?: { recommend?: string }
  address_component?: { city?: string; district?: string }
  address_reference?: { business_area?: { title?: string } }
}

export interface MapPlace {
  title: string
  location: Position
}

interface MapReply {
  status?: number
  message?: string
}

const isPosition = ({ lat, lng }: Position) =>
  Number.isFinite(lat) && Number.isFinite(lng) && Math.abs(lat) <= 90 && Math.abs(lng) <= 180

async function ask<Reply extends MapReply>(path: string, query: Record<string, string | number>): Promise<Reply> {
  const search = new URLSearchParams(Object.entries(query).map(([name, value]) => [name, String(value)]))
  const response = await fetch(`${buildSettings.mapServiceUrl}${path}?${search}`)
  const reply = (await response.json()) as Reply
  if (!response.ok || reply.status !== 0) throw new Error(reply.message ?? `The map answered ${response.status}`)
  return reply
}

/** The map's web service needs a key and its own provider. */
const canAsk = () => settings.mapType === 'TENCENT' && settings.mapServiceKey !== ''

/** The address that belongs to a position. */
export async function reverseGeocode(position: Position): Promise<PlatformResult<MapAddress>> {
  if (!canAsk() || !isPosition(position)) return refused('unavailable')
  const { lat, lng } = position
  return attempt(async () => {
    const query = { location: `${lat},${lng}`, key: settings.mapServiceKey, output: 'json' }
    return (await ask<MapReply & { result: MapAddress }>('/ws/geocoder/v1/', query)).result
  })
}

/** Places whose names fit the keyword, in one city or everywhere. */
export async function suggestPlaces(keyword: string, region = '全国'): Promise<PlatformResult<MapPlace[]>> {
  const text = keyword.trim()
  if (!canAsk() || !text) return refused('unavailable')
  return attempt(async () => {
    const query = {
      keyword: text,
      region,
      region_fix: 0,
      policy: 0,
      page_size: 10,
      page_index: 1,
      get_subpois: 0,
      output: 'json',
      key: settings.mapServiceKey,
    }
    return (await ask<MapReply & { data?: MapPlace[] }>('/ws/place/v1/suggestion', query)).data ?? []
  })
}

/** Shows a place in the phone's map app, from where one can be led there; browsers open the map's web page. */
export function openMap({ lat, lng, fullAddress }: Position & { fullAddress: string }): Promise<PlatformResult> {
  if (!isPosition({ lat, lng })) return Promise.resolve(refused('unavailable'))
  const name = encodeURIComponent(fullAddress)
  if (isPhone && phoneSystem === 'android') return openUrl(`geo:${lat},${lng}?q=${lat},${lng}(${name})`)
  if (isPhone) return openUrl(`maps://?ll=${lat},${lng}&q=${name}`)
  return openUrl(`${buildSettings.mapServiceUrl}/uri/v1/marker?marker=coord:${lat},${lng};title:${name}&referer=app`)
}
