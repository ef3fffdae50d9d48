/*
 * Follows a new community from the chosen place to its district and town, with endpoints and the
 * map's answer faked. It then switches districts and chooses a second place whose address can't be
 * found.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { connectEndpoints } from '@/core/endpoint'
import { reverseGeocode } from '@/platform/map'
import { useNewCommunity } from './useNewCommunity'

// Only the address lookup is replaced; the rest of the module stays real.
vi.mock(import('@/platform/map'), async load => ({ ...(await load()), reverseGeocode: vi.fn() }))

it("keeps the map's business area for its district, and no district of the place that was chosen before", async () => {
  const [district, town] = [
    { id: 'a1', name: '西湖区' },
    { id: 't1', name: '文新' },
  ]
  // Matched by a part of the URL. District a2 has no entry, so its towns come back without data.
  const answers = [
    ['tenant_city', [{ id: 'c', name: '杭州', lat: 30, lng: 120 }]],
    ['list_area', [district]],
    ['area_id/a1', [town]],
  ] as const
  connectEndpoints(async ({ url }) => ({ code: 200, data: answers.find(([part]) => url.includes(part))?.[1] }))
  const { form, towns, choose, setDistrict } = effectScope().run(() => useNewCommunity('c'))!
  // The districts must be there first, because choosing a place reads them without a check.
  await flushPromises()
  const place = { id: '1', name: '甲', address: '', lat: 30, lng: 120 }
  const address = { city: '杭州市', district: '西湖区', businessArea: '文新', address: '', fullAddress: '' }
  vi.mocked(reverseGeocode).mockResolvedValueOnce({ ok: true, value: address })
  await choose(place)
  await expect.poll(() => form).toMatchObject({ areaId: 'a1', townId: 't1' })
  // District a2 empties the town; back in a1 the remembered business area 文新 finds t1 again.
  for (const id of ['a2', 'a1']) {
    setDistrict(id)
    await flushPromises()
  }
  expect(form.townId).toBe('t1')
  vi.mocked(reverseGeocode).mockResolvedValueOnce({ ok: false, reason: 'failed' })
  await choose({ ...place, name: '乙' })
  expect(form).toMatchObject({ name: '乙', areaId: '', townId: '' })
  expect(towns.value).toEqual([])
})
