// How the groups of fields that the house forms send get into the records. Each group is taken whole.
import type { PropertyInfo } from '@/areas/houses/api/view'
import { GenderRequirement, ViewingTime } from '@/areas/houses/codes'
import {
  blankAccounts,
  blankFiling,
  blankFittings,
  blankLayout,
  blankProperty,
  filled,
  type Accounts,
  type Conditions,
  type Door,
  type Filing,
  type HouseForm,
  type Letting,
  type Listing,
  type Notes,
  type RoomForm,
  type Space,
} from '@/areas/houses/rules/records'
import { parseFloor } from '@/areas/houses/rules/roomNumbers'
import { formatDate, parseDate } from '@/core/date'
import { today } from '../../clock'
import { fail, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { sensitiveWords } from '../../core/lookups'
import type { Store } from '../../store'
import { colleagues } from '../accounts/departments'
import type { Home, Room } from './model'
import { approvedCommunity } from './places'
import { noPricing } from './pricing'
import { isHome, nextRoomNumber } from './rooms'
import { availableFrom } from './sorting'

type Staff = Pick<Home, 'deptId' | 'maintainerId'>

/**
 * Gives the day in milliseconds, or undefined where the text holds no date.
 */
export const dayOf = (text: string | undefined) => parseDate(text)?.getTime()

/**
 * Both must belong to the person's own company: the department by its tenant id, the maintainer as
 * one of the colleagues. Only these two fields are returned, so the result can be spread into a
 * home without bringing along the rest of a form.
 */
export function requireStaff({ store, me }: Context, { deptId, maintainerId }: Staff): Staff {
  const { tenantId } = me.enterprise
  if (!store.accounts.departments.some(known => known.id === deptId && known.tenantId === tenantId))
    fail('请选择所属部门')
  if (!colleagues(store, tenantId).some(({ empId }) => empId === maintainerId)) fail('请选择维护人')
  return { deptId, maintainerId }
}

/**
 * What is known comes last and so replaces any blank, even the id. The inspector is the maintainer
 * unless known names another.
 */
export const blankHome = (
  store: Store,
  known: Staff & Pick<Home, 'tenantId' | 'houseType' | 'rentalMode'> & Partial<Home>,
): Home => ({
  id: store.newId(),
  communityId: '',
  buildingNo: '',
  unit: '',
  floor: 0,
  floors: 0,
  doorplate: '',
  alias: '',
  inspectorId: known.maintainerId,
  reminder: '',
  property: {},
  fittings: blankFittings(),
  accounts: {},
  ...known,
})

/** The first room of a home stands for the home itself; further ones start with its layout and decoration. */
export function addRoom(store: Store, home: Home, name: string): Room {
  // Tells whether the home has its first room yet. That one must get the home's own id, since
  // other code finds the house by it; later rooms get new ids. Areas and prices start empty even
  // when there is a room to copy the layout from.
  const whole = store.houses.rooms.get(home.id)
  return store.houses.rooms.add({
    id: whole ? store.newId() : home.id,
    home,
    name,
    number: nextRoomNumber(store),
    ...filled(blankLayout(), whole),
    area: 0,
    innerArea: 0,
    orientation: 0,
    ...noPricing(),
    isOutOfPublicElectricity: false,
    readySince: today(store),
    decorationTypeId: whole?.decorationTypeId ?? '',
    initDecorationTypeId: whole?.initDecorationTypeId ?? '',
    tags: [],
    requirementIds: [],
    genderRequire: GenderRequirement.none,
    userLimit: 0,
    isShortRent: false,
    viewType: ViewingTime.anyTime,
    description: '',
    comment: '',
    reminder: '',
    pictures: [],
    vrUrl: '',
  })
}

export function takeRoomName(store: Store, room: Room, name: string | undefined): void {
  if (!name) fail('请输入房间名称')
  // An unchanged name passes at once, because the room itself is among those compared and would
  // otherwise clash with its own name. Names need to differ only within one home.
  if (name !== room.name && store.houses.rooms.by('home', room.home.id).some(other => other.name === name))
    fail(`房间名称「${name}」已存在`)
  room.name = name
}

/**
 * A floor left empty is stored as 0, and text that parseFloor can't read is refused. Both floors
 * are read before the home is touched, so a wrong total doesn't leave half a door behind.
 */
export function takeDoor(home: Home, { doorplate, currentFloor, totalFloor }: Door): void {
  // A company may leave them open.
  const floor = currentFloor ? (parseFloor(currentFloor) ?? fail('请输入正确的所在楼层')) : 0
  const floors = totalFloor ? (parseFloor(totalFloor) ?? fail('请输入正确的总楼层')) : 0
  Object.assign(home, { doorplate, floor, floors })
}

export function takeArea(room: Room, area: number, innerArea: number): void {
  Object.assign(room, { area, innerArea })
  // A room priced by area follows each change of it: 333 per square metre and 20.5 square metres
  // make 6826.5, rounded to 6827. Other rooms keep their price.
  if (room.squareMeterPrice !== undefined) room.price = Math.round(room.squareMeterPrice * area)
}

export function takeSpace(room: Room, { houseArea, houseInnerArea, orientation, propertyFees }: Space): void {
  takeArea(room, houseArea ?? 0, houseInnerArea ?? 0)
  Object.assign(room, { orientation, propertyFees })
}

/**
 * availableDate is written only if the form sends another day than the one worked out for the
 * room. A day sent back unchanged leaves the field alone, so the room goes on following its lease
 * or the current day.
 */
export function takeConditions(store: Store, room: Room, form: Conditions): void {
  // The day that the form was shown may only have followed from a lease, or been today.
  if (form.avaliableDate !== formatDate(availableFrom(store, room))) room.availableDate = dayOf(form.avaliableDate)
  // Object.assign takes any keys, so satisfies is what makes the compiler check these names
  // against Room.
  Object.assign(room, {
    firstAvailableDate: dayOf(form.firstAvaliableDate),
    userLimit: form.userLimit ?? 0,
    genderRequire: form.genderRequire,
    requirementIds: form.receptionRequireIdList,
    viewType: form.viewType,
  } satisfies Partial<Room>)
}

function takeLetting(store: Store, room: Room, form: Letting): void {
  takeConditions(store, room, form)
  Object.assign(room, { isShortRent: Boolean(form.isShortRent), tags: form.tagList } satisfies Partial<Room>)
}

function takeListing(room: Room, { title = '', promotionDesc = '' }: Listing): void {
  // The space keeps the end of the title and the start of the description from forming a listed
  // word together. The check comes before the assignment, so a refused text isn't stored.
  const word = sensitiveWords.find(listed => `${title} ${promotionDesc}`.includes(listed))
  if (word) fail(`房源标题或描述中的「${word}」存在非法，请修改后保存`)
  Object.assign(room, { title, description: promotionDesc })
}

const takeNotes = (room: Room, { lableList, vrUrl, comment }: Notes) =>
  Object.assign(room, { labels: lableList, vrUrl, comment })

export function takeProperty(store: Store, home: Home, form: PropertyInfo): void {
  // The form's pictures serve only for their ids; the files themselves are looked up in the store.
  // They are put after the spread below so that they replace what the form sent.
  const propertyPicList = filesByIds(
    store,
    form.propertyPicList?.map(({ id }) => id),
  )
  home.property = { ...filled(blankProperty(), form), propertyPicList }
}

/** A form that wasn't shown the property sends none of it. */
export function takePapers(store: Store, home: Home, form: Filing & Accounts & PropertyInfo): void {
  // An empty list still counts as sent, so the last owner can be removed. Filing and accounts have
  // no such test and are replaced each time.
  if (form.propertyOwnerList) takeProperty(store, home, form)
  home.filing = filled(blankFiling(), form)
  home.accounts = filled(blankAccounts(), form)
}

/** A house in a community, whole or shared. */
export function takeHouse(store: Store, room: Room, form: Omit<HouseForm, keyof PropertyInfo> & PropertyInfo): void {
  const { home } = room
  const { communityId, buildingNo, unit = '', houseAlias = '', decorationTypeId, initDecorationTypeId } = form
  // Comes before the first write to the home, so that a community that is refused changes nothing.
  approvedCommunity(store, communityId)
  Object.assign(home, { communityId, buildingNo, unit, alias: houseAlias, fittings: filled(blankFittings(), form) })
  takeDoor(home, form)
  takePapers(store, home, form)
  takeSpace(room, form)
  takeLetting(store, room, form)
  takeListing(room, form)
  takeNotes(room, form)
  // Includes the house's own room, so the layout is the same on all parts of the home.
  for (const part of store.houses.rooms.by('home', home.id)) {
    Object.assign(part, filled(blankLayout(), form))
    // Rooms follow the house only where its decoration is changed.
    if (!isHome(part) && room.decorationTypeId !== decorationTypeId) part.decorationTypeId = decorationTypeId
  }
  // Has to stay after the loop, which compares the old decoration with the new one. Set earlier,
  // the two would be equal and no room would ever follow the house.
  Object.assign(room, { decorationTypeId, initDecorationTypeId })
}

/** A room of a shared house. */
export function takeRoom(store: Store, room: Room, form: Omit<RoomForm, 'checkCode'> & Partial<RoomForm>): void {
  takeRoomName(store, room, form.roomName)
  takeSpace(room, form)
  takeLetting(store, room, form)
  takeListing(room, form)
  // An empty level is stored as undefined. A form without a checkCode clears the one that was
  // there, since Object.assign copies undefined too.
  const { roomLevel, checkCode, vrUrl, comment } = form
  Object.assign(room, { levelId: roomLevel || undefined, checkCode, vrUrl, comment })
}

/** Whether another house of the company has the same address. */
export const isTaken = (store: Store, home: Home): boolean =>
  store.houses.rooms
    .by('tenant', home.tenantId)
    .some(
      ({ home: other }) =>
        other.id !== home.id &&
        (['communityId', 'buildingId', 'buildingNo', 'unit', 'doorplate'] as const).every(
          key => other[key] === home[key],
        ),
    )
