import { expect, it } from 'vitest'
import type { ClueForm } from '../api'
import { Pool } from '../codes'
import { completion, newHouse, presetClue } from './form'

const blank = (): ClueForm => ({ clueType: Pool.private, name: '', phone: '' })

it('takes the codes of a company’s settings also as texts', () => {
  const form = blank()
  presetClue(form, { gender: { default: '2' }, leasePeriod: { default: '3' } })
  expect(completion('renter', form, [], [])).toMatchObject({ leasePeriodName: '半年' })
  expect(form.gender).toBe(2)
  expect(newHouse({ price: { default: '1.5', unit: '2' as never } })).toMatchObject({ price: 1_500_000, unit: 2 })
})

it('leaves a choice that it doesn’t know its name', () => {
  const stored = { ...blank(), leasePeriod: 7, leasePeriodName: '两年' }
  expect({ ...stored, ...completion('renter', stored, [], []) }).toMatchObject({ leasePeriodName: '两年' })
})
