/*
 * Turns a query for houses into a predicate over rooms. The matcher first picks the tests whose
 * criterion is filled in, then returns a function that runs them on a room along with the
 * department and keyword checks, and a room must pass them all. Values from forms can be strings,
 * which is why numeric tests convert with Number. Status, locks and bookings are worked out from
 * the store at the time of the test.
 */
import { FloorType, HouseType, RoomStatus, LOCKED_ROOMS } from '@/areas/houses/codes'
import type { HouseCriteria } from '@/areas/houses/api/board'
import type { Store } from '../../store'
import { departmentsBelow } from '../accounts/departments'
import { mentions } from './keywords'
import type { Room } from './model'
import { communityOf } from './rooms'
import { lockOf } from './roomLock'
import { isAmong } from '../../queries'
import { hasBusinessStatus, isBooked, isOccupied, statusOf, vacantDays } from './state'

type Test<Value> = (room: Room, wanted: Value, store: Store) => boolean
type Criterion = Exclude<keyof HouseCriteria, 'fuzzyKeyword' | 'fuzzyQueryType' | 'deptId'>
/**
 * Demands a test per criterion: a key added to HouseCriteria does not compile until it is tested
 * below or excluded above.
 */
type Tests = { [Key in Criterion]-?: Test<NonNullable<Exclude<HouseCriteria[Key], ''>>> }

const FIVE_AND_MORE = 5

/**
 * Splits a building into thirds without fractions. Of 18 floors, floor 6 is still low (18 <= 18),
 * 12 is middle (36 <= 36) and 13 is high.
 */
const floorType = ({ floor, floors }: Room['home']) =>
  floor * 3 <= floors ? FloorType.low : floor * 3 <= floors * 2 ? FloorType.middle : FloorType.high

/** A room that is let lies within no bounds. */
const emptyDays = (room: Room, store: Store) => (isOccupied(statusOf(store, room)) ? NaN : vacantDays(store, room))

/** One test for each thing that lists of houses are narrowed by. */
const tests: Tests = {
  status: (room, wanted, store) => {
    // Being locked is asked for like a status but read from the lock, so it is answered before the
    // status is compared.
    if (Number(wanted) === LOCKED_ROOMS) return lockOf(store, room) !== undefined
    const status = statusOf(store, room)
    // Asking for let rooms accepts whatever isOccupied counts as let; other statuses must match
    // exactly.
    return Number(wanted) === RoomStatus.let ? isOccupied(status) : status === Number(wanted)
  },
  bizStatus: (room, status, store) => hasBusinessStatus(store, room, status),
  // A 0 here, as in isLocked, narrows nothing. In isShortRent and isHavePic a 0 instead selects
  // the rooms without the property.
  isHasBook: (room, wanted, store) => !Number(wanted) || isBooked(store, room),
  isLocked: (room, wanted, store) => !Number(wanted) || lockOf(store, room) !== undefined,
  lockedReason: (room, reasonId, store) => lockOf(store, room)?.reasonId === reasonId,
  maintainerId: ({ home }, id) => home.maintainerId === id,
  cityId: ({ home }, id, store) => communityOf(store, home).cityId === id,
  areaId: ({ home }, id, store) => communityOf(store, home).areaId === id,
  townId: ({ home }, id, store) => communityOf(store, home).townId === id,
  communityId: ({ home }, id) => home.communityId === id,
  housePid: ({ home }, id) => home.id === id,
  houseId: (room, id) => room.id === id,
  buildingProjectId: ({ home }, id) => home.projectId === id,
  buildingInfoId: ({ home }, id) => home.buildingId === id,
  // One matching entry is enough, but project and building must match within that same entry.
  buildProjectList: ({ home }, projects) =>
    projects.some(
      ({ buildingProjectId, buildingInfoId }) =>
        home.projectId === buildingProjectId && isAmong(buildingInfoId, home.buildingId),
    ),
  roomTypeIdList: (room, ids) => ids.includes(room.roomTypeId ?? ''),
  houseTypeList: ({ home }, types) => types.map(Number).includes(home.houseType),
  // Levels narrow shared houses alone, so rooms of other house types pass whatever was asked.
  roomLevelList: (room, ids) => room.home.houseType !== HouseType.shared || ids.includes(room.levelId ?? ''),
  // A wanted 5 also finds a house with 7 rooms, while a wanted 4 finds exactly 4.
  room: (room, count) => (Number(count) >= FIVE_AND_MORE ? room.room >= FIVE_AND_MORE : room.room === Number(count)),
  orientation: (room, orientation) => room.orientation === Number(orientation),
  tagList: (room, tags) => tags.some(tag => room.tags.includes(tag)),
  // Accepts a single id as well as a list; flat brings both to one level.
  receptionRequireIdList: (room, ids) => [ids].flat().some(id => room.requirementIds.includes(id)),
  decorationTypeId: (room, id) => room.decorationTypeId === id,
  initDecorationTypeId: (room, id) => room.initDecorationTypeId === id,
  genderRequire: (room, gender) => room.genderRequire === Number(gender),
  isShortRent: (room, wanted) => room.isShortRent === (Number(wanted) === 1),
  viewType: (room, type) => room.viewType === Number(type),
  floorType: ({ home }, type) => floorType(home) === Number(type),
  isHavePic: (room, wanted) => room.pictures.length > 0 === (Number(wanted) === 1),
  actualPriceBegin: (room, price) => room.price >= Number(price),
  actualPriceEnd: (room, price) => room.price <= Number(price),
  basePriceBegin: (room, price) => room.basePrice >= Number(price),
  basePriceEnd: (room, price) => room.basePrice <= Number(price),
  houseAreaBegin: (room, area) => room.area >= Number(area),
  houseAreaEnd: (room, area) => room.area <= Number(area),
  // For a let room emptyDays gives NaN, and comparing with NaN is false, so either bound drops the
  // room, even a lower bound of 0.
  vacantDaysBegin: (room, days, store) => emptyDays(room, store) >= Number(days),
  vacantDaysEnd: (room, days, store) => emptyDays(room, store) <= Number(days),
  floorBegin: ({ home }, floor) => home.floor >= Number(floor),
  floorEnd: ({ home }, floor) => home.floor <= Number(floor),
}

/**
 * The number 0 counts as set, so an upper bound of 0 vacant days still narrows the list; an empty
 * list does not.
 */
const isSet = (value: unknown) =>
  value !== undefined && value !== null && value !== '' && !(Array.isArray(value) && value.length === 0)

/** A list from which houses are picked names a single type and floor. */
export const ofPicker = <Q extends { houseType?: HouseType | ''; currentFloor?: number }>({
  houseType,
  currentFloor,
  ...query
}: Q) => ({
  ...query,
  houseTypeList: houseType ? [houseType] : undefined,
  floorBegin: currentFloor,
  floorEnd: currentFloor,
})

/** Whether a room meets everything that a query asks for; boards, lists and statistics all go through here. */
export function matcher(store: Store, query: HouseCriteria): (room: Room) => boolean {
  // Settled once per query rather than per room, so a long list runs just the tests that were
  // asked for.
  const wanted = (Object.keys(tests) as Criterion[]).filter(key => isSet(query[key]))
  const keyword = query.fuzzyKeyword?.trim()
  const kind = Number(query.fuzzyQueryType ?? 0)
  const departments = departmentsBelow(store, query.deptId)
  return room =>
    isAmong(departments, room.home.deptId) &&
    wanted.every(key => (tests[key] as Test<unknown>)(room, query[key], store)) &&
    (!keyword || mentions(store, room, keyword, kind))
}
