import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { h } from 'vue'
import { selectHouse } from '@/areas/houses/flows/selectHouse'
import { confirm } from '@/components/overlay/dialogs'
import { provideScreen } from '@/core/navigation/screen'
import BroadbandForm from './add.vue'

const records: Record<string, object> = { old: { id: 'b1', ispName: '电信' }, older: { id: 'b2', ispName: '移动' } }
vi.mock('@/areas/houses/api/houses', async original => ({
  ...(await original<object>()),
  viewByHouseId: async ({ houseId }: { houseId: string }) => ({ code: 200, data: records[houseId] }),
}))
vi.mock('@/areas/houses/flows/selectHouse', () => ({ selectHouse: vi.fn() }))
vi.mock('@/components/overlay/dialogs', async original => ({ ...(await original<object>()), confirm: vi.fn() }))

it("asks before a house's own record takes the place of what was typed, and only then", async () => {
  const entry = { id: 'screen', route: 'pages/broadband/add', query: {}, forms: new Set() }
  const host = mount({ setup: () => (provideScreen(entry as never), () => h(BroadbandForm)) })
  const rowOf = (label: string) =>
    host.findAllComponents({ name: 'FormField' }).find(row => row.props('label') === label)!
  async function choose(houseId: string, agrees?: boolean) {
    vi.mocked(selectHouse).mockResolvedValueOnce({ houseId, fullAddress: houseId } as never)
    vi.mocked(confirm).mockClear().mockResolvedValue(!!agrees)
    await rowOf('房源地址').trigger('click')
    await flushPromises()
    expect(confirm).toHaveBeenCalledTimes(agrees === undefined ? 0 : 1)
    return ['房源地址', '服务商名称'].map(label => rowOf(label).props('modelValue'))
  }
  expect(await choose('old')).toEqual(['old', '电信'])
  expect(await choose('new')).toEqual(['new', ''])
  await rowOf('服务商名称').get('input').setValue('城东宽带')
  expect(await choose('newer')).toEqual(['newer', '城东宽带'])
  expect(await choose('old', false)).toEqual(['newer', '城东宽带'])
  expect(await choose('old', true)).toEqual(['old', '电信'])
  expect(await choose('older')).toEqual(['older', '移动'])
})
