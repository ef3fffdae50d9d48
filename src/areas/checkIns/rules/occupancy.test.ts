import { expect, test } from 'vitest'
import { isOccupancyExceeded } from './occupancy'

const limit = { userLimit: 3, userSurplus: 3, breakUserTotal: 0, value: 0 }
test.each([
  ['3 more beside a tenant', limit, { togetherList: 3 }, true],
  ['2 more beside a tenant', limit, { togetherList: 2 }, false],
  ['2 for 1 place', { ...limit, userSurplus: 1 }, { togetherList: 2 }, true],
  ['the same on a contract form', { ...limit, userSurplus: 1 }, { togetherList: 2, isAdd: false }, false],
  ['no place left, and no number for it', { userLimit: 2, value: 0 }, { togetherList: 1 }, true],
  ['two leave', { ...limit, breakUserTotal: 2 }, { togetherList: 4 }, false],
  [
    'one place, an enterprise with one occupant',
    { ...limit, userLimit: 1, userSurplus: 1 },
    { togetherList: 1, customerType: 2 },
    false,
  ],
  ['no limit', { ...limit, userLimit: 0 }, { togetherList: 9 }, false],
  ['the limit is off', { ...limit, value: 1 }, { togetherList: 9 }, false],
  ['no answer', undefined, { togetherList: 9 }, false],
])('%s', (_, known, people, expected) => {
  expect(isOccupancyExceeded(known, people)).toBe(expected)
})
