/*
 * Runs the menus and the money rules of this area over tables of states and amounts. The menu
 * tests hold all marks, so that the state alone decides, and compare the names joined in order,
 * which makes a changed order fail as well. The rest checks what leaves a wallet, what a receipt
 * is proposed over and how an amount is spelled out. The rows are minimal records, so they also
 * show which fields a rule can do without.
 */
import { expect, test } from 'vitest'
import type { HeldMarks } from '@/core/marks'
import type { ReceiptItem } from '../api/receipts'
import { marks } from '../marks'
import { agentPayOperations, agentPayTotals, type AgentPay } from './agentPay'
import { applicationOperations, type Application } from './applications'
import { claimOperations, claimOperationsBesideApproval, type Claim } from './claims'
import { proposedAmount, receiptOperations, receiptTotal, toChineseCapitalAmount, type Receipt } from './receipts'

/**
 * Two entries of the applications ask for marks of the bills, which are added here to those of
 * this area.
 */
const all: HeldMarks = new Set([...marks, 'mk_finance_bill_sqfk', 'mk_finance_bill_fk'])
const names = (operations: { name: string }[]) => operations.map(({ name }) => name).join(' ')
/**
 * An approval that waits for the viewer. Relation 2 brings approving and rejecting; the claims
 * below override it with 1 and get urging and withdrawing instead.
 */
const deciding = { auditStatus: 1, auditInstanceId: 'a', auditPlatform: 1, auditRelationType: 2 } as const

test.each<[Application, string]>([
  [{ status: 1, auditStatus: 9 }, '线下已付 线上代付 修改收款人信息 取消申请'],
  [{ status: 1, auditStatus: 0, recvWalletAlias: '备用金' }, '确认付款 线下已付 取消申请'],
  [{ status: 1, ...deciding }, '审批通过 审批驳回'],
  [{ status: 1, ...deciding, auditPlatform: 3 }, ''],
  [{ status: 2, auditStatus: 0, billAgentPayId: 'p' }, '查看代付详情'],
  [{ status: 9, auditStatus: 0 }, '再次付款'],
  [{ status: 5, auditStatus: 5 }, '重新发起 删除'],
  [{ status: 5, auditStatus: 0, isDelete: 1 }, ''],
])('an application %o offers "%s"', (application, offered) => {
  // An empty string means that nothing at all is offered, as for an approval on platform 3 or a
  // deleted record.
  expect(names(applicationOperations(application, all))).toBe(offered)
})

// Each row gives the names for the managing desk first, then those for the online one; the same
// payment can offer different operations, or the same in another order.
test.each<[AgentPay, managing: string, online: string]>([
  [{ status: 1, paymentMode: 1, walletPlatform: 1 }, '邀请客户确认收款信息 取消付款', '取消付款 邀请客户确认收款信息'],
  [{ status: 1, paymentMode: 2, walletPlatform: 3 }, '取消付款', '付款 取消付款 邀请客户确认收款信息'],
  [{ status: 2, sceneStatus: 1 }, '付款 取消付款', '取消付款 解锁'],
  [{ status: 2, auditStatus: 1 }, '', ''],
  [{ status: 3, paymentMode: 1, isAllowRebindBankCard: 1 }, '重新绑卡', ''],
  [{ status: 4, isGetWalletPayAuth: 0 }, '重新付款 取消付款', '取消付款'],
  [{ status: 5, auditStatus: 5 }, '删除', ''],
])('an agent payment %o', (own, ...offered) => {
  // The row is spread last, so it can take the authorization away again, as the one with status 4
  // does.
  const payment: AgentPay = { isGetWalletPayAuth: 1, ...own }
  expect((['managing', 'online'] as const).map(desk => names(agentPayOperations(payment, all, desk)))).toEqual(offered)
})

test("what the payees bear doesn't leave the wallet", () => {
  const payment = { amount: 10_000, payeeServiceFee: 100, payeeHandlingFee: 50, handlingFee: 20, handlingFeeBearer: 1 }
  // Each payment costs 10,000 - 100 - 50 + 20 = 9,870 fen, and two of them 19,740.
  expect(agentPayTotals([payment, payment]).actual).toBe(19_740)
  // Fees that are missing count as nothing.
  expect(agentPayTotals([{ amount: 10_000, handlingFeeBearer: 1 }]).actual).toBe(10_000)
})

// Each line tells what came in, what is available and, optionally, what was chosen. In the
// part-paid case the second line stays at 0 although 10,001 is available, because one line with
// money is enough to rule out an advance.
test.each<[string, [came: number, available: number, chosen?: number][], number[]]>([
  ['for one payment over that payment', [[165_000, 165_000, 100_000]], [100_000]],
  [
    'for a part-paid bill over what came in',
    [
      [33_333, 33_333],
      [0, 10_001],
    ],
    [33_333, 0],
  ],
  [
    'in advance where nothing came in',
    [
      [0, 33_333],
      [0, -10_001],
    ],
    [33_333, -10_001],
  ],
  ['over what was paid out', [[-500, -800, -300]], [-300]],
])('a receipt is made out %s', (_, lines, amounts) => {
  const items = lines.map(([defaultAmount, availableAmount], id) => ({ id: `${id}`, defaultAmount, availableAmount }))
  // Without a choice of its own, a line is chosen over all that is available. The smaller size
  // wins whatever the sign: -300 is taken over -500.
  const chosen = lines.map(([, available, own = available], id) => ({ billDetailId: `${id}`, availableAmount: own }))
  expect(items.map(item => proposedAmount(items as ReceiptItem[], chosen)(item as ReceiptItem))).toEqual(amounts)
})

// The last two rows differ just in the relation: only the submitter, 1, may submit a voided claim
// again.
test.each<[Claim, string]>([
  [{ status: 1, auditStatus: 0 }, '同意报销 拒绝报销 作废'],
  [{ status: 1, ...deciding, auditRelationType: 1 }, '催办 撤销'],
  [{ status: 1, auditStatus: 6 }, '重新申请报销 作废'],
  [{ status: 2, auditStatus: 9 }, '完成报销 作废'],
  [{ status: 5, auditStatus: 0 }, '删除'],
  [{ status: 5, auditStatus: 6, auditRelationType: 1 }, '重新提交 删除'],
  [{ status: 5, auditStatus: 6, auditRelationType: 2 }, '删除'],
])('a claim %o offers "%s"', (claim, offered) => expect(names(claimOperations(claim, all))).toBe(offered))

test.each<[Claim, allMarks: string, noMarks: string]>([
  [{ status: 1, auditStatus: 6 }, '重新申请报销 作废', '重新申请报销'],
  [{ status: 1, auditStatus: 9 }, '', ''],
  [{ status: 4, auditStatus: 0 }, '重新申请报销 作废', ''],
  [{ status: 5, auditStatus: 0 }, '重新申请报销 删除', ''],
])('beside its approval, a claim %o offers "%s", and "%s" to everybody', (claim, offered, always) => {
  // The same claim is asked twice, with all marks and with none, to show what needs no right: only
  // repeating a withdrawn claim.
  expect(names(claimOperationsBesideApproval(claim, all))).toBe(offered)
  expect(names(claimOperationsBesideApproval(claim, new Set()))).toBe(always)
})

// In the third row the withdrawn approval makes a pending receipt removable, and keeps it from
// being issued.
test.each<[Receipt, string]>([
  [{ status: 1, auditStatus: 9 }, '确认开具 拒绝开具'],
  [{ status: 1, ...deciding }, '审批通过 审批驳回'],
  [{ status: 1, auditStatus: 6 }, '删除收据'],
  [{ status: 2, auditStatus: 0 }, '作废收据'],
])('a receipt %o offers "%s"', (receipt, offered) => expect(names(receiptOperations(receipt, all))).toBe(offered))

// Amounts are in fen. 1,000,100 is 10,001 yuan, where the gap before the last digit takes a single
// 零; 10,000,100,000 skips the whole group of 万 and needs one too. A negative amount reads as zero.
test.each([
  [-1, '零元整'],
  [50, '零元伍角'],
  [105, '壹元伍分'],
  [100_100, '壹仟零壹元整'],
  [1_000_100, '壹万零壹元整'],
  [1_020_305, '壹万零贰佰零叁元伍分'],
  [1_234_567, '壹万贰仟叁佰肆拾伍元陆角柒分'],
  [10_000_000, '壹拾万元整'],
  [10_000_000_000, '壹亿元整'],
  [10_000_100_000, '壹亿零壹仟元整'],
])('%i fen are %s', (fen, text) => expect(toChineseCapitalAmount(fen)).toBe(text))

test('a receipt is worth what its lines put on it', () => {
  const lines = [{ issueMoney: 0, availableAmount: 500 }, { availableAmount: 300 }, {}] as ReceiptItem[]
  // An explicit 0 stands and isn't replaced by the 500 available, so the sum is 0 + 300 + 0.
  expect(receiptTotal({ receiptDetailList: lines })).toBe(300)
  // The line left over tells no amount, so the total falls back to `totalMoney`, which is absent
  // here.
  expect(receiptTotal({ receiptDetailList: lines.slice(2) })).toBeUndefined()
})
