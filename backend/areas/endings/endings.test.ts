import { expect, it } from 'vitest'
import { BillStatus, FeeDirection } from '@/areas/bills/codes'
import type { SplitPreview } from '@/areas/bills/api/regrouping'
import { saveOwnerQuit, updateBreakInfo, type FeeList } from '@/areas/endings/api'
import { Handling } from '@/areas/endings/codes'
import { quitLineRights } from '@/areas/endings/rules/decisions'
import { netOf } from '@/areas/endings/rules/settlement'
import { addDays, addMonths, today } from '../../clock'
import { daysBetween, formatDate } from '@/core/date'
import { toFen } from '@/core/money'
import { EARNEST_CREDIT } from '../billPlan/generator'
import { collectBill, methodByTag, stateOf } from '../bills/bills'
import type { Room } from '../houses/model'
import { emptyBefore, vacantRooms } from '../houses/testRooms'
import {
  currentContract,
  quitTenantContract,
  signTenantContract,
  type NewTenantContract,
} from '../tenantContracts/actions'
import { empId, startLetting, tenantId } from '../tenantContracts/testSetup'
import { isDeposit } from './lines'
import { billsOfEnding } from './state'
import { sumOf } from '@/areas/bills/rules/amounts'
import { HandoverScene, MeterName, ValueType } from '@/areas/handover/codes'
import { Brand } from '@/areas/devices/rules/brands'
import { prepareReadingBill, type Pretreatment } from '@/areas/meters/api/bills'
import { readMeter, setUnitPrice } from '@/areas/meters/api/operations'
import { PaymentMode } from '@/areas/meters/codes'
import { editQuitDate } from '@/areas/tenantContracts/api/afterQuit'
import { checkContractCanBreak, checkRenewDeposit, preInvoicingCheck } from '@/areas/tenantContracts/api/contracts'
import type { ContractRecord } from '@/areas/tenantContracts/api/record'
import { combineBills } from '@/areas/bills/api/regrouping'
import { QuitObstacle } from '@/areas/tenantContracts/rules/operations'
import { configure } from '../../core/companySettings'
import type { Store } from '../../store'
import { saveHandover } from '../handover/actions'
import { endApplication } from '../payments/applications'
import { customerOf } from '../people/customers'
import { bindMeter, unbindMeter } from '../meters/actions'
import { openMeter } from '../meters/holders'
import type { Meter } from '../meters/model'
import { bookRecharge } from '../meters/recharges'
import { sharedMetersOf } from '../meters/sharing'
import { restoreObstacle } from '../tenantContracts/afterQuit'

const path = (name: string) => `/app2b/renter_contract/${name}`

/** A lease at 3,000 a month whose first quarter and deposit are paid, to be left on its 30th day. */
async function startQuitting({ isPaid = true } = {}) {
  const backend = await startLetting()
  const { store, ask, terms } = backend
  const begin = today(store)
  const contract = signTenantContract(store, { ...terms, roomIds: [], periodMonth: 3 })
  const { id } = contract
  if (isPaid) collectBill(store, { billId: contract.plannedBillIds[0]!, empId })
  const day = { id, terminateType: 1, quiteDate: formatDate(addDays(begin, 29)) }
  const linesOf = async (more = {}) => (await ask<FeeList>(path('break_list'), { ...day, ...more })).detailList
  return {
    ...backend,
    contract,
    day,
    linesOf,
    refund: 300_000 + 900_000 - Math.round((900_000 * 30) / daysBetween(begin, addMonths(begin, 3))),
    standing: () => store.bills.by('source', id).map(bill => [bill.id, stateOf(store, bill).outstanding]),
    async quit(renterPayMethodType: Handling, more = {}, name = 'break_rent') {
      const renterPayInfo = { paymentMethod: methodByTag('CRASH') }
      const payee = { paymentName: '沈佳宜', paymentNo: '6222', badDebtReason: '失联' }
      const request = { ...day, ...payee, billDetails: await linesOf(), renterPayMethodType, renterPayInfo, ...more }
      return backend.post(path(name), request, backend.token)
    },
  }
}

it.each([
  [Handling.bill, BillStatus.unsettled, false],
  [Handling.offline, BillStatus.settled, false],
  [Handling.apply, BillStatus.unsettled, true],
  [Handling.badDebt, BillStatus.badDebt, false],
])('refunds deposit and unused days, once, in way %i', async (handling, status, isUnderWay) => {
  const { store, post, token, contract, quit, refund } = await startQuitting()
  await quit(handling)
  expect((await quit(handling)).msg).toBe('合同已退租或作废')
  expect(billsOfEnding(store, contract.id).map(bill => stateOf(store, bill))).toMatchObject([
    { total: -refund, status, isUnderWay },
  ])
  expect(contract.plannedBillIds.slice(1).map(id => store.bills.get(id)!.closed)).toEqual(['void', 'void', 'void'])
  const recovered = await post('/app2b/bill/recover', { id: contract.plannedBillIds[1] }, token)
  expect(recovered.msg).toContain('已计入退租结算')
})

it('applies for the refund again with a quit that is saved again after that was refused', async () => {
  const { store, contract, quit } = await startQuitting()
  await quit(Handling.apply)
  const [bill] = billsOfEnding(store, contract.id)
  endApplication(store, store.paymentApplications.get(bill!.paymentId)!, empId, '审批驳回')
  await quit(Handling.apply, { isEdit: 1, quiteComment: '账号无误' })
  expect(billsOfEnding(store, contract.id).map(one => stateOf(store, one).isUnderWay)).toEqual([true])
})

it('replaces the settlement of an edited quit, and restores the bills', async () => {
  const { store, ask, contract, quit, linesOf, standing, refund } = await startQuitting()
  const before = standing()
  await quit(Handling.bill)
  await quit(Handling.bill, { isEdit: 1, terminateType: 2, billDetails: await linesOf({ terminateType: 2 }) })
  expect(
    standing()
      .slice(4)
      .map(([, outstanding]) => outstanding),
  ).toEqual([300_000 - refund])
  await ask(path('restore_quit'), { id: contract.id })
  expect([store.tenantContracts.get(contract.id)!.ended, standing()]).toEqual([undefined, before])
})

it('settles later to the same amount, and refuses to restore once money has moved', async () => {
  const { ask, day, quit, linesOf, refund } = await startQuitting()
  await ask(path('break_without_settlement'), day)
  expect(netOf(await linesOf())).toBe(-refund)
  await quit(Handling.offline, {}, 'break_checkout')
  expect(await ask(path('check_quit_restorable'), day)).toMatchObject({ isCanReduction: false, noType: 2 })
})

it('bills a refund to its payee, and what is owed to the tenant', async () => {
  const { store, contract, quit, linesOf } = await startQuitting()
  const payer = () => billsOfEnding(store, contract.id)[0]!.payer?.payerName
  await quit(Handling.bill, { paymentName: '陆行' })
  expect(payer()).toBe('陆行')
  const billDetails = (await linesOf()).map(line => ({ ...line, feeDirection: FeeDirection.receive }))
  await quit(Handling.bill, { isEdit: 1, paymentName: '陆行', billDetails })
  expect(payer()).toBeUndefined()
})

it('counts what was paid of a bill for all its days, also once the rest is split', async () => {
  const { store, ask, contract, linesOf } = await startQuitting({ isPaid: false })
  const [billId = ''] = contract.plannedBillIds
  collectBill(store, { billId, empId, money: 700_000 })
  const before = netOf(await linesOf())
  const preview = await ask<SplitPreview>('/app2b/bill/split_preview', { billId, splitNumber: 3, splitTypeList: [1] })
  await ask('/app2b/bill/split', { ...preview, billId })
  expect(Math.abs(netOf(await linesOf()) - before)).toBeLessThan(5)
})

it('settles to the same amount after two rents were combined by mistake and split again', async () => {
  const { store, ask, contract, linesOf, standing } = await startQuitting()
  const [, second = '', , fourth = ''] = contract.plannedBillIds
  const [before, bills] = [netOf(await linesOf()), standing().map(([, money]) => money)]
  await ask('/app2b/bill/combine', { idList: [second, fourth], predictTime: formatDate(contract.begin) })
  const about = { billId: second, splitNumber: 2, splitTypeList: [1] }
  await ask('/app2b/bill/split', { ...(await ask<SplitPreview>('/app2b/bill/split_preview', about)), billId: second })
  expect(standing().map(([, money]) => money)).toEqual(bills)
  expect(netOf(await linesOf())).toBe(before)
  const [one, other] = [store.bills.get(second)!, store.bills.by('source', contract.id).at(-1)!]
  expect([one, other].map(({ lines }) => lines.length)).toEqual([1, 1])
  expect(other.due).toBe(other.lines[0]!.begin)
})

it('charges the days after the term', async () => {
  const { contract, linesOf } = await startQuitting()
  const lines = await linesOf({ quiteDate: formatDate(addDays(contract.end, 7)) })
  expect(netOf(lines)).toBe(3 * 900_000 + 70_000 - 300_000)
})

it('keeps the room for whoever is to leave it through their last day', async () => {
  const { store, ask, post, token, terms } = await startLetting()
  const ownerOf = (room: Room) => store.ownerContracts.by('home', room.home.id).find(({ ended }) => !ended)
  const room = vacantRooms(store).find(ownerOf)!
  const sign = (begin: number) => signTenantContract(store, { ...terms, roomIds: [room.id], begin })
  const [{ id }, lastDay] = [sign(terms.begin), addDays(terms.begin, 5)]
  await ask(path('break_without_settlement'), { id, terminateType: 1, quiteDate: formatDate(lastDay) })
  const ownerQuit = { id: ownerOf(room)!.id, quiteDate: formatDate(terms.begin), terminateType: 1 }
  expect((await post(saveOwnerQuit.path, ownerQuit, token)).msg).toContain('还存在租客合同')

  for (const day of [terms.begin, lastDay]) expect(() => sign(day)).toThrow('租期不能重叠')
  sign(addDays(lastDay, 1))
  const later = { id, quiteDate: addDays(lastDay, 1) }
  expect((await post(editQuitDate.path, later, token)).msg).toContain('离房日期须早于该日')
})

const recharge = (store: Store, meter: Meter, feeAmount: number) =>
  bookRecharge(store, meter, { feeAmount, comment: '', subHouseList: undefined }, '')

it.each([false, true])('gives what a former tenant has left on a meter to them alone (shared: %s)', async isShared => {
  const { store, ask, terms } = await startLetting()
  const isPrepaid = (meter: Meter) => meter.paymentMode === PaymentMode.prepaid && !meter.water
  const free = Object.assign(store.houses.rooms.get('h25e')!, { setStatus: undefined })
  const [roomId, meter] = (isShared ? [free] : vacantRooms(store)).flatMap(({ id }) => {
    const meters = isShared ? sharedMetersOf(store, id) : store.meters.by('room', id)
    return meters.filter(isPrepaid).map(one => [id, one] as const)
  })[0]!
  const sign = (begin = terms.begin) => signTenantContract(store, { ...terms, begin, roomIds: [roomId] }).id
  const pay = (feeAmount: number) =>
    bookRecharge(
      store,
      meter,
      { feeAmount, comment: '', subHouseList: isShared ? { id: roomId, name: '' } : undefined },
      '',
    )
  const balanceOf = async (id: string) => {
    const day = { id, terminateType: 1, quiteDate: formatDate(terms.begin) }
    const { detailList } = await ask<FeeList>(path('break_list'), day)
    return netOf(detailList.filter(line => line.belongingMeterId === meter.id))
  }
  const ofOthers = isShared ? toFen(meter.balance) : 0
  if (!isShared) meter.balance = 200.27
  const former = sign()
  pay(411)
  const quit = { id: former, terminateType: 1, quiteDate: formatDate(terms.begin) }
  await ask(path('break_without_settlement'), quit)
  const next = sign(addDays(terms.begin, 1))
  expect([await balanceOf(former), await balanceOf(next)]).toEqual([-41_100, 0])
  pay(50)
  expect([await balanceOf(former), await balanceOf(next), toFen(meter.balance)]).toEqual([
    -41_100,
    -5000,
    ofOthers + 5000,
  ])
})

it('charges the paid days of a period with rent-free ones, and a month’s rent of the rooms that leave', async () => {
  const { store, ask, terms } = await startLetting()
  const rooms = vacantRooms(store).slice(0, 3)
  for (const room of rooms) room.price = 100_000
  const begin = today(store)
  const sign = (more: Pick<NewTenantContract, 'roomIds'> & Partial<NewTenantContract>) =>
    signTenantContract(store, { ...terms, periodMonth: 3, ...more })
  const linesOf = async (id: string, days: number, more = {}) => {
    const query = { id, terminateType: 2, quiteDate: formatDate(addDays(begin, days - 1)), ...more }
    return (await ask<FeeList>(path('break_list'), query)).detailList
  }
  const free = sign({ roomIds: [], details: { freeDays: 10 } })
  const quarter = daysBetween(begin, addMonths(begin, 3))
  collectBill(store, { billId: free.plannedBillIds[0]!, empId })
  const paid = sumOf(
    store.bills.by('source', free.id).flatMap(bill => stateOf(store, bill).lines),
    ({ line, occurred }) => (line.subjectName === '租金' ? occurred : 0),
  )
  const back = (await linesOf(free.id, 15)).find(line => line.feeSubjectName === '租金' && line.feeDirection === 2)!
  expect(back.amount).toBe(paid - Math.round((paid * 5) / (quarter - 10)))

  const company = sign({ roomIds: rooms.map(({ id }) => id), price: 300_000 })
  const penaltyOf = async (more = {}) =>
    (await linesOf(company.id, 5, more)).find(line => line.feeSubjectName === '违约金')!.amount
  const keptHouseIdList = rooms.slice(1).map(({ id }) => id)
  expect([await penaltyOf(), await penaltyOf({ keptHouseIdList })]).toEqual([300_000, 100_000])
})

const noted = (meter: Meter, value: number) => ({
  roomEnergyDeliveryList: [
    { name: MeterName.electric, meterId: meter.id, brand: meter.brand, valueType: ValueType.reading, value },
  ],
})

it('pays a prepaid balance out instead of charging its usage again, and puts it back with the quit', async () => {
  const { store, ask, terms } = await startLetting()
  const meter = vacantRooms(store)
    .flatMap(({ id }) => store.meters.by('room', id))
    .find(one => one.paymentMode === PaymentMode.prepaid && !one.water)!
  const { id } = signTenantContract(store, { ...terms, roomIds: [meter.roomId] })
  recharge(store, meter, 12.34)
  saveHandover(
    store,
    { holder: 'tenantContract', bizId: id, roomId: meter.roomId, scene: HandoverScene.moveIn },
    noted(meter, 10),
  )
  const day = { id, terminateType: 1, quiteDate: formatDate(terms.begin), propertyDelivery: noted(meter, 60) }
  const { detailList } = await ask<FeeList>(path('break_list'), day)
  expect(detailList.filter(line => line.feeSubjectName === '电费')).toMatchObject([{ amount: 1234, feeDirection: 2 }])
  await ask(path('break_rent'), { ...day, billDetails: detailList, renterPayMethodType: Handling.bill })
  expect([meter.balance, meter.isCutOff]).toEqual([0, false])
  await ask(path('restore_quit'), { id })
  expect(meter.balance).toBe(12.34)
})

it.each([true, false])('bills power used on credit once, to those who used it (read by hand: %s)', async isByHand => {
  const { store, ask, terms } = await startLetting()
  const meter = vacantRooms(store)
    .flatMap(({ id }) => store.meters.by('room', id))
    .find(one => one.paymentMode === PaymentMode.postpaid && !one.water && (one.brand === Brand.plain) === isByHand)!
  const [start, holder] = [meter.reading, 'tenantContract' as const]
  const count = (used: number) => isByHand || (meter.reading += used)
  const moveIn = (begin: number, value: number) => {
    const { id } = signTenantContract(store, { ...terms, begin, roomIds: [meter.roomId] })
    openMeter(store, meter)
    if (isByHand)
      saveHandover(store, { holder, bizId: id, roomId: meter.roomId, scene: HandoverScene.moveIn }, noted(meter, value))
    return id
  }
  async function leave(id: string, begin: number, value: number) {
    const day = { id, terminateType: 1, quiteDate: formatDate(begin), propertyDelivery: noted(meter, value) }
    const billDetails = (await ask<FeeList>(path('break_list'), day)).detailList
    await ask(path('break_rent'), { ...day, billDetails, renterPayMethodType: Handling.bill })
    return sumOf(billDetails, line => (line.belongingMeterId === meter.id ? line.amount! : 0))
  }
  count(4)
  const former = moveIn(terms.begin, start + 4)
  count(10)
  if (isByHand) await ask(readMeter.electric.path, { electricMeterId: meter.id, readValue: start + 14 })
  const [before, unitPrice] = [toFen(meter.unitPrice), 2]
  await ask(setUnitPrice.electric.path, { electricMeterIdList: [meter.id], unitPrice, comment: '' })
  count(5)
  expect(await leave(former, terms.begin, start + 19)).toBe(10 * before + 5 * 200)

  const next = moveIn(addDays(terms.begin, 1), start + 19)
  count(1)
  if (isByHand) {
    await leave(next, addDays(terms.begin, 1), start + 2000)
    await ask(path('restore_quit'), { id: next })
  }
  expect(await leave(next, addDays(terms.begin, 1), start + 20)).toBe(200)
  await ask(path('restore_quit'), { id: next })
  expect(await leave(next, addDays(terms.begin, 1), start + 20)).toBe(200)
})

it.each([true, false])(
  'settles a flatmate’s share of a common meter with them alone (read by hand: %s)',
  async isByHand => {
    const { store, ask, terms } = await startLetting()
    const isLet = ({ id }: Room) => !!currentContract(store, id)
    const room = vacantRooms(store).find(({ home }) => store.houses.rooms.by('home', home.id).some(isLet))!
    for (const other of store.meters.by('room', room.home.id)) unbindMeter(store, other)
    const brand = isByHand ? Brand.plain : Brand.lumio
    const device = { ...store.meters.get('electric_h2')!, id: 'common', brand, paymentMode: PaymentMode.postpaid }
    const meter = bindMeter(store, room.home.id, { ...device, reading: 1000 }, { unitPrice: 1 })
    const { id } = signTenantContract(store, { ...terms, roomIds: [room.id] })
    if (isByHand)
      for (const readValue of [1000, 1100.5])
        await ask(readMeter.electric.path, { electricMeterId: meter.id, readValue })
    else meter.reading = 1100.5

    async function otherBills() {
      const readRecordId = store.meterReadings.by('meter', meter.id).at(-1)!.id
      const { undertakerList = [] } = await ask<Pretreatment>(prepareReadingBill.electric.path, { readRecordId })
      expect(undertakerList.map(({ houseId }) => houseId)).not.toContain(room.id)
      return sumOf(
        undertakerList.flatMap(({ feeList }) => feeList),
        ({ feeAmount }) => feeAmount,
      )
    }

    // Somebody else may have told a later reading since the form noted one.
    const day = { id, terminateType: 1, quiteDate: formatDate(terms.begin), propertyDelivery: noted(meter, 1050) }
    if (isByHand) {
      // What they owe waits for their checkout.
      await ask(path('break_without_settlement'), day)
      await otherBills()
    }
    const billDetails = (await ask<FeeList>(path('break_list'), day)).detailList
    const own = netOf(billDetails.filter(line => line.belongingMeterId === meter.id))
    const settlement = { ...day, billDetails, renterPayMethodType: Handling.bill }
    await ask(path(isByHand ? 'break_checkout' : 'break_rent'), settlement)
    signTenantContract(store, { ...terms, begin: addDays(terms.begin, 1), roomIds: [room.id] })
    expect([own > 0, own + (await otherBills())]).toEqual([true, 10_050])
  },
)

it.each([10, 40])(
  'gives each room its share back once, when rooms leave one by one (first on day %i) and a quit is edited',
  async first => {
    const { store, ask, terms } = await startLetting()
    const rooms = vacantRooms(store).slice(0, 3)
    for (const room of rooms) room.price = 100_000
    const contract = signTenantContract(store, { ...terms, roomIds: rooms.map(({ id }) => id), periodMonth: 3 })
    collectBill(store, { billId: contract.plannedBillIds[0]!, empId })
    const quarter = daysBetween(terms.begin, addMonths(terms.begin, 3))
    async function leave(index: number, used: number, more = {}) {
      const day = {
        id: `${contract.id}~${rooms[index]!.id}`,
        terminateType: 1,
        quiteDate: formatDate(addDays(terms.begin, used - 1)),
      }
      const { detailList } = await ask<FeeList>('/app2b/renter_contract_extra/break_list', day)
      const billDetails = detailList.filter(line => !line.belongingMeterId)
      await ask('/app2b/renter_contract_extra/break_rent', { ...day, billDetails, ...more })
      const total = sumOf(billsOfEnding(store, day.id), bill => stateOf(store, bill).total)
      // Each line is rounded to the fen by itself.
      expect(Math.abs(total + 100_000 + (300_000 * (quarter - used)) / quarter)).toBeLessThanOrEqual(1)
    }
    await leave(0, first)
    await leave(1, 20)
    await leave(1, 30, { isEdit: 1 })
    const next = stateOf(store, store.bills.get(contract.plannedBillIds[1])!)
    expect([contract.price, contract.deposit, next.total]).toEqual([100_000, 100_000, 300_000])
  },
)

it('settles a room once whose quit gets a remark after its bill was combined with the next rent', async () => {
  const { store, ask, terms } = await startLetting()
  const [room, other] = vacantRooms(store)
  const { id } = signTenantContract(store, { ...terms, roomIds: [room!.id, other!.id] })
  const day = { id: `${id}~${room!.id}`, terminateType: 1, quiteDate: formatDate(terms.begin) }
  const { detailList: billDetails } = await ask<FeeList>('/app2b/renter_contract_extra/break_list', day)
  await ask('/app2b/renter_contract_extra/break_rent', { ...day, billDetails })
  const owed = () => sumOf(store.bills.by('source', id), bill => stateOf(store, bill).outstanding)
  const before = owed()
  const rent = store.bills.by('source', id).find(bill => stateOf(store, bill).outstanding > 0)!
  const idList = [rent.id, billsOfEnding(store, day.id)[0]!.id]
  await ask(combineBills.path, { idList, predictTime: formatDate(terms.begin) })
  expect(billsOfEnding(store, day.id)).toEqual([])
  await ask('/app2b/renter_contract_extra/break_rent', { ...day, billDetails, isEdit: 1, quiteComment: '钥匙已归还' })
  expect(owed()).toBe(before)
})

it('gives a room that joined later back for what was charged for it, each time that it joins', async () => {
  const { store, ask, terms } = await startLetting()
  const rooms = vacantRooms(store).slice(0, 3)
  for (const [index, price] of [200_000, 150_000, 278_000].entries()) rooms[index]!.price = price
  const [first, , joining] = rooms
  const begin = addDays(terms.begin, -30)
  const roomIds = rooms.slice(0, 2).map(({ id }) => id)
  emptyBefore(store, roomIds, begin)
  const contract = signTenantContract(store, { ...terms, begin, roomIds, price: 350_000, periodMonth: 3 })
  collectBill(store, { billId: contract.plannedBillIds[0]!, empId })
  const laterRent = () => stateOf(store, store.bills.get(contract.plannedBillIds[1])!).total

  async function leave(roomId: string, lastDay = addDays(terms.begin, 31)) {
    const day = { id: `${contract.id}~${roomId}`, terminateType: 1, quiteDate: formatDate(lastDay) }
    const { detailList } = await ask<FeeList>('/app2b/renter_contract_extra/break_list', day)
    const billDetails = detailList.filter(line => !line.belongingMeterId)
    await ask('/app2b/renter_contract_extra/break_rent', { ...day, billDetails })
    return netOf(billDetails)
  }
  const refundOf = (deposit: number, rentBill: string | undefined, used: number) => {
    const { begin, end } = store.bills.get(rentBill!)!
    const days = daysBetween(begin, end) + 1
    return -deposit - Math.round((3 * deposit * (days - used)) / days)
  }
  for (const from of [terms.begin, addDays(terms.begin, 16)]) {
    const billed = contract.plannedBillIds.length
    await ask(path('add_house'), { id: contract.id, houseIdList: [joining!.id], beginTime: from })
    expect([contract.price, contract.deposit]).toEqual([628_000, 628_000])
    const [depositBill, rentBill] = contract.plannedBillIds.slice(billed)
    collectBill(store, { billId: depositBill!, empId })
    expect(await leave(joining!.id, addDays(from, 15))).toBe(refundOf(278_000, rentBill, 16))
    expect([contract.price, contract.deposit, laterRent()]).toEqual([350_000, 350_000, 1_050_000])
  }
  expect(await leave(first!.id)).toBe(refundOf(200_000, contract.plannedBillIds[0], 62))
  expect([contract.price, laterRent()]).toEqual([150_000, 450_000])
})

it('holds a quit to the company’s days and rights over lines', async () => {
  const { store, quit, linesOf, day } = await startQuitting()
  const allowDays = (canLaterCurrent: number) =>
    configure(store, { fields: { 'contract.cancelByMaintainer': { quiteDate: { canLaterCurrent } } } })
  allowDays(5)
  expect((await quit(Handling.bill)).msg).toContain('实际离房日期须在')
  allowDays(60)

  const [first, ...rest] = await linesOf()
  const allowed = { onOff: 0, value: JSON.stringify({ feeAdd: '2', feeDelete: '0' }) }
  configure(store, { decisions: { [quitLineRights.mark]: allowed } })
  const refund = { ...first, feeSubjectId: 'other', feeDirection: FeeDirection.pay }
  const tries = { 修改: [{ ...first, amount: 999_999 }], 删除: [], 添加: [first, refund] }
  for (const [word, lines] of Object.entries(tries))
    expect((await quit(Handling.bill, { billDetails: [...lines, ...rest] })).msg).toContain(`不支持${word}`)
  expect(store.endings.get(day.id)).toBeUndefined()
  await quit(Handling.bill, { billDetails: [{ ...first, comment: '已核对' }, ...rest] })
  expect(store.endings.get(day.id)).toBeDefined()
})

it('has a sample contract for each refusal', async () => {
  const { store, ask } = await startLetting()
  const contracts = store.tenantContracts.all().filter(one => one.tenantId === tenantId)
  const obstacles = contracts.filter(({ ended }) => ended).map(one => restoreObstacle(store, one))
  expect(new Set(obstacles)).toEqual(new Set([undefined, ...Object.values(QuitObstacle)]))
  const of = (name: string) => contracts.find(one => customerOf(store, one).name === name)!.id
  const answers = [
    await ask(checkContractCanBreak.path, { id: of('尹知秋') }),
    await ask(preInvoicingCheck.path, { contractId: of('闻人越') }),
    await ask(checkRenewDeposit.path, { id: of('黎初晴') }),
  ]
  expect(answers).toMatchObject([{ isCanBreak: 0 }, { isAllowedHandleBusiness: false }, 1])
})

it.each([
  ['deposit', true, 0],
  ['rent', true, 0],
  ['deposit', false, 1_200_000 - 50_000],
])('counts a reservation’s 500 set against the %s as paid (the rest paid: %s)', async (fee, isPaid, unpaid) => {
  const { store, contract, linesOf, refund } = await startQuitting({ isPaid: false })
  const bill = store.bills.get(contract.plannedBillIds[0])!
  const line = bill.lines.find(one => isDeposit(one) === (fee === 'deposit'))!
  bill.lines.push({ ...line, id: 'earnest', subjectName: EARNEST_CREDIT, direction: FeeDirection.pay, money: 50_000 })
  if (isPaid) collectBill(store, { billId: bill.id, empId })
  expect(netOf(await linesOf())).toBe(unpaid - refund)
})

it('gives back the deposit that was paid under the contract before a renewal', async () => {
  const { store, ask, terms, contract } = await startQuitting()
  const begin = addDays(contract.end, 1)
  const renewal = signTenantContract(store, { ...terms, roomIds: [], begin, end: addMonths(begin, 12), deposit: 0 })
  contract.renewedBy = renewal.id
  renewal.details.contractPid = contract.id
  const query = { id: renewal.id, terminateType: 1, quiteDate: formatDate(begin) }
  const { detailList } = await ask<FeeList>(path('break_list'), query)
  expect(detailList).toContainEqual(expect.objectContaining({ comment: '退还房屋押金', amount: 300_000 }))
})

it('lets a quit from former books be noted on', async () => {
  const { store, ask, contract } = await startQuitting()
  const { id } = contract
  quitTenantContract(store, { id, empId })
  await ask(updateBreakInfo.path, { id, quiteComment: '钥匙已归还' })
  const { renterContractViewDTO } = await ask<{ renterContractViewDTO: ContractRecord }>(path('view'), { id })
  expect(renterContractViewDTO.quiteComment).toBe('钥匙已归还')
})
