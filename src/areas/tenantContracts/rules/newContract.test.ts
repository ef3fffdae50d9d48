import { expect, test } from 'vitest'
import { refusalOf } from './newContract'

test('names the contract before the check-in that holds a house', () => {
  const held = { renterContractIdList: ['c'], houseCheckIdList: ['i'] }
  expect([
    refusalOf('reserveAdd', held),
    refusalOf('changeRoom', { houseCheckIdList: ['i'] }),
    refusalOf('contractAdd', {}),
  ]).toEqual(['所选房源已有租客合同，无法新增预定', '所选房源已有入住信息，无法换房', ''])
})
