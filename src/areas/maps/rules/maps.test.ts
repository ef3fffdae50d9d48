/*
 * Checks the rules behind the maps as plain functions, without a map or a server: when to ask for
 * bubbles, what they say and how they look, how cities, districts and addresses are matched, and
 * how vacant rooms are described. Most cases are tables whose rows sit just on either side of a
 * limit or show which of two rules wins.
 */
import { expect, it } from 'vitest'
import { MapLayer, ProjectPointType, VacancyLayout } from '../codes'
import { briefHouseLines, houseLines, projectLines, toBubbles } from './bubbles'
import { afterLocating, matchDistrict, streetOf } from './cities'
import { vacancyWarnings } from './decisions'
import { needsNewBubbles, scopeAt } from './layers'
import { chooseSides } from './placement'
import { toggleHouseType } from './vacancyFilters'
import { ownerLine, readinessIcons, vacancyState, vacancyTip, vacantRoomName } from './vacantRoom'

const point = (name: string, count: number) => ({ id: name, name, count, lat: 30, lng: 120, areaName: '' })
/**
 * Moves the centre north by so many kilometres. 111.2 has to equal the kilometres per degree in
 * `distance`, or the rows at 0.49 and 0.51 would no longer enclose the limit of 0.5.
 */
const at = (zoom: number, kilometres = 0) => ({ zoom, centre: { lat: 30 + kilometres / 111.2, lng: 120 } })

// The city view ends at zoom 12, so 12 against 13 asks anew however short the move. Within one
// view a zoom asks anew only if the centre stayed exactly where it was.
it.each([
  ['crosses into the city view', at(13), at(12, 0.1), true],
  ['crosses into the streets', at(12), at(13, 0.1), true],
  ['only zooms', at(14), at(13), true],
  ['zooms and hardly moves', at(14), at(13, 0.1), false],
  ['drags a little', at(14), at(14, 0.49), false],
  ['drags further', at(14), at(14, 0.51), true],
])('asks anew when the user %s: %#', (_name, asked, now, expected) => {
  expect(needsNewBubbles(asked, now)).toBe(expected)
})

it('asks for the whole city or line from afar, and around the centre from near', () => {
  expect(scopeAt(at(12))).toEqual({ layerLevel: MapLayer.districts })
  expect(scopeAt(at(12), 'line')).toEqual({ layerLevel: MapLayer.stations, lineId: 'line' })
  // Near the ground the chosen line no longer matters, so `lineId` must be absent from the scope.
  expect(scopeAt(at(13), 'line')).toEqual({ layerLevel: MapLayer.communities, centre: at(13).centre })
})

it.each([
  [point('古荡新村西区', 1500), MapLayer.communities, '古荡新村西区(1500套)'],
  [point('翠苑三区', 0), MapLayer.aroundPlace, '翠苑三区'],
  [point('浦东新区', 1500), MapLayer.districts, '浦东新区(1500套)'],
  [point('集庆门大街', 999), MapLayer.stations, '集庆门大街(999套)'],
])('writes the bubble of %o', (place, layer, text) => {
  // Districts come as two lines and the others as one; joining them lets one table hold both.
  expect(houseLines(place, layer).join('')).toBe(text)
})

// The limits for names and counts are separate: 1500 is shortened but its name of four characters
// isn't, while 999 stays and its name of five gets dots.
it.each([
  [point('古荡新村西区', 1500), MapLayer.communities, '古荡新村西区(1500套)'],
  [point('浦东新区', 1500), MapLayer.districts, '浦东新区(999+套)'],
  [point('集庆门大街', 999), MapLayer.stations, '集庆门大街...(999套)'],
  [point('临安区', 0), MapLayer.districts, '临安区'],
])('writes the brief bubble of %o', (place, layer, text) => {
  expect(briefHouseLines(place, layer).join('')).toBe(text)
})

it('writes the bubbles of projects', () => {
  const district = { ...point('高新技术区', 1000), type: ProjectPointType.district, houseCount: 36 }
  expect(projectLines(district, MapLayer.districts)).toEqual(['999+ 个 36间', '高新技术区...'])
  // Without a `houseCount` the project still shows its rooms, as 0.
  expect(projectLines({ ...point('青禾公寓滨江店', 1), type: ProjectPointType.project }, MapLayer.communities)).toEqual(
    ['青禾公寓滨江店 0间'],
  )
})

it('marks visits on communities only, and leaves out what has no position', () => {
  // Point d has latitude 0, which counts as no position, so four points give three looks. Point b
  // is both visited and selected, and selected wins.
  const points = [point('a', 1), point('b', 1), point('c', 1), { ...point('d', 1), lat: 0 }]
  const looks = (layer: MapLayer) =>
    toBubbles({ layer, points }, houseLines, { visited: ['a', 'b'], selectedId: 'b' }).map(({ look }) => look)
  expect(looks(MapLayer.communities)).toEqual(['visited', 'selected', 'place'])
  expect(looks(MapLayer.districts)).toEqual(['district', 'district', 'district'])
})

it('moves bubbles out of each other’s way', () => {
  // Boxes 80 wide at 0, 45 and 90 each overlap the next, but the first and third don't touch, so
  // only the middle one has to change sides.
  const row = [0, 45, 90, 400].map(x => ({ x, y: 0, width: 80, height: 30 }))
  expect(chooseSides(row)).toEqual(['over', 'under', 'over', 'over'])
})

const named = (...names: string[]) => names.map(name => ({ id: name, name }))

// A city that isn't open is reported as closed even when nothing was chosen before; only among
// open cities does the earlier choice make the difference between going and offering.
it.each([
  ['杭州', '杭州', 'go'],
  ['杭州', undefined, 'go'],
  ['杭州', '上海', 'offer'],
  ['南京', '上海', 'closed'],
  ['南京', undefined, 'closed'],
])('located in %s with %s chosen: %s', (located, chosen, step) => {
  expect(afterLocating(located, chosen, named('杭州', '上海'))).toBe(step)
})

// Names longer than two characters lose their last one before matching, so "东区" stays whole and
// can't fit "东湖区". "东西湖区" contains the stem "西湖" but doesn't begin with it, which isn't enough.
it.each([
  ['洪山区', ['洪山新区', '武昌区'], '洪山新区'],
  ['江岸区', ['江岸区', '江岸'], '江岸'],
  ['东区', ['东湖区', '东区'], '东区'],
  ['西湖区', ['东西湖区'], undefined],
  ['', ['西湖区'], undefined],
])('finds the district %s among %j', (mapName, names, expected) => {
  expect(matchDistrict(named(...names), mapName)?.name).toBe(expected)
})

// A district is cut off only at the start or behind a province or city, so one in the middle of a
// street's description stays. If nothing would be left, the whole address is kept.
it.each([
  ['杭州市西湖区文二西路118号', '文二西路118号'],
  ['浙江省杭州市滨江区闻涛路1288号', '闻涛路1288号'],
  ['西湖区古翠路2号', '古翠路2号'],
  ['湖滨路西湖区府旁', '湖滨路西湖区府旁'],
  ['杭州市西湖区', '杭州市西湖区'],
])('keeps of the address %s what stands behind the district', (address, street) => {
  expect(streetOf(address, named('西湖区', '滨江区'))).toBe(street)
})

// Types 1 and 2 can be chosen together, 3 stands alone, and a tap on the only chosen type leaves
// it chosen.
it.each([
  [[1, 2], 1, [2]],
  [[2], 2, [2]],
  [[1], 2, [1, 2]],
  [[1, 2], 3, [3]],
  [[3], 3, [3]],
  [[3], 2, [2]],
])('turns the house types %j of the area view by a tap on %i into %j', (chosen, type, expected) => {
  expect(toggleHouseType(chosen, type, VacancyLayout.byArea)).toEqual(expected)
})

// The object is valid JSON but no array, so it tests the check that follows the parsing.
it.each([null, '', '{"a":1}', 'nonsense', 5])('has no warning levels for the decision %j', decision => {
  expect(vacancyWarnings.read({ onOff: 1, value: decision })).toEqual([])
})

// An expired contract outranks the days remaining, and a booking outranks them in the tip.
it.each([
  [{ status: 3, isContractBeExpired: 1, renterRemainingDays: 5 }, '已到期', '租约已到期'],
  [{ status: 3, renterRemainingDays: 5 }, '预到期', '5天内到期'],
  [{ status: 3, renterRemainingDays: 5, isBook: 1 }, '预到期', '有预定'],
  [{ status: 3 }, '预到期', undefined],
  [{ status: 4, vacantDays: 9 }, '配置中', undefined],
  [{ status: 1, vacantDays: 12 }, '空置12天', undefined],
  [{ status: 1, vacantDays: -3 }, '空置0天', undefined],
  [{ status: 1, vacantDays: 0 }, '空置', undefined],
] as const)('says of the room %o: %s', (room, state, tip) => {
  expect([vacancyState(room).text, vacancyTip(room)?.text]).toEqual([state, tip])
})

it('names a room by its kind, and hides the end of the owner’s contract without the right', () => {
  const room = { roomName: 'A', doorplate: '601', fullRoomName: '601-A', roomLevelName: '舒适型', roomTypeName: '单间' }
  expect(vacantRoomName({ ...room, houseType: 2 })).toBe('601-A(舒适型)')
  expect(vacantRoomName({ ...room, houseType: 3, rentalMode: 2 })).toBe('601 • A-单间')
  // Looks for any digit instead of a fixed text, so no part of the date can slip through.
  expect(ownerLine({ hbizOwnerEndTime: Date.UTC(2031, 5, 15) }, false)).not.toMatch(/\d/)
})

// The last argument, 30, is the lowest power that still counts as good: 30 gives green and 29 red.
// A lock with status 2 is red even at 90.
it.each([
  [{ onlineStatus: 1, power: 30 }, 1, ['green', 'green', 'none']],
  [{ onlineStatus: 1, power: 29 }, 2, ['red', 'red', 'none']],
  [{ onlineStatus: 2, power: 90 }, -1, ['red', 'red', 'none']],
])('colours the lock %o and a meter with the valve %i', (lock, valveStatus, tones) => {
  const doorLock = { id: 'l', brand: 1, brandName: '', onlineStatusName: '', ...lock }
  const orders = { isRepairUndone: 0, isCleanUndone: 0, isDistributionUndone: 0 } as const
  const icons = readinessIcons({ doorLock, electricMeter: { id: 'm', valveStatus }, ...orders }, 30)
  expect(icons.map(({ tone }) => tone)).toEqual(tones)
})
