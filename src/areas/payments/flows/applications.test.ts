import { expect, it } from 'vitest'
import { getBillOnlinePayInfo } from '@/areas/wallet/api/transactions'
import { connectEndpoints } from '@/core/endpoint'
import { loadApplication } from './applications'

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
