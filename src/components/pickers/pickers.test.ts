/*
 * Runs the pickers' pure rules and composables directly and mounts their components, then compares
 * what they return, show or emit. The staff endpoints are replaced by one shared department tree
 * and by an adjustable employee list whose delay and reply code a test can set, so late and
 * failing answers can be played through. Popups are mounted already shown with teleport stubbed,
 * so that their content stays inside the wrapper where it can be found. Confirming is played
 * either by a click on the button or by the `save` event of `OwnPopup`, and the outcome is read
 * from `finish`. Tests that change the shared tree or the reply code put them back themselves.
 */
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { type Component } from 'vue'
import type { Department, EmployeeEntry } from '@/core/api/staff'
import { parseDate } from '@/core/date'
import { connectEndpoints } from '@/core/endpoint'
import { rememberCity, rememberedCity } from '@/core/rememberedCity'
import type { Envelope } from '@/core/request'
import TabChild from '../common/TabChild.vue'
import FilterChooser from '../filter/FilterChooser.vue'
import { openedPopups } from '../overlay/dialogs'
import { findItems, groupState, toggleGroup, toggleId } from './checked'
import CityTownTree from './CityTownTree.vue'
import DeptEmployeeTree from './DeptEmployeeTree.vue'
import DateRangePopup from './DateRangePopup.vue'
import GroupWheels from './GroupWheels.vue'
import PickerSelect from './PickerSelect.vue'
import RecordChooser from './RecordChooser.vue'
import { firstDay, limitsOf, problemOf, type DateRangeOptions } from './range'
import { takeChoice } from './takeChoice'
import TimePopup from './TimePopup.vue'
import { useDeptTree, type DeptTreeOptions } from './useDeptTree'
import WheelPopup from './WheelPopup.vue'

/**
 * The id serves as the name too, so one text finds a department both in data and on the screen.
 */
function department(id: string, level: number, children: Department[] = []): Department {
  return { id, name: id, pid: '', level, isEnable: 1, children }
}
/**
 * 浦东 has a department below it, while 财务 and 张江 have none; the depth computed by `useDeptTree`
 * depends on that difference. The mock hands out this very object, so a change to it shows in
 * every tree loaded later.
 */
const tree = department('公司', 1, [department('浦东', 2, [department('张江', 3)]), department('财务', 2)])

/**
 * `vi.mock` is lifted above the imports, so what its factory shares with the tests is created
 * through `vi.hoisted`. `tree` can stay an ordinary constant because it is read only when
 * `getDeptTree` is called.
 */
const employees = vi.hoisted(() => ({ delay: new Map<string, number>(), code: '200' }))
vi.mock('@/core/api/staff', () => ({
  getDeptTree: async () => ({ code: '200', data: tree }),
  getEmployeeList: async ({ deptId = '' }): Promise<Envelope<EmployeeEntry[]>> => {
    // Even without a set delay the answer comes by a timer, never at once. Under fake timers it
    // would wait until they are advanced.
    await new Promise(resolve => setTimeout(resolve, employees.delay.get(deptId) ?? 0))
    // The one employee's id carries the department asked for, which tells whose list arrived
    // although the name is the same everywhere.
    return { code: employees.code, data: [{ id: `${deptId}-1`, name: '王芳' }] }
  },
}))

// The reply code isn't reset here: a test that sets another one has to restore it.
afterEach(() => {
  employees.delay.clear()
  vi.useRealTimers()
})

it('leaves what was typed about a choice where that is only confirmed', () => {
  const form = { id: '', phone: '' }
  // Gives false where `takeChoice` found the choice already in the form, and otherwise the phone
  // that the form holds afterwards.
  const choose = (id: string, phone: string) => takeChoice(form, { id }, { phone }) && form.phone
  expect(choose('e1', '13800000001')).toBe('13800000001')
  form.phone = '13712345678'
  // The array is filled from left to right, so the phone is read after the second confirmation of
  // e1. The id is the same, so `following` isn't written and the typed number stays.
  expect([choose('e1', '13800000001'), form.phone]).toEqual([false, '13712345678'])
  expect(choose('e2', '13800000002')).toBe('13800000002')
})

describe('the department tree', () => {
  async function open(options: DeptTreeOptions = {}) {
    const all = useDeptTree(options)
    // `useDeptTree` starts loading by itself, and employees are asked for only after the tree has
    // come. One listed employee therefore means that both requests are done. With `onlyDept` this
    // would never come true.
    await expect.poll(() => all.employees.value).toHaveLength(1)
    return all
  }

  it('starts on the whole company without choosing it', async () => {
    const { department, employees, selection } = await open()
    expect([department.value?.id, employees.value[0]?.id, selection.value]).toEqual(['公司', '公司-1', undefined])
  })

  // An empty id is not nullish, so `pathTo` does search for it, finds nothing, and the path falls
  // back to the top department. As the selection has no id either, `takesShown` then chooses that
  // department.
  it('takes the marked department where a form needs one', async () => {
    const { selection } = await open({ takesShown: true, picked: { id: '', name: '', type: 'dept' } })
    expect(selection.value?.id).toBe('公司')
  })

  it('opens where the choice was found, and keeps it', async () => {
    const picked = { id: '张江-1', name: '王芳', type: 'employee', deptId: '张江' } as const
    // The path is 公司, 浦东, 张江. The last one with children is 浦东 at index 1, so the depth is 2: 浦东
    // stays open while the employees are those of 张江.
    const { current, department, selection } = await open({ picked })
    expect([current.value?.id, department.value?.id, selection.value]).toEqual(['浦东', '张江', picked])
  })

  it('chooses each department on the way down and up', async () => {
    const { open: enter, up, selection, current } = await open()
    enter(tree.children[0]!)
    expect([current.value?.id, selection.value?.id]).toEqual(['浦东', '浦东'])
    enter(tree.children[0]!.children[0]!)
    expect([current.value?.id, selection.value?.id]).toEqual(['浦东', '张江'])
    // The depth is still 2 at 张江, so `up` keeps one entry of the path. It leaves 张江 and 浦东 in one
    // step, because 张江 was only marked in the list of 浦东 and not opened.
    up()
    expect([current.value?.id, selection.value?.id]).toEqual(['公司', '公司'])
  })

  // Elsewhere going to a department chooses it; with `onlyEmployee` the selection is emptied
  // instead, or an employee of 财务 would stay chosen while the list shows 浦东.
  it('keeps nobody of the former department where only employees count', async () => {
    const picked = { id: '财务-1', name: '王芳', type: 'employee', deptId: '财务' } as const
    const { open: enter, selection } = await open({ picked, onlyEmployee: true })
    enter(tree.children[0]!)
    expect(selection.value).toBeUndefined()
  })

  it('lists the staff of the department tapped last, whichever answer is late', async () => {
    const { open: enter, employees: listed } = await open()
    // 浦东 answers after 30 ms and 财务 almost at once, so the older request ends last.
    // `listEmployees` drops it because its number is no longer `newest`.
    employees.delay.set('浦东', 30)
    enter(tree.children[0]!)
    enter(tree.children[1]!)
    // Outlasts the slow answer; checking sooner would pass even if that answer still replaced the
    // list.
    await new Promise(resolve => setTimeout(resolve, 50))
    expect(listed.value.map(one => one.id)).toEqual(['财务-1'])
  })
})

it('gives a record to no disabled department, while lists still find what it had', async () => {
  // Put into the shared tree before mounting, since each mounted picker loads the tree anew.
  const closed = { ...department('旧店', 2), isEnable: 0 }
  tree.children.push(closed)
  const rowIn = async (props: object) => {
    const picker = mount(DeptEmployeeTree, { props: { noMaintainerFul: true, ...props } })
    await expect.poll(() => picker.text()).toContain('旧店(禁用)')
    return picker.findAll('button').find(button => button.text() === '旧店(禁用)')!
  }
  expect((await rowIn({ onlyEnabled: true })).attributes('disabled')).toBeDefined()
  expect((await rowIn({})).attributes('disabled')).toBeUndefined()
  // The tests below get the same tree object, so the extra department has to go.
  tree.children.pop()
})

// For 财务 the path is 公司, 财务 with depth 1, so it is marked in the list of 公司. `pathTo` finds no 外部,
// the path falls back to 公司 alone, and no row below it may look chosen.
it('marks the department that is taken, and none where the present one is out of reach', async () => {
  const markedFor = async (id: string) => {
    const picker = mount(DeptEmployeeTree, { props: { picked: { id, name: id, type: 'dept' } } })
    await expect.poll(() => picker.text()).toContain('公司')
    return picker.findAll('.leads .active').map(row => row.text())
  }
  expect([await markedFor('财务'), await markedFor('外部')]).toEqual([['财务'], []])
})

describe('several of a list', () => {
  const rent = {
    id: 'r',
    name: '租金',
    childList: [
      { id: '1', name: '房租' },
      { id: '2', name: '补缴' },
    ],
  }
  const other = {
    id: 'o',
    name: '其他',
    childList: [
      { id: '3', name: '服务费' },
      { id: '4', name: '补缴' },
    ],
  }

  it('keeps ids in the order in which they were chosen', () => {
    // `reduce` feeds the ids to `toggleId` one after another: 7 is there and goes, leaving 5; then
    // 9 is missing and joins at the end.
    expect(['7', '9'].reduce<string[]>(toggleId, ['5', '7'])).toEqual(['5', '9'])
  })

  it('ticks a group whole, in part or not at all', () => {
    expect([['1', '2'], ['2', '3'], ['3']].map(ids => groupState(rent, ids))).toEqual(['all', 'some', 'none'])
    // A group ticked in part becomes whole: the missing 1 goes to the end and the present order
    // stays. Ticked whole, it loses its own ids, and 3 of the other group remains.
    expect(toggleGroup(rent, ['2', '3'])).toEqual(['2', '3', '1'])
    expect(toggleGroup(rent, ['3', '1', '2'])).toEqual(['3'])
  })

  // A text may match an item's name, in several groups at once, or a group's name, which brings
  // all of its items.
  it.each([
    ['补缴', ['2', '4']],
    ['租金', ['1', '2']],
    ['无', []],
  ])('finds "%s"', (text, ids) => expect(findItems([rent, other], text).map(item => item.id)).toEqual(ids))
})

it('offers another try where a list did not come, rather than an empty one', async () => {
  employees.code = '500'
  const filter = { type: 'affirmEmp', key: 'affirmEmpIdList', title: '确认人' } as const
  const chooser = mount(FilterChooser, { props: { filter, choice: { criteria: {} } } })
  await expect.poll(() => chooser.text()).toContain('加载失败')
  // The code is read when a request is answered, so the retry succeeds without mounting anew.
  employees.code = '200'
  await chooser.get('button').trigger('click')
  await expect.poll(() => chooser.text()).toContain('王芳')
})

describe('a period', () => {
  const range = (beginTime: string, endTime: string) => ({ beginTime, endTime })

  // `toMatchObject` checks just the limits named in a row. With free sides and no first day, the
  // end is 20 years past the current one: 2024 gives 2044-12-31.
  it.each<[string, 1 | 2, DateRangeOptions, [string, string], object]>([
    ['the begin stops at the end', 1, {}, ['', '2025-03-15'], { max: '2025-03-15' }],
    ['unless the sides are free', 1, { limitFul: false }, ['', '2025-03-15'], { max: '2044-12-31' }],
    [
      'the end starts at the begin',
      2,
      { endEnd: '2026-06-30' },
      ['2024-05-01', ''],
      { min: '2024-05-01', max: '2026-06-30' },
    ],
  ])('%s', (_, side, options, days, limits) => {
    // Limits that no option sets count from the current year, so today has to be fixed.
    vi.useFakeTimers({ now: parseDate('2024-03-10')! })
    expect(limitsOf(side, range(...days), options)).toMatchObject(limits)
  })

  // Today is 2024-03-10. A first day of 03-15 lies after it and wins through `clamp`; one of 03-05
  // has passed, so the wheel stands on today.
  it.each([
    ['2024-03-15', '2024-03-15'],
    ['2024-03-05', '2024-03-10'],
  ])('begins today or on the first allowed day: %s', (beginStart, first) => {
    vi.useFakeTimers({ now: parseDate('2024-03-10')! })
    expect(firstDay(1, range('', ''), { beginStart })).toBe(first)
  })

  // Milliseconds come as text or as a number, and both must work. The begin has an hour on
  // purpose: only its day counts, so a period beginning on 2024-01-01 still lies inside.
  const contract = {
    setCostPeriod: false,
    beginTimeOld: String(parseDate('2024-01-01 10:00')!.getTime()),
    endTimeOld: parseDate('2024-12-31')!.getTime(),
  }
  // Missing days are reported first, then the contract, and the order of the two days last.
  // `endInfinity` lifts just the contract's end: 2023-12-31 is still too early, and the message
  // names both days all the same.
  it.each<[string, string, DateRangeOptions, string | undefined]>([
    ['', '2024-01-01', {}, '请选择开始时间'],
    ['2024-01-01', '', {}, '请选择结束时间'],
    ['2024-01-02', '2024-01-01', {}, '开始时间不能大于结束时间'],
    ['2024-01-01', '2024-01-01', {}, undefined],
    ['2024-01-01', '2024-12-31', contract, undefined],
    ['2024-01-01', '2025-01-01', contract, '请选择合同内日期2024-01-01~2024-12-31'],
    ['2024-01-01', '2030-01-01', { ...contract, endInfinity: true }, undefined],
    ['2023-12-31', '2030-01-01', { ...contract, endInfinity: true }, '请选择合同内日期2024-01-01~2024-12-31'],
  ])('from "%s" to "%s" with %o', (begin, end, options, problem) =>
    expect(problemOf(range(begin, end), options)).toBe(problem),
  )
})

// `limitFul` false lets the end lie before the begin while choosing, so the mistake shows up only
// on saving. The end is then emptied, and its wheel stands where `firstDay` puts a side without a
// day: on the begin.
it('asks for the end again beside the begin, when it lay before that', async () => {
  const options = {
    beginTimeProps: '2024-05-01',
    endTimeProps: '2024-04-30',
    timeTypeProps: 2,
    limitFul: false,
  } as const
  const popup = mount(DateRangePopup, { props: { options, show: true }, global: { stubs: { teleport: true } } })
  popup.findComponent({ name: 'OwnPopup' }).vm.$emit('save')
  await flushPromises()
  expect(popup.findAll('.sides button').map(side => side.text())).toEqual(['2024-05-01', '请选择'])
  expect(popup.findComponent({ name: 'van-date-picker' }).props('modelValue')).toEqual(['2024', '05', '01'])
})

// The popup opens on the end, whose wheel stands on 2024-03-10 though nobody chose it. Were that
// taken as the end, `limitsOf` would cap the begin at the same day and 2025 couldn't be reached.
it('lets a period begin later though its end has been looked at', async () => {
  const options = { beginStart: '2024-03-10', beginTimeProps: '2024-03-10', timeTypeProps: 2 } as const
  const popup = mount(DateRangePopup, { props: { options, show: true }, global: { stubs: { teleport: true } } })
  await popup.findAll('.sides button')[0]!.trigger('click')
  await flushPromises()
  // The first column holds the years from `beginStart` on, so its second row is 2025.
  await popup.get('.van-picker-column').findAll('li')[1]!.trigger('click')
  popup.findComponent({ name: 'OwnPopup' }).vm.$emit('save')
  await flushPromises()
  expect(popup.emitted('finish')?.[0]).toEqual([{ beginTime: '2025-03-10', endTime: '2025-03-10' }])
})

describe('wheels that still turn when the user taps on', () => {
  const open = (popup: Component, props: object) =>
    mount(popup, { props: { show: true, ...props }, global: { stubs: { teleport: true } } })

  /** Flicks a wheel to its last row, where it would stand still a second later. */
  async function flick(popup: VueWrapper, column: number) {
    // A column is counted from the left: year, month, day, hour for a time.
    const wheel = popup.findAll('.van-picker-column')[column]!
    const at = (clientY: number) => ({ touches: [{ clientX: 0, clientY }] })
    await wheel.trigger('touchstart', at(0))
    await wheel.trigger('touchmove', at(-9999))
    // Nothing waits for the wheel to come to rest; what follows has to stop it, as `stopWheels`
    // does by confirming it.
    await wheel.trigger('touchend')
  }

  // Gives what the first `finish` carried, or undefined where the popup did not finish.
  async function save(popup: VueWrapper) {
    popup.findComponent({ name: 'OwnPopup' }).vm.$emit('save')
    await flushPromises()
    return popup.emitted('finish')?.[0]?.[0]
  }

  const month = { time: '2024-05-01 08:00', beginDate: '2024-05-01', endDate: '2024-05-31' }
  const letters = ['a', 'b', 'c'].map(id => ({ id, name: id, childList: [{ id: `${id}1`, name: '' }] }))
  // The day wheel ends at 31 through `endDate`, the hour wheel at 23. In the last row only the
  // group wheel is turned, yet the item must follow to c1, because a1 doesn't belong to c.
  it.each<[string, Component, object, number, object]>([
    ['day', TimePopup, { options: month }, 2, { key: '2024-05-31' }],
    ['hour', TimePopup, { options: { ...month, showType: 'yearToMinute' } }, 3, { value: '2024-05-01 23:00' }],
    ['row', WheelPopup, { title: '', columns: [['a', 'b', 'c'], ['d']], indexes: [0, 0] }, 0, [2, 0]],
    [
      'group',
      GroupWheels,
      { title: '', groups: letters, chosen: ['a', 'a1'] },
      0,
      { group: { id: 'c' }, item: { id: 'c1' } },
    ],
  ])('give the %s that they turn to', async (_, popup, props, column, chosen) => {
    const opened = open(popup, props)
    await flick(opened, column)
    expect(await save(opened)).toMatchObject(chosen)
  })

  it('give it to the side of a period that they were turned for', async () => {
    // With bound sides the begin could not pass the end, 2024-05-01, and its day wheel would have
    // no later row to turn to.
    const options = { beginTimeProps: '2024-05-01', endTimeProps: '2024-05-01', endEnd: '2024-05-31', limitFul: false }
    const popup = open(DateRangePopup, { options })
    await flick(popup, 2)
    // Changing sides while the wheel turns must first give 05-31 to the begin; otherwise it would
    // be lost or land on the end.
    await popup.findAll('.sides button')[1]!.trigger('click')
    await flushPromises()
    await flick(popup, 2)
    expect(await save(popup)).toEqual({ beginTime: '2024-05-31', endTime: '2024-05-31' })
  })
})

it('keeps a stored value that no list offers, and drops one whose list was replaced', async () => {
  const listOf = (...names: string[]) => names.map(name => ({ id: name, name }))
  const props = { modelValue: '离职员工', data: listOf(), storedName: '', 'onUpdate:modelValue': vi.fn() }
  const field = mount(PickerSelect, { props })
  const texts = [field.text()]
  // The changes add up, since `setProps` keeps the other props. An unlisted value shows … while no
  // list is there, 原有选项 once one came without it, and the record's own name when that is known. 甲
  // keeps its name while the list is empty, as a new one may be on its way.
  for (const change of [{ data: listOf('甲') }, { storedName: '赵敏' }, { modelValue: '甲' }, { data: listOf() }]) {
    await field.setProps(change)
    texts.push(field.text())
  }
  expect(texts).toEqual(['…', '原有选项', '赵敏', '甲', '甲'])
  expect(props['onUpdate:modelValue']).not.toHaveBeenCalled()
  // Now a list has come without 甲, which an earlier list did offer, so the field is cleared. 离职员工
  // was never offered and therefore stayed.
  await field.setProps({ data: listOf('乙') })
  expect(props['onUpdate:modelValue']).toHaveBeenCalledExactlyOnceWith('')
})

it('begins with a choice that can be made', async () => {
  const choices = [
    { value: 'a', title: '甲', refusal: '不可选' },
    { value: 'b', title: '乙' },
  ]
  const options = { title: '', choices, confirmText: '确定' }
  const chooser = mount(RecordChooser, { props: { options, show: true }, global: { stubs: { teleport: true } } })
  await chooser.get('.confirm').trigger('click')
  await flushPromises()
  // `finish` carries the index of the choice, not its value; the first one has a `refusal` and is
  // passed over.
  expect(chooser.emitted('finish')).toEqual([[1]])
})

it('leaves a choice open for another try until what it sends was taken', async () => {
  // The first attempt is turned down and the second taken, so `finish` may be emitted only after
  // the second.
  const submit = vi.fn().mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  const options = { title: '', choices: [{ value: 'a', title: '甲' }], confirmText: '发送', submit }
  const chooser = mount(RecordChooser, { props: { options, show: true }, global: { stubs: { teleport: true } } })
  const finished = []
  for (let tries = 0; tries < 2; tries++) {
    await chooser.get('.confirm').trigger('click')
    await flushPromises()
    finished.push(chooser.emitted('finish')?.length ?? 0)
  }
  // The second attempt sends the same value: the refused one must not have changed what is chosen.
  expect([finished, submit.mock.calls]).toEqual([
    [0, 1],
    [['a'], ['a']],
  ])
})

it('leaves the wheels of a time as they stand until what it is sent with was taken', async () => {
  const submit = vi.fn().mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  const options = { time: '2024-05-01', submit }
  const popup = mount(TimePopup, { props: { options, show: true }, global: { stubs: { teleport: true } } })
  const finished = []
  for (let tries = 0; tries < 2; tries++) {
    await popup.get('.confirm').trigger('click')
    await flushPromises()
    finished.push(popup.emitted('finish')?.length ?? 0)
  }
  expect(finished).toEqual([0, 1])
  // `submit` gets a whole `PickedTime`; only its day matters here.
  expect(submit).toHaveBeenLastCalledWith(expect.objectContaining({ key: '2024-05-01' }))
})

// Nobody answers the events with a new `modelValue`, which is how a form that refuses a choice
// looks to the field. Both components must go on showing the value they were given.
it('shows no choice that the form has turned away', async () => {
  const data = [1, 2].map(id => ({ id, name: `${id}次` }))
  const picker = mount(PickerSelect, { props: { modelValue: 1, data } })
  // The row that stands there already is no change.
  for (const row of [0, 1]) {
    await picker.trigger('click')
    // Answers the popup opened last as its wheels would, with one row index per column.
    openedPopups.at(-1)!.settle([row])
    await flushPromises()
  }
  await expect.poll(() => picker.emitted('change')).toEqual([[data[1]]])
  const tabs = mount(TabChild, { props: { modelValue: 0, list: data } })
  await tabs.findAll('[role=tab]')[1]!.trigger('click')
  expect([picker.text(), tabs.find('[aria-selected=true]').text()]).toEqual(['1次', '1次'])
})

it('opens a filter on the remembered city, and remembers the one that it is narrowed to next', async () => {
  const place = (id: string) => ({ id, name: id })
  const lists: Record<string, string[]> = { list: ['杭州', '宁波'], 杭州: ['西湖'], 宁波: ['海曙'], 海曙: ['古林'] }
  // The last part of the address picks the answer: `list` gives the cities, an encoded city its
  // areas, an area its towns. For a place without an entry `data` is undefined.
  connectEndpoints(({ url }) =>
    Promise.resolve({ code: 200, data: lists[decodeURIComponent(url.split('/').at(-1)!)]?.map(place) }),
  )
  // Has to come before mounting, as the tree opens on what is remembered by then.
  rememberCity(place('杭州'))
  const tree = mount(CityTownTree, { props: { isFilter: true } })
  const columns = () => tree.findAll('ul').map(list => list.text())
  const tap = (name: string) =>
    tree
      .findAll('li button')
      .find(row => row.text() === name)!
      .trigger('click')
  await expect.poll(columns).toEqual(['全部杭州宁波', '全部西湖', '全部'])
  // The second tap on 宁波 comes after an area and a town were chosen. It must drop both, so that
  // the filter covers the whole city again.
  for (const name of ['宁波', '海曙', '古林', '宁波']) {
    await tap(name)
    await flushPromises()
  }
  expect(columns()).toEqual(['全部杭州宁波', '全部海曙', '全部'])
  await tree.get('.van-button--primary').trigger('click')
  // The place holds the city alone, since a `PickedPlace` goes only as far down as was chosen.
  expect([tree.emitted('confirm'), rememberedCity()?.id]).toEqual([[[[place('宁波')]]], '宁波'])
})
