/*
 * Builds the talent columns for a form with and without a rent, and compares whether a rule for
 * payablePrice comes out of them.
 */
import { expect, it } from 'vitest'
import { columnRules } from '@/components/configured/columns'
import type { SignerForm } from '../../rules/convert'
import { talentColumns } from './signerColumns'

it.each([
  [undefined, []],
  [200_000, ['payablePrice']],
])('asks for the rent before a subsidy only where there is a rent: %s', (price, asked) => {
  // Both cases share this setting, so only the rent can make the difference.
  const settings = { payablePrice: { isShow: 1, required: 1 } } as const
  const columns = talentColumns({ form: { price }, variant: {} } as never, settings as never, {
    categories: [],
    educations: [],
  })
  const rules = columnRules({ columns }, {} as SignerForm)
  expect(rules.flatMap(({ field }) => (field === 'payablePrice' ? field : []))).toEqual(asked)
})
