import { expect, it } from 'vitest'
import type { HandoverLists, MeterLine } from '@/areas/handover/api'
import { MeterName, ValueType } from '@/areas/handover/codes'
import { chargesOf } from './charges'

type Reading = [value: number, meterId?: string]

const withMeters = (readings: Reading[]): HandoverLists => ({
  roomGoodsDeliveryList: [],
  pubGoodsDeliveryList: [],
  pubEnergyDeliveryList: [],
  buildingHouseEnergyDeliveryList: [],
  roomEnergyDeliveryList: readings.map(
    ([value, meterId]) => ({ name: MeterName.electric, valueType: ValueType.reading, value, meterId }) as MeterLine,
  ),
})

it.each<[string, Reading[], Reading[]]>([
  ['typed, in their order', [[100], [5000]], [[110], [5020]]],
  [
    'smart, in any order',
    [
      [5000, 'b'],
      [100, 'a'],
    ],
    [
      [110, 'a'],
      [5020, 'b'],
    ],
  ],
  ['one of each', [[5000, 'b'], [100]], [[110], [5020, 'b']]],
])('charges two meters of a kind each for its own use: %s', (_case, movedIn, movedOut) => {
  expect(chargesOf(withMeters(movedIn), withMeters(movedOut)).map(({ quantity }) => quantity)).toEqual([10, 20])
})
