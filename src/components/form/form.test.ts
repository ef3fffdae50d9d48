import { flushPromises, mount } from '@vue/test-utils'
import { defineComponent, effectScope, h, nextTick, reactive, ref, shallowRef } from 'vue'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { toastText } from '@/core/feedback'
import {
  GIVEN_UP,
  goBack,
  HOME,
  mayChange,
  noteAsker,
  openPath,
  registerScreens,
  restartBelow,
  screens,
  startNavigation,
} from '@/core/navigation'
import { resetNavigation } from '@/core/navigation/navigator'
import ScreenHost from '@/core/navigation/ScreenHost.vue'
import type { CallOptions, Envelope } from '@/core/request'
import { openedPopups } from '../overlay/dialogs'
import ScreenPopups from '../overlay/ScreenPopups.vue'
import PickerSelect from '../pickers/PickerSelect.vue'
import { askUntilCome } from './askUntilCome'
import FormField from './FormField.vue'
import MoneyField from './MoneyField.vue'
import NumberField from './NumberField.vue'
import PhoneAreaInput from './PhoneAreaInput.vue'
import { startTyping } from './typing'
import { holdForm, useForm, type FormOptions } from './useForm'
import { askToLeave } from './useLeaveQuestion'
import { useLookup } from './useLookup'
import { STILL_LOADING, useSubmit } from './useSubmit'

it('tells the first failure, marks all of them, and lets a mended field go', async () => {
  const values = reactive({ name: ' ', phone: '12', bank: '', payBy: 1, people: [{ name: '' }] })
  const fields = ['name', 'phone', 'bank', 'people.0.name']
  let check = () => false
  const form = mount(
    defineComponent(() => {
      ;({ check } = useForm(values, [
        { field: 'name', message: '请输入姓名' },
        { field: 'phone', message: '手机号有误', test: form => form.phone.length === 11 },
        { field: 'bank', message: '请选择银行', when: form => form.payBy === 2 },
        { field: 'people.0.name', message: '请输入同住人' },
      ]))
      return () => fields.map(name => h(FormField, { name, label: name }))
    }),
  )
  const marked = () => fields.filter((_, index) => form.findAll('.form-field')[index]!.classes('failed'))
  expect(marked()).toEqual([])

  expect(check()).toBe(false)
  await nextTick()
  expect(toastText.value).toBe('请输入姓名')
  expect(marked()).toEqual(['name', 'phone', 'people.0.name'])

  values.name = '李四'
  values.people[0]!.name = '王五'
  values.payBy = 2
  await nextTick()
  expect(marked()).toEqual(['phone', 'bank'])

  Object.assign(values, { phone: '13800000001', bank: '工商银行' })
  expect(check()).toBe(true)
})

it('never cuts a text that came longer than may be typed', async () => {
  const texts: unknown[] = []
  const props = { modelValue: '一二三四五', maxlength: 3, 'onUpdate:modelValue': (text: unknown) => texts.push(text) }
  const field = mount(FormField, { props })
  expect(texts).toEqual([])
  await field.find('input').setValue('一二三四五六')
  await field.setProps({ modelValue: '一二' })
  await field.find('input').setValue('一二三四')
  expect(texts).toEqual(['一二三'])
})

it('takes as much as fits of a text that replaces that of a full field', async () => {
  const texts: unknown[] = []
  const props = { modelValue: '一二三', maxlength: 3, 'onUpdate:modelValue': (text: unknown) => texts.push(text) }
  await mount(FormField, { props }).find('input').setValue('四五六七')
  expect(texts).toEqual(['四五六'])
})

it.each([
  ['digit', ' 12-34 56 ', '123456'],
  ['digit', '1234567', '123456'],
  ['tel', '1 3-4 56', '13-456'],
  ['text', '1 3-4 56', '1 3-4 '],
])('counts of a pasted number (%s) its digits alone', async (type, pasted, taken) => {
  const texts: unknown[] = []
  const field = mount(FormField, {
    props: { maxlength: 6, 'onUpdate:modelValue': (text: unknown) => texts.push(text) },
    attrs: { type },
    attachTo: document.body,
  })
  const input = field.find('input')
  input.element.focus()
  await input.setValue(pasted)
  expect(texts).toEqual([taken])
  field.unmount()
})

it('leaves a number as it came, however many decimals may be typed', async () => {
  const numbers: unknown[] = []
  const props = { modelValue: 0.5283, 'onUpdate:modelValue': (number: unknown) => numbers.push(number) }
  const field = mount(NumberField, { props })
  await nextTick()
  expect(numbers).toEqual([])
  await field.find('input').setValue('0.528')
  expect(numbers).toEqual([0.52])
})

it('never makes 35 of a 3.25 that is typed where only whole numbers go', async () => {
  const numbers: unknown[] = []
  const field = mount(NumberField, {
    props: { dot: 0, 'onUpdate:modelValue': (number: unknown) => numbers.push(number) },
  })
  const input = field.find('input')
  for (const key of ['3', '.', '2', '5']) await input.setValue(input.element.value + key)
  expect(numbers.at(-1)).toBe(3)
})

it.each([
  [0.5, ['0.', '0.8'], 0.8],
  [1000, ['000', '2000'], 2000],
  [10, ['0', '20'], 20],
])('lets %d become another number in a form that keeps no 0', async (before, keys, after) => {
  const rise = ref(before)
  const form = mount(() =>
    h(NumberField, {
      modelValue: rise.value || undefined,
      'onUpdate:modelValue': (number: unknown) => (rise.value = Number(number ?? 0)),
    }),
  )
  const input = form.find('input')
  for (const typed of keys) {
    await input.setValue(typed)
    expect(input.element.value).toBe(typed)
  }
  expect(rise.value).toBe(after)
})

it('asks the sections that are on the screen, each in its place', async () => {
  const values = reactive({ name: '李四', note: '', bank: '', guest: '', hasGuest: true })
  const section = (field: 'bank' | 'guest', options: FormOptions) =>
    defineComponent(() => {
      useForm(values, [{ field, message: field }], options)
      return () => h(FormField, { name: field })
    })
  const [Bank, Guest, Own] = [
    section('bank', { section: 'payee' }),
    section('guest', {}),
    section('guest', { alone: true }),
  ]
  let check = () => false
  const form = mount(
    defineComponent(() => {
      ;({ check } = useForm(values, [
        { field: 'name', message: 'name' },
        { section: 'payee' },
        { field: 'note', message: 'note' },
      ]))
      return () => [values.hasGuest && h(Guest), h(Bank), h(Own)]
    }),
  )
  const told = () => (check() ? 'nothing' : toastText.value)

  expect(told()).toBe('bank')
  await nextTick()
  expect(form.findAll('.failed')).toHaveLength(2)
  values.bank = '工商银行'
  expect(told()).toBe('note')
  values.note = '无'
  expect(told()).toBe('guest')
  values.hasGuest = false
  await nextTick()
  expect(told()).toBe('nothing')
})

it('waits for what holds the form, and goes on with the save after the right answer', async () => {
  const reason = shallowRef<Parameters<typeof holdForm>[0]>(() => '请等待上传完成后再操作')
  let check = () => false
  const Holder = defineComponent(() => {
    holdForm(() => reason.value())
    return () => null
  })
  const Section = defineComponent(() => {
    useForm({}, [])
    return () => h(Holder)
  })
  mount(
    defineComponent(() => {
      ;({ check } = useForm({ name: 'x' }, []))
      return () => h(Section)
    }),
  )
  const save = vi.fn()
  const { submit } = useSubmit(() => void (check() && save()))
  await submit()
  expect(toastText.value).toBe('请等待上传完成后再操作')
  reason.value = () => () => Promise.resolve(false)
  await submit()
  expect(save).not.toHaveBeenCalled()
  reason.value = () => () => {
    reason.value = () => undefined
    return Promise.resolve(true)
  }
  await submit()
  expect(save).toHaveBeenCalledTimes(1)
})

it('saves once at a time, is free again after a failure and closed after a success', async () => {
  const action = vi
    .fn<() => Promise<boolean | void>>()
    .mockResolvedValueOnce(undefined)
    .mockRejectedValueOnce(new Error('no connection'))
    .mockResolvedValue(true)
  const { submit } = useSubmit(action)
  await Promise.all([submit(), submit()])
  expect(action).toHaveBeenCalledTimes(1)
  await expect(submit()).rejects.toThrow()
  await submit()
  await submit()
  expect(action).toHaveBeenCalledTimes(3)
})

it.each([
  { typed: '12.', shown: '12.', fen: 1200 },
  { typed: '1.005', shown: '1.00', fen: 100 },
  { typed: '19.99', shown: '19.99', fen: 1999 },
  { typed: '.5', shown: '0.5', fen: 50 },
  { typed: '007', shown: '7', fen: 700 },
  { typed: '12345678', shown: '0.01', fen: 1 },
  { typed: '-5', shown: '0.01', fen: 1 },
  { typed: '1e9', shown: '0.01', fen: 1 },
  { typed: '¥1,234.50元', shown: '1234.50', fen: 123450 },
  { typed: '１２。５', shown: '12.5', fen: 1250 },
  { typed: '89.5㎡', shown: '89.5', fen: 8950 },
  { typed: '12kWh', shown: '12', fen: 1200 },
  { typed: '2万', shown: '0.01', fen: 1 },
  { typed: '2w', shown: '0.01', fen: 1 },
  { typed: '3.5K', shown: '0.01', fen: 1 },
  { typed: '', shown: '', fen: undefined },
])('takes "$typed" yuan as $fen fen', async ({ typed, shown, fen }) => {
  startTyping()
  const value = ref<number | undefined>(1)
  const field = mount(
    () => h(MoneyField, { modelValue: value.value, 'onUpdate:modelValue': next => (value.value = next ?? undefined) }),
    { attachTo: document.body },
  )
  const input = field.get('input')
  expect(input.element.value).toBe('0.01')
  await input.setValue(typed)
  expect(input.element.value).toBe(shown)
  expect(value.value).toBe(fen)
})

it('looks up the present text only, however late the answers are', async () => {
  const text = ref('')
  const late = (value: string) =>
    new Promise<Envelope<string>>(resolve =>
      setTimeout(resolve, value === '1' ? 20 : 0, { code: 200, data: `found ${value}` }),
    )
  const found = useLookup(
    () => text.value,
    value => (value ? late(value) : undefined),
  )
  text.value = '1'
  await nextTick()
  text.value = '2'
  await new Promise(resolve => setTimeout(resolve, 30))
  expect(found.value?.data).toBe('found 2')
  text.value = ''
  await nextTick()
  expect(found.value).toBeUndefined()
})

it('looks up again with the next taps where the answer was lost', async () => {
  const answers = [Promise.reject(new Error()), Promise.resolve({ code: 500 }), Promise.resolve({ code: 200 })]
  const found = useLookup(
    () => '',
    () => answers.shift(),
  )
  for (const expected of [undefined, undefined, { code: 200 }]) {
    await flushPromises()
    expect(found.value).toEqual(expected)
    dispatchEvent(new Event('pointerdown'))
  }
})

it('says of a list on its way that it is loading', async () => {
  let answer = (_found: Envelope<string>) => {}
  useLookup(
    () => '',
    () => new Promise<Envelope<string>>(resolve => (answer = resolve)),
  )
  const field = mount(PickerSelect, { props: { data: [] } })
  await field.trigger('click')
  expect(toastText.value).toBe(STILL_LOADING)
  answer({ code: 200 })
})

it('waits with a save for what the tap on it asks for again', async () => {
  let answer = (_found: Envelope<string>) => {}
  const answers = [Promise.reject(new Error()), new Promise<Envelope<string>>(resolve => (answer = resolve))]
  const found = useLookup(
    () => '',
    () => answers.shift(),
  )
  const saved: unknown[] = []
  const { submit } = useSubmit(() => void saved.push(found.value?.data))
  await flushPromises()
  dispatchEvent(new Event('pointerdown'))
  const isSaved = submit()
  await flushPromises()
  answer({ code: 200, data: '九五折' })
  await isSaved
  expect(saved).toEqual(['九五折'])
})

it('keeps what a colleague has added, also where a section holds the same record', () => {
  const stored = () => ({ lines: [{ id: 'a' }] as { id?: string; open?: number }[], fees: [{ share: null, open: 1 }] })
  const form = reactive(stored())
  let own!: ReturnType<typeof useForm<typeof form>>
  const section = defineComponent(() => {
    useForm(form, [])
    return () => null
  })
  mount(
    defineComponent(() => {
      own = useForm(form, [])
      return () => h(section)
    }),
  )
  own.markUntouched()
  form.lines.push({ open: 5 })
  const now = { lines: [{ id: 'a' }, { id: 'b' }], fees: [{ share: null, open: 2 }] }
  own.keepTyped(() => Object.assign(form, structuredClone(now)))
  expect(form).toEqual({ ...now, lines: [...now.lines, { open: 5 }] })
})

it('would lose what was typed behind another tab, and nothing by a look at it', () => {
  const forms = reactive({ person: { name: '张三' }, company: { name: '' } })
  const shown = ref<keyof typeof forms>('person')
  let form!: ReturnType<typeof useForm>
  mount(
    defineComponent(() => {
      form = useForm(() => forms[shown.value], [], { among: forms })
      return () => null
    }),
  )
  form.markUntouched()
  shown.value = 'company'
  expect(form.isTyped()).toBe(false)
  forms.company.name = '青木公寓'
  shown.value = 'person'
  expect(form.isTyped()).toBe(true)
})

describe('leaving a screen with a form', () => {
  afterEach(resetNavigation)

  async function openForm() {
    const values = reactive({ name: '', rent: undefined as number | undefined, room: '' })
    const loaded = ref(false)
    let form!: ReturnType<typeof useForm<typeof values>>
    const screen = defineComponent(() => {
      form = useForm(values, [])
      return () => [
        loaded.value &&
          h(FormField, { modelValue: values.name, 'onUpdate:modelValue': text => (values.name = `${text}`) }),
        h(ScreenPopups),
      ]
    })
    registerScreens({ form: screen })
    startNavigation({ first: () => ({ route: HOME }), unknownRoute: () => {}, exit: () => {} })
    openPath('form')
    const page = mount(ScreenHost, { props: { entry: screens[1]! }, attachTo: document.body })
    await flushPromises()
    const leaves = () => {
      const question = openedPopups.length
      goBack()
      return openedPopups.length === question
    }
    return { values, form, page, leaves, show: () => ((loaded.value = true), nextTick()) }
  }

  it('asks for what the user typed, not for what was loaded', async () => {
    const { values, form, page, leaves, show } = await openForm()
    await page.trigger('click')
    values.name = '李四'
    await show()
    await page.trigger('click')
    expect(form.isTyped()).toBe(false)
    await page.get('input').setValue('王五')
    expect(leaves()).toBe(false)
    openedPopups.splice(0)
    await page.get('input').setValue('李四')
    expect(leaves()).toBe(true)
    expect(screens).toHaveLength(1)
  })

  it('asks for what was chosen, until it is saved', async () => {
    const { values, form, page, leaves, show } = await openForm()
    await show()
    await page.get('input').trigger('click')
    values.room = '301'
    expect(leaves()).toBe(false)
    openedPopups.splice(0)
    form.markUntouched()
    expect(leaves()).toBe(true)
  })
})

async function followLink() {
  // Tapped twice, it asks once.
  const answers = [askToLeave(), askToLeave()]
  expect(openedPopups).toHaveLength(1)
  openedPopups.pop()!.settle('')
  expect(await Promise.all(answers)).toEqual([true, true])
}
function stepBack() {
  goBack()
  expect(screens).toHaveLength(2)
  goBack()
}
const changeCompany = () => restartBelow(undefined)

it.each([
  [stepBack, false],
  [stepBack, true],
  [followLink, false],
  [followLink, true],
  [changeCompany, false],
])('gives up a save that is left before it was sent (%o, sent: %s)', async (leave, isSent) => {
  let answer = () => {}
  let maySend: boolean | undefined
  const screen = defineComponent(() => {
    const question = useSubmit(() => true)
    void useSubmit(async () => {
      if (isSent) mayChange()
      await question.submit()
      const hear = noteAsker(true)
      await new Promise<void>(resolve => (answer = resolve))
      hear()
      maySend = mayChange()
    }).submit()
    return () => h('div')
  })
  registerScreens({ form: screen })
  startNavigation({ first: () => ({ route: HOME }), unknownRoute: () => {}, exit: () => {} })
  openPath('form')
  mount(ScreenHost, { props: { entry: screens[1]! } })
  await flushPromises()
  await leave()
  expect(screens).toHaveLength(1)
  answer()
  await flushPromises()
  expect(maySend).toBe(isSent)
  resetNavigation()
})

it('gives up a save that is left while it waits for what its form has asked, as nobody who leaves has to', async () => {
  const [save, leave] = [vi.fn(), vi.fn()]
  let answerQuestion = () => {}
  const screen = defineComponent(() => {
    useLookup(
      () => '',
      () => new Promise<never>(() => {}),
    )
    answerQuestion = () => void useSubmit(leave).submit()
    void useSubmit(save).submit()
    return () => h('div')
  })
  registerScreens({ form: screen })
  startNavigation({ first: () => ({ route: HOME }), unknownRoute: () => {}, exit: () => {} })
  openPath('form')
  const page = mount(ScreenHost, { props: { entry: screens[1]! } })
  await flushPromises()
  goBack()
  screens[1]!.leaving = new Promise(() => {})
  answerQuestion()
  expect(leave).toHaveBeenCalled()
  goBack()
  page.unmount()
  await flushPromises()
  expect([save.mock.calls, toastText.value]).toEqual([[], GIVEN_UP])
  resetNavigation()
})

it('keeps a masked number whole when another area is chosen by mistake, and replaces it by what is typed', async () => {
  const field = mount(PhoneAreaInput, { props: { modelValue: '138****5678' } })
  const kept = () => field.emitted('update:modelValue')!.at(-1)
  await field.get('select').setValue('+852')
  await field.get('select').setValue('+86')
  expect(kept()).toEqual(['138****5678'])
  const input = field.get('input')
  input.element.value = '138****56781'
  input.element.dispatchEvent(new InputEvent('input', { data: '1' }))
  expect(kept()).toEqual(['1'])
})

it.each([
  ['+852 1234-5678', '+852-12345678'],
  ['+86 0571-8888 8888', '057188888888'],
])('takes a copied number (%s) with its area', (data, kept) => {
  const field = mount(PhoneAreaInput, { props: { modelValue: '13912345678' } })
  const { element } = field.get('input')
  element.value = data
  element.dispatchEvent(new InputEvent('input', { data }))
  expect(field.emitted('update:modelValue')!.at(-1)).toEqual([kept])
})

it('takes no further digit into the middle of a whole phone number', () => {
  const field = mount(PhoneAreaInput, { props: { modelValue: '13912345678' } })
  const { element } = field.get('input')
  const type = (value: string, cursor: number) => {
    element.value = value
    element.setSelectionRange(cursor, cursor)
    element.dispatchEvent(new InputEvent('input'))
    return [element.value, element.selectionEnd]
  }
  expect(type('139120345678', 6)).toEqual(['13912345678', 5])
  expect(type('1391345678', 4)).toEqual(['1391345678', 4])
  expect(type('139 1234 56789', 14)).toEqual(['13912345678', 11])
})

it('waits with a save for what its screen looks up, not for what never came on another', async () => {
  const phone = ref('')
  const answers: ((name: string) => void)[] = []
  const saved: unknown[] = []
  let save!: () => Promise<void>
  const saving = defineComponent(() => {
    const found = useLookup(
      () => phone.value,
      text =>
        text ? new Promise<Envelope<string>>(resolve => answers.push(data => resolve({ code: 200, data }))) : undefined,
    )
    ;({ submit: save } = useSubmit(() => void saved.push(found.value?.data)))
    return () => null
  })
  registerScreens({ saving })
  startNavigation({ first: () => ({ route: HOME }), unknownRoute: () => {}, exit: () => {} })
  for (const path of ['saving', 'saving?id=2']) {
    openPath(path)
    mount(ScreenHost, { props: { entry: screens.at(-1)! } })
    await flushPromises()
  }
  phone.value = '13800000001'
  await nextTick()
  const isSaved = save()
  await flushPromises()
  expect(saved).toEqual([])
  answers[1]!('林小满')
  await isSaved
  expect(saved).toEqual(['林小满'])
  resetNavigation()
})

it('gives a star to each field that its rules do not let stay empty', async () => {
  const values = reactive({ phone: '13800000001', spare: '', amount: 5, bank: '', payBy: 1 })
  const fields = ['phone', 'spare', 'amount', 'bank']
  const form = mount(
    defineComponent(() => {
      useForm(values, [
        { field: 'phone', message: '手机号有误', test: ({ phone }) => phone.length === 11 },
        { field: 'spare', message: '手机号有误', test: ({ spare }) => !spare || spare.length === 11 },
        { field: 'amount', message: '请输入金额', test: ({ amount }) => amount > 0 },
        { field: 'bank', message: '请选择银行', when: ({ payBy }) => payBy === 2 },
      ])
      return () => fields.map(name => h(FormField, { name, label: name }))
    }),
  )
  const stars = () =>
    fields.filter((_, index) => form.findAll('.form-field')[index]!.find('.van-field__label--required').exists())
  expect(stars()).toEqual(['phone', 'amount'])
  Object.assign(values, { phone: '', payBy: 2 })
  await nextTick()
  expect(stars()).toEqual(['phone', 'amount', 'bank'])
})

it('asks with the next taps for what a form offers, until it has come or the form has gone', async () => {
  const answers = [Promise.reject(new Error()), Promise.resolve({ code: 500 }), Promise.resolve({ code: 400 })]
  const ask = vi.fn(() => answers.shift() ?? Promise.reject(new Error()))
  async function openForm() {
    const form = effectScope()
    form.run(() => askUntilCome(ask, () => {}))
    await flushPromises()
    return form
  }
  async function tap() {
    dispatchEvent(new Event('pointerdown'))
    await flushPromises()
  }
  await openForm()
  for (const times of [2, 3, 3]) {
    await tap()
    expect(ask).toHaveBeenCalledTimes(times)
  }
  const form = await openForm()
  form.stop()
  await tap()
  expect(ask).toHaveBeenCalledTimes(4)
})

it('takes for an answer what a service says twice, and waits for no question that is wanted no more', async () => {
  const houseId = ref('h1')
  const broken = vi.fn((_options: CallOptions) => Promise.reject({ code: 500 }))
  const taken = vi.fn()
  const never = vi.fn(() => (houseId.value ? new Promise<never>(() => {}) : undefined))
  const scope = effectScope()
  const haveCome = scope.run(() => {
    askUntilCome(broken, taken)
    return askUntilCome(never, () => {}, { on: [houseId], flush: 'sync' })
  })!
  for (const _tap of [1, 2, 3]) {
    await flushPromises()
    dispatchEvent(new Event('pointerdown'))
  }
  expect(broken).toHaveBeenCalledTimes(2)
  expect(taken.mock.calls).toEqual([[undefined], [{}]])
  houseId.value = ''
  await haveCome()
  scope.stop()
})
