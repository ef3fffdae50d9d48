import { HouseType, InventoryLayout } from '../codes'
import { openPlace, placeAt, type Place } from '@/core/navigation'
import { isCentralized } from '../rules/identity'
import type { HouseDetailOptions } from '../screens'

type DetailRoute = `pages/house/index/${'whole' | 'share-detail' | 'single-detail' | 'single-public-detail'}`

/** The one table of house details: a house let whole, a shared house or its room, a centralized room, and the public areas. */
const details: Record<number, DetailRoute> = {
  [HouseType.whole]: 'pages/house/index/whole',
  [HouseType.shared]: 'pages/house/index/share-detail',
  [HouseType.centralized]: 'pages/house/index/single-detail',
  [HouseType.projectArea]: 'pages/house/index/single-public-detail',
  [HouseType.buildingArea]: 'pages/house/index/single-public-detail',
  [HouseType.floorArea]: 'pages/house/index/single-public-detail',
}

/** Where the house, room or public area with this id is shown; undefined for a kind that has no detail. */
export function placeOfHouse(houseId: string, houseType: number, more: HouseDetailOptions = {}): Place | undefined {
  const route = details[houseType]
  if (!route) return undefined
  return placeAt(route, {
    houseId,
    ...(isCentralized({ houseType }) ? {} : { pageType: InventoryLayout.byCommunity }),
    ...more,
  })
}

/** Opens what was tapped; the promise ends when the user is back. `tabIndex` in `more` names the tab to open on. */
export async function openHouseDetail(
  { houseId, houseType }: { houseId: string; houseType: number },
  more?: HouseDetailOptions,
): Promise<void> {
  const place = placeOfHouse(houseId, houseType, more)
  if (place) await openPlace(place)
}
