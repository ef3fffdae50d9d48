import { cleanQuery, open, type Place, type Query } from '@/core/navigation'

/** The one table of house details: a house let whole, a shared house or its room, a centralized room, and the public areas. */
const details: Record<number, string> = {
  1: 'pages/house/index/whole',
  2: 'pages/house/index/share-detail',
  3: 'pages/house/index/single-detail',
  5: 'pages/house/index/single-public-detail',
  6: 'pages/house/index/single-public-detail',
  7: 'pages/house/index/single-public-detail',
}
const inCommunities = [1, 2]

/** Where the house, room or public area with this id is shown; undefined for a kind that has no detail. */
export function placeOfHouse(houseId: string, houseType: number, more: Query = {}): Place | undefined {
  const route = details[houseType]
  if (!route) return undefined
  return {
    route,
    query: cleanQuery({ houseId, ...(inCommunities.includes(houseType) ? { pageType: 1 } : {}), ...more }),
  }
}

/** Opens what was tapped; the promise ends when the user is back. `tabIndex` in `more` names the tab to open on. */
export async function openHouseDetail(
  { houseId, houseType }: { houseId: string; houseType: number },
  more?: Query,
): Promise<void> {
  const place = placeOfHouse(houseId, houseType, more)
  if (place) await open(place.route, place.query)
}
