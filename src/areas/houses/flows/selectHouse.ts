import { lazy } from '@/components/common/lazy'
import { openPopup } from '@/components/overlay/dialogs'
import type { ChosenHouse, FoundHouse, HouseSearchOptions } from '../rules/houseSearch'

const SelectHouse = lazy(() => import('../components/SelectHouse.vue'))

/** Lets the user search for a house, a room or a contract, and brings the row; "add" when they took the way that `addTips` offers. */
export function selectHouse(
  options: HouseSearchOptions & { houseOnOff?: 1; addTips?: undefined },
): Promise<FoundHouse | undefined>
export function selectHouse(options: HouseSearchOptions & { addTips?: undefined }): Promise<ChosenHouse | undefined>
export function selectHouse(options: HouseSearchOptions): Promise<ChosenHouse | 'add' | undefined>
export function selectHouse(options: HouseSearchOptions): Promise<ChosenHouse | FoundHouse | 'add' | undefined> {
  return openPopup(SelectHouse, { options })
}
