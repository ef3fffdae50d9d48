/*
 * Tests goods through the same requests that clients send, then compares the answers with what the
 * store holds. They cover moving and scrapping, refused moves, and lowering the counts in a room's
 * configuration.
 */
import { expect, test } from 'vitest'
import { assetsAllocate, assetsList, assetsScrapped, batchAdd, batchAllocate } from '@/areas/goods/api'
import { GoodsLocation, ScrapType } from '@/areas/goods/codes'
import { newAsset } from '@/areas/goods/rules/forms'
import { updateGoodsConfig } from '@/areas/houses/api/houses'
import { startWithStaff } from '../approvals/testSetup'
import { templateOf } from '../handover/template'
import { goodsKinds, goodsOf, piecesOf, recordsIn } from './state'

/**
 * A kind that doesn't exist throws here, before any test runs.
 */
const idOf = (kind: string) => goodsKinds.find(({ name }) => name === kind)!.id
const chair = idOf('椅子')
const inWarehouse = { locationType: GoodsLocation.warehouse, warehouseId: 'wh1' }

async function startWithChairs() {
  const app = await startWithStaff()
  const chairs = { ...newAsset(), ...inWarehouse, goodsId: chair, quantity: 5, unitPrice: 12_000 }
  await app.administrator(batchAdd, { assetsAddFormList: [chairs] })
  // Asks again at each call, so a test sees the stock as its last request left it.
  const stock = async () =>
    (await app.administrator(assetsList, { current: 1, size: 20, goodsIdList: [chair] })).data.records
  // The new chairs are the only ones in stock, so the first row is theirs.
  return { ...app, stock, id: (await stock())[0]!.id }
}

test('the warehouse, the room and its handover read one stock', async () => {
  const { administrator, store, stock, id } = await startWithChairs()
  const one = { id, houseId: 'h1', quantity: 1 }
  // The same line twice means two moves of one chair each.
  await administrator(batchAllocate, { allocateDataList: [one, one] })
  const scrap = { scrappedType: ScrapType.toWarehouse, warehouseId: 'wh1', quantity: 1 }
  await administrator(assetsScrapped, { id, scrappedDataList: [scrap] })

  // Of 5 chairs, 2 went to the room and 1 became scrap, which still lies in wh1 but no longer
  // counts as stock.
  expect(await stock()).toMatchObject([{ quantity: 2 }])
  // A single record of 2 is expected: the second chair joins the first because their details are
  // equal.
  expect(recordsIn(store, 'h1').filter(({ details }) => details.goodsId === chair)).toMatchObject([{ quantity: 2 }])
  expect(templateOf(store, store.houses.rooms.get('h1')!).roomGoodsDeliveryList).toContainEqual({
    name: '椅子',
    value: 2,
  })
})

test('a refused deployment moves nothing', async () => {
  const { administrator, steward, stock, id } = await startWithChairs()
  const toRoom = (quantity: number) => ({ locationType: GoodsLocation.house, houseId: 'h1', quantity })
  // In the first case 3 of the 5 chairs move before the second line fails, which is why the
  // message speaks of 2 left.
  for (const [who, allocateDataList, message] of [
    [administrator, [toRoom(3), toRoom(3)], '椅子数量不足，仅剩2件'],
    [administrator, [toRoom(-1)], '请输入正确的数量'],
    [administrator, [{ ...inWarehouse, quantity: 1 }], '调配地址不能是物品当前所在位置'],
    [administrator, [{ ...inWarehouse, warehouseId: 'wh3', quantity: 1 }], '库房不存在'],
    [steward, [toRoom(1)], '暂无权限，请联系管理员'],
  ] as const)
    expect((await who(assetsAllocate, { id, allocateDataList: [...allocateDataList], remark: '' })).msg).toBe(message)
  // All 5 are back, so a request that fails halfway also undoes the lines that had gone through.
  expect(await stock()).toMatchObject([{ quantity: 5 }])
})

test('a lower count drops what was only counted, and returns recorded goods to the warehouse', async () => {
  const { administrator, store } = await startWithStaff()
  const bed = idOf('床')
  const stored = () => piecesOf(recordsIn(store, 'wh1'))
  const before = stored()
  // The count first rises to 3, which adds beds known only by their kind, and then falls to 1. The
  // list names beds alone, so the room's other kinds have to go as well.
  for (const quantity of [3, 1])
    await administrator(updateGoodsConfig, { houseId: 'h1', goodsList: [{ id: bed, name: '床', quantity }] })

  expect(goodsOf(store, 'h1')).toMatchObject([{ name: '床', quantity: 1 }])
  // The bed that stays is the one with a price, since pieces that were only counted are taken
  // first.
  expect(recordsIn(store, 'h1')[0]!.details.unitPrice).toBe(128_000)
  expect(stored()).toBe(before + 3)
})
