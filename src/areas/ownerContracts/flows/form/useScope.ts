import { computed } from 'vue'
import { listBuildingsForPicker, listFloorsForPicker, type ChosenBuilding } from '@/areas/houses/api/floors'
import { getPropertyInfo, type HouseEntry } from '@/areas/houses/api/houses'
import type { RoomPlace } from '@/areas/houses/api/records'
import { buildingName, nothingOf, toggleRoom } from '@/areas/houses/rules/buildingChoice'
import { isCentralized } from '@/areas/houses/rules/identity'
import { blankProperty } from '@/areas/houses/rules/records'
import { careOf, ownPlace } from '@/areas/people/flows/ownStaff'
import { turnTo } from '@/components/form/turnTo'
import { useLookup } from '@/components/form/useLookup'
import { takeChoice } from '@/components/pickers/takeChoice'
import { filledOf, update } from '@/core/copy'
import { isOk, okReply, type CallOptions } from '@/core/request'
import { verifyPeriodConflict } from '../../api/drafting'
import { HouseScope } from '../../codes'
import { NO_HOUSE, onlyHouseOf, roomsToWire } from '../../rules/form'
import type { DraftForm } from '../../rules/proposals'

const findBuilding = async (buildingInfoId: string) =>
  (await okReply(listBuildingsForPicker({ fuzzyKeyword: '', buildingInfoId, current: 1, size: 1 })))?.data?.records[0]

/** A contract tells which buildings it covers, and may leave out what they are called. */
export async function withName(choice: ChosenBuilding): Promise<ChosenBuilding> {
  const building = choice.address ? undefined : await findBuilding(choice.buildingInfoId)
  return building ? { ...choice, address: buildingName(building) } : choice
}

/** What is on record of a house's certificate. Without it there is nothing to change, or somebody may not see it. */
async function askProperty(id: string, options: CallOptions) {
  const reply = await getPropertyInfo({ id }, { silent: true, ...options })
  return { ...reply, data: isOk(reply) ? { ...blankProperty(), ...filledOf(reply.data ?? {}) } : undefined }
}

/** The house or the rooms of a project that an owner's contract covers. `remadeId`: the contract that is made anew. */
export function useScope(form: DraftForm, remadeId?: string) {
  const certificate = useLookup(
    () => onlyHouseOf(form),
    (id, options) => (id ? askProperty(id, options) : undefined),
  )

  const coverage = () => {
    const { houseScopeType, houseId, buildingFloorRoomList, beginTime, endTime } = form
    const covered =
      houseScopeType === HouseScope.oneHouse
        ? { houseId }
        : { buildingFloorRoomList: roomsToWire(buildingFloorRoomList) }
    return { houseScopeType, ...covered, beginTime, endTime, id: remadeId }
  }
  const conflict = useLookup(
    () => JSON.stringify(coverage()),
    (_, options) =>
      form.endTime && (form.houseId || form.buildingFloorRoomList.length)
        ? verifyPeriodConflict(coverage(), options)
        : undefined,
  )

  /** Department and steward are those of the house, and no longer those of the one before. */
  function takeHouse(house: HouseEntry) {
    const { houseId, housePid, fullAddress } = house
    takeChoice(form, { houseId, fullAddress }, { housePid, ...(form.houseId && ownPlace()), ...careOf(house) })
  }

  const noHouses = () => ({ ...NO_HOUSE, buildingFloorRoomList: [], handover: undefined })

  return {
    hasConflict: computed(() => conflict.value?.data === 1),
    /** What the house's certificate says until somebody changes it. */
    property() {
      const info = certificate.value?.data
      return info && { info, originIds: info.propertyPicList.map(({ id }) => id) }
    },

    takeHouse,
    takeAddress(fullAddress: string) {
      if (fullAddress !== form.fullAddress) takeHouse({ ...NO_HOUSE, fullAddress })
    },
    switchScope(houseScopeType: HouseScope) {
      turnTo(form, form.houseScopeType, houseScopeType, noHouses())
      form.houseScopeType = houseScopeType
    },

    /** A centralized room is signed for as a part of its building. Where it isn't found there, staff choose it themselves. */
    async begin(house: RoomPlace) {
      takeHouse(house)
      if (!isCentralized(house)) return
      const { buildingInfoId = '', houseId, housePid } = house
      update(form, noHouses(), { houseScopeType: HouseScope.project })
      const [building, floors] = await Promise.all([
        findBuilding(buildingInfoId),
        okReply(listFloorsForPicker({ id: buildingInfoId })),
      ])
      const floorList = floors?.data?.floorList ?? []
      // A room that is let by parts is listed as a whole, and one that is let whole needn't name any other.
      const places = floorList.flatMap(floor => floor.roomList.map(room => ({ floor, room })))
      const place = places.find(({ room: { id } }) => id === houseId || id === housePid)
      if (building && place)
        form.buildingFloorRoomList = [toggleRoom(nothingOf(building), floorList, place.floor, place.room)]
    },
  }
}
