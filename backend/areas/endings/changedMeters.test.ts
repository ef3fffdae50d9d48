// What somebody has on a meter, or owes for it, when the meter changes before they are settled with.
import { expect, it } from 'vitest'
import type { FeeList } from '@/areas/endings/api'
import { Handling } from '@/areas/endings/codes'
import { netOf } from '@/areas/endings/rules/settlement'
import { setAllocationMode, setPaymentMode } from '@/areas/meters/api/operations'
import { houseBizHouseMakeTag } from '@/areas/houses/api/houses'
import { TagType } from '@/areas/houses/codes'
import { AllocationMode, PaymentMode } from '@/areas/meters/codes'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { formatDate } from '@/core/date'
import { toFen } from '@/core/money'
import { addDays, DAY, today } from '../../clock'
import { stateOf } from '../bills/state'
import { vacantRooms } from '../houses/testRooms'
import { bindMeter, unbindMeter } from '../meters/actions'
import { openMeter } from '../meters/holders'
import { currentContract, quitTenantContract, signTenantContract } from '../tenantContracts/actions'
import { startLetting } from '../tenantContracts/testSetup'
import { balancesOf } from './meters'
import { billsOfEnding, leaverOf } from './state'

const path = (name: string) => `/app2b/renter_contract/${name}`

async function start(place: 'own' | 'flat' | 'hall', paymentMode: PaymentMode) {
  const backend = await startLetting()
  const { store, ask, terms } = backend
  const flat = store.houses.rooms.get('h25')!
  const own = place === 'flat' ? store.houses.rooms.get('h25e')! : vacantRooms(store).find(one => one.home.buildingId)!
  own.setStatus = undefined
  const hall = store.houses.rooms.get(`${own.home.buildingId}u${own.home.unit}hall`)
  const roomId = { own, flat, hall }[place]!.id
  for (const other of store.meters.by('room', roomId)) unbindMeter(store, other)
  const device = { ...store.meters.get('electric_h2')!, id: 'changed', outdoorUnitId: undefined, paymentMode }
  const meter = bindMeter(store, roomId, { ...device, reading: 1000 }, { unitPrice: 1 })
  const { id } = signTenantContract(store, { ...terms, roomIds: [own.id] })
  openMeter(store, meter)
  const day = { id, terminateType: 1, quiteDate: formatDate(terms.begin) }
  return {
    ...backend,
    ...{ meter, id, roomId: own.id, day },
    /** What the settlement asks for on account of the meter. */
    async owed() {
      const { detailList } = await ask<FeeList>(path('break_list'), day)
      return netOf(detailList.filter(line => line.belongingMeterId === meter.id))
    },
  }
}
type Started = Awaited<ReturnType<typeof start>>

const { prepaid, postpaid } = PaymentMode
const unbind = ({ store, meter }: Started) => unbindMeter(store, meter)
const switchTo = (paymentMode: PaymentMode) => (app: Started) =>
  app.ask(setPaymentMode.electric.path, { electricMeterIdList: [app.meter.id], paymentMode, overdraft: 0 })
function openForNext({ store, terms, meter, roomId }: Started) {
  signTenantContract(store, { ...terms, begin: addDays(terms.begin, 1), roomIds: [roomId] })
  openMeter(store, meter)
}
function letAndUnbind(app: Started) {
  openForNext(app)
  unbind(app)
}

it.each([
  ['unbound', prepaid, unbind],
  ['switched to credit', prepaid, switchTo(postpaid)],
  ['unbound under the next tenant', prepaid, letAndUnbind],
  ['unbound', postpaid, unbind],
  ['switched to prepayment', postpaid, switchTo(prepaid)],
  ['unbound under the next tenant', postpaid, letAndUnbind],
])(
  'keeps what a former tenant had on a meter that is %s for their checkout (payment mode %i)',
  async (_, mode, change) => {
    const app = await start('own', mode)
    if (mode === prepaid) app.meter.balance = 141.7
    else app.meter.reading += 165.6
    await app.ask(path('break_without_settlement'), app.day)
    const before = await app.owed()
    await change(app)
    expect([before, await app.owed()]).toEqual(mode === prepaid ? [-14_170, -14_170] : [16_560, 16_560])
  },
)

const stopSharing = ({ ask, meter }: Started) =>
  ask(setAllocationMode.path, { electricMeterIdList: [meter.id], pubAllocationMode: AllocationMode.none })
const leaveOut = ({ ask, roomId }: Started) =>
  ask(houseBizHouseMakeTag.path, { houseId: roomId, tagType: TagType.noElectricityShare, onOff: 1 })

it.each([
  ['unbound', 'own', prepaid, unbind],
  ['switched to credit', 'own', prepaid, switchTo(postpaid)],
  ['opened for the next tenant', 'own', prepaid, openForNext],
  ['unbound', 'own', postpaid, unbind],
  ['no longer shared', 'flat', prepaid, stopSharing],
] as const)('settles the same again when a quit is edited or made anew after its meter was %s', async (...row) => {
  const [, place, mode, change] = row
  const app = await start(place, mode)
  const { store, ask, meter, id, roomId, day } = app
  if (mode === postpaid) {
    meter.reading += 141.7
    // It had been changed before, too.
    store.tenantContracts.get(id)!.keptBalances.push({ meterId: meter.id, money: -500 })
  } else Object.assign(meter, { balance: 141.7, roomBalances: place === 'flat' ? { [roomId]: 14_170 } : undefined })
  async function settle(more = {}) {
    const { detailList: billDetails } = await ask<FeeList>(path('break_list'), day)
    await ask(path('break_rent'), { ...day, ...more, billDetails, renterPayMethodType: Handling.bill })
    return stateOf(store, billsOfEnding(store, id)[0]!).outstanding
  }
  const before = await settle()
  await change(app)
  // Once more, since the first edit has put the money aside.
  expect([await settle({ isEdit: 1 }), await settle({ isEdit: 1 })]).toEqual([before, before])
  if (change === openForNext) return
  await ask(path('restore_quit'), { id })
  expect(await settle()).toBe(before)
})

it('charges what was used on credit once, though its meter has changed its payment mode and its tenant since', async () => {
  const app = await start('own', postpaid)
  app.meter.reading += 45
  await app.ask(path('break_without_settlement'), app.day)
  await switchTo(prepaid)(app)
  const { detailList: billDetails } = await app.ask<FeeList>(path('break_list'), app.day)
  await app.ask(path('break_checkout'), { ...app.day, billDetails, renterPayMethodType: Handling.bill })
  openForNext(app)
  expect(await app.owed()).toBe(4500)
})

it('hands on to a renewal what waits for the checkout', async () => {
  const app = await start('own', prepaid)
  const { store, ask, terms, meter, id, roomId, day } = app
  meter.balance = 50
  await ask(path('break_without_settlement'), day)
  unbind(app)
  await ask(path('restore_quit'), { id })
  const renewal = signTenantContract(store, {
    ...{ ...terms, begin: addDays(terms.end, 1), end: addDays(terms.end, 30), roomIds: [roomId] },
    details: { ...store.tenantContracts.get(id)!.details, signType: SigningKind.renewal, contractPid: id },
  })
  expect(balancesOf(store, leaverOf(store, 'tenantContract', renewal.id)).map(({ money }) => money)).toContain(5000)
})

it.each([
  ['who leaves today', 0, 0],
  ['who leaves in two days', 2, 2000],
])('leaves a flat’s last tenant, %s, out of what its meter counts after them', async (_, days, more) => {
  const { store, ask, wait, terms, meter, id, roomId, day } = await start('flat', postpaid)
  const lastDay = addDays(terms.begin, days)
  const owed = () => balancesOf(store, leaverOf(store, 'tenantContract', id), lastDay).map(({ money }) => money)
  for (const { id: other } of store.houses.rooms.by('home', meter.roomId).filter(room => room.id !== roomId))
    if (currentContract(store, other))
      quitTenantContract(store, { id: currentContract(store, other)!.id, empId: '', time: addDays(today(store), -1) })
  meter.reading += 100
  const before = owed()
  await ask(path('break_without_settlement'), { ...day, quiteDate: formatDate(lastDay) })
  wait(10 * DAY)
  meter.reading += 100
  expect([before, owed()]).toEqual([[-10_000], [-10_000 - more]])
})

it.each([
  ['no room shares in it', stopSharing],
  ['the room is left out', leaveOut],
])('gives a room its balance on its flat’s meter back once %s, and leaves the power on', async (_, change) => {
  const app = await start('flat', prepaid)
  const { store, meter, id, roomId, owed } = app
  Object.assign(meter, { balance: 99.4, roomBalances: { [roomId]: 9940 } })
  expect(await owed()).toBe(-9940)
  await change(app)
  expect([await owed(), stateOf(store, store.bills.by('source', id).at(-1)!).outstanding]).toEqual([0, -9940])
  expect([toFen(meter.balance), meter.isCutOff]).toEqual([9940, false])
})

it.each([
  ['flat', 'no room shares in it', stopSharing],
  ['flat', 'the room is left out', leaveOut],
  ['hall', 'no room shares in it', stopSharing],
] as const)('settles a tenant’s share in the power of the %s that was used before %s', async (place, _, change) => {
  const app = await start(place, postpaid)
  app.meter.reading += 100
  const before = await app.owed()
  await change(app)
  app.meter.reading += 100
  expect([before > 0, await app.owed()]).toEqual([true, before])
})
