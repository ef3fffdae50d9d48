// @vitest-environment node
import { expect, it } from 'vitest'
import { operationAudit, partnerViewVerify, urgeHander } from '@/areas/approvals/api'
import { AuditScene, AuditStatus } from '@/areas/approvals/codes'
import { recoverBill } from '@/areas/bills/api/operations'
import { BillParty, BillStatus } from '@/areas/bills/codes'
import { applyAgentPayToPay, cancelAgentPay, cancelPay, rebindBankCard } from '@/areas/payments/api/agentPay'
import { batchApplyForAgentPay, payOffline } from '@/areas/payments/api/applications'
import { addReimbursementBill, invalidReimbursement, operateReimbursement } from '@/areas/payments/api/claims'
import { payeeEdit } from '@/areas/payments/api/payee'
import { applyReceipt, previewReceiptApply } from '@/areas/payments/api/receipts'
import { AgentPayStatus, ApplicationStatus, ClaimStatus, ClaimVerdict } from '@/areas/payments/codes'
import { confirmTransaction } from '@/areas/wallet/api/transactions'
import { getNowDay } from '@/core/date'
import { linkInto } from '../approvals/links'
import type { ApprovalInstance } from '../approvals/model'
import { playApproval, sampleEmployee } from '../approvals/seed'
import { approvalOf, auditStatusOf } from '../approvals/state'
import { startWithStaff } from '../approvals/testSetup'
import { methodByTag, stateOf, voidBill, voidFlow } from '../bills/bills'
import { PAYMENT_LIFE } from '../wallet/payments'
import { amountsOf } from '../wallet/state'
import { applyForPayment } from './applications'
import { billClaim, billedOf, claimedOf, claimStatus, completeClaim } from './claims'
import { agentPayStatus, applicationsOf, applicationStatus, billOf } from './state'

async function start() {
  const backend = await startWithStaff()
  const { store } = backend
  type Caller = typeof backend.administrator
  const code = () => /验证码 (\d{6})/.exec(store.outbox.at(-1)!.text)![1]!
  async function hold(as: Caller, ...agentPayIdList: string[]) {
    const { msg, data } = await as(applyAgentPayToPay, { agentPayIdList, transactionVerifyMethod: 1 })
    const smsVerifyCode = data && code()
    return { ...data, msg, confirm: async () => (await as(confirmTransaction, { ...data, smsVerifyCode })).msg }
  }
  return {
    ...backend,
    hold,
    total: (id = 'w-main') => amountsOf(store, [{ id }]).allAmount,
    inState: (status: AgentPayStatus) => store.agentPayments.all().filter(one => agentPayStatus(one) === status),
    applicationsTo: (name: string) => store.paymentApplications.all().filter(({ payee }) => payee.name === name),
  }
}

it('pays a batch once, whoever else tries, and not at all after it was released', async () => {
  const { store, administrator, bookkeeper, hold, total, inState, wait } = await start()
  const [one, other] = inState(AgentPayStatus.pending)
  const before = total()

  const released = await hold(administrator, one!.id, other!.id)
  expect((await hold(bookkeeper, other!.id)).msg).toMatch('正在付款中')
  await administrator(cancelPay, { str: released.submitBatchNo })
  expect(await released.confirm()).toMatch('已失效')

  const lapsed = await hold(administrator, one!.id)
  wait(PAYMENT_LIFE)
  const paid = await hold(bookkeeper, one!.id, other!.id)
  await administrator(cancelPay, { str: lapsed.submitBatchNo })
  expect([await lapsed.confirm(), await paid.confirm()]).toEqual([expect.stringMatching('已失效'), '操作成功'])
  expect((await hold(administrator, one!.id)).msg).toMatch('已付款')
  expect(before - total()).toBe(one!.amount + other!.amount + 400)
  expect(stateOf(store, billOf(store, applicationsOf(store, other!)[0]!)).status).toBe(BillStatus.settled)
})

it('hands the open applications of a batch to the agent payment, and lets nobody pay them by hand meanwhile', async () => {
  const { administrator, applicationsTo } = await start()
  const [paid] = applicationsTo('孙桂芳')
  const [open] = applicationsTo('钱国栋')
  await administrator(batchApplyForAgentPay, { idList: [paid!.id, open!.id] })
  expect([paid!, open!].map(applicationStatus)).toEqual([ApplicationStatus.paid, ApplicationStatus.inPayment])
  const byHand = await administrator(payOffline, { id: open!.id, paymentMethod: methodByTag('CRASH') })
  expect(byHand.msg).toMatch('付款中')
})

it('no longer counts an application as paid once the flow that paid it is void', async () => {
  const { store, applicationsTo } = await start()
  const [paid] = applicationsTo('孙桂芳')
  voidFlow(store, store.billFlows.get(paid!.flowId)!, paid!.empId, '记错了')
  expect([applicationStatus(paid!), stateOf(store, billOf(store, paid!)).outstanding]).toEqual([
    ApplicationStatus.invalid,
    -paid!.money,
  ])
})

it('pays to a new card what the bank has refused, and takes the money only once', async () => {
  const { store, administrator, hold, total, inState } = await start()
  const bankCardNo = '6222021202001234567'
  const [stranded] = inState(AgentPayStatus.inPayment)
  const before = [total(), total('w-river')]
  await administrator(rebindBankCard, { id: stranded!.id, bankCardNo, bankName: '' })
  expect([agentPayStatus(stranded!), total()]).toEqual([AgentPayStatus.paid, before[0]])

  const [failed] = inState(AgentPayStatus.failed)
  const [application] = applicationsOf(store, failed!)
  await (await hold(administrator, failed!.id)).confirm()
  expect([agentPayStatus(failed!), total('w-river')]).toEqual([AgentPayStatus.failed, before[1]])
  await administrator(cancelAgentPay, { id: failed!.id, reason: '换卡' })
  const { id, payee, money } = application!
  await administrator(payeeEdit, { ...payee, id, payeeName: payee.name, bankCardNo, annexList: [], rmAnnexIdList: [] })
  await administrator(batchApplyForAgentPay, { idList: [id] })
  await (await hold(administrator, application!.agentPayId!)).confirm()
  expect([applicationStatus(application!), total('w-river')]).toEqual([ApplicationStatus.paid, before[1]! - money])
})

it('makes one bill of a claim, never more than was claimed, and voids it with the claim', async () => {
  const { store, administrator } = await start()
  const claim = store.claims.all().find(one => !one.decision && !approvalOf(store, one.id))!
  const { id, lines, deptId, applicantId } = claim
  const billOver = (originalMoney: number) =>
    administrator(addReimbursementBill, {
      reimbursementId: id,
      billAddForm: {
        ...{ bizType: 7, applyDeptId: deptId, applyDeptName: '', applyId: applicantId, applyEmpName: '' },
        ...{ predictTime: getNowDay(), comment: '', fileIdList: [], payInfo: { voucherIdList: [] } },
        feeInfoList: [{ feeSubjectId: lines[0]!.subjectId, feeDirection: 2, originalMoney }],
      },
    })
  expect((await billOver(lines[0]!.money + 1)).msg).toMatch('不能超过报销金额')

  const agreed = { id, operationResult: ClaimVerdict.agree, operationComment: '' }
  await administrator(operateReimbursement, agreed)
  expect((await administrator(operateReimbursement, agreed)).msg).toMatch('已处理')
  const payInfo = { paymentMethod: methodByTag('CRASH'), practicalTime: `${getNowDay()} 00:00`, voucherIdList: [] }
  await administrator(operateReimbursement, { ...agreed, isOccur: 1, payInfo })
  expect(claimStatus(store, claim)).toBe(ClaimStatus.completed)
  await administrator(invalidReimbursement, { id })
  expect(store.bills.by('cause', id).map(bill => bill.closed)).toEqual(['void'])
})

it('completes the whole of a claim of which only a part was billed', async () => {
  const { store, administrator } = await start()
  const claim = store.claims.all().find(one => !one.decision && !approvalOf(store, one.id))!
  const { subjectId, subjectName } = claim.lines[0]!
  const part = billClaim(store, claim, claim.empId, { lines: [{ subjectId, subjectName, direction: 2, money: 100 }] })
  const complete = () => completeClaim(store, claim, { empId: claim.empId })
  complete()
  expect([claimStatus(store, claim), billedOf(store, claim)]).toEqual([ClaimStatus.completed, claimedOf(claim)])

  voidBill(store, part, claim.empId, '')
  expect((await administrator(recoverBill, part)).msg).toBe('操作成功')
  voidBill(store, part, claim.empId, '')
  complete()
  expect((await administrator(recoverBill, part)).msg).toContain('新的账单')
})

it('restores no bill of an employee’s claim that has been billed anew', async () => {
  const { store, administrator } = await start()
  const claim = store.claims.all().find(one => !one.decision && !approvalOf(store, one.id))!
  Object.assign(claim, { party: BillParty.employee, targetId: '' })
  const former = billClaim(store, claim, claim.empId)
  voidBill(store, former, claim.empId, '')
  billClaim(store, claim, claim.empId)
  expect((await administrator(recoverBill, former)).msg).toContain('新的账单')
})

it('tells why the approver has refused a claim', async () => {
  const { store } = await start()
  const claim = store.claims.all().find(({ id }) => auditStatusOf(store, id) === AuditStatus.running)!
  playApproval(store, claim.id, AuditStatus.rejected, '缺少发票')
  expect(claim.decision).toEqual({ how: 'refused', reason: '缺少发票' })
})

it('tells whoever approves a payment what is waived with it', async () => {
  const { store } = await start()
  const { billId, parts, payee } = store.paymentApplications.all().find(one => one.ended)!
  const { lineId, money } = parts[0]!
  const [by, bill] = [sampleEmployee(store, 'bookkeeper'), store.bills.get(billId)!]
  const settlings = [{ billId, lineId, money: money - 100, exempt: 100 }]
  const { id } = applyForPayment(store, by, { bill, settlings, payee })
  expect(approvalOf(store, id)!.lines.at(-1)).toBe('免付金额：1.00元')
})

it('receipts a line for no more than it asks', async () => {
  const { store, administrator } = await start()
  const { lineId } = store.receipts.all().at(-1)!.lines[0]!
  const { data: preview } = await administrator(previewReceiptApply, { idList: [lineId] })
  const receiptApplyDetailList = preview.receiptDetailList.map(line => ({ ...line, issueMoney: line.availableAmount }))
  const apply = async () => (await administrator(applyReceipt, { ...preview, receiptApplyDetailList })).code
  expect([await apply(), await apply()]).toEqual(['200', '400'])
})

it("lets a link's guest decide that approval and do nothing else", async () => {
  const { store, post, bookkeeper } = await start()
  const [instance, other] = store.approvals
    .all()
    .filter(({ scene, status }) => [32, 36].includes(scene) && status === 1)
  await bookkeeper(urgeHander, { auditInstanceId: instance!.id, isSmsNotify: 1 })
  const str = store.outbox.at(-2)!.text.split('q=')[1]
  const { token } = (await post<{ token: string }>(partnerViewVerify.path, { str })).data
  const asGuest = async (path: string, body: object) => (await post(path, body, token)).code
  expect([
    await asGuest('/app2b/payment_apply/audit_view', { id: instance!.bizId }),
    await asGuest('/app2b/push_message/list', { id: instance!.id, current: 1, size: 10 }),
    await asGuest('/wallet/biz/transfer_apply', {
      id: instance!.id,
      accountId: 'w-main',
      receiveAccountId: 'w-west',
      amount: 1,
    }),
    await asGuest(operationAudit.path, { id: instance!.id, auditInstanceId: other!.id, auditResult: 1 }),
    await asGuest(operationAudit.path, { auditInstanceId: instance!.id, auditResult: 1 }),
  ]).toEqual(['200', '400', '400', '400', '200'])
})

it("shows a link's guest what hangs on the record that they decide on", async () => {
  const { store, post } = await start()
  const reads: [AuditScene, string, (instance: ApprovalInstance) => object][] = [
    [AuditScene.tenantContract, 'renter_contract/get_property_delivery', ({ bizId }) => ({ bizId, isView: 1 })],
    [
      AuditScene.tenantContract,
      'renter_contract/list_multi_house_delivery',
      ({ bizId: contractId }) => ({ contractId, scene: 1, houseIdList: [] }),
    ],
    [AuditScene.checkIn, 'bill/list', ({ bizId }) => ({ id: bizId, bizType: 6, current: 1, size: 10 })],
    [
      AuditScene.priceAdjustment,
      'house_price_adjust_batch/list_item',
      ({ bizId }) => ({ housePriceAdjustBatchId: bizId }),
    ],
  ]
  for (const [scene, path, queryOf] of reads) {
    const instance = store.approvals.all().find(one => one.scene === scene && one.status === 1)!
    const str = linkInto(store, instance, 'e138001').split('q=')[1]
    const { token } = (await post<{ token: string }>(partnerViewVerify.path, { str })).data
    expect((await post(`/app2b/${path}`, queryOf(instance), token)).msg, path).toBe('操作成功')
  }
})
