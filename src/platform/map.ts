import { settings } from '@/core/settings'
import { openUrl } from './app'
import type { Position } from './location'
import { mapProviders, type MapAddress, type SuggestedPlace, type SuggestionScope } from './mapProviders'
import { attempt, isPhone, phoneSystem, refused, type PlatformResult } from './result'

export type { MapAddress, SuggestedPlace }

const isPosition = ({ lat, lng }: Position) =>
  Number.isFinite(lat) && Number.isFinite(lng) && Math.abs(lat) <= 90 && Math.abs(lng) <= 180

/** The address that belongs to a position. Without the provider's key it is "unavailable". */
export async function reverseGeocode(position: Position): Promise<PlatformResult<MapAddress>> {
  const provider = mapProviders[settings.mapType]
  if (!provider.key() || !isPosition(position)) return refused('unavailable')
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
  if (!provider.key() || !text || (scope.near && !isPosition(scope.near))) return refused('unavailable')
  return attempt(() => provider.suggest(text, scope))
}

/** Shows a place in the phone's map app, from where one can be led there; browsers open the map's web page. */
export function openMap({ lat, lng, fullAddress }: Position & { fullAddress: string }): Promise<PlatformResult> {
  if (!isPosition({ lat, lng })) return Promise.resolve(refused('unavailable'))
  const name = encodeURIComponent(fullAddress)
  if (isPhone && phoneSystem === 'android') return openUrl(`geo:${lat},${lng}?q=${lat},${lng}(${name})`)
  if (isPhone) return openUrl(`maps://?ll=${lat},${lng}&q=${name}`)
  return openUrl(`https://apis.map.qq.com/uri/v1/marker?marker=coord:${lat},${lng};title:${name}&referer=app`)
}
