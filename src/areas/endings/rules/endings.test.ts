/*
 * Checks the settlement rules with plain data and no back end: the ways offered for a net, the
 * window for the leaving day, balances that move to another room, and staff's changes laid over
 * newly worked out lines. The fixtures are shared between tests, which works because the rules
 * return new lines and leave their input alone.
 */
import { expect, it } from 'vitest'
import { signed } from '@/areas/bills/rules/amounts'
import type { QuitLine } from '../api'
import { kindsMoved, withCarryOver } from './carryOver'
import { quitDateWindow, type DaySettings } from './days'
import { handlingsFor, lesseeNetOf, netOf } from './settlement'
import { withChanges } from '@/core/changes'
import { changesIn, likeness, newSince } from './lineChanges'

// A net of 0 is treated like money to receive. With nothing allowed, making a bill is still
// offered.
it.each([
  [0, [1, 2, 3], false, '生成待收账单 线下收款 标记坏账'],
  [-1, [1, 2, 3], true, '生成待付账单 线下付款 申请付款'],
  [-1, [], false, '生成待付账单'],
])('offers for a net of %i with %j', (net, allowed, markBadDebtFlag, names) => {
  const offered = handlingsFor(net, { holds: () => true, allowed, markBadDebtFlag })
  expect(offered.map(({ name }) => name).join(' ')).toBe(names)
})

// The first row selects neither limit by number of days, so 3 and 10 have no effect and the window
// ends twenty years after today. The third has no list, which means every option, and its 0 is a
// real limit: today. In the last, the applied day bounds both ends.
it.each<[DaySettings, string, string]>([
  [{ selectedList: [1, 2, 4, 5], canBeforeCurrent: 3, canLaterCurrent: 10 }, '2025-01-10', '2045-02-15'],
  [{ selectedList: [2, 5] }, '2025-02-01', '2025-02-28'],
  [{ canBeforeCurrent: 0, canLaterCurrent: 10 }, '2025-02-15', '2025-02-25'],
  [{ selectedList: [1, 4] }, '2025-02-20', '2025-02-20'],
])('bounds the leaving day by %j', (settings, min, max) => {
  const days = { today: '2025-02-15', begin: '2025-01-10', applied: '2025-02-20' }
  expect(quitDateWindow(settings, days)).toEqual({ min, max })
})

it('leaves the first day to a quit before the term', () => {
  const begin = '2025-03-05'
  // The month would end the window on 2025-02-28, before it starts, so the end is moved up to
  // `begin`.
  expect(quitDateWindow({ selectedList: [] }, { today: '2025-02-15', begin })).toEqual({ min: begin, max: begin })
})

const lines = [
  { feeDirection: 2, amount: 500, belongingMeterId: 'electric' },
  { feeDirection: 2, amount: 70, belongingMeterId: 'water' },
  { feeDirection: 1, amount: 9, feeBearer: 2 },
]
/**
 * One pair for each branch: `deviceAllow` leads to the room's own new meter, `pDeviceAllow` to the
 * shared one.
 */
const transfer = {
  electricMeter: { deviceAllow: true, originDeviceId: 'electric', newDeviceId: 'next', newDeviceHouseId: 'room' },
  coldWaterMeter: { pDeviceAllow: true, originPDeviceId: 'water', newPDeviceId: 'shared' },
}

it('leaves a carried balance and the lessee’s share out of the net, and brings a deselected balance back', () => {
  const both = withCarryOver(lines, transfer, [1, 2], 'room')
  expect(both.map(line => line.changeRoomMeterId)).toEqual(['next', 'shared', undefined])
  // With both carried, 500 and 70 drop out and the 9 is the lessee's, which leaves 0. Choosing
  // only kind 1 clears the water line's move, so its 70 counts as a refund again.
  expect([netOf(both), netOf(withCarryOver(both, transfer, [1], 'room')), lesseeNetOf(both)]).toEqual([0, -70, 9])
})

it('moves the same balances along once more, and otherwise those that the company moves', () => {
  const refused = withCarryOver(lines, transfer, [2], 'room')
  // The electric line is there but wasn't carried, so the usual kind 1 isn't consulted. Only a
  // balance without a line falls back on it, as in the next check.
  expect(kindsMoved(transfer, refused, [1])).toEqual([2])
  expect(kindsMoved(transfer, [], [1])).toEqual([1])
})

const refund = { feeSubjectId: 'rent', feeDirection: 2, amount: 500, systemFul: true }
const byHand = { feeSubjectId: 'repair', feeDirection: 1, amount: 80 }

it('tells of a balance that a refused settlement left out', () => {
  const balance = { ...refund, belongingMeterId: 'electric' }
  const grown = { ...balance, amount: 700 }
  // The hand-made line is no kin to the balance, so that is new. Against the earlier 500 the 700
  // is the same meter's line and nothing is new.
  expect([[byHand], [balance]].map(before => newSince(before, [grown]))).toEqual([[grown], []])
})

/** "rent 900": an amount to receive, or to pay with a minus. */
const linesOf = (text: string): QuitLine[] =>
  text.split(', ').map(words => {
    const [feeSubjectId, amount] = words.split(' ')
    // The sign becomes the direction: "rent -100" is direction 2 with amount 100.
    return { feeSubjectId, feeDirection: Number(amount) < 0 ? 2 : 1, amount: Math.abs(Number(amount)), systemFul: true }
  })

it.each([
  ['rent 900, penalty 50', 'rent 900, penalty 50, damage 8', 'rent 900'],
  ['rent 900', 'rent 900, damage 8', 'rent 900'],
  ['rent -100, penalty 50', 'rent -100, penalty 50, damage 8', 'nothing'],
  ['rent 800, penalty 50', 'rent 800, penalty 50, damage 8', ''],
])('asks of a refused settlement, where nobody tells what was changed in it, against %s', (newest, rows, now) => {
  const damage = { feeSubjectId: 'damage', feeDirection: 1, amount: 8, systemFul: false }
  const first = linesOf('rent 900, penalty 50')
  // Without `worked`, rent 800 differs from the first 900 and becomes an open decision, penalty 50
  // matches and is no change, and the damage counts as added.
  const changes = changesIn({ lines: [...linesOf('rent 800, penalty 50'), damage] }, first)
  const list = withChanges(linesOf(newest), changes, likeness)
  const say = ({ feeSubjectId, feeDirection, amount }: QuitLine) => `${feeSubjectId} ${signed(feeDirection, amount!)}`
  expect(list.rows.map(({ line }) => say(line)).join(', ')).toBe(rows)
  // The decision is open against the newest rent of 900, against nothing where rent has turned
  // into a refund, and settled where the newest is 800 too.
  expect(list.open.map(one => (one.now ? say(one.now) : 'nothing')).join()).toBe(now)
})
