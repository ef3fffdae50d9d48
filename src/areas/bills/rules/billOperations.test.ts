/*
 * Pins down the menus of bills and flows, the refusal to change a period and the lookup of a
 * payment application. Each case lays a few fields over one open bill and compares the names of
 * the operations, joined by spaces, so that a changed order fails as well as a missing entry.
 */
import { expect, it } from 'vitest'
import type { AuditRelation, AuditScene } from '@/areas/approvals/codes'
import type { Mark } from '@/core/marks'
import type { FlowStatus } from '../codes'
import { marks } from '../marks'
import { applicationOf, approvalViewOperations, billOperations, type Bill, type Viewing } from './billOperations'
import { flowOperations, FlowSection } from './flowOperations'
import { periodRefusal } from './period'

/**
 * Holds the listed marks and the one for viewing a payment application, so that in the tables
 * below only the state of the record hides an entry.
 */
const everything = new Set<Mark>([...marks, 'mk_payment_apply_ck'])
/**
 * Unsettled with 100 still to receive; a case turns it into one to pay with a negative
 * `notOccurredMoney`.
 */
const open: Bill = { billStatus: 1, notOccurredMoney: 100, occurredMoney: 0, bizType: 2 }
/**
 * By default the viewer is the submitter, which is why the rows with relation 1 offer to urge,
 * undo or resubmit, and those with 2 don't.
 */
const audit = (bizAuditStatus: 1 | 5 | 9, auditBizScene: AuditScene, auditRelationType: AuditRelation = 1) => ({
  billBizInfo: {
    billBizId: 'b',
    auditInstanceId: 'a',
    isPaid: 0 as const,
    bizAuditStatus,
    auditBizScene,
    auditRelationType,
  },
})
const names = (items: { name: string }[]) => items.map(({ name }) => name).join(' ')

// Entries of equal sort keep the order of their list: 开收据 stands before 作废账单, both at 5.
it.each<[string, Partial<Bill>, string, Viewing?]>([
  ['to receive', {}, '收款 编辑 开收据 作废账单 催收 账单拆分 收款码 免收 标记坏账 账单合并 锁定 分享'],
  [
    'of a house, to pay',
    { bizType: 1, notOccurredMoney: -1, isAllowHouseRelation: 1 },
    '付款 编辑 开收据 作废账单 账单拆分 关联房源 免付 标记坏账 锁定',
  ],
  ['settled', { billStatus: 2, occurredMoney: 100 }, '开收据 作废账单 锁定 分享'],
  ['a bad debt', { billStatus: 8, occurredMoney: 1 }, '开收据 账单复原 锁定'],
  ['void', { billStatus: 9 }, '账单复原 删除'],
  ['deleted', { isDelete: 1 }, ''],
  ['locked', { isLock: 1 }, '解锁'],
  ['being paid', { sceneStatus: 2 }, '查看付款申请单 锁定'],
  ['of a contract that is not approved', { contractIsAllowHanlder: 0 }, '锁定'],
  ['a statement, seen from a house', { constituteType: 1 }, '锁定', { goType: 'house' }],
  ['waiting for the viewer', audit(1, 37, 2), '编辑 审批通过 审批驳回 锁定', { isEditable: true }],
  ['submitted by the viewer', audit(1, 35), '锁定 催办 撤销'],
  ['a refused entry', audit(5, 37), '重新提交账单 作废账单 锁定'],
  ["another's refused entry", audit(5, 37, 2), '作废账单 锁定'],
  ['a refused application', audit(5, 32), '锁定'],
])('a bill that is %s', (_name, bill, expected, viewing) => {
  expect(names(billOperations({ ...open, ...bill }, everything, viewing))).toBe(expected)
})

it('offers only what the marks allow, and paying to whoever may apply', () => {
  // Holds the mark to apply for payment but not the one to pay, and locks but can't unlock. Either
  // payment mark is enough for 付款, while a locked bill is left with nothing.
  const held = new Set<Mark>(['mk_finance_bill_sqfk', 'mk_finance_bill_lock'])
  expect(names(billOperations({ ...open, notOccurredMoney: -1 }, held))).toBe('付款 锁定')
  expect(names(billOperations({ ...open, isLock: 1 }, held))).toBe('')
})

// With nothing left to pay, 收款 is still offered but 催收 isn't, as that needs more than zero.
it.each<[Partial<Bill>, string]>([
  [{ notOccurredMoney: -1 }, '付款 申请付款 编辑 作废'],
  [{ notOccurredMoney: 0 }, '收款 编辑 作废 收款码'],
  [audit(9, 37), ''],
  [{ contractIsAllowHanlder: 0 }, ''],
])('beside an approval, %o', (bill, expected) => {
  expect(names(approvalViewOperations({ ...open, ...bill }, everything))).toBe(expected)
})

it.each<[status: FlowStatus, auditStatus: 0 | 1 | 5, section: number, string]>([
  [0, 0, FlowSection.flow, '查看所属账单 开收据 作废流水'],
  [1, 5, FlowSection.flow, '查看所属账单'],
  [2, 0, FlowSection.fees, '查看所属账单 删除'],
  [2, 5, FlowSection.fees, '查看所属账单'],
  [0, 0, FlowSection.entry, '确认入账'],
  [1, 0, FlowSection.entry, '编辑入账信息'],
  [0, 1, FlowSection.entry, ''],
])('a flow of status %i and approval %i, in section %i', (status, auditStatus, section, expected) => {
  expect(names(flowOperations({ status, auditStatus }, everything, section))).toBe(expected)
})

// A bill both locked and settled gets the text about the lock.
it('names the first reason why a period stays', () => {
  expect(periodRefusal({ isLock: 1, billStatus: 2 })).toBe('锁定的账单不可修改账单周期')
  expect(periodRefusal({ isLock: 0, billStatus: 1, ...audit(5, 37) })).toContain('审批驳回')
  expect(periodRefusal({ isLock: 0, billStatus: 1, auditStatus: 9 })).toBeUndefined()
})

// Scene status 2 holds a bill by itself, so the second case names its application whatever the
// approval says; a refused one no longer holds the bill.
it.each<[string, Partial<Bill>, string | undefined]>([
  ['waits for its application', audit(1, 32), 'b'],
  ['is being paid', { ...audit(9, 32), sceneStatus: 2 }, 'b'],
  ['is to be voided', audit(1, 35), undefined],
  ['waits for nothing', audit(5, 32), undefined],
])('a bill that %s names that application', (_name, bill, id) => {
  expect(applicationOf({ ...open, ...bill })).toBe(id)
})
