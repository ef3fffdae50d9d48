import { expect, it, vi } from 'vitest'
import type { RentStage } from '@/areas/billPlan/api'
import { addDays as dayAfter } from '@/areas/billPlan/rules/dates'
import { changePrice, newStage } from '@/areas/billPlan/rules/stages'
import { loadContractOf } from '@/areas/ownerContracts/flows/record'
import { beginBillReset } from '@/areas/ownerContracts/flows/reset'
import { useBillReset } from '@/areas/ownerContracts/flows/useBillReset'
import { notice } from '@/components/overlay/dialogs'
import { formatDate, formatDay } from '@/core/date'
import { session } from '@/core/session'
import { useReduction } from '@/pages/contractSubcontract/tenant/reduceRent/components/useReduction'
import { addDays, addMonths, today } from '../../clock'
import type { Store } from '../../store'
import { everyOrder, fillIn, startForms } from '../../testForms'
import { feeSubjects } from '../billPlan/generator'
import { collectBill, dropBill } from '../bills/bills'
import { addCustomer } from '../people/customers'
import { signTenantContract } from '../tenantContracts/actions'
import type { TenantContract } from '../tenantContracts/model'
import { empId, tenantId } from '../tenantContracts/testSetup'

vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreenContext: () => undefined,
}))
vi.mock('@/components/overlay/dialogs', async original => ({ ...(await original<object>()), notice: vi.fn() }))

/** From today for three years, paid quarter by quarter. */
function sign(store: Store, roomIds: string[], price: number) {
  const begin = today(store)
  const customerId = addCustomer(store, { tenantId, name: '沈佳宜', phone: '13612345678' }).id
  const terms = { tenantId, customerId, roomIds, price, periodMonth: 3, signEmpId: empId }
  return signTenantContract(store, { ...terms, begin, end: addDays(addMonths(begin, 36), -1) })
}
const payFirst = (store: Store, { plannedBillIds }: TenantContract) =>
  void collectBill(store, { billId: plannedBillIds[0]!, empId })

type Reset = ReturnType<typeof useBillReset>
type Reduced = ReturnType<typeof useReduction>

/** The second year costs 5% more than the first, and the third what was agreed for it. */
const yearsOf = ({ begin: first }: TenantContract, rents: readonly number[]) =>
  rents.map((price, year): RentStage => {
    const [begin, end] = [addMonths(first, 12 * year), addDays(addMonths(first, 12 * year + 12), -1)]
    const terms = { beginTime: formatDate(begin), endTime: formatDate(end), price, periodMonth: 3 }
    return { ...newStage(terms.beginTime, terms.endTime, terms, terms), scale: year === 1 ? 5 : 0 }
  })

async function startReset(isPaid = true) {
  const { store } = await startForms()
  const contract = sign(store, [], 273_000)
  if (isPaid) payFirst(store, contract)
  contract.details.customizeInfoList = yearsOf(contract, [273_000, 286_650, 300_000])
  const fill = (acts: readonly ((reset: Reset) => unknown)[], change?: Parameters<typeof useBillReset>[2]) =>
    fillIn(
      () => useBillReset('tenant', contract.id, change),
      acts,
      reset => JSON.parse(JSON.stringify(reset.toRequest())) as ReturnType<Reset['toRequest']>,
    )
  return { store, contract, fill }
}
const rentsOf = ({ stagedList }: ReturnType<Reset['toRequest']>) => stagedList.map(({ price }) => price)

it('makes bills anew by the rents that were agreed, whatever is changed first', async () => {
  const { contract, fill } = await startReset()
  const type = (price: number) => (reset: Reset) => void (reset.form.price = price)
  expect(rentsOf(await fill([type(27_300), type(273_000)]))).toEqual([273_000, 286_650, 300_000])

  const end = formatDate(addDays(contract.end, -31))
  const acts = [
    type(280_000),
    ({ form }: Reset) => void (form.endTime = end),
    ({ form }: Reset) => void Object.assign(form, { payPattern: 2, payPatternValue: 8 }),
    ({ stages, terms, layOut }: Reset) => layOut(changePrice(stages.value, 2, 310_000, terms.value)),
  ]
  const whole = await fill(acts)
  expect([rentsOf(whole), whole.endTime, whole.payPatternValue]).toEqual([[280_000, 294_000, 310_000], end, 8])
  for (const order of everyOrder(acts)) expect(await fill(order), order.map(String).join()).toEqual(whole)
  expect(await fill([...acts, ({ record }) => record.reload()]), 'a refusal').toEqual(whole)
  await fill([...acts.slice(0, 2), () => session.end()])
  expect(await fill(acts.slice(2)), 'a lost session').toEqual(whole)

  const [originBeginTime, originEndTime] = [contract.begin, contract.end]
  const term = { originBeginTime, originEndTime, newBeginTime: originBeginTime, newEndTime: originEndTime }
  const dearer = await fill([], { ...term, originPrice: 273_000, newPrice: 280_000, comment: '' })
  expect(rentsOf(dearer), 'a change with its bills').toEqual([280_000, 294_000, 300_000])
})

it('leaves a deposit as it was collected while another was typed', async () => {
  const { store, contract, fill } = await startReset(false)
  const type = ({ form }: Reset) => void (form.contractDeposit = 100_000)
  const pay = ({ record }: Reset) => {
    payFirst(store, contract)
    return record.reload()
  }
  expect((await fill([type])).contractDeposit).toBe(100_000)
  expect((await fill([type, pay])).contractDeposit).toBe(contract.deposit)
})

it('says how to cut a contract to what has been paid, and which bills to void then', async () => {
  const { store, contract } = await startReset()
  const { id, begin, end, price } = contract
  const next = addMonths(begin, 3)
  const change = {
    ...{ originBeginTime: begin, originEndTime: end, originPrice: price },
    ...{ newBeginTime: begin, newEndTime: addDays(next, -1), newPrice: price, comment: '' },
  }
  const { data } = await loadContractOf('tenant', id)
  const told = async () => {
    expect(await beginBillReset('tenant', data!, change)).toBe(false)
    return vi.mocked(notice).mock.lastCall?.[0]
  }
  expect(await told()).toMatchObject({ tips: `请选择“仅变更”，再作废${formatDay(next)}起未收付的账单` })
  for (const bill of store.bills.among(contract.plannedBillIds)) dropBill(store, bill)
  expect(await told()).toMatchObject({ tips: '请选择“仅变更”' })
})

const { id: feeSubjectId, name: feeSubjectName } = feeSubjects.find(({ name }) => name === '赔偿金')!
const damage = { feeSubjectId, feeSubjectName, feeDirection: 1, systemFul: false, amount: 85_055, comment: '地板' }

it('gives houses back by the newest lines and the rents that were agreed, whatever is changed first', async () => {
  const { store } = await startForms()
  const other = store.applications.all().find(one => one.kind === 'change' && one.contractId)!.targetRoomId!
  for (const id of ['h1', other]) store.houses.rooms.get(id)!.price = 300_000
  for (const owners of [...store.ownerContracts.all()]) store.ownerContracts.remove(owners)
  const contract = sign(store, ['h1', other], 600_000)
  payFirst(store, contract)
  const day = dayAfter(formatDate(contract.begin), 29)
  async function laterRent(draft: Reduced) {
    await draft.prepareTerms()
    const { form } = draft
    if (form.stages.length === 1) {
      Object.assign(form.stages[0]!, { year: 1, month: 0, day: 0 })
      await draft.split()
    }
    form.stages[1]!.price = 250_000
  }
  const acts = [
    (draft: Reduced) => draft.chooseDay(day),
    ({ form }: Reduced) => void (form.reason = '缩编'),
    ({ own }: Reduced) => own.edit(async lines => [...lines, damage]),
    ({ own }: Reduced) => own.remove(own.lines.findIndex(({ feeSubjectName }) => feeSubjectName?.includes('押金'))),
    ({ form }: Reduced) => void (form.price = 310_000),
    laterRent,
  ]
  const fill = (steps: readonly ((draft: Reduced) => unknown)[]) =>
    fillIn(
      () => useReduction(contract.id, [other]),
      steps,
      async draft => {
        await draft.prepareTerms()
        await draft.settled()
        return JSON.parse(JSON.stringify(draft.drafted())) as ReturnType<Reduced['drafted']>
      },
    )
  const whole = await fill(acts)
  expect(whole.customizeInfoList?.map(({ price }) => price)).toEqual([310_000, 250_000, 310_000])
  expect([formatDate(whole.reduceLeaseDate), whole.billDetails?.at(-1)]).toEqual([day, damage])
  for (const order of everyOrder(acts)) expect(await fill(order), order.map(String).join()).toEqual(whole)
  const touched = [22_701, 310_000].map(
    price =>
      ({ form }: Reduced) =>
        void (form.price = price),
  )
  expect(await fill([...acts, ...touched]), 'a touched digit').toEqual(whole)
  expect(await fill([...acts, ({ record }) => record.reload()]), 'a refusal').toEqual(whole)
  await fill([...acts.slice(0, 3), () => session.end()])
  expect(await fill(acts.slice(3)), 'a lost session').toEqual(whole)
  const [leave, leaveLater] = [day, dayAfter(day, 60)].map(day => (draft: Reduced) => draft.chooseDay(day))
  expect(await fill([leaveLater!, draft => draft.prepareTerms(), leave!]), 'an earlier day').toEqual(
    await fill([leave!]),
  )

  // The half that stays pays half of each year's rent, whatever day is tried before.
  contract.details.customizeInfoList = yearsOf(contract, [600_000, 630_000, 700_001])
  const rise = formatDate(addMonths(contract.begin, 12))
  const onTheRise = (draft: Reduced) => draft.chooseDay(rise)
  const rents = async (...steps: ((draft: Reduced) => unknown)[]) => {
    const { price, customizeInfoList } = await fill(steps)
    return [price, ...customizeInfoList!.map(stage => [stage.price, formatDate(stage.beginTime)].join(' '))]
  }
  const later = [`315000 ${rise}`, `350001 ${formatDate(addMonths(contract.begin, 24))}`]
  const before = [300_000, `300000 ${dayAfter(day, 1)}`, ...later]
  expect(await rents(leave!)).toEqual(before)
  expect(await rents(onTheRise, draft => draft.prepareTerms(), leave!)).toEqual(before)
  expect(await rents(onTheRise)).toEqual([315_000, `315000 ${dayAfter(rise, 1)}`, later[1]])
  contract.details.customizeInfoList = []

  await fill([
    async draft => {
      expect(await draft.areNewest()).toBe(true)
      collectBill(store, { billId: contract.plannedBillIds[1]!, empId })
      expect([await draft.areNewest(), await draft.areNewest()], 'paid meanwhile').toEqual([false, true])
      const rent = draft.own.lines.findIndex(({ feeSubjectName }) => feeSubjectName?.includes('租金'))
      await draft.own.edit(async (lines, at) => lines.with(at!, { ...lines[at!]!, amount: 100 }), rent)
      await draft.chooseDay(day)
      expect(await draft.areNewest(), 'a change that nobody has decided on').toBe(false)
      draft.own.dropOpen()
      expect(await draft.areNewest()).toBe(true)
    },
  ])
})
