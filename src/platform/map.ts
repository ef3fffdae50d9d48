import { settings } from '@/core/settings'
import { openUrl } from './app'
import type { Position } from './location'
import { mapProviders, type MapAddress, type SuggestedPlace, type SuggestionScope } from './mapProviders'
import { attempt, isPhone, phoneSystem, refused, type PlatformResult } from './result'

export type { MapAddress, SuggestedPlace }

/** Undefined where no place has such a position. Records may bring their degrees as texts. */
function positionIn(record: Position): Position | undefined {
  const [lat, lng] = [parseFloat(String(record.lat)), parseFloat(String(record.lng))]
  return Math.abs(lat) <= 90 && Math.abs(lng) <= 180 ? { lat, lng } : undefined
}

/** The address that belongs to a position. Without the provider's key it is "unavailable". */
export async function reverseGeocode(record: Position): Promise<PlatformResult<MapAddress>> {
  const provider = mapProviders[settings.mapType]
  const position = positionIn(record)
  if (!provider.key() || !position) return refused('unavailable')
  return attempt(() => provider.reverse(position))
}

/** Places whose names fit the keyword, the best first. */
export async function suggestPlaces(
  keyword: string,
  scope: SuggestionScope = {},
  mapType = settings.mapType,
): Promise<PlatformResult<SuggestedPlace[]>> {
  const provider = mapProviders[mapType]
  const text = keyword.trim()
  if (!provider.key() || !text || (scope.near && !positionIn(scope.near))) return refused('unavailable')
  return attempt(() => provider.suggest(text, scope))
}

/** Shows a place in the phone's map app, from where one can be led there; browsers open the map's web page. */
export function openMap(place: Position & { fullAddress: string }): Promise<PlatformResult> {
  const position = positionIn(place)
  if (!position) return Promise.resolve(refused('unavailable'))
  const { lat, lng } = position
  const name = encodeURIComponent(place.fullAddress)
  if (isPhone && phoneSystem === 'android') return openUrl(`geo:${lat},${lng}?q=${lat},${lng}(${name})`)
  if (isPhone) return openUrl(`maps://?ll=${lat},${lng}&q=${name}`)
  return openUrl(`https://apis.map.qq.com/uri/v1/marker?marker=coord:${lat},${lng};title:${name}&referer=app`)
}
