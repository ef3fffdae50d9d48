/*
 * Runs isHouseTaken against a stubbed server and a stubbed dialog, to show when the setting
 * decides and when the user's answer does.
 */
import { expect, it, vi } from 'vitest'
import { confirm } from '@/components/overlay/dialogs'
import { connectEndpoints } from '@/core/endpoint'
import { isHouseTaken } from './checks'

vi.mock(import('@/components/overlay/dialogs'), async original => ({ ...(await original()), confirm: vi.fn() }))

// In the first two rows the answer is the opposite of what the outcome needs, so a result that
// followed the dialog would fail.
it.each([
  ['goes on where the company allows it', { isAllowReserve: 1 }, false, false],
  ['refuses where the company forbids it', { isAllowReserve: 0 }, true, true],
  ['leaves it to staff where nobody tells', {}, true, false],
  ['leaves it to staff where nobody tells', {}, false, true],
])('reserving a let house %s', async (_, told, agrees, isTaken) => {
  connectEndpoints(async () => ({ code: 200, data: { renterContractIdList: ['c'], ...told } }) as never)
  vi.mocked(confirm).mockResolvedValue(agrees)
  expect(await isHouseTaken('reserveAdd', { houseId: 'h' })).toBe(isTaken)
})
