/*
 * Checks two rules for starting a contract: the message that refuses a held house, and whether the
 * lead stays linked when a reservation is given.
 */
import { expect, test } from 'vitest'
import { linksOf } from './entry'
import { refusalOf } from './newContract'

// An empty string means no refusal. `isAllowReserve` lifts it for a reservation even though both
// lists are filled.
test('names the contract before the check-in that holds a house', () => {
  const held = { renterContractIdList: ['c'], houseCheckIdList: ['i'] }
  expect([
    refusalOf('reserveAdd', held),
    refusalOf('reserveAdd', { ...held, isAllowReserve: 1 }),
    refusalOf('changeRoom', { houseCheckIdList: ['i'] }),
    refusalOf('contractAdd', {}),
  ]).toEqual(['所选房源已有租客合同，无法添加预定', '', '所选房源已有入住信息，无法换房', ''])
})

test("leaves a lead open where somebody else's reservation is signed", () => {
  const lead = { id: 'l', name: '江一舟', phone: '13900000001' }
  const other = { name: '周立夏', phone: '13900000002' }
  const links = (reservation?: Pick<typeof lead, 'name' | 'phone'>, prospect = lead) =>
    linksOf({ type: 'sourceTenant' }, prospect, reservation).bizId
  expect([links(), links(lead), links(other)]).toEqual(['l', 'l', undefined])
  // A masked phone is matched by the digits it shows: the ending 0001 fits the lead, 0002 doesn't.
  const masked = (phone: string) => links({ ...lead, phone })
  expect([masked('139****0001'), masked('139****0002')], 'masked').toEqual(['l', undefined])
  // With the phone blank, the name is what still tells the two apart.
  const keptBack = { ...lead, phone: '' }
  expect([links(lead, keptBack), links(other, keptBack)], 'kept back').toEqual(['l', undefined])
})
