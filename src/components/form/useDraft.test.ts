import { expect, it } from 'vitest'
import { mount } from '@vue/test-utils'
import { effectScope, reactive } from 'vue'
import { session } from '@/core/session'
import { useDraft, useKeptDraft } from './useDraft'
import { useForm } from './useForm'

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

/** Opens the form of a stored record, as far as that comes. */
function edit(stored?: { note: string; price: number }) {
  const form = reactive({ note: '', price: 0 })
  let fill = () => {}
  let renew = (_fill: () => void) => {}
  const page = mount({
    setup() {
      const restore = useKeptDraft('record', form)
      ;({ keepTyped: renew } = useForm(form, []))
      fill = () => {
        Object.assign(form, stored)
        restore()
      }
      return () => null
    },
  })
  if (stored) fill()
  return { form, page, renew: () => renew(fill) }
}

it('keeps what was typed until the record has come, and lets it be changed back after a refused save', () => {
  const lose = ({ page }: ReturnType<typeof edit>) => {
    session.end()
    page.unmount()
  }
  const first = edit({ note: '有电梯', price: 1000 })
  Object.assign(first.form, { note: '', price: 3000 })
  lose(first)
  lose(edit())
  const { form, renew } = edit({ note: '有电梯', price: 1000 })
  expect(form).toEqual({ note: '', price: 3000 })
  form.price = 1000
  renew()
  expect(form).toEqual({ note: '', price: 1000 })
})
