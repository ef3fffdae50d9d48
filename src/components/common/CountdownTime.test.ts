import { mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import CountdownTime from './CountdownTime.vue'

afterEach(() => vi.useRealTimers())

it.each([
  [3725, false, '倒计时:1:2:5'],
  [3605, false, '倒计时:1:0:5'],
  [59, false, '倒计时:59'],
  [3725, true, '倒计时:01:02:05'],
  [-3, false, ''],
  [NaN, false, ''],
])('shows %d seconds', (secondVal, padded, text) => {
  expect(mount(CountdownTime, { props: { secondVal, padded } }).text()).toBe(text)
})

it('starts anew with another value and stops at zero', async () => {
  vi.useFakeTimers()
  const label = mount(CountdownTime, { props: { secondVal: 100 } })
  await label.setProps({ secondVal: 2 })
  await vi.advanceTimersByTimeAsync(1000)
  expect(label.text()).toBe('倒计时:1')
  await vi.advanceTimersByTimeAsync(1000)
  expect([label.text(), vi.getTimerCount()]).toEqual(['', 0])
})
