/*
 * Runs `removalMark` and `mayRemove` together, from a note's family and subject to the final
 * answer.
 */
import { expect, it } from 'vitest'
import type { Mark } from '@/core/marks'
import type { FollowUpFamily } from '../api'
import { mayRemove, removalMark, type FollowUpSubject } from './removal'

const marks = new Set<Mark>(['mk_house_index_scbrgjjl', 'mk_source_tenant_scbrgjjl'])

// With `clueType` 2 the pool's mark is looked up, which `marks` lacks; without one the index is 0
// - 1 = -1, so there is no mark at all.
it.each<[FollowUpFamily, FollowUpSubject, object, boolean]>([
  ['houseWhole', { houseType: 2 }, {}, true],
  ['houseWhole', { houseType: 2 }, { createrId: 'other' }, false],
  ['houseWhole', { houseType: 2 }, { isManual: 0 }, false],
  ['houseWhole', { houseType: 3 }, {}, false],
  ['sourceTenant', { clueType: 1 }, {}, true],
  ['sourceTenant', { clueType: 2 }, {}, false],
  ['sourceTenant', {}, {}, false],
])('a note of %s %o, %o: %s', (family, subject, note, allowed) => {
  expect(mayRemove({ isManual: 1, createrId: 'me', ...note }, removalMark(family, subject), 'me', marks)).toBe(allowed)
})
