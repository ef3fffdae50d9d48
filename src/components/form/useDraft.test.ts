import { expect, it, vi } from 'vitest'
import { mount } from '@vue/test-utils'
import { effectScope, reactive } from 'vue'
import { DAY } from '@/core/date'
import { toast, toastText } from '@/core/feedback'
import { HOME, relaunch } from '@/core/navigation'
import { session } from '@/core/session'
import { deviceStorage } from '@/core/storage'
import { useChoices } from './useChoices'
import { startDrafts, useDraft, useKeptDraft } from './useDraft'
import { useForm } from './useForm'

/** Opens the form of a record that holds this price by now, does something with it, and loses the session or whatever `end` takes. */
function open(price: number, act: (form: { price: number }) => void = () => {}, end = session.end): number {
  const form = { price }
  const scope = effectScope()
  scope.run(() => useDraft('price', form))
  const opened = form.price
  act(form)
  end()
  scope.stop()
  return opened
}

it('keeps what was typed, and nothing of a form that was only looked at', () => {
  open(1000)
  expect(open(2000, form => (form.price = 3000))).toBe(2000)
  expect(open(4000)).toBe(3000)
})

it('keeps what was typed when maintenance begins, and nothing of a form that was given up', () => {
  const type = (form: { price: number }) => void (form.price = 3000)
  open(1000, type, () => relaunch(HOME))
  expect(open(2000, type, () => relaunch('pages/login/maintain'))).toBe(2000)
  relaunch(HOME)
  expect(open(4000)).toBe(3000)
})

const record = () => ({
  note: '有电梯',
  price: 1000,
  lines: [
    { id: 'a', open: 9, pay: 9 },
    { id: 'b', open: 5, pay: 5 },
  ],
  pictures: ['门', '窗'],
  owner: { name: '林小满', phone: '138' },
  deposit: undefined as number | null | undefined,
})
type Stored = ReturnType<typeof record>

/** Opens the form of a stored record, as far as that comes. */
function edit(stored?: Stored, options?: Parameters<typeof useKeptDraft>[2]) {
  const form = reactive({ note: '', price: 0 } as Stored)
  let fill = () => {}
  let renew = (_fill: () => void) => {}
  /** As the screen does before the user's first tap. */
  let touch = () => {}
  const page = mount({
    setup() {
      const restore = useKeptDraft('record', form, options)
      ;({ keepTyped: renew, markUntouched: touch } = useForm(form, []))
      fill = () => {
        Object.assign(form, stored)
        restore()
      }
      return () => null
    },
  })
  if (stored) fill()
  return { form, page, touch, renew: () => renew(fill) }
}

function lose({ page }: ReturnType<typeof edit>) {
  session.end()
  page.unmount()
}

it('keeps what was typed until the record has come, and lets it be changed back after a refused save', () => {
  const first = edit(record())
  Object.assign(first.form, { note: '', price: 3000 })
  lose(first)
  lose(edit())
  const { form, renew } = edit(record())
  expect(form).toEqual({ ...record(), note: '', price: 3000 })
  form.price = 1000
  renew()
  expect(form).toEqual({ ...record(), note: '' })
})

it('keeps what was typed into a new record, of which nothing is stored yet, after a refused save too', () => {
  const left = edit({} as Stored)
  left.touch()
  left.form.note = '有露台'
  left.renew()
  lose(left)
  const again = edit({} as Stored)
  expect(again.form.note).toBe('有露台')
  again.page.unmount()
})

const line = (id: string, open: number, pay: number) => ({ id, open, pay })
const news = {
  note: '有电梯，近地铁',
  lines: [line('a', 2, 2), line('c', 7, 7)],
  owner: { name: '周明', phone: '139' },
}
it.each<[string, typed: Partial<Stored>, now: Partial<Stored>, kept?: Partial<Stored>]>([
  ['a field beside those that a colleague changed', { price: 3000 }, news],
  ['a field that a colleague changed too', { note: '有露台' }, news],
  ['a field that was emptied', { note: '' }, news],
  ['a proposed value that was emptied', { deposit: null }, news],
  [
    'an amount in a line',
    { lines: [line('a', 9, 3), line('b', 5, 5)] },
    news,
    { lines: [line('a', 2, 3), line('c', 7, 7)] },
  ],
  ['a line that was struck out', { lines: [line('b', 5, 5)] }, news, { lines: [line('c', 7, 7)] }],
  ['a person with a corrected number', { owner: { name: '林小满', phone: '137' } }, news],
  ['another order of lines', { lines: record().lines.toReversed() }, { price: 1200 }],
  ['another order of texts', { pictures: ['窗', '门'] }, news],
])('brings back %s, and nothing else', (_what, typed, now, kept = typed) => {
  const left = edit(record())
  Object.assign(left.form, typed)
  lose(left)
  // What came back is still only what was typed.
  lose(edit(record()))
  const again = edit({ ...record(), ...now })
  expect(again.form).toEqual({ ...record(), ...now, ...kept })
  again.page.unmount()
})

it('leaves a proposed text empty that was emptied before the session ended', () => {
  const begin = (act = (_form: { note: string }) => {}) => {
    const scope = effectScope()
    return scope.run(() => {
      const { form } = useChoices<object, { note: string }>(reactive({}), { note: () => '有电梯' })
      useDraft('proposed', form)
      const { note } = form
      act(form)
      session.end()
      scope.stop()
      return note
    })
  }
  begin(form => (form.note = ''))
  expect(begin()).toBe('')
})

it('brings back all of a form whose values fit only together', () => {
  const left = edit(record(), { isWhole: true })
  left.form.price = 3000
  lose(left)
  expect(edit({ ...record(), ...news }).form).toEqual({ ...record(), price: 3000 })
})

it.each([false, true])('keeps no secret, typed or stored, and leaves the record its own (as a whole: %s)', isWhole => {
  const hide = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  startDrafts()
  const left = edit(record(), { isWhole, secrets: ['note', 'phone'] })
  Object.assign(left.form, { note: '有露台', price: 3000 })
  left.form.owner.phone = '139'
  document.dispatchEvent(new Event('visibilitychange'))
  hide.mockRestore()
  const stored = JSON.stringify(deviceStorage.get('drafts'))
  expect(stored).toContain('3000')
  expect(stored).not.toMatch(/有露台|有电梯|\b13[89]\b/)
  lose(left)
  toast('')
  expect(edit({ ...record(), note: '有阳台' }).form).toMatchObject({ note: '有阳台', price: 3000 })
  expect(toastText.value).toBe('密码等保密内容没有保留，请重新填写')
})

it('fills in a draft that lies on the phone from before the app was updated', () => {
  deviceStorage.set('drafts', { [`${session.owner()}/record`]: { note: '有露台' } })
  startDrafts()
  expect(edit({ ...record(), ...news }).form).toEqual({ ...record(), ...news, note: '有露台' })
})

it('leaves a number empty that was emptied before the phone ended the app', () => {
  const typed = JSON.stringify([{ ...record(), price: undefined }, JSON.stringify(record())])
  deviceStorage.set('drafts', { [`${session.owner()}/record`]: JSON.parse(typed) as object })
  startDrafts()
  expect(edit(record()).form).toEqual({ ...record(), price: undefined })
})

it('forgets what nobody has come back to for a week', () => {
  const draft = (days: number) => [{ note: '有露台' }, null, Date.now() - days * DAY]
  for (const [days, note] of [
    [6, '有露台'],
    [8, '有电梯'],
  ] as const) {
    deviceStorage.set('drafts', { [`${session.owner()}/record`]: draft(days) })
    startDrafts()
    expect(edit(record()).form.note).toBe(note)
  }
})
