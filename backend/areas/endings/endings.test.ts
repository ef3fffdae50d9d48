import { expect, it } from 'vitest'
import { BillStatus } from '@/areas/bills/codes'
import type { FeeList } from '@/areas/endings/api'
import { Handling } from '@/areas/endings/codes'
import { netOf } from '@/areas/endings/rules/settlement'
import { addDays, addMonths, today } from '../../clock'
import { daysBetween, formatDate } from '@/core/date'
import { collectBill, methodByTag, stateOf } from '../bills/bills'
import { signTenantContract } from '../tenantContracts/actions'
import { empId, startLetting } from '../tenantContracts/testSetup'
import { billsOfEnding } from './state'

const path = (name: string) => `/app2b/renter_contract/${name}`

/** A lease at 3,000 a month whose first quarter and deposit are paid, to be left on its 30th day. */
async function startQuitting() {
  const backend = await startLetting()
  const { store, ask, terms } = backend
  const begin = today(store)
  const contract = signTenantContract(store, { ...terms, roomIds: [], periodMonth: 3 })
  const { id } = contract
  collectBill(store, { billId: contract.plannedBillIds[0]!, empId })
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
  const { store, contract, quit, refund } = await startQuitting()
  await quit(handling)
  expect((await quit(handling)).msg).toBe('合同已退租或作废')
  expect(billsOfEnding(store, contract.id).map(bill => stateOf(store, bill))).toMatchObject([
    { total: -refund, status, isUnderWay },
  ])
  expect(contract.plannedBillIds.slice(1).map(id => store.bills.get(id)!.closed)).toEqual(['void', 'void', 'void'])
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
