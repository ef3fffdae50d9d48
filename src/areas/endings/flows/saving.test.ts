/*
 * Checks when a quit may go on and when an invitation follows, by answering each request with one
 * prepared reply.
 */
import { expect, it, vi } from 'vitest'
import { invitationSign } from '@/areas/signing/flows/invitationSign'
import { connectEndpoints } from '@/core/endpoint'
import { QuitType } from '../codes'
import type { QuitRequest } from '../api'
import type { QuitView } from '../rules/views'
import { billsAllow, savingQuit } from './saving'
import { quitVariants } from './variants'

vi.mock('@/components/overlay/dialogs')
vi.mock('@/areas/signing/flows/invitationSign')

// Just an explicit 0 stops the quit; an answer without `isSettled` lets it through.
it.each([
  [{ isSettled: 0 }, false],
  [{ isSettled: 1 }, true],
  [{}, true],
])('after the answer %j a quit may go on: %s', async (data, expected) => {
  connectEndpoints(async () => ({ code: 200, data }))
  const view = { id: 'c', isNeedSettled: 1 } as QuitView
  expect(await billsAllow(quitVariants.settleLater, view, QuitType.normal)).toBe(expected)
})

it('knows the contract whose record doesn’t repeat its id', async () => {
  connectEndpoints(async () => ({ code: 200, data: { name: '陈晓' } }))
  expect((await quitVariants.tenant.view({ id: 'c' })).data!.id).toBe('c')
})

// The decision outranks `auditFlag`: with flag 1, type 2 still invites, and with flag 0, type 1
// holds the invitation back.
it.each([
  [{ auditFlag: 1, signDecision: '{"type":2}' }, 1],
  [{ auditFlag: 0, signDecision: '{"type":1}' }, 0],
  [{ auditFlag: 1 }, 0],
  [{ auditFlag: 0 }, 1],
])('after the answer %j to a quit, its owner is invited %i times', async (answer, times) => {
  // Calls would add up over the cases of the table, so the count starts afresh.
  vi.mocked(invitationSign).mockClear()
  // Without a `quiteConfirmId` the flow would end before inviting.
  connectEndpoints(async () => ({ code: 200, data: { ...answer, quiteConfirmId: 'q' } }))
  const send = savingQuit(quitVariants.owner, { id: 'c' })
  await send({ id: 'c' } as QuitView, { isSendConfirm: 1 } as QuitRequest)
  expect(invitationSign).toHaveBeenCalledTimes(times)
})
