// @vitest-environment node
import { expect, it } from 'vitest'
import type { RentScheme } from '@/areas/houses/api/houses'
import type { HouseView } from '@/areas/houses/api/view'
import { blankPrices } from '@/areas/houses/rules/prices'
import { editableOf } from '@/areas/houses/rules/convert'
import { blankHouse, blankNewHouse, blankNewRoom, blankProject, filled } from '@/areas/houses/rules/records'
import { blankBuilding, planFloors } from '@/areas/houses/rules/roomNumbers'
import { startBackend } from '../../testBackend'
import { currentContract } from '../tenantContracts/actions'

/**
 * Gives each test its own started backend and two signed-in users. Requests go out as the first
 * user unless another token is passed, and place borrows department and maintainer from h1 so that
 * a new house names valid staff.
 */
async function start() {
  const { store, post, signIn } = await startBackend()
  const [{ token }, steward] = await Promise.all([signIn('13800000001'), signIn('13800000002')])
  const send = <Data>(path: string, body: object, as = token) => post<Data>(`/app2b/${path}`, body, as)
  const { deptId, maintainerId } = store.houses.rooms.get('h1')!.home
  return { store, send, steward: steward.token, place: { communityId: 'hz2', deptId, maintainerId } }
}

/**
 * The address that new houses are given here; sending it twice is what makes the second house a
 * duplicate.
 */
const door = { buildingNo: '88', doorplate: '101', currentFloor: '1', totalFloor: '6', houseArea: 80 }

// Sends one valid house with a single thing wrong each time, and checks the store once the
// refusals are through.
it('writes nothing of a shared house that it refuses', async () => {
  const { store, send, steward, place } = await start()
  const room = (roomName: string) => ({ ...blankNewRoom(), roomName, actualPrice: 100_000 })
  const house = { ...blankNewHouse(), ...place, ...door, roomList: [room('A'), room('B')] }
  const add = (changes: object, as?: string) => send('house_share/add', { ...house, ...changes }, as)
  // Taken before the refused requests. The repeated name A comes to light only after the house and
  // its first room have been processed, so an equal count shows that nothing half-done stayed
  // behind.
  const count = store.houses.rooms.size

  expect((await add({}, steward)).msg).toContain('暂无权限')
  expect((await add({ roomList: [room('A'), room('A')] })).msg).toContain('「A」已存在')
  expect((await add({ roomList: [{ ...room('A'), actualPrice: 0.5 }] })).msg).toContain('不是有效的金额')
  expect((await add({ communityId: 'hzAudited' })).msg).toContain('未审核通过')
  expect((await add({ deptId: 'd200' })).msg).toBe('请选择所属部门')
  expect(store.houses.rooms.size).toBe(count)
  // The array awaits its elements in order: the first request creates the house, the second meets
  // the same address and gets the code for an existing house.
  expect([(await add({})).code, (await add({})).code]).toEqual(['200', '8111'])
  // One house with rooms A and B makes three records, as the public area is a room too; the
  // refused repeat adds none.
  expect(store.houses.rooms.size).toBe(count + 3)
})

it('lets a rent by the square metre follow the area, and keeps a property that was not sent', async () => {
  const { store, send } = await start()
  // Sets the rent to 4550 per square metre, so the total depends on the area that the edit below
  // changes.
  await send('house/fee_scheme_edit', { ...blankPrices(), houseId: 'h1', priceMode: 2, actualPrice: 4550 })
  const { data: view } = await send<HouseView>('house_whole/view?houseId=h1', {})
  // Held from before the edit, as the value that the home must still match afterwards.
  const { property } = store.houses.rooms.get('h1')!.home
  // Starts from what the view returns, as the edit form does, then changes the area and leaves the
  // owners out.
  const form = { ...filled(blankHouse(), editableOf(view)), id: 'h1', houseArea: 100, propertyOwnerList: undefined }

  expect((await send('house_whole/edit', form)).code).toBe('200')
  // 4550 times the new area of 100 gives 455_000, although the edit itself sent no price.
  expect(store.houses.rooms.get('h1')).toMatchObject({ price: 455_000, home: { property } })
})

it('adds rooms under free numbers, and ends a building and its project with their last floor', async () => {
  const { store, send, place } = await start()
  const building = { ...blankBuilding(), buildingNo: '1', isExcludeFour: 1 }
  // Plans one floor with three rooms, which become 101, 102 and 103.
  const buildingInfoFormList = [{ ...building, floorList: planFloors([3], building) }]
  const { data: id } = await send<string>('house_centralized/batch_add', {
    ...blankProject(),
    ...place,
    name: '新店',
    buildingInfoFormList,
  })
  const floor = {
    buildingProjectId: id,
    buildingInfoId: store.houses.buildings.by('project', id)[0]!.id,
    floor: 1,
    floorNo: 1,
  }
  // These helpers read the store anew on each call, so an expectation sees the state after the
  // latest request.
  const rooms = () => store.houses.rooms.all().filter(({ home }) => home.projectId === id)
  const doors = () => rooms().map(({ name }) => name)
  const heights = () => [...new Set(rooms().map(({ home }) => home.floors))]

  // After 103 the next number would be 104; the building leaves out fours, so the room becomes
  // 105.
  await send('house_centralized/add_building_house_room', floor)
  expect(doors()).toEqual(['101', '102', '103', '105'])
  // The floor is sent as the string '1' and must still be recognised as the existing floor 1.
  expect((await send('house_centralized/add_floor', { ...floor, floor: '1', roomQuantity: 1 })).msg).toBe(
    '该楼层已存在',
  )

  // A second floor raises the height stored with the homes of the whole project; a single value in
  // the set means that none was missed.
  await send('house_centralized/add_floor', { ...floor, floor: '2', roomQuantity: 1 })
  expect(heights()).toEqual([2])
  await send('house_centralized/delete_floor', { ...floor, floor: 2 })
  expect(heights()).toEqual([1])
  // Floor 1 is the last one left, so its rooms go and looking up the project finds nothing.
  await send('house_centralized/delete_floor', floor)
  expect([doors(), store.houses.projects.get(id)]).toEqual([[], undefined])
})

it('keeps what is in use, and the pictures of the platform', async () => {
  const { store, send } = await start()
  // Needs a room with both a room type and a current contract, so that the same room can block
  // deleting its floor, closing it and deleting its type.
  const { id, home, roomTypeId } = store.houses.rooms
    .all()
    .find(room => room.roomTypeId && currentContract(store, room.id))!
  const floor = { buildingProjectId: home.projectId, buildingInfoId: home.buildingId, floor: home.floor }

  expect((await send('house_centralized/delete_floor', floor)).msg).toContain('不可删除')
  expect((await send('house_centralized/batch_enable_disable', { idList: [id], level: 1, op: 2 })).msg).toContain(
    '不可关闭',
  )
  expect((await send('house_centralized/room_type_delete', { id: roomTypeId })).msg).toContain('还存在房间')
  expect((await send('picture_library/remove', { id: 'pictures3' })).msg).toBe('平台素材不可修改')
})

it('shows the lowest rents by period also where the usual one is 0', async () => {
  const { send } = await start()
  // The period is the sole base price that gets sent, next to the blank usual one.
  const period = { timeType: 1, beginTime: '', endTime: '', price: 150_000 }
  await send('house/fee_scheme_edit', { ...blankPrices(), houseId: 'h1', basePriceType: 1, priceRuleList: [period] })
  const { data } = await send<HouseView>('house_whole/view?houseId=h1', {})
  // toMatchObject also compares the length of an array, so exactly one period must come back.
  expect(data.priceRuleList).toMatchObject([{ price: 150_000 }])
})

it('charges the fees of the house whatever the payment, and its own terms of one where a payment has them', async () => {
  const { send } = await start()
  const fee = (feeSubjectId: string, price: number) => ({ feeSubjectId, price, periodMonth: 0 })
  // The monthly payment brings its own price for water but says nothing of care.
  const monthly = { periodMonth: 1, isDefault: 1, type: 2, percent: 10_500, otherExpensesList: [fee('water', 2000)] }
  const otherExpenses = [fee('water', 1000), fee('care', 3050)]
  await send('house/fee_scheme_edit', { ...blankPrices(), houseId: 'h1', otherExpenses, rentSchemeList: [monthly] })
  const { data } = await send<RentScheme[]>('house/list_pay_period_other_fee', { id: 'h1' })
  const feesOf = (months: number) =>
    data.find(({ periodMonth }) => periodMonth === months)!.otherExpensesList.map(one => one.price)
  // Monthly payment has water at its own 2000 and care at the 3050 of the house. Paying by three
  // months has no scheme here, so both fees come from the house, with water at 1000.
  expect([feesOf(1), feesOf(3)]).toEqual([
    [2000, 3050],
    [1000, 3050],
  ])
})
