// @vitest-environment node
import { expect, it } from 'vitest'
import { billOwner, billSimpleList, bizView, getBillDetail } from '@/areas/bills/api/bills'
import { viewCheckIn } from '@/areas/checkIns/api'
import { viewOwnerContract } from '@/areas/ownerContracts/api/record'
import { getReimbursementAuditView } from '@/areas/payments/api/claims'
import { viewReservation } from '@/areas/reservations/api'
import { getTenantContractView } from '@/areas/tenantContracts/api/record'
import { startWithStaff } from '../approvals/testSetup'

it('lets whoever sees a bill follow it to its record', async () => {
  const { store, agent, bookkeeper } = await startWithStaff()
  const billOf = (source: string) => store.bills.all().find(bill => bill.source === source && bill.sourceId)!
  const claimed = store.bills.all().find(({ cause }) => cause?.kind === 'reimbursement')!
  for (const who of [agent, bookkeeper]) {
    const follow = async (id: string) => (await who(getBillDetail, { id })).data
    const codes = [
      (await who(viewCheckIn, { id: (await follow(billOf('checkIn').id)).bizId })).code,
      (await who(viewReservation, { id: (await follow(billOf('reservation').id)).houseBookId! })).code,
      (await who(getTenantContractView, { id: (await follow(billOf('tenantContract').id)).bizId })).code,
      (await who(viewOwnerContract, { id: (await follow(billOf('ownerContract').id)).bizId })).code,
      (await who(getReimbursementAuditView, { id: (await follow(claimed.id)).reimbursementId! })).code,
    ]
    expect(codes).toEqual(Array(5).fill('200'))
  }
})

it('shows the bills of a stay, and no others, to whoever may see the stay alone', async () => {
  const { store, steward } = await startWithStaff()
  const codes = ['checkIn', 'tenantContract'].map(async source => {
    const { id, sourceId } = store.bills.all().find(bill => bill.source === source && bill.sourceId)!
    const bizType = source === 'checkIn' ? billOwner.checkIn : billOwner.tenantContract
    const list = await steward(billSimpleList, { bizType, id: sourceId, current: 1, size: 10 })
    return [list.code, (await steward(bizView, { id })).code]
  })
  expect(await Promise.all(codes)).toEqual([
    ['200', '200'],
    ['400', '400'],
  ])
})
