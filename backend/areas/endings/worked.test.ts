// @vitest-environment node
import { afterEach, expect, it, vi } from 'vitest'
import { FreePosition } from '@/areas/billPlan/codes'
import { signed } from '@/areas/bills/rules/amounts'
import { getCheckOutFeeList, getQuitFeeList, saveCheckOut, saveQuit } from '@/areas/endings/api'
import { Handling, QuitType } from '@/areas/endings/codes'
import { viewCheckIn } from '@/areas/checkIns/api'
import { usualFields } from '@/areas/checkIns/rules/fields'
import { carriedFees, carriedOver, newForm, type CheckInForm } from '@/areas/checkIns/rules/form'
import { toFeePreview, toPayload } from '@/areas/checkIns/rules/payload'
import { fromStayLine, toCheckOut } from '@/areas/endings/rules/checkOut'
import { FeeBearer, PayCycle, WHOLE_SHARE } from '@/areas/fees/codes'
import { PaymentMode } from '@/areas/meters/codes'
import {
  changeCheckInRoom,
  houseCheckInChangeRoomCalView,
  moveEndpoints,
  type StayMoveRequest,
} from '@/areas/moves/api'
import { moveKinds } from '@/areas/moves/codes'
import { ofNewRenter } from '@/areas/moves/rules/successor'
import { CustomerType } from '@/areas/people/codes'
import { listHousesByIds } from '@/areas/tenantContracts/api/houses'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { frameworkShare } from '@/areas/tenantContracts/rules/framework'
import { parseDate } from '@/core/date'
import { HOUR } from '../../clock'
import type { Store } from '../../store'
import { sampleEmployee } from '../approvals/seed'
import { startWithStaff } from '../approvals/testSetup'
import { feeSubjects, planBills } from '../billPlan/generator'
import { collectBill, dropOpenBills, rentSubject, stateOf } from '../bills/bills'
import { checkIn } from '../checkIns/actions'
import { billStay } from '../checkIns/billing'
import { bookRecharge } from '../meters/recharges'
import { mainMeterIn } from '../meters/state'
import { contextOf, moveRequest } from '../moves/seed'
import { addCustomer } from '../people/customers'
import { vacantRooms } from '../houses/testRooms'
import { signTenantContract } from '../tenantContracts/actions'
import type { TenantContract } from '../tenantContracts/model'
import { empId, tenantId } from '../tenantContracts/testSetup'

// Worked out by hand. Everybody leaves on 15 March, the 15th of 31 days.

const TODAY = '2027-03-15'
/**
 * Milliseconds at the start of the day as parseDate reads it; the actions take these, while the
 * forms take the text of the date.
 */
const time = (day: string) => parseDate(day)!.getTime()
const broadband = feeSubjects.find(({ name }) => name === '宽带费')!.id
afterEach(() => void vi.useRealTimers())

/** What a party owes by the settlements, fee by fee; negative: what it gets back. Nobody owes anything else any more. */
function settledWith(store: Store, customerId: string, sourceIds: string[]) {
  // Amounts are added up by the name of the fee, so one fee spread over several bills gives one
  // figure. Closed bills and lines with nothing open are skipped, which is why a settled fee is
  // missing from the result instead of being 0. Dividing by 100 turns fen into yuan.
  const owed: Record<string, number> = {}
  for (const bill of sourceIds.flatMap(id => store.bills.by('source', id)))
    for (const { line, open } of bill.customerId === customerId ? stateOf(store, bill).lines : [])
      if (open && !bill.closed)
        owed[line.subjectName] = (owed[line.subjectName] ?? 0) + signed(line.direction, open) / 100
  return owed
}

async function startOnTheFifteenth() {
  // Only Date is faked, so real timers still run and the awaited calls can finish. It is set
  // before the backend starts, so that whatever is created there already sees ten o'clock on 15
  // March.
  vi.useFakeTimers({ toFake: ['Date'], now: time(TODAY) + 10 * HOUR })
  const backend = await startWithStaff()
  const { store } = backend
  // The main meter must be prepaid, as recharge books money on it and the tests expect that money
  // back.
  const room = vacantRooms(store).find(({ id }) => mainMeterIn(store, id)?.paymentMode === PaymentMode.prepaid)!

  /** From 1 March at 3,100 a month, the first five days free. The deposit is paid, and 500 of the first rent. */
  function lease(customerId: string, framework?: TenantContract): TenantContract {
    const terms = { beginTime: '2027-03-01', endTime: '2028-02-29', price: 310_000, deposit: 310_000, periodMonth: 1 }
    // The five free days lie within the term, so the first rent covers 26 of March's 31 days at
    // 100 each: 2,600.
    const free = { freeYear: 0, freeMonth: 0, freeDays: 5, freePeriodPosition: FreePosition.inside }
    // Without a framework there is no shareOf, and the tenant is billed for everything. The
    // function reads framework.details while the bills are planned, so the shares must be set
    // before lease is called.
    const shareOf = framework && { frameworkShare: (...of: Shared) => frameworkShare(framework.details, ...of) }
    const contract = signTenantContract(store, {
      ...{ tenantId, customerId, roomIds: [room.id], signEmpId: empId, begin: time(terms.beginTime) },
      ...{ price: terms.price, deposit: terms.deposit, periodMonth: 1, end: time(terms.endTime) },
      details: { ...free, frameworkId: framework?.id },
      plan: { billInfos: planBills({ ...terms, ...free }, shareOf) },
    })
    // Relies on the order of the plan: the deposit first, then the first rent. Only 500 of the
    // rent is collected, which leaves the bill partly open for the settlement to deal with.
    const [deposit, rent] = contract.plannedBillIds
    collectBill(store, { billId: deposit!, empId })
    collectBill(store, { billId: rent!, money: 50_000, empId })
    return contract
  }
  const customer = (name: string, more = {}) => addCustomer(store, { tenantId, name, phone: '13612345678', ...more }).id
  // The amount is in yuan here, unlike the fen used for rents and deposits: it comes back as 电费
  // -50 once settledWith has divided by 100.
  const recharge = () =>
    bookRecharge(store, mainMeterIn(store, room.id)!, { feeAmount: 50, comment: '', subHouseList: undefined }, '')
  return { ...backend, room, lease, customer, recharge }
}
type Shared = [line: Parameters<typeof frameworkShare>[1], months: number]

/**
 * A company lets its employee live in the room for 1,550 a month and a deposit of 500, and bears 30% of the broadband's 62.
 * The employee has paid the deposit and 400 of the first rent.
 */
async function startWithCompany(feeBearer?: FeeBearer) {
  const { lease, customer, ...backend } = await startOnTheFifteenth()
  const { store, room, recharge } = backend
  const contract = lease(
    customer('青山设计', { type: CustomerType.enterprise, managerName: '顾北', managerPhone: '13612345679' }),
  )
  contract.details.feeBearer = feeBearer
  // The employee bears the rent of the stay in full and 7000, that is 70%, of the broadband. The
  // remaining 30% falls to the company.
  contract.occupantShares = { [rentSubject.id]: WHOLE_SHARE, [broadband]: 7000 }
  const stay = checkIn(store, {
    ...{ tenantId, roomId: room.id, contractId: contract.id, signEmpId: empId, customerId: customer('沈佳宜') },
    ...{ begin: contract.begin, end: contract.end, price: 155_000, deposit: 50_000, settlementDay: 1 },
    otherFeeList: [{ feeSubjectId: broadband, periodMonth: 1, feeAmount: 6200, bearPercent: 7000 }],
  })
  // The bills have to exist before they can be collected by their place in plannedBillIds: the
  // deposit of 500 first, then the rent, of which 400 is paid.
  billStay(store, stay, empId)
  collectBill(store, { billId: stay.plannedBillIds[0]!, empId })
  collectBill(store, { billId: stay.plannedBillIds[1]!, money: 40_000, empId })
  recharge()
  return { ...backend, contract, stay }
}

/**
 * The fields that a quit and a check-out have in common; each test adds its own billDetails.
 */
const quitOf = (id: string) => ({ id, quiteDate: TODAY, terminateType: QuitType.normal })

// 2,600 for 26 paid days, of which ten were used, less 500. Half of them would be wrong, and so would 15 of 31.
const ofCompany = { 房屋押金: -3100, 租金: 1000 - 500, 电费: -50, 宽带费: 9 }
/**
 * The rent of 1,550 is 50 a day, so 15 days cost 750, less the 400 paid. The broadband is 2 a day,
 * 30 for 15 days: 21 for the employee at 70%, and 9 for the company.
 */
const ofEmployee = { 房屋押金: -500, 租金: 750 - 400, 宽带费: 21 }

it('settles the quit of a company, and with its employee', async () => {
  const { store, administrator, contract, stay } = await startWithCompany()
  const quit = quitOf(contract.id)
  // The fee list worked out by the backend is saved unchanged, so the test covers both the
  // calculation and the bills that result from it.
  const billDetails = (await administrator(getQuitFeeList, quit)).data!.detailList
  await administrator(saveQuit, { ...quit, billDetails, renterPayMethodType: Handling.bill })
  // Both parties are checked against the bills of both sources, because quitting the contract
  // settles the employee's stay as well.
  const parties = [contract, stay].map(({ customerId }) => settledWith(store, customerId, [contract.id, stay.id]))
  expect(parties).toEqual([ofCompany, ofEmployee])
})

it('settles the check-out of an employee, who pays for the meters', async () => {
  const { store, administrator, contract, stay } = await startWithCompany(FeeBearer.occupant)
  // This endpoint takes the date in milliseconds, whereas the saved request keeps the text from
  // quitOf.
  const { detailList } = (await administrator(getCheckOutFeeList, { id: stay.id, quiteDate: time(TODAY) })).data!
  const billDetails = detailList.map(fromStayLine)
  await administrator(saveCheckOut, toCheckOut({ ...quitOf(stay.id), billDetails, renterPayMethodType: Handling.bill }))
  // With the occupant bearing the meters, the 50 left on the meter goes to the employee and no
  // longer to the company.
  expect(settledWith(store, stay.customerId, [stay.id])).toEqual({ ...ofEmployee, 电费: -50 })
  // The company's contract goes on, yet its share of the broadband up to the 15th falls due: 30%
  // of 30 is 9 yuan, or 900 fen.
  const lessees = store.bills.by('source', contract.id).find(({ cause }) => cause?.kind === 'quit')!
  expect(stateOf(store, lessees).outstanding).toBe(900)
})

it.each(['change', 'sublet'] as const)('carries the refund of a %s into the next contract', async kind => {
  const { store, administrator, room, contract, stay } = await startWithCompany()
  // The target room belongs to the same department as the old one.
  const to = vacantRooms(store).find(({ home }) => home.deptId === room.home.deptId)!
  const houses = (await administrator(listHousesByIds, { houseIdList: [to.id], current: 1, size: 1 })).data!.records
  // A change keeps the renter and replaces the room; a sublet keeps the room and names a new
  // renter. The sums expected below are the same for both.
  const changes = kind === 'change' ? { houses } : ofNewRenter({ newRenterName: '顾南', newRenterPhone: '13612340000' })
  const request = moveRequest(contextOf(store, sampleEmployee(store, 'administrator')), kind, contract, changes)
  const { data, msg } = await administrator(moveEndpoints[kind].save, request)
  // Checked before data is used, so that a refused request fails with its message and not on a
  // missing id.
  expect(msg).toBe('操作成功')
  const next = store.tenantContracts.get(data!.id)!
  const parties = [contract, stay].map(({ customerId }) => settledWith(store, customerId, [contract.id, stay.id]))
  // Deposit, rent and electricity have left the company's old account for the next contract. Its 9
  // for broadband stays behind, and the employee is settled as in a plain quit.
  expect(parties).toEqual([{ 宽带费: 9 }, ofEmployee])
  const carried = store.bills.by('source', next.id).map(bill => stateOf(store, bill).occurred)
  // The deposit of 3,100, less the 500 of rent still owed, plus the 50 from the meter: 2,650 yuan,
  // or 265,000 fen, spread over the bills of the next contract.
  expect(carried.reduce((sum, money) => sum + money, 0)).toBe(100 * (3100 - 500 + 50))
})

it('settles with a tenant and the company that bears 40% of the rent', async () => {
  const { store, administrator, lease, customer, recharge } = await startOnTheFifteenth()
  const framework = store.tenantContracts.all().find(({ modelType }) => modelType === ContractModel.framework)!
  // Clears what the framework contract owed before, so that settledWith finds only the share that
  // comes from this tenant.
  dropOpenBills(store, framework.id)
  const feeSubjectBearerDetailList = [{ feeSubjectId: rentSubject.id, tenantFeePercent: 4000 }]
  // Must come before lease, which splits the planned bills by these details. 4000 stands for 40%.
  Object.assign(framework.details, {
    feeBearer: FeeBearer.custom,
    contractFeeBearerDetail: { feeSubjectBearerDetailList },
  })
  const contract = lease(customer('沈佳宜'), framework)
  recharge()
  const quit = quitOf(contract.id)
  const billDetails = (await administrator(getQuitFeeList, quit)).data!.detailList
  await administrator(saveQuit, { ...quit, billDetails, renterPayMethodType: Handling.bill })
  const parties = [contract, framework].map(one => settledWith(store, one.customerId, [contract.id, framework.id]))
  // Ten paid days at 100 make 1,000 of rent: 600 for the tenant, less the 500 already paid, and
  // 400 for the company. Deposit and meter concern the tenant alone.
  expect(parties).toEqual([{ 房屋押金: -3100, 租金: 600 - 500, 电费: -50 }, { 租金: 400 }])
})

/**
 * A lodger moves to a room at 3,410 a month on the 16th. Until now: 3,100, a deposit of 500 for the room and one of 100 for
 * the door, 62 for broadband, 93 for cleaning until the 24th, and 200 once. All of it is paid.
 */
it('moves a lodger with the fees that go on, and charges none twice', async () => {
  const { store, administrator, room, customer } = await startOnTheFifteenth()
  const subject = (name: string) => feeSubjects.find(one => one.name === name)!
  // Unless `more` says otherwise, a fee begins and ends on 1 March and is borne in full.
  const fee = (name: string, feeAmount: number, periodMonth: number, more = {}) => ({
    ...{ feeSubjectId: subject(name).id, feeSubjectName: name, feeAmount, periodMonth },
    ...{ beginTime: time('2027-03-01'), endTime: time('2027-03-01'), bearPercent: WHOLE_SHARE, ...more },
  })
  const left = checkIn(store, {
    ...{ tenantId, roomId: room.id, signEmpId: empId, customerId: customer('沈佳宜') },
    ...{ begin: time('2027-03-01'), price: 310_000, deposit: 50_000, settlementDay: 1, settlementMonth: 1 },
    otherFeeList: [
      fee('宽带费', 6200, 1),
      fee('保洁费', 9300, 1, { endTime: time('2027-03-24') }),
      fee('服务费', 20_000, PayCycle.once),
      fee('门卡押金', 10_000, PayCycle.once),
    ],
  })
  billStay(store, left, empId)
  // Everything is paid, so each figure of the old stay below is a pure refund.
  for (const billId of left.plannedBillIds) collectBill(store, { billId, empId })

  const record = (await administrator(viewCheckIn, { id: left.id })).data!
  const to = vacantRooms(store).find(({ id }) => id !== room.id)!
  const begin = '2027-03-16'
  // Later spreads win: the defaults of a new form, then what the old record passes on, then what
  // the move changes. The fees are set last, as carriedFees must cut them to the new begin.
  const form = {
    ...newForm(usualFields(), begin, { empId, name: '' }),
    ...carriedOver(record, usualFields()),
    ...{ house: { houseId: to.id, housePid: to.id, fullAddress: '' }, price: 341_000, prePayDays: 0 },
    otherFeeList: carriedFees(record, begin, fee => fee.feeSubjectId === subject('门卡押金').id),
  }
  const addInfo = toPayload(form as CheckInForm, TODAY)
  const quit = { id: left.id, quiteDate: time(TODAY) }
  // The save at the end needs results from two earlier calls: the fees to refund for the old stay,
  // and the fees of the new one, which the preview calculates from them and addInfo.
  const quitFeeInfoList = (await administrator(getCheckOutFeeList, quit)).data!.detailList
  const preview = { ...toFeePreview(addInfo), quitFeeInfoList, isBreakDeduct: 0 } as const
  const { feeInfoList } = (await administrator(houseCheckInChangeRoomCalView, preview)).data!
  const billDetails = quitFeeInfoList.map(fromStayLine)
  const { msg, data } = await administrator(changeCheckInRoom, {
    addInfo: { ...addInfo, billFeeList: feeInfoList },
    quitInfo: {
      ...toCheckOut({ ...quitOf(left.id), billDetails }),
      terminateBizType: moveKinds.change.terminateBizType,
      totalMoney: 225_900,
    },
    payInfo: {},
  } as StayMoveRequest)
  expect(msg).toBe('操作成功')
  // The customer is the same on both sides, so each stay is looked up by its own id. From the
  // 16th, 16 days remain: 1,600 comes back at 100 a day and 1,760 is due at 110. Broadband is 2 a
  // day, so 32. Cleaning is 3 a day for the nine days until the 24th, so 27. The single 服务费
  // appears on neither side: it is not refunded and not charged again.
  expect([left.id, data!.id].map(id => settledWith(store, left.customerId, [id]))).toEqual([
    { 房屋押金: -500, 门卡押金: -100, 租金: -1600, 宽带费: -32, 保洁费: -27 },
    { 房屋押金: 500, 门卡押金: 100, 租金: 1760, 宽带费: 32, 保洁费: 27 },
  ])
})
