/*
 * Tests how the goods of a delivery are filled from a work order: after a lost connection, after
 * the session has ended, and when stock is picked a second time. The local `open` mounts the
 * component with one ordered line and returns the reactive `delivery` that it fills, so the tests
 * read and change the lines directly. `CustForm` is a stub, and the last test reaches the columns
 * through the options passed to it.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import type { WorkOrder } from '@/areas/workOrders/api/records'
import type { Asset } from '@/areas/goods/api'
import { GoodsOwner } from '@/areas/goods/codes'
import { GoodsChannel } from '@/areas/workOrders/codes'
import type { GoodsLine } from '@/areas/workOrders/rules/goods'
import type { Column } from '@/components/configured/columns'
import { connectEndpoints } from '@/core/endpoint'
import { open as openScreen } from '@/core/navigation'
import { session } from '@/core/session'
import GoodsRequired from './GoodsRequired.vue'

vi.mock('@/areas/workOrders/flows/choices', () => ({ chooseGoods: vi.fn() }))
vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))

/**
 * Each call makes a new `delivery`, so whatever returns in a later mount doesn't come from this
 * object. The imported `open` goes by `openScreen` to keep the two apart.
 */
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
  // The ordered `bed` must come first and just once; the line without an id is the one added by
  // hand.
  expect(delivery.lines.map(({ id }) => id)).toEqual(['bed', undefined])
})

it('brings back what was changed when the session ended, and nothing that was only looked at', async () => {
  connectEndpoints(async () => ({ code: 200 }))
  async function look(quantity: number, act = (_line: GoodsLine) => {}) {
    const { delivery, screen } = open(quantity)
    await flushPromises()
    // Copied before `act` changes the line, so the result shows what this mount started with.
    const line = { ...delivery.lines[0]! }
    act(delivery.lines[0]!)
    session.end()
    screen.unmount()
    return line
  }
  // Nothing is changed at quantity 2, so the next look must show the order's 3. That one gets a
  // remark, and the third look has the remark again but the quantity 4 of its own order: only the
  // changed field is brought back.
  await look(2)
  expect(await look(3, line => (line.remarks = '已安装'))).toMatchObject({ quantity: 3 })
  expect(await look(4)).toMatchObject({ quantity: 4, remarks: '已安装' })
})

it('leaves what was agreed about a stock to whoever only looks at it', async () => {
  connectEndpoints(async () => ({ code: 200 }))
  const { delivery, screen } = open()
  await flushPromises()
  Object.assign(delivery.lines[0]!, { goodsSubId: 'bed', distributionChannel: GoodsChannel.warehouse })
  const piece = (id: string) => ({ id, quantity: 1, unitPrice: 43_000, ownerType: GoodsOwner.company }) as Asset
  async function take(...picks: Asset[]) {
    // `take` plays the stock screen: the next `open` resolves to the given pieces, and the click
    // of the `deploymentData` column is called directly.
    vi.mocked(openScreen).mockResolvedValueOnce(picks as never)
    const columns = screen.getComponent({ name: 'CustForm' }).props('options').columns as Column<GoodsLine>[]
    await columns.find(({ prop }) => prop === 'deploymentData')!.click!(delivery.lines[0]!)
    return delivery.lines[0]!
  }
  const agreed = { totalPrice: 50_000, isChangeTotal: true, ownerType: GoodsOwner.landlord }
  // Two pieces at 43_000 come to 86_000, but 50_000 and another owner were agreed. Picking the
  // same two in another order must leave that alone.
  Object.assign(await take(piece('s1'), piece('s2')), agreed)
  expect(await take(piece('s2'), piece('s1'))).toMatchObject(agreed)
  // With one piece fewer the choice is a different one, so the total returns to the price of that
  // piece, 43_000, and the owner to the piece's own.
  expect(await take(piece('s1'))).toMatchObject({ totalPrice: 43_000, ownerType: GoodsOwner.company })
})
