import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { parseDate } from '@/core/date'
import { choose, deskQuery, dropsOrder, isLine, openingOf, stateLabel, type DeskAction, type DeskRow } from './desk'

beforeEach(() => void vi.useFakeTimers({ now: parseDate('2025-03-15 10:00')! }))
afterEach(() => void vi.useRealTimers())

type Given = Parameters<typeof openingOf>[0]
const after = (given: Given, actions: DeskAction[]) => actions.reduce(choose, openingOf(given).choice)

it.each<[Given, DeskAction[], object]>([
  [{}, [], { type: 0, billStatus: 1, exBillStatusList: [12], sort: 'fb_predict_time', order: 'asc' }],
  [{ inOut: '14', indexType: 'sevenDayExpend' }, [], { billStatus: 1, exBillStatusList: [14, 13] }],
  [{ inOut: '14', indexType: 'sevenDayExpend' }, ['toggleOverdue'], { exBillStatusList: [11, 13] }],
  [{ isOverdue: '1', payType: '2' }, [], { exBillStatusList: [11, 13] }],
  [
    { isOverdue: '1' },
    [{ state: 'void' }, 'toggleOverdue'],
    { billStatus: 9, exBillStatusList: [], sort: 'fb_update_time' },
  ],
  [{ feeDirection: '3' }, [], { billStatus: 2, exBillStatusList: [16], sort: 'fb_finish_time', order: 'desc' }],
  [{}, [{ tab: 2 }, { state: 'paying' }], { type: 2, billStatus: 1, sceneStatus: 2 }],
  [{ isOverdue: '1' }, [{ tab: 3 }], { exBillStatusList: [18] }],
  [{ payType: '6' }, [], { billStatus: 8 }],
  [{}, [{ state: 'paid' }], { type: 2, billStatus: 2, exBillStatusList: [] }],
  [{ billType: '2', feeDirection: '2', isOverdue: '1' }, [], { isOccur: 0, feeDirection: 2, isOverdue: 1 }],
  [{}, [{ state: 'void' }, { isLines: true }], { isOccur: 0, feeDirection: 1 }],
])('opened with %o, after %j', (given, actions, query) => {
  expect(deskQuery(after(given, actions), {})).toMatchObject(query)
})

it.each<[Given, object]>([
  [{ dateType: '4' }, { predictTimeBegin: '2025-03-01', predictTimeEnd: '2025-03-07' }],
  [
    { isToday: '1', bizType: '2' },
    { predictTimeBegin: '2025-03-15', predictTimeEnd: '2025-03-15', selectBizTypeList: [2] },
  ],
  [
    { timeType: 'thisMonth', beginTime: 'a', endTime: 'b', feeDirection: '3' },
    { practicalTimeBegin: 'a', practicalTimeEnd: 'b' },
  ],
  [{ timeType: 'lastMonth', beginTime: 'a', endTime: 'b' }, {}],
])('%o presets the filters', (given, filters) => expect(openingOf(given).filters).toEqual(filters))

it('names the state with its overdue switch', () => {
  expect(stateLabel(after({}, ['toggleOverdue']))).toBe('待收(逾期)')
  expect(stateLabel(after({ billStatus: '0' }, ['toggleOverdue']))).toBe('逾期')
})

it.each<[DeskAction, boolean]>([
  [{ state: 'received' }, true],
  [{ state: 'void' }, true],
  [{ state: 'toPay' }, false],
  ['toggleOverdue', false],
])('leaves the chosen order at %j: %s', (action, isDropped) => {
  const { choice } = openingOf({})
  expect(dropsOrder(choice, choose(choice, action))).toBe(isDropped)
})

it.each([
  [{ id: '1', feeInfoList: [] }, false],
  [{ id: '1', billId: '1', feeInfoList: [] }, false],
  [{ id: '2', billId: '1' }, true],
  [{ id: '2', billId: '1', feeInfoList: [] }, true],
])('tells whether %o is a line of a bill', (row, expected) => expect(isLine(row as unknown as DeskRow)).toBe(expected))
