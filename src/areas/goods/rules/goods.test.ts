/*
 * Checks the goods rules on plain data, without a server or components: the limits on pieces to
 * deploy, the grouping of records, and the shared part of a house. The deployment cases look only
 * at the first problem, which belongs to the last faulty line.
 */
import { expect, test } from 'vitest'
import { GoodsLocation } from '../codes'
import { byKind, newAsset, stockSummary, withSharedPart } from './forms'
import { deploymentProblems } from './moving'

// With five held, 3 + 2 may be submitted, since only more than five is refused, but leaves nothing
// for another line to add. 3 + 3 = 6 is too many. For '0' and '' the message is that of the empty
// second line, because later lines are reported first.
test.each([
  [['3', '2'], 'submit', undefined],
  [['3', '2'], 'add', '调配数量已达到最大值'],
  [['3', '3'], 'submit', '调配数量不能超过5'],
  [['+3'], 'add', undefined],
  [['05'], 'submit', '请输入正确的数量'],
  [['2.5'], 'submit', '请输入正确的数量'],
  [['0', ''], 'submit', '请先输入调配数量'],
  [['', '1'], 'submit', '请先输入调配数量'],
] as const)('deploys %j of five pieces, to %s: %s', (typed, purpose, problem) => {
  // Each line names a house, so only its quantity can be at fault.
  const lines = typed.map(quantity => ({ locationType: GoodsLocation.house, houseId: 'h1', quantity }))
  expect(deploymentProblems(lines, 5, purpose)[0]?.message).toBe(problem)
})

test('a line for a warehouse needs the warehouse, whatever house it named before', () => {
  // The house id is left over from an earlier choice; for a warehouse line only `warehouseId`
  // counts.
  const line = { locationType: GoodsLocation.warehouse, houseId: 'h1', quantity: '1' }
  expect(deploymentProblems([line], 5, 'submit')[0]?.message).toBe('请先输入调配地址')
})

test('groups by kind and by warehouse in the order of first appearance', () => {
  const records = [
    ['床', '甲库', 2],
    ['椅子', '乙库', 1],
    ['床', '甲库', 3],
  ] as const
  const picks = records.map(([goodsName, warehouseName, quantity]) => ({
    ...newAsset(),
    ...{ goodsId: goodsName, goodsName, warehouseName, quantity },
  }))
  expect(byKind(picks).map(kind => [kind.name, kind.quantity, kind.assetsList.length])).toEqual([
    ['床', 5, 2],
    ['椅子', 1, 1],
  ])
  // The two picks of beds stay apart here, though `byKind` has just added them up to 5.
  expect(stockSummary(picks)).toBe('甲库 - 调取 【床*2】 【床*3】 乙库 - 调取 【椅子*1】')
})

test('goods can go to what the rooms of a house share, whether or not it is listed among them', () => {
  const [shared, room] = [
    { id: 'h1', name: '公区' },
    { id: 'r1', name: 'A' },
  ]
  expect(withSharedPart([room], 'h1')).toEqual([shared, room])
  expect(withSharedPart([shared, room], 'h1')).toEqual([shared, room])
  // An empty list stays empty, even though the house is known.
  expect(withSharedPart([], 'h1')).toEqual([])
})
