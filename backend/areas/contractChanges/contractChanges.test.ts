// @vitest-environment node
import { expect, it } from 'vitest'
import type { RentStage } from '@/areas/billPlan/api'
import { FeeDirection } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { netOf } from '@/areas/endings/rules/settlement'
import { PaymentMode } from '@/areas/meters/codes'
import * as api from '@/areas/tenantContracts/api/changes'
import type { Companion } from '@/areas/tenantContracts/api/record'
import { addDays as dayAfter, dateParts, formatDate, midnightOf } from '@/core/date'
import { addDays, addMonths } from '../../clock'
import { startWithStaff } from '../approvals/testSetup'
import { EARNEST_CREDIT } from '../billPlan/generator'
import { splitStages } from '../billPlan/periods'
import { collectBill, rentSubject, stateOf } from '../bills/bills'
import { balanceLines } from '../endings/lines'
import { leaverOf } from '../endings/state'
import { vacantSince } from '../houses/state'
import { addCustomer } from '../people/customers'
import { openContracts, signTenantContract } from '../tenantContracts/actions'
import { timeOf } from '../tenantContracts/calculators'
import { empId, tenantId } from '../tenantContracts/testSetup'

/** Two rooms of one price for the year after next, at 6,000 a month together; deposit and first quarter (90 days) are paid. */
async function startLease() {
  const backend = await startWithStaff()
  const { store } = backend
  // The second room is the target of a sample application to change rooms.
  const other = store.applications.all().find(one => one.kind === 'change' && one.contractId)!.targetRoomId!
  const roomIds = ['h1', other]
  // With equal prices, each room accounts for exactly half of the rent and the deposit.
  for (const id of roomIds) store.houses.rooms.get(id)!.price = 300_000
  // Credit on a meter would be paid back when the room leaves and blur the expected sums.
  for (const meter of [...store.meters.by('room', other)]) meter.balance = 0
  // Copied first, because the loop removes from the table it reads.
  for (const owners of [...store.ownerContracts.all()]) store.ownerContracts.remove(owners)
  const next = dateParts(store.now()).year + 2
  // Avoids a leap year, so that the first quarter has 31 + 28 + 31 = 90 days: 2028 becomes 2029.
  const begin = midnightOf(next % 4 ? next : next + 1, 1, 1)
  const customerId = addCustomer(store, { tenantId, name: '沈佳宜', phone: '13612345678' }).id
  const terms = { tenantId, customerId, roomIds, price: 600_000, periodMonth: 3, signEmpId: empId }
  const contract = signTenantContract(store, { ...terms, begin, end: addDays(addMonths(begin, 12), -1) })
  // The first planned bill holds the deposit and the first quarter. Three quarters of 1,800,000
  // stay open.
  collectBill(store, { billId: contract.plannedBillIds[0]!, empId })
  // A function, so that each call counts what is outstanding at that moment.
  const owed = () => sumOf(store.bills.by('source', contract.id), bill => stateOf(store, bill).outstanding)
  return { ...backend, contract, terms, other, owed }
}

it('extends a contract with a bill for each due day, but not into the next one or beyond 31 days', async () => {
  const { store, administrator, steward, contract, terms, other } = await startLease()
  const { id: contractId, end } = contract
  const delayBeginTime = dayAfter(formatDate(end), 1)
  const fee = (amount: number, payDate = delayBeginTime) => ({
    ...{ amount, payDate, feeSubjectId: rentSubject.id, feeDirection: 1, detailComment: '', billComment: '' },
    ...{ feeBeginTime: delayBeginTime, feeEndTime: delayBeginTime },
  })
  // By default two fees fall due on the first extra day and one on the last day of the old term.
  const by = (days: number, feeList = [fee(1234), fee(100), fee(50, formatDate(end))]) => ({
    ...{ contractId, delayBeginTime, feeList, extendHouseCheckInList: [] },
    delayEndTime: formatDate(addDays(end, days)),
  })
  // The next contract for one of the rooms starts 20 days after the end, so 10 more days fit and
  // 20 overlap by a day.
  signTenantContract(store, { ...terms, roomIds: [other], begin: addDays(end, 20), end: addDays(end, 99) })
  // In turn: no right to do it, more than 31 days, an overlap with the next contract, and a
  // negative fee.
  const refusals = [
    await steward(api.extendContract, by(5)),
    await administrator(api.extendContract, by(32)),
    await administrator(api.extendContract, by(20)),
    await administrator(api.extendContract, by(5, [fee(-1)])),
  ]
  // The pattern expects the four messages in the order of the calls.
  expect(refusals.map(({ msg }) => msg).join()).toMatch(/暂无权限.*最长为31天.*租期不能重叠.*不能小于/)
  // None of the refused calls may have moved the end.
  expect(contract.end).toBe(end)

  const companion = { id: 'companion', name: '许念', phone: '13612340002', endTime: formatDate(end) }
  // One companion stays until the contract ends and moves along with it. The other has an earlier
  // date and must keep it.
  contract.signer.togetherList = [companion as Companion, { ...companion, endTime: '2026-01-01' } as Companion]
  await administrator(api.extendContract, by(10))
  expect(contract.signer.togetherList.map(({ endTime }) => endTime)).toEqual([formatDate(contract.end), '2026-01-01'])
  // Fees that are due on the same day share a bill: 1,234 + 100 = 1,334, and 50 alone.
  const bills = store.bills.by('source', contractId).filter(({ name }) => name === '延期费用')
  expect([contract.end, bills.map(bill => stateOf(store, bill).total)]).toEqual([addDays(end, 10), [1334, 50]])
  expect(store.contractDelays.by('contract', contractId)).toMatchObject([{ originalEndTime: end, money: 1384 }])
  // Sending the same request again fails, since its first extra day no longer follows the
  // contract's end.
  expect((await administrator(api.extendContract, by(10))).msg).toBe('合同已被修改，请返回后重新打开')
})

const timed = (stages: RentStage[]) =>
  stages.map(stage => ({ ...stage, beginTime: timeOf(stage.beginTime), endTime: timeOf(stage.endTime) }))

// One room leaves on January 30th: 3,000 of the deposit and 6,000 of the quarter's rent go back.
it.each([
  ['alone', undefined, 3 * 900_000 - 900_000],
  // Eleven months and a day at 2,500, less the 6,000 that were paid for the room that stays.
  ['with new bills', 250_000, 11 * 250_000 + Math.round(250_000 / 31) - 600_000 - 900_000],
])('settles a reduction %s, and bills no day twice', async (_, price, owedAfter) => {
  const { store, administrator, contract, other, owed } = await startLease()
  const { id, begin, end } = contract
  // The 30th day of the lease. The room's quarter costs 900,000, or 10,000 a day, so 60 unused
  // days give back 600,000. With 300,000 of the deposit that makes 900,000.
  const reduceLeaseDate = addDays(begin, 29)
  const leaving = { id, houseIdList: [other] }
  const { detailList } = (await administrator(api.getRentDetail, { ...leaving, quiteDate: reduceLeaseDate })).data
  const reduction = { ...leaving, reduceLeaseDate, reduceLeaseReason: '', billDetails: detailList }
  // Giving back all rooms is refused: one has to stay.
  expect((await administrator(api.saveReduction, { ...reduction, houseIdList: ['h1', other] })).msg).toContain(
    '保留一间',
  )

  if (price) {
    // New bills start on January 31st, the day after the room leaves. That is the single day in 11
    // months and a day: 250,000 / 31 rounds to 8,065, and 1,258,065 is owed in the end.
    const reduceBeginTime = addDays(reduceLeaseDate, 1)
    const term = { beginTime: formatDate(reduceBeginTime), endTime: formatDate(end), price, periodMonth: 3 }
    const terms = { ...reduction, price, otherExpenses: [] }
    const stagedList = timed(splitStages(term))
    const draft = { ...terms, beginTime: reduceBeginTime, endTime: end, customizeInfoList: stagedList }
    // The preview's bills are sent back unchanged along with the same terms.
    const billInfos = (await administrator(api.previewReductionBills, draft)).data
    await administrator(api.saveReductionWithBills, {
      ...terms,
      ...{ reduceBeginTime, reduceEndTime: end, stagedList, billInfos },
    })
  } else await administrator(api.saveReduction, reduction)

  // A negative net amount goes to the tenant. Without new bills, three open quarters of 900,000
  // less the refund leave 1,800,000.
  expect([netOf(detailList), owed()]).toEqual([-900_000, owedAfter])
  // Without a new price the room that stays keeps its own 300,000, and half of the deposit
  // remains.
  expect([contract.price, contract.deposit, openContracts(store, other)]).toEqual([price ?? 300_000, 300_000, []])
  // The room counts as vacant from the day it was given back, not from the end of the contract.
  expect(formatDate(vacantSince(store, store.houses.rooms.get(other)!))).toBe(formatDate(reduceLeaseDate))
  // Leaving on the last day, all rent is owed and the rest of the deposit goes back.
  expect(netOf(balanceLines(store, leaverOf(store, 'tenantContract', id), end))).toBe(owedAfter - 300_000)
})

it('bills no day for a room that is given back before the contract begins', async () => {
  const { store, administrator, contract, other } = await startLease()
  const { id, begin: beginTime, end: endTime } = contract
  // Today, while the lease begins more than a year from now.
  const reduceLeaseDate = store.now()
  const leaving = { id, houseIdList: [other] }
  const { detailList } = (await administrator(api.getRentDetail, { ...leaving, quiteDate: reduceLeaseDate })).data
  // The new bills cover the whole lease, because no day of it has passed when the room leaves.
  const term = { beginTime: formatDate(beginTime), endTime: formatDate(endTime), price: 300_000, periodMonth: 3 }
  const plan = await administrator(api.previewReductionBills, {
    ...{ ...leaving, reduceLeaseDate, reduceLeaseReason: '', billDetails: detailList, otherExpenses: [] },
    ...{ beginTime, endTime, price: 300_000, customizeInfoList: timed(splitStages(term)) },
  })
  // The expected refund is a deposit of 300,000 and a quarter of 900,000. The other room has paid
  // three of its twelve months, which leaves nine to bill.
  const planned = plan.data.flatMap(({ bills }) => bills)
  // The deposit and the quarter that were paid for it go back; those of the room that stays count towards its rent.
  expect([netOf(detailList), sumOf(planned, ({ totalAmount }) => totalAmount)]).toEqual([-1_200_000, 9 * 300_000])
})

it('gives back what is on the meter of a room that leaves, and leaves a reservation’s deposit whole', async () => {
  const { store, administrator, contract, other, owed } = await startLease()
  const { id, begin, plannedBillIds } = contract
  const meter = store.meters.all().find(({ paymentMode }) => paymentMode === PaymentMode.prepaid)!
  // Moves a prepaid meter with a balance of 42 to the room that leaves and makes this contract its
  // holder.
  store.meters.change(meter, { roomId: other, balance: 42, holderIds: { [other]: [id] } })
  const { lines } = store.bills.get(plannedBillIds[1])!
  // Puts a credit of 50,000 on the second bill, which is still unpaid, in the way a reservation's
  // deposit is counted.
  lines.push({ ...lines[0]!, id: 'earnest', subjectName: EARNEST_CREDIT, direction: FeeDirection.pay, money: 50_000 })
  const [leaving, reduceLeaseDate] = [{ id, houseIdList: [other] }, addDays(begin, 29)]
  const { detailList } = (await administrator(api.getRentDetail, { ...leaving, quiteDate: reduceLeaseDate })).data
  await administrator(api.saveReduction, {
    ...leaving,
    reduceLeaseDate,
    reduceLeaseReason: '',
    billDetails: detailList,
  })
  // Starts from the 1,800,000 of a plain reduction. The meter's 42 come off as 4,200 because money
  // is in hundredths, the credit comes off in full, and 1,745,800 remains. The meter is left
  // empty.
  expect([owed(), meter.balance]).toEqual([2 * 900_000 - 4200 - 50_000, 0])
})
