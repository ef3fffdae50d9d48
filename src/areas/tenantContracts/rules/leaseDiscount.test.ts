import { expect, test } from 'vitest'
import { calculatePrice, normalizeOptions, resolveSchemeId } from './leaseDiscount'

test('discounts', () => {
  const options = normalizeOptions({ schemeId: 's', options: [{ value: 9.5 }, { value: 8, schemeId: 't' }] })
  expect(options.map(option => option.label)).toEqual(['无折扣', '9.5折', '8折'])
  expect([resolveSchemeId(9.5, options), resolveSchemeId('8', options), resolveSchemeId('', options)]).toEqual([
    's',
    't',
    null,
  ])
  expect([calculatePrice('3333.33', 9.5), calculatePrice(3000, ''), calculatePrice(3000, undefined)]).toEqual([
    3166.66, 3000, 3000,
  ])
})
