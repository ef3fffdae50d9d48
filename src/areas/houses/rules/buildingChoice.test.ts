/*
 * Plays sequences of taps on a building of two floors with two rooms each, then compares the
 * description and the ticks. Every tap maps one choice to the next, so a case is a list folded
 * from left to right, starting from nothing.
 */
import { expect, it } from 'vitest'
import type { ChosenBuilding } from '../api/floors'
import * as rules from './buildingChoice'

const floors = [1, 2].map(floor => ({
  floor,
  roomList: [1, 2].map(number => ({ id: `r${floor}${number}`, doorplate: `${floor}0${number}` })),
}))
const [first] = floors as [(typeof floors)[0]]
type Tap = (choice: ChosenBuilding) => ChosenBuilding
const all: Tap = choice => rules.toggleAll(choice, floors)
const building: Tap = choice => rules.toggleWholeBuilding(choice, floors)
const floor: Tap = choice => rules.toggleFloor(choice, floors, first)
const wholeFloor: Tap = choice => rules.toggleWholeFloor(choice, floors, first)
const room =
  (index: number): Tap =>
  choice =>
    rules.toggleRoom(choice, floors, first, first.roomList[index]!)

// Unticking room 101 ends the wholeness of floor 1 and of the building, but not of floor 2.
// Ticking it again restores the tick, not the wholeness, so the text lists 101 and 102 while the
// ticks read "all".
it.each<[string, Tap[], string, rules.Ticks]>([
  ['everything', [all], '云栖1栋', 'all'],
  ['everything, twice', [all, all], '云栖1栋 ', 'none'],
  ['a building less one room', [building, room(0)], '云栖1栋 102、2层', 'some'],
  ['a room ticked again is no whole floor', [building, room(0), room(0)], '云栖1栋 101、102、2层', 'all'],
  ['a building taken back', [building, building], '云栖1栋 1层、2层', 'all'],
  ['a floor', [floor], '云栖1栋 1层', 'some'],
  ['a floor taken out of a building', [building, floor], '云栖1栋 2层', 'some'],
  ['a whole floor taken back', [wholeFloor, wholeFloor], '云栖1栋 101、102', 'some'],
])('%s', (_name, taps, text, ticks) => {
  const choice = taps.reduce(
    (now, tap) => tap(now),
    rules.nothingOf({ buildingInfoId: 'b', name: '云栖', buildingNo: '1' }),
  )
  expect([rules.describeChoice(choice), rules.ticksOf(choice, floors)]).toEqual([text, ticks])
})
