// @vitest-environment node
import { expect, it } from 'vitest'
import type { Page } from '@/core/endpoint'
import type { BillEntry } from '@/areas/bills/api/bills'
import type { HouseView } from '@/areas/houses/api/view'
import { DAY } from '../../clock'
import { collectBill } from '../bills/bills'
import { checkIn } from '../checkIns/actions'
import { vacantRooms } from '../houses/testRooms'
import { book } from '../reservations/actions'
import { currentContract, quitTenantContract, signTenantContract } from './actions'
import { empId, startLetting, tenantId } from './testSetup'
import { AuditStatus } from '@/areas/approvals/codes'
import { voidTenantContract } from '@/areas/tenantContracts/api/contracts'
import type { ContractEntry } from '@/areas/tenantContracts/api/ofHouse'
import { playApproval } from '../approvals/seed'
import { startWithStaff } from '../approvals/testSetup'

// Follows one lease of `h1` from signing to quitting. The steps build on each other, so their
// order matters.
it('lets a house by signing, settles bills by collecting and frees it by quitting', async () => {
  const { store, ask, terms, view } = await startLetting()
  // `contract` is declared further down. That works because it is read only when `bills` is
  // called, which must not happen before the signing.
  const bills = (query: object = {}) =>
    ask<Page<BillEntry>>('/app2b/bill/list', { bizType: 2, id: contract.id, current: 1, size: 20, ...query })
  // The search is narrowed to `h1`, so a total of 1 means that the house is on offer.
  const isOffered = async () =>
    (await ask<Page<object>>('/app2b/house_map/list_vacant_house_quick', { houseId: 'h1', current: 1, size: 10 }))
      .total === 1
  expect(await view('h1')).toMatchObject({ status: 1, contractId: '' })
  expect(await isOffered()).toBe(true)

  const contract = signTenantContract(store, { ...terms, roomIds: ['h1'] })
  expect(await view('h1')).toMatchObject({
    status: 3,
    contractId: contract.id,
    vacantDays: 0,
    isBillReceivable: 1,
    renterContractInfo: { renterName: '沈佳宜' },
  })
  expect(await isOffered()).toBe(false)
  const { total, records } = await bills()
  // A lease of twelve months makes twelve bills. The first asks for 600_000, twice the monthly
  // price of 300_000, and the second for one month.
  expect([total, records[0]!.totalMoney, records[1]!.totalMoney]).toEqual([12, 600_000, 300_000])

  collectBill(store, { billId: records[0]!.id, money: 100_000, empId })
  // 100_000 of 600_000 is paid, which leaves 500_000 open.
  expect((await bills()).records[0]).toMatchObject({ billStatus: 1, occurredMoney: 100_000, notOccurredMoney: 500_000 })
  // One more than the open 500_000 is already too much.
  expect(() => collectBill(store, { billId: records[0]!.id, money: 500_001, empId })).toThrow('不能超过未结金额')
  // Without `money` the whole remainder is collected, so this bill becomes the only one with
  // status 2.
  collectBill(store, { billId: records[0]!.id, empId })
  expect((await bills({ billStatus: 2 })).total).toBe(1)
  expect(await view('h1')).toMatchObject({ isBillReceivable: 0, isBillOverdue: 0 })

  quitTenantContract(store, { id: contract.id, empId })
  expect(await view('h1')).toMatchObject({ status: 1, contractId: '', vacantDays: 0 })
  // Of twelve bills one was paid; the other eleven end up with status 9.
  expect((await bills({ billStatus: 9 })).total).toBe(11)
  expect(await ask('/app2b/house/list_no_break_by_house_id', { id: 'h1' })).toEqual([])
  expect(await isOffered()).toBe(true)
})

// The waits add up, so the four checks happen 0, 1, 346 and 376 days after the signing.
it('falls due, overdue and out of its lease as time passes', async () => {
  const { store, terms, post, signIn, wait } = await startLetting()
  signTenantContract(store, { ...terms, roomIds: ['h1'] })
  const afterDays = async (days: number) => {
    wait(days * DAY)
    // Signs in again after every wait and posts with the new token; the `ask` helper would go on
    // using the one from the set-up.
    const { token } = await signIn('13800000001')
    const { isBillOverdue, contractStatus, renterRemainingDays } = (
      await post<HouseView>('/app2b/house_whole/view', { houseId: 'h1' }, token)
    ).data
    return { isBillOverdue, contractStatus, isOver: renterRemainingDays! < 0 }
  }
  // The first bill isn't overdue on the day of signing, but it is one day later.
  expect(await afterDays(0)).toEqual({ isBillOverdue: 0, contractStatus: 2, isOver: false })
  expect(await afterDays(1)).toEqual({ isBillOverdue: 1, contractStatus: 2, isOver: false })
  // Day 346 still lies within the twelve months, though the status has moved on to 4. Day 376 is
  // past the end, so the remaining days are negative.
  expect(await afterDays(345)).toEqual({ isBillOverdue: 1, contractStatus: 4, isOver: false })
  expect(await afterDays(30)).toEqual({ isBillOverdue: 1, contractStatus: 5, isOver: true })
})

// The house asked for is the second of the contract, so an answer that simply took the first
// room's name would fail.
it('calls a contract about several rooms by the one that was asked for', async () => {
  const { store, ask, terms } = await startLetting()
  const [one, other] = vacantRooms(store).filter(({ home }) => home.buildingId)
  const { id } = signTenantContract(store, { ...terms, roomIds: [one!.id, other!.id] })
  const list = await ask<ContractEntry[]>('/app2b/house/renter_contract_list', { houseId: other!.id })
  expect(list.find(contract => contract.id === id)?.roomName).toBe(other!.name)
})

// Each house of the sample data runs into a different refusal, which is why the exact messages are
// compared.
it('refuses tenants where a lock, an owner or another tenant is in the way', async () => {
  const { store, terms } = await startLetting()
  // Returns a function, since `toThrow` has to make the call itself to catch the error.
  const sign = (roomId: string) => () => signTenantContract(store, { ...terms, roomIds: [roomId] })
  expect(sign('h3')).toThrow('房源处于锁房状态，不可添加合同')
  expect(sign('h4')).toThrow('房源已关闭，不可添加合同')
  expect(sign('h8')).toThrow('房源存在正常退的业主合同，不支持录入租客合同！')
  expect(sign('h2')).toThrow('所选房源已有租客合同')
  expect(sign('h11c')).toThrow('所选房源已有入住信息')
  expect(sign('h5')).toThrow('请选择具体的房间')
  const { customerId, signEmpId, begin } = terms
  // The lock on `h3` stands in the way of a reservation and a check-in as well, not just of a
  // contract.
  expect(() => book(store, { tenantId, roomId: 'h3', customerId, signEmpId, money: 1, signDate: begin })).toThrow(
    '不可添加预定',
  )
  expect(() => checkIn(store, { tenantId, roomId: 'h3', customerId, signEmpId, begin })).toThrow('不可添加入住')
})

// The administrator's request answers with `auditFlag` 0 and the contract is gone at once. The
// agent's answers with 1 and changes nothing until the approval is passed.
it('declares a contract void at once, or once its approvers agree', async () => {
  const { store, administrator, agent } = await startWithStaff()
  // The id is noted while the contract is still current, to find it again after it has been
  // voided.
  const { id } = currentContract(store, 'h17')!
  const invalidReason = '录入有误'
  expect(
    (await administrator(voidTenantContract, { id: currentContract(store, 'h6')!.id, invalidReason })).data,
  ).toEqual({ auditFlag: 0 })
  expect(currentContract(store, 'h6')).toBeUndefined()
  expect((await agent(voidTenantContract, { id, invalidReason })).data).toEqual({ auditFlag: 1 })
  expect(currentContract(store, 'h17')?.id).toBe(id)
  playApproval(store, id, AuditStatus.passed)
  // Read by id, because a voided contract is no longer the current one of its house.
  expect(store.tenantContracts.get(id)!.ended).toMatchObject({ how: 'void', reason: invalidReason })
})
