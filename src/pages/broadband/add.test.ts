import { flushPromises, mount } from '@vue/test-utils'
import { h } from 'vue'
import { expect, it, vi } from 'vitest'
import { selectHouse } from '@/areas/houses/flows/selectHouse'
import { confirm } from '@/components/overlay/dialogs'
import { provideScreen } from '@/core/navigation/screen'
import { session } from '@/core/session'
import BroadbandForm from './add.vue'

const { records } = vi.hoisted(() => ({ records: { h1: undefined, h2: { id: 'b2', houseId: 'h2', ispName: '电信' } } }))
vi.mock('@/areas/houses/api/houses', async original => ({
  ...(await original<object>()),
  viewByHouseId: async ({ houseId }: { houseId: 'h1' | 'h2' }) => ({ code: 200, data: records[houseId] }),
}))
vi.mock('@/areas/houses/flows/selectHouse', () => ({ selectHouse: vi.fn() }))
vi.mock('@/components/overlay/dialogs', async original => ({ ...(await original<object>()), confirm: vi.fn() }))

function openForm() {
  const entry = { id: 'screen', route: 'pages/broadband/add', query: {}, forms: new Set() }
  const host = mount({ setup: () => (provideScreen(entry as never), () => h(BroadbandForm)) })
  const rowOf = (label: string) =>
    host.findAllComponents({ name: 'FormField' }).find(row => row.props('label') === label)!
  const choose = async (houseId: string) => {
    vi.mocked(selectHouse).mockResolvedValueOnce({ houseId, fullAddress: houseId } as never)
    await rowOf('房源地址').trigger('click')
    await flushPromises()
  }
  const shown = () => ['房源地址', '服务商名称'].map(label => rowOf(label).props('modelValue'))
  return { host, choose, shown, provider: () => rowOf('服务商名称').get('input') }
}

it('keeps what was typed for a new line, and asks before a house’s own record takes its place', async () => {
  const before = openForm()
  await before.choose('h1')
  await before.provider().setValue('城东宽带')
  session.end()
  before.host.unmount()

  const { choose, shown } = openForm()
  await flushPromises()
  expect(shown()).toEqual(['h1', '城东宽带'])
  vi.mocked(confirm).mockResolvedValueOnce(false)
  await choose('h2')
  expect(shown()).toEqual(['h1', '城东宽带'])
  vi.mocked(confirm).mockResolvedValueOnce(true)
  await choose('h2')
  expect(shown()).toEqual(['h2', '电信'])
})
