/*
 * Checks, on a faked clock, that the proposed time follows each showing of the screen and a chosen
 * one doesn't.
 */
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { parseDate } from '@/core/date'
import { useWorkTime } from './steps'

/**
 * Hoisted, because the mock's factory is lifted above ordinary constants; `again` then replays the
 * registered handler.
 */
const show = vi.hoisted(() => ({ again: () => {} }))
vi.mock('@/core/navigation', () => ({
  useScreen: () => ({ onShow: (handler: () => void) => (show.again = handler) }),
}))

it('takes the work as done when its form was last shown, until another time is chosen', () => {
  const form = reactive({ time: '' })
  vi.useFakeTimers({ now: parseDate('2024-03-05 14:00') })
  const time = useWorkTime(form)
  vi.setSystemTime(parseDate('2024-03-05 14:20')!)
  show.again()
  expect([time.value, form.time]).toEqual(['2024-03-05 14:20', ''])
  time.value = '2024-03-05 13:30'
  show.again()
  expect(time.value).toBe('2024-03-05 13:30')
  vi.useRealTimers()
})
