import { HouseType } from '@/areas/houses/codes'
import type { HouseView } from '@/areas/houses/api/view'
import { InspectorOf } from '@/areas/inspections/codes'
import { pick } from '@/core/copy'
import { open } from '@/core/navigation'
import { buildSettings } from '@/core/settings'
import { isCentralized, isOwnParent } from '@/areas/houses/rules/identity'
import type { HouseSection } from '@/areas/houses/rules/sections'

/** Opens the form that changes a part of what is known of a house. */
export type InfoEdit = () => Promise<unknown>

/** One form edits all; the number picks the part of it that is shown. */
const parts: Partial<Record<HouseSection, number | ''>> = { room: '', house: '', filing: 1, accounts: 2, other: 3 }

function formOf(house: HouseView) {
  if (isCentralized(house)) return 'pages/houseExd/index/single-edit-room'
  if (house.houseType === HouseType.whole) return 'pages/houseExd/index/whole-edit'
  return isOwnParent(house) ? 'pages/houseExd/index/share-edit-house' : 'pages/houseExd/index/share-edit-room'
}

/** Nothing for the sections that are changed in place or not at all. */
export function infoEdit(section: HouseSection, house: HouseView, moduleMark: string): InfoEdit | undefined {
  const { id: houseId, housePid, houseType, buildingProjectId = '', roomTypeId, deptId } = house
  const editType = parts[section]
  if (editType !== undefined) return () => open(formOf(house), { housePid, houseId, editType })
  switch (section) {
    case 'rent': {
      // Without a module the form also offers the unit of the rent.
      const offersMode = isCentralized(house) && buildSettings.offersPriceMode
      return () =>
        open('pages/houseExd/index/rentAllocationEdit', {
          houseId,
          houseType,
          moduleMark: offersMode ? undefined : moduleMark,
        })
    }
    case 'property':
      return () => open('pages/houseExd/index/editPropertyInfo', { houseId, houseType })
    case 'more':
      return () => open('pages/houseExd/desc-edit', { houseId, houseType })
    case 'inspector': {
      // The list may also name others than the regular inspector, who is the one to be replaced.
      const regular = pick(house, ['inspectorId', 'inspectorName', 'inspectorPhone'])
      const inspectors = regular.inspectorId ? [regular] : house.inspectorList
      return () => open('pages/houseInspection/inspectorEdit', { bizType: InspectorOf.house, id: housePid }, inspectors)
    }
    case 'roomType':
      return roomTypeId
        ? () => open('pages/house/addhouse/single-model', { id: buildingProjectId, edit: roomTypeId, deptId })
        : undefined
    default:
      return undefined
  }
}
