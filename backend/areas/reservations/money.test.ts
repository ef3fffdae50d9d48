// @vitest-environment node
import { expect, it } from 'vitest'
import type { BookRecord, SavedReservation } from '@/areas/reservations/api'
import { HOUR } from '../../clock'
import { configure, off } from '../../core/companySettings'
import { collectBill, methodByTag } from '../bills/bills'
import { amountsOf, stateOf, validFlows } from '../bills/state'
import { pressOnPage } from '../outside/testVisit'
import { signTenantContract, voidTenant } from '../tenantContracts/actions'
import { empId, startLetting } from '../tenantContracts/testSetup'

async function startReserving() {
  const backend = await startLetting()
  const { store, post, token, ask } = backend
  const send = <Data>(name: string, body: object) => post<Data>(`/app2b/house_book/${name}`, body, token)
  const paid = { paymentMethod: methodByTag('BANK_TRANSFER'), practicalTime: store.now() }
  const add = (more = {}) =>
    send<SavedReservation>('add', {
      houseId: 'h1',
      name: '林小满',
      phone: '13711112222',
      money: 50_000,
      bookType: 1,
      ...paid,
      ...more,
    })
  const flowsOf = (id: string) =>
    store.bills.by('source', id).flatMap(bill => validFlows(store, bill).map(flow => amountsOf(flow).money))
  return {
    ...backend,
    send,
    paid,
    add,
    flowsOf,
    record: (id: string) => ask<BookRecord>(`/app2b/house_book/view?id=${id}`),
  }
}

it('gives back no more than has come, and restores only while nothing has gone back', async () => {
  const { store, send, add, record, flowsOf } = await startReserving()
  const { id } = (await add()).data
  expect((await add()).msg).toContain('已有预定')
  expect((await send('cancel', { id, refundMoney: 50_001 })).msg).toContain('不能大于')
  expect((await send('cancel', { id, refundMoney: 30_000, refundMode: 2 })).msg).toContain('线下交易')

  await send('cancel', { id, refundMoney: 0 })
  await send('cancel_revert', { id })
  expect([(await record(id)).bookStatus, flowsOf(id)]).toEqual([2, [50_000]])

  await send('cancel', { id, refundMoney: 30_000 })
  expect(store.reservations.get(id)!.refund).toMatchObject({ money: 30_000, penalty: 20_000 })
  collectBill(store, { billId: store.reservations.get(id)!.refund!.billId!, empId })
  expect(flowsOf(id)).toEqual([50_000, -30_000])
  expect((await send('cancel_revert', { id })).msg).toContain('不可还原')
})

it('refunds through the wallet only what came through it', async () => {
  const { store, send, paid, add, flowsOf } = await startReserving()
  const lines = store.wallet.lines.all().length
  const { id, h5PayUrl } = (await add({ bookType: 2 })).data
  await pressOnPage(h5PayUrl!, 'pay')
  const more = { id, traceId: 'once', money: 20_000, receiptStatus: 1, ...paid }
  await send('deposit_append', more)
  await send('deposit_append', more)
  await send('cancel', { id, refundMoney: 60_000, refundMode: 2 })
  expect(flowsOf(id)).toEqual([50_000, 20_000, -50_000])
  expect(
    store.wallet.lines
      .all()
      .slice(lines)
      .map(({ change }) => change),
  ).toEqual([50_000, -50_000])
  const refund = store.bills.get(store.reservations.get(id)!.refund!.billId)!
  expect(stateOf(store, refund).outstanding).toBe(-10_000)
})

it('frees the room when the deposit is not paid in time', async () => {
  const { add, wait, record } = await startReserving()
  const { id, h5PayUrl } = (await add({ bookType: 2 })).data
  wait(3 * HOUR)
  expect((await record(id)).bookStatus).toBe(6)
  expect((await pressOnPage(h5PayUrl!, 'pay')).msg).toBe('账单已失效')
  expect((await add()).code).toBe('200')
})

it('reserves a let room only where the company allows it', async () => {
  const { store, terms, add, send } = await startReserving()
  signTenantContract(store, { ...terms, roomIds: ['h1'] })
  await send('obsolete', { id: (await add()).data.id })
  configure(store, { decisions: { BOOKING_ALLOW_RENTED_HOUSE: off } })
  expect((await add()).msg).toBe('所选房源已有租客合同，无法添加预定')
})

it('waits again, with its deposit, when the contract that it became is voided unpaid', async () => {
  const { store, terms, add, send, record } = await startReserving()
  const { id } = (await add()).data
  const contract = signTenantContract(store, { ...terms, roomIds: ['h1'], reservationId: id })
  voidTenant(store, contract.id, empId, { reason: '录错了' })
  expect((await record(id)).bookStatus).toBe(2)
  expect((await send('cancel', { id, refundMoney: 50_000 })).code).toBe('200')
})
