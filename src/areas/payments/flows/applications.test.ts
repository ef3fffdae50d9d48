/*
 * Checks that an application's missing wallet is looked up, and that its account is edited from a
 * record read afresh.
 */
import { expect, it, vi } from 'vitest'
import { getBillOnlinePayInfo } from '@/areas/wallet/api/transactions'
import { connectEndpoints } from '@/core/endpoint'
import { open } from '@/core/navigation'
import { applicationActions, loadApplication } from './applications'

// Keeps the rest of the module real. Vitest hoists this call above the imports, so
// `applications.ts` gets the mocked `open` too.
vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))

it('learns from the payment that an application without an account pays into a wallet', async () => {
  const load = async (account: object) => {
    connectEndpoints(async ({ path }) => ({
      code: 200,
      data:
        path === getBillOnlinePayInfo.path ? { recvWalletAccountAlias: '备用金' } : { id: 'a1', status: 1, ...account },
    }))
    return (await loadApplication('a1')).data?.recvWalletAlias
  }
  expect(await load({})).toBe('备用金')
  expect(await load({ bankCardNo: '6222' })).toBeUndefined()
})

it('has the account corrected that a colleague has entered since', async () => {
  connectEndpoints(async () => ({ code: 200, data: { id: 'a1', bankCardNo: '6228' } }))
  await applicationActions.changePayeeInfo({ id: 'a1', bankCardNo: '6222' } as never)
  // '6222' was handed in and '6228' is what the endpoint answers, so the page must get the record
  // just read.
  expect(vi.mocked(open).mock.lastCall?.[2]).toMatchObject({ bankCardNo: '6228' })
})
