import { beforeEach, expect, it } from 'vitest'
import type { PlanGroup } from '@/areas/billPlan/api'
import { billsOf } from '@/areas/billPlan/rules/plan'
import { changeScale, fitStages, splitByYear, spreadFreeTime } from '@/areas/billPlan/rules/stages'
import type { BillResetInfo, ContractChange } from '@/areas/ownerContracts/api/changes'
import type { OwnerCounts } from '@/areas/ownerContracts/api/list'
import type { OwnerView } from '@/areas/ownerContracts/api/record'
import { OwnerStatus } from '@/areas/ownerContracts/codes'
import { billsToReset, startOf } from '@/areas/ownerContracts/rules/billReset'
import {
  blankForm,
  formFromView,
  linksOf,
  renewalOf,
  toPayload,
  type OwnerForm,
} from '@/areas/ownerContracts/rules/form'
import { usualOwnerFields } from '@/areas/ownerContracts/rules/fields'
import { listedStates } from '@/areas/ownerContracts/rules/list'
import { ownerVariants } from '@/areas/ownerContracts/rules/variant'
import type { OwnerFormQuery } from '@/areas/ownerContracts/screens'
import { modeOf } from '@/areas/tenantContracts/rules/entry'
import { formatDate } from '@/core/date'
import { collectBill, stateOf } from '../bills/bills'
import { payerOf } from '../bills/state'
import { isHome, isPublicPlace } from '../houses/rooms'
import { signTenantContract } from '../tenantContracts/actions'
import { timeOf } from '../tenantContracts/calculators'
import { empId, startLetting, tenantId } from '../tenantContracts/testSetup'

let app: Awaited<ReturnType<typeof startLetting>>
beforeEach(async () => void (app = await startLetting()))

const send = <Data>(path: string, body: object) => app.post<Data>(`/app2b/owner_contract/${path}`, body, app.token)
const viewOf = async (id: string) => (await send<OwnerView>('view', { id })).data
const payloadOf = (form: OwnerForm, query: OwnerFormQuery = {}) => ({
  ...toPayload(form, usualOwnerFields(), [], ownerVariants[modeOf(query)]),
  ...linksOf(query),
})
const save = (form: OwnerForm, query?: OwnerFormQuery) =>
  send<{ id: string }>(query?.contractResetStatus ? 'reset' : 'add', payloadOf(form, query))

const billsNow = (id: string) => app.store.bills.by('source', id).filter(({ closed }) => closed !== 'void')
const totalNow = (id: string) => billsNow(id).reduce((sum, bill) => sum + stateOf(app.store, bill).total, 0)
const pay = (id: string, name: string) =>
  collectBill(app.store, { billId: billsNow(id).find(bill => bill.name === name)!.id, empId })

/** Five years at 3,000 a month and 5% more each year, with a rent-free month at the beginning of each. */
function fiveYears(): OwnerForm {
  const { home } = app.store.houses.rooms
    .by('tenant', tenantId)
    .find(room => isHome(room) && !isPublicPlace(room.home) && !app.store.ownerContracts.by('home', room.id).length)!
  const terms = { beginTime: '2040-01-01', endTime: '2044-12-31', price: 300_000, periodMonth: 3 }
  const free = { freeMonth: 5, freeDays: 0 }
  const stagedList = [1, 2, 3, 4].reduce(
    (stages, index) => changeScale(stages, index, 5, terms),
    spreadFreeTime(splitByYear(terms, free), free, terms),
  )
  const form = {
    ...blankForm('2039-12-01'),
    ...terms,
    stagedList,
    houseId: home.id,
    housePid: home.id,
    deptId: home.deptId,
  }
  Object.assign(form.owner, {
    name: '钱国栋',
    phone: '13712340001',
    payeeName: '钱小芳',
    payeePaymentNo: '6222021202000000001',
  })
  return { ...form, deposit: 300_000, signEmpId: empId, payPattern: 1, payPatternValue: 5 }
}
const RENTS = [300_000, 315_000, 330_750, 347_288, 364_652]
const FIVE_YEARS = 11 * RENTS.reduce((sum, rent) => sum + rent) + 300_000

async function resetRequest(family: string, id: string, own: { beginTime?: string; change?: ContractChange }) {
  const withChange = own.change && { isChangeAndReset: true, changeRecordAddForm: own.change }
  const info = await app.ask<BillResetInfo>(`/app2b/${family}/view_bill_reset`, { id })
  const start = startOf(info, own.change)
  const terms = { ...start, beginTime: own.beginTime ?? start.beginTime, periodMonth: info.periodMonth }
  const stagedList = fitStages(start.stagedList, terms)
  const request = {
    ...terms,
    id,
    contractId: id,
    stagedList,
    otherExpenses: [],
    payPattern: 1,
    payPatternValue: 0,
    ...withChange,
  }
  const billInfoList = billsToReset(await app.ask<PlanGroup[]>(`/app2b/${family}/preview_bill_reset`, request))
  return { info, save: () => app.post(`/app2b/${family}/save_bill_reset`, { ...request, billInfoList }, app.token) }
}

it('owes the owner eleven rising rents a year, payable to their payee, and takes no second contract over that time', async () => {
  const form = fiveYears()
  const plan = (await send<PlanGroup[]>('cal_view', payloadOf(form))).data
  expect(billsOf(plan).map(bill => -bill.totalAmount)).toEqual([
    300_000,
    ...RENTS.flatMap(rent => [2 * rent, 3 * rent, 3 * rent, 3 * rent]),
  ])
  const { id } = (await save(form)).data
  expect(totalNow(id)).toBe(-FIVE_YEARS)
  expect(payerOf(app.store, billsNow(id)[0]!)).toMatchObject({
    payerName: '钱小芳',
    paymentAccount: '6222021202000000001',
  })
  expect((await save({ ...form, stagedList: [], beginTime: '2044-12-31', endTime: '2045-12-30' })).msg).toContain(
    '已有业主合同',
  )
})

it('makes a contract anew from its own view without a change, and counts what was paid', async () => {
  const { id } = (await save(fiveYears())).data
  const before = await viewOf(id)
  const reset = { id, contractResetStatus: 'contractResetStatus' } as const
  const payload = payloadOf(formFromView(before), reset)
  const billInfos = (await send<PlanGroup[]>('cal_view', payload)).data
  pay(id, '第1期租金')
  expect((await send('reset', { ...payload, billInfos })).msg).toContain('请重新预览账单')
  await save(formFromView(before), reset)
  expect((await viewOf(id)).ownerContractViewDTO).toEqual(before.ownerContractViewDTO)
  expect(totalNow(id)).toBe(-FIVE_YEARS)
})

it('renews once, at the last rent and for the difference of the deposits, and a void takes that back', async () => {
  const { id } = (await save(fiveYears())).data
  const renewal = renewalOf(await viewOf(id), '2044-12-01')
  const next = (await save(renewal, { id })).data.id
  expect(totalNow(next)).toBe(-(60 * RENTS[4]! + RENTS[4]! - 300_000))
  expect((await viewOf(id)).ownerContractViewDTO.status).toBe(OwnerStatus.renewed)
  expect((await save(renewal, { id })).msg).toContain('不可续签')
  await send('obsolete', { id: next, invalidReason: '业主反悔' })
  expect(billsNow(next)).toEqual([])
  expect((await viewOf(id)).ownerContractViewDTO.status).toBe(OwnerStatus.inForce)
})

it.each([
  ['from where the paid bills end', undefined],
  ['from the middle of a bill', '2040-08-01'],
  ['from the middle of a later year', '2042-07-01'],
])('bills every day once after a reset %s', async (_name, beginTime) => {
  const { id } = (await save(fiveYears())).data
  const paid = pay(id, '第1期租金').parts[0]!.billId
  const reset = await resetRequest('owner_contract', id, { beginTime })
  expect(formatDate(reset.info.resetBeginTime)).toBe('2040-04-01')
  expect((await reset.save()).code).toBe('200')
  expect(billsNow(id).map(bill => bill.id)).toContain(paid)
  expect(totalNow(id)).toBe(-FIVE_YEARS)
  collectBill(app.store, { billId: billsNow(id).at(-1)!.id, empId })
  expect((await reset.save()).code).not.toBe('200')
})

it('shortens a tenant’s contract and raises its rent together with its bills', async () => {
  const term = { begin: timeOf('2040-01-01'), end: timeOf('2040-12-31') }
  const contract = signTenantContract(app.store, { ...app.terms, ...term, roomIds: [], periodMonth: 3 })
  pay(contract.id, '第1期租金及押金')
  const change = {
    ...{ renterContractId: contract.id, originBeginTime: term.begin, originEndTime: term.end, originPrice: 300_000 },
    ...{ newBeginTime: term.begin, newEndTime: timeOf('2040-08-31'), newPrice: 320_000, comment: '' },
  }
  await (await resetRequest('renter_contract', contract.id, { change })).save()
  expect(totalNow(contract.id)).toBe(4 * 300_000 + 5 * 320_000)
  expect(contract).toMatchObject({ end: change.newEndTime, price: 320_000 })
  expect((await app.post('/app2b/renter_contract_change/add', change, app.token)).msg).toContain('合同已被修改')
})

it('bills the rent of a tenant’s contract that was signed without bills', async () => {
  const term = { begin: timeOf('2040-01-01'), end: timeOf('2040-12-31') }
  const terms = { ...app.terms, ...term, roomIds: [], periodMonth: 3, plan: { billInfos: [] } }
  const contract = signTenantContract(app.store, terms)
  contract.details.isProduceRentDeposit = 0
  const { save } = await resetRequest('renter_contract', contract.id, {})
  expect((await save()).code).toBe('200')
  expect([totalNow(contract.id), contract.details.isProduceRentDeposit]).toEqual([12 * 300_000, 1])
})

it('lists in each state as many as it counts, and has one in each', async () => {
  const counts = (await send<OwnerCounts>('status_stat', {})).data
  for (const { value: status, count } of listedStates) {
    expect(counts[count]).toBeGreaterThan(0)
    expect((await send<{ total: number }>('page', { status })).data.total).toBe(counts[count])
  }
})
