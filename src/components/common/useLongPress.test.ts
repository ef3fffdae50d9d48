/*
 * Checks which clicks get through after a long press.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useLongPress } from './useLongPress'

afterEach(() => void vi.useRealTimers())

it('keeps the lifted finger from tapping what the press has opened, and lets the next tap through', () => {
  vi.useFakeTimers()
  const sheet = document.body.appendChild(document.createElement('button'))
  const tapped = vi.fn()
  sheet.addEventListener('click', tapped)
  const tapSlowly = (opens: boolean) => {
    const press = effectScope().run(() => useLongPress(() => opens))!
    press.pointerdown(new PointerEvent('pointerdown'))
    // 500 ms outlasts the hold of 400, so the handler has run before the finger lifts.
    vi.advanceTimersByTime(500)
    press.pointerup()
    sheet.click()
  }
  tapSlowly(true)
  expect(tapped).not.toHaveBeenCalled()
  sheet.click()
  tapSlowly(false)
  // The two are the plain click and the one after a press whose handler answered false.
  expect(tapped).toHaveBeenCalledTimes(2)
})
