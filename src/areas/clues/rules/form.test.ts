/*
 * Checks the lead form's rules on plain objects. `completion` is spread over the stored lead,
 * because what matters is which stored names its result replaces and which it leaves alone.
 */
import { expect, it } from 'vitest'
import { problemOf } from '@/components/form/useForm'
import type { ClueForm } from '../api'
import { Pool } from '../codes'
import { clueRules, completion, newHouse, presetClue } from './form'

const blank = (): ClueForm => ({ clueType: Pool.private, name: '', phone: '' })

it('takes the codes of a company’s settings also as texts', () => {
  const form = blank()
  presetClue(form, { gender: { default: '2' }, leasePeriod: { default: '3' } }, true)
  expect(completion('renter', form, [], [])).toMatchObject({ leasePeriodName: '半年' })
  expect(form.gender).toBe(2)
  // 1.5 in 万元 is 1.5 × 1,000,000 fen, hence 1,500,000.
  expect(newHouse({ price: { default: '1.5', unit: '2' as never } })).toMatchObject({ price: 1_500_000, unit: 2 })
})

it('leaves a choice that it doesn’t know its name', () => {
  const stored = { ...blank(), leasePeriod: 7, leasePeriodName: '两年' }
  // 7 is no known period, so `completion` leaves the key out and the spread keeps 两年.
  expect({ ...stored, ...completion('renter', stored, [], []) }).toMatchObject({ leasePeriodName: '两年' })
})

it('sends the name of a follow-up status with its number, not the one before', () => {
  const edited = { ...blank(), followStatus: 2, followStatusName: '来电' }
  expect({ ...edited, ...completion('renter', edited, [], []) }).toMatchObject({ followStatusName: '来访' })
})

// The third column is `hadOne`: an emptied number is a problem only where there was one, but ten
// digits are refused even where there was none.
it.each([
  ['138****5678', '', true],
  ['13800005678', '', true],
  ['1380000567', '请输入正确的手机号', false],
  ['', '请输入正确的手机号', true],
  ['', '', false],
])('saves a lead whose number is "%s": "%s"', (phone, problem, hadOne) => {
  const form = { ...blank(), name: '王芳', phone }
  expect(problemOf(form, clueRules({}, form, hadOne))).toBe(problem)
})
