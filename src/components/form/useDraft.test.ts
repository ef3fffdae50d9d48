import { expect, it } from 'vitest'
import { effectScope } from 'vue'
import { session } from '@/core/session'
import { useDraft } from './useDraft'

/** Opens the form of a record that holds this price by now, does something with it, and loses the session. */
function open(price: number, act: (form: { price: number }) => void = () => {}): number {
  const form = { price }
  const scope = effectScope()
  scope.run(() => useDraft('price', form))
  const opened = form.price
  act(form)
  session.end()
  scope.stop()
  return opened
}

it('keeps what was typed, and nothing of a form that was only looked at', () => {
  open(1000)
  expect(open(2000, form => (form.price = 3000))).toBe(2000)
  expect(open(4000)).toBe(3000)
})
