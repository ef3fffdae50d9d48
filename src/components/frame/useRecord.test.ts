import { flushPromises, mount } from '@vue/test-utils'
import { h } from 'vue'
import { expect, it, vi } from 'vitest'
import { provideScreen, type ScreenContext } from '@/core/navigation/screen'
import { useRecord } from './useRecord'

it('asks again with the list around which it stands, until it has come', async () => {
  const fetch = vi.fn(async () => ({ code: 200, data: { sum: 1 } }))
  fetch.mockRejectedValueOnce({ msg: '网络错误' })
  let context!: ScreenContext
  const Sums = { setup: () => (useRecord(fetch), () => null) }
  const screen = mount({
    setup() {
      context = provideScreen({ id: 'screen', query: {} } as never)
      return () => h(Sums)
    },
  })
  for (const times of [1, 2, 2]) {
    await flushPromises()
    expect(fetch).toHaveBeenCalledTimes(times)
    context.retry.forEach(again => void again())
  }
  screen.unmount()
  expect(context.retry.size).toBe(0)
})
