// @vitest-environment node
import { expect, it } from 'vitest'
import { undoCheckOut, addCheckIn, type CheckInPayload } from '@/areas/checkIns/api'
import { getQuitFeeList, saveQuit } from '@/areas/endings/api'
import { Handling, QuitType } from '@/areas/endings/codes'
import { netOf } from '@/areas/endings/rules/settlement'
import { isOfLessee } from '@/areas/billPlan/rules/plan'
import { FeeBearer, PayCycle } from '@/areas/fees/codes'
import { rechargeMeter } from '@/areas/meters/api/recharges'
import { Bearer, PaymentMode } from '@/areas/meters/codes'
import { paidFrom } from '@/areas/moves/rules/carryOver'
import { BearerSide, ContractModel } from '@/areas/tenantContracts/codes'
import { formatDate, parseDate } from '@/core/date'
import { depositGroup } from '@/core/dictionaries'
import { feeSubjectGroups } from '../../core/dictionaries'
import type { Store } from '../../store'
import { sampleEmployee } from '../approvals/seed'
import { startWithStaff } from '../approvals/testSetup'
import { feeSubjects } from '../billPlan/generator'
import { collectBill, dropOpenBills, rentSubject, stateOf } from '../bills/bills'
import { residents, takesOccupants } from '../checkIns/actions'
import { billStay, planStay } from '../checkIns/billing'
import { extendStay } from '../checkIns/editing'
import { takeBack, carryOut } from '../endings/actions'
import { balanceLines, settlementLines } from '../endings/lines'
import { balancesOf } from '../endings/meters'
import { billsOfEnding, moneyUnderWay, leaverOf } from '../endings/state'
import { unbindMeter } from '../meters/actions'
import { plainBillSet, usualBearer } from '../meters/billing'
import { openMeter } from '../meters/holders'
import { feeLines } from '../meters/prices'
import { mainMeterIn } from '../meters/state'
import { currentContract } from './actions'

const day = (text: string) => parseDate(text)!.getTime()
/**
 * An unknown name makes this throw at once, rather than let a test run on without its fee.
 */
const subject = (name: string) => feeSubjects.find(one => one.name === name)!.id

/** What each of these customers still owes on the records' bills. */
const owedBy = (store: Store, sourceIds: string[], customerIds: string[]) =>
  customerIds.map(customerId =>
    sourceIds
      .flatMap(id => store.bills.by('source', id))
      .filter(bill => bill.customerId === customerId && !bill.closed)
      .reduce((sum, bill) => sum + stateOf(store, bill).outstanding, 0),
  )

/** A company's employee lives in one of its rooms for two months, and shares the fees with it. */
async function startStaying() {
  // Returns the records that the tests change directly, and `owed`, which is worked out anew at
  // each call and gives the occupant's sum first and the company's second.
  const { store, administrator } = await startWithStaff()
  // The room has to be free of residents, so that the stay added below is the only one whose bills
  // and meters count.
  const room = store.houses.rooms.by('tenant', '26800138').find(({ id }) => {
    const contract = currentContract(store, id)
    return contract && takesOccupants(store, contract) && !residents(store, id).length
  })!
  const contract = currentContract(store, room.id)!
  const employee = sampleEmployee(store, 'agent')
  const [broadband, cleaning] = [subject('宽带费'), subject('保洁费')]
  const keys = feeSubjectGroups.find(({ lable }) => lable === depositGroup)!.metaList.at(-1)!.id
  // The stay lies in 2040, so the contract is made to run beyond it.
  contract.end = day('2041-01-01')
  // Shares are the occupant's, in hundredths of a percent: of 10,000 for broadband they pay 7000
  // and the company 3000, of 8000 for cleaning each pays 4000, and the 2000 for the keys falls to
  // the company, as does the rent.
  contract.occupantShares = { [rentSubject.id]: 0, [broadband]: 7000, [cleaning]: 5000, [keys]: 0 }
  // `owed` counts the contract's bills too, so what was open on it before would blur the company's
  // sum.
  dropOpenBills(store, contract.id)

  const days = { beginTime: day('2040-03-01'), endTime: day('2040-04-30') }
  // Two months from March to the end of April, with broadband charged monthly and cleaning and
  // keys once.
  const payload = {
    ...{ ...days, houseId: room.id, contractId: contract.id, price: 300_000, deposit: 50_000 },
    ...{ periodMonth: 1, settlementDay: 1, settlementMonth: 1, signEmpId: employee.empId, signTime: store.now() },
    perfectInfo: { name: '沈佳宜', phone: '13612345678', idNo: '' },
    otherFeeList: [
      { ...days, feeSubjectId: broadband, periodMonth: 1, feeAmount: 10_000 },
      { ...days, feeSubjectId: cleaning, periodMonth: PayCycle.once, feeAmount: 8000 },
      { ...days, feeSubjectId: keys, periodMonth: PayCycle.once, feeAmount: 2000 },
    ],
  } as CheckInPayload
  const stay = store.checkIns.get((await administrator(addCheckIn, payload)).data!.id)!
  const owed = () => owedBy(store, [stay.id, contract.id], [stay.customerId, contract.customerId])
  return { store, administrator, room, contract, employee, stay, owed }
}

it('settles with those who leave with their contract, and takes that back with the quit', async () => {
  const { store, contract, employee, stay, owed } = await startStaying()
  // With everything paid, what `owed` shows after the quit is made by the settlement alone.
  for (const billId of stay.plannedBillIds) collectBill(store, { billId, empId: employee.empId })
  const quit = {
    id: contract.id,
    terminateType: QuitType.normal,
    quiteDate: '2040-03-31',
    renterPayMethodType: Handling.bill,
  }
  // The same quit is carried out twice, as when it is edited; the second run has to replace the
  // first one's bills and not add to them.
  for (const _time of [1, 2]) {
    carryOut(store, employee, leaverOf(store, 'tenantContract', contract.id), quit)
    // Negative is money to be given back. Leaving a month early, the occupant gets the deposit of
    // 50,000 and April's 7000, the company April's 3000 and the 2000 for the keys. The cleaning
    // fee was charged once and stays paid.
    expect(owed()).toEqual([-50_000 - 7000, -3000 - 2000])
  }
  takeBack(store, store.endings.get(contract.id)!, employee.empId)
  // The bills collected before stand as paid again, so neither side owes or is owed anything.
  expect([stay.ended, owed()]).toEqual([undefined, [0, 0]])
})

it("bills the lessee for its share of a stay's fees, once, and settles with it at the check-out", async () => {
  const { store, room, contract, employee, stay, owed } = await startStaying()
  // The occupant owes 68,000: the deposit, two months of broadband at 7000 and half of the
  // cleaning. The company owes 12,000: two months at 3000, the other half and the keys. The rent
  // of 300,000 is in neither sum.
  expect(owed()).toEqual([50_000 + 2 * 7000 + 4000, 2 * 3000 + 4000 + 2000])
  // The 1,000,000 would cover the whole plan, so a lessee's part that stays unmarked was left out
  // on purpose and not for want of money.
  const carried = paidFrom(1_000_000, planStay(store, stay)).filter(isOfLessee)
  expect(JSON.stringify(carried)).not.toContain('isCarryOver')

  // Only the company pays, so its later sums show what is new, while the occupant's still hold
  // everything.
  for (const billId of stay.plannedBillIds)
    if (store.bills.get(billId)!.customerId === contract.customerId)
      collectBill(store, { billId, empId: employee.empId })
  // May adds 7000 to the occupant's sum, which makes 75,000. The company has paid for March and
  // April and owes only May's 3000.
  extendStay({ store, me: { employee } } as Parameters<typeof extendStay>[0], stay, day('2040-05-31'))
  expect(owed()).toEqual([50_000 + 3 * 7000 + 4000, 3000])
  // Billing a stay again must change nothing: shares that are billed already may not be billed a
  // second time.
  billStay(store, stay, employee.empId)
  expect(owed()).toEqual([50_000 + 3 * 7000 + 4000, 3000])

  const leaver = leaverOf(store, 'checkIn', stay.id)
  const quit = { id: stay.id, terminateType: QuitType.normal, quiteDate: '2040-03-31' } as const
  // Lines that belong to a meter are left out, so that the sums below hold only the stay's own
  // fees.
  const billDetails = settlementLines(store, leaver, quit).filter(line => !line.belongingMeterId)
  carryOut(store, employee, leaver, { ...quit, billDetails, renterPayMethodType: Handling.bill })
  // The occupant has paid nothing and still owes March's 7000 and 4000 for cleaning; the deposit
  // is no longer asked for. The company gets April's 3000 and the 2000 for the keys back, and
  // May's unpaid bill is gone.
  expect(owed()).toEqual([7000 + 4000, -3000 - 2000])
  // The same 5000 due to the company has to turn up in its own contract's settlement, under a
  // comment that names the occupant's check-out.
  const ofContract = balanceLines(store, leaverOf(store, 'tenantContract', contract.id), day('2040-12-31'))
  expect(netOf(ofContract.filter(line => line.comment?.startsWith('入住人退房结算')))).toBe(-3000 - 2000)

  for (const [feeBearer, bearer] of [
    [FeeBearer.occupant, Bearer.occupant],
    [FeeBearer.tenant, Bearer.tenant],
  ] as const) {
    // The check-out above has ended the stay; it counts as lived in again, since who bears the
    // fees is asked for a room with an occupant.
    stay.ended = undefined
    contract.details.feeBearer = feeBearer
    expect(usualBearer(store, room.id)).toBe(bearer)
  }
})

// Under a framework contract the sides move up by one: `BearerSide.occupant` is the tenant of the
// single contract and `BearerSide.tenant` the framework's company. `billed` lists the tenant's sum
// and then the company's.
it.each([
  ['the tenant', BearerSide.occupant, [10_000, 0]],
  ["the framework contract's company", BearerSide.tenant, [0, 10_000]],
])('bills a meter to %s, and gives its balance back to the same', async (_, smartDeviceFeeBearer, billed) => {
  const { store, administrator } = await startWithStaff()
  const framework = store.tenantContracts.all().find(({ modelType }) => modelType === ContractModel.framework)!
  // Takes a prepaid electricity meter whose contract has no occupants below it, and no money under
  // way that could hold up the quit.
  const meter = store.meters.all().find(({ roomId, water, paymentMode, isFaulty }) => {
    const contract = currentContract(store, roomId)
    return (
      !water &&
      !isFaulty &&
      paymentMode === PaymentMode.prepaid &&
      contract &&
      !takesOccupants(store, contract) &&
      !moneyUnderWay(store, contract.id)
    )
  })!
  const contract = currentContract(store, meter.roomId)!
  contract.details.frameworkId = framework.id
  Object.assign(framework.details, { feeBearer: FeeBearer.custom, contractFeeBearerDetail: { smartDeviceFeeBearer } })
  // Both contracts start without open bills, so that `owed` shows the recharge and nothing else.
  for (const { id } of [contract, framework]) dropOpenBills(store, id)
  const owed = () => owedBy(store, [contract.id, framework.id], [contract.customerId, framework.customerId])

  meter.balance = 0
  // The payer is the same in both rows, so only the framework's terms can send the bill to the
  // company.
  const payer = { bizType: Bearer.tenant, payerName: '', payerPhone: '13700000000' }
  await administrator(rechargeMeter.electric, {
    ...{ electricMeterId: meter.id, chargeType: 1, feeAmount: 100, isGenBill: 1, comment: '' },
    electricFeeBill: plainBillSet([{ ...payer, feeList: feeLines(meter, meter, 125, 10_000) }]),
  })
  expect(owed()).toEqual(billed)

  const quit = { id: contract.id, terminateType: QuitType.normal, quiteDate: formatDate(store.now()) } as const
  const { detailList } = (await administrator(getQuitFeeList, quit)).data!
  const billDetails = detailList.filter(line => line.belongingMeterId === meter.id || line.comment === '电费：未结清')
  // Two lines are expected, the meter's balance and the unpaid recharge, and both have to name the
  // same side. In the first row `billed[0]` is 10,000, so neither is the company's; in the second
  // it is 0, so both are.
  expect(billDetails.map(line => line.feeBearer === FeeBearer.tenant)).toEqual([!billed[0], !billed[0]])
  expect(
    (await administrator(saveQuit, { ...quit, billDetails, renterPayMethodType: Handling.bill })).data,
  ).toMatchObject({ auditFlag: 0 })
  // The unpaid 10,000 and the 10,000 still on the meter cancel out, which works only if both fall
  // to the same customer.
  expect(owed()).toEqual([0, 0])
})

it('leaves a stay the very bills that it had when its check-out is undone', async () => {
  const { store, administrator, employee, stay } = await startStaying()
  // Ids are compared as well as sums, so bills made anew with equal amounts would not pass.
  const standing = () => store.bills.by('source', stay.id).map(bill => [bill.id, stateOf(store, bill).outstanding])
  // A coupon is not part of the stay's terms. If the undoing planned the bills again instead of
  // restoring them, this 1000 would be lost.
  store.bills.get(stay.plannedBillIds[1])!.lines[0]!.coupon = 1000
  const before = standing()
  const quit = {
    id: stay.id,
    terminateType: QuitType.normal,
    quiteDate: '2040-03-31',
    renterPayMethodType: Handling.bill,
  }
  carryOut(store, employee, leaverOf(store, 'checkIn', stay.id), quit)
  await administrator(undoCheckOut, { id: stay.id })
  expect([stay.ended, standing()]).toEqual([undefined, before])
})

// `refunds` holds the occupant's money and then the company's, in hundredths: 12.34 on the meter
// is 1234. A contract without a `feeBearer` counts like one where the company pays.
it.each([
  ['the occupant', FeeBearer.occupant, [1234, 0]],
  ['the company', FeeBearer.tenant, [0, 1234]],
  ['the company, where the contract says nothing', undefined, [0, 1234]],
])('gives a room’s balance back to %s, whichever of the two ends', async (_, feeBearer, refunds) => {
  const { store, room, contract, employee, stay } = await startStaying()
  contract.details.feeBearer = feeBearer
  // Empties all other meters, so that the one set up below is the only source of a refund.
  for (const meter of store.meters.all()) Object.assign(meter, { balance: 0, roomBalances: undefined })
  const meter = Object.assign(mainMeterIn(store, room.id)!, {
    paymentMode: PaymentMode.prepaid,
    balance: 12.34,
    holderIds: { [room.id]: [stay.id, contract.id] },
  })
  // The stay and the contract each end in turn on the same records; the second round relies on
  // `takeBack` having restored the first.
  for (const leaver of [leaverOf(store, 'checkIn', stay.id), leaverOf(store, 'tenantContract', contract.id)]) {
    const quit = {
      id: leaver.id,
      terminateType: QuitType.normal,
      quiteDate: '2040-03-31',
      renterPayMethodType: Handling.bill,
    }
    const ending = carryOut(store, employee, leaver, { ...quit, billDetails: settlementLines(store, leaver, quit) })
    // Looks through all bills of the ending and not only the leaver's own, since the money may go
    // to the other party. Without a line for this meter the result is 0.
    const refundOf = ({ customerId }: { customerId: string }) => {
      const lines = billsOfEnding(store, leaver.id).flatMap(bill => (bill.customerId === customerId ? bill.lines : []))
      return lines.find(line => line.comment?.includes(meter.name) && line.subjectName === '电费')?.money ?? 0
    }
    expect([meter.balance, [stay, contract].map(refundOf)]).toEqual([0, refunds])
    takeBack(store, ending, employee.empId)
    // Taking the ending back puts the balance on the meter again, or it would be given back and
    // lost at once.
    expect(meter.balance).toBe(12.34)
  }
})

// Positive is the company's money, negative its debt: 12.34 units read since 0 at a price of 1
// make -1234.
it.each([
  ['has paid ahead on', { paymentMode: PaymentMode.prepaid, balance: 12.34 }, 1234],
  ['owes for', { paymentMode: PaymentMode.postpaid, balance: 0, unitPrice: 1, lastRead: { value: 0, time: 0 } }, -1234],
])('keeps what a company %s a meter for which its occupant pays from now on', async (_, state, money) => {
  const { store, room, contract } = await startStaying()
  contract.details.feeBearer = FeeBearer.occupant
  // Until now the contract alone held the meter, so what is on it belongs to the company and not
  // to the occupant who pays next.
  const holderIds = { [room.id]: [contract.id] }
  const meter = Object.assign(mainMeterIn(store, room.id)!, { extraFees: [], reading: 12.34, holderIds, ...state })
  openMeter(store, meter)
  // The new payer starts from zero; what was there before is kept for the company's settlement.
  expect(meter.balance).toBe(0)
  // The kept sum must not depend on the meter, which is no longer bound to the room when the
  // company leaves.
  unbindMeter(store, meter)
  const owed = balancesOf(store, leaverOf(store, 'tenantContract', contract.id))
  expect(owed.find(({ comment }) => comment.startsWith(meter.name))?.money).toBe(money)
})

it('charges an occupant once for power used on credit, though their company’s quit is edited without the meter', async () => {
  const { store, room, contract, employee, stay } = await startStaying()
  contract.details.feeBearer = FeeBearer.occupant
  const state = { paymentMode: PaymentMode.postpaid, unitPrice: 1, extraFees: [], reading: 12.34 }
  const meter = Object.assign(mainMeterIn(store, room.id)!, state, { lastRead: { value: 0, time: 0 } })
  meter.holderIds = { [room.id]: [stay.id] }
  const quit = {
    ...{ id: contract.id, terminateType: QuitType.normal, quiteDate: '2040-03-31' },
    renterPayMethodType: Handling.bill,
  }
  // Carries the quit out anew and returns only the money of meter lines, so each call shows what
  // an edited quit charges.
  const settled = () => {
    carryOut(store, employee, leaverOf(store, 'tenantContract', contract.id), quit)
    return billsOfEnding(store, contract.id).flatMap(({ lines }) =>
      lines.flatMap(one => (one.isOfMeter ? one.money : [])),
    )
  }
  const before = settled()
  expect(before).toContain(1234)
  // From here on the meter can't be read for this room, so the charge has to come from what the
  // earlier settlement left.
  unbindMeter(store, meter)
  // Two more rounds show that the charge neither vanishes nor piles up. Both sides are sorted, as
  // the order of the bills doesn't matter.
  for (const _time of [1, 2]) expect(settled().toSorted()).toEqual(before.toSorted())
})

it('gives what was on a meter back to one of two flatmates, though their company’s quit is edited without the meter', async () => {
  const { store, room, contract, employee, stay } = await startStaying()
  contract.details.feeBearer = FeeBearer.occupant
  // The flatmate is a deep copy, so that ending one stay can't change nested data of the other,
  // and has no planned bills of its own.
  const { id } = store.checkIns.add({ ...structuredClone(stay), id: 'flatmate', plannedBillIds: [] })
  const state = { paymentMode: PaymentMode.prepaid, balance: 50, roomBalances: undefined }
  const meter = Object.assign(mainMeterIn(store, room.id)!, state, { holderIds: { [room.id]: [id, stay.id] } })
  const quit = {
    ...{ id: contract.id, terminateType: QuitType.normal, quiteDate: '2040-03-31' },
    renterPayMethodType: Handling.bill,
  }
  const settle = () => carryOut(store, employee, leaverOf(store, 'tenantContract', contract.id), quit)
  settle()
  unbindMeter(store, meter)
  settle()
  const bills = billsOfEnding(store, contract.id).filter(({ sourceId }) => [id, stay.id].includes(sourceId))
  // Just one line of 5000 for the balance of 50: not one for each flatmate, nor another for the
  // second settlement.
  expect(bills.flatMap(({ lines }) => lines.flatMap(one => (one.isOfMeter ? one.money : [])))).toEqual([5000])
})
