/*
 * Defines the indicators that have a chart, builds those charts and holds the rules of the
 * benchmark editor. `indicatorChart` brings points and benchmarks to one scale, percent or yuan
 * for REVPAR, and takes the tips from `tipOf`. In the editor, `toDrafts` turns stored numbers into
 * texts, with 0 as an empty one; `limitRatio` and `settleRatio` then work on the typed text, and
 * `lacksValue` and `isIncomplete` judge the draft.
 */
import type { AxisChart } from '@/components/chart/types'
import { filterRate, toYuan, type Fen } from '@/core/money'
import type { Benchmark, BenchmarkEntry, RatePoint, RevparPoint } from '../api/indicators'
import { Indicator, LARGEST_RATIO } from '../codes'

/** In the order of the screen. */
export const indicators = [
  {
    type: Indicator.occupancy,
    name: '有效出租率',
    color: '#FFA036',
    formula: '有效出租率 = 统计周期内所有合同的有效出租间夜/统计周期内的房源总间夜',
  },
  { type: Indicator.collection, name: '收缴率', color: '#5FC588', formula: '收缴率 = 实收/应收*100%' },
  {
    type: Indicator.renewal,
    name: '续租率',
    color: '#FB4246',
    formula: '续租率 = 周期内续签合同数/周期内合同应到期数',
  },
  { type: Indicator.revpar, name: 'REVPAR', color: '#FFA036', formula: 'REVPAR = 该月应收/房间套数' },
  {
    type: Indicator.corporate,
    name: '企业客户占比',
    color: '#0A87F8',
    formula: '企业客户占比 =有效租客合同的企业客户数/有效租客合同总数*100%',
  },
  {
    type: Indicator.ownChannel,
    name: '自有渠道来源客户占比',
    color: '#03C683',
    formula: '自有渠道来源客户占比 = 自有渠道成交客户数/全部成交客户数*100%',
  },
] as const
/**
 * Follows from the list above, so a new entry there is accepted by `indicatorChart` at once. The
 * margin isn't in it and can't be charted.
 */
export type IndicatorDefinition = (typeof indicators)[number]

const benchmarkColors = ['#FB4246', '#A966F4', '#26B8E6']

/** "25.0k" or "2.5M" yuan; smaller amounts stay as they are. */
function abbreviate(fen: Fen): string {
  // Drops the sign. The sizes are in fen: 100,000 are 1,000 yuan, so 150,000 reads "1.5k". Both
  // limits are exclusive.
  const size = Math.abs(fen)
  if (size > 100_000_000) return `${(size / 100_000_000).toFixed(1)}M`
  return size > 100_000 ? `${(size / 100_000).toFixed(1)}k` : String(toYuan(size))
}

/**
 * Goes by the indicator and not by the point, whose fields are mostly optional and couldn't tell
 * the two apart. The caller must therefore pass points that belong to `type`.
 */
const isOfRevpar = (type: number, _point: RatePoint | RevparPoint): _point is RevparPoint => type === Indicator.revpar

/** What a point was computed from. */
function tipOf(type: number, point: RatePoint | RevparPoint): string {
  if (isOfRevpar(type, point))
    return point.totalAmount === undefined ? '' : `${abbreviate(point.totalAmount)}/${point.totalHouseQuantity ?? 0}`
  const { validQuantity, totalQuantity = 0 } = point
  // Only a missing quantity leaves the tip empty; 0 is a result and gives "0/30*100".
  if (validQuantity === undefined) return ''
  // The collection rate is computed from fen, so its quantities are shortened as money; the others
  // are plain counts.
  return type === Indicator.collection
    ? `${abbreviate(validQuantity)}/${abbreviate(totalQuantity)}`
    : `${validQuantity}/${totalQuantity}*100`
}

export function indicatorChart(
  { type, color }: IndicatorDefinition,
  points: readonly (RatePoint | RevparPoint)[],
  entries: readonly BenchmarkEntry[],
) {
  const isMoney = type === Indicator.revpar
  // A point without a figure becomes 0 and isn't left out, so that values, tips and categories
  // stay aligned by index.
  const data = points.map(point =>
    isOfRevpar(type, point) ? toYuan(Math.abs(point.statAmount ?? 0)) : (point.rate ?? 0),
  )
  // If a type occurs twice among the entries, the last one counts. Ratios become percentages with
  // one decimal: 1.234 gives 1234, then 123.4. From the fourth benchmark on the colours repeat.
  const markLines = (entries.findLast(entry => entry.type === type)?.itemList ?? []).map(({ name, value }, index) => ({
    name,
    value: isMoney ? value : Math.round(value * 1000) / 10,
    color: benchmarkColors[index % benchmarkColors.length]!,
  }))
  // The axis reaches at least 100 and grows with the largest value or benchmark, so no mark line
  // falls outside it.
  return {
    kind: type === Indicator.collection ? 'column' : 'line',
    categories: points.map(({ dateStr }) => dateStr),
    series: [{ name: '本公司', data, tips: points.map(point => tipOf(type, point)) }],
    colors: [color],
    markLines,
    max: Math.max(100, ...data, ...markLines.map(({ value }) => value)),
    mostLabels: 4,
    format: (value: number) => (isMoney ? `${value}元` : filterRate(value)),
    axisFormat: (value: number) => `${Math.round(value)}${isMoney ? '' : '%'}`,
  } satisfies AxisChart
}

/**
 * Titles for the editor, which differ in part from the names of the charts and include the margin.
 */
const titles: Record<number, string> = {
  [Indicator.occupancy]: '有效出租率',
  [Indicator.collection]: '租金收缴率',
  [Indicator.renewal]: '客户续租率',
  [Indicator.margin]: 'GOP利润率',
  [Indicator.corporate]: '企业客户占比(租户)',
  [Indicator.ownChannel]: '自有渠道来源客户占比(租户)',
  [Indicator.revpar]: 'REVPAR',
}
export const benchmarkTitle = (type: number): string => titles[type] ?? '-'

/** A benchmark in the editor: its value as it is typed, and whether a save has stopped at it. */
export type BenchmarkDraft = Omit<Benchmark, 'value'> & { value: string; infoErr: boolean }

/** What is stored, in its order, and then the indicators that have nothing yet. */
export const toDrafts = (entries: readonly BenchmarkEntry[]): { type: number; itemList: BenchmarkDraft[] }[] => [
  ...entries.map(({ type, itemList }) => ({
    type,
    itemList: itemList.map(item => ({ ...item, value: String(item.value || ''), infoErr: false })),
  })),
  ...indicators.flatMap(({ type }) => (entries.some(entry => entry.type === type) ? [] : { type, itemList: [] })),
]

/**
 * Written as "not above 0" so that a text that is no number, such as ".", is caught along with an
 * empty one and 0.
 */
export const lacksValue = ({ value }: BenchmarkDraft): boolean => !(Number(value) > 0)
/**
 * A name of nothing but spaces counts as missing.
 */
export const isIncomplete = (draft: BenchmarkDraft): boolean => !draft.name.trim() || lacksValue(draft)

/** While typing: two digits before the point, and three after it. */
export function limitRatio(typed: string): string {
  // `decimals` is undefined only while no point has been typed. After "5." it is empty, and the
  // point must stay so that the user can go on. Of "1.2.3" the third piece is dropped.
  const [whole = '', decimals] = typed.split('.')
  // Cuts and doesn't round: "1.2345" becomes "1.234", and "." becomes "0.". A whole part of 12
  // still passes here; `settleRatio` brings it down to 10.
  return decimals === undefined ? whole.slice(0, 2) : `${whole.slice(0, 2) || '0'}.${decimals.slice(0, 3)}`
}

/** When the field is left. */
export const settleRatio = (typed: string): string =>
  Number(typed) > LARGEST_RATIO ? String(LARGEST_RATIO) : typed.replace(/\.$/, '')
