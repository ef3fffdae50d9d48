import { HouseType } from '@/areas/houses/codes'
import type { HouseView } from '@/areas/houses/api/view'
import type { HouseFormInput } from '@/areas/houses/screens'
import { InspectorOf } from '@/areas/inspections/codes'
import { open } from '@/core/navigation'
import { isCentralized, isOwnParent } from '@/areas/houses/rules/identity'
import type { HouseSection } from '@/areas/houses/rules/sections'

/** Opens the form that changes a part of what is known of a house. */
export type InfoEdit = (input: HouseFormInput) => Promise<unknown>

/** One form edits all; the number picks the part of it that is shown. */
const parts: Partial<Record<HouseSection, number | ''>> = { room: '', house: '', filing: 1, accounts: 2, other: 3 }

function formOf(house: HouseView) {
  if (isCentralized(house)) return 'pages/houseExd/index/single-edit-room'
  if (house.houseType === HouseType.whole) return 'pages/houseExd/index/whole-edit'
  return isOwnParent(house) ? 'pages/houseExd/index/share-edit-house' : 'pages/houseExd/index/share-edit-room'
}

/** Nothing for the sections that are changed in place or not at all. */
export function infoEdit(section: HouseSection, house: HouseView, moduleMark: string): InfoEdit | undefined {
  const { id, housePid, fullAddress, buildingProjectId, roomTypeId } = house
  const editType = parts[section]
  if (editType !== undefined) return input => open(formOf(house), { housePid, houseId: id, editType }, input)
  switch (section) {
    case 'rent':
      return input => open('pages/houseExd/index/rentAllocationEdit', { moduleMark, houseId: id }, input)
    case 'property':
      return input => open('pages/houseExd/index/editPropertyInfo', { houseId: id }, input)
    case 'more':
      return input => open('pages/houseExd/desc-edit', { houseId: id }, input)
    case 'inspector':
      return () =>
        open('pages/houseInspection/inspectorEdit', { bizType: InspectorOf.house, id: housePid }, house.inspectorList)
    case 'roomType':
      return input =>
        open(
          'pages/house/addhouse/single-model',
          { id: buildingProjectId, housePid, fullAddress, edit: roomTypeId, houseInfoFul: 'houseInfoFul' },
          input,
        )
    default:
      return undefined
  }
}
