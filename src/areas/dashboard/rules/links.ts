/*
 * Turns a tap on a dashboard figure into a route and a query made up of strings. placeOfSkip
 * merges the card's fixed query, the pressed button's search, the period and the department, and a
 * later part overrides an earlier one. The period goes through timeQuery, which picks the name the
 * list receives and takes the days from daysOf. The date work starts from the `today` that is
 * passed in, so one tap sees one date.
 */
import { addDays, endOfWholeMonths, withDayOfMonth } from '@/areas/billPlan/rules/dates'
import type { Place, Route } from '@/core/navigation'
import type { CardButton, CardKind, Skip, TimeType } from './card'

export interface DayRange {
  beginTime: string
  endTime: string
}

const between = (beginTime: string, endTime = beginTime): DayRange => ({ beginTime, endTime })
/**
 * The end is asked for as day 31 whatever the month's length, so short months depend on how
 * withDayOfMonth treats a day they lack.
 */
const monthAround = (day: string) => between(withDayOfMonth(day, 1), withDayOfMonth(day, 31))

/** Nothing for "all". */
export function daysOf(timeType: TimeType | undefined, today: string, custom?: DayRange): DayRange | undefined {
  const month = monthAround(today)
  const year = today.slice(0, 4)
  switch (timeType) {
    case 'yesterday':
      return between(addDays(today, -1))
    case 'today':
      return between(today)
    case 'sevenDay':
      // Starts tomorrow, unlike fiveDays: on 2024-05-10 this gives 05-11 to 05-17, while fiveDays
      // gives 05-10 to 05-14.
      return between(addDays(today, 1), addDays(today, 7))
    case 'fiveDays':
      return between(today, addDays(today, 4))
    case 'sixMonths':
      return between(month.beginTime, endOfWholeMonths(month.beginTime, 6))
    case 'thisMonth':
      return month
    case 'nextMonth':
      // One day past the month's end always lands in the next month, however long either month is.
      return monthAround(addDays(month.endTime, 1))
    case 'prevMonth':
    case 'lastMonth':
      return monthAround(addDays(month.beginTime, -1))
    case 'thisYear':
      return between(`${year}-01-01`, `${year}-12-31`)
    case 'custom':
      return custom
    default:
      return undefined
  }
}

interface Department {
  id: string
  name?: string
}

/** Lists call their department `deptId`, but for these. */
const departmentKeys: Partial<Record<Route, string>> = {
  'pages/workorder/list': 'searchDeptId',
  'pages/reserve/index': 'signEmpDeptId',
}

/** What opens a list with its filter set to the department. */
const departmentQuery = (route: Route, department: Department | undefined) =>
  department && { [departmentKeys[route] ?? 'deptId']: department.id, narrowedTo: department.name }

/** What a card shows at the moment of a tap. */
export interface Showing {
  type: CardKind
  button?: CardButton
  range?: DayRange
  today: string
  department?: Department
}

function timeQuery(timeType: TimeType | undefined, { type, range, today }: Showing) {
  const isRateCard = type === 'DefaultRate' || type === 'PickerDefaultRate'
  const isOtherMonth = timeType === 'prevMonth' || timeType === 'nextMonth'
  // These periods go out as 'custom' with explicit days. prevMonth and lastMonth have the same
  // days, but only prevMonth is renamed here, and only on the two rate cards.
  const isCustom = (isRateCard && isOtherMonth) || timeType === 'fiveDays' || timeType === 'sixMonths'
  return timeType && { timeType: isCustom ? 'custom' : timeType, ...daysOf(timeType, today, range) }
}

/** Where a figure leads: its list, narrowed to the card's period, scope and department. */
export function placeOfSkip({ path, timeType }: Skip, showing: Showing): Place {
  const { button } = showing
  // The skip's own timeType beats the button's. Either one overrides a timeType already in
  // path.query, such as the 'all' that bill skips carry.
  const given = {
    ...path.query,
    ...button?.search,
    ...timeQuery(timeType ?? button?.timeType, showing),
    ...departmentQuery(path.route, showing.department),
  }
  // Without this filter String would turn a missing value into the text 'undefined'. Zero stays,
  // so payType 0 arrives as '0'.
  const set = Object.entries(given).filter(([, value]) => value !== undefined)
  return { route: path.route, query: Object.fromEntries(set.map(([name, value]) => [name, String(value)])) }
}
