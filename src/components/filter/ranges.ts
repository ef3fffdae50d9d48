import { formatDate, startOfUtcDay } from '@/core/date'
import { toYuanText } from '@/core/money'
import { toLimit } from './options'
import type { Criteria, Filter, HoursFilter, OptionFilter, RangeFilter, RangeType } from './types'
import { valuesIn, write, type Choice } from './values'

/** What stands in the two inputs: days as "YYYY-MM-DD", amounts in yuan. */
export type Ends = readonly [begin: string, end: string]
type Owner = OptionFilter | RangeFilter

/** Days in the wrong order change places. */
export function chooseRange(filter: Owner, type: RangeType, [begin, end]: Ends): Choice {
  const isDate = type === 'billType'
  const ordered = isDate && end && begin > end ? [end, begin] : [begin, end]
  const criteria: Criteria = {}
  ordered.forEach((text, index) => {
    const key = filter.key[index] ?? ''
    // A picked day travels as its midnight in UTC.
    criteria[key] = isDate ? (startOfUtcDay(text) ?? null) : toLimit(filter, text)
  })
  return { custom: type, criteria }
}

export function endsOf(filter: Owner, type: RangeType, choice: Choice): Ends {
  const read = (key = '') => {
    const value = valuesIn(choice.criteria[key])[0] ?? ''
    if (type === 'billType') return formatDate(value)
    return filter.fen && value !== '' ? toYuanText(Number(value)) : String(value)
  }
  return [read(filter.key[0]), read(filter.key[1])]
}

/** "03-01 ~ 03-05", with the years where they differ; empty while neither end is set. */
export function rangeLabel(filter: Owner, type: RangeType, choice: Choice): string {
  const ends = endsOf(filter, type, choice)
  if (!ends.some(Boolean)) return ''
  const isWithinYear = ends.some(text => !text) || ends[0].slice(0, 4) === ends[1].slice(0, 4)
  const short = (text: string) =>
    type === 'billType' ? text.slice(isWithinYear ? 5 : 0) : type === 'dayNum' ? formatDayNum(Number(text)) : text
  return ends.map(text => (text ? short(text) : '不限')).join(' ~ ')
}

/** Months count 31 days and years 372, so that lengths of time compare as numbers. */
export const toDayNum = ([years = 0, months = 0, days = 0]: readonly number[]) => 372 * years + 31 * months + days
export const fromDayNum = (total: number) => [Math.floor(total / 372), Math.floor((total % 372) / 31), total % 31]

export function formatDayNum(total: number): string {
  const parts = fromDayNum(total).map((count, index) => (count ? `${count}${'年月天'[index]}` : ''))
  return parts.join('') || '0天'
}

const formatHour = (hour: number) => `${String(hour).padStart(2, '0')}:00`

/** The hour that begins, 0 to 23, and the one that ends, 1 to 24. */
export const hourColumns = [0, 1].map(first => Array.from({ length: 24 }, (_, row) => formatHour(row + first)))
const hoursIn = (filter: HoursFilter, choice: Choice) => filter.key.map(name => valuesIn(choice.criteria[name])[0])
/** The rows on which the wheels stand for a choice. */
export const hoursOf = (filter: HoursFilter, choice: Choice) =>
  hoursIn(filter, choice).map((hour, first) => Number(hour ?? first) - first)
export const chooseHours = (filter: HoursFilter, [begin = 0, end = 0]: readonly number[]): Choice => ({
  criteria: write(filter.key, [begin, end + 1]),
})

/** "08:00 ~ 12:00"; empty while no hours are chosen. */
export const hoursLabel = (filter: HoursFilter, choice: Choice): string =>
  hoursIn(filter, choice)
    .flatMap(hour => (hour === undefined ? [] : formatHour(Number(hour))))
    .join(' ~ ')

const reversed: Partial<Record<RangeType, string>> = {
  dayNum: '最大时长不得小于最小时长',
  money: '最大金额不能小于最小金额',
  area: '最大面积不能小于最小面积',
  input: '最大值不能小于最小值',
  inputGroup: '最大值不能小于最小值',
}

/** Why a choice can't be applied; undefined when it can. */
export function rangeProblem(filter: Filter, choice: Choice): string | undefined {
  const [begin, end] = [filter.key].flat().map(name => valuesIn(choice.criteria[name])[0])
  if (begin === undefined || end === undefined || Number(begin) <= Number(end)) return undefined
  if (filter.type === 'dropDown') return '最早时间不得大于最晚时间'
  return choice.custom && reversed[choice.custom]
}
