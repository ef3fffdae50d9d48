// @vitest-environment node
import { expect, it } from 'vitest'
import { AuditStatus } from '@/areas/approvals/codes'
import { billsOf, carriedOf, isCovered, planToScreen, planToWire } from '@/areas/billPlan/rules/plan'
import { editBillFlow, voidBillFlow } from '@/areas/bills/api/flows'
import { sumOf } from '@/areas/bills/rules/amounts'
import { CouponKind, CouponMethod } from '@/areas/coupons/codes'
import { quitLineRights } from '@/areas/endings/rules/decisions'
import { RoomStatus } from '@/areas/houses/codes'
import { getRefusedChange, moveEndpoints, type MoveRequest } from '@/areas/moves/api'
import { ofNewRenter } from '@/areas/moves/rules/successor'
import { voidTenantContract } from '@/areas/tenantContracts/api/contracts'
import { listHousesByIds } from '@/areas/tenantContracts/api/houses'
import { ContractModel, SigningKind } from '@/areas/tenantContracts/codes'
import { FRAMEWORK_TIP } from '@/areas/tenantContracts/rules/operations'
import { formatDate, daysBetween } from '@/core/date'
import { preHandleRoomChangeApply } from '@/areas/afterRent/api/applications'
import { ApplyStatus } from '@/areas/afterRent/codes'
import { asGoneThrough } from '@/areas/billPlan/rules/goneThrough'
import { addDays, addMonths, today } from '../../clock'
import { configure, off } from '../../core/companySettings'
import { playApproval, sampleEmployee } from '../approvals/seed'
import { approvalOf } from '../approvals/state'
import { startWithStaff } from '../approvals/testSetup'
import { collectBill, methodByTag, stateOf } from '../bills/bills'
import { paymentView } from '../bills/payment'
import { amountsOf } from '../bills/state'
import { checkIn } from '../checkIns/actions'
import { grantCoupon } from '../coupons/actions'
import { billsOfEnding } from '../endings/state'
import { isLettable } from '../houses/rooms'
import { emptyBefore } from '../houses/testRooms'
import { lockOf } from '../houses/roomLock'
import { statusOf } from '../houses/state'
import { addCustomer } from '../people/customers'
import { residentsOf, signTenantContract } from '../tenantContracts/actions'
import { holdersOf } from '../tenantContracts/holders'
import { empId, tenantId } from '../tenantContracts/testSetup'
import { contextOf, moveRequest } from './seed'
import { flowsOn } from './undoing'

const { change, sublet } = moveEndpoints

/** A lease at 3,000 a month with deposit and first quarter paid, on its 15th day, and a vacant room to move to. */
async function startMoving() {
  // The lease begins 14 days ago, so today counts as day 15. Everything that a test compares later
  // is read afresh through the returned functions, because a move changes the same store.
  const backend = await startWithStaff()
  const { store, administrator } = backend
  const from = store.houses.rooms.get('h1')!
  const targets = store.applications.all().flatMap(({ targetRoomId }) => store.houses.rooms.get(targetRoomId) ?? [])
  // Department d112 is passed over because the area configures it differently for the end date of
  // a contract, which would make these cases depend on that exception.
  const to = targets.find(room => room !== from && room.home.deptId !== 'd112')!
  // Without meter balances the settlement comes down to rent and deposit, which the sums below
  // rely on.
  for (const meter of store.meters.by('room', from.id)) meter.balance = 0
  const begin = addDays(today(store), -14)
  emptyBefore(store, [from.id], begin)
  const old = signTenantContract(store, {
    ...{ tenantId, begin, roomIds: [from.id], price: 300_000, periodMonth: 3, signEmpId: empId },
    customerId: addCustomer(store, { tenantId, name: '沈佳宜', phone: '13612345678' }).id,
    end: addDays(addMonths(begin, 12), -1),
  })
  // Only the first planned bill is paid: three months at 300,000 plus the deposit of 300,000, in
  // cents, make the 1,200,000 that the carry-over test has to account for.
  collectBill(store, { billId: old.plannedBillIds[0]!, empId })
  from.home.maintainerId = sampleEmployee(store, 'agent').empId
  const context = contextOf(store, sampleEmployee(store, 'administrator'))
  const houses = (await administrator(listHousesByIds, { houseIdList: [to.id], current: 1, size: 1 })).data!.records
  const billsUnder = (id: string) => store.bills.by('source', id)
  // `used` is the rent for the 15 days lived in, as a share of the first quarter. In a quarter of
  // 92 days that is 900,000 × 15 / 92, rounded to 146,739.
  return {
    ...{ ...backend, old, context, billsUnder },
    used: Math.round((900_000 * 15) / daysBetween(begin, addMonths(begin, 3))),
    // The deposit follows the price unless `more` sets another, since `more` is spread last.
    changeTo: (price: number, more = {}) =>
      moveRequest(context, 'change', old, { houses, price, deposit: price, ...more }),
    rooms: () => [from, to].map(room => statusOf(store, room)),
    // A fingerprint of the old contract: how it ended, how many live there and what each bill
    // still has open. Tests take it before and after to prove that nothing, or everything, was
    // undone.
    standing: () => [
      old.ended,
      residentsOf(store, old).length,
      billsUnder(old.id).map(one => stateOf(store, one).outstanding),
    ],
  }
}

/**
 * Changes the request in place: every new bill is to be settled at once, by one payment method.
 */
const tickAll = ({ addInfo, payInfo }: MoveRequest) => {
  payInfo.paymentMethod = methodByTag('CRASH')
  for (const bill of billsOf(addInfo.billInfos)) bill.isDealWith = 1
}

// With a quarter of 92 days the refund is 1,200,000 − 146,739 = 1,053,261. Rent and deposit at
// 400,000 a month take in all of it. At 10,000 a month even a full year with its deposit stays
// near 130,000, so a part remains due to the tenant.
it.each([
  ['all of the refund', 400_000, {}, false],
  ['a part of it', 10_000, { periodMonth: 1 }, true],
])('carries %s over, and what was paid is used, carried or due back', async (_, price, more, isLeft) => {
  const { store, administrator, old, changeTo, rooms, used, billsUnder } = await startMoving()
  const { id } = (await administrator(change.save, changeTo(price, more))).data!
  const carried = sumOf(billsUnder(id), bill => stateOf(store, bill).occurred)
  // A bill that the company owes has a negative outstanding amount, hence the minus sign:
  // `dueBack` is positive when the tenant still gets money.
  const dueBack = -stateOf(store, billsOfEnding(store, old.id)[0]!).outstanding
  expect([used + carried + dueBack, dueBack > 0]).toEqual([1_200_000, isLeft])
  // Counts the money of all flows on both contracts. `flowsOn` lists a flow once even if it
  // settles several bills, and the total must still be what the tenant really paid, so carrying
  // over adds nothing.
  expect(sumOf(flowsOn(store, [...billsUnder(old.id), ...billsUnder(id)]), flow => amountsOf(flow).money)).toBe(
    1_200_000,
  )
  expect([old.ended?.how, rooms()]).toEqual(['changed', [RoomStatus.vacant, RoomStatus.let]])
})

it('voids no half of a carry-over, nor makes money of it', async () => {
  const { store, administrator, old, changeTo, billsUnder } = await startMoving()
  const { id } = (await administrator(change.save, changeTo(400_000))).data!
  const flows = flowsOn(store, [...billsOfEnding(store, old.id), ...billsUnder(id)])
  // Keeps the loop from passing on an empty or one-sided list: there has to be more than one flow
  // to try.
  expect(flows.length).toBeGreaterThan(1)
  for (const flow of flows) {
    const { msg } = await administrator(voidBillFlow, { id: flow.id, invalidReason: '记错' })
    expect(msg).toBe('结转的流水不可单独作废，请另建账单调整')
    // Giving a carried flow a real payment method would turn a mere transfer between bills into
    // money received, so the edit has to be refused as well.
    const toCash = { id: flow.id, updateType: 1, paymentMethod: methodByTag('CRASH') } as const
    expect((await administrator(editBillFlow, toCash)).msg).toBe('结转的流水不可修改途径')
  }
})

it('takes a discount off what a carry-over has left of a bill', async () => {
  const { store, administrator, changeTo, billsUnder } = await startMoving()
  // The sample coupon becomes one that takes a tenth off, and its rules and houses are cleared so
  // that they can't exclude the new room.
  const tenth = { discountMethod: CouponMethod.rate, discountValue: 900, discountType: CouponKind.rent }
  const coupon = { ...store.heldCoupons.all()[0]!, ...tenth, ruleConfig: [], houseIds: undefined, couponId: undefined }
  const { id: couponId } = grantCoupon(store, { ...coupon, phone: '13612345678', effectiveDays: 30, timeLimitType: 2 })
  const request = changeTo(400_000)
  // Looks for the bill at which the refund ran out: something was carried to it, but not enough to
  // cover it.
  const bill = billsOf(request.addInfo.billInfos).find(one => carriedOf(one) && !isCovered(one))!
  // The tenth is taken of the rest only. A bill of 1,000,000 with 400,000 carried to it gets
  // 60,000 off, not 100,000.
  const deductionAmount = Math.round((bill.totalAmount - carriedOf(bill)) / 10)
  Object.assign(bill, { isDealWith: 1, couponInfo: { couponReceiveIdList: [couponId], deductionAmount } })
  request.payInfo.paymentMethod = methodByTag('CRASH')
  const { id } = (await administrator(change.save, request)).data!
  expect(sumOf(billsUnder(id), one => stateOf(store, one).coupon)).toBe(deductionAmount)
})

// Each case pairs the expected message with a function that spoils an otherwise valid request:
// another phone number for the signer, a settlement line removed so that the refund no longer
// matches what was carried, and ticked bills without a payment method.
it.each<[string, (request: MoveRequest) => unknown]>([
  ['该用户已被加入黑名单', ({ addInfo }) => (addInfo.contractSignerForm.phone = '13900004444')],
  ['结转金额与退租费用不一致，请重新预览账单', ({ quitInfo }) => quitInfo.billDetails!.shift()],
  ['请选择支付方式', request => (tickAll(request), (request.payInfo = {}))],
])('changes neither contract when it refuses with %s', async (message, spoil) => {
  const { store, administrator, changeTo, standing, rooms } = await startMoving()
  // The sizes of both tables are included so that a contract or flow left behind by a half-done
  // save shows up too.
  const state = () => [standing(), rooms(), store.tenantContracts.size, store.billFlows.size]
  const [before, request] = [state(), changeTo(400_000)]
  spoil(request)
  // The order inside the array matters: the save is awaited first, and only then is `state()` read
  // for the second time.
  expect([(await administrator(change.save, request)).msg, state()]).toEqual([message, before])
})

it('carries over the deposit that was paid before a renewal', async () => {
  const { store, context, old } = await startMoving()
  // The renewal starts the day after the old lease ends and points to it by `contractPid`. Nothing
  // has been paid under the renewal itself, so the deposit can only be found by following that
  // link.
  const renewal = signTenantContract(store, {
    ...{ ...old, number: '', begin: addDays(old.end, 1), end: addMonths(old.end, 12), plan: { billInfos: [] } },
    details: { ...old.details, signType: SigningKind.renewal, contractPid: old.id },
  })
  // Negative because the money is owed to the tenant: exactly the deposit of 300,000 from the
  // first lease.
  expect(moveRequest(context, 'change', renewal, {}).carryOverMoney).toBe(-300_000)
})

it('undoes a room change that is rejected, with what was collected for it meanwhile', async () => {
  const { store, agent, old, changeTo, standing, rooms, billsUnder } = await startMoving()
  const before = [standing(), rooms()]
  const { id, auditFlag } = (await agent(change.save, changeTo(400_000))).data!
  // Money comes in on a new bill while the approval is still open, so the rejection has a real
  // payment to deal with and not only carried amounts.
  const flow = collectBill(store, { billId: billsUnder(id).at(-1)!.id, empId })
  // Until the approval is decided the old room can't be signed for again, which keeps the way back
  // to the old contract open.
  expect(() => signTenantContract(store, { ...old, number: '' })).toThrow('换房还在审批中')
  expect(holdersOf(store, ['h1']).renterContractIdList).toEqual([old.id])
  playApproval(store, id, AuditStatus.rejected)
  // After the rejection the new contract and its bills are gone, while the flow stays on record as
  // voided, with the reason.
  expect([auditFlag, store.tenantContracts.get(id), billsUnder(id), flow.voidReason]).toEqual([
    1,
    undefined,
    [],
    '审批驳回',
  ])
  expect([standing(), rooms()]).toEqual(before)
  // The same move can be submitted again, so the rejection left no lock or leftover record in its
  // way.
  expect((await agent(change.save, changeTo(400_000))).data?.auditFlag).toBe(1)
})

it('sublets to another tenant only, and gives the room back when that contract is voided', async () => {
  const { store, administrator, context, old, standing, billsUnder } = await startMoving()
  const before = standing()
  // Without changes the form still names the present tenant, which a sublet must refuse.
  expect((await administrator(sublet.save, moveRequest(context, 'sublet', old, {}))).msg).toBe('新租客不能与原租客相同')
  const renter = ofNewRenter({ newRenterName: '顾南', newRenterPhone: '13612340000' })
  const { id } = (await administrator(sublet.save, moveRequest(context, 'sublet', old, renter))).data!
  // A sublet takes over the room and the end date of the old contract; only the tenant changes.
  expect([old.ended?.how, store.tenantContracts.get(id)]).toMatchObject(['sublet', { roomIds: ['h1'], end: old.end }])
  await administrator(voidTenantContract, { id, invalidReason: '录错', isReductionOriginal: 1 })
  // Bills that are settled or closed have 0 outstanding and are filtered out, so the empty list
  // means that nothing is left to pay under the voided contract.
  expect([
    standing(),
    billsUnder(id)
      .map(bill => stateOf(store, bill).outstanding)
      .filter(Boolean),
  ]).toEqual([before, []])
})

it('leaves the occupants of a house that stays where they are, also when the change is rejected', async () => {
  const { store, agent, old, changeTo } = await startMoving()
  // The house that stays must be free to let, unlocked and in the same department, and must not be
  // the target of an application, because the room to move to is picked from those.
  const kept = store.houses.rooms
    .all()
    .find(
      room =>
        isLettable(room) &&
        !lockOf(store, room) &&
        room.home.deptId === old.details.deptId &&
        statusOf(store, room) === RoomStatus.vacant &&
        !store.applications.all().some(one => one.targetRoomId === room.id),
    )!
  // The list is copied first, so that removing contracts can't disturb the loop that walks over
  // them.
  for (const owners of [...store.ownerContracts.all()]) store.ownerContracts.remove(owners)
  store.tenantContracts.change(old, { roomIds: ['h1', kept.id], modelType: ContractModel.severalHouses })
  const { customerId, begin } = old
  // Read before the second check-in, so this is the one person who lives in h1.
  const [leaves] = residentsOf(store, old)
  const stays = checkIn(store, { tenantId, customerId, begin, roomId: kept.id, contractId: old.id, signEmpId: empId })
  const request = changeTo(900_000)
  // Listing the kept house in the new contract is what marks it as going on; h1 is not listed and
  // is therefore left.
  request.addInfo.houseIdList!.push(kept.id)
  const { id } = (await agent(change.save, request)).data!
  // The occupant of h1 has left, while the one in the kept house was never checked out and now
  // belongs to the new contract.
  expect([leaves!.ended?.how, stays.ended, stays.contractId]).toEqual(['left', undefined, id])
  playApproval(store, id, AuditStatus.rejected)
  expect(residentsOf(store, old)).toEqual([leaves, stays])
})

it('refuses a refund that was raised where the company allows no edits', async () => {
  const { store, administrator, changeTo } = await startMoving()
  configure(store, { decisions: { [quitLineRights.mark]: off } })
  const request = changeTo(400_000)
  request.quitInfo.billDetails![0]!.amount! += 100
  expect((await administrator(change.save, request)).msg).toContain('不支持修改')
  // The same request without the raised amount goes through, so the refusal came from the edit and
  // not from the setting as such.
  expect((await administrator(change.save, changeTo(400_000))).data?.id).toBeDefined()
})

it('holds a move to the company’s leaving days', async () => {
  const { store, administrator, changeTo } = await startMoving()
  configure(store, { fields: { 'contract.cancelByMaintainer': { quiteDate: { canBeforeCurrent: 3 } } } })
  const request = changeTo(400_000)
  // Three days back are allowed, so four days back is the first date outside the range.
  request.quitInfo.quiteDate = formatDate(addDays(today(store), -4))
  expect((await administrator(change.save, request)).msg).toContain('实际离房日期须在')
})

it('answers the tenant’s application from the menu too, and takes no online payment until it is approved', async () => {
  const { store, agent, old, changeTo, billsUnder } = await startMoving()
  // The request made below doesn't name this application. It has to be found by the contract.
  const application = store.applications.add({
    ...{ id: 'asked', tenantId, kind: 'change', contractId: old.id, roomId: 'h1' },
    ...{ status: ApplyStatus.waiting, createTime: store.now() },
  })
  const { id } = (await agent(change.save, changeTo(400_000))).data!
  expect(application).toMatchObject({ status: ApplyStatus.passed, isCarriedOut: true })
  // The bill exists already but is closed for payment, since a rejection would remove it again.
  expect(paymentView(store, billsUnder(id).at(-1)!).closed).toContain('审批中')
  playApproval(store, id, AuditStatus.rejected)
  // With the move undone the application no longer counts as carried out.
  expect(application.isCarriedOut).toBe(false)
})

it('tells before the forms open that a tenant under a framework contract can’t move', async () => {
  const { store, administrator, old } = await startMoving()
  store.applications.add({
    ...{ id: 'asked', tenantId, kind: 'change', contractId: old.id, roomId: 'h1', targetRoomId: 'h17' },
    ...{ status: ApplyStatus.passed, createTime: store.now() },
  })
  // Set on the contract only after the application has passed, so the check has to look at the
  // contract as it is now.
  old.details.frameworkId = 'framework'
  // The reason comes back as data of a successful answer, so the screen can show it before a form
  // is filled in.
  const { data } = await administrator(preHandleRoomChangeApply, { id: 'asked' })
  expect(data?.notAllowReason).toBe(FRAMEWORK_TIP)
})

it('begins a resubmission with the amounts and ticks of the refused move, where the terms are the same', async () => {
  const { store, agent, changeTo } = await startMoving()
  const request = changeTo(400_000)
  const fresh = planToScreen(request.addInfo.billInfos)
  // Generic because it is used both on bills as the screen holds them and on bills as they are
  // sent.
  const last = <Bill>(groups: { bills: Bill[] }[]) => billsOf(groups).at(-1)!
  // The line and the total are set together, so the two agree for this bill.
  last(request.addInfo.billInfos).billDetails[0]!.amount = last(request.addInfo.billInfos).totalAmount = 12_300
  const { id } = (await agent(change.save, request)).data!
  const instanceId = approvalOf(store, id)!.id
  playApproval(store, id, AuditStatus.rejected)
  const refused = (await agent(getRefusedChange, { instanceId })).data!
  // Ticked only on the refused plan, so a tick in the result can have come from nowhere else.
  last(refused.billInfos).isDealWith = 1
  const rights = { editable: true, settles: true }
  const before = { billInfos: refused.billInfos, planned: refused.originalContractBill!.addBillInfoList }
  expect(last(planToWire(asGoneThrough(fresh, before, rights)))).toEqual(last(refused.billInfos))
  // With a rent of 500,000 in place of 400,000 the terms differ. The old amount of 12,300 and the
  // tick must not slip in, and the last bill stays as newly planned.
  const dearer = planToScreen(changeTo(500_000).addInfo.billInfos)
  expect(last(asGoneThrough(dearer, before, rights))).toEqual(last(dearer))
})
