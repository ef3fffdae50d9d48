/*
 * Runs `splitBrands` for each kind and compares brand codes in order; a number as the last value
 * checks only the length of the second list.
 */
import { expect, it } from 'vitest'
import { splitBrands, type BrandKind } from './brands'

it.each<[BrandKind, number[], number[] | undefined, number[], number[] | number]>([
  ['lock', [1, 99, 8, 1], [8, 2, 35], [0, 99, 8, 1, 1], [2, 35]],
  ['electric', [1, 99, 8, 3], [], [0, 1, 99, 3], []],
  ['water', [], undefined, [0], 9],
  ['entrance', [1, 23], [23, 25], [23], [25]],
])('offers %s brands for the accounts %j', (kind, brands, enabled, authorised, others) => {
  // Ids come from the index, so two accounts of one brand stay distinct.
  const accounts = brands.map((brand, index) => ({ id: `a${index}`, brand, thirdPartyAccountId: '' }))
  const [first, second] = splitBrands(kind, accounts, enabled).map(list => list.map(({ brand }) => brand))
  expect(first).toEqual(authorised)
  expect(typeof others === 'number' ? second!.length : second).toEqual(others)
})
