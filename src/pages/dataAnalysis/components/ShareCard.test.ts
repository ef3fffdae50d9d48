/*
 * Checks that ShareCard sends the same request for a range picked in the filter as for the same
 * days given as beginTime and endTime. It mounts one card for each form of query and compares what
 * each passes to `ask`.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { chooseRange } from '@/components/filter/ranges'
import { periodTab } from '@/areas/analysis/components/filters'
import ShareCard from './ShareCard.vue'

vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreen: () => ({ onPullDown() {}, onShow() {} }),
}))

it('asks for the same days whether they were picked or follow from a period', () => {
  const days = ['2026-12-01', '2026-12-31'] as const
  const picked = chooseRange(periodTab('', []), 'billType', days).criteria
  const asked = [picked, { beginTime: days[0], endTime: days[1] }].map(query => {
    const ask = vi.fn(async () => ({ code: 200, msg: '', data: [] }))
    mount(ShareCard, { props: { title: '', kind: 'bar', query, ask: ask as never } })
    // Read right after mounting, with nothing awaited, so it is the request that the card makes as
    // it mounts.
    return ask.mock.calls[0]
  })
  expect(asked[0]).toEqual(asked[1])
})
