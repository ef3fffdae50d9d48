import { custom } from '@/components/filter/quickOptions'
import { deptEmpTab } from '@/components/filter/tabs'
import type { FilterOption, MonthFilter, OptionFilter, PersonFilter } from '@/components/filter/types'
import { formatDate, getNowDay, midnightOf, dateParts } from '@/core/date'
import { houseTypes } from '../codes'

export const scopeTab: PersonFilter = { ...deptEmpTab, otherKey: 'empId' }
export const departmentTab: PersonFilter = { type: 'deptEmp', key: 'deptId', title: '部门', noMaintainerFul: true }
export const houseTypeTab: OptionFilter = { key: 'houseType', title: '所有房源', list: houseTypes }

/** By its first day. */
export const monthTab: MonthFilter = { type: 'month', key: 'yearMonth', title: '月份' }

/** A day of the month that lies so many months from this one; day 0 is the last one before it. */
export function dayOfMonth(months: number, day: number): string {
  const { year, month } = dateParts()
  return formatDate(midnightOf(year, month + months, day))
}

/** How many months that day's month lies from the present one. */
export function monthsTo(day: string): number {
  const { year, month } = dateParts()
  return 12 * (Number(day.slice(0, 4)) - year) + Number(day.slice(5, 7)) - month
}

const yearsDay = (years: number, day: string) => `${dateParts().year + years}-${day}`

/** With the present one. */
export const lastMonths = (count: number): FilterOption => ({
  label: `近${count}个月`,
  value: () => [dayOfMonth(1 - count, 1), getNowDay()],
})
export const lastMonth: FilterOption = { label: '上月', value: () => [dayOfMonth(-1, 1), dayOfMonth(0, 0)] }
export const thisYear: FilterOption = { label: '今年', value: () => [yearsDay(0, '01-01'), getNowDay()] }
export const lastYear: FilterOption = { label: '去年', value: () => [yearsDay(-1, '01-01'), yearsDay(-1, '12-31')] }

/** Opens on the first of the periods; any two days can be picked too. */
export const periodTab = (
  title: string,
  periods: readonly FilterOption[],
  key: readonly [string, string] = ['beginTime', 'endTime'],
): OptionFilter => ({ key, title, list: [...periods, custom], zeroIndexChecked: true })
