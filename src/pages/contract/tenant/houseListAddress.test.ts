/*
 * Runs the three flows that open the house picker, and mounts the real picker on the input that
 * each flow passes. The mocked `open` stores that input in `screen`, and the mocked `useScreen`
 * hands the same object to the picker. What is ticked before and after choosing all, and what
 * reaches `finish`, is then compared.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { RoomStatus } from '@/areas/houses/codes'
import type { ContractHouse } from '@/areas/tenantContracts/api/record'
import { pickHousesForChange, pickOwnHouses, reduceHouses } from '@/areas/tenantContracts/flows/addHouses'
import { connectEndpoints } from '@/core/endpoint'
import HouseListAddress from './houseListAddress.vue'

/**
 * Shared by the flow and the picker, hence hoisted: the mock factory runs before the rest of the
 * module.
 */
const screen = vi.hoisted(() => ({ query: {}, input: {}, finish: vi.fn() }))
vi.mock(import('@/core/navigation'), async original => ({
  ...(await original()),
  open: (async (_route: string, _query: object, input: object) => void (screen.input = input)) as never,
  useScreen: (() => screen) as never,
}))

/** Opens the picker with these houses, chooses all that it offers, and answers what is ticked and what it gives back. */
async function chooseAll(open: () => unknown, records: Partial<ContractHouse>[]) {
  // Without this, lastCall could still hold the houses that an earlier test gave back.
  screen.finish.mockClear()
  // Requests whose url contains "check" are answered with 1; all others get the houses as a single
  // page.
  connectEndpoints(async ({ url }) => ({
    code: 200,
    data: url.includes('check') ? 1 : { records, total: 3, pages: 1 },
  }))
  // The flow must run first, as it fills screen.input. The mocked `open` resolves to nothing, so
  // the flow sees a picker that was left without a choice.
  await open()
  const ListScreen = {
    props: ['list'],
    template: '<div><slot v-for="row in list.rows" name="row" :row="row" /><slot name="footer" /></div>',
  }
  // VanButton becomes a plain `b`, which lets the confirming button be told apart from the
  // `button` in the bar that ticks everything.
  const stubs = { ListScreen, HouseLine: { template: '<p />' }, CheckIcon: true, VanButton: { template: '<b />' } }
  const picker = mount(HouseListAddress, { global: { stubs } })
  await flushPromises()
  const ticked = () => picker.findAll('[role=checkbox]').map(row => row.attributes('aria-checked') === 'true')
  const before = ticked()
  await picker.get('.bar button').trigger('click')
  await picker.get('b').trigger('click')
  await flushPromises()
  // If `finish` was not called, the fallback leaves `houses` undefined, and `given` becomes
  // undefined as well.
  const [houses] = (screen.finish.mock.lastCall ?? []) as [ContractHouse[]?]
  return { before, after: ticked(), given: houses?.map(({ houseId }) => houseId) }
}

// h2 is listed already: it is ticked from the start but left out of the answer, so the caller does
// not add it twice.
it('ticks the houses that are listed already, and gives the others back', async () => {
  const houses = [{ houseId: 'h1' }, { houseId: 'h2' }, { houseId: 'h3' }]
  expect(await chooseAll(() => pickOwnHouses('c', ['h2']), houses)).toEqual({
    before: [false, true, false],
    after: [true, true, true],
    given: ['h1', 'h3'],
  })
})

// h1 and h2 are both locked, yet h1 belongs to contract c and stays ticked, while h2 stays
// unticked even when all are chosen. Unlike in the test above, the houses ticked from the start
// are given back too.
it('keeps the houses that a contract has when it moves, also one that is locked for whoever comes next', async () => {
  const own = { houseId: 'h1', renterContractId: 'c', status: RoomStatus.let, lockedType: 1 }
  const locked = { houseId: 'h2', status: RoomStatus.vacant, lockedType: 1 }
  const vacant = { houseId: 'h3', status: RoomStatus.vacant }
  const open = () => pickHousesForChange('c', [own as ContractHouse], async () => true)
  expect(await chooseAll(open, [own, locked, vacant])).toEqual({
    before: [true, false, false],
    after: [true, false, true],
    given: ['h1', 'h3'],
  })
})

// Both houses end up ticked and confirmed, but nothing is given back through `finish`: closing the
// picker here would lose the choice for somebody who returns to it.
it('still has the houses that are to be given back when somebody returns from their settlement', async () => {
  const { after, given } = await chooseAll(() => reduceHouses('c'), [{ houseId: 'h1' }, { houseId: 'h2' }])
  expect([after, given]).toEqual([[true, true], undefined])
})
