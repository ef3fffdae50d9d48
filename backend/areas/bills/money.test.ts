// @vitest-environment node
import { expect, it } from 'vitest'
import { AuditScene } from '@/areas/approvals/codes'
import type { BillEntry, BillRecord } from '@/areas/bills/api/bills'
import type { DeskStat } from '@/areas/bills/api/desk'
import type { BillForEdit } from '@/areas/bills/api/editing'
import type { SplitPreview } from '@/areas/bills/api/regrouping'
import type { HandlingResult } from '@/areas/bills/api/settlement'
import { sumOf } from '@/areas/bills/rules/amounts'
import { Validity } from '@/areas/coupons/codes'
import { getCardData, type CardData } from '@/areas/dashboard/api'
import { TransactionStatus } from '@/areas/wallet/codes'
import { formatDate, getNowDay } from '@/core/date'
import type { Page } from '@/core/endpoint'
import { addDays, today } from '../../clock'
import { feeSubjectGroups } from '../../core/dictionaries'
import { awaitedIds } from '../approvals/state'
import { grantCoupon } from '../coupons/actions'
import { act, type Visit } from '../outside/pages'
import { readPage } from '../outside/testVisit'
import { customerOf } from '../people/customers'
import { currentContract } from '../tenantContracts/actions'
import { empId, startLetting } from '../tenantContracts/testSetup'
import { signerIdOf } from '../tenantContracts/view'
import { collectBill, depositSubject, methodByTag } from './bills'
import { nextBillOf } from './merging'
import { paymentView } from './payment'
import { ownPayer, payerOf, stateOf } from './state'

const subject = (name: string) => feeSubjectGroups.flatMap(group => group.metaList).find(one => one.name === name)!.id

async function start() {
  const backend = await startLetting()
  const { store, ask, post, token } = backend
  const contract = currentContract(store, 'h2')!
  const view = (id: string) => ask<BillRecord>('/app2b/bill/biz_view', { id })
  const terms = { beginTime: '2025-01-01', endTime: '2025-01-31', predictTime: getNowDay() }
  const form = (more: object) => ({
    ...terms,
    bizType: 2,
    bizId: contract.id,
    feeInfoList: [{ feeSubjectId: subject('物业费'), feeDirection: 1, originalMoney: 10_001 }],
    ...more,
  })
  return {
    ...backend,
    contract,
    terms,
    form,
    bill: view,
    refusal: async (path: string, body: object) => (await post(path, body, token)).msg,
    add: async (more = {}) => view((await ask<BillEntry>('/app2b/bill/add', form(more))).id),
    handling: ({ id, feeInfoList: [line] }: BillRecord, more = {}) => ({
      billId: id,
      paymentType: 2,
      paymentMethod: methodByTag('CRASH'),
      billDetailList: [{ billDetailId: line!.id, money: line!.notOccurredMoney, solution: 1 }],
      ...more,
    }),
    pay: (link: string) => act(store, { key: link.split('/').at(-1) }, 'pay', {}),
  }
}

it('sums what it lists, under any filter', async () => {
  const { store, ask } = await start()
  const fuzzyKeyword = customerOf(store, currentContract(store, 'h2')!).name
  const filters = [
    { billStatus: 1, exBillStatusList: [11, 12] },
    { type: 2, billStatus: 1, notOccurredMoneyRangeEnd: 500_000 },
    { type: 3 },
    { billStatus: 2, fuzzyKeyword },
    { billStatus: 9 },
    { freeBill: 1 },
    { selectBizTypeList: [1, 9] },
    { isLock: 1 },
  ]
  for (const filter of filters) {
    const { records } = await ask<Page<BillEntry>>('/app2b/bill/page_list', { ...filter, current: 1, size: 5000 })
    expect(records.length, JSON.stringify(filter)).toBeGreaterThan(0)
    expect(await ask<DeskStat>('/app2b/bill/biz_stat_new', filter), JSON.stringify(filter)).toMatchObject({
      needAmountDiffTotal: sumOf(records, bill => bill.totalMoney),
      paidAmountDiffTotal: sumOf(records, bill => bill.occurredMoney),
      unpaidAmountDiffTotal: sumOf(records, bill => bill.notOccurredMoney),
    })
  }
})

it('keeps bill list, contract, flows, wallets and dashboard at one through twenty payments', async () => {
  const { add, ask, contract, handling, pay, refusal, store } = await start()
  const figures = async () => {
    const [desk, own, flows, card] = await Promise.all([
      ask<DeskStat>('/app2b/bill/biz_stat_new'),
      ask<DeskStat>('/app2b/bill/get_bill_fee_simple_stat', { bizType: 2, id: contract.id }),
      ask<DeskStat>('/app2b/bill_flow/stat'),
      ask<CardData>(getCardData.path, { mark: 'FINANCE_BILL_FLOW' }),
    ])
    const inWallets = sumOf(store.wallet.lines.all(), line => line.change)
    return [desk.paidAmountDiffTotal, own.paidAmountDiffTotal, flows.amountDiffTotal, Number(card.diff), inWallets]
  }
  const handle = (bill: BillRecord, more = {}) => ask<HandlingResult>('/app2b/bill/handle', handling(bill, more))
  const part = ({ feeInfoList: [line] }: BillRecord, money: number, solution = 1) => ({
    billDetailList: [{ billDetailId: line!.id, money, solution }],
  })
  const sample = store.heldCoupons.all().find(({ name }) => name === '乔迁通用券')!

  const collections: [money: number, collect: (bill: BillRecord) => unknown][] = [
    [10_001, handle],
    [3333, bill => handle(bill, part(bill, 3333))],
    [5000, bill => handle(bill, part(bill, 5000, 2))],
    [0, bill => ask('/app2b/bill/exempt', handling(bill, { paymentMethod: methodByTag('PAY_METHOD_VOID') }))],
    [
      4951,
      bill => {
        const { id } = grantCoupon(store, { ...sample, phone: store.customers.get(contract.customerId)!.phone })
        return handle(bill, { couponInfo: { couponReceiveIdList: [id], deductionAmount: 5050 } })
      },
    ],
    [
      0,
      async bill => {
        await handle(bill)
        const { id } = store.billFlows.by('bill', bill.id)[0]!
        await ask('/app2b/bill_flow/invalid', { id, invalidReason: '收错了' })
      },
    ],
    [
      1,
      async bill => {
        await handle(bill, part(bill, 1))
        await ask('/app2b/bill/bad_debt', { id: bill.id, badDebtReason: '失联' })
      },
    ],
  ]
  const atTerminal = async (bill: BillRecord) =>
    pay((await handle(bill, { paymentMethod: methodByTag('ALLINPAY_POS') })).posPayQrcodeContent!)
  const byAgent = async (bill: BillRecord) => {
    const account = { paymentAccountType: 1, bankAccountType: 1, bankCardNo: '6222021202001234567' }
    const payeeInfo = { name: '周师傅', phone: '13612345678', ...account }
    const applied = await refusal('/app2b/bill_agent_pay/apply', { billId: bill.id, ...part(bill, 10_001), payeeInfo })
    expect(applied).toBe('操作成功')
    const agentPayIdList = [store.paymentApplications.get(store.bills.get(bill.id)!.paymentId)!.agentPayId]
    const held = await ask<object>('/app2b/bill_agent_pay/apply_to_pay', { agentPayIdList, transactionVerifyMethod: 1 })
    const smsVerifyCode = /验证码 (\d{6})/.exec(store.outbox.at(-1)!.text)![1]!
    await ask('/wallet/biz/transaction_confirm', { ...held, smsVerifyCode })
  }
  const toPay = { feeInfoList: [{ feeSubjectId: subject('维修费'), feeDirection: 2, originalMoney: 10_001 }] }

  let before = await figures()
  for (const round of [1, 2]) {
    for (const [money, act, form, inWallet = 0] of [
      ...collections,
      [10_001, atTerminal, {}, 10_001],
      [-10_001, handle, toPay],
      [-10_001, byAgent, toPay, -10_201],
    ] as [number, (bill: BillRecord) => unknown, object?, number?][]) {
      await act(await add(form))
      const after = await figures()
      const moved = after.map((figure, index) => figure - before[index]!)
      expect(moved, `${round}: ${act}`).toEqual([money, money, money, money, inWallet])
      before = after
    }
  }
}, 180_000)

it('keeps what is open on its own side, and settles a bill on the day of its latest payment', async () => {
  const { add, ask, bill, contract, handling, store } = await start()
  const open = async () => {
    const stat = await ask<DeskStat>('/app2b/bill/get_bill_fee_simple_stat', { bizType: 2, id: contract.id })
    return [stat.incomeUnpaidAmountTotal, stat.expendUnpaidAmountTotal]
  }
  const [toReceive, toPay] = await open()
  const line = (name: string, feeDirection: number, originalMoney: number) => ({
    ...{ feeSubjectId: subject(name), feeDirection, originalMoney },
  })
  const mixed = await add({ feeInfoList: [line('保洁费', 1, 12_000), line('维修费', 2, 10_000)] })
  const billDetailList = mixed.feeInfoList.map(({ id }, index) => ({
    ...{ billDetailId: id, money: index ? 0 : 12_000, solution: 1 },
  }))
  await ask('/app2b/bill/handle', handling(mixed, { billDetailList }))
  expect(await open()).toEqual([toReceive, toPay! - 10_000])

  const late = await add()
  const part = (money: number) => ({ billDetailList: [{ billDetailId: late.feeInfoList[0]!.id, money, solution: 1 }] })
  await ask('/app2b/bill/handle', handling(late, part(10_000)))
  await ask('/app2b/bill/handle', handling(late, { ...part(1), practicalTime: addDays(today(store), -30) }))
  expect(getNowDay()).toBe(formatDate((await bill(late.id)).practicalTime))
})

it('bills nobody whose contract is still to be approved, in bulk either', async () => {
  const { ask, contract, form, refusal, store } = await start()
  const { records } = await ask<Page<{ id: string; statusName?: string }>>('/app2b/house_check_in/list_select', {
    ...{ current: 1, size: 5000 },
  })
  const pending = records.find(({ statusName }) => statusName === '合同未审批通过')!
  const bizIdList = [contract.id, pending.id]
  expect(await refusal('/app2b/bill/batch_add', form({ bizIdList }))).toBe('合同未审批通过')
  expect(store.tenantContracts.get(pending.id)).toBeTruthy()
})

it('takes no money online for a company that has no wallet to put it in', async () => {
  const { add, refusal, store } = await start()
  const { id } = await add()
  for (const wallet of store.wallet.accounts.all()) wallet.isClosed = true
  expect(await refusal('/app2b/bill/get_bill_pay_link', { id })).toContain('还未开通线上收款')
  expect(paymentView(store, store.bills.get(id)!).amount).toBe(10_001)
})

it('takes no other amount online than the payer has seen', async () => {
  const { add, ask, store } = await start()
  const [{ id }, other] = [await add(), await add()]
  const { h5PayUrl } = await ask<{ h5PayUrl: string }>('/app2b/bill/get_bill_pay_link', { id })
  const [, sent = ''] = /data-visit="([^"]+)"/.exec(await readPage(h5PayUrl))!
  const pay = () => act(store, JSON.parse(sent.replaceAll('&#34;', '"')) as Visit, 'pay', {})
  await ask('/app2b/bill/combine', { idList: [id, other.id], predictTime: getNowDay() })
  expect(pay).toThrow('已变化')
  expect(stateOf(store, store.bills.get(id)!).outstanding).toBe(20_002)
})

it('adds nothing to a bill for the deposit alone', async () => {
  const { add, store } = await start()
  const { id } = await add({
    feeInfoList: [{ feeSubjectId: depositSubject.id, feeDirection: 1, originalMoney: 10_000 }],
  })
  expect(nextBillOf(store, store.bills.get(id)!)?.id).not.toBe(id)
})

it('names whoever is paid in the customer’s place without a detail of theirs', async () => {
  const { add, store } = await start()
  const bill = store.bills.get((await add()).id)!
  expect(payerOf(store, bill).payerIdNo).toBeTruthy()
  bill.payer = { payerName: '王芳' }
  expect(payerOf(store, bill)).toMatchObject({ payerName: '王芳', payerPhone: '', payerIdNo: undefined })
})

it('names an enterprise, or its contact person, by whose account is paid', async () => {
  const { store } = await start()
  const bill = store.bills.all().find(one => payerOf(store, one).enterpriseName)!
  const { enterpriseName, payerName } = payerOf(store, bill)
  for (const name of [enterpriseName, payerName]) {
    bill.payer = ownPayer(store, bill, { payerName: name, paymentAccount: '6222' })
    expect(payerOf(store, bill)).toMatchObject({ payerName: name, enterpriseName, paymentAccount: '6222' })
  }
})

it('reminds a tenant at their present number, also about a bill that got a remark', async () => {
  const { store, ask, add, contract } = await start()
  const { id } = await add()
  const opened = await ask<BillForEdit>('/app2b/bill/edit_view', { id })
  // The form proposes a kind of certificate where the bill names none.
  const edit = { ...opened, payerIdType: 1, comment: '月底付', billAnnexIdList: [] }
  await ask('/app2b/bill/edit', edit)
  customerOf(store, contract).phone = '13700000001'
  await ask('/app2b/bill/urge', { billIdList: [id], sendMsgType: ['sms'] })
  expect(store.outbox.at(-1)).toMatchObject({ to: '13700000001', text: expect.stringContaining('待缴') as string })
})

it('keeps an account that was given for one bill with its holder', async () => {
  const { store, ask, add, contract, refusal } = await start()
  const feeInfoList = [{ feeSubjectId: subject('维修费'), feeDirection: 2, originalMoney: 700 }]
  const [{ id }, other] = [await add({ feeInfoList }), await add({ feeInfoList })]
  const opened = await ask<BillForEdit>('/app2b/bill/edit_view', { id })
  const edit = { ...opened, comment: '', billAnnexIdList: [], paymentAccountType: 1, paymentAccount: '6222' }
  await ask('/app2b/bill/edit', edit)
  await ask('/app2b/bill/edit', {
    ...opened,
    id: other.id,
    feeInfoList: [],
    payerPhone: '13700000001',
    billAnnexIdList: [],
  })
  const { name, phone, type: customerType } = customerOf(store, contract)
  const sign = (one: { name: string; phone: string }) =>
    ask('/app2b/renter_contract/edit_signer', { id: signerIdOf(contract), customerType, picVideoList: [], ...one })
  const payee = () => payerOf(store, store.bills.get(id)!)

  const corrected = { name: `${name}儿`, phone }
  await sign(corrected)
  expect(payee()).toMatchObject({ payerName: corrected.name, payerPhone: phone, paymentAccount: '6222' })
  await sign({ name: '马德华', phone: '13911112222' })
  expect(payee()).toMatchObject({ payerName: corrected.name, payerPhone: phone, paymentAccount: '6222' })
  expect(payerOf(store, store.bills.get(other.id)!)).toMatchObject({ payerName: '马德华', payerPhone: '13911112222' })
  const both = { idList: [id, other.id], predictTime: getNowDay() }
  expect(await refusal('/app2b/bill/combine', both)).toContain('同一付款人')
})

it('settles a bill once, whichever of two terminal codes is paid', async () => {
  const { add, ask, bill, handling, pay, store } = await start()
  const added = await add()
  const atTerminal = (more: object) =>
    ask<HandlingResult>('/app2b/bill/handle', handling(added, { paymentMethod: methodByTag('ALLINPAY_POS'), ...more }))
  const [first, second] = [await atTerminal({}), await atTerminal({ paymentNote: '再试一次' })]
  expect((await bill(added.id)).notOccurredMoney).toBe(10_001)
  pay(second.posPayQrcodeContent!)
  expect(() => pay(first.posPayQrcodeContent!)).toThrow('订单已关闭')
  expect(await bill(added.id)).toMatchObject({ billStatus: 2, occurredMoney: 10_001 })
  expect(await ask('/wallet/isc/biz/get_transaction_status', { id: second.transactionFlowId })).toBe(
    TransactionStatus.succeeded,
  )
  expect(store.wallet.lines.all().filter(line => line.billId === added.id)).toMatchObject([{ change: 10_001 }])
})

it('spends a coupon with a collection, and gives it back for the corrected one, also once its time is over', async () => {
  const { add, ask, bill, contract, handling, refusal, store } = await start()
  const sample = store.heldCoupons.all().find(({ name }) => name === '乔迁通用券')!
  const { id } = grantCoupon(store, { ...sample, phone: store.customers.get(contract.customerId)!.phone })
  const couponInfo = { couponReceiveIdList: [id], deductionAmount: 5050 }
  const [one, other] = [await add(), await add()]
  await ask('/app2b/bill/handle', handling(one, { couponInfo }))
  const settled = await bill(one.id)
  expect(settled).toMatchObject({ billStatus: 2, occurredMoney: 4951, couponMoney: 5050 })
  expect(await refusal('/app2b/bill/handle', handling(other, { couponInfo }))).toContain('优惠券已使用')
  Object.assign(store.heldCoupons.get(id)!, { timeLimitType: Validity.fixedPeriod, endTime: 0 })
  await ask('/app2b/bill_flow/invalid', { id: settled.feeFlowList[0]!.id, invalidReason: '收错了' })
  expect(await bill(one.id)).toMatchObject({ notOccurredMoney: 10_001, couponMoney: 0 })
  await ask('/app2b/bill/handle', handling(one, { couponInfo }))
  await ask('/app2b/bill_flow/invalid', { id: (await bill(one.id)).feeFlowList[0]!.id, invalidReason: '又收错了' })
  await ask('/app2b/bill/handle', handling(one))
  expect(await refusal('/app2b/bill/handle', handling(other, { couponInfo }))).toContain('优惠券已使用')
})

it("links a wallet's line to one bill, with the wallet's own amount", async () => {
  const { add, ask, bill, refusal, store } = await start()
  const { id: walletFlowId } = store.wallet.transactions.all().find(({ summary }) => summary.startsWith('水电费 '))!
  const link = (billId: string) => refusal('/app2b/bill/relate_wallet_flow', { billId, walletFlowId, amount: 1 })
  const large = { feeInfoList: [{ feeSubjectId: subject('电费'), feeDirection: 1, originalMoney: 30_000 }] }
  const [small, one, other] = [await add(), await add(large), await add(large)]
  expect([await link(small.id), await link(one.id), await link(other.id)]).toEqual([
    '流水金额大于账单未结金额，不可关联',
    '操作成功',
    '该流水已关联账单',
  ])
  const { notOccurredMoney, feeFlowList } = await bill(one.id)
  expect(notOccurredMoney).toBe(3800)
  await ask('/app2b/bill_flow/invalid', { id: feeFlowList[0]!.id, invalidReason: '关联错了' })
  expect(await link(other.id)).toBe('操作成功')
})

it('makes the bill of a custom code when it is paid', async () => {
  const { ask, pay, store } = await start()
  const customCollection = { houseId: 'h2', feeSubjectId: subject('水费'), renterName: '访客', money: 1234 }
  const { qrUrl } = await ask<{ qrUrl: string }>('/app2b/wallet_collection/qr_code', {
    type: 2,
    walletAccountId: 'w-main',
    customCollection,
  })
  pay(qrUrl)
  expect(() => pay(qrUrl)).toThrow()
  const { records } = await ask<Page<BillEntry>>('/app2b/bill/page_list', {
    fuzzyKeyword: '访客',
    current: 1,
    size: 10,
  })
  expect(records).toMatchObject([{ billStatus: 2, occurredMoney: 1234 }])
  expect(store.wallet.lines.all().filter(line => line.billId === records[0]!.id)).toMatchObject([
    { walletId: 'w-main', change: 1234 },
  ])
})

it('splits only into parts that add up, and only the bill that was previewed', async () => {
  const { add, ask, handling, refusal } = await start()
  const added = await add()
  const preview = await ask<SplitPreview>('/app2b/bill/split_preview', {
    billId: added.id,
    splitNumber: 3,
    splitTypeList: [2],
  })
  const split = (splitDataList = preview.splitDataList) =>
    refusal('/app2b/bill/split', { ...preview, billId: added.id, splitDataList })
  expect(await split(preview.splitDataList.slice(1))).toBe('各期金额之和须等于拆分前的金额')
  await ask(
    '/app2b/bill/handle',
    handling(added, { billDetailList: [{ billDetailId: added.feeInfoList[0]!.id, money: 1, solution: 1 }] }),
  )
  expect(await split()).toContain('账单已发生变更')
})

it('gives bills of different months back as they were when they are split after being combined', async () => {
  const { add, ask, contract, store } = await start()
  const later = { beginTime: '2025-02-01', endTime: '2025-02-28' }
  const feeInfoList = [{ ...later, feeSubjectId: subject('保洁费'), feeDirection: 1, originalMoney: 700 }]
  const [{ id }, other] = [await add(), await add({ ...later, feeInfoList })]
  const contents = () =>
    store.bills
      .by('source', contract.id)
      .flatMap(({ begin, end, lines }) => lines.map(({ money }) => [begin, end, money]))
  const before = contents()
  await ask('/app2b/bill/combine', { idList: [id, other.id], predictTime: getNowDay() })
  const about = { billId: id, splitNumber: 2, splitTypeList: [2] }
  await ask('/app2b/bill/split', { ...(await ask<SplitPreview>('/app2b/bill/split_preview', about)), billId: id })
  expect(contents()).toEqual(before)
})

it('halves a bill of a month also where another fee on it begins in the midst of that', async () => {
  const { add, ask } = await start()
  const month = { feeSubjectId: subject('物业费'), feeDirection: 1, originalMoney: 10_001 }
  const reading = { ...month, feeSubjectId: subject('水费'), beginTime: '2025-01-06', endTime: '2025-01-20' }
  const { id: billId } = await add({ feeInfoList: [month, reading] })
  const about = { billId, splitNumber: 2, splitTypeList: [2] }
  const { splitDataList } = await ask<SplitPreview>('/app2b/bill/split_preview', about)
  expect(splitDataList.map(({ totalDays }) => totalDays)).toEqual([15, 16])
})

it('bills an advance to the tenant, and refuses everything on a locked bill', async () => {
  const { add, ask, contract, handling, refusal, store, terms } = await start()
  const feeInfoList = [{ feeSubjectId: subject('维修费'), feeDirection: 2, originalMoney: 700 }]
  const replaceInfo = { ...terms, bizType: 2, bizId: contract.id }
  const added = await add({
    bizType: 1,
    houseId: 'h2',
    payerName: '周师傅',
    feeInfoList,
    replacePayment: 1,
    replaceInfo,
  })
  const { advances } = store.bills.get(added.id)!
  expect(store.bills.get(advances![0]!.billId)).toMatchObject({
    ...{ sourceId: contract.id, lines: [{ direction: 1, money: 700 }] },
  })

  await ask('/app2b/bill/lock', { billIdList: [added.id], lockType: 1, lockReason: '待核对' })
  for (const path of ['handle', 'exempt', 'apply_payment', 'invalid', 'bad_debt', 'edit', 'split'])
    expect(await refusal(`/app2b/bill/${path}`, { ...handling(added), id: added.id }), path).toBe(
      '账单已锁定，请先解锁',
    )
})

it('takes an advance back with its expense, also off a bill that it was added to', async () => {
  const { add, ask, contract, refusal, store, terms } = await start()
  const feeInfoList = [{ feeSubjectId: subject('维修费'), feeDirection: 2, originalMoney: 700 }]
  const [next] = store.bills.by('source', contract.id).filter(bill => stateOf(store, bill).outstanding > 0)
  const owed = () => sumOf(store.bills.by('source', contract.id), bill => stateOf(store, bill).outstanding)
  const before = owed()
  for (const ascriptionBillId of ['', next!.id]) {
    const replaceInfo = { ...terms, bizType: 2, bizId: contract.id, ascriptionBillId }
    const expense = { bizType: 1, houseId: 'h2', payerName: '周师傅', feeInfoList, replacePayment: 1, replaceInfo }
    const { id } = await add(expense)
    expect(owed()).toBe(before + 700)
    await ask('/app2b/bill/invalid', { id, invalidReason: '金额有误' })
    expect(owed()).toBe(before)
    expect(await refusal('/app2b/bill/recover', { id })).toContain('代付费用已随账单取消')
  }
})

it('corrects an advance with its expense, until it is a bad debt or something is paid on it', async () => {
  const { add, ask, contract, store, terms } = await start()
  const feeInfoList = [{ feeSubjectId: subject('维修费'), feeDirection: 2, originalMoney: 30_000 }]
  const replaceInfo = { ...terms, bizType: 2, bizId: contract.id }
  const { id } = await add({ bizType: 1, houseId: 'h2', feeInfoList, replacePayment: 1, replaceInfo })
  const { billId } = store.bills.get(id)!.advances![0]!
  async function correct(originalMoney: number) {
    const opened = await ask<BillForEdit>('/app2b/bill/edit_view', { id })
    const lines = [{ ...opened.feeInfoList[0], originalMoney }]
    await ask('/app2b/bill/edit', { ...opened, predictTime: getNowDay(), feeInfoList: lines, billAnnexIdList: [] })
    return stateOf(store, store.bills.get(billId)!).total
  }
  expect(await correct(3000)).toBe(3000)
  await ask('/app2b/bill/bad_debt', { id: billId, badDebtReason: '失联' })
  expect(await correct(4000)).toBe(3000)
  await ask('/app2b/bill/recover', { id: billId })
  expect(await correct(3000)).toBe(3000)
  collectBill(store, { billId, money: 1000, empId })
  expect(await correct(5000)).toBe(3000)
})

it('takes an advance back with the one expense that is deleted', async () => {
  const { add, ask, contract, store, terms } = await start()
  const feeInfoList = [700, 500].map(originalMoney => ({
    ...{ feeSubjectId: subject('维修费'), feeDirection: 2, originalMoney },
  }))
  const replaceInfo = { ...terms, bizType: 2, bizId: contract.id }
  const { id } = await add({ bizType: 1, houseId: 'h2', feeInfoList, replacePayment: 1, replaceInfo })
  const { billId } = store.bills.get(id)!.advances![0]!
  const opened = await ask<BillForEdit>('/app2b/bill/edit_view', { id })
  const [kept, deleted] = opened.feeInfoList
  const lines = { feeInfoList: [kept], deletedFeeIdList: [deleted!.id] }
  await ask('/app2b/bill/edit', { ...opened, ...lines, predictTime: getNowDay(), billAnnexIdList: [] })
  expect(stateOf(store, store.bills.get(billId)!).total).toBe(700)
})

it('tells the approvers the amount as one of them has corrected it', async () => {
  const { store, ask, terms } = await start()
  const approval = store.approvals.all().find(one => one.scene === AuditScene.billEntry && awaitedIds(one).length)!
  const bill = await ask<BillForEdit>('/app2b/bill/edit_view', { id: approval.bizId })
  const feeInfoList = [{ ...bill.feeInfoList[0], ...terms, originalMoney: 13_000 }]
  await ask('/app2b/bill/edit', {
    ...bill,
    predictTime: getNowDay(),
    feeInfoList,
    billAnnexIdList: [],
  })
  expect(approval.lines).toContain('收款金额：130.00元')
})

it('keeps the fee that somebody has added while another was editing the bill', async () => {
  const { ask, add, bill, form } = await start()
  const { id } = await add()
  const opened = await ask<BillForEdit>('/app2b/bill/edit_view', { id })
  const edit = (feeInfoList: object[], deletedFeeIdList: string[] = []) =>
    ask('/app2b/bill/edit', { ...opened, predictTime: getNowDay(), feeInfoList, deletedFeeIdList, billAnnexIdList: [] })
  const [line, added] = [opened.feeInfoList[0]!, form({}).feeInfoList[0]!]
  await edit([line, { ...added, originalMoney: 500 }])
  await edit([{ ...line, originalMoney: 20_000 }])
  expect((await bill(id)).totalMoney).toBe(20_500)
  await edit([{ ...added, originalMoney: 700 }], [line.id])
  expect((await bill(id)).totalMoney).toBe(1200)
})

it('gives a bill the address that its contract has typed', async () => {
  const { store, bill } = await start()
  const contract = store.tenantContracts.all().find(one => !one.roomIds.length && one.plannedBillIds.length)!
  expect((await bill(contract.plannedBillIds[0]!)).fullAddress).toBe(contract.details.fullAddress)
})
