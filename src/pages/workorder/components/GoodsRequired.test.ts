import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import type { WorkOrder } from '@/areas/workOrders/api/records'
import { GoodsChannel } from '@/areas/workOrders/codes'
import { chooseGoods } from '@/areas/workOrders/flows/choices'
import type { GoodsLine } from '@/areas/workOrders/rules/goods'
import type { Column } from '@/components/configured/columns'
import { connectEndpoints } from '@/core/endpoint'
import { session } from '@/core/session'
import GoodsRequired from './GoodsRequired.vue'

vi.mock('@/areas/workOrders/flows/choices', () => ({ chooseGoods: vi.fn() }))

function open(quantity = 2) {
  const delivery = reactive({ lines: [] as GoodsLine[] })
  const order = { houseId: 'h1', distributionGoodsDTOList: [{ id: 'bed', quantity }] } as WorkOrder
  const props = { delivery, order, finisher: {}, complete: true }
  return { delivery, screen: mount(GoodsRequired, { props, global: { stubs: { CustForm: true } } }) }
}

it('keeps what was asked for where a line is added after a lost connection', async () => {
  let isLost = true
  connectEndpoints(async () => (isLost ? Promise.reject(new Error()) : { code: 200 }))
  const { delivery, screen } = open()
  const add = () => screen.findAll('button').at(-1)?.trigger('click')
  await flushPromises()
  isLost = false
  dispatchEvent(new Event('pointerdown'))
  await add()
  await flushPromises()
  await add()
  expect(delivery.lines.map(({ id }) => id)).toEqual(['bed', undefined])
})

it('brings back what was changed when the session ended, and nothing that was only looked at', async () => {
  connectEndpoints(async () => ({ code: 200 }))
  async function look(quantity: number, act = (_line: GoodsLine) => {}) {
    const { delivery, screen } = open(quantity)
    await flushPromises()
    const line = { ...delivery.lines[0]! }
    act(delivery.lines[0]!)
    session.end()
    screen.unmount()
    return line
  }
  await look(2)
  expect(await look(3, line => (line.remarks = '已安装'))).toMatchObject({ quantity: 3 })
  expect(await look(4)).toMatchObject({ quantity: 4, remarks: '已安装' })
})

it('charges a typed total for the pieces that it was typed for', async () => {
  connectEndpoints(async () => ({ code: 200 }))
  const { delivery, screen } = open(3)
  await flushPromises()
  const line = delivery.lines[0]!
  const columns = () => screen.getComponent({ name: 'CustForm' }).props('options').columns as Column<GoodsLine>[]
  function turn(distributionChannel: GoodsChannel) {
    const before = line.distributionChannel
    line.distributionChannel = distributionChannel
    columns().find(({ prop }) => prop === 'distributionChannel')!.cb!(line, before)
  }
  Object.assign(line, { price: 30_000, totalPrice: 85_000, isChangeTotal: true })
  turn(GoodsChannel.warehouse)
  turn(GoodsChannel.bought)
  expect(line.totalPrice).toBe(85_000)
  turn(GoodsChannel.warehouse)
  line.quantity = 2
  turn(GoodsChannel.bought)
  expect(line.totalPrice).toBe(60_000)
})

it('gives an item what was taken from the warehouse for it back after a slip', async () => {
  connectEndpoints(async () => ({ code: 200 }))
  const { delivery, screen } = open()
  await flushPromises()
  const line = delivery.lines[0]!
  const stock = [{ id: 's1', quantity: 1, unitPrice: 300 }] as GoodsLine['deploymentData']
  Object.assign(line, { distributionChannel: GoodsChannel.warehouse, goodsSubId: 'bed', deploymentData: stock })
  async function choose(goodsSubId: string) {
    vi.mocked(chooseGoods).mockImplementationOnce(async chosen => !!Object.assign(chosen, { goodsSubId }))
    const columns = screen.getComponent({ name: 'CustForm' }).props('options').columns as Column<GoodsLine>[]
    await columns.find(({ prop }) => prop === 'goodsSubId')!.click!(line)
    return line.deploymentData
  }
  expect([await choose('desk'), await choose('bed')]).toEqual([undefined, stock])
})
