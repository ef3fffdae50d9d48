/*
 * Checks the countdown's text for given seconds, and that it follows a new value down to zero.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import CountdownTime from './CountdownTime.vue'

afterEach(() => vi.useRealTimers())

it.each([
  [3725, undefined, '倒计时:1:2:5'],
  [3605, undefined, '倒计时:1:0:5'],
  [59, undefined, '倒计时:59'],
  [3725, 3, '倒计时:01:02:05'],
  [119, 2, '倒计时:01:59'],
  [-3, undefined, ''],
  [NaN, undefined, ''],
] as const)('shows %d seconds', (secondVal, parts, text) => {
  expect(mount(CountdownTime, { props: { secondVal, parts } }).text()).toBe(text)
})

it('starts anew with another value and stops at zero', async () => {
  vi.useFakeTimers()
  const label = mount(CountdownTime, { props: { secondVal: 100 } })
  // Counting on from 100 would give 99 after a second, so the 1 below proves a new start.
  await label.setProps({ secondVal: 2 })
  await vi.advanceTimersByTimeAsync(1000)
  expect(label.text()).toBe('倒计时:1')
  await vi.advanceTimersByTimeAsync(1000)
  // At zero the text goes, and no timer may be left running.
  expect([label.text(), vi.getTimerCount()]).toEqual(['', 0])
})
