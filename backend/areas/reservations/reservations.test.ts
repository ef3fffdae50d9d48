// @vitest-environment node
import { expect, it } from 'vitest'
import { collectBill } from '../bills/bills'
import { signTenantContract } from '../tenantContracts/actions'
import { empId, startLetting, tenantId } from '../tenantContracts/testSetup'
import { book } from './actions'

it('turns a paid reservation into a contract, once', async () => {
  const { store, ask, terms, view } = await startLetting()
  const { customerId, signEmpId, begin } = terms
  const reservation = book(store, { tenantId, roomId: 'h1', customerId, signEmpId, money: 50_000, signDate: begin })
  const status = async () =>
    (await ask<{ bookStatus: number }[]>('/app2b/house/house_book_list', { houseId: 'h1', housePid: '' }))[0]!
      .bookStatus
  expect([await status(), (await view('h1')).isHasBook]).toEqual([1, 1])
  collectBill(store, { billId: store.bills.by('source', reservation.id)[0]!.id, empId })
  expect(await status()).toBe(2)
  signTenantContract(store, { ...terms, roomIds: ['h1'], reservationId: reservation.id })
  expect([await status(), (await view('h1')).isHasBook]).toEqual([3, 0])
  expect(() => signTenantContract(store, { ...terms, roomIds: ['h5c'], reservationId: reservation.id })).toThrow(
    '预定已使用或已失效',
  )
})
