/*
 * Checks when a stored value locks a custom field, and how proposed defaults give way to those of
 * another department without overwriting a choice.
 */
import { expect, it } from 'vitest'
import type { CustomFieldConfig } from '@/core/api/configuration'
import { CustomFieldType, isLockedIn, withCustomDefaults } from './customFields'

// Zero counts as filled and locks the field, while an empty text leaves it open.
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

it('fills in what the department proposes, and keeps what somebody has chosen', () => {
  const field = (mark: string, type: number, preset?: string | string[]): CustomFieldConfig => ({
    mark,
    default: preset,
    customFieldConfig: { name: mark, type },
  })
  const { oneChoice, severalChoices } = CustomFieldType
  const first = [field('use', oneChoice, '自住'), field('pets', severalChoices, ['猫']), field('plate', 6, '浙A')]
  const second = [field('use', oneChoice, '宿舍'), field('pets', severalChoices), field('plate', 6, '浙B')]
  const begun = withCustomDefaults({ customValues: {} }, first, false)
  expect(begun.customValues).toEqual({ use: '自住', pets: ['猫'], plate: '浙A' })
  // The remembered defaults are an object of their own, so they still say 浙A and this value now
  // counts as a choice.
  begun.customValues.plate = '浙C'
  // `pets` still held its former default and the second department proposes none, so it
  // disappears.
  expect(withCustomDefaults(begun, second, false).customValues).toEqual({ use: '宿舍', plate: '浙C' })
  // No former defaults are remembered here, so `use` stays, and `plate` gets no default because it
  // is not a choice.
  const stored = { customValues: { use: '自住' } }
  expect(withCustomDefaults(stored, second, true).customValues, 'of a contract that exists').toEqual({ use: '自住' })
})
