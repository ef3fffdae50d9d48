/*
 * Runs check-ins against a started backend, from registration through billing, renewal and editing
 * to voiding and deletion. `start` signs in, picks a vacant room and returns helpers that post
 * requests and list open bills; `startReserved` builds on it with a paid reservation. Most
 * expectations are written as due day and open amount, so they pin down proration, due days and
 * credits together. Amounts are whole fen: 310_000 stands for 3,100.
 */
import { expect, test } from 'vitest'
import type { CheckInPayload } from '@/areas/checkIns/api'
import { PersonRole } from '@/areas/checkIns/codes'
import { formatDate, parseDate } from '@/core/date'
import { startBackend } from '../../testBackend'
import { collectBill, stateOf } from '../bills/bills'
import { leaverOf } from '../endings/state'
import { balanceLines } from '../endings/lines'
import { isLettable } from '../houses/rooms'
import { statusOf } from '../houses/state'
import { RoomStatus } from '@/areas/houses/codes'
import { book } from '../reservations/actions'
import { addCustomer } from '../people/customers'
import { billOpenStays } from './billing'

const tenantId = '26800138'
const empId = 'e138001'
const day = (text: string) => parseDate(text)!.getTime()
const person = (name: string, phone = '') => ({ name, phone, idNo: '' })

async function start() {
  const backend = await startBackend()
  const { store } = backend
  const { token } = await backend.signIn('13800000001')
  // The path is glued straight onto the prefix, so `/add` reaches the stay itself and
  // `_person/add` the people in it.
  const post = <Data>(path: string, body: object) => backend.post<Data>(`/app2b/house_check_in${path}`, body, token)
  // The room must be free of residents and reservations, or the check-in under test would be
  // refused. Its limit of two people is what the test of one person too many counts on.
  const room = store.houses.rooms
    .by('tenant', tenantId)
    .find(
      one =>
        isLettable(one) &&
        one.userLimit === 2 &&
        statusOf(store, one) === RoomStatus.vacant &&
        !store.reservations.by('room', one.id).length,
    )!
  // `more` is spread last, so a test can replace a default and also take one away: `endTime:
  // undefined` makes a stay without an end.
  const payload = (more: Partial<CheckInPayload> = {}) => ({
    ...{ houseId: room.id, beginTime: day('2040-03-17'), endTime: day('2040-05-15'), price: 310_000, deposit: 100_000 },
    ...{ periodMonth: 1, settlementDay: 1, settlementMonth: 1, prePayDays: 3, signEmpId: empId, signTime: store.now() },
    perfectInfo: person('沈佳宜', '13612345678'),
    ...more,
  })
  const add = async (more?: Partial<CheckInPayload>) => (await post<{ id: string }>('/add', payload(more))).data.id
  /** The bills that still count, as "due: what is open". */
  const owed = (id: string) =>
    store.bills
      .by('source', id)
      .filter(bill => !bill.closed && stateOf(store, bill).outstanding)
      .map(bill => `${formatDate(bill.due)}: ${stateOf(store, bill).outstanding}`)
  return { ...backend, post, room, payload, add, owed }
}

test('bills the days up to the first settlement day, then month by month; an extension adds its days only', async () => {
  const { add, owed, post } = await start()
  const id = await add()
  // The deposit comes first. March 17 to 31 is 15 of 31 days, so 310000 × 15 / 31 = 150000. April
  // is a whole month, due three days before it begins, on March 29. May 1 to 15 is 15 of 31 days
  // again, 150000, due on April 28.
  const first = ['2040-03-17: 100000', '2040-03-17: 150000', '2040-03-29: 310000', '2040-04-28: 150000']
  expect(owed(id)).toEqual(first)

  const extension = { checkInId: id, newBeginTime: day('2040-05-16'), newEndTime: day('2040-06-30') }
  await post('/renew', extension)
  // The old bills stay as they were. May 16 to 31 adds 16 of 31 days, 160000, and June adds a
  // whole month, due three days before June 1.
  expect(owed(id)).toEqual([...first, '2040-05-16: 160000', '2040-05-29: 310000'])
  // Sending the same extension twice must not bill twice: the stay now ends on June 30, so May 16
  // is no longer the day after its end.
  expect((await post('/renew', extension)).msg).toBe('入住周期已变更，请刷新后重试')
})

test('a stay with an end can have another rent, and is settled on the same days as before', async () => {
  const { add, owed, post } = await start()
  const id = await add()
  expect((await post<{ isAutoSettlement: number }>('/view', { id })).data.isAutoSettlement).toBe(0)
  const none = { settlementDay: null, settlementMonth: null }
  const days = { beginTime: '2040-03-17', endTime: '2040-05-15' }
  // Without automatic settlement the handler leaves the settlement fields out of the new terms, so
  // the nulls sent here don't wipe the stored day. The bills keep their due days and double with
  // the rent, 150000 becoming 300000.
  await post('/edit', { id, ...days, ...none, price: 620_000, deposit: 100_000, isAutoSettlement: 0 })
  expect(owed(id)).toEqual(['2040-03-17: 100000', '2040-03-17: 300000', '2040-03-29: 620000', '2040-04-28: 300000'])
})

/** A stay for 5,000 at once with a deposit of 1,000, out of a paid reservation. */
async function startReserved(money: number) {
  const backend = await start()
  const { add, post, store, room } = backend
  const customerId = addCustomer(store, { tenantId, name: '沈佳宜', phone: '13612345678' }).id
  const reservation = book(store, {
    tenantId,
    customerId,
    roomId: room.id,
    money,
    signDate: day('2040-03-17'),
    signEmpId: empId,
  })
  // The reservation's own bill has to be paid before the check-in, since planning a stay credits
  // what was paid and not what was booked.
  collectBill(store, { billId: store.bills.by('source', reservation.id)[0]!.id, empId })
  const id = await add({ periodMonth: 99, price: 500_000, extraScene: { bizId: reservation.id, mark: 'house_book' } })
  // `place` indexes the bills made for the stay: 0 is the deposit, 1 the rent. A negative place
  // counts from the end and so reaches the bills made last.
  const pay = (place: number) => collectBill(store, { billId: store.bills.by('source', id).at(place)!.id, empId })
  const edit = (price: number, deposit: number) =>
    post('/edit', { id, beginTime: '2040-03-17', endTime: '2040-05-15', price, deposit })
  const depositHeld = () =>
    balanceLines(store, leaverOf(store, 'checkIn', id), day('2040-05-15')).find(line => line.comment === '退还房屋押金')
      ?.amount
  return { ...backend, id, reservation, pay, edit, depositHeld }
}

test('what was paid for the reservation and for the stay counts once, also after the terms have changed', async () => {
  const { id, owed, pay, edit, depositHeld } = await startReserved(30_000)
  // The reservation's 30000 goes towards the deposit of 100000, which leaves 70000 open, and the
  // rent is untouched.
  expect(owed(id)).toEqual(['2040-03-17: 70000', '2040-03-17: 500000'])
  pay(0)
  await edit(450_000, 150_000)
  // For the deposit, 30000 from the reservation and 70000 from the first bill are already paid, so
  // 50000 of the new 150000 is open. Had the reservation been counted again, less would be left.
  expect(owed(id)).toEqual(['2040-03-17: 50000', '2040-03-17: 450000'])
  // The remade bills are again deposit, then rent, so the last but one is the deposit of 50000.
  // With it, 30000 + 70000 + 50000 = 150000 is held.
  pay(-2)
  expect(depositHeld()).toBe(150_000)
})

test('paid rent never turns into deposit when the terms change', async () => {
  const { id, owed, pay, edit } = await startReserved(30_000)
  pay(1)
  await edit(600_000, 100_000)
  // The paid 500000 counts for rent alone: 600000 leaves 100000 open. The deposit still owes
  // 70000, as it did before the edit.
  expect(owed(id)).toEqual(['2040-03-17: 70000', '2040-03-17: 100000'])
})

test('a deposit that the reservation covers in full is held all the same', async () => {
  const { id, owed, depositHeld } = await startReserved(100_000)
  expect([owed(id), depositHeld()]).toEqual([['2040-03-17: 500000'], 100_000])
})

test.each([
  ['waits again', false, undefined],
  ['stays used once the stay was paid for', true, 'used'],
])('after its stay is voided, a reservation %s', async (_, isPaid, ended) => {
  const { id, post, pay, reservation } = await startReserved(100_000)
  // Place 1 is still the rent, although the reservation has covered the whole deposit.
  if (isPaid) pay(1)
  await post('/void', { id })
  expect(reservation.ended?.how).toBe(ended)
})

test('a stay without an end gets each bill as it falls due', async () => {
  const { add, owed, store } = await start()
  const id = await add({ endTime: undefined, deposit: 0 })
  expect(owed(id)).toEqual(['2040-03-17: 150000'])
  // The stay is billed until March 31 and bills fall due three days ahead. On the 28th, 28 + 3
  // reaches the 31st but doesn't pass it, so nothing is added. The 29th adds April, and the 30th
  // must not add it again. The copied store differs in its clock only.
  for (const today of ['2040-03-28', '2040-03-29', '2040-03-30']) billOpenStays({ ...store, now: () => day(today) })
  // Cuts off the due day with its colon and space, 12 characters, to compare amounts alone.
  expect(owed(id).map(line => line.slice(12))).toEqual(['150000', '310000'])
})

test('refuses one person too many, a taken room and a blacklisted number, and writes nothing then', async () => {
  const { add, post, payload, store } = await start()
  const refusal = async (more: Partial<CheckInPayload>) => (await post('/add', payload(more))).msg
  const bills = store.bills.size
  // The occupant counts as well: with two co-residents that makes three people in a room for two.
  expect(await refusal({ togetherPersonList: [person('甲'), person('乙')] })).toBe('此房源同一入住周期内最多入住2人')
  expect(await refusal({ perfectInfo: person('钱守义', '13900004444') })).toBe('钱守义已被加入黑名单')
  expect(store.bills.size).toBe(bills)

  const id = await add({ togetherPersonList: [person('甲')] })
  expect(await refusal({})).toBe('所选房源已有入住信息，无法办理入住')
  expect((await post('_person/add', { ...person('乙'), checkInId: id, type: 2 })).msg).toContain('最多入住2人')
  // The handler adds the person before it counts places, so this checks that a refused request
  // leaves the list unchanged.
  expect(store.checkIns.get(id)!.coResidents).toHaveLength(1)
})

test('voiding frees the room and drops the bills; only then can the stay be deleted', async () => {
  const { add, post, owed, store, room } = await start()
  const id = await add()
  expect((await post('/delete', { id })).msg).toBe('只有已作废的入住才可删除')
  await post('/void', { id })
  await post('/delete', { id })
  expect([owed(id), statusOf(store, room)]).toEqual([[], RoomStatus.vacant])
  expect((await post<{ total: number }>('/list', { id })).data.total).toBe(0)
})

test("corrects an occupant's name everywhere, and puts nobody else's name on their other stays", async () => {
  const { add, post, store } = await start()
  const id = await add()
  const stay = store.checkIns.get(id)!
  const { customerId } = stay
  const edit = (name: string, phone: string) =>
    post('_person/edit', { ...person(name, phone), checkInId: id, type: PersonRole.occupant, fileIds: [] })
  await edit('沈佳怡', '13612345678')
  expect(stay.customerId).toBe(customerId)
  await edit('李志强', '13711112222')
  // The first edit keeps the phone and so renames the customer. The second changes name and phone,
  // so the stay passes to another customer and the earlier one keeps the corrected name.
  expect([customerId, stay.customerId].map(one => store.customers.get(one)!.name)).toEqual(['沈佳怡', '李志强'])
})
