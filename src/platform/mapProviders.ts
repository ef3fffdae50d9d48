import { buildSettings, settings } from '@/core/settings'
import type { Position } from './location'
import { fetchWithin } from './network'

/** What the map knows of a position; a part that it doesn't know is empty. */
export interface MapAddress {
  city: string
  district: string
  businessArea: string
  /** As one would describe the place to a visitor. */
  address: string
  /** From the province down to the house number. */
  fullAddress: string
}

export interface SuggestedPlace extends Position {
  id: string
  name: string
  address: string
}

export interface SuggestionScope {
  /** Only places in this city; the whole country without it. */
  city?: string
  near?: Position
  /** Homes and other addresses come before shops and sights. */
  addressesFirst?: boolean
}

/** The web services of a map's provider. Both throw when the service refuses. */
interface MapProvider {
  key(): string
  reverse(position: Position): Promise<MapAddress>
  suggest(keyword: string, scope: SuggestionScope): Promise<SuggestedPlace[]>
}

async function ask<Reply>(url: string, query: Record<string, string | number | boolean | undefined>): Promise<Reply> {
  const given = Object.entries(query).flatMap(([name, value]) => (value === undefined ? [] : [[name, String(value)]]))
  const response = await fetchWithin(10_000, `${url}?${new URLSearchParams(given)}`)
  if (!response.ok) throw new Error(`The map answered ${response.status}`)
  return (await response.json()) as Reply
}

interface TencentReply {
  status?: number
  message?: string
  result: {
    address?: string
    formatted_addresses?: { recommend?: string }
    address_component?: { city?: string; district?: string }
    address_reference?: { business_area?: { title?: string } }
  }
  data?: { id?: string; title: string; address?: string; location?: Position }[]
}

async function askTencent(path: string, query: Record<string, string | number | undefined>, failure: string) {
  const url = buildSettings.mapServiceUrl + path
  const reply = await ask<TencentReply>(url, { ...query, key: tencent.key(), output: 'json' })
  if (reply.status !== 0) throw new Error(reply.message || failure)
  return reply
}

const tencent: MapProvider = {
  key: () => settings.mapServiceKey,
  async reverse({ lat, lng }) {
    const { result } = await askTencent('/ws/geocoder/v1/', { location: `${lat},${lng}` }, '腾讯地图逆地址解析失败')
    return {
      city: result.address_component?.city ?? '',
      district: result.address_component?.district ?? '',
      businessArea: result.address_reference?.business_area?.title ?? '',
      address: result.formatted_addresses?.recommend || (result.address ?? ''),
      fullAddress: result.address ?? '',
    }
  },
  async suggest(keyword, { city, near, addressesFirst }) {
    const query = {
      keyword,
      region: city || '全国',
      region_fix: city ? 1 : 0,
      policy: addressesFirst ? 1 : 0,
      page_size: 10,
      page_index: 1,
      get_subpois: 0,
      location: near && `${near.lat},${near.lng}`,
    }
    const { data = [] } = await askTencent('/ws/place/v1/suggestion', query, '腾讯地图关键词提示失败')
    return data.flatMap(({ title, id = title, address = '', location }) =>
      location?.lat ? [{ id, name: title, address, lat: location.lat, lng: location.lng }] : [],
    )
  },
}

/** This service sends an empty list in the place of a text that it doesn't know. */
type GaodeText = string | [] | undefined
const textOf = (value: GaodeText) => (typeof value === 'string' ? value : '')

interface GaodeReply {
  status?: string
  info?: string
  regeocode: {
    formatted_address: GaodeText
    addressComponent: Record<'province' | 'city' | 'district', GaodeText> & { businessAreas?: { name?: string }[] }
  }
  tips?: Record<'id' | 'name' | 'address' | 'location', GaodeText>[]
}

async function askGaode(path: string, query: Record<string, string | boolean | undefined>) {
  const reply = await ask<GaodeReply>(buildSettings.gaodeServiceUrl + path, { ...query, key: gaode.key() })
  if (reply.status !== '1') throw new Error(reply.info)
  return reply
}

/** Longitude first, and no more than six decimals. */
const toGaode = ({ lat, lng }: Position) => `${lng.toFixed(6)},${lat.toFixed(6)}`

const gaode: MapProvider = {
  key: () => settings.mapKey,
  async reverse(position) {
    const { regeocode } = await askGaode('/v3/geocode/regeo', { location: toGaode(position), extensions: 'all' })
    const { province, city, district, businessAreas } = regeocode.addressComponent
    return {
      // Shanghai and the other municipalities are named as provinces only.
      city: textOf(city) || textOf(province),
      district: textOf(district),
      businessArea: businessAreas?.[0]?.name ?? '',
      address: textOf(regeocode.formatted_address),
      fullAddress: textOf(regeocode.formatted_address),
    }
  },
  async suggest(keywords, { city, near }) {
    const query = { keywords, city, citylimit: !!city, location: near && toGaode(near) }
    const { tips = [] } = await askGaode('/v3/assistant/inputtips', query)
    return tips.flatMap(tip => {
      const [lng, lat] = textOf(tip.location).split(',').map(Number)
      const name = textOf(tip.name)
      return lat && lng ? [{ id: textOf(tip.id) || name, name, address: textOf(tip.address), lat, lng }] : []
    })
  },
}

export const mapProviders = { TENCENT: tencent, GAODE: gaode }
