/*
 * Checks which operations the menus of a room's records offer: an owner's contract, a check-in and
 * a tenant's contract. Each test grants all marks, so that what is missing from a menu is due to
 * the record and not to rights. The replies of the service are set before a menu is built, as the
 * menu functions load the record themselves and combine it with the entry that the room's list
 * already holds.
 */
import { expect, it, vi } from 'vitest'
import type { CheckInEntry } from '@/areas/checkIns/api'
import type { RoomOwner } from '@/areas/houses/api/records'
import { ResetType } from '@/areas/tenantContracts/codes'
import { exitFor } from '@/areas/tenantContracts/rules/entry'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { connectEndpoints } from '@/core/endpoint'
import { allMarks, typesOf } from '@/core/menu.fixtures'
import { open } from '@/core/navigation'
import { session } from '@/core/session'
import { contractMenu, ownerMenu, stayMenu } from './recordMenus'

// Without a factory the whole module is mocked, and `chooseRecord` gives undefined until a test
// sets an answer.
vi.mock('@/components/pickers/chooseRecord')
vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))

it("offers an owner's contract what its entry of the room allows, where its view doesn't tell", async () => {
  session.marks.value = allMarks
  const ownerContractViewDTO = { id: 'c1', status: 2, auditStatus: 1, contractMedium: 1 }
  connectEndpoints(async () => ({ code: 200, data: { ownerContractViewDTO, contractSigner: {} } }))
  const offered = async (entry: Partial<RoomOwner>) => typesOf((await ownerMenu('c1', entry as RoomOwner))!)
  expect(await offered({ auditingAllowBreak: 1, isSyncTenant: 2 })).toBe(
    'retreat addAgreement billInfo userInfo property',
  )
  // The contract is the same as before and only the entry is empty: ending it is no longer
  // offered, and the invitation comes in.
  expect(await offered({})).toBe('addAgreement billInfo userInfo property invited')
})

it("offers what a check-in's own record allows, whatever the house's list tells of it", async () => {
  session.marks.value = allMarks
  connectEndpoints(async () => ({ code: 200, data: { id: 's1', status: 1, deduction: 1, isEvaluated: 0 } }))
  const offered = async (entry: Partial<CheckInEntry>) => typesOf(await stayMenu(entry as CheckInEntry))
  const all = 'change checkOut marker userInfo property billInfo voided'
  // This entry has no status, so the operations that depend on one have to come from the loaded
  // record.
  expect(await offered({ id: 's1', isEvaluated: 1 })).toBe(all)
  // Now the record is refused and the entry brings its own status, which has to lead to the same
  // menu.
  connectEndpoints(async () => ({ code: 403 }))
  expect(await offered({ id: 's1', status: 1, isEvaluated: 1 }), 'a record that is not for them').toBe(all)
})

it("offers beside a tenant's contract what only their stay has", async () => {
  session.marks.value = allMarks
  const contract = { renterContractViewDTO: { id: 'c1', status: 2 }, contractSigner: {} }
  const stay = { id: 's1', status: 1, deduction: 1, isEvaluated: 0, contractId: 'c1', modelType: 1 }
  // Tells the two requests apart by their address, as the second menu needs both the contract and
  // the stay.
  connectEndpoints(async ({ url }) => ({ code: 200, data: url.includes('check_in') ? stay : contract }))
  const [alone, both] = [await contractMenu('c1'), await contractMenu('c1', stay as CheckInEntry)]
  // Compares by type, which leaves just the operations that the stay brings in.
  const added = both!.filter(({ type }) => !alone!.some(one => one.type === type))
  expect(added.map(({ name }) => name)).toEqual(['标记不扣费', '邀请评价'])
  // The length also rules out that the stay removes an operation of the contract or repeats one
  // that both have.
  expect(both).toHaveLength(alone!.length + 2)
})

it('leads back to the house once its contract has been made anew', async () => {
  session.marks.value = allMarks
  // Answers the question of how to reset in the user's place; it has to be set before `run` asks.
  vi.mocked(chooseRecord).mockResolvedValue(ResetType.signAnew)
  const data = { renterContractViewDTO: { id: 'c1', status: 2 }, contractSigner: {} }
  connectEndpoints(async () => ({ code: 200, data }))
  await (await contractMenu('c1'))!.find(({ type }) => type === 'reset')!.run()
  // `open` is mocked for the whole file, so the last call is read, and its second argument is the
  // query from which `exitFor` tells the way back.
  expect(exitFor(vi.mocked(open).mock.lastCall![1]!)).toBe(1)
})
