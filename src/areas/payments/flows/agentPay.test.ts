/*
 * Checks that `viewPayment` fills in a wallet from the pending list when the payment's own record
 * has empty texts for it.
 */
import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { listPendingAgentPay, viewAgentPay } from '../api/agentPay'
import { viewPayment } from './agentPay'

it('knows from the list which wallet is to pay, where the record names it with an empty text', async () => {
  const wallet = { walletAccountId: 'w1', walletAccountAlias: '城西门店', walletOwnerPhone: '13900000000' }
  connectEndpoints(async ({ path }) => {
    if (path === listPendingAgentPay.path) return { code: 200, data: [{ agentPayList: [{ id: 'p1', ...wallet }] }] }
    const nothing = { walletAccountId: '', walletAccountAlias: '', walletOwnerPhone: '' }
    return {
      code: 200,
      data: path === viewAgentPay.path ? { id: 'p1', status: 2, amount: 500, ...nothing } : undefined,
    }
  })
  // `amount` comes from the record alone and the wallet's values from the list alone, so a match
  // shows that both were merged.
  expect((await viewPayment('p1')).data).toMatchObject({ id: 'p1', amount: 500, ...wallet })
})
