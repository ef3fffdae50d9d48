/*
 * Follows a choice of tab or chip through to the query it sends, and checks the look of single fee
 * lines.
 */
import { expect, it } from 'vitest'
import {
  billChips,
  billStateQuery,
  canBeOverdue,
  chooseBillChip,
  chooseBillTab,
  lineLook,
  type BillChoice,
} from './billStates'

/**
 * Switches the overdue filter on wherever the choice permits it.
 */
const overdue = (choice: BillChoice): BillChoice => ({ ...choice, isOverdue: canBeOverdue(choice) })
const chip = (name: string, choice: BillChoice) =>
  chooseBillChip(
    billChips.find(one => one.name === name)!,
    choice,
  )

it('keeps "逾期" where bills can be overdue, and drops it elsewhere', () => {
  const due = overdue(chooseBillTab(1, { isOverdue: false }))
  expect(billStateQuery(due)).toEqual({ billStatus: 1, exBillStatusList: [11] })
  expect(billStateQuery(chip('待付', due))).toEqual({ billStatus: 1, exBillStatusList: [11, 13] })
  expect(billStateQuery(chip('已收', due))).toEqual({ billStatus: 2, exBillStatusList: [16] })
  // The tab of all bills permits the filter, yet choosing it switches the filter off.
  expect(billStateQuery(chooseBillTab('', due))).toEqual({ billStatus: '', exBillStatusList: [] })
  expect(billStateQuery(overdue(chip('坏账', due)))).toEqual({ billStatus: 8, exBillStatusList: [] })
})

// 坏账 keeps the order that the settled tab set, while 待收 and the tab of all bills drop it.
it('shows settled bills newest first, and a chip leaves that order', () => {
  const settled = chooseBillTab(2, { isOverdue: false })
  expect(
    [settled, chip('坏账', settled), chip('待收', settled), chooseBillTab('', settled)].map(one => one.isByCompletion),
  ).toEqual([true, true, false, false])
})

// The line's own text outweighs an open bill, but a void bill outweighs the amount still owed on
// the line.
it.each([
  [{ feeDirection: 1, notOccurredMoney: 100 }, '待收款', 'due'],
  [{ feeDirection: 2, notOccurredMoney: 0 }, '已付款', 'let'],
  [{ feeStatus: '待付款', overdueDays: 1 }, '待付款', 'overdue'],
  [{ billStatus: 1, feeStatus: '已收款' }, '已收款', 'let'],
  [{ billStatus: 9, feeDirection: 1, notOccurredMoney: 100 }, '已作废', 'off'],
] as const)('a fee line of which is told %o reads %s', (line, text, tone) =>
  expect(lineLook(line)).toEqual({ text, tone }),
)
