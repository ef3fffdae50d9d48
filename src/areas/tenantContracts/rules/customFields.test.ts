/*
 * Pins that a custom field is locked only when `unEditable` is 1 and a value came: 0 counts as
 * one, an empty string doesn't.
 */
import { expect, it } from 'vitest'
import { isLockedIn } from './customFields'

it.each([
  [1, '甲', true],
  [1, 0, true],
  [1, '', false],
  [1, undefined, false],
  [0, '甲', false],
])('with unEditable %j, a field that came with %j is locked: %j', (unEditable, value, isLocked) => {
  const config = { mark: 'm', unEditable, customFieldConfig: { name: '楼层', type: 6 } }
  expect(isLockedIn(config, { m: value })).toBe(isLocked)
})
