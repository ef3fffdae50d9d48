import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import { Brand, brandOf } from '@/areas/devices/rules/brands'
import { PriceMode } from '@/areas/meters/codes'
import { useBatch } from '@/pages/smart-device/components/useBatch'
import { startForms } from '../../testForms'

it('keeps the prices of a batch when the other way to charge is chosen by mistake', async () => {
  const { settled } = await startForms()
  let batch!: ReturnType<typeof useBatch>
  const screen = mount({ setup: () => void (batch = useBatch('electric', undefined, () => ({}))), render: () => null })
  const { state, fillings, priceAll } = batch
  async function chooseAccount(id: string) {
    state.account = { ...brandOf('electric', Brand.chaoyi)!, id }
    await nextTick()
    await settled()
  }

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
