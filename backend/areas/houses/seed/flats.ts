/*
 * Makes the sample flats and gives every new room its starting facts. `addFlat` draws a home, then
 * passes each of its rooms through `newRoom`, which fills in defaults and lets `describeTruly`
 * drop tags and requirements that don't fit. All rooms of a flat point to the same home object, so
 * a change to that home shows in each of them. The draws come from one `Chance` passed along by
 * the caller, which makes their order part of the result. Prices are held in hundredths of a yuan.
 */
import { flag } from '../../../queries'
import { formatDate } from '../../../../src/core/date'
import { GenderRequirement, HouseType, RentalMode, SchemeRule, ViewingTime } from '../../../../src/areas/houses/codes'
import { addDays, today } from '../../../clock'
import { filingCities } from '../../../../src/areas/houses/rules/sections'
import { blankTerms, type RentTerms } from '../../../../src/areas/houses/rules/prices'
import { blankFittings } from '../../../../src/areas/houses/rules/records'
import type { Store } from '../../../store'
import { dictionaryEntries } from '../../../core/dictionaries'
import type { Home, Layout, Room } from '../model'
import { nextRoomNumber, PUBLIC_AREA } from '../rooms'
import type { Chance } from './chance'
import { bedroomPictures, flatPictures } from './pictures'

/**
 * Reads a dictionary once, when the module loads, and keeps the ids in dictionary order for
 * drawing.
 */
const ids = (name: Parameters<typeof dictionaryEntries>[0]) => dictionaryEntries(name).map(entry => entry.id)
const decorations = ids('decoration')
const initialDecorations = ids('initialDecoration')
const levels = ids('roomLevel')
const requirements = ids('receptionRequirement')
const tags = dictionaryEntries('houseTag').map(entry => entry.name)

/**
 * Positions count: the first layout is the default in `newRoom`, and the last is the base for
 * flats let by room. Flats let whole draw from all four.
 */
const layouts: Layout[] = [
  { room: 1, livingRoom: 1, kitchen: 1, toilet: 1, area: 48, innerArea: 39, orientation: 2 },
  { room: 2, livingRoom: 1, kitchen: 1, toilet: 1, area: 68, innerArea: 56, orientation: 5 },
  { room: 2, livingRoom: 2, kitchen: 1, toilet: 1, area: 86, innerArea: 71, orientation: 2 },
  { room: 3, livingRoom: 2, kitchen: 1, toilet: 2, area: 112, innerArea: 93, orientation: 6 },
]
/**
 * Amounts are worked out in yuan and multiplied by this before they are stored.
 */
const yuan = 100

/** The usual ways to pay: the longer at once, the cheaper. */
export const usualTerms: RentTerms = {
  ...blankTerms(),
  rentSchemeList: [1, 3, 6, 12].map((periodMonth, index) => ({
    periodMonth,
    isDefault: flag(!index),
    type: SchemeRule.percent,
    percent: 100 - 2 * index,
    otherExpensesList: [],
  })),
}

/**
 * Rooms of a shared flat are named by these capitals, and the small letter ends their id. There
 * are eight, so a shared flat can't have more rooms than that.
 */
export const letters = 'ABCDEFGH'

/**
 * Rooms store ids, while the checks in `describeTruly` are written by name, so these maps lead
 * back from one to the other.
 */
const decorationNames = new Map(dictionaryEntries('decoration').map(({ id, name }) => [id, name]))
const requirementNames = new Map(dictionaryEntries('receptionRequirement').map(({ id, name }) => [id, name]))

/** Tags and requirements are drawn by chance; those that the room's other facts contradict are left out. */
function describeTruly(room: Room): Room {
  // The tag alone is enough to make a room short-rent, so a room that keeps the tag has the flag
  // too.
  const isShortRent = room.isShortRent || room.tags.includes('可短租')
  // Only labels with a condition are listed. One that is missing here reads as undefined, which
  // isn't `false`, so the filters below keep it.
  const holds: Record<string, boolean> = {
    精装修: decorationNames.get(room.decorationTypeId) === '精装',
    随时看房: room.viewType === ViewingTime.anyTime,
    只限女生: room.genderRequire === GenderRequirement.women,
    只限男生: room.genderRequire === GenderRequirement.men,
    一家人: room.genderRequire === GenderRequirement.none && room.userLimit > 1,
    禁养宠物: !room.tags.includes('可养宠物'),
    半年起租: !isShortRent,
  }
  // Changes the room passed in and returns that same object. Both filters run on the drawn lists
  // before anything is assigned.
  return Object.assign(room, {
    isShortRent,
    tags: room.tags.filter(tag => holds[tag] !== false),
    requirementIds: room.requirementIds.filter(id => holds[requirementNames.get(id)!] !== false),
  })
}

/** What a room starts with; whoever makes one adds what is special about it. */
export function newRoom(
  store: Store,
  chance: Chance,
  home: Home,
  room: Partial<Room> & Pick<Room, 'id' | 'name' | 'price'>,
): Room {
  // Counts this room as well, though it isn't stored yet; successive rooms so rotate through the
  // bedroom pictures.
  const number = store.houses.rooms.size + 1
  // The caller's facts are spread last and win over the defaults and the first layout. Defaults
  // are drawn even when they are then replaced, so an override doesn't change how many draws a
  // room uses. The base price is 90% of the price, rounded to whole yuan: 165000 × 0.009 gives
  // 1485 yuan, stored as 148500. The two tags come from separate parts of the list, the first five
  // and the rest.
  return describeTruly({
    home,
    number: nextRoomNumber(store),
    basePrice: Math.round(room.price * 0.009) * yuan,
    preferentialPrice: 0,
    terms: usualTerms,
    isOutOfPublicElectricity: false,
    readySince: addDays(today(store), -chance.between(5, 90)),
    decorationTypeId: chance.pick(decorations),
    initDecorationTypeId: chance.pick(initialDecorations),
    tags: [chance.pick(tags.slice(0, 5)), chance.pick(tags.slice(5))],
    requirementIds: [chance.pick(requirements)],
    genderRequire: GenderRequirement.none,
    userLimit: 2,
    isShortRent: chance.between(1, 4) === 1,
    viewType: chance.pick(Object.values(ViewingTime)),
    description: '采光好，交通便利，家电齐全，拎包入住。',
    comment: '',
    reminder: '',
    pictures: bedroomPictures(number),
    vrUrl: '',
    ...layouts[0]!,
    ...room,
  })
}

/**
 * Dates hang on the store's day: checked 200 days ago and due in 165, which makes a span of 365
 * days and keeps the filing current whenever the store starts.
 */
const filingOf = (store: Store, regionName: string): Home['filing'] => ({
  purposes: 'RESIDENCE',
  regionName,
  checkCode: 'HY5101040817',
  checkPlatform: '1',
  checkDate: formatDate(addDays(today(store), -200)),
  checkDueTime: formatDate(addDays(today(store), 165)),
})

export interface Flat {
  id: string
  kind: 'whole' | 'share'
  roomCount: number
  tenantId: string
  communityId: string
  deptId: string
  maintainerId: string
}

/** A flat in a community: let whole, or by room with a part that all share. Answers what can be let. */
export function addFlat(store: Store, chance: Chance, { id, kind, roomCount, ...place }: Flat): Room[] {
  // The floors are drawn before the floor because they limit it. Adding or moving a draw here
  // shifts the values of those that follow.
  const floors = chance.pick([6, 11, 18])
  const floor = chance.between(1, floors)
  // The community must already be stored: its city decides whether the home gets a filing, and its
  // area name goes into that filing.
  const community = store.houses.communities.get(place.communityId)!
  const home: Home = {
    id,
    ...place,
    houseType: kind === 'whole' ? HouseType.whole : HouseType.shared,
    rentalMode: kind === 'whole' ? RentalMode.whole : RentalMode.byRoom,
    buildingNo: String(chance.between(1, 24)),
    unit: String(chance.between(1, 3)),
    floor,
    floors,
    doorplate: `${floor}0${chance.between(1, 4)}`,
    alias: '',
    inspectorId: place.maintainerId,
    reminder: '',
    fittings: blankFittings(),
    property: {
      taxpayerType: 1,
      propertyUse: 3,
      propertyType: '02',
      propertyNo: `浙(2019)不动产权第${chance.between(100_000, 999_999)}号`,
    },
    accounts: {
      coldWaterAccountNumber: `${chance.between(10_000_000, 99_999_999)}`,
      electicAccountNumber: `33${chance.between(10_000_000, 99_999_999)}`,
    },
    filing: filingCities.includes(community.cityId) ? filingOf(store, community.areaName) : undefined,
  }
  // Binds the one `home` to every room added below, including the public area.
  const add = (room: Partial<Room> & Pick<Room, 'id' | 'name' | 'price'>) =>
    store.houses.rooms.add(newRoom(store, chance, home, room))
  // A flat let whole has a single room, stored under the id of the flat itself.
  if (kind === 'whole') {
    const layout = chance.pick(layouts)
    // Area times a rate per square metre, rounded to the nearest 100 yuan. With 86 m² at 55 that
    // is 4730, rounded to 4700 yuan and stored as 470000.
    const price = Math.round((layout.area * chance.between(48, 68)) / 100) * 100 * yuan
    return [
      add({
        id,
        name: '整租',
        price,
        ...layout,
        userLimit: layout.room * 2,
        pictures: flatPictures(chance.between(0, 2)),
      }),
    ]
  }
  // The flat grows with its rooms: three of them give 126 m², 108 of it inside. The number of
  // rooms replaces the one in the base layout.
  const layout = { ...layouts[3]!, room: roomCount, area: 90 + roomCount * 12, innerArea: 78 + roomCount * 10 }
  // The public area takes the flat's own id and price 0, and isn't in the returned list. Pictures
  // of kind 3, the bedrooms, are filtered out, since those belong to the single rooms.
  add({
    id,
    name: PUBLIC_AREA,
    price: 0,
    ...layout,
    pictures: flatPictures(1).filter(({ kind: scene }) => scene !== 3),
  })
  return Array.from({ length: roomCount }, (_, index) => {
    const area = chance.between(10, 22)
    // A fixed 900 yuan plus a rate by area, to the nearest 50. For 17 m² at 45 that is 1665,
    // rounded to 1650 yuan and stored as 165000.
    const price = Math.round((900 + area * chance.between(38, 62)) / 50) * 50 * yuan
    const orientation = chance.pick([1, 2, 3, 4, 6, 8])
    const name = letters[index]!
    // Listing 0 three times gives it three of the five places in the draw.
    const genderRequire = chance.pick([0, 0, 0, 1, 2] as const)
    // Not everybody has taken pictures yet.
    const hasPictures = chance.between(1, 6) > 1
    // The flat's layout is spread first, so the room's own area and orientation replace it while
    // kitchen, toilets and room count stay those of the flat. An empty picture list overrides the
    // default of `newRoom`; leaving the key out keeps that default.
    return add({
      id: `${id}${name.toLowerCase()}`,
      name,
      price,
      ...layout,
      area,
      innerArea: area - 1,
      orientation,
      genderRequire,
      levelId: chance.pick(levels),
      userLimit: area > 15 ? 2 : 1,
      ...(hasPictures ? {} : { pictures: [] }),
    })
  })
}
