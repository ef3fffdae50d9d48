/*
 * Checks what the batch form keeps and what it drops when the account, the role, the way to charge
 * or a failed binding changes its list, and at the end whether a typed lock may go on to be bound.
 * startBatch runs useBatch inside a component that draws nothing and hands out its state with a
 * few helpers. A test changes that state, awaits shown so that watchers and requests catch up, and
 * then reads the result. Each mounted screen is unmounted at the end of its test.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { isConfirmed } from '@/areas/binding/flows/binding'
import type { DeviceKind } from '@/areas/binding/codes'
import { plainAccount } from '@/areas/binding/rules/vendors'
import { Edition } from '@/areas/devices/codes'
import { Brand, brandOf } from '@/areas/devices/rules/brands'
import { MeterRole, PriceMode } from '@/areas/meters/codes'
import { update } from '@/core/copy'
import { useBatch } from '@/pages/smart-device/components/useBatch'
import { startForms } from '../../testForms'

// A notice resolves at once, as nobody is there to close it; the module's other exports stay real.
vi.mock('@/components/overlay/dialogs', async original => ({ ...(await original<object>()), notice: async () => {} }))

async function startBatch(kind: DeviceKind = 'electric') {
  const { settled } = await startForms()
  let batch!: ReturnType<typeof useBatch>
  // useBatch has to run within setup for its watchers to belong to a component. Mounting calls
  // setup synchronously, so batch is set before the next line.
  const screen = mount({ setup: () => void (batch = useBatch(kind, undefined, () => ({}))), render: () => null })
  // The tick comes first: it lets watchers react and send their requests, which settled then waits
  // for.
  async function shown() {
    await nextTick()
    await settled()
  }
  function chooseAccount(id: string) {
    batch.state.account = { ...brandOf(kind, Brand.chaoyi)!, id }
    return shown()
  }
  return { ...batch, screen, shown, chooseAccount }
}

it('binds plain meters only where a list of houses without one has shown them', async () => {
  const { state, list, priceAll, screen, shown, chooseAccount } = await startBatch()
  await shown()
  // A plain meter has no device to choose, so a price is enough to make its rows count as filled.
  priceAll({ ...state.terms, unitPrice: 0.8 })
  const houses = () => state.filled.map(({ house }) => house.houseId)
  const before = houses()
  expect(before.length).toBeGreaterThan(0)
  await chooseAccount('account_26800138_4')
  // Brings up another list, whose houses must not turn into plain bindings afterwards.
  state.role = MeterRole.sub
  await shown()
  expect(list.rows.length).toBeGreaterThan(0)
  state.account = plainAccount('electric')
  await shown()
  priceAll({ ...state.terms, unitPrice: 0.8 })
  // Pricing all rows again gives the same houses as at the start, so none from the list in between
  // slipped in.
  expect(houses()).toEqual(before)
  screen.unmount()
})

it('keeps the prices over a look at the other way to charge, and tells which rows another account would cost', async () => {
  const { state, fillings, priceAll, screen, shown, chooseAccount } = await startBatch()
  await chooseAccount('first')
  priceAll({ ...state.terms, unitPrice: 0.8 })
  const [first, second] = [...fillings.values()]
  // One row departs from the common price, which shows whether coming back restores each row's own
  // price or just the common one.
  first!.terms.unitPrice = 0.95
  const prices = () => [state.terms, first!.terms, second!.terms].map(({ unitPrice }) => unitPrice)
  // Multi-rate clears all three flat prices; going back to flat has to bring 0.8, 0.95 and 0.8
  // again.
  for (const [mode, expected] of [
    [PriceMode.multiRate, [undefined, undefined, undefined]],
    [PriceMode.flat, [0.8, 0.95, 0.8]],
  ] as const) {
    state.priceMode = mode
    await shown()
    expect(prices()).toEqual(expected)
  }
  // The second row just follows the common price, so it does not count as something the user
  // entered.
  expect(state.entered).toEqual([first])
  screen.unmount()
})

it('lists the houses that failed with nothing filled in, so that no lock is sent again unseen', async () => {
  const { state, list, fillings, showFailed, screen, shown } = await startBatch('lock')
  await shown()
  const [first] = [...fillings.values()]
  // The row looks as it does after its lock was bound: a device is chosen and a lockId is there.
  update(first!, { device: { key: '1234', label: '1234', fields: { pwd: '1234' } }, lockId: 'bound' })
  expect(state.filled).toHaveLength(1)
  const { houseId } = first!.house
  await showFailed([houseId])
  // Polled, because the rows may arrive later than showFailed resolves.
  await expect.poll(() => list.rows).toMatchObject([{ houseId }])
  expect(state.filled).toEqual([])
  screen.unmount()
})

// The last column is the device key expected afterwards: a typed code stays, while a meter picked
// from a list is dropped and has to be chosen again.
it.each([
  ['a code that was typed', Brand.yimaxinnuo, Edition.standard, '1234'],
  ['no meter of a list', Brand.chaoyi, undefined, undefined],
])('keeps price and remark of a meter that failed, and %s', async (_what, brand, mode, kept) => {
  const { state, list, fillings, showFailed, screen, shown } = await startBatch()
  state.account = { ...brandOf('electric', brand)!, id: 'first', mode }
  await shown()
  const [first, second] = [...fillings.values()]
  const device = { key: '1234', label: '1234', fields: { uuid: '1234' } }
  // Two rows are filled but one fails, so a count of 1 at the end also shows that the other no
  // longer takes part.
  for (const one of [first!, second!]) update(one, { device, remark: '北墙', terms: { ...one.terms, unitPrice: 1.5 } })
  const { houseId } = first!.house
  await showFailed([houseId])
  await expect.poll(() => list.rows).toMatchObject([{ houseId }])
  const { device: left, remark, terms } = fillings.get(houseId)!
  // Without its device the row is not filled, whatever its price and remark, hence 0 in the second
  // case.
  expect([left?.key, remark, terms.unitPrice, state.filled.length]).toEqual([kept, '北墙', 1.5, kept ? 1 : 0])
  screen.unmount()
})

it('binds a typed lock that its vendor was not asked about, unless the vendor has to take it first', async () => {
  const { store } = await startForms()
  // Both vendors' requests are made to fail, so the two results differ just by how each failure is
  // taken: Lumio's typed lock goes on, vooct's does not.
  store.faults.add({ path: '/app2b/sd/door_lock/star/v2/get_lock_status', reply: { code: '500' } })
  store.faults.add({ path: '/app2b/sd/vooct/device_register', reply: { code: '500' } })
  const lock = { key: '860000000000001', label: '', fields: {}, isTyped: true }
  const goesOn = (brand: number) => isConfirmed({ kind: 'lock', account: { id: 'a', brand } }, lock)
  expect([await goesOn(Brand.lumio), await goesOn(Brand.vooct)]).toEqual([true, false])
})
