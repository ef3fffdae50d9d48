import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import TabChild from '@/components/common/TabChild.vue'
import PickerSelect from '@/components/pickers/PickerSelect.vue'
import { connectEndpoints } from '@/core/endpoint'
import { session } from '@/core/session'
import CollectionCode from './index.vue'

const wallets = [
  { id: 'w', alias: '青禾公寓', status: 1, platform: 3 },
  { id: 'v', alias: '青禾二店', status: 1, platform: 3 },
]
const replies = { list_auth: wallets, get_account_setting: { isEnableUniversalCollectionCode: 1 } }

async function open() {
  connectEndpoints(async ({ url }) => ({
    code: 200,
    data: Object.entries(replies).find(([name]) => url.includes(name))?.[1] ?? [],
  }))
  const AppScreen = { template: '<div><slot name="top" /><slot /></div>' }
  const screen = mount(CollectionCode, { global: { stubs: { AppScreen, CodeCard: true } } })
  await flushPromises()
  return screen
}

it('keeps what was typed for a collection while another kind of code is shown', async () => {
  const screen = await open()
  const turnTo = async (kind: string) => {
    screen.getComponent(TabChild).vm.$emit('update:modelValue', kind)
    await flushPromises()
  }
  const name = () => screen.get<HTMLInputElement>('[data-field$="renterName"] input')
  await turnTo('custom')
  await name().setValue('林小满')
  await turnTo('tenant')
  await turnTo('wallet')
  await turnTo('custom')
  expect(name().element.value).toBe('林小满')
})

it('collects into the same wallet after a lost session', async () => {
  const screen = await open()
  screen.getComponent(PickerSelect).vm.$emit('update:modelValue', 'v')
  session.end()
  screen.unmount()
  expect((await open()).getComponent(PickerSelect).text()).toContain('青禾二店')
})
