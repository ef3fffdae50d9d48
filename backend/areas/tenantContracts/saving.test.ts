// @vitest-environment node
import { expect, it } from 'vitest'
import { AuditStatus } from '@/areas/approvals/codes'
import { endOfWholeMonths } from '@/areas/billPlan/rules/dates'
import { billsOf, payableOf } from '@/areas/billPlan/rules/plan'
import { getQuitFeeList, saveQuit } from '@/areas/endings/api'
import { Handling } from '@/areas/endings/codes'
import { ClueStatus } from '@/areas/clues/codes'
import { FeeBearer } from '@/areas/fees/codes'
import { voidTenantContract } from '@/areas/tenantContracts/api/contracts'
import { addTenantContract, previewContractBills, resetContract } from '@/areas/tenantContracts/api/drafting'
import { getRenterContractStatusCount, pageRenterContract } from '@/areas/tenantContracts/api/list'
import { statContractCheckIns } from '@/areas/tenantContracts/api/occupants'
import { getTenantContractView, type ContractView } from '@/areas/tenantContracts/api/record'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { fromView, toPayload, type ContractForm } from '@/areas/tenantContracts/rules/convert'
import { renewalOf } from '@/areas/tenantContracts/rules/entry'
import { fieldDefaults } from '@/areas/tenantContracts/rules/fields'
import { stateChoices } from '@/areas/tenantContracts/rules/list'
import { readView } from '@/areas/tenantContracts/rules/view'
import { formatDate } from '@/core/date'
import { feeSubjectTag } from '@/core/dictionaries'
import { startWithStaff } from '../approvals/testSetup'
import { feeSubjects } from '../billPlan/generator'
import { collectBill, stateOf } from '../bills/bills'
import { currentContract } from './actions'
import { tenantId } from './testSetup'
import { addressOfContract } from './view'

/**
 * Together with `payloadOf` this makes the round trip from the view into the form and on to what
 * is saved.
 */
const formOf = ({ data }: { data?: ContractView }) => fromView(readView(data!) as ContractView)
const payloadOf = (form: ContractForm) => toPayload(form, fieldDefaults(form.modelType), [])

it('takes every seeded contract into the form and out again unchanged', async () => {
  const { store, administrator } = await startWithStaff()
  for (const contract of store.tenantContracts.all().filter(contract => contract.tenantId === tenantId)) {
    const { id, price, deposit, depositMonth, periodMonth, roomIds, details, number, modelType } = contract
    const payload = payloadOf(formOf(await administrator(getTenantContractView, { id })))
    // Passing the details through JSON drops keys whose value is undefined. `toMatchObject` would
    // otherwise demand that the payload has those keys too.
    expect(payload).toMatchObject({
      ...JSON.parse(JSON.stringify(details)),
      ...{ price, deposit, depositMonth, periodMonth, houseIdList: roomIds, contractNo: number },
      beginTime: formatDate(contract.begin),
      endTime: formatDate(contract.end),
      fullAddress: modelType === ContractModel.oneHouse ? addressOfContract(store, contract) : '',
    })
  }
})

// The steps build on one another: a reset with nothing newly paid, a payment, a reset refused
// because of it, and then the renewal. Changing their order changes what each one proves.
it('makes a contract anew without charging again what was paid, and renews it without a second deposit', async () => {
  const { store, administrator } = await startWithStaff()
  const { id, price, deposit, customerId, signEmpId } = currentContract(store, 'h2')!
  const form = formOf(await administrator(getTenantContractView, { id }))
  // What is still unpaid on all bills of the contract. The reset has to leave this sum as it was.
  const owed = () => store.bills.by('source', id).reduce((sum, bill) => sum + stateOf(store, bill).outstanding, 0)
  const before = owed()

  const reset = { ...payloadOf(form), isReset: 1, contractId: id } as const
  const billInfos = (await administrator(previewContractBills, reset)).data!
  expect((await administrator(resetContract, { ...reset, billInfos })).data).toMatchObject({ id, auditFlag: 0 })
  // The id is the same as before, so the reset rewrites the contract in place instead of adding
  // another beside it.
  expect([owed(), store.tenantContracts.get(id)]).toMatchObject([before, { customerId, price, deposit }])
  const planned = store.bills.among(store.tenantContracts.get(id)!.plannedBillIds)
  const open = planned.find(bill => stateOf(store, bill).outstanding)!
  // This payment makes the plan previewed above out of date. The next reset sends the same
  // `billInfos` and has to be told to preview again.
  collectBill(store, { billId: open.id, empId: signEmpId })
  expect((await administrator(resetContract, { ...reset, billInfos })).msg).toContain('请重新预览账单')

  const renewal = payloadOf(renewalOf(form, id, form.signTime, 1))
  const plan = await administrator(previewContractBills, renewal)
  // The whole plan comes to a single `price`. A second deposit would show up on top of it.
  expect(payableOf(billsOf(plan.data!))).toBe(price)
  const saved = await administrator(addTenantContract, { ...renewal, billInfos: plan.data! })
  // `livesUnder` in rooms.ts follows this link when it gathers the stays for the count below.
  expect(store.tenantContracts.get(id)!.renewedBy).toBe(saved.data!.id)
  // Until the renewal begins, the tenant still lives there under this contract.
  expect((await administrator(statContractCheckIns, { contractId: id })).data).toMatchObject({ checkedInQuantity: 1 })
  // The contract already has its renewal by now, so the same request can't succeed twice.
  expect((await administrator(addTenantContract, { ...renewal, billInfos: plan.data! })).msg).toContain('不可续签')
})

it('opens the account on the flat’s meter with the signing, so that no former balance shows under the new name', async () => {
  const { store, administrator } = await startWithStaff()
  const [room, meter] = [store.houses.rooms.get('h25e')!, store.meters.get('publicPrepaid')!]
  room.setStatus = undefined
  // Gives this room a former balance of 5000 and keeps those of the other rooms. If it were 0 from
  // the start, the check at the end would prove nothing.
  Object.assign(meter, { roomBalances: { ...meter.roomBalances, [room.id]: 5000 } })
  // The contract of another flat serves as a template. Room, number and term are replaced below,
  // and the rest is taken over.
  const form = formOf(await administrator(getTenantContractView, { id: currentContract(store, 'h25b')!.id }))
  const [beginTime, endTime] = [formatDate(store.now()), endOfWholeMonths(formatDate(store.now()), 3)]
  const terms = { ...payloadOf(form), houseIdList: [room.id], contractNo: '', beginTime, endTime }
  const billInfos = (await administrator(previewContractBills, terms)).data!
  await administrator(addTenantContract, { ...terms, billInfos })
  expect(meter.roomBalances![room.id]).toBe(0)
})

it('closes the lead that has signed, until the contract is declared void', async () => {
  const { store, administrator } = await startWithStaff()
  // This is the object held in the store, so its status can be read again after each request
  // without another lookup.
  const lead = store.clues.all().find(({ kind, status }) => kind === 'renter' && status === ClueStatus.open)!
  const form = formOf(await administrator(getTenantContractView, { id: currentContract(store, 'h2')!.id }))
  // `bizId` ties the new contract to the lead. The template's room already has a contract, so the
  // houses are emptied and a written address takes their place.
  const terms = { ...payloadOf({ ...form, houses: [], fullAddress: '文三路1号', contractNo: '' }), bizId: lead.id }
  const billInfos = (await administrator(previewContractBills, terms)).data!
  const { id } = (await administrator(addTenantContract, { ...terms, billInfos })).data!
  expect(lead.status).toBe(ClueStatus.won)
  await administrator(voidTenantContract, { id, invalidReason: '录错了' })
  expect(lead.status).toBe(ClueStatus.open)
})

it("bills a framework contract's company for its share, up to the day on which the tenant leaves", async () => {
  const { store, administrator } = await startWithStaff()
  const framework = store.tenantContracts.all().find(({ modelType }) => modelType === ContractModel.framework)!
  const feeSubjectId = feeSubjects.find(({ tag }) => tag === feeSubjectTag.rent)!.id
  // A share of 3000 means 30 %: of a monthly rent of 100 000 the company bears 30 000, which
  // leaves 70 000 to the tenant. Only the rent is listed, so the deposit isn't split.
  Object.assign(framework.details, {
    feeBearer: FeeBearer.custom,
    contractFeeBearerDetail: { feeSubjectBearerDetailList: [{ feeSubjectId, tenantFeePercent: 3000 }] },
  })
  const form = formOf(await administrator(getTenantContractView, { id: currentContract(store, 'h2')!.id }))
  const beginTime = formatDate(store.now())
  // Three months at 100 000, a deposit of 50 000 and no other fees, so that the sums below can be
  // followed by hand.
  const payload = payloadOf({
    ...form,
    ...{ houses: [], fullAddress: '文三路1号', contractNo: '', frameworkId: framework.id, otherExpenses: [] },
    ...{ beginTime, endTime: endOfWholeMonths(beginTime, 3), price: 100_000, deposit: 50_000, periodMonth: 1 },
  })
  // Saving needs bills that fit the terms, so each set of terms is previewed first and sent on
  // with its own plan.
  const planned = async (terms: typeof payload) => ({
    ...terms,
    billInfos: (await administrator(previewContractBills, terms)).data!,
  })
  const { id } = (await administrator(addTenantContract, await planned(payload))).data!
  const { customerId } = store.tenantContracts.get(id)!
  // Gives two sums, the tenant's first and the company's second. Bills of both contracts are
  // searched, so the result doesn't depend on which of the two a share is booked under.
  const owed = () =>
    [customerId, framework.customerId].map(payer =>
      [id, framework.id]
        .flatMap(source => store.bills.by('source', source))
        .reduce((sum, bill) => sum + (bill.customerId === payer ? stateOf(store, bill).outstanding : 0), 0),
    )
  // The tenant owes 50 000 + 210 000 = 260 000 and the company 90 000, together the full rent of
  // 300 000 and the deposit.
  expect(owed()).toEqual([50_000 + 3 * 70_000, 3 * 30_000])

  const paid = store.bills.by('source', id).find(bill => bill.customerId === framework.customerId)!
  collectBill(store, { billId: paid.id, empId: framework.signEmpId })
  await administrator(resetContract, await planned({ ...payload, isReset: 1, contractId: id }))
  // The month the company has paid isn't charged again: it owes 60 000, not the 90 000 of a fresh
  // plan. The tenant's 260 000 stay as they were.
  expect(owed()).toEqual([50_000 + 3 * 70_000, 2 * 30_000])

  // The tenant leaves at the end of the second of three months, so one whole month falls away.
  const quit = { id, terminateType: 1, quiteDate: endOfWholeMonths(beginTime, 2) } as const
  const billDetails = (await administrator(getQuitFeeList, quit)).data!.detailList
  expect(await administrator(saveQuit, { ...quit, billDetails, renterPayMethodType: Handling.bill })).toMatchObject({
    data: { auditFlag: 0 },
  })
  // Two months remain for each. The tenant owes 140 000, without the deposit that was never paid.
  // The company owes 60 000 less the 30 000 it has paid.
  expect(owed()).toEqual([2 * 70_000, 30_000])
})

it('lists as many contracts in each state as its card counts', async () => {
  const { administrator } = await startWithStaff()
  const counts = (await administrator(getRenterContractStatusCount, {})).data!
  // Each choice carries its filter and the key of its count. One record a page is enough, because
  // `total` counts all matches and not just those on the page.
  for (const { criteria, count } of stateChoices(false))
    expect((await administrator(pageRenterContract, { ...criteria, current: 1, size: 1 })).data!.total).toBe(
      counts[count],
    )
  const waiting = await administrator(pageRenterContract, { auditStatus: AuditStatus.running, current: 1, size: 50 })
  // Comparing sets checks two things at once: no record is in another state, and there is at least
  // one, since an empty list would give an empty set.
  expect(new Set(waiting.data!.records.map(({ auditStatus }) => auditStatus))).toEqual(new Set([AuditStatus.running]))
})
