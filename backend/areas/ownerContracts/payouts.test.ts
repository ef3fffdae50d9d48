import { expect, it } from 'vitest'
import type { SplitConfig, SplitPeriod } from '@/areas/ownerContracts/api/split'
import { Delay, OwnerMode, Payout, ShareType, SplitDimension } from '@/areas/ownerContracts/codes'
import { followTerm, movePeriod, newSplit } from '@/areas/ownerContracts/rules/split'
import { addDays as addDay, endOfWholeMonths } from '@/areas/billPlan/rules/dates'
import { copyOf } from '@/core/copy'
import { BelongType } from '@/areas/wallet/codes'
import { dateParts, formatDate } from '@/core/date'
import type { Page } from '@/core/endpoint'
import type { BillRecord } from '@/areas/bills/api/bills'
import type { BillForEdit } from '@/areas/bills/api/editing'
import type { BillFlow } from '@/areas/bills/api/flows'
import { FeeDirection } from '@/areas/bills/codes'
import { getQuitFeeList, type FeeList } from '@/areas/endings/api'
import { netOf } from '@/areas/endings/rules/settlement'
import { addDays, addMonths, at } from '../../clock'
import { EARNEST_CREDIT } from '../billPlan/generator'
import { collectBill, stateOf, voidFlow } from '../bills/bills'
import { paymentView } from '../bills/payment'
import { payerOf } from '../bills/state'
import { vacantRooms } from '../houses/testRooms'
import { signTenantContract } from '../tenantContracts/actions'
import { empId, startLetting } from '../tenantContracts/testSetup'
import { signOwnerContract } from './actions'
import { ownerOf } from './owner'
import { carryOutSplits } from './payouts'
import { latestOwnerContract } from './state'

/** A house of which the owner gets 80%, let for a year at 3,000 a month with a deposit. */
async function startSharing(settle: (config: SplitConfig) => unknown = () => {}, periodMonth = 1) {
  const { store, ask, terms } = await startLetting()
  // A day that every month has, so that no figure depends on when the test runs.
  terms.begin = addDays(terms.begin, Math.min(28 - dateParts(terms.begin).day, 0))
  terms.end = addDays(addMonths(terms.begin, 12), -1)
  const { id: roomId, home } = vacantRooms(store).find(room => !latestOwnerContract(store, room.home.id))!
  const config = newSplit()
  followTerm(config, { beginTime: formatDate(terms.begin), endTime: formatDate(terms.end) })
  config.allocationDetailList[0]!.isWholeAllocation = 1
  config.allocationDetailList[0]!.costAllocationList[0]!.value = 8000
  settle(config)
  const { id } = signOwnerContract(store, {
    ...{ ...terms, homeIds: [home.id], mode: OwnerMode.sharedRent, price: 0, deposit: 0, depositMonth: 0 },
    periodMonth: 1,
    details: { ownerContractAllocationConfig: config },
  })
  const { plannedBillIds, id: leaseId } = signTenantContract(store, { ...terms, roomIds: [roomId], periodMonth })
  function collect(index: number) {
    const flow = collectBill(store, { billId: plannedBillIds[index]!, empId })
    carryOutSplits(store)
    return flow
  }
  const bills = () => store.bills.by('cause', id)
  const owed = () => bills().map(bill => 0 - stateOf(store, bill).outstanding)
  return { store, ask, id, leaseId, begin: terms.begin, plannedBillIds, collect, bills, owed }
}

const period = (config: SplitConfig) => config.allocationDetailList[0]!
const rule = (config: SplitConfig) => period(config).costAllocationList[0]!
const { amount, percent } = ShareType

it.each<[string, (config: SplitConfig) => unknown, number[]]>([
  ['a percentage, without the deposit', () => {}, [240_000, 240_000, 240_000]],
  [
    'a fixed amount',
    config => Object.assign(rule(config), { type: amount, value: 200_000 }),
    [200_000, 200_000, 200_000],
  ],
  [
    'half of what lies above 5,000 in two months',
    config => Object.assign(rule(config), { isGain: 1, month: 2, gainJump: 500_000, divideMoney: 5000 }),
    [240_000, 160_000 + 50_000, 240_000],
  ],
  [
    'a management fee of 5%',
    config =>
      Object.assign(period(config), { isApartmentManage: 1, apartmentManageDetail: { type: percent, value: 500 } }),
    [225_000, 225_000, 225_000],
  ],
  [
    'a month’s rent as commission, and 2,000 that the company takes first',
    config => {
      Object.assign(config, { isApartmentCommission: 1, isApartmentFirst: 1 })
      config.commissionDetail.value = 10_000
      config.apartmentDetail = { amount: 200_000, validDate: period(config).beginDate }
    },
    [0, 0, 220_000],
  ],
])('bills the owner’s share of three rents: %s', async (_name, settle, expected) => {
  const { collect, owed } = await startSharing(settle)
  for (const index of [0, 1, 2]) collect(index)
  expect(owed()).toEqual(expected)
})

/** A second period that begins after two months, in which the owner gets 70%. */
function changeAfterTwoMonths(config: SplitConfig): SplitPeriod {
  const first = period(config)
  const [begin, end] = [first.beginDate!, first.endDate!]
  const second = copyOf(first)
  config.isMultiCycle = 1
  config.allocationDetailList.push(second)
  movePeriod(first, begin, endOfWholeMonths(begin, 2))
  movePeriod(second, addDay(first.endDate!, 1), end)
  second.costAllocationList[0]!.value = 7000
  return second
}

it('shares a quarter’s rent by the rules of both periods in which it lies', async () => {
  const { collect, owed } = await startSharing(config => {
    const second = changeAfterTwoMonths(config)
    Object.assign(second, { isApartmentManage: 1, apartmentManageDetail: { type: percent, value: 1000 } })
  }, 3)
  collect(0)
  // 80% of 6,000, and of the 3,000 of the third month 70% without 10%.
  expect(owed()).toEqual([480_000 + 210_000 - 30_000])
})

it('shares month by month, with commission, gain and guarantee', async () => {
  const { store, begin, collect, bills, owed } = await startSharing(config => {
    Object.assign(config, { allocationMode: Payout.delayed, allocationDimension: SplitDimension.byMonth })
    const second = changeAfterTwoMonths(config)
    Object.assign(second.costAllocationList[0]!, { isGain: 1, month: 2, gainJump: 500_000, divideMoney: 5000 })
    Object.assign(period(config), { isOwnerMoney: 1, ownerMoneyDetail: { amount: 260_000, month: 1 } })
    config.isApartmentCommission = 1
    config.commissionDetail.value = 1000
  })
  for (const index of [0, 1, 2, 3]) collect(index)
  carryOutSplits(at(store, addDays(addMonths(begin, 2), 1)))
  expect(owed()).toEqual([
    240_000 - 30_000, // a tenth of a month's rent is the commission
    240_000,
    210_000, // 3,000 in two months so far
    140_000 + 50_000, // of 6,000 in two months 1,000 are gain
    ...[20_000, 20_000],
  ])
  expect(bills().map(({ due }) => dateParts(due).day)).toEqual([1, 1, 1, 1, 1, 1])
})

it.each([
  [Payout.atOnce, 0, [240_000]],
  [Payout.delayed, 240_000, []],
])('pays the share of an online payment from the wallet once, in real time only (%i)', async (mode, left, paid) => {
  const { store, plannedBillIds, bills, owed } = await startSharing(config => (config.allocationMode = mode))
  paymentView(store, store.bills.get(plannedBillIds[0])!).actions!.pay!.run({})
  for (const days of [0, 2, 3]) carryOutSplits(at(store, addDays(store.now(), days)))
  const payouts = store.wallet.transactions.all().filter(({ billId }) => billId === bills()[0]!.id)
  expect(owed()).toEqual([left])
  expect(payouts).toMatchObject(paid.map(amount => ({ amount, type: BelongType.split })))
})

it('shares nothing of what came in while the split was off', async () => {
  const { ask, id, collect, owed } = await startSharing()
  await ask('/app2b/owner_contract/allocation_on_off', { contractId: id, isOpenAllocation: 0 })
  collect(0)
  await ask('/app2b/owner_contract/allocation_on_off', { contractId: id, isOpenAllocation: 1 })
  collect(1)
  expect(owed()).toEqual([240_000])
})

it('drops the share of a void payment, and asks back what the owner has of it', async () => {
  const { store, collect, bills, owed } = await startSharing()
  const flows = [collect(0), collect(1)]
  collectBill(store, { billId: bills()[0]!.id, empId })
  for (const flow of flows) voidFlow(store, flow, empId, '记错')
  carryOutSplits(store)
  expect(owed()).toEqual([0, 0, -240_000])
})

it('makes the guarantee up once a month is over, on the agreed day', async () => {
  const { store, begin, collect, bills, owed } = await startSharing(config => {
    config.allocationMode = Payout.delayed
    config.delaySetting = { type: Delay.byBill, isCustomize: 1, payPattern: 10 }
    Object.assign(period(config), { isOwnerMoney: 1, ownerMoneyDetail: { amount: 250_000, month: 1 } })
  })
  collect(0)
  for (const days of [5, 6]) carryOutSplits(at(store, addDays(addMonths(begin, 2), days)))
  expect(owed()).toEqual([240_000, 10_000, 250_000])
  expect(bills().map(({ due }) => dateParts(due).day)).toEqual([10, 10, 10])
  // The second month's rent comes late.
  collect(1)
  carryOutSplits(at(store, addDays(addMonths(begin, 2), 7)))
  expect(owed().slice(3)).toEqual([240_000, -240_000])
})

it.each<[string, (config: SplitConfig) => unknown]>([
  ['a percentage', () => {}],
  ['a fixed amount', config => Object.assign(rule(config), { type: amount, value: 200_000 })],
  [
    'a management fee',
    config =>
      Object.assign(period(config), { isApartmentManage: 1, apartmentManageDetail: { type: percent, value: 500 } }),
  ],
])('asks back at a quit just what the owner got of a rent that is refunded: %s', async (_name, settle) => {
  const { store, ask, leaseId, begin, collect, owed } = await startSharing(settle)
  for (const index of [0, 1]) collect(index)
  const quit = { id: leaseId, terminateType: 1, quiteDate: formatDate(addDays(addMonths(begin, 1), -1)) }
  const askedBack = async () => netOf((await ask<FeeList>(getQuitFeeList.path, quit)).ownerDetailList!)
  expect(await askedBack()).toBe(owed()[1])
  for (const share of store.ownerShares.all()) share.incomes = []
  expect(await askedBack()).toBe(0)
})

it('shares a rent whole that a reservation’s deposit has paid in part', async () => {
  const { store, plannedBillIds, collect, owed } = await startSharing()
  const { lines } = store.bills.get(plannedBillIds[1])!
  lines.push({ ...lines[0]!, id: 'earnest', subjectName: EARNEST_CREDIT, direction: FeeDirection.pay, money: 50_000 })
  collect(1)
  expect(owed()).toEqual([240_000])
})

it('keeps just what was typed of a payee for one bill', async () => {
  const { store, ask, id, collect, bills } = await startSharing()
  const owner = { ...ownerOf(store, store.ownerContracts.get(id)!), picVideoList: [], contractId: id, isProxy: 0 }
  const reach = (payeePhone: string, payeePaymentNo: string, payeeName = '王芳') =>
    ask('/app2b/owner_contract/edit_signer', { ...owner, payeeName, payeePhone, payeePaymentNo })
  await reach('13700000001', '1111')
  collect(0)
  const [bill] = bills()
  const opened = await ask<BillForEdit>('/app2b/bill/edit_view', { id: bill!.id })
  const typed = { payerIdNo: '330106199003071234' }
  await ask('/app2b/bill/edit', { ...opened, ...typed, deletedFeeIdList: [], billAnnexIdList: [] })
  await reach('13700000002', '2222')
  expect(payerOf(store, bill!)).toMatchObject({ ...typed, payerPhone: '13700000002', paymentAccount: '2222' })
  await reach('13700000003', '3333', '李强')
  expect(payerOf(store, bill!)).toMatchObject({ payerName: '李强', payerIdNo: undefined, paymentAccount: '3333' })
})

it('pays what is open to the account that the contract names by now, and knows who had what was paid', async () => {
  const { store, ask, id, collect, bills } = await startSharing()
  const contract = store.ownerContracts.get(id)!
  const owner = { ...ownerOf(store, contract), picVideoList: [], contractId: id, isProxy: 0 as const }
  const name = (payeeName: string, payeePaymentNo: string) =>
    ask('/app2b/owner_contract/edit_signer', { ...owner, payeeName, payeePaymentNo })
  const payees = () => bills().map(bill => [payerOf(store, bill).payerName, payerOf(store, bill).paymentAccount])

  await name('王芳', '1111')
  for (const index of [0, 1, 2, 3]) collect(index)
  const [paid, returned, own] = bills()
  collectBill(store, { billId: paid!.id, empId })
  const flow = collectBill(store, { billId: returned!.id, empId })
  const opened = await ask<BillForEdit>('/app2b/bill/edit_view', { id: own!.id })
  const edit = { ...opened, payerName: '孙丽', paymentAccount: '3333', deletedFeeIdList: [], billAnnexIdList: [] }
  await ask('/app2b/bill/edit', edit)
  await name('李强', '2222')
  voidFlow(store, flow, empId, '退票')
  store.ownerContracts.remove(contract)
  expect(payees()).toEqual([
    ['王芳', '1111'],
    ['李强', '2222'],
    ['孙丽', '3333'],
    ['李强', '2222'],
  ])
  const { feeFlowList } = await ask<BillRecord>('/app2b/bill/biz_view', { id: returned!.id })
  expect(feeFlowList[0]!.payerName).toBe('王芳')
  const { records } = await ask<Page<BillFlow>>('/app2b/bill_flow/list', {
    fuzzyKeyword: '王芳',
    current: 1,
    size: 9,
  })
  expect(records.map(one => one.id)).toContain(flow.id)
})
