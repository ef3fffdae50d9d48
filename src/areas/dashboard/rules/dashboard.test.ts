/*
 * Checks the dashboard's pure rules without drawing anything: the periods that links carry, month
 * names, the opening button, saved views and the place of a card's menu. Dates and window heights
 * are passed in, so results don't depend on the day or the screen. The tests of views share one
 * `cards` list, built once from a small part of the dictionary.
 */
import { expect, test } from 'vitest'
import type { CustomCard } from '@/areas/home/flows/customCard'
import type { Mark } from '@/core/marks'
import { openingType, to, toCalendarMonths, type CardKind, type TimeType } from './card'
import { dashboardDictionary, dashboardList } from './dictionary'
import { placeOfSkip } from './links'
import { menuPlace, paramsTurnViewData, viewTurnParams, withOrder, withSwitched, type ViewCard } from './view'

// The rows cover month ends, a leap February and the turn of the year. Seven days start tomorrow:
// from 28 December they run from the 29th to 4 January. `DefaultRate` sends the month before as
// `custom`, and `all` carries no dates.
test.each<[CardKind, TimeType, string, string]>([
  ['FinancialStatistics', 'nextMonth', '2026-01-31', 'nextMonth 2026-02-01 2026-02-28'],
  ['RingChartCover', 'prevMonth', '2026-01-31', 'prevMonth 2025-12-01 2025-12-31'],
  ['DefaultRate', 'prevMonth', '2026-03-15', 'custom 2026-02-01 2026-02-28'],
  ['FinancialStatistics', 'sevenDay', '2026-12-28', 'sevenDay 2026-12-29 2027-01-04'],
  ['WorkOrder', 'thisMonth', '2024-02-10', 'thisMonth 2024-02-01 2024-02-29'],
  ['FinancialStatistics', 'custom', '2026-05-05', 'custom 2026-01-01 2026-01-31'],
  ['FinancialStatistics', 'all', '2026-05-05', 'all'],
])('a link of %s under %s on %s', (type, timeType, today, expected) => {
  const range = { beginTime: '2026-01-01', endTime: '2026-01-31' }
  const { query } = placeOfSkip(to('pages/bill/index'), {
    type,
    today,
    range,
    button: { label: '', value: 1, timeType },
  })
  // Joining the values also pins their order, the period's name before its two dates, and fails on
  // any extra field.
  expect(Object.values(query).join(' ')).toBe(expected)
})

// In December '2月到期' means next month: (12 + 2 - 1) % 12 is 1. A remainder of 0 stands for
// December.
test.each([
  [1, '第12个月至第13个月', '12月至1月'],
  [12, '2月到期', '1月到期'],
  [3, '第1个月，1月到期', '3月，3月到期'],
])('in month %i "%s" reads "%s"', (month, text, expected) => {
  expect(toCalendarMonths(text, month)).toBe(expected)
})

test('whoever has only the projects is shown the figures of the projects', () => {
  const asked = (...marks: Mark[]) =>
    openingType(dashboardList(new Set(marks)).find(({ code }) => code === 'HOUSE_OVERVIEW')?.btnList)
  // The button with value 1 is filtered out for want of its mark, so the first one left, 2, has to
  // be named.
  expect(asked('mk_house_centralized')).toBe(2)
  expect(asked('mk_house_centralized', 'mk_house_decentralized')).toBeUndefined()
})

const custom = { customCard: true, code: 'mine', isShow: true } as CustomCard
const available = dashboardDictionary.filter(({ code }) =>
  ['LATEST_BULLETIN', 'HOUSE_OVERVIEW', 'HOUSE_BOOK', 'PUSH_MESSAGE'].includes(code),
)
const saved = (code: string) => ({ code, name: '', isShow: true })
const read = (cards: ViewCard[]) => cards.map(({ code, isShow }) => (isShow ? code : `(${code})`)).join(' ')
/**
 * `RENTER_CONTRACT` is saved but not available, while two available cards are not saved.
 */
const cards = paramsTurnViewData(
  [saved('HOUSE_BOOK'), saved('RENTER_CONTRACT'), custom, saved('HOUSE_OVERVIEW')],
  available,
)

test('a saved view loses the cards that are gone and gains the new ones', () => {
  expect(read(cards)).toBe('LATEST_BULLETIN HOUSE_BOOK mine HOUSE_OVERVIEW (PUSH_MESSAGE)')
})

test('a hidden custom card outlives sorting and saving, and returns at the end', () => {
  // Only the two cards given change places; the hidden one between them stays where it was.
  const sorted = withOrder(withSwitched(cards, 'mine', false), [cards[3]!, cards[1]!])
  const again = paramsTurnViewData(viewTurnParams(sorted), available)
  expect(read(again)).toBe('LATEST_BULLETIN HOUSE_OVERVIEW (mine) HOUSE_BOOK (PUSH_MESSAGE)')
  expect(read(withSwitched(again, 'mine', true))).toMatch(/ mine$/)
})

// In a height of 700 the menu opens 10 below the card, or above it when only 50 are left beneath.
// The last card leaves room on neither side, so the menu lies over it.
test.each([
  [100, 300, { isAbove: false, top: 310 }],
  [500, 650, { isAbove: true, top: 406 }],
  [20, 670, { isAbove: false, top: 604 }],
])('the menu of a card from %i to %i', (top, bottom, expected) => {
  expect(menuPlace({ top, bottom }, 700)).toEqual(expected)
})
