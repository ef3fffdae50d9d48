/*
 * Turns a card's definition and its data into what the chart component draws: a pie or ring of
 * slices, or columns, a line or an area over the card's options. Figures are looked up by name
 * through `figureOf`, so one that the data lacks is drawn as 0. Amounts stay raw numbers in the
 * values and are shortened in labels and by `format`.
 */
import type { Chart } from '@/components/chart/types'
import { formatAmountUnit } from '@/core/money'
import type { CardData, Share } from '../api'
import { figureOf, toCalendarMonths, type CardDefinition } from './card'

function shortMoney(fen: number): string {
  const { value, unit } = formatAmountUnit(fen)
  return value + unit
}

/**
 * A non-empty `list` in the data wins over the card's options. Without one, every option takes the
 * card's rate and `notOccurred` the rest: a rate of 33.33 leaves it 66.67, with `toFixed` cutting
 * off floating-point remainders.
 */
function slicesOf({ option = [], unitType }: CardDefinition, data: CardData) {
  const rate = figureOf(data, 'rate')
  const ofOptions = option.map(({ label, valueCode }) => ({
    name: label,
    quantity: figureOf(data, valueCode),
    percentage: valueCode === 'notOccurred' ? Number((100 - rate).toFixed(2)) : rate,
  }))
  const listed = (data.list ?? []) as Partial<Share>[]
  return (listed.length ? listed : ofOptions).map(({ name = '', quantity = 0, percentage = 0 }) => ({
    name,
    value: quantity,
    label: `${percentage}%\n(${unitType === 'money' ? shortMoney(quantity) : `${quantity}人`})`,
  }))
}

/** What a chart card draws of its data; `month` is the present one, from 1. */
export function chartOf(card: CardDefinition, data: CardData, month: number): Chart {
  const { type, name, option = [], categories = [], chartType = 'cloumn', colorList: colors } = card
  const format = card.unitType === 'money' ? shortMoney : undefined
  if (type !== 'HorizontalScreenChartCover') {
    const middle = card.isShowTitle && { title: `${figureOf(data, 'rate')}%`, subtitle: name }
    return { kind: type === 'PieChartCover' ? 'pie' : 'ring', slices: slicesOf(card, data), colors, format, ...middle }
  }
  // A point's figure is found under both codes joined: series `contract` and option `Term0` read
  // `contractTerm0`.
  return {
    kind: chartType === 'cloumn' ? 'column' : chartType,
    categories: option.map(({ label }) => (card.nimbleTime ? toCalendarMonths(label, month) : label)),
    series: categories.map(series => ({
      name: series.label,
      data: option.map(({ valueCode }) => figureOf(data, series.valueCode + valueCode)),
    })),
    valueLabels: chartType === 'line' || categories.length === 1,
    colors,
    format,
  }
}
