/*
 * Checks the rules behind the board of houses: what a room cell shows, which filters a link opens,
 * how tenants, owners and devices read, how floors merge and how projects are chosen. Most results
 * are flattened to short strings or arrays before they are compared. The inputs are cut down to
 * the fields that a rule reads, hence the casts on buildings and rooms.
 */
import { expect, test } from 'vitest'
import { parseDate } from '@/core/date'
import type { BuildingCard, RoomCell } from '../api/board'
import { floorsOf } from './floors'
import { openingFilters } from './openingFilters'
import { chosenBuildings, toggleBuilding, toggleProject, type ChosenProject } from './projectChoice'
import { lockState, meterState, ownerOf, tenantOf } from './quickLinks'
import { deviceIcons, roomState } from './roomCell'

// Status 2 alone reads free; the same status with a stay in `checkInInfo` reads let.
test.each([
  [{ status: 1 }, 'free'],
  [{ status: 2 }, 'free'],
  [{ status: 2, checkInInfo: { houseCheckInId: 'c' } }, 'let'],
  [{ status: 3 }, 'let'],
  [{ status: 4 }, 'due'],
  [{ status: 8 }, 'off'],
] as const)('a room with %o reads %s', (room, state) => {
  expect(roomState(room)).toBe(state)
})

const lock = { id: 'l', brand: 1, brandName: '', onlineStatusName: '' }
/**
 * Spread before the case's own fields, so a case that sets `isRepairUndone` overrides the 0 here.
 */
const undone = { isRepairUndone: 0, isCleanUndone: 0, isDistributionUndone: 0 } as const

test.each([
  ['nothing bound', {}, 'lock none, zap none, droplet none'],
  [
    'a lock at the mark is low',
    { doorLock: { ...lock, onlineStatus: 1, power: 20 } },
    'lock red, zap none, droplet none',
  ],
  [
    'a lock that keeps its charge to itself',
    { doorLock: { ...lock, onlineStatus: 1 } },
    'lock blue, zap none, droplet none',
  ],
  ['a lock above it', { doorLock: { ...lock, onlineStatus: 1, power: 21 } }, 'lock blue, zap none, droplet none'],
  [
    'offline, water cut off, a repair',
    {
      doorLock: { ...lock, onlineStatus: 2, power: 9 },
      waterMeter: { id: 'w', valveStatus: 2 },
      isRepairUndone: 1 as const,
    },
    'lock grey, zap none, droplet grey, wrench blue',
  ],
  [
    'meters supply',
    { electricMeter: { id: 'e', valveStatus: 0 }, waterMeter: { id: 'w', valveStatus: 3 } },
    'lock none, zap orange, droplet red',
  ],
])('icons of a cell: %s', (_, room, expected) => {
  // The 20 is the mark for a low charge. The icon counts the mark itself as low: 20 is red, 21 is
  // blue. An offline lock stays grey even at 9.
  expect(
    deviceIcons({ ...undone, ...room }, 20)
      .map(({ name, tone }) => `${name} ${tone}`)
      .join(', '),
  ).toBe(expected)
})

// The number in the link isn't always the status: "18" becomes status 8, while "15" and "12" set
// other filters. The second row is a text of two quote characters, and filters nothing, like a
// missing status.
test.each([
  [undefined, {}],
  ["''", {}],
  ['3', { status: 3 }],
  ['18', { status: 8 }],
  ['15', { isLocked: 1 }],
  ['12', { bizStatus: 7 }],
])('a link with the status %s opens the list with %o', (status, filters) => {
  expect(openingFilters(status)).toEqual(filters)
})

const contract = { renterContractId: 'c', renterContractMainId: '', renterModelType: 1, customerType: 1 }
const at = (text: string) => parseDate(text)!.getTime()
const wang = {
  renterName: '王芳',
  renterPhone: '138',
  renterBeginTime: at('2026-01-01'),
  renterEndTime: at('2026-12-31'),
}

// A deposit of 150000 reads as 1500元, so amounts are held in hundredths. In the second case the 90
// in `depositMonth` isn't printed as months; the amount takes its place.
test.each([
  [
    'a contract',
    { renterContract: { ...contract, ...wang, depositMonth: 1, periodMonth: 3 } },
    ['王芳', '138', '2026.01.01-2026.12.31', '押1付3'],
  ],
  [
    'a deposit of its own',
    { renterContract: { ...contract, depositMonth: 90, periodMonth: 1, deposit: 150000 } },
    ['', '', '', '押1500元付1'],
  ],
  [
    'a stay paid at once',
    { checkInInfo: { houseCheckInId: 's', houseCheckInName: '李雷', periodMonth: 99 } },
    ['李雷', '', '', '一次性付'],
  ],
  [
    'a stay by the month',
    { checkInInfo: { houseCheckInId: 's', houseCheckInEndTime: at('2026-05-01') } },
    ['', '', '2026.05.01', '每月结算'],
  ],
])('the tenant by %s', (_, room, expected) => {
  // `Object.values` follows the order of the keys, so reordering what `tenantOf` returns breaks
  // these cases even if the values are right.
  expect(Object.values(tenantOf(room)!)).toEqual(expected)
})

test('an owner who shares the rent has no terms of payment', () => {
  const ownerContract = {
    contractId: 'o',
    name: '',
    phone: '',
    managerName: '周经理',
    managerPhone: '139',
    beginTime: 0,
    endTime: 0,
    depositMonth: 1,
    periodMonth: 3,
    deposit: 0,
    ownerContractMode: 2,
  }
  // Name and phone are the manager's here, where the owner's are empty. Times of 0 give no period,
  // and mode 2 leaves the terms empty although 1 and 3 months are set.
  expect(ownerOf({ ownerContract })).toEqual({ name: '周经理', phone: '139', period: '', terms: '' })
})

test('how devices read', () => {
  // In words a charge is low only below the mark, so 20 still reads online, where the icon is
  // already red.
  expect(lockState({ id: 'l', onlineStatus: 1, power: 20 }, 20).text).toBe('在线')
  expect(lockState({ id: 'l', onlineStatus: 1, power: 19 }, 20).text).toBe('电量低于20%')
  expect(lockState({ id: 'l', onlineStatus: 1 }, 20).text).toBe('在线')
  expect(lockState({ id: 'l', onlineStatus: 2, power: 9 }, 20).text).toBe('已离线')
  expect(meterState({ id: 'e', valveStatus: -1 }, 'electric').text).toBe('状态异常')
  expect(meterState({ id: 'w', valveStatus: -1 }, 'water').text).toBe('状态未知')
  expect(meterState(undefined, 'water').text).toBe('未绑定')
})

test('a building’s floors, each once', () => {
  const floor = (number: number, isBillOverdue: 0 | 1 = 0) => ({
    floor: number,
    roomList: [{ isBillOverdue } as RoomCell],
  })
  const unit = (...floorList: ReturnType<typeof floor>[]) => ({
    buildingNo: '1',
    unit: '',
    floorList,
    buildingPublicHouseRoomDTOList: [],
  })
  // Floor 2 stands in both units and is overdue only in the second, so the merged floor must keep
  // the arrears of either. The public rooms of the project come out as an entry ahead of the
  // lowest floor.
  const building = {
    buildingList: [unit(floor(10), floor(2)), unit(floor(-1), floor(2, 1))],
    buildingProjectPublicHouseRoomList: [{} as RoomCell],
  } as unknown as BuildingCard
  expect(floorsOf(building).map(entry => entry.floor + (entry.hasArrears ? '!' : ''))).toEqual([
    '公区',
    '-1',
    '2!',
    '10',
  ])
})

test('projects are chosen whole or by building', () => {
  const building = (id: string) => ({ id, buildingNo: id, unit: '' })
  const one = { id: 'p1', name: '西溪', buildingInfoList: ['a', 'b', 'c'].map(building) }
  const other = { id: 'p2', name: '滨江', buildingInfoList: [building('d')] }
  const text = (choice: readonly ChosenProject[]) =>
    choice.map(({ name, buildingInfoId }) => `${name}:${buildingInfoId.join('')}`).join(' ')

  let choice = toggleBuilding(toggleProject([], other), one, 'a')
  expect(text(choice)).toBe('滨江: 西溪:a')
  choice = toggleBuilding(toggleBuilding(choice, one, 'b'), one, 'c')
  // Once a, b and c are all ticked, the list of ids is emptied: an empty list stands for the whole
  // project.
  expect(text(choice)).toBe('滨江: 西溪:')
  expect(chosenBuildings(choice, one)).toEqual(['a', 'b', 'c'])
  // Taking b out of a whole project has to spell out the others first, which leaves a and c.
  choice = toggleBuilding(choice, one, 'b')
  expect(text(choice)).toBe('滨江: 西溪:ac')
  // Without its last building the project leaves the choice; kept with an empty list, it would
  // read as chosen whole.
  choice = toggleBuilding(toggleBuilding(choice, one, 'a'), one, 'c')
  expect(text(toggleProject(choice, other))).toBe('')
})
