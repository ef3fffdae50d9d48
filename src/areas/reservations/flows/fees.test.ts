/*
 * Checks that what people did to the fees outlasts a change of department: changes are recorded
 * against one department's usual fees and then applied to another's.
 */
import { expect, test } from 'vitest'
import type { ContractFee } from '@/areas/billPlan/api'
import { agreedFees, feeChanges } from './fees'

/**
 * `w10` stands for subject `w` at price 10, so a subject has one letter here.
 */
const fees = (text: string) =>
  text.split(' ').map(word => ({ feeSubjectId: word[0], price: Number(word.slice(1)) }) as ContractFee)
const written = (lines: ContractFee[]) => lines.map(({ feeSubjectId, price }) => `${feeSubjectId}${price}`).join(' ')

test.each([
  ['the same', 'w10 n20', 'w15 p30'],
  ['one that asks for the added fee too', 'w10 p99', 'w15 p30'],
  ['one that asks for another fee', 'k50', 'k50 w15 p30'],
])('keeps the fees that were agreed when the department becomes %s', (_, usual, agreed) => {
  const changes = feeChanges(fees('w10 n20'), fees('w15 p30'))
  expect(written(agreedFees(fees(usual), changes))).toBe(agreed)
})

// Striking out `w` is handed on as `before` while `k` rises from 50 to 60, so neither change gets
// lost.
test('leaves out a fee that was struck out, though another department without it came between', () => {
  const changes = feeChanges(fees('k50'), fees('k60'), feeChanges(fees('w10 k50'), fees('k50')))
  expect(written(agreedFees(fees('w10 k50'), changes))).toBe('k60')
})
