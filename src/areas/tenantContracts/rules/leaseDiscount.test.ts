/*
 * Checks the discount rules on plain data: how options get their label and scheme, how a rent is
 * cut, and which agreed discounts are added to the offer.
 */
import { expect, test } from 'vitest'
import { calculatePrice, formerOptions, normalizeOptions, resolveSchemeId } from './leaseDiscount'

test('discounts', () => {
  const options = normalizeOptions({ schemeId: 's', options: [{ value: 9.5 }, { value: 8, schemeId: 't' }] })
  expect(options.map(option => option.label)).toEqual(['无折扣', '9.5折', '8折'])
  expect([resolveSchemeId(9.5, options), resolveSchemeId('8', options), resolveSchemeId('', options)]).toEqual([
    's',
    't',
    null,
  ])
  // 3333.33 is 333333 fen; times 9.5 and divided by 10 that is 316666.35, rounded to 316666 fen.
  expect([calculatePrice('3333.33', 9.5), calculatePrice(3000, ''), calculatePrice(3000, undefined)]).toEqual([
    3166.66, 3000, 3000,
  ])
})

test('an agreed discount that is offered no more stays on offer once', () => {
  const agreed = { discount: 9.3, leaseDiscountSchemeId: 'former' }
  const offered = normalizeOptions({ options: [{ value: 9.5 }] })
  // A number and its string share one value, 9.5 is on offer already, and '' and the last text
  // give 0 and NaN, so none adds an option.
  for (const present of [agreed, { discount: '9.3' }, { discount: '9.5' }, { discount: '' }, { discount: '减免100' }])
    expect(formerOptions(offered, [agreed, present])).toEqual([{ label: '9.3折', value: '9.3', schemeId: 'former' }])
})
