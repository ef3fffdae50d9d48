// @vitest-environment node
import { expect, it } from 'vitest'
import { recoverBill } from '@/areas/bills/api/operations'
import { FeeDirection } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { Brand } from '@/areas/devices/rules/brands'
import type { QuitLine } from '@/areas/endings/api'
import { billReading, prepareReadingBill, type CostBearer } from '@/areas/meters/api/bills'
import { viewMeter } from '@/areas/meters/api/detail'
import { getMeterListStat, listMeters } from '@/areas/meters/api/lists'
import {
  clearMeter,
  getOperationResult,
  powerOff,
  powerOn,
  readMeter,
  setAllocationMode,
  setPaymentMode,
} from '@/areas/meters/api/operations'
import {
  listElectricRecharges,
  applyForRecharge,
  rechargeMeter,
  revokeRecharge,
  type RechargeOrder,
} from '@/areas/meters/api/recharges'
import { listAllocations, listAssociatedUsage, removeReadRecord } from '@/areas/meters/api/records'
import { AllocationMode, Bearer, MeterRole, OperationResult, PaymentMode } from '@/areas/meters/codes'
import { billsOf, newDraft, toBillSet } from '@/areas/meters/rules/bills'
import type { Endpoint } from '@/core/endpoint'
import { toFen } from '@/core/money'
import { addDays, DAY, today } from '../../clock'
import { startBackend } from '../../testBackend'
import type { Employee } from '../accounts/model'
import { collectBill, stateOf, voidBill } from '../bills/bills'
import { balanceLines } from '../endings/lines'
import { balancesOf, clearBalances } from '../endings/meters'
import type { Leaver } from '../endings/model'
import { leaverOf } from '../endings/state'
import { currentContract, quitTenantContract, signTenantContract } from '../tenantContracts/actions'
import { vacantRooms } from '../houses/testRooms'
import { startLetting } from '../tenantContracts/testSetup'
import { bindMeter, unbindMeter } from './actions'
import { plainBillSet } from './billing'
import type { Meter } from './model'
import { feeLines } from './prices'
import { billOf } from './state'
import { countPastDays } from './usage'

const page = { current: 1, size: 500 }
const tenant = { bizType: Bearer.tenant, payerName: '张三', payerPhone: '13700000000' }

async function start(meterId: string, phone = '13800000001') {
  const backend = await startBackend()
  const { store } = backend
  const { token } = await backend.signIn(phone)
  const meter = store.meters.get(meterId)!
  const ask = <Query extends object, Reply>({ path }: Endpoint<Query, Reply>, query: Query) =>
    backend.post<Reply>(path, query, token)
  const order = (more: Partial<RechargeOrder> = {}): RechargeOrder => ({
    ...{ electricMeterId: meterId, chargeType: 1, feeAmount: 100, isGenBill: 0, comment: '' },
    ...more,
  })
  const view = async () => (await ask(viewMeter.electric, { id: meterId })).data
  /** Lets the meter answer. */
  const settled = () => (backend.wait(2000), view())
  const lastRecharge = () => store.meterRecharges.by('meter', meterId).at(-1)!
  const pay = (billId: string) => collectBill(store, { billId, empId: 'e138012' })
  return { ...backend, meter, ask, order, view, settled, lastRecharge, pay }
}

it.each([
  ['unpaid', 'void'],
  ['paid', undefined],
])('revokes a recharge with a bill that is %s', async (state, closed) => {
  const { store, meter, ask, order, lastRecharge, pay } = await start('electric_h30')
  const before = toFen(meter.balance)
  const electricFeeBill = plainBillSet([{ ...tenant, feeList: feeLines(meter, meter, 125, 10_000) }])
  await ask(rechargeMeter.electric, { ...order({ isGenBill: 1 }), electricFeeBill })
  const { id, billId } = lastRecharge()
  expect([toFen(meter.balance) - before, store.bills.by('cause', id).length]).toEqual([10_000, 1])
  if (state === 'paid') pay(billId!)
  for (const _try of [1, 2])
    await ask(revokeRecharge.electric, { electricMeterId: meter.id, chargeId: id, cancelReason: '充错' })
  expect([toFen(meter.balance), store.bills.get(billId)!.closed]).toEqual([before, closed])
})

it('recharges only once the bill is paid where the shop wants that, and the bill follows the bearer', async () => {
  const { store, meter, ask, order, view, pay } = await start('electric_h41')
  const before = toFen(meter.balance)
  const apply = (electricFeeBill: CostBearer) => ask(applyForRecharge.electric, { ...order(), electricFeeBill })
  expect((await ask(rechargeMeter.electric, order())).msg).toContain('须先')
  const first = (await apply(tenant)).data.billId
  expect((await apply(tenant)).data.billId).toBe(first)
  const second = (await apply({ ...tenant, bizType: Bearer.company })).data.billId
  expect([store.bills.get(first)!.closed, store.bills.get(second)!.source]).toEqual(['void', 'house'])
  expect(toFen((await view()).surplusBalance)).toBe(before)
  pay(second)
  expect(toFen((await view()).surplusBalance)).toBe(before + 10_000)
})

it('keeps a meter as it is while a recharge for it waits to be paid', async () => {
  const { meter, ask, order } = await start('electric_h41')
  await ask(applyForRecharge.electric, { ...order(), electricFeeBill: tenant })
  const request = { electricMeterIdList: [meter.id], paymentMode: PaymentMode.postpaid, overdraft: 0 }
  const sharing = { ...request, isBatchMode: false, pubAllocationMode: AllocationMode.none } as const
  for (const reply of [await ask(setPaymentMode.electric, request), await ask(setAllocationMode, sharing)])
    expect(reply.msg).toContain('请先处理充值账单')
})

it('revokes a recharge that nobody has paid for yet, with its bill', async () => {
  const { store, meter, ask, order, lastRecharge } = await start('electric_h41')
  Object.assign(meter, { runtimeMode: 9 })
  const before = meter.balance
  const { billId } = (await ask(applyForRecharge.electric, { ...order(), electricFeeBill: tenant })).data
  const { id: chargeId } = lastRecharge()
  await ask(revokeRecharge.electric, { electricMeterId: meter.id, chargeId, cancelReason: '充错' })
  expect([meter.balance, store.bills.get(billId)!.closed, lastRecharge().cancelReason]).toEqual([
    before,
    'void',
    '充错',
  ])
})

it('keeps a balance for each room of a shared meter, and they add up to its own', async () => {
  const { meter, ask, order, view, settled, wait } = await start('publicPrepaid')
  const balances = async () => {
    const { roomList = [], surplusBalance } = await view()
    expect(sumOf(roomList, room => toFen(room.surplusBalance))).toBe(toFen(surplusBalance))
    return roomList.map(room => toFen(room.surplusBalance))
  }
  const [a, , ...rest] = await balances()
  expect((await ask(rechargeMeter.electric, order())).msg).toBe('请选择要充值的房间')
  expect((await ask(rechargeMeter.electric, order({ subHouseList: { id: 'h2', name: '' } }))).msg).toContain('不参与')
  await ask(rechargeMeter.electric, order({ subHouseList: { id: 'h25a', name: 'A' } }))
  await ask(clearMeter.electric, { electricMeterId: meter.id, isAllocation: 1, houseId: 'h25b' })
  await settled()
  expect(await balances()).toEqual([a! + 10_000, 0, ...rest])
  wait(DAY)
  const [, cleared, , , vacant] = await balances()
  expect([cleared! < 0, vacant]).toEqual([true, 0])
})

it('shares a recharge for a whole flat among the rooms that are lived in', async () => {
  const { meter, ask, order } = await start('publicWater')
  const balances = async () => (await ask(viewMeter.water, { id: meter.id })).data.roomList!
  const before = await balances()
  await ask(rechargeMeter.water, { ...order(), waterMeterId: meter.id })
  const gained = (await balances()).map((room, index) => room.surplusBalance - before[index]!.surplusBalance)
  expect(gained.map(Math.round)).toEqual(before.map(({ renterName }) => (renterName ? 25 : 0)))
})

it("gives a room's balance on a shared meter to the tenant who leaves it", async () => {
  const { store, meter } = await start('publicPrepaid')
  const { h25b: own, ...others } = meter.roomBalances!
  const leaver = { kind: 'tenantContract', id: currentContract(store, 'h25b')!.id, roomIds: ['h25b'] } as Leaver
  const { money, source } = balancesOf(store, leaver).find(one => one.source.belongingMeterId === meter.id)!
  const line = { ...source, amount: money, feeDirection: FeeDirection.pay } as QuitLine
  clearBalances(store, { name: '林晓' } as Employee, leaver, [line])
  expect([money, meter.roomBalances]).toEqual([own, { ...others, h25b: 0 }])
})

it.each([
  ['separately', AllocationMode.separately, undefined, ['h50a', 'h50b', 'h50d']],
  ['by its main meter', AllocationMode.byMainMeter, undefined, ['h50a', 'h50b', 'h50d']],
  ['to the company', AllocationMode.separately, Bearer.company, ['h50']],
  ['not at all', AllocationMode.none, undefined, ['h50']],
])("bills a public area's reading %s, to the fen", async (_name, pubAllocationMode, undertaker, roomIds) => {
  const { store, meter, ask, settled } = await start('publicPostpaid')
  store.houses.rooms.get('h50c')!.isOutOfPublicElectricity = true
  Object.assign(meter, { pubAllocationMode, reading: meter.lastRead.value + 100.01 })
  await ask(readMeter.electric, { electricMeterId: meter.id })
  await settled()
  const readRecordId = store.meterReadings.by('meter', meter.id)[0]!.id
  const { records = [] } = (await ask(listAllocations.electric, { readRecordId })).data
  expect(sumOf(records, ({ consumption }) => consumption ?? 0)).toBeCloseTo(100.01)

  const prepared = (await ask(prepareReadingBill.electric, { readRecordId, undertaker })).data
  const request = { ...toBillSet(newDraft('2030-01-01', billsOf('2030-01-01', prepared))), readRecordId }
  for (const _try of [1, 2]) await ask(billReading.electric, request)
  const bills = store.bills.by('cause', readRecordId)
  const total = sumOf(bills, bill => stateOf(store, bill).total)
  expect(bills.flatMap(bill => bill.roomIds)).toEqual(roomIds)
  expect(total).toBe(sumOf(records, ({ fee }) => toFen(fee)))
  expect(total === 8001).toBe(pubAllocationMode !== AllocationMode.byMainMeter)
})

it('bills a room’s former and its present tenant each for their part, and again whoever’s bill was voided', async () => {
  const { store, meter, ask, settled } = await start('publicPostpaid')
  const [day, former] = [today(store), currentContract(store, 'h50a')!]
  meter.lastRead.time = addDays(day, -20)
  quitTenantContract(store, { id: former.id, time: addDays(day, -11), empId: '' })
  const { tenantId, customerId, price, signEmpId, roomIds } = former
  const term = { begin: addDays(day, -10), end: addDays(day, 300) }
  const present = signTenantContract(store, { tenantId, customerId, price, signEmpId, roomIds, ...term })
  meter.reading = meter.lastRead.value + 100
  await ask(readMeter.electric, { electricMeterId: meter.id })
  await settled()
  const readRecordId = store.meterReadings.by('meter', meter.id).at(-1)!.id
  const prepare = async () => (await ask(prepareReadingBill.electric, { readRecordId })).data
  const makeBills = async () =>
    ask(billReading.electric, {
      ...toBillSet(newDraft('2030-01-01', billsOf('2030-01-01', await prepare()))),
      readRecordId,
    })
  await makeBills()
  const bill = store.bills.by('source', present.id).find(({ cause }) => cause?.id === readRecordId)!
  voidBill(store, bill, '', '')
  expect((await prepare()).undertakerList).toMatchObject([{ bizId: present.id }])
  expect((await ask(recoverBill, bill)).msg).toBe('操作成功')
  voidBill(store, bill, '', '')
  await makeBills()
  expect((await ask(recoverBill, bill)).msg).toContain('新的账单')
})

it('bills the company once for a reading of which a part is its own, as nobody lived there', async () => {
  const { store, meter, ask, settled } = await start('publicPostpaid')
  Object.assign(meter, { lastRead: { value: 0, time: addDays(today(store), -1000) }, reading: 100 })
  await ask(readMeter.electric, { electricMeterId: meter.id })
  await settled()
  const readRecordId = store.meterReadings.by('meter', meter.id).at(-1)!.id
  const prepared = (await ask(prepareReadingBill.electric, { readRecordId, undertaker: Bearer.company })).data
  const request = { ...toBillSet(newDraft('2030-01-01', billsOf('2030-01-01', prepared))), readRecordId }
  for (const _try of [1, 2]) await ask(billReading.electric, request)
  expect(store.bills.by('cause', readRecordId).map(bill => stateOf(store, bill).total)).toEqual([8000])
})

it("divides an outdoor unit's day among its sub meters", async () => {
  const { ask } = await start('outdoorUnit')
  const lastDay = async (electricMeterId: string) =>
    (await ask(listAssociatedUsage, { electricMeterId, meterType: MeterRole.outdoorUnit, ...page })).data.records[0]!
  const [one, other] = [await lastDay('sub_h52e'), await lastDay('electric_h32c')]
  expect(one.consumption! + other.consumption!).toBeCloseTo(one.totalUsage)
  expect(one.consumption).not.toBe(other.consumption)
})

it.each([
  [0, false],
  [1, true],
])('after a cut with force %i, a recharge leaves the power off: %s', async (valveForcePowerOff, isCutOff) => {
  const { meter, ask, order, settled } = await start('electric_h30')
  await ask(powerOff.electric, { id: meter.id, valveForcePowerOff })
  await settled()
  expect(meter.isCutOff).toBe(true)
  await ask(rechargeMeter.electric, order())
  expect(meter.isCutOff).toBe(isCutOff)
})

it('supplies a meter in arrears only under a guarantee, and no longer than that', async () => {
  const { store, meter, ask, settled, wait } = await start('inArrears')
  const { id } = meter
  expect((await ask(powerOn.electric, { id })).msg).toBe('可用余额不足，请先充值')
  await ask(powerOn.electric, { id, guaranteeDeadline: store.now() + 60_000 })
  await settled()
  expect([meter.isCutOff, (await ask(powerOff.electric, { id })).msg]).toEqual([
    false,
    '设备处于保电期间，请选择强制断电',
  ])
  wait(2 * DAY)
  await settled()
  expect(meter.isCutOff).toBe(true)
})

it.each(['silent', 'electric_h22d'])('changes nothing on the meter %s, which carries out no order', async id => {
  const { meter, ask, wait } = await start(id)
  const operationId = (await ask(powerOff.electric, { id })).data!.operationId!
  wait(130_000)
  const { result } = (await ask(getOperationResult.electric, { operationId, meterId: id })).data
  expect([result, meter.isCutOff]).toEqual([OperationResult.failed, false])
})

it('counts as many water meters in each state as it lists', async () => {
  const { ask } = await start('faultyWater')
  const { valveOpenTotal, valveErrorTotal } = (await ask(getMeterListStat.water, {})).data
  const listed = async (criteria: object) => (await ask(listMeters.water, { ...criteria, ...page })).data.records.length
  expect([await listed({ isWaterSupply: 1 }), await listed({ isError: 1 }), 1]).toEqual([
    valveOpenTotal,
    valveErrorTotal,
    valveErrorTotal,
  ])
})

it('refuses somebody without the right', async () => {
  const { meter, ask, order } = await start('electric_h30', '13800000002')
  const before = meter.balance
  const replies = [await ask(rechargeMeter.electric, order()), await ask(powerOff.electric, { id: meter.id })]
  expect([replies.map(({ code }) => code).includes('200'), meter.balance]).toEqual([false, before])
})

it('charges nobody who leaves for a recharge that was only ordered', async () => {
  const { store, meter, ask, order } = await start('electric_h41')
  const leaver = leaverOf(store, 'tenantContract', currentContract(store, meter.roomId)!.id)
  const before = balanceLines(store, leaver, store.now())
  await ask(applyForRecharge.electric, { ...order(), electricFeeBill: tenant })
  expect(balanceLines(store, leaver, store.now())).toEqual(before)
})

it('leaves the tenant the recharges and the balance of a meter that is unbound', async () => {
  const { store, meter, ask, order } = await start('electric_h2')
  const bizId = currentContract(store, meter.roomId)!.id
  await ask(rechargeMeter.electric, order())
  const recharges = async () => (await ask(listElectricRecharges, { bizId, ...page })).data.records
  const [before, balance] = [await recharges(), toFen(meter.balance)]
  unbindMeter(store, meter)
  expect([before.length > 0, await recharges()]).toEqual([true, before])
  expect(stateOf(store, store.bills.by('source', bizId).at(-1)!).outstanding).toBe(-balance)
})

it.each([
  [PaymentMode.prepaid, (meter: Meter) => -toFen(meter.balance)],
  [PaymentMode.postpaid, (meter: Meter) => 10 * toFen(meter.unitPrice)],
])('settles with the tenant when a meter leaves payment mode %i', async (before, owed) => {
  const { store, ask } = await start('electric_h30')
  const isUsual = ({ brand, water, role, isOnline, roomId }: Meter) =>
    brand !== Brand.plain && !water && role === MeterRole.main && isOnline && currentContract(store, roomId)?.isSigned
  const meter = store.meters.all().find(one => one.paymentMode === before && isUsual(one))!
  meter.reading = meter.lastRead.value + 10
  const [money, bizId] = [owed(meter), currentContract(store, meter.roomId)!.id]
  const paymentMode = before === PaymentMode.prepaid ? PaymentMode.postpaid : PaymentMode.prepaid
  await ask(setPaymentMode.electric, { electricMeterIdList: [meter.id], paymentMode, overdraft: 0 })
  expect([stateOf(store, store.bills.by('source', bizId).at(-1)!).outstanding, meter.balance]).toEqual([money, 0])
})

it('counts nothing for a tenant who is still to move in', async () => {
  const { store, wait, terms } = await startLetting()
  const meter = vacantRooms(store)
    .flatMap(({ id }) => store.meters.by('room', id))
    .find(({ brand, water }) => brand !== Brand.plain && !water)!
  const [before, begin] = [meter.reading, addDays(today(store), 3)]
  signTenantContract(store, { ...terms, begin, roomIds: [meter.roomId] })
  const countedIn = (days: number) => (wait(days * DAY), countPastDays(store), meter.reading > before)
  expect([countedIn(3), countedIn(1)]).toEqual([false, true])
})

it('takes the first reading of a counter for its beginning, and bills a later one as long as its line stands', async () => {
  const { store, ask } = await start('electric_h30')
  const terms = { unitPrice: 1, paymentMode: PaymentMode.postpaid, brand: Brand.plain, reading: 0 }
  unbindMeter(store, store.meters.get('electric_h30')!)
  const device = { ...store.meters.get('electric_h2')!, id: 'new', pid: undefined, ...terms }
  const { id: electricMeterId } = bindMeter(store, 'h30', device, terms)
  for (const readValue of [5432, 7000]) await ask(readMeter.electric, { electricMeterId, readValue })
  const [first, mistyped] = store.meterReadings.by('meter', electricMeterId)
  expect([first!.usage, mistyped!.usage]).toEqual([0, 1568])

  const prepared = (await ask(prepareReadingBill.electric, { readRecordId: mistyped!.id })).data
  const request = { ...toBillSet(newDraft('2030-01-01', billsOf('2030-01-01', prepared))), readRecordId: mistyped!.id }
  await ask(billReading.electric, { ...request, isIntoRecentBill: 1 })
  const remove = async () => (await ask(removeReadRecord.electric, { id: mistyped!.id })).msg
  expect(await remove()).toContain('已生成账单')
  const bill = store.bills.get(billOf(store, mistyped!))!
  bill.lines = bill.lines.filter(({ isOfMeter }) => !isOfMeter)
  expect([await remove(), store.meterReadings.by('meter', electricMeterId)]).toEqual([
    expect.not.stringContaining('账单'),
    [first],
  ])
})

it('leaves the present tenant what they have paid when a former one’s recharge is revoked', async () => {
  const { store, meter, ask, order, lastRecharge } = await start('electric_h30')
  await ask(rechargeMeter.electric, order())
  const { id: chargeId } = lastRecharge()
  const { id, tenantId, customerId, roomIds, price, signEmpId } = currentContract(store, meter.roomId)!
  quitTenantContract(store, { id, empId: '' })
  const [begin, end] = [addDays(today(store), 1), addDays(today(store), 90)]
  signTenantContract(store, { tenantId, customerId, roomIds, price, signEmpId, begin, end })
  await ask(rechargeMeter.electric, order())
  const before = meter.balance
  const { msg } = await ask(revokeRecharge.electric, { electricMeterId: meter.id, chargeId, cancelReason: '充错' })
  expect([msg, meter.balance]).toEqual([expect.stringContaining('已离房'), before])
})

it('hands what is left in a contract’s account on to its renewal', async () => {
  const { store, meter, wait, view } = await start('electric_h2')
  const contract = currentContract(store, meter.roomId)!
  Object.assign(contract, { end: store.now() - DAY, renewedBy: 'renewal' })
  const account =
    store.contractAccounts.get(contract.id) ?? store.contractAccounts.add({ id: contract.id, electric: 0, water: 0 })
  account.water = 5000
  wait(DAY)
  await view()
  expect([account.water, store.contractAccounts.get('renewal')?.water]).toEqual([0, 5000])
})
