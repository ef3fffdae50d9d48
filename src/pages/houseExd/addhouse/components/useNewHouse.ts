import { reactive, shallowRef, toRef, watch } from 'vue'
import { HouseType } from '@/areas/houses/codes'
import { loadHouseFields, loadRoomChoices, ownStaff } from '@/areas/houses/flows/formData'
import { bothTexts, fillTexts, listingTexts, renewTexts } from '@/areas/houses/flows/listing'
import {
  automaticRoom,
  commissionUnder,
  fixedBasePrice,
  fixedChoices,
  houseFieldDefaults,
  housePresets,
  overrulesCommission,
  presetRoom,
  presetTags,
  proposedHouse,
  withFixedFees,
  type HouseFields,
  type ProposedHouse,
  type RoomChoices,
} from '@/areas/houses/rules/fields'
import {
  blankCommunity,
  blankNewHouse,
  broadbandSecrets,
  type Listing,
  type NewHouse,
  type NewRoom,
} from '@/areas/houses/rules/records'
import { putBack } from '@/components/form/putBack'
import { proposeFrom, useChoices } from '@/components/form/useChoices'
import { useDictionary } from '@/components/form/useDictionary'
import { turnTo } from '@/components/form/turnTo'
import { useKeptDraft } from '@/components/form/useDraft'
import { useLeaveQuestion } from '@/components/form/useLeaveQuestion'
import { useSaveWaits } from '@/components/form/useSubmit'
import { useRecord } from '@/components/frame/useRecord'
import { copyOf, editsIn, pick, update } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { toast } from '@/core/feedback'
import { isLocked } from '@/core/fieldConfig'
import { open } from '@/core/navigation'

/** Takes over what was edited on a further screen. The rest may have changed here meanwhile: generated texts come late. */
function takeEdits<Form extends Listing>(form: Form, edited: Form, before: Form) {
  const edits = editsIn(edited, before)
  const texts = bothTexts.filter(which => which in edits)
  const flags = texts.map(which => listingTexts[which].flag)
  update<object>(form, edits, pick(edited, flags))
}

const goodsOf = (places: readonly Pick<NewRoom, 'roomGoodsList'>[]) =>
  places.flatMap(({ roomGoodsList }) => roomGoodsList.flatMap(({ assetsList }) => assetsList))

type Plain = Omit<NewHouse, keyof ProposedHouse>
const proposedFields = [
  ...(['isCommission', 'commissionSchemeForm'] as const),
  ...(['decorationTypeId', 'organizationName', 'businessLicense'] as const),
]

/** A house that is being entered, with its rooms where it is shared. */
export function useNewHouse(isShared: boolean) {
  const fields = shallowRef(houseFieldDefaults)
  const decorations = useDictionary('decoration')
  const chosen: Plain & Partial<ProposedHouse> = reactive({
    ...blankNewHouse(),
    ...ownStaff(),
    avaliableDate: getNowDay(),
    ...Object.fromEntries(proposedFields.map(field => [field, undefined])),
  })
  const { form } = useChoices<Plain, ProposedHouse>(
    chosen,
    proposeFrom(proposedFields, () => proposedHouse(fields.value, decorations.entries[0]?.id)),
    {
      together: [
        ['isCommission', 'commissionSchemeForm'],
        ['organizationName', 'businessLicense'],
      ],
      isFixed: field =>
        (field === 'isCommission' || field === 'commissionSchemeForm') &&
        overrulesCommission(field, fields.value, chosen),
    },
  )
  const house: NewHouse = form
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
      const [formerPresets, formerRoom] = [Object.keys(housePresets(fields.value)), nextRoom()]
      fields.value = loadedFields
      choices = loadedChoices
      // They come again for another department, and after a save in doubt, to a house that has been begun. What only the
      // former department presets goes with it.
      const isNew = !settings.data
      update(house, pick(blankNewHouse(), formerPresets as (keyof NewHouse)[]), housePresets(loadedFields), {
        tagList: presetTags(loadedFields, choices.tags),
      })
      for (const room of rooms.value) {
        const renewed = nextRoom()
        putBack(renewed, formerRoom, room)
        const otherExpenses = withFixedFees(renewed.otherExpenses, loadedFields)
        const commission = commissionUnder(loadedFields, room, formerRoom)
        update<object>(
          room,
          renewed,
          { otherExpenses },
          commission,
          fixedChoices(loadedFields.subRoom),
          fixedBasePrice(loadedFields),
        )
      }
      if (isNew) addRoomsUpToCount()
      restoreHouse()
      if (isNew) restoreFurther()
    },
  )

  // Once what was typed is back on top of the new settings.
  watch(fields, (now, before) => {
    update<object>(
      house,
      { otherExpenses: withFixedFees(house.otherExpenses, now) },
      fixedChoices(now),
      fixedBasePrice(now),
    )
    // The form had made the others by itself, for another department's layout.
    if (!further.hasTypedRoom) rooms.value.splice(house.room)
    // At first only a draft can hold a city.
    followCity(now.city, (before === houseFieldDefaults ? now : before).city?.default)
  })

  /** Another department may have its houses in another city. A community that was chosen stays where that isn't fixed. */
  function followCity(city: HouseFields['city'], before: unknown) {
    const { cityId, communityId } = house
    const next = String(city?.default ?? '')
    if (!cityId || !next || next === cityId) return
    if (!isLocked(city) && (communityId || next === before)) return
    turnTo(house, cityId, next, blankCommunity())
    house.cityId = next
    if (communityId && !house.communityId) toast('该部门的房源在其他城市，请重新选择小区')
  }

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
    if (known) return takeEdits(known, room, before)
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
    takeEdits(house, changed, before)
    hasMore.value = true
    for (const room of rooms.value) if (!room.checkCode || room.checkCode === former) room.checkCode = house.checkCode
  }

  return { house, rooms, fields, settings, namesBeside, editRoom, removeRoom, hasMore, editMore }
}
