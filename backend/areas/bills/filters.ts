// The tests that lists of bills, lines and flows are narrowed by. One that nobody asked for costs nothing.
import { startOfDay, type DateValue } from '@/core/date'
import { addDays } from '../../clock'
import type { Context } from '../../context'
import { departmentsBelow } from '../accounts/departments'
import { anyRoom, seesAllHouses, visibleTo } from '../houses/rooms'
import type { Bill, Flow } from './model'
import { keepersOf, payerOf, personOf } from './state'
import { addressOfBill, partyOf } from './views'

type Test<Row> = (row: Row) => boolean
type Bound<Value> = Value | '' | null | undefined

export const isSet = (value: unknown) => value !== undefined && value !== null && value !== ''

export function allOf<Row>(...tests: (Test<Row> | false | 0 | '' | null | undefined)[]): Test<Row> {
  const asked = tests.filter(test => typeof test === 'function')
  return row => asked.every(test => test(row))
}

export function withinAmounts<Row>(min: Bound<number>, max: Bound<number>, valueOf: (row: Row) => number | undefined) {
  if (!isSet(min) && !isSet(max)) return undefined
  const [first, last] = [isSet(min) ? Number(min) : -Infinity, isSet(max) ? Number(max) : Infinity]
  return (row: Row) => {
    const value = valueOf(row)
    return value !== undefined && value >= first && value <= last
  }
}

/** Whole days, the last one included. */
export function withinDays<Row>(
  begin: Bound<DateValue>,
  end: Bound<DateValue>,
  timeOf: (row: Row) => number | undefined,
) {
  const [first, last] = [begin, end].map(startOfDay)
  return withinAmounts(first, last && addDays(last, 1) - 1, timeOf)
}

export interface AboutBills {
  fuzzyKeyword?: string
  /** The place in `billKeywords`. */
  fuzzyQueryType?: number | string
  selectBizTypeList?: number[]
  deptId?: string
  maintainerId?: string
}

/** A bill, or that of a flow with whoever paid or was paid. */
type Asked = Bill & Partial<Pick<Flow, 'party'>>

/** Whose bill it is, who keeps it and what it mentions; also that the person may see it at all. */
export function billTests({ store, me }: Context, query: AboutBills): Test<Asked> {
  const isVisible = visibleTo(store, me)
  const parties = query.selectBizTypeList?.map(Number)
  const departments = departmentsBelow(store, query.deptId)
  const keyword = query.fuzzyKeyword?.trim()
  const roomOf = (bill: Bill) => anyRoom(store, bill.roomIds[0])
  const whoOn = (bill: Asked) => (bill.party ? personOf(store, bill.party) : payerOf(store, bill))
  const fields: ((bill: Bill) => string | undefined)[] = [
    bill => roomOf(bill)?.number,
    bill => addressOfBill(store, bill),
    bill => roomOf(bill)?.home.doorplate,
    bill => [whoOn(bill).payerName, whoOn(bill).enterpriseName].join(' '),
    bill => whoOn(bill).payerPhone,
    bill => bill.number,
    bill => [bill.name, ...bill.labels].join(' '),
  ]
  const field = fields[Number(query.fuzzyQueryType) - 1]
  return allOf<Bill>(
    bill => bill.tenantId === me.enterprise.tenantId,
    !seesAllHouses(me) && (bill => !roomOf(bill) || isVisible(roomOf(bill)!)),
    parties?.length && (bill => parties.includes(partyOf[bill.source])),
    departments.length && (bill => departments.includes(keepersOf(store, bill).deptId)),
    query.maintainerId && (bill => keepersOf(store, bill).maintainerId === query.maintainerId),
    keyword && (bill => (field ? [field] : fields).some(textOf => textOf(bill)?.includes(keyword))),
  )
}
