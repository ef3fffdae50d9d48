/*
 * Pins down the pure rules of the analysis screens: chart scaling and tips, editing of benchmarks,
 * the axis of counts, revenue sums and the grid of targets. Inputs are built by hand, so no
 * request is made.
 */
import { expect, it } from 'vitest'
import { Indicator, Nature } from '../codes'
import { countAxisEnd, revenueTotal } from './counts'
import { indicatorChart, indicators, limitRatio, settleRatio, toDrafts } from './indicators'
import { excessWarning, toGrid, toRows } from './targets'

/**
 * Picks by position; the gap skips renewal. Whoever reorders `indicators` must change this line
 * too.
 */
const [occupancy, collection, , revpar] = indicators
const benchmark = (type: number, value: number) => ({ type, itemList: [{ id: '1', name: '邻店', type, value }] })

it('scales each indicator and its benchmarks, and says what a point was computed from', () => {
  const month = { dateStr: '2026-03', totalQuantity: 30 }
  const rates = indicatorChart(
    occupancy,
    [{ ...month, validQuantity: 0 }, month],
    [benchmark(Indicator.occupancy, 1.2)],
  )
  // The ratio 1.2 is drawn at 120 and lifts the axis above 100. A quantity of 0 still gives a tip,
  // a missing one gives an empty text.
  expect(rates).toMatchObject({ max: 120, markLines: [{ value: 120 }], series: [{ tips: ['0/30*100', ''] }] })

  const bills = indicatorChart(collection, [{ ...month, validQuantity: 2_500_000, totalQuantity: 250_000_000 }], [])
  // 2,500,000 fen are 25,000 yuan, and 250,000,000 fen are 2.5 million.
  expect(bills).toMatchObject({ kind: 'column', max: 100, series: [{ tips: ['25.0k/2.5M'] }] })

  const point = { dateStr: '2026-03', statAmount: -5000, totalHouseQuantity: 3 }
  const perRoom = indicatorChart(revpar, [point], [benchmark(Indicator.revpar, 150)])
  // -5000 fen are drawn as 50 yuan. The benchmark is in yuan already, so 150 isn't multiplied.
  expect(perRoom).toMatchObject({ max: 150, series: [{ data: [50] }] })
})

it('edits benchmarks', () => {
  // Stored types 3 and 4 keep their places, even though 4 has no chart; the others follow in the
  // order of `indicators`.
  expect(toDrafts([benchmark(3, 1), benchmark(4, 1)]).map(({ type }) => type)).toEqual([3, 4, 1, 2, 7, 5, 6])
  expect(['123', '1.2345', '.'].map(limitRatio)).toEqual(['12', '1.234', '0.'])
  expect(['12', '9.999', '5.'].map(settleRatio)).toEqual(['10', '9.999', '5'])
})

it('ends the axis of counts on a multiple of five', () => {
  expect([0, 2, 6, 13, 25].map(countAxisEnd)).toEqual([5, 5, 10, 15, 30])
})

const part = (value: number, unit: string, originalValue = 0) => ({ name: '', rate: 0, value, unit, originalValue })
it.each([
  [[part(120.5, '万'), part(30, '万')], '150.5万'],
  [[part(0.1, '万'), part(0.2, '万')], '0.3万'],
  [[part(1, '万', 1_000_000), part(1, '万', 1_000_000), part(500, '元', 50_000)], '2.05万'],
  [[part(0, '万'), part(999.99, '元', 99_999)], '999.99元'],
  [[part(0, '元'), part(1000, '万', 1_000_000_000)], '0.10亿'],
  [[], '0.00元'],
])('sums revenue %#', (parts, text) => {
  const { total, unit } = revenueTotal(parts)
  expect(total + unit).toBe(text)
})

it('sends all four goals of a row, and warns where rows ask for more than their department', () => {
  const goals = (...pairs: [number, number][]) => pairs.map(([houseType, goal]) => ({ houseType, goal }))
  const rows = toRows({
    deptConfigList: [{ deptId: 'd', houseTypeHouseRentParams: goals([0, 3], [2, 1]) }],
    empConfigList: [{ empId: 'e', houseTypeHouseRentParams: goals([0, 2], [1, 1], [3, 0]) }],
  })
  // The employee has no goal for house type 2: it goes out as an empty text, while the 0 of type 3
  // stays a 0.
  expect(toGrid(rows).empConfigList![0]!.houseTypeHouseRentParams.map(({ goal }) => goal)).toEqual([2, 1, '', 0])
  // Department and employee add up to 3 + 2 = 5 for type 0; reaching the limit exactly gives no
  // warning.
  expect(excessWarning(rows, { 0: 5, 1: 1, 2: 1, 3: '' }, Nature.letOut, '城西')).toBe('')
  // Type 1 asks for 1 against an empty goal and is named, so empty counts as 0 here.
  expect(excessWarning(rows, { 0: 4, 1: '', 2: 0, 3: '' }, Nature.takeIn, '城西')).toBe(
    '当前所有房源、整租、合租收房子目标高于城西对应目标，请合理设定目标哦~',
  )
})
