/*
 * Checks what the pages of a house derive from its record: which ids its lists ask for, which
 * operations, tabs and sections it offers, how its state reads and how rooms lead to one another.
 * Most cases start from the seven sample houses below and override a few fields, then compare the
 * whole result as a list or a joined string, so order counts as well as content. The clock stands
 * still on a leap day for all of them. Two tests answer an endpoint themselves, passing wire data
 * through the real reader.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { parseDate } from '@/core/date'
import { connectEndpoints } from '@/core/endpoint'
import type { HeldMarks } from '@/core/marks'
import { wireReader } from '@/core/request/wireReader'
import { decentralizedStatusStat, getOtherExpenses, withParent } from '../api/houses'
import { withSubRooms } from '../api/projects'
import type { ParentHouse } from '../api/view'
import { RoomStatus } from '../codes'
import { tagDays, type TagRule } from './afterRentTags'
import { unletIn } from './figures'
import { keywordOf } from './houseSearch'
import { houseScope, isSharedPart, nameOfRoom, roomsAround, type HouseIdentity } from './identity'
import { houseOperations, type OperableHouse } from './operations'
import { tourAddress } from './pictures'
import { filingCities, houseSections } from './sections'
import { houseStateTip, type HouseState } from './stateTag'
import { houseTabs } from './tabs'

/**
 * Holds every right without listing any. Only `has` is overridden, so the set still has size 0 and
 * yields nothing when looped over; rules must ask it mark by mark.
 */
class EveryMark extends Set<string> {
  override has() {
    return true
  }
}
const all = new EveryMark()

/**
 * A record whose `id` equals its `housePid` is a house of its own; otherwise it is a room within
 * that house. With `rentalMode` 2 the former stands for the part that its rooms share.
 */
const whole = { id: 'h', housePid: 'h', houseType: 1, rentalMode: 1 }
const sharedPart = { id: 's', housePid: 's', houseType: 2, rentalMode: 2 }
const room = { id: 'sa', housePid: 's', houseType: 2, rentalMode: 2 }
const centralized = { id: 'c', housePid: 'c', houseType: 3, rentalMode: 1 }
const suite = { id: 'u', housePid: 'u', houseType: 3, rentalMode: 2 }
const suiteRoom = { id: 'ua', housePid: 'u', houseType: 3, rentalMode: 2 }
const lobby = { id: 'l', housePid: 'l', houseType: 5, rentalMode: 1 }

// One of the two ids is filled and the other empty. A house of its own asks by `housePid`, even
// when it is let whole, and a room asks by `houseId`.
test.each<[string, HouseIdentity, boolean, { houseId: string; housePid: string }]>([
  ['whole house', whole, false, { houseId: '', housePid: 'h' }],
  ['shared house with its public area', sharedPart, true, { houseId: '', housePid: 's' }],
  ['room of a shared house', room, false, { houseId: 'sa', housePid: '' }],
  ['centralized room', centralized, false, { houseId: '', housePid: 'c' }],
  ['suite', suite, true, { houseId: '', housePid: 'u' }],
  ['room of a suite', suiteRoom, false, { houseId: 'ua', housePid: '' }],
  ['public area of a project', lobby, false, { houseId: '', housePid: 'l' }],
])('%s: who it stands for and what its lists ask for', (_, house, standsForRooms, scope) => {
  expect(isSharedPart(house)).toBe(standsForRooms)
  expect(houseScope(house.id, house.housePid)).toEqual(scope)
})

/**
 * Each case is spread over these values, so a row names only what differs. An owner contract is
 * assumed, which is why many rows switch it off.
 */
const state = {
  status: 1,
  lockedType: 0,
  isCooperation: 0 as 0 | 1,
  mayEdit: true,
  hasTenantContract: false,
  hasOwnerContract: true,
  hasDoorLock: false,
}
/**
 * What a house with an owner contract offers; without one only `addOwnerContract` remains.
 */
const owner = 'addOwnerContract renewOwnerContract ownerContracts'

// Being let replaces signing and checking in by renewing and quitting, but with `contractStatus` 4
// both pairs are offered. Without `mayEdit`, price, lock, conversion, closing and deleting go even
// if all marks are held. `share` needs no mark, yet disappears once somebody lives there, and a
// partner's house offers nothing at all.
test.each<[string, Partial<OperableHouse> & HouseIdentity, ReadonlySet<string>, string]>([
  [
    'vacant',
    whole,
    all,
    `signContract checkIn reserve addBill ${owner} price remark reminder share lock toShared close delete`,
  ],
  [
    'let',
    { ...room, status: 3, hasTenantContract: true, hasDoorLock: true },
    all,
    `renew quit reserve changeRoom addBill ${owner} price remark reminder authorizeLock lock toWhole close delete`,
  ],
  [
    'let, over soon',
    { ...whole, status: 3, contractStatus: 4, hasTenantContract: true, hasOwnerContract: false },
    all,
    'renew quit signContract checkIn reserve changeRoom addBill addOwnerContract price remark reminder lock toShared close delete',
  ],
  [
    'closed',
    { ...suiteRoom, status: 8, hasOwnerContract: false },
    all,
    'activate addBill addOwnerContract price remark reminder delete',
  ],
  [
    'locked',
    { ...centralized, lockedType: 1, hasOwnerContract: false },
    all,
    'unlock signContract checkIn reserve addBill addOwnerContract price remark reminder share toShared close delete',
  ],
  [
    'stands for its rooms',
    { ...sharedPart, hasOwnerContract: false },
    all,
    'signContract checkIn reserve addBill addOwnerContract remark reminder toWhole close delete',
  ],
  [
    'somebody else’s',
    { ...whole, mayEdit: false, hasOwnerContract: false },
    all,
    'signContract checkIn reserve addBill addOwnerContract remark reminder share',
  ],
  [
    'marks of houses in communities don’t reach centralized ones',
    { ...centralized, hasOwnerContract: false },
    new Set(['mk_house_index_bjfy', 'mk_house_centralized_fydjxg']),
    'price share',
  ],
  ['whose rent plans alone one may change', whole, new Set(['mk_house_index_fyjgplxg']), 'price share'],
  ['empty, though it still counts as lived in', { ...whole, status: 2 }, new Set(), 'share'],
  ['lived in', { ...whole, status: 2, isLivedIn: true }, new Set(), ''],
  ['a partner’s', { ...whole, isCooperation: 1 }, all, ''],
  ['public area of a project', lobby, all, 'configureAreas remark delete'],
])('operations of a house: %s', (_, house, marks, expected) => {
  // Joining the types makes a changed order fail too, not just a missing operation.
  expect(
    houseOperations({ ...state, ...house }, marks)
      .map(({ type }) => type)
      .join(' '),
  ).toBe(expected)
})

test('tabs follow the rights; a partner’s house has one', () => {
  const values = (house: { houseType: number; isCooperation?: number }, marks: HeldMarks) =>
    houseTabs(house, marks).map(({ value }) => value)
  // The order shown is the order of the tabs, which doesn't follow their numbers.
  expect(values({ houseType: 1 }, all)).toEqual([1, 10, 20, 21, 2, 3, 4, 5, 6, 13, 24, 11])
  expect(values({ houseType: 3 }, new Set(['mk_house_index_gjjl', 'mk_room_quit_apply']))).toEqual([1, 13])
  expect(values({ houseType: 1, isCooperation: 1 }, all)).toEqual([1])
  // The type of house limits the tabs as well: holding every mark still leaves this one with two.
  expect(values({ houseType: 6 }, all)).toEqual([1, 10])
})

// The centralized room has another `housePid` on purpose: with `rentalMode` 1 it keeps its
// property sections, whereas a room of a suite, with `rentalMode` 2, has none.
test.each<[string, HouseIdentity, string]>([
  ['whole house', whole, 'rent room other goods more property accounts broadband inspector shop'],
  ['shared house', sharedPart, 'house other goods property accounts broadband inspector shop'],
  ['room of a shared house', room, 'rent room goods inspector shop'],
  [
    'centralized room',
    { ...centralized, housePid: 'elsewhere' },
    'rent room goods property accounts broadband roomTypeChoice roomType project shop',
  ],
  ['suite', suite, 'house goods property accounts broadband roomTypeChoice roomType project shop'],
  ['room of a suite', suiteRoom, 'rent room goods shop'],
])('%s: what is known of it', (_, house, expected) => {
  // `more` is spread last, so a case can replace the usual city, in which no filing is asked for.
  const names = (more: object) =>
    houseSections({ ...house, cityId: '330100', ...more }, all)
      .map(({ section }) => section)
      .join(' ')
  expect(names({})).toBe(expected)
  // In a filing city the filing section appears for exactly those houses that also show their
  // property.
  expect(names({ cityId: filingCities[0] }).includes('filing')).toBe(expected.includes('property'))
  expect(names({ isCooperation: 1 })).not.toMatch(/property|accounts|broadband/)
})

// The rows fix which fact wins. A reservation hides both arrears and the tenancy. With 12 days
// left the tag counts them, with 30 it just says that the end is near. Negative vacant days read
// as 0, and status 2 counts as vacant until `isLivedIn` is set.
test.each<[Partial<HouseState>, string]>([
  [{ isHasBook: 1, isBillOverdue: 1, status: 3 }, '有预定'],
  [{ contractStatus: 4, status: 3, bizStatus: 4, renterRemainingDays: 12 }, '12天后搬出'],
  [{ contractStatus: 4, status: 3, bizStatus: 4, renterRemainingDays: 30 }, '预到期'],
  [{ contractStatus: 5, status: 3 }, '已到期'],
  [{ status: 1, vacantDays: -2 }, '空0天'],
  [{ status: 2, vacantDays: 3 }, '空3天'],
  [{ status: 2, vacantDays: 0 }, '空0天'],
  [{ status: 2, vacantDays: 0, isLivedIn: true }, '已入住'],
  [{ status: 5 }, '已关闭'],
])('the tag of %o reads %s', (house, text) => {
  expect(houseStateTip({ status: 1, ...house }, '搬出').text).toBe(text)
})

// Hooks at the top level run around all tests of the file, also those above. The faked timers
// don't advance by themselves, so a test that awaits a timeout would hang.
beforeEach(() => {
  vi.useFakeTimers({ now: parseDate('2028-02-29 10:00')! })
})
afterEach(() => {
  vi.useRealTimers()
})

// Today counts as the first day, so a span of 1 begins and ends on 2028-02-29. Type 3 starts the
// given number of days from now and lasts a year: 400 days lead to 2029-04-04, and a year after
// the leap day ends on 28 February.
test.each<[TagRule, { min?: string; max?: string }]>([
  [{ type: 1 }, {}],
  [
    { type: 2, value2: '1' },
    { min: '2028-02-29', max: '2028-02-29' },
  ],
  [
    { type: 3, value3: '0' },
    { min: '2028-02-29', max: '2029-02-28' },
  ],
  [
    { type: 3, value3: '400' },
    { min: '2029-04-04', max: '2030-04-04' },
  ],
])('days of a tag under %o', (rule, days) => {
  expect(tagDays(rule)).toEqual(days)
})

// The suite brings its rooms as `subRoomList` and they are read as `roomList`. A room that brings
// none gets an empty list, so callers can loop without asking.
test("a suite's rooms are found under whatever name they come", () => {
  const rooms = [{ id: 'a', roomName: 'A' }]
  const suite = { id: 's', roomName: '401', tagList: ['朝南'], subRoomList: rooms }
  const plan = withSubRooms({
    floorList: [{ floor: 4, roomList: [suite as never, { id: 'w', roomName: '402' } as never] }],
  })
  expect(plan.floorList?.[0]?.roomList.map(({ roomList }) => roomList)).toEqual([rooms, []])
})

test("the shared part of a suite has its house's size, a room its own", () => {
  // The suite sample has no area, so 90 can only come from `houseInfo`; the room's own 12 must not
  // be overwritten by it.
  const sizeOf = (sent: object) => withParent({ ...sent, houseInfo: { houseArea: 90 } as ParentHouse }).houseArea
  expect(sizeOf(suite)).toBe(90)
  expect(sizeOf({ ...suiteRoom, houseArea: 12 })).toBe(12)
})

// A host with a port is the awkward case: parsed as it stands, `vr.example.com:` would pass for a
// scheme. Missing schemes become https, a given http stays, and a `javascript:` address yields
// nothing to open.
test.each([
  ['vr.example.com/a?b=1', 'https://vr.example.com/a?b=1'],
  ['vr.example.com:8080', 'https://vr.example.com:8080/'],
  ['http://vr.example.com/', 'http://vr.example.com/'],
  ['javascript:alert(1)', undefined],
  ['', undefined],
])('the VR tour at "%s" opens %s', (typed, page) => {
  expect(tourAddress(typed)).toBe(page)
})

test('a house’s fees are read also where no record stands around them', async () => {
  // The reply is the bare list, yet the caller gets it under `otherExpenses`, with the price
  // turned from text into a number.
  const sent = [{ feeSubjectId: 'parking', price: '30000' }]
  connectEndpoints(async ({ path, read }) => ({ code: 200, data: wireReader.readReply(path!, sent, read) }))
  const { data } = await getOtherExpenses({ houseId: 'h' })
  expect(data?.otherExpenses).toEqual([expect.objectContaining({ feeSubjectId: 'parking', price: 30_000 })])
})

// With 3 vacant and 6 let, one figure is told, so the missing one reads 0. With only 6 let, 4 of
// the 10 rooms are unexplained and both read as a dash. With all 10 let nothing is left over, so 0
// is certain.
test.each([
  ['told by state', { vacantQuantity: '3', rentAlreadyQuantity: '6' }, [3, 0, 6]],
  ['told for the rate alone', { totalAlreadyRoomQuantity: '6' }, ['-', '-', 6]],
  ['all let', { totalAlreadyRoomQuantity: '10' }, [0, 0, 10]],
])('ten rooms are counted as far as they are told: %s', async (_, told, counts) => {
  const sent = { totalRoomQuantity: '10', ...told }
  connectEndpoints(async ({ path, read }) => ({ code: 200, data: wireReader.readReply(path!, sent, read) }))
  const { data } = await decentralizedStatusStat({})
  expect([unletIn(data, 'vacantQuantity'), unletIn(data, 'dispositionQuantity'), data?.rentAlreadyQuantity]).toEqual(
    counts,
  )
})

// The house's own list comes first, with its shared part put before it, then the rooms already
// known. With neither, a suite's room still leads to its `housePid` and itself, but a room of a
// shared house leads nowhere.
test.each([
  ['from its shared part, which is not among its rooms', suite, ['ua'], [], 'u ua'],
  ['from a room that tells no others', suiteRoom, [], ['u', 'ua', 'ub'], 'u ua ub'],
  ['from a room that was opened by itself', suiteRoom, [], [], 'u ua'],
  ['to the first room of an empty one', suite, [], [], 'u'],
  ['but not where a shared house tells none', room, [], ['s', 'sa'], ''],
])('a suite leads from room to room: %s', (_, house, listed, known, ids) => {
  const named = (id: string) => ({ id, roomName: id, status: 1 as const })
  // The blank id is replaced by that of the sample house; only the name and status of `named`
  // remain.
  const rooms = roomsAround({ ...named(''), ...house, roomList: listed.map(named) }, known.map(named))
  expect(rooms.map(({ id }) => id).join(' ')).toBe(ids)
})

test('what the rooms of a suite share is open to whoever sees one that is let', () => {
  const house = { ...suiteRoom, roomName: 'A', status: RoomStatus.let, roomList: [] }
  // Nothing is known of the shared part here, so it is entered as vacant and doesn't take over the
  // status of the room that led to it.
  expect(roomsAround(house, []).map(({ status }) => status)).toEqual([RoomStatus.vacant, RoomStatus.let])
})

// Blanks inside survive only in text made of Latin letters, dots, apostrophes and hyphens, and its
// ends are still trimmed. Digits or Chinese characters make all blanks go, even when people are
// searched for.
test('people are looked for with the blanks in their names, and all else without', () => {
  const typed = [' John Smith ', '文鼎苑 1002', '138 0013 8000']
  const keywords = typed.map(text => keywordOf(text, { findsPeople: true }))
  expect(keywords).toEqual(['John Smith', '文鼎苑1002', '13800138000'])
})

test('calls a room by its letter or number, or by its own words', () => {
  // A lone letter or number gets 间 added, words stay as typed, and a missing name gives an empty
  // text. `map` also passes the index, so a second parameter of `nameOfRoom` would receive it.
  expect(['A', '3', '主卧', '阳台小间', '', undefined].map(nameOfRoom)).toEqual([
    'A间',
    '3间',
    '主卧',
    '阳台小间',
    '',
    '',
  ])
})
