import { loadFieldConfig } from '@/components/configured/useFieldConfig'
import { picturesThenVideo } from '@/components/media/files'
import { listEnableDictByPids } from '@/core/api/dictionaries'
import type { FileRecord } from '@/core/api/files'
import { withEmptied } from '@/core/copy'
import { dictionary } from '@/core/dictionaries'
import { isOk, okReply, type Envelope } from '@/core/request'
import { hasMark, session } from '@/core/session'
import { getPropertyInfo, getWholeHouseData, houseShareView, houseShareViewRoom, listHouseLable } from '../api/houses'
import { houseCentralizedRoomView } from '../api/projects'
import type { HouseView, PropertyInfo } from '../api/view'
import { HouseType } from '../codes'
import { houseFieldDefaults, moduleMarkOf, type HouseFields, type RoomChoices } from '../rules/fields'
import { wholeHouseId } from '../rules/identity'
import { editableOf } from '../rules/convert'
import {
  blankProperty,
  blankStaff,
  removedIds,
  type Door,
  type Property,
  type Space,
  type Staff,
} from '../rules/records'
import { houseMark } from '../rules/rights'
import { floorText } from '../rules/roomNumbers'
import { isTheirs } from './ownership'

// What the house forms need before they can be filled in.

export async function loadHouseFields(
  houseType: number,
  deptId = session.employee.value?.deptId ?? '',
): Promise<HouseFields> {
  return (await loadFieldConfig(moduleMarkOf(houseType), deptId, houseFieldDefaults)).fieldsObj
}

export async function loadRoomChoices(): Promise<RoomChoices> {
  const reply = await okReply(listEnableDictByPids({ idList: [dictionary.houseTag, dictionary.roomLevel] }))
  const entriesOf = (wanted: string) => reply?.data?.find(({ pid }) => pid === wanted)?.eleList ?? []
  return { tags: entriesOf(dictionary.houseTag), levels: entriesOf(dictionary.roomLevel) }
}

export const askHouseLabels = async () => (await okReply(listHouseLable()))?.data

/** Whoever enters a house looks after it, until they name somebody else. */
export function ownStaff(): Staff {
  const {
    deptId,
    deptName,
    empId: maintainerId,
    name: maintainerName,
  } = session.employee.value ?? { empId: '', name: '', ...blankStaff() }
  return { deptId, deptName, maintainerId, maintainerName }
}

export function viewHouse(houseId: string, houseType: number): Promise<Envelope<HouseView>> {
  const view = { [HouseType.whole]: getWholeHouseData, [HouseType.shared]: houseShareViewRoom }[houseType]
  return (view ?? houseCentralizedRoomView)({ houseId })
}

export interface HouseToEdit {
  house: HouseView
  fields: HouseFields
  /** Only where it was asked for and the user may see it. */
  property?: PropertyInfo & { id?: string }
}

/** A saved house as it is now, with its department's settings. Of a shared one `asWhole` gives what all rooms share. */
export async function loadHouseToEdit(
  houseId: string,
  houseType: number,
  { withProperty = false, asWhole = false } = {},
): Promise<Envelope<HouseToEdit>> {
  const isSharedHouse = asWhole && houseType === HouseType.shared
  const { data: house, ...reply } = await (isSharedHouse
    ? houseShareView({ housePid: houseId })
    : viewHouse(houseId, houseType))
  if (!isOk(reply) || !house) return reply
  const [fields, property] = await Promise.all([
    loadHouseFields(houseType, house.deptId),
    withProperty && hasMark(houseMark('property', { houseType }))
      ? getPropertyInfo({ id: wholeHouseId(house) })
      : undefined,
  ])
  if (property && !isOk(property)) return { ...property, data: undefined }
  // A house may have no such record yet.
  return { ...reply, data: { house, fields, property: property && (property.data ?? {}) } }
}

/**
 * A house's form as it is sent: whole, also where it showed one section, since the gateway takes what is missing for
 * empty. Of a property that the user may not see, what came with the house goes back.
 */
export function sentHouse<Form extends Property & Pick<Space, 'propertyFees'> & Pick<Door, 'currentFloor'>>(
  form: Form,
  { house, property }: HouseToEdit,
): Omit<Form, keyof Property> {
  const known = Object.entries(form).filter(([key]) => property || !(key in blankProperty()) || key in house)
  const { currentFloor } = house
  return {
    ...withEmptied(Object.fromEntries(known) as Omit<Form, keyof Property>, { ...editableOf(house), ...property }),
    // "B1" is how people write it: a floor that nobody has changed goes back as its number.
    ...(currentFloor < 0 && form.currentFloor === floorText(currentFloor) && { currentFloor: String(currentFloor) }),
    propertyFees: form.propertyFees ?? 0,
    rmPropertyPicIdList: removedIds(property?.propertyPicList, form.propertyPicList),
  }
}

/** What the edit of a project says of its pictures. Unlike elsewhere, the video goes last. */
export const changedMedia = (loaded: readonly FileRecord[], current: readonly FileRecord[]) => ({
  rmPicVideoIdList: removedIds(loaded, current),
  picVideoList: picturesThenVideo(current),
})

/** Whether the user has the right to change houses of this kind, and this one is among theirs. */
export const mayChangeHouse = async (house: HouseView): Promise<boolean> =>
  hasMark(houseMark('edit', house)) && isTheirs(house)
