import { HouseType } from '@/areas/houses/codes'
import type { HouseView } from '@/areas/houses/api/view'
import type { Query } from '@/core/navigation'
import { isCentralized, isOwnParent } from '@/areas/houses/rules/identity'
import type { HouseSection } from '@/areas/houses/rules/sections'

/** The form that changes a part of what is known of a house. */
export interface InfoEdit {
  route: string
  query: Query
}

/** One form edits all; the number picks the part of it that is shown. */
const parts: Partial<Record<HouseSection, number | ''>> = { room: '', house: '', filing: 1, accounts: 2, other: 3 }

function formOf(house: HouseView): string {
  if (isCentralized(house)) return 'pages/houseExd/index/single-edit-room'
  if (house.houseType === HouseType.whole) return 'pages/houseExd/index/whole-edit'
  return isOwnParent(house) ? 'pages/houseExd/index/share-edit-house' : 'pages/houseExd/index/share-edit-room'
}

/** Nothing for the sections that are changed in place or not at all. */
export function infoEdit(section: HouseSection, house: HouseView, moduleMark: string): InfoEdit | undefined {
  const { id, housePid, fullAddress, buildingProjectId, roomTypeId } = house
  const editType = parts[section]
  if (editType !== undefined) return { route: formOf(house), query: { housePid, houseId: id, editType } }
  switch (section) {
    case 'rent':
      return { route: 'pages/houseExd/index/rentAllocationEdit', query: { moduleMark, houseId: id } }
    case 'property':
      return { route: 'pages/houseExd/index/editPropertyInfo', query: { houseId: id } }
    case 'more':
      return { route: 'pages/houseExd/desc-edit', query: { houseId: id } }
    case 'inspector':
      return { route: 'pages/houseInspection/inspectorEdit', query: { bizType: 1, housePid } }
    case 'roomType':
      return {
        route: 'pages/house/addhouse/single-model',
        query: { id: buildingProjectId, housePid, fullAddress, edit: roomTypeId, houseInfoFul: 'houseInfoFul' },
      }
    default:
      return undefined
  }
}
