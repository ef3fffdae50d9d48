// @vitest-environment node
import { expect, it } from 'vitest'
import type {
  BuildingCard,
  CommunityCard,
  HouseCard,
  HouseCriteria,
  HouseFigures,
  HouseRow,
} from '@/areas/houses/api/board'
import type { HouseView, RoomSummary } from '@/areas/houses/api/view'
import { RoomStatus } from '@/areas/houses/codes'
import { parseDate } from '@/core/date'
import type { Page } from '@/core/request/types'
import { handlers } from '../../handlers'
import { createStore } from '../../store'
import { closedQuantity } from '@/areas/houses/rules/figures'
import { startBackend } from '../../testBackend'
import { findPerson, startSession } from '../accounts/sessions'

const admin = '13800000001'
const steward = '13800000002'

async function start() {
  const backend = await startBackend()
  // Signs in and returns a function that sends requests with that person's token. It gives the
  // whole answer, with code and msg, so refusals are tested with it; ask below unwraps the data of
  // the admin's answers.
  const askAs = async (phone: string) => {
    const { token } = await backend.signIn(phone)
    return <Data = unknown>(path: string, body: object = {}) => backend.post<Data>(path, body, token)
  }
  const askAdmin = await askAs(admin)
  const ask = async <Data>(path: string, body: object = {}) => (await askAdmin<Data>(path, body)).data
  return {
    ...backend,
    askAs,
    askAdmin,
    ask,
    view: (houseId: string) => ask<HouseView>('/app2b/house_share/view_room', { houseId }),
  }
}

/**
 * One page large enough for all rooms, so that the records can be counted without paging.
 */
const everything = { current: 1, size: 10_000 }

it('counts in its statistics what the list and both boards show, whatever the filter', async () => {
  const { store, ask } = await start()
  // A tenant who really has a contract, so that the filters by phone and name below find at least
  // one room.
  const tenant = store.customers.get(store.tenantContracts.by('room', 'h2')[0]!.customerId)!
  const filters: HouseCriteria[] = [
    {},
    { status: 1 },
    { status: 3 },
    { status: 4 },
    { status: 8 },
    { status: 5 },
    { isLocked: 1 },
    { isHasBook: 1 },
    { bizStatus: 1 },
    { bizStatus: 4 },
    { bizStatus: 5 },
    { bizStatus: 6 },
    { bizStatus: 7 },
    { actualPriceBegin: 150_000, actualPriceEnd: 300_000 },
    { deptId: 'd111' },
    { maintainerId: 'e138002', status: 3 },
    { communityId: 'hz2' },
    { housePid: 'h5' },
    { houseTypeList: [2], roomLevelList: ['roomLevel-1'] },
    { fuzzyKeyword: tenant.phone, fuzzyQueryType: 5 },
    { fuzzyKeyword: tenant.name, fuzzyQueryType: 0 },
    { fuzzyKeyword: '翠苑三区', fuzzyQueryType: 2 },
    { areaId: '330106', vacantDaysBegin: 0, vacantDaysEnd: 60, status: 1 },
  ]
  for (const filter of filters) {
    // Stands in both arrays of each comparison, so a failure shows which filter it belongs to.
    const name = JSON.stringify(filter)
    const stat = await ask<HouseFigures>('/app2b/house_decentralized/status_stat', filter)
    const list = await ask<Page<HouseRow>>('/app2b/house_decentralized/list', { ...filter, ...everything })
    const communities = await ask<Page<CommunityCard>>('/app2b/house_decentralized/diagram', {
      ...filter,
      ...everything,
    })
    const houses = await ask<Page<HouseCard>>('/app2b/house_decentralized/diagram_by_house', {
      ...filter,
      ...everything,
    })
    // The board nests rooms in units and units in communities; this flattens it to one entry for
    // each room.
    const cells = communities.records.flatMap(card => card.buildingUnitList).flatMap(unit => unit.houseRoomList)
    const count = (status: number) => list.records.filter(row => row.status === status).length
    const shown = [list.total, cells.length, houses.records.flatMap(card => card.houseRoomList).length]
    // Compares the list, the community board and the house board with the same total in one go, so
    // a failure shows which of the three differs.
    expect([name, ...shown]).toEqual([name, ...shown.map(() => stat.totalRoomQuantity)])
    // The figure for let rooms covers two statuses of the list, 2 and 3; the others match one
    // status each.
    expect([
      name,
      stat.vacantQuantity,
      stat.rentAlreadyQuantity,
      stat.dispositionQuantity,
      closedQuantity(stat),
    ]).toEqual([name, count(1), count(2) + count(3), count(4), count(8)])
    // A filter that finds nothing would pass all comparisons above as 0 equals 0.
    expect(stat.totalRoomQuantity, name).toBeGreaterThan(0)
  }
})

it('counts no room as empty that is let', async () => {
  const { ask } = await start()
  // The range starts at 0, where a let room would turn up if it were counted as empty for no days.
  const filter = { vacantDaysBegin: 0, vacantDaysEnd: 10 }
  const { records } = await ask<Page<HouseRow>>('/app2b/house_decentralized/list', { ...filter, ...everything })
  expect(records.filter(row => row.status === RoomStatus.let || row.status === RoomStatus.livedIn)).toEqual([])
})

it('closes, locks and deletes exactly what it is asked to', async () => {
  const { ask, askAdmin, view } = await start()
  // The statuses come in the order of the room list, so each expectation below shows which room
  // changed and that the others didn't.
  const statuses = async () => (await view('h5')).roomList.map(({ status }) => status)
  expect(await statuses()).toEqual([1, 3, 8, 1])
  // Op 2 closes and op 1 opens. Only the last entry, h5c, goes from 1 to 8.
  await ask('/app2b/house/open_close_room', { houseId: 'h5c', op: 2 })
  expect(await statuses()).toEqual([1, 3, 8, 8])
  // The second room is let, so the house can't be closed as a whole.
  expect(await askAdmin('/app2b/house/house_open_close', { housePid: 'h5', op: 2 })).toMatchObject({
    msg: '房源存在未退租的租客合同，不可关闭',
  })
  // Opening the house brings both closed rooms back from 8 to 1 and leaves the let one at 3.
  await ask('/app2b/house/house_open_close', { housePid: 'h5', op: 1 })
  expect(await statuses()).toEqual([1, 3, 1, 1])

  await ask('/app2b/house_pub/lock', { houseId: 'h5b', lockedType: 1, lockedReason: 'lockReason-1' })
  // The neighbouring room is looked at too, to show that the lock holds for one room and not for
  // the house.
  expect([(await view('h5b')).lockedType, (await view('h5c')).lockedType]).toEqual([1, 0])
  await ask('/app2b/house_pub/lock', { houseId: 'h5b', lockedType: 0 })
  expect((await view('h5b')).lockedType).toBe(0)

  await ask('/app2b/house/delete_room', { id: 'h5c' })
  // Asked through askAdmin, because ask would drop the code that tells the room is gone.
  expect((await askAdmin('/app2b/house_share/view_room', { houseId: 'h5c' })).code).toBe('404')
  expect(await statuses()).toEqual([1, 3, 1])
  // Counted before the attempt, so that the refusal can be shown to have removed no building.
  const { total } = await ask<Page<BuildingCard>>('/app2b/house_centralized/diagram', {
    buildingProjectId: 'p3',
    ...everything,
  })
  expect((await askAdmin('/app2b/house_centralized/remove_building', { id: 'p3' })).code).toBe('400')
  expect(
    (await ask<Page<BuildingCard>>('/app2b/house_centralized/diagram', { buildingProjectId: 'p3', ...everything }))
      .total,
  ).toBe(total)
})

it('turns a house let whole into a shared one and back', async () => {
  const { ask, askAdmin, view } = await start()
  // Remembered before the change, since price and days of vacancy have to survive both
  // conversions.
  const { actualPrice, vacantDays } = await view('h1')
  await ask('/app2b/house/whole_to_share', { id: 'h1' })
  const shared = await view('h1')
  // The old id stays with the house, which now stands for its public area; what can be let has
  // moved to the new room A.
  expect(shared).toMatchObject({
    houseType: 2,
    roomName: '公区',
    roomList: [{ id: 'h1' }, { roomName: 'A', status: 1 }],
  })
  expect(await view(shared.roomList[1]!.id)).toMatchObject({ actualPrice, vacantDays })
  await ask('/app2b/house/share_to_whole', { id: 'h1' })
  // On the way back the price and vacancy return to h1 and the room list is empty again.
  expect(await view('h1')).toMatchObject({ houseType: 1, roomList: [], actualPrice, vacantDays, status: 1 })
  expect(await askAdmin('/app2b/house/whole_to_share', { id: 'h2' })).toMatchObject({
    msg: '房源存在未退租的租客合同，不可切换',
  })
})

it('keeps one after-rent tag at a time and writes down a new price', async () => {
  const { ask, view } = await start()
  // Type 1 marks a tenant who is moving out and type 3 one who is changing, as the fields checked
  // below show.
  const tag = (tagType: number, onOff: number) =>
    ask('/app2b/house/biz_house_make_tag', { houseId: 'h2', tagType, onOff, bizChangeProcessTime: '2030-05-01' })
  await tag(1, 1)
  // Nothing switches off type 1 by hand: setting type 3 has to clear it.
  await tag(3, 1)
  expect(await view('h2')).toMatchObject({
    isQuitApplyUndone: 0,
    isChangeApplyUndone: 1,
    changeApplyTime: parseDate('2030-05-01')!.getTime(),
  })
  await tag(3, 0)
  expect((await view('h2')).isChangeApplyUndone).toBe(0)
  await ask('/app2b/house/modify_price', { houseId: 'h2', actualPrice: 123_400, comment: '淡季' })
  expect((await view('h2')).actualPrice).toBe(123_400)
  const { records } = await ask<Page<{ content: string }>>('/app2b/house/modify_record_list', {
    houseId: 'h2',
    operationType: 1,
    current: 1,
    size: 1,
  })
  // Prices are stored in hundredths of a yuan, so 123_400 has to be written down as 1234元,
  // followed by the comment.
  expect(records[0]!.content).toContain('1234元/月，备注：淡季')
})

it('shows a steward the own department, with owners’ numbers masked, and lets nobody change what isn’t theirs', async () => {
  const { askAs, view } = await start()
  const ask = await askAs(steward)
  const { data } = await ask<Page<HouseRow>>('/app2b/house_decentralized/list', everything)
  // Comparing sets shows two things at once: no other department appears, and the list isn't
  // empty.
  expect(new Set(data.records.map(({ deptId }) => deptId))).toEqual(new Set(['d111']))
  const { renterContract, ownerContract } = (await ask<RoomSummary>('/app2b/house/pop_room', { houseId: 'h2' })).data
  // The same answer holds the tenant's number in full and the owner's with its four middle digits
  // starred.
  expect([renterContract!.renterPhone, ownerContract!.phone]).toEqual([
    expect.stringMatching(/^1\d{10}$/),
    expect.stringMatching(/^1\d\d\*{4}\d{4}$/),
  ])
  // Seeing a house isn't enough to change it: the steward has just read h2, yet a new price is
  // refused.
  expect(await ask('/app2b/house/modify_price', { houseId: 'h2', actualPrice: 1 })).toMatchObject({
    code: '400',
    msg: '您无权限修改',
  })
  const other = await askAs('13900020001')
  // For this person the house counts as not found, which differs from the 400 for a house that is
  // seen but may not be changed.
  expect((await other('/app2b/house_whole/view', { houseId: 'h2' })).code).toBe('404')
  expect((await other('/app2b/house/delete_house_pid', { housePid: 'h1' })).code).toBe('404')
  // Looks again as admin, to make sure that the refused deletion left the house in place.
  expect((await view('h1')).status).toBe(1)
})

it('answers the board of 5,000 rooms quickly', () => {
  const store = createStore({ size: 'large' })
  const me = findPerson(store, startSession(store, store.accounts.accounts[0]!).token)!
  // Calls the handler directly with a store and a person, so that no request or sign-in is part of
  // the measured time.
  const ask = (path: string, query: object) => handlers[path]!.handler(query as never, { store, me, visitor: me })
  const milliseconds = [1, 2, 3, 4, 5].map(current => {
    // The processor's time, because the clock also counts what else the machine is doing.
    const started = process.cpuUsage()
    ask('/app2b/house_decentralized/diagram', { current, size: 5, status: 1 })
    ask('/app2b/house_decentralized/status_stat', {})
    // cpuUsage counts in microseconds, hence the division.
    return process.cpuUsage(started).user / 1000
  })
  // The fastest of five runs counts, since the first ones also pay for warming up. Each run covers
  // a page of the board and the statistics together.
  expect(Math.min(...milliseconds)).toBeLessThan(100)
}, 120_000)
