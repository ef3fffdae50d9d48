/*
 * Turns shares and revenue parts into chart options and totals, without any state. `countBars`
 * takes its labels from `paymentName` and its axis from `countAxisEnd`; `revenueTotal` falls back
 * on `shortSum` when the units of its parts can't be added directly.
 */
import type { AxisChart, RoundChart } from '@/components/chart/types'
import type { Fen } from '@/core/money'
import type { RevenuePart } from '../api/money'
import type { Share } from '../api/tenants'

/** Things that are counted, as a ring with their `total` in its middle: what they add up to, unless it is known. */
export const countRing = (
  shares: readonly Share[],
  {
    colors,
    unit = '人',
    subtitle = '总人数',
    total = shares.reduce((sum, { quantity }) => sum + quantity, 0),
  }: { colors: readonly string[]; unit?: string; subtitle?: string; total?: number },
): RoundChart => ({
  kind: 'ring',
  slices: shares.map(({ name, quantity, percentage }) => ({
    name,
    value: quantity,
    legend: `${name}(${quantity}${unit},占${percentage}%)`,
  })),
  title: String(total),
  subtitle,
  colors,
  legend: 'right',
})

/** A multiple of 5 with some room above the largest count. */
export function countAxisEnd(largest: number): number {
  // Adds a fifth, then rounds down to a multiple of 5: 13 gives 15.6, then 16, then 15.
  const end = Math.floor(Math.ceil((largest * 6) / 5) / 5) * 5
  // Rounding down can end below the count: 6 gives 8, then 5, and so becomes 10. Without counts
  // the end would be 0, which becomes 5.
  return end < largest || !end ? end + 5 : end
}

/** "3月付" reads "付3". */
export const paymentName = (name: string): string => (name.includes('月付') ? `付${name.replace('月付', '')}` : name)

/**
 * The 0 within `Math.max` covers an empty list, which would otherwise give -Infinity.
 */
export const countBars = (kind: 'column' | 'bar', shares: readonly Share[]): AxisChart => ({
  kind,
  categories: shares.map(({ name }) => paymentName(name)),
  series: [{ name: '目标值', data: shares.map(({ quantity }) => quantity) }],
  colors: ['#1890FF'],
  max: countAxisEnd(Math.max(0, ...shares.map(({ quantity }) => quantity))),
  valueLabels: true,
  format: count => `${count}人`,
  axisFormat: String,
})

function shortSum(fen: Fen): { total: string; unit: string } {
  const yuan = fen / 100
  // The limits are in yuan and belong to the larger unit: 999.99 stays in 元, 1000 reads 0.10万 and
  // 10,000,000 reads 0.10亿.
  const [size, unit] = yuan < 1000 ? [1, '元'] : yuan < 10_000_000 ? [10_000, '万'] : [100_000_000, '亿']
  return { total: (yuan / size).toFixed(2), unit }
}

/** Parts in one unit add up as they are shown. */
export function revenueTotal(parts: readonly RevenuePart[]): { total: string; unit: string } {
  const sum = (field: 'value' | 'originalValue') => parts.reduce((total, part) => total + part[field], 0)
  const unit = parts[0]?.unit
  // Mixed units are added in fen: 1万, 1万 and 500元 are 2,050,000 fen, thus 2.05万. An empty list has
  // no unit and ends here too, as 0.00元.
  if (!unit || parts.some(part => part.unit !== unit)) return shortSum(sum('originalValue'))
  // Six decimals drop the noise of binary fractions, so 0.1 + 0.2 gives 0.3; `Number` then removes
  // trailing zeros.
  return { total: String(Number(sum('value').toFixed(6))), unit }
}

/**
 * Slices are sized in yuan from the fen, since `value` may be in another unit from part to part;
 * the legend keeps the figures as sent.
 */
export const revenueRing = (parts: readonly RevenuePart[], colors: readonly string[]): RoundChart => ({
  kind: 'ring',
  slices: parts.map(({ name, value, unit, rate, originalValue }) => ({
    name,
    value: originalValue / 100,
    legend: `${name}${value}${unit}, ${rate}%`,
  })),
  colors,
  legend: 'right',
})
