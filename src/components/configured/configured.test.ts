/*
 * Follows configured forms from the settings a service sends to the rows on the screen: settings
 * are merged and loaded, columns become options and rules, and mounted sections edit and check a
 * record. Functions given to `connectEndpoints` play the service, so a test decides what is
 * answered, in which order, and when the connection is lost. A `pointerdown` on the window stands
 * for the next tap, which makes an unanswered question go out again. Composables that watch run in
 * an `effectScope` or in a component's setup, and what a check says is read from the shared
 * `toastText`.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { defineComponent, effectScope, h, nextTick, reactive, ref } from 'vue'
import { update } from '@/core/copy'
import { connectEndpoints } from '@/core/endpoint'
import { toastText } from '@/core/feedback'
import { ifOn } from '@/core/decision'
import { mergeFields, presetOf } from '@/core/fieldConfig'
import { turning } from '../form/turnTo'
import { useChoices } from '../form/useChoices'
import { useForm } from '../form/useForm'
import { columnRules, configured, optionsOf, type Column } from './columns'
import CustForm from './CustForm.vue'
import PopupSection from './PopupSection.vue'
import { askDecision, useDecision } from './useDecision'
import { useEdits } from './useEdits'
import { loadFieldConfig, useFieldConfig } from './useFieldConfig'

// The ways differ in what a null does. "deep" keeps the default for it at either level, "entries"
// takes it inside an entry but not in place of one, and "whole" also lets it remove the entry
// `note`. A list is replaced in all three, never joined: [1, 3, 4] becomes [2].
it.each([
  ['deep', { name: { required: 0, default: '甲' }, mode: { list: [2] }, note: { required: 1 } }],
  ['entries', { name: { required: 0, default: null }, mode: { list: [2] }, note: { required: 1 } }],
  ['whole', { name: { required: 0, default: null }, mode: { list: [2] } }],
] as const)('lays settings over the defaults: %s', (how, merged) => {
  const defaults = { name: { required: 1, default: '甲' }, mode: { list: [1, 3, 4] }, note: { required: 1 } }
  const theirs = { name: { required: 0, default: null }, mode: { list: [2] }, note: null }
  expect(mergeFields(defaults, theirs, how)).toEqual(merged)
  expect(mergeFields(defaults, {}, how)).toEqual(defaults)
})

// A 0 is an answer and stays, while null takes the default 2. A field that can't be edited takes
// the default even over a 3, but keeps the 3 where there is no default.
it('presets what is empty or fixed, and loses nothing without a default', () => {
  const presets = [
    presetOf({ default: 2 }, null),
    presetOf({ default: 2 }, 0),
    presetOf({ default: 2, unEditable: 1 }, 3),
  ]
  expect([...presets, presetOf({ unEditable: 1 }, 3)]).toEqual([2, 0, 2, 3])
})

it('keeps the settings of the newest department, and nothing of the one before', async () => {
  // The number is the delay in milliseconds: "b" answers after "c", though it is asked before it.
  const answers: Record<string, [number, object]> = {
    a: [0, { bank: { required: 1 } }],
    b: [20, { bank: { isShow: 0 } }],
    c: [0, {}],
  }
  connectEndpoints(async ({ data }) => {
    const [delay, fieldsObj] = answers[(data as { deptId: string }).deptId]!
    await new Promise(resolve => setTimeout(resolve, delay))
    return { code: 200, data: { fieldsObj } }
  })
  const dept = ref('a')
  const config = effectScope().run(() => useFieldConfig('m', () => dept.value, { bank: { required: 0 } }))!
  await config.loaded()
  expect(config.fieldsObj.bank.required).toBe(1)
  dept.value = 'b'
  dept.value = 'c'
  // Outlasts the 20 ms of "b", whose late reply must not hide the bank. That `required` is 0 again
  // shows that "c" was laid over the defaults and not over what "a" had left.
  await new Promise(resolve => setTimeout(resolve, 40))
  expect(config.fieldsObj).toEqual({ bank: { required: 0 } })
})

it('asks again with the next tap for the settings that a lost connection has kept back', async () => {
  const answers = [Promise.reject(new Error()), { code: 200, data: { fieldsObj: { bank: { required: 1 } } } }]
  connectEndpoints(async () => answers.shift()!)
  const config = effectScope().run(() => useFieldConfig('m', () => 'a', { bank: { required: 0 } }))!
  for (const required of [0, 1]) {
    await config.loaded()
    // `loaded` settles after the lost connection too: the first round is loaded but not answered
    // and shows the form's own 0. The tap at its end brings the second reply, with 1.
    expect([config.isLoaded, config.isAnswered, config.fieldsObj.bank.required]).toEqual([true, !!required, required])
    dispatchEvent(new Event('pointerdown'))
  }
})

it('reads codes that come as texts as numbers, and leaves what people have typed', async () => {
  const typed = { value2: '07', beforeDays: '0' }
  const fieldsObj = { changeRoom: { required: '1', type: '2', periods: ['2', '4'], ...typed } }
  // The stub stands in the client's place, so it has to put the data through the request's `read`
  // itself; that is where "2" becomes 2.
  connectEndpoints(async ({ read }) => ({ code: 200, data: (read as (sent: object) => unknown)({ fieldsObj }) }))
  const config = await loadFieldConfig('m', '', {})
  expect(config.fieldsObj).toEqual({ changeRoom: { required: 1, type: 2, periods: [2, 4], ...typed } })
})

it('takes neither a lost connection nor a service that broke down for a decision', async () => {
  // Three rounds, the first two without a decision: a rejection and a code 500. The third reply is
  // reached only if each of them leaves the question open for the next tap.
  const answers = [Promise.reject(new Error()), { code: 500 }, { code: 200, data: { onOff: 1 } }]
  const rule = { module: 'm', bizPoint: 'p', mark: 'k', read: ifOn }
  connectEndpoints(() => Promise.reject(new Error('lost')))
  await expect(askDecision(rule)).rejects.toThrow('lost')
  connectEndpoints(async () => answers.shift()!)
  const isOn = effectScope().run(() => useDecision(rule))!
  for (const expected of [false, false, true]) {
    await flushPromises()
    expect(isOn.value).toBe(expected)
    dispatchEvent(new Event('pointerdown'))
  }
})

it('goes on with what is usual where the service answers, but tells nothing', async () => {
  const rule = { module: 'm', bizPoint: 'p', mark: 'k', read: ifOn }
  // As the client does: without `silent`, these replies reject.
  connectEndpoints(({ silent }) => (silent ? Promise.resolve({ code: -1 }) : Promise.reject(new Error())))
  // Both loaders ask with `silent`, so the -1 comes back as a reply instead of a rejection. It
  // then counts as no data: the decision reads undefined, and the settings are the defaults alone.
  expect(await askDecision(rule)).toBe(false)
  expect((await loadFieldConfig('m', '', { bank: { required: 0 } })).fieldsObj).toEqual({ bank: { required: 0 } })
})

/**
 * A function, so that each test gets a record and a `tags` list of its own to change.
 */
const person = () => ({ name: '', hasHouse: 0, email: '', nation: '', province: '', city: '', tags: [] as string[] })
type Person = ReturnType<typeof person>

it.each<[string, Column<Person>, Partial<Person>, string[]]>([
  ['hidden by a setting', { prop: 'name', name: '姓名', ...configured({ required: 1, isShow: 0 }) }, {}, []],
  ['hidden by an empty answer', { prop: 'name', name: '姓名', required: true, isShow: ({ email }) => email }, {}, []],
  ['without a setting', { prop: 'name', name: '姓名', ...configured(undefined) }, {}, []],
  [
    'photos',
    { prop: '_photos', name: '其他证件', required: true, isPic: true, getVal: ({ tags }) => tags },
    {},
    ['请上传其他证件'],
  ],
  [
    'abroad',
    { prop: 'nation', name: '籍贯', type: 'cityPicker', required: true },
    { nation: '日本' },
    ['籍贯不能为空'],
  ],
  [
    'at home',
    { prop: 'nation', name: '籍贯', type: 'cityPicker', required: true },
    { nation: '中国' },
    ['籍贯不能为空', '省份不能为空', '城市不能为空'],
  ],
  ['optional but wrong', { prop: 'email', check: () => '邮箱格式不正确!' }, { email: 'x' }, ['邮箱格式不正确!']],
  ['optional and empty', { prop: 'email', check: () => '邮箱格式不正确!' }, {}, []],
])('makes rules of a column: %s', (_, column, values, messages) => {
  // These are the rules, not yet what fails: "at home" has a nation and still lists the rule for
  // it. A `check` is different, as it adds a rule only while the filled-in value is wrong.
  expect(columnRules({ columns: [column] }, { ...person(), ...values }).map(rule => rule.message)).toEqual(messages)
})

it('offers only the default in a locked picker', () => {
  const column: Column<Person> = { prop: 'hasHouse', options: [{ label: '无房', value: 0 }, '1'], defaultVal: '0' }
  // The default "0" finds the id 0 because both are compared as texts. A default of "5" is not in
  // the list, so the lock falls away and both options stay.
  expect([optionsOf(column).length, optionsOf(column, true)]).toEqual([2, [{ id: 0, name: '无房' }]])
  expect(optionsOf({ ...column, defaultVal: '5' }, true)).toHaveLength(2)
})

it('follows the record in what was not edited, and writes back the rest', async () => {
  const record = reactive(person())
  const { draft, submit } = useEdits(() => record)
  draft.name = '李四'
  draft.tags.push('安静')
  Object.assign(record, { name: '王五', email: 'a@b.cn' })
  // The draft follows the record in a watcher, which runs only after this tick. The pushed tag
  // never passes the draft's `set`; it counts as edited because the list differs from the one
  // copied at the start.
  await nextTick()
  expect([draft.name, draft.email, record.tags]).toEqual(['李四', 'a@b.cn', []])
  submit()
  expect(record).toMatchObject({ name: '李四', email: 'a@b.cn', tags: ['安静'] })
})

it('keeps a proposed value that somebody has settled as it stands', () => {
  const usual = ref(1)
  const { form } = useChoices<{ number: string }, { kind: number }>({ number: '' }, { kind: () => usual.value })
  const { draft, submit } = useEdits(() => form)
  // `kind` is written with the value it already has, 1. The draft notes the writing itself, so
  // `submit` hands the 1 to the form as a choice, and the usual 2 that comes later no longer
  // replaces it.
  update(draft, { number: '6222', kind: draft.kind })
  submit()
  usual.value = 2
  expect(form).toMatchObject({ number: '6222', kind: 1 })
})

it('says why a locked row is locked', async () => {
  const columns: Column<Person>[] = [{ prop: 'hasHouse', type: 'money', disabled: true, lockedTip: '不支持修改' }]
  await mount(() => h(CustForm<Person>, { model: person(), options: { columns } }))
    .get('.van-field__body')
    .trigger('click')
  expect(toastText.value).toBe('不支持修改')
})

it('switches 1 and 0, but a true or false as such', async () => {
  const model = reactive({ isOn: false, isShared: undefined })
  const columns: Column<typeof model>[] = [
    { prop: 'isOn', type: 'toggle' },
    { prop: 'isShared', type: 'toggle' },
  ]
  const form = mount(() => h(CustForm<typeof model>, { model, options: { columns } }))
  for (const toggle of form.findAll('[role=switch]')) await toggle.trigger('click')
  // The kind of value in the field decides: false turns to true, while a field that holds nothing
  // yet gets the number 1.
  expect(model).toEqual({ isOn: true, isShared: 1 })
})

it('brings back what belongs to a choice once people come back to it', async () => {
  const model = reactive<{ kind: number; value?: number }>({ kind: 1, value: 7 })
  const kinds = [1, 2].map(id => ({ id, name: `方式${id}` }))
  const columns: Column<typeof model>[] = [
    { prop: 'kind', type: 'choice', options: kinds, cb: turning('kind', { value: undefined }) },
  ]
  const form = mount(() => h(CustForm<typeof model>, { model, options: { columns } }))
  // Going to 2 empties `value`, and coming back to 1 must bring the 7 again, which the model
  // itself no longer holds.
  for (const [kind, value] of [[2], [1, 7]] as const) {
    await form.findAll('[role=radio]')[kind - 1]!.trigger('click')
    expect(model).toEqual({ kind, value })
  }
})

it('checks a closed pop-up and a folded section, and shows where they fail', async () => {
  const record = reactive(person())
  const required = (prop: 'name' | 'email', name: string) => [{ prop, name, required: true }]
  // Takes its real function in the setup below, since `useForm` needs a component around it.
  let check = () => false
  const form = mount(
    defineComponent(() => {
      ;({ check } = useForm(record, []))
      return () => [
        h(PopupSection<Person>, { label: '其他信息', model: record, options: { columns: required('email', '邮箱') } }),
        h(CustForm<Person>, {
          model: record,
          options: { title: '承租人', toggle: true, collapse: true, columns: required('name', '姓名') },
        }),
      ]
    }),
  )
  const button = form.get('button.section')
  // The pop-up comes first, so its message is the one said, but the folded section fails in the
  // same check and must open as well.
  expect([check(), toastText.value]).toEqual([false, '邮箱不能为空'])
  await nextTick()
  expect([button.classes('failed'), form.get('header button').text()]).toEqual([true, '收起'])

  await button.trigger('click')
  await flushPromises()
  expect(form.get('.sheet').find('.failed').exists()).toBe(true)
  await form.get('.sheet input').setValue('a@b.cn')
  // Typing reaches only the pop-up's draft; the record changes with the last button, which
  // confirms.
  expect(record.email).toBe('')
  await form.findAll('.sheet button').at(-1)!.trigger('click')
  expect([record.email, button.classes('done')]).toEqual(['a@b.cn', true])
  expect([check(), toastText.value]).toEqual([false, '姓名不能为空'])
})

it('confirms a pop-up only with what leaving its last field looks up', async () => {
  const record = reactive(person())
  const email: Column<Person> = {
    prop: 'email',
    // `model` is the draft here. The name arrives 10 ms after the field is left, when the button
    // has long been tapped, so confirming must wait for this promise or the name would be missing
    // from the record.
    async blur(model) {
      await new Promise(resolve => setTimeout(resolve, 10))
      model.name = '张三'
    },
  }
  const section = mount(PopupSection<Person>, { props: { label: '', model: record, options: { columns: [email] } } })
  await section.get('button').trigger('click')
  await flushPromises()
  const input = section.get('.sheet input')
  await input.setValue('a@b.cn')
  await input.trigger('blur')
  await section.findAll('.sheet button').at(-1)!.trigger('click')
  // The click returns before the confirmation is through, hence the polling.
  await expect.poll(() => record).toMatchObject({ name: '张三', email: 'a@b.cn' })
})

it('names a mistake in a slot before those of the rows below it', async () => {
  const model = reactive({ photo: '', more: '' })
  // `needed` is declared below, which works because `inner` runs only when the form is drawn.
  // `section` names the slot's row, so the inner form's mistakes can take that row's place: the
  // outer form is set up first, and by that order "more" would be named before "photo".
  const inner = () => h(CustForm<typeof model>, { model, options: { columns: [needed('photo')] }, section: '_photos' })
  const needed = (prop: 'photo' | 'more'): Column<typeof model> => ({ prop, name: prop, required: true })
  let check = () => false
  mount(
    defineComponent(() => {
      ;({ check } = useForm(model, []))
      const columns: Column<typeof model>[] = [{ prop: '_photos', type: 'slot' }, needed('more')]
      return () => h(CustForm<typeof model>, { model, options: { columns } }, { _photos: inner })
    }),
  )
  check()
  expect(toastText.value).toBe('photo不能为空')
})
