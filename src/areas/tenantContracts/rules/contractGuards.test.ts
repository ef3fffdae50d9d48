import { expect, test } from 'vitest'
import {
  approvalRefusal,
  breakRefusal,
  ownerRefusal,
  roomChangeRefusal,
  voidRefusal,
  type ContractStep,
  type GuardedContract,
} from './contractGuards'

test('the owner’s contract decides whether tenants may come', () => {
  expect(ownerRefusal({ isAllowedAdd: 0, selectedOwnerContractStatus: ['已退租', '已到期'] })).toBe(
    '房源存在已退租、已到期的业主合同，不支持录入租客合同！',
  )
  expect(ownerRefusal({ isAllowedAdd: 0, selectedOwnerContractStatus: [] })).toBe(
    '房源无业主合同，不支持录入租客合同！',
  )
  expect(ownerRefusal({ isAllowedAdd: 1 }) + ownerRefusal(undefined)).toBe('')
})

test.each<[ContractStep, GuardedContract, string]>([
  ['退租', { auditStatus: 1 }, '租客合同还在审批中，不可退租'],
  ['退租', { auditStatus: 5, auditRelationType: 2, status: 2 }, '合同审批已驳回，不可退租'],
  ['退租', { auditStatus: 6, auditRelationType: 5, status: 2 }, ''],
  ['退租', { auditStatus: 6, auditRelationType: 1, status: 7 }, '合同审批已撤销，不可退租'],
  ['续签', { auditStatus: 5, auditRelationType: 1, status: 2 }, '合同审批已驳回，不可续签'],
  ['换房', { auditStatus: 9 }, ''],
])('an approval holds %s of %o', (step, contract, text) => {
  expect(approvalRefusal(contract, step)).toBe(text)
})

test('contracts with waiting money, several houses or an approval stay as they are', () => {
  expect(breakRefusal({ isCanBreak: 0, descirbe: '' }, '换房')).toBe('不允许操作换房！请先对该账单流水进行审核！')
  expect(breakRefusal({ isCanBreak: 0, descirbe: '有一笔流水待审核' }, '换房')).toBe('有一笔流水待审核')
  expect([1, 2].map(contractType => roomChangeRefusal({ modelType: 2, contractType }))).toEqual([
    '',
    '多房源签署的开口合同，不支持换房',
  ])
  expect([0, 1].map(auditingAllowObsolete => voidRefusal({ auditStatus: 9, auditingAllowObsolete }))).toEqual([
    '审批通过的合同不允许作废',
    '',
  ])
})
