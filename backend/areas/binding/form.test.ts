import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { bindRow, isConfirmed } from '@/areas/binding/flows/binding'
import type { DeviceKind } from '@/areas/binding/codes'
import { blankFilling } from '@/areas/binding/rules/requests'
import { plainAccount } from '@/areas/binding/rules/vendors'
import { Brand, brandOf } from '@/areas/devices/rules/brands'
import { MeterRole, PriceMode } from '@/areas/meters/codes'
import { update } from '@/core/copy'
import { useBatch } from '@/pages/smart-device/components/useBatch'
import { startForms } from '../../testForms'
import { devicesOf, isBound } from './devices'

vi.mock('@/components/overlay/dialogs', async original => ({ ...(await original<object>()), notice: async () => {} }))

async function startBatch(kind: DeviceKind = 'electric') {
  const { settled } = await startForms()
  let batch!: ReturnType<typeof useBatch>
  const screen = mount({ setup: () => void (batch = useBatch(kind, undefined, () => ({}))), render: () => null })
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

it('keeps the prices of a batch when the other way to charge is chosen by mistake', async () => {
  const { state, fillings, priceAll, screen, chooseAccount } = await startBatch()
  await chooseAccount('first')
  priceAll({ ...state.terms, unitPrice: 0.8 })
  const [first, second] = [...fillings.values()]
  first!.terms.unitPrice = 0.95
  const prices = () => [state.terms, first!.terms, second!.terms].map(({ unitPrice }) => unitPrice)
  state.priceMode = PriceMode.multiRate
  expect(prices()).toEqual([undefined, undefined, undefined])
  state.priceMode = PriceMode.flat
  expect(prices()).toEqual([0.8, 0.95, 0.8])

  // Another account has prices of its own.
  await chooseAccount('second')
  for (const mode of [PriceMode.multiRate, PriceMode.flat]) state.priceMode = mode
  expect(state.terms.unitPrice).toBeUndefined()
  screen.unmount()
})

it('takes the price of water along to another account and back', async () => {
  const { state, fillings, priceAll, screen, shown, chooseAccount } = await startBatch('water')
  await shown()
  priceAll({ ...state.terms, unitPrice: 3 })
  const [first, second] = [...fillings.keys()]
  fillings.get(first!)!.terms.unitPrice = 3.5
  const prices = () => [state.terms, ...[first, second].map(id => fillings.get(id!)!.terms)].map(one => one.unitPrice)
  await chooseAccount('first')
  expect(prices()).toEqual([3, 3, 3])
  priceAll({ ...state.terms, unitPrice: 4 })
  state.account = plainAccount('water')
  await shown()
  expect(prices()).toEqual([4, 3.5, 4])
  screen.unmount()
})

it('binds plain meters only where a list of houses without one has shown them', async () => {
  const { state, list, priceAll, screen, shown, chooseAccount } = await startBatch()
  await shown()
  priceAll({ ...state.terms, unitPrice: 0.8 })
  const houses = state.filled.map(({ house }) => house.houseId)
  await chooseAccount('account_26800138_4')
  state.role = MeterRole.sub
  await shown()
  expect(list.rows.length).toBeGreaterThan(0)
  state.account = plainAccount('electric')
  await shown()
  expect(state.filled.map(({ house }) => house.houseId)).toEqual(houses)
  screen.unmount()
})

it('brings back no remark that was removed, whatever kind of meter is looked at', async () => {
  const { state, fillings, screen, shown, chooseAccount } = await startBatch()
  await chooseAccount('first')
  const [first] = [...fillings.keys()]
  for (const remark of ['北墙', '']) {
    fillings.get(first!)!.remark = remark
    for (const role of [MeterRole.sub, MeterRole.main]) {
      state.role = role
      await shown()
    }
    expect(fillings.get(first!)!.remark).toBe(remark)
  }
  screen.unmount()
})

it.each([
  ['named', 1],
  ['not named', 2],
])('goes on with the houses that failed when they are %s', async (_how, listed) => {
  const { fillings, list, showFailed, screen, chooseAccount } = await startBatch()
  await chooseAccount('first')
  const [first, second] = [...fillings.values()]
  for (const filling of [first!, second!])
    update(filling, {
      device: { key: '1', label: '', fields: {} },
      remark: '北墙',
      terms: { ...filling.terms, unitPrice: 0.95 },
    })
  const { houseId } = first!.house
  await showFailed(listed === 1 ? [houseId] : [])
  await expect.poll(() => list.rows).toHaveLength(listed)
  const { device, remark, terms } = fillings.get(houseId)!
  expect([device, remark, terms.unitPrice]).toEqual([undefined, ...(listed === 1 ? ['北墙', 0.95] : ['', undefined])])
  screen.unmount()
})

it('sends no lock again that has failed, unless it is entered anew', async () => {
  const { state, fillings, showFailed, screen, shown } = await startBatch('lock')
  await shown()
  const [first] = [...fillings.values()]
  update(first!, { device: { key: '1234', label: '1234', fields: { pwd: '1234' } }, lockId: 'bound' })
  expect(state.filled).toHaveLength(1)
  await showFailed([first!.house.houseId])
  expect(state.filled).toEqual([])
  screen.unmount()
})

it('keeps the prices of sub meters that failed', async () => {
  const { state, list, fillings, showFailed, screen, shown, chooseAccount } = await startBatch()
  await chooseAccount('account_26800138_4')
  state.role = MeterRole.sub
  state.subAccount = { ...brandOf('electric', Brand.chaoyi)!, id: 'account_26800138_4' }
  await shown()
  const { houseId } = list.rows[0]!
  const filling = fillings.get(houseId)!
  update(filling, { device: { key: '1', label: '', fields: {} }, meterSubType: 'light' })
  filling.terms.unitPrice = 0.95
  await showFailed([houseId])
  expect(fillings.get(houseId)).toMatchObject({ device: undefined, meterSubType: 'light', terms: { unitPrice: 0.95 } })
  screen.unmount()
})

it('binds a typed lock that its vendor was not asked about, unless the vendor has to take it first', async () => {
  const { store } = await startForms()
  store.faults.add({ path: '/app2b/sd/door_lock/star/v2/get_lock_status', reply: { code: '500' } })
  store.faults.add({ path: '/app2b/sd/vooct/device_register', reply: { code: '500' } })
  const lock = { key: '860000000000001', label: '', fields: {}, isTyped: true }
  const goesOn = (brand: number) => isConfirmed({ kind: 'lock', account: { id: 'a', brand } }, lock)
  expect([await goesOn(Brand.lumio), await goesOn(Brand.vooct)]).toEqual([true, false])
})

it('keeps what was noted of a door whose lock was refused', async () => {
  const { store } = await startForms()
  const { sn } = devicesOf(store, 'lock', Brand.hbs).find(isBound)!
  const row = blankFilling({ houseId: 'h4', fullAddress: '' })
  const account = { id: 'account_26800138_21', brand: Brand.hbs }
  const device = { key: sn, label: sn, fields: { deviceId: sn, sn } }
  expect(await bindRow({ kind: 'lock', account }, row, { device, remark: '北门' })).toEqual({})
  expect(row.remark).toBe('北门')
})
