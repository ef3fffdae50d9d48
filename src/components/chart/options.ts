import type { ChartOption } from './engine'
import type { AxisChart, Chart, RoundChart } from './types'

const PALETTE = ['#03C683', '#FFA036', '#A966F4', '#26B8E6', '#FB4246', '#FFC636', '#F472B6', '#14A89A', '#A3ABB8']
// Those of tokens.css: the engine computes with colours, so it can't take variables.
const [TEXT, FAINT, LINE, CARD] = ['#4e5969', '#86909c', '#ebedf0', '#fff']
const STEPS = 5
const MOST_LABELS = 6
/** So many days or months keep all their labels. */
const [WEEK, YEAR] = [7, 12]

export const isRound = (chart: Chart): chart is RoundChart => 'slices' in chart

/** True where there is nothing but zeros. */
export const isBlank = (chart: Chart): boolean =>
  isRound(chart) ? !chart.slices.some(({ value }) => value > 0) : !chart.series.some(({ data }) => data.some(Boolean))

/** The colour of each slice or series. */
export function colorsOf(chart: Chart, theme: string): string[] {
  const all = [...new Set([...(chart.colors ?? []), theme, ...PALETTE].map(color => color.toUpperCase()))]
  return (isRound(chart) ? chart.slices : chart.series).map((_, index) => all[index % all.length]!)
}

const plain = (value: number) => String(Math.round(value * 100) / 100)

// Tips are drawn, not written as HTML: names come from records.
const tooltip = {
  renderMode: 'richText',
  confine: true,
  triggerOn: 'click',
  backgroundColor: 'rgba(29, 33, 41, 0.88)',
  borderWidth: 0,
  padding: [6, 10] as number[],
  textStyle: { color: CARD, fontSize: 12 },
} as const

function roundOption(chart: RoundChart, colors: string[], hidden: ReadonlySet<number>): ChartOption {
  const { format = plain } = chart
  const shown = chart.slices
    .map((slice, index) => ({ ...slice, color: colors[index] }))
    .filter(({ value }, index) => value > 0 && !hidden.has(index))
  const outer = shown.some(({ label }) => label) ? 58 : 90
  return {
    tooltip: {
      ...tooltip,
      formatter(point) {
        const { name, value, legend } = shown[[point].flat()[0]!.dataIndex]!
        // On one line it could be wider than the ring, and would be cut off.
        return [name, ...(legend?.slice(name.length).match(/[^(), ]+/g) ?? [format(value)])].join('\n')
      },
    },
    series: [
      {
        type: 'pie',
        radius: [chart.kind === 'ring' ? `${outer * 0.74}%` : 0, `${outer}%`],
        minAngle: 3,
        emptyCircleStyle: { color: LINE },
        itemStyle: { borderColor: CARD, borderWidth: shown.length > 1 ? 2 : 0 },
        emphasis: { scaleSize: 4 },
        label: { color: TEXT, fontSize: 10, overflow: 'break', bleedMargin: 0 },
        labelLine: { length: 8, length2: 6 },
        data: shown.map(({ name, value, label, color }) => ({
          name,
          value,
          itemStyle: { color },
          label: { show: !!label, formatter: () => label ?? '' },
          labelLine: { show: !!label },
        })),
      },
    ],
  }
}

function axisOption(chart: AxisChart, colors: string[], hidden: ReadonlySet<number>): ChartOption {
  const { kind, categories, max, format = plain, axisFormat = format } = chart
  const shown = chart.series
    .map((series, index) => ({ ...series, color: colors[index] }))
    .filter((_, index) => !hidden.has(index))
  const lies = kind === 'bar'
  const isCurve = kind === 'line' || kind === 'area'
  // A series that stands alone needs no name.
  const isCompared = chart.series.length > 1 || !!chart.markLines?.length
  const isThinned = categories.length > (chart.mostLabels ?? (isCurve ? WEEK : YEAR))
  const isCrowded = categories.length > MOST_LABELS

  const categoryAxis = {
    type: 'category' as const,
    data: [...categories],
    inverse: lies,
    axisTick: { show: false },
    axisLine: { lineStyle: { color: LINE } },
    axisLabel: lies
      ? { color: TEXT, fontSize: 12, interval: 0 }
      : {
          color: FAINT,
          // Five or six long names would touch on a narrow phone.
          fontSize: !isCrowded && categories.join('').length > 23 ? 9 : 10,
          interval: isThinned ? Math.ceil(categories.length / (chart.mostLabels ?? MOST_LABELS)) - 1 : 0,
          rotate: !isCurve && !isThinned && isCrowded && categories.join('').length > 30 ? 35 : 0,
        },
  }
  const valueAxis = {
    type: 'value' as const,
    ...(max && { min: 0, max, interval: max / STEPS }),
    // Half a contract is no step.
    minInterval: shown.every(({ data }) => data.every(value => Number.isInteger(value ?? 0))) ? 1 : 0,
    // Long names leave bars little room on a narrow phone.
    axisLabel: { color: FAINT, fontSize: 10, formatter: axisFormat, hideOverlap: true },
    splitLine: { lineStyle: { color: LINE, type: 'dashed' as const } },
  }
  const markLine = {
    silent: true,
    symbol: 'none',
    label: { show: false },
    data: (chart.markLines ?? []).map(({ name, value, color }) => ({ name, yAxis: value, lineStyle: { color } })),
  }

  return {
    grid: { top: lies ? 4 : 20, right: lies ? 24 : 8, bottom: 0, left: 0, outerBoundsContain: 'axisLabel' },
    xAxis: lies ? valueAxis : categoryAxis,
    yAxis: lies ? categoryAxis : valueAxis,
    tooltip: {
      ...tooltip,
      trigger: 'axis',
      axisPointer: { type: isCurve ? 'line' : 'shadow' },
      formatter(points) {
        const at = [points].flat()[0]!.dataIndex
        const lines = shown.map(({ name, data, tips }) => {
          const value = data[at] ?? null
          return `${isCompared ? `${name}  ` : ''}${value === null ? '-' : format(value)}${tips?.[at] ? `（${tips[at]}）` : ''}`
        })
        return [categories[at], ...lines].join('\n')
      },
    },
    series: shown.map(({ name, data, color }, index) => {
      const common = {
        name,
        data: [...data],
        color,
        markLine: index ? undefined : markLine,
        labelLayout: { hideOverlap: true },
        label: {
          show: !!chart.valueLabels,
          position: lies ? ('right' as const) : ('top' as const),
          color: TEXT,
          fontSize: 10,
          // A column that isn't there needs none; a curve goes on through 0.
          formatter: ({ value }: { value: unknown }) => (value || isCurve ? format(Number(value)) : ''),
        },
      }
      return isCurve
        ? {
            ...common,
            type: 'line',
            symbol: 'circle',
            symbolSize: 5,
            showAllSymbol: true,
            areaStyle: kind === 'area' ? { opacity: 0.2 } : undefined,
          }
        : {
            ...common,
            type: 'bar',
            barMaxWidth: isCrowded && !lies ? 12 : 20,
            // A value is wider than its column, and would run into the one beside it.
            barGap: chart.valueLabels && !lies ? '150%' : undefined,
            itemStyle: { borderRadius: 3 },
          }
    }),
  }
}

/** `hidden`: the places of the slices or series that were switched off in the legend. */
export const optionOf = (chart: Chart, colors: string[], hidden: ReadonlySet<number>): ChartOption => ({
  animationDuration: 600,
  animationEasing: 'cubicOut',

  ...(isRound(chart) ? roundOption(chart, colors, hidden) : axisOption(chart, colors, hidden)),
})
