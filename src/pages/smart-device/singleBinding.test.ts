import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { pickInto } from '@/areas/binding/flows/binding'
import VendorChooser from '@/areas/devices/components/VendorChooser.vue'
import { Brand, brandOf } from '@/areas/devices/rules/brands'
import { PriceMode } from '@/areas/meters/codes'
import { connectEndpoints } from '@/core/endpoint'
import { HOME, openPath, screens, startNavigation } from '@/core/navigation/navigator'
import { registerScreens } from '@/core/navigation/routes'
import ScreenHost from '@/core/navigation/ScreenHost.vue'
import binding from './singleBinding.vue'

vi.mock('@/areas/binding/flows/binding', async original => ({ ...(await original<object>()), pickInto: vi.fn() }))

it('keeps the picked meter over a look at prices by the time of day, but not for another account', async () => {
  connectEndpoints(async () => ({ code: 200 }))
  registerScreens({ 'pages/smart-device/singleBinding': binding })
  startNavigation({ first: () => ({ route: HOME }), unknownRoute: () => {}, exit: () => {} })
  openPath('pages/smart-device/singleBinding?kind=electric&houseId=h1')
  const screen = mount(ScreenHost, { props: { entry: screens.at(-1)! } })
  const chooseAccount = (id: string) =>
    screen.getComponent(VendorChooser).vm.$emit('update:modelValue', { ...brandOf('electric', Brand.chaoyi)!, id })
  async function turnTo(mode: PriceMode) {
    await flushPromises()
    screen.getComponent({ name: 'SegmentSwitch' }).vm.$emit('update:modelValue', mode)
    await nextTick()
    return screen.text().includes('7号表')
  }
  const look = async () => [await turnTo(PriceMode.multiRate), await turnTo(PriceMode.flat)]
  await flushPromises()
  chooseAccount('first')
  for (const [mode, key] of [
    [PriceMode.multiRate, '6'],
    [PriceMode.flat, '7'],
  ] as const) {
    await turnTo(mode)
    vi.mocked(pickInto).mockImplementationOnce(
      async form => void (form.device = { key, label: `${key}号表`, fields: {} }),
    )
    await screen.get('[data-field$=device]').trigger('click')
    await turnTo(mode === PriceMode.flat ? PriceMode.multiRate : PriceMode.flat)
    await turnTo(mode)
    expect(screen.text(), 'after a slip').toContain(`${key}号表`)
  }
  expect(await look()).toEqual([false, true])
  chooseAccount('second')
  expect(await look()).toEqual([false, false])
})
