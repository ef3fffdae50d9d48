// @vitest-environment node
import { expect, it } from 'vitest'
import { billSplitPreview, combineBills, splitBill } from '@/areas/bills/api/regrouping'
import { BillStatus, FeeDirection, SplitType } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { endOfWholeMonths } from '@/areas/billPlan/rules/dates'
import { getQuitFeeList } from '@/areas/endings/api'
import { QuitType } from '@/areas/endings/codes'
import { netOf } from '@/areas/endings/rules/settlement'
import { AmountRule, PayCycle } from '@/areas/fees/codes'
import { addTenantContract, previewContractBills, resetContract } from '@/areas/tenantContracts/api/drafting'
import { getTenantContractView, type ContractView } from '@/areas/tenantContracts/api/record'
import { fromView, toPayload, type ContractForm } from '@/areas/tenantContracts/rules/convert'
import { fieldDefaults } from '@/areas/tenantContracts/rules/fields'
import { readView } from '@/areas/tenantContracts/rules/view'
import { formatDate } from '@/core/date'
import { startWithStaff } from '../approvals/testSetup'
import { feeSubjects } from '../billPlan/generator'
import { addBill, collectBill, stateOf } from '../bills/bills'
import { mergeLines } from '../bills/merging'
import { book } from '../reservations/actions'
import { currentContract } from '../tenantContracts/actions'
import { empId, tenantId } from '../tenantContracts/testSetup'

const subject = (name: string) => feeSubjects.find(one => one.name === name)!
const cleaning = {
  feeSubjectId: subject('保洁费').id,
  type: AmountRule.fixed,
  periodMonth: PayCycle.once,
  price: 20_000,
}
const power = { subjectId: subject('电费').id, subjectName: '电费', direction: FeeDirection.receive, money: 7000 }

/** A year at 3,000 a month, paid monthly, with a deposit of 3,000, a cleaning fee of 200 and a paid reservation. */
async function startSigning(earnest = 50_000) {
  const { store, administrator } = await startWithStaff()
  const { id: modelId, customerId } = currentContract(store, 'h2')!
  const model = fromView(readView((await administrator(getTenantContractView, { id: modelId })).data!) as ContractView)
  const reservation = book(store, { tenantId, customerId, money: earnest, signDate: store.now(), signEmpId: empId })
  collectBill(store, { billId: store.bills.by('source', reservation.id)[0]!.id, empId })
  const beginTime = formatDate(store.now())

  function termsWith(changes: Partial<ContractForm> = {}) {
    const form = {
      ...{ ...model, houses: [], fullAddress: '文三路1号', contractNo: '', otherExpenses: [cleaning] },
      ...{ beginTime, endTime: endOfWholeMonths(beginTime, 12), price: 300_000, deposit: 300_000, periodMonth: 1 },
      ...changes,
    }
    return {
      ...toPayload(form, fieldDefaults(form.modelType), []),
      isUseBook: 1 as const,
      bookIdList: [reservation.id],
    }
  }
  const billInfos = (await administrator(previewContractBills, termsWith())).data!
  const { id } = (await administrator(addTenantContract, { ...termsWith(), billInfos })).data!
  const bills = () => store.bills.by('source', id)
  const named = (name: string) => bills().findLast(bill => bill.name.startsWith(name))!
  return {
    ...{ store, administrator, id, bills, named },
    pay: (...names: string[]) => names.map(name => collectBill(store, { billId: named(name).id, empId })),
    async reset(changes: Partial<ContractForm> = {}) {
      const terms = { ...termsWith(changes), isReset: 1, contractId: id } as const
      const billInfos = (await administrator(previewContractBills, terms)).data!
      expect(await administrator(resetContract, { ...terms, billInfos })).toMatchObject({ code: '200' })
    },
    /** All that the tenant has paid and is still to pay. */
    whole: () => earnest + sumOf(bills(), bill => stateOf(store, bill).occurred + stateOf(store, bill).outstanding),
    /** What the lease has cost a tenant who leaves after so many months, once that is settled. */
    async costOf(months: number) {
      const quit = { id, terminateType: QuitType.normal, quiteDate: endOfWholeMonths(beginTime, months) }
      const { detailList } = (await administrator(getQuitFeeList, quit)).data!
      return earnest + sumOf(bills(), bill => stateOf(store, bill).occurred) + netOf(detailList)
    },
  }
}

it.each<[string, string[], Partial<ContractForm>]>([
  ['nothing paid', [], {}],
  ['the same terms', ['押金', '第1期', '保洁费'], {}],
  ['a lower rent and deposit', ['押金', '第1期', '第2期', '第3期'], { price: 200_000, deposit: 100_000 }],
  ['a higher rent and deposit', ['押金', '第1期', '保洁费'], { price: 400_000, deposit: 800_000 }],
  ['more paid than is due at all', ['押金', '第1期', '第2期'], { price: 10_000, deposit: 0 }],
])('credits what was paid once over two resets, and quits by the new terms: %s', async (_, paid, changes) => {
  const { store, bills, pay, reset, whole, costOf } = await startSigning()
  const { price = 300_000, deposit = 300_000 } = changes
  pay(...paid)
  for (const _time of [1, 2]) {
    await reset(changes)
    expect([whole(), await costOf(2)]).toEqual([12 * price + deposit + 20_000, 2 * price + 20_000])
  }
  const open = bills()
    .map(bill => stateOf(store, bill))
    .filter(({ status }) => status === BillStatus.unsettled)
  expect(open.filter(({ outstanding }) => !outstanding)).toEqual([])
})

it('gives back a reservation’s deposit that is more than all bills', async () => {
  const { costOf } = await startSigning(4_000_000)
  expect(await costOf(1)).toBe(320_000)
})

it('keeps track of bills that were split, combined or added to', async () => {
  const { store, administrator, id, named, pay, reset, whole, costOf } = await startSigning()
  for (const [name, type] of [
    ['第4期', SplitType.rent],
    ['保洁费', SplitType.otherFees],
  ] as const) {
    const billId = named(name).id
    const parts = (await administrator(billSplitPreview, { billId, splitNumber: 2, splitTypeList: [type] })).data!
    expect((await administrator(splitBill, { billId, ...parts })).code).toBe('200')
  }
  for (const name of ['第1期', '第3期']) mergeLines(store, id, named(name).id, [power])
  const { id: byHand } = addBill(store, { ...named('第5期'), name: '电费', lines: [power] })
  await administrator(combineBills, { idList: [byHand, named('第5期').id], predictTime: store.now(), comment: '' })
  pay('第1期')
  const expected = [13 * 300_000 + 20_000 + 21_000, 300_000 + 20_000 + 21_000]
  expect([whole(), await costOf(1)]).toEqual(expected)
  await reset()
  expect([whole(), await costOf(1)]).toEqual(expected)
})
