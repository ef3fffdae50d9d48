import { expect, test } from 'vitest'
import { checkInOperations, getCheckInPermissions, type CheckInState } from './menu'
import { allMarks, noMarks, typesOf } from '@/core/menu.fixtures'

test.each<[string, CheckInState, ReadonlySet<string>, string]>([
  [
    'checked in',
    { status: 1, isEvaluated: 0, signFlag: 1, auditStatus: 0 },
    allMarks,
    'signature change checkOut marker userInfo property billInfo evaluation voided',
  ],
  [
    'under approval, seen by its approver',
    { status: 1, auditStatus: 1, auditInstanceId: 'a', auditRelationType: 2 },
    allMarks,
    'passedOk turnDown marker',
  ],
  ['rejected', { status: 1, auditStatus: 5, signFlag: 1 }, allMarks, 'marker voided'],
  [
    'checked out, to be confirmed',
    { status: 2, perfectInfo: { quiteConfirmType: 2 } },
    allMarks,
    'userInfo property billInfo confirmed voided',
  ],
  [
    'checked out of a contract',
    { status: 2, contractId: 'c', perfectInfo: { quiteConfirmType: 2 } },
    allMarks,
    'userInfo property billInfo voided',
  ],
  ['void, without marks', { status: 3 }, noMarks, 'userInfo property billInfo'],
])('%s', (_, checkIn, marks, expected) => {
  expect(typesOf(getCheckInPermissions(checkIn, marks))).toBe(expected)
})

const confirming = { status: 2, isShowSign: 1, quiteSignFlag: 1, perfectInfo: { quiteConfirmType: 1 } }
test.each<[string, CheckInState, string]>([
  [
    'checked in',
    { status: 1, signFlag: 1, isShowSign: 1, smartDeviceOpenButtonShow: true },
    'extend checkOut change openDevices marker voided signature',
  ],
  ['under approval', { status: 1, auditStatus: 1, signFlag: 1, isShowSign: 1 }, 'marker'],
  ['withdrawn and void', { status: 3, auditStatus: 6 }, 'delete'],
  ['checked out, to be confirmed', confirming, 'restore voided confirmed'],
  ['checked out with its contract', { status: 2, modelType: 1, contractId: 'c' }, 'voided'],
])('the bar of one that is %s', (_, checkIn, expected) => {
  expect(typesOf(checkInOperations(checkIn, allMarks))).toBe(expected)
})
