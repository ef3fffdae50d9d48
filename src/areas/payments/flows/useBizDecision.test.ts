/*
 * Feeds two failures and then a permission to the decision and follows its flag.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { useBizDecision } from './useBizDecision'

it('lets nobody tick fee lines as paid before a service that keeps breaking down has answered', async () => {
  // Type '3' occurs in the last value, so only that answer permits ticking.
  const answers = [{ code: 500 }, { code: 500 }, { code: 200, data: { value: '[2,3]' } }]
  connectEndpoints(async () => answers.shift()!)
  const { selectCheckPayReceive } = useBizDecision({ bizType: '3' })
  for (const expected of [false, false, true]) {
    await flushPromises()
    expect(selectCheckPayReceive.value).toBe(expected)
    // Each touch prompts the next attempt after a failure.
    dispatchEvent(new Event('pointerdown'))
  }
})
