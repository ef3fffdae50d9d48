import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { WorkOrder } from '@/areas/workOrders/api/records'
import type { GoodsLine } from '@/areas/workOrders/rules/goods'
import { connectEndpoints } from '@/core/endpoint'
import GoodsRequired from './GoodsRequired.vue'

it('keeps what was asked for where a line is added after a lost connection', async () => {
  let isLost = true
  connectEndpoints(async () => (isLost ? Promise.reject(new Error()) : { code: 200 }))
  const order = { houseId: 'h1', distributionGoodsDTOList: [{ id: 'bed', quantity: 2 }] } as WorkOrder
  const screen = mount(GoodsRequired, {
    props: {
      ...{ order, finisher: {}, complete: true, modelValue: [] as GoodsLine[] },
      'onUpdate:modelValue': (modelValue: GoodsLine[]) => void screen.setProps({ modelValue }),
    },
    global: { stubs: { CustForm: true } },
  })
  const add = () => screen.findAll('button').at(-1)?.trigger('click')
  await flushPromises()
  isLost = false
  dispatchEvent(new Event('pointerdown'))
  await add()
  await flushPromises()
  await add()
  expect(screen.props('modelValue').map(({ id }) => id)).toEqual(['bed', undefined])
})
