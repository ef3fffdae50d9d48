// @vitest-environment node
import { expect, it } from 'vitest'
import type { ContractHouseEntry } from '@/areas/houses/api/links'
import { book } from '../reservations/actions'
import { signTenantContract } from '../tenantContracts/actions'
import { startLetting } from '../tenantContracts/testSetup'
import { isLettable } from './rooms'
import { statusOf } from './state'

/**
 * The test below expects `bizId` to hold the contract's id, so this path has to reach the handler
 * that leaves `bizId` as it is, not the one that moves the id to `contractId`.
 */
const CONTRACTS = '/app2b/contract_pub/manyhouse_auto_complete_search'

it('lets the room once a contract is tied to it, and finds the contract by its tenant', async () => {
  const { store, post, token, ask, terms, signIn } = await startLetting()
  // Signed without a room, so that tying it to one is left to the calls below.
  const { id } = signTenantContract(store, { ...terms, roomIds: [] })
  const link = async (houseId: string, as = token) =>
    (await post('/app2b/renter_contract/related', { id, houseId }, as)).msg

  // The steps build on one another: both refusals must leave the contract untied, or the success
  // after them would fail.
  expect(await link('h11a')).toContain('已有租客合同')
  expect(await link('h1', (await signIn('13800000002')).token)).toContain('暂无权限')
  expect(await link('h1')).toBe('操作成功')
  expect(await link('h1')).toContain('已关联')
  expect(statusOf(store, store.houses.rooms.get('h1')!)).toBe(3)
  // Filtered by source, because the room may have bills from elsewhere too.
  expect(store.bills.by('room', 'h1').filter(bill => bill.sourceId === id)).toHaveLength(12)

  const [found, ...others] = await ask<ContractHouseEntry[]>(CONTRACTS, { fuzzyKeyword: '13612345678' })
  expect([found, others]).toMatchObject([{ bizId: id, houseId: 'h1', name: '沈佳宜' }, []])
  expect(JSON.parse(found!.together!)).toEqual([{ name: '沈佳宜', phone: '13612345678' }])
})

it('ties a reservation only to a room that nobody has reserved', async () => {
  const { store, post, token, terms } = await startLetting()
  const { id } = book(store, { ...terms, money: 50_000, signDate: terms.begin })
  // A reservation without a room or one that has ended wouldn't block the link, so neither will do
  // as the taken room.
  const taken = store.reservations.all().find(({ roomId, ended }) => roomId && !ended)!.roomId
  const link = async (houseId?: string) => (await post('/app2b/house_book/related', { id, houseId }, token)).msg
  expect(await link(taken)).toContain('已有预定')
  expect(await link('h1')).toBe('操作成功')
  expect(store.bills.by('source', id)[0]!.roomIds).toEqual(['h1'])
})

it('offers public areas for work, but not for letting', async () => {
  const { store, ask } = await startLetting()
  const areLettable = async (useBiz: number) => {
    const rows = await ask<{ houseId: string }[]>('/app2b/house_pub/list_auto_complete_search', {
      useBiz,
      houseId: 'h11',
    })
    // The id of a shared house brings its shared part as well as its rooms, and `isLettable` is
    // false for that part alone.
    return rows.map(({ houseId }) => isLettable(store.houses.rooms.get(houseId)!))
  }
  expect(await areLettable(8)).toContain(false)
  // Comparing sets also fails on an empty answer, which a check of the rows one by one would let
  // pass.
  expect(new Set(await areLettable(2))).toEqual(new Set([true]))
})
