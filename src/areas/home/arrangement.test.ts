/*
 * Tests keepUnseen on single letters, where capitals stand for what is out of sight.
 */
import { expect, it } from 'vitest'
import { keepUnseen } from './arrangement'

it('leaves what the user does not see where it was', () => {
  const isSeen = (one: string) => one === one.toLowerCase()
  const arrange = (before: string, now: string) => keepUnseen([...before], isSeen, [...now]).join('')
  // B follows a, then C follows B.
  expect(arrange('aBCd', 'da')).toBe('daBC')
  expect(arrange('AbcD', 'c')).toBe('AcD')
  expect(arrange('ab', 'ba')).toBe('ba')
})
