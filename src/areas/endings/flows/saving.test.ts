import { expect, it, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { QuitType } from '../codes'
import type { QuitView } from '../rules/views'
import { billsAllow } from './saving'
import { quitVariants } from './variants'

vi.mock('@/components/overlay/dialogs')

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
