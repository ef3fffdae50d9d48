import { reactive, shallowRef, toRef, watch } from 'vue'
import { HouseType } from '@/areas/houses/codes'
import { loadHouseFields, loadRoomChoices, ownStaff } from '@/areas/houses/flows/formData'
import { fillTexts, renewTexts } from '@/areas/houses/flows/listing'
import {
  automaticRoom,
  houseFieldDefaults,
  presetHouse,
  presetRoom,
  type RoomChoices,
} from '@/areas/houses/rules/fields'
import { blankCommunity, blankNewHouse, broadbandSecrets, type NewRoom } from '@/areas/houses/rules/records'
import { putBack } from '@/components/form/putBack'
import { useKeptDraft } from '@/components/form/useDraft'
import { useLeaveQuestion } from '@/components/form/useLeaveQuestion'
import { useSaveWaits } from '@/components/form/useSubmit'
import { useRecord } from '@/components/frame/useRecord'
import { copyOf, editsIn, update } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { toast } from '@/core/feedback'
import { isPrescribed } from '@/core/fieldConfig'
import { open } from '@/core/navigation'

const goodsOf = (places: readonly Pick<NewRoom, 'roomGoodsList'>[]) =>
  places.flatMap(({ roomGoodsList }) => roomGoodsList.flatMap(({ assetsList }) => assetsList))

/** A house that is being entered, with its rooms where it is shared. */
export function useNewHouse(isShared: boolean) {
  const fields = shallowRef(houseFieldDefaults)
  const house = reactive({ ...blankNewHouse(), ...ownStaff(), avaliableDate: getNowDay() })
  /** What was done on further screens; the form knows only what was typed into the house. */
  const further = reactive({ rooms: [] as NewRoom[], hasTypedRoom: false, hasMore: false })
  const rooms = toRef(further, 'rooms')
  const hasMore = toRef(further, 'hasMore')
  useLeaveQuestion(() => further.hasTypedRoom)
  /** A house never goes out with texts that are just being written. */
  const saveWaitsFor = useSaveWaits()

  const name = isShared ? 'newHouse/shared' : 'newHouse'
  const restoreHouse = useKeptDraft(name, house, { secrets: broadbandSecrets })
  const restoreFurther = useKeptDraft(`${name}/further`, further)
  let choices: RoomChoices = { tags: [], levels: [] }

  const settings = useRecord(
    async () => ({
      code: 200,
      data: await Promise.all([
        loadHouseFields(isShared ? HouseType.shared : HouseType.whole, house.deptId),
        loadRoomChoices(),
      ]),
    }),
    ([loadedFields, loadedChoices]) => {
      const isNew = !settings.data
      const formerRoom = nextRoom()
      fields.value = loadedFields
      choices = loadedChoices
      update(house, presetHouse(loadedFields, choices.tags))
      // Another department has other settings. What was typed into the rooms stays, as it does in the house.
      for (const room of rooms.value) {
        const renewed = nextRoom()
        putBack(renewed, formerRoom, room)
        update(room, renewed)
      }
      if (isNew) addRoomsUpToCount()
      restoreHouse()
      if (isNew) restoreFurther()
    },
  )

  // It may have its houses in one city alone. That is known once what was typed is back on top of its settings.
  watch(fields, ({ city }) => {
    const cityId = String(city?.default)
    if (house.cityId && isPrescribed(city) && house.cityId !== cityId) update(house, blankCommunity(), { cityId })
  })

  const namesBeside = (index?: number) =>
    rooms.value.filter((_, other) => other !== index).map(({ roomName }) => roomName)
  /** It has the house's code until it gets its own. */
  const nextRoom = (): NewRoom => ({
    ...presetRoom(fields.value, choices, namesBeside(), getNowDay()),
    checkCode: house.checkCode,
  })

  /** The count adds rooms and never takes one away: it may hold what the user has typed. */
  function addRoomsUpToCount() {
    while (isShared && rooms.value.length < house.room) {
      rooms.value.push({ ...nextRoom(), ...automaticRoom })
      saveWaitsFor(fillTexts(rooms.value.at(-1)!, basis(), fields.value.subRoom))
    }
  }
  // Not when the form opens: a draft may have fewer rooms than its layout.
  watch(
    () => settings.data && house.room,
    (_count, before) => before && addRoomsUpToCount(),
  )

  const basis = () => (isShared ? { communityId: house.communityId } : house)
  let namedCommunity = ''
  watch(
    () => house.communityId,
    () => {
      if (!house.communityId) return
      const listings = isShared ? rooms.value : [house]
      const wanted = isShared ? fields.value.subRoom : fields.value
      if (namedCommunity) saveWaitsFor(renewTexts(listings, basis(), { naming: isShared ? namedCommunity : '' }))
      else for (const listing of listings) saveWaitsFor(fillTexts(listing, basis(), wanted))
      namedCommunity = house.communityName
    },
  )
  // The title tells the layout as well.
  watch(
    () => [house.room, house.livingRoom, house.toilet].join(),
    () => !isShared && house.communityId && saveWaitsFor(renewTexts([house], basis(), { texts: ['title'] })),
  )

  /** Without an index a further room is added. */
  async function editRoom(index?: number) {
    const known = index === undefined ? undefined : rooms.value[index]
    const before = known ? copyOf(known) : nextRoom()
    const input = {
      room: before,
      fields: fields.value,
      communityId: house.communityId,
      otherNames: namesBeside(index),
      taken: goodsOf([house, ...rooms.value.filter(room => room !== known)]),
    }
    const room = await open('pages/house/addhouse/hezu-room', { type: known ? 'edit' : 'add' }, input)
    if (!room) return
    further.hasTypedRoom = true
    if (known) return update(known, editsIn(room, before))
    // Where the layout was set apart from the rooms, a living room may be let as one.
    if (house.room === rooms.value.length) toast(`户型已改为${++house.room}室`)
    rooms.value.push(room)
  }

  function removeRoom(index: number) {
    if (rooms.value.length > 1) rooms.value.splice(index, 1)
    else toast('子间不能小于1间')
  }

  async function editMore() {
    const before = copyOf(house)
    const input = { house: before, fields: fields.value, isShared, taken: goodsOf(rooms.value) }
    const changed = await open('pages/house/addhouse/whole-public', {}, input)
    if (!changed) return
    const former = house.checkCode
    // Texts may have been written here meanwhile.
    update(house, editsIn(changed, before))
    hasMore.value = true
    for (const room of rooms.value) if (!room.checkCode || room.checkCode === former) room.checkCode = house.checkCode
  }

  return { house, rooms, fields, settings, namesBeside, editRoom, removeRoom, hasMore, editMore }
}
