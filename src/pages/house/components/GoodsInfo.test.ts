/*
 * Mounts the goods panel for a house whose own record lists no goods, and checks that the goods
 * told by the service are shown instead.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { HouseView } from '@/areas/houses/api/view'
import { connectEndpoints } from '@/core/endpoint'
import GoodsInfo from './GoodsInfo.vue'

it('tells the goods of a house also where its record leaves them out', async () => {
  const kinds = [
    { id: 'g1', name: '椅子', quantity: 2 },
    { id: 'g2', name: '书桌', quantity: 0 },
  ]
  // With an empty `goodsList`, the chair can only come from this reply; the desk, of which there
  // are 0, has to stay out.
  connectEndpoints(async () => ({ code: 200, data: kinds }))
  const house = { id: 'h1', housePid: 'h1', houseType: 1, goodsList: [], houseInfo: {} }
  const info = mount(GoodsInfo, { props: { house: house as unknown as HouseView, canEdit: false } })
  await flushPromises()
  expect(info.text()).toContain('椅子 X 2')
  expect(info.text()).not.toContain('书桌')
})
