import { formatDate, getNowDay } from '@/core/date'

/** A period to choose; days are "YYYY-MM-DD". */
export interface DateRangeOptions {
  pickerTitle?: string
  /** What is chosen already. */
  beginTimeProps?: string
  endTimeProps?: string
  /** The first day that may begin it, and the last that may end it. */
  beginStart?: string
  endEnd?: string
  /** The side that is asked for first: 1 begin, 2 end. */
  timeTypeProps?: 1 | 2
  /** Neither side passes the other while choosing. */
  limitFul?: boolean
  /** Without days: whole months, each named by its first day. */
  chooseDay?: boolean
  /** With `setCostPeriod` false, the contract that the period must lie in, as milliseconds. */
  setCostPeriod?: boolean
  beginTimeOld?: number | string
  endTimeOld?: number | string
  /** The contract has no end. */
  endInfinity?: boolean
}

export interface DateRange {
  beginTime: string
  endTime: string
}

const YEARS_AHEAD = 40
const YEARS_AROUND = 20

/** The days that one side may take while the other side stands as it does. */
export function limitsOf(
  side: 1 | 2,
  { beginTime, endTime }: DateRange,
  options: DateRangeOptions,
): { min: string; max: string } {
  const bound = options.limitFul ?? true
  const lower = (side === 2 && bound && beginTime) || options.beginStart
  const upper = (side === 1 && bound && endTime) || options.endEnd
  const farYears = lower ? YEARS_AHEAD : YEARS_AROUND
  const far = (from: string, years: number) => `${Number(from.slice(0, 4)) + years}`
  return {
    min: lower || `${far(getNowDay(), -YEARS_AROUND)}-01-01`,
    max: upper || `${far(lower || getNowDay(), farYears)}-12-31`,
  }
}

const clamp = (day: string, { min, max }: { min: string; max: string }) => (day > max ? max : day < min ? min : day)

/** Where the wheel stands on a side that has no day yet. */
export const firstDay = (side: 1 | 2, range: DateRange, options: DateRangeOptions): string =>
  clamp(side === 2 && range.beginTime ? range.beginTime : getNowDay(), limitsOf(side, range, options))

/** Why the period can't be taken; undefined when it can. */
export function problemOf({ beginTime, endTime }: DateRange, options: DateRangeOptions): string | undefined {
  if (!beginTime) return '请选择开始时间'
  if (!endTime) return '请选择结束时间'
  const { setCostPeriod = true, beginTimeOld, endTimeOld, endInfinity } = options
  if (!setCostPeriod && beginTimeOld && endTimeOld) {
    const [first, last] = [formatDate(beginTimeOld), formatDate(endTimeOld)]
    if (beginTime < first || (!endInfinity && endTime > last)) return `请选择合同内日期${first}~${last}`
  }
  return beginTime > endTime ? '开始时间不能大于结束时间' : undefined
}
