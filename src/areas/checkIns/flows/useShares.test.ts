import { expect, it } from 'vitest'
import { effectScope } from 'vue'
import { useLatest } from '@/components/form/useLatest'
import { connectEndpoints } from '@/core/endpoint'
import { RENT, useShares } from './useShares'

it('asks again for the shares that got no reply, and takes a refusal for an answer', async () => {
  const replies = [{ code: 200, data: 5000 }, { code: -1 }]
  let isOnline = false
  connectEndpoints(async ({ silent }) => {
    if (!isOnline) throw new Error('lost')
    const reply = replies.shift()!
    if (reply.code === 200 || silent) return reply
    throw new Error('refused')
  })
  const { shareOf, complete } = effectScope().run(() =>
    useShares(
      useLatest<'shares'>(),
      () => 'c1',
      () => [RENT, 'water'],
    ),
  )!
  expect(await complete()).toBe(false)
  isOnline = true
  expect(await complete()).toBe(true)
  expect([shareOf(RENT), shareOf('water')]).toEqual([5000, undefined])
  expect(await complete()).toBe(true)
  expect(replies).toEqual([])
})
