/*
 * Checks the global search through its endpoints: which texts a query looks at, and in what order
 * bills and contracts come back. The first two tests pick their records from the seeded backend by
 * their traits, so the seed has to hold such records. The last one signs its own contracts to get
 * a known order.
 */
import { expect, it } from 'vitest'
import { addDays, addMonths } from '../../clock'
import { startBackend } from '../../testBackend'
import { addressOf } from '../houses/rooms'
import { customerOf } from '../people/customers'
import { currentContract, signTenantContract } from '../tenantContracts/actions'
import { startLetting } from '../tenantContracts/testSetup'

it('looks in the chosen field only, and at every address that a record has', async () => {
  const { post, store, signIn } = await startBackend()
  const { token } = await signIn('13800000001')
  // The second of several rooms is searched for below, which would fail if only a contract's first
  // room were looked at.
  const contract = store.tenantContracts.all().find(({ roomIds }) => roomIds.length > 1)!
  const room = store.houses.rooms.get(contract.roomIds[1])!
  const { phone } = customerOf(store, contract)
  // Without a room, this order can be found only by the address that it carries itself.
  const order = store.workOrders.all().find(one => one.kind === 'repair' && !one.roomId)!
  // This application belongs to a check-in, so its name has to be reached through the stay instead
  // of a contract.
  const ofStay = store.applications.all().find(one => one.kind === 'quit' && one.checkInId)!
  const occupant = customerOf(store, store.checkIns.get(ofStay.checkInId)!)
  // Each case ends with the field (1 address, 2 name, 3 phone) and the expected total. The phone
  // is searched twice: it is found as a phone and must not be found as an address.
  const cases = [
    ['house', room.id, phone, 3, 1],
    ['house', room.id, phone, 1, 0],
    ['renter_contract', contract.id, addressOf(store, room), 1, 1],
    ['repair', order.id, order.fullAddress, 1, 1],
    ['room_quit_apply', ofStay.id, occupant.name, 2, 1],
  ] as const
  for (const [kind, id, fuzzyKeyword, fuzzyQueryType, total] of cases) {
    // The id narrows the search to one record, so the total is 1 or 0 whatever else contains the
    // keyword.
    const { data } = await post(`/app2b/golbal_search/list_${kind}`, { id, fuzzyKeyword, fuzzyQueryType }, token)
    expect(data, `${kind} by ${fuzzyQueryType}`).toMatchObject({ total })
  }
})

it('finds the bill that is owed longest first', async () => {
  const { post, store, signIn } = await startBackend()
  const { token } = await signIn('13800000001')
  // The renter of h16 needs five bills or more, as a full page is expected below.
  const fuzzyKeyword = customerOf(store, currentContract(store, 'h16')!).name
  const { data } = await post('/app2b/golbal_search/list_bill', { fuzzyKeyword, current: 1, size: 5 }, token)
  const due = (data as { records: { id: string }[] }).records.map(({ id }) => store.bills.get(id)!.due)
  expect(due).toHaveLength(5)
  // `toSorted` returns a copy, so the order received is really compared with the sorted one.
  expect(due).toEqual(due.toSorted((one, other) => one - other))
  // Shows that the top bill is overdue and not merely the earliest of those to come.
  expect(due[0]).toBeLessThan(Date.now())
})

it('finds the contract that runs before later and ended ones', async () => {
  const { store, ask, terms } = await startLetting()
  const present = currentContract(store, 'h2')!
  const room = store.houses.rooms.get('h2')!
  const begin = addDays(present.end, 1)
  // Both run for six months: `next` begins the day after the present contract ends, `mistaken` a
  // year after that.
  const [next, mistaken] = [0, 1].map(years => {
    const first = addMonths(begin, 12 * years)
    return signTenantContract(store, { ...terms, roomIds: [room.id], begin: first, end: addMonths(first, 6) })
  })
  // It was signed last, so newest first alone would put it on top. Once ended, it has to drop
  // behind the other two.
  mistaken!.ended = { how: 'void', time: store.now(), reason: '' }
  const { records } = await ask<{ records: { id: string }[] }>('/app2b/golbal_search/list_renter_contract', {
    ...{ fuzzyKeyword: addressOf(store, room), current: 1, size: 5 },
  })
  // Only the first two places are fixed; older contracts of the room may follow.
  expect(records.slice(0, 2).map(({ id }) => id)).toEqual([present.id, next!.id])
})
