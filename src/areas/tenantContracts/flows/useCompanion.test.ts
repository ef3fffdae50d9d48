import { expect, it } from 'vitest'
import type { Companion } from '../api/record'
import { useCompanion } from './useCompanion'

it('asks nobody about what only the gateway knows, and gives it back as it came', () => {
  const known = { id: '7', name: '林小满', phone: '13711112220', certificateNo: 'E12345678', renterContractId: '42' }
  const person = useCompanion({ typed: {} }, {} as Companion, known as unknown as Companion)
  person.form.name = '陈立'
  const question = person.question()!
  expect(question.words).toEqual(['手机号 尾号2220', '证件号码 尾号5678'])
  person.answer(question, false)
  expect(person.form).toMatchObject({ name: '陈立', id: '7', renterContractId: '42' })
})
