/*
 * Lets each release fail, then reports a returning connection and checks what is sent again.
 */
import { expect, test, vi } from 'vitest'
import { cancelPay } from '../api/agentPay'
import { releaseBatch, releasePayments } from './releases'

vi.mock('@/core/navigation', () => ({ showAgain: vi.fn() }))
vi.mock('@/core/session', async () => {
  const { ref } = await import('vue')
  return { session: { isSignedIn: ref(true), employee: ref(), owner: () => 'me' } }
})
vi.mock('../api/agentPay', () => ({ cancelPay: vi.fn() }))

test('only a batch is released again later: a payment may be under way in another one by then', async () => {
  vi.mocked(cancelPay).mockRejectedValue(new Error('No reply came'))
  await releaseBatch('batch', 'me')
  await releasePayments(['payment'], 'me')
  dispatchEvent(new Event('online'))
  // The failed batch stays in `held` and the payment was never put there. The event's call is made
  // before `dispatchEvent` returns, so nothing is awaited.
  expect(vi.mocked(cancelPay).mock.calls.map(([{ str }]) => str)).toEqual(['batch', 'payment', 'batch'])
})
