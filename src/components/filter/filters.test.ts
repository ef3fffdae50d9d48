/*
 * Tests the filters from two sides: the plain functions that turn a tap, a typed range, a person
 * or a place into a choice, and useFilters, which holds the choices and merges them into one
 * query. The sample filters at the top are shared by the cases, so their keys and option order
 * matter to the expected values. Choices go in through tap or choose and are read back as
 * criteria, query or label. Dictionary answers are mocked, and a faked clock is put back after
 * each test.
 */
import { flushPromises } from '@vue/test-utils'
import { effectScope } from 'vue'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { listEnableDictByLable, type DictGroup } from '@/core/api/dictionaries'
import { parseDate } from '@/core/date'
import { usePagedList } from '../list/usePagedList'
import { labelOf } from './choice'
import { chooseOption, flipToggle } from './options'
import { all, custom, days } from './quickOptions'
import { chooseRange, rangeProblem } from './ranges'
import { choosePerson, choosePlace } from './records'
import { chooseRent, RENT_MAX } from './rent'
import type { Filter, FilterDefinition, OptionFilter, RangeFilter } from './types'
import { useFilters } from './useFilters'
import type { Choice } from './values'

/**
 * Ids join the group and the tag, as in "FEESUBJECT@RENT-A", so the same tag in two groups still
 * gives two ids.
 */
function group(lable: string, tags: string[]): DictGroup {
  return { id: lable, name: lable, lable, metaList: tags.map(tag => ({ id: `${lable}-${tag}`, name: tag, tag })) }
}

// Vitest lifts this call above the imports. The groups are built when the mocked function is
// called, not when the factory runs.
vi.mock('@/core/api/dictionaries', () => ({
  listEnableDictByLable: vi.fn(async () => ({
    code: '200',
    data: [group('FEESUBJECT@RENT', ['A', 'B']), group('FEESUBJECT@DEPOSIT', ['A', 'B', 'C'])],
  })),
}))

afterEach(() => void vi.useRealTimers())

const status: OptionFilter = {
  key: 'status',
  title: '状态',
  list: [all, { label: '空置', value: 1 }, { label: '已租', value: 3 }],
  toggles: [{ key: 'isLocked', label: '有锁房' }],
}
/**
 * smallTurnOnIndex counts in list, "全部" included, so 1 is 合租: choosing it opens the second choice.
 * Moving the options would change the opener. onlyVal makes 独栋 exclude the others.
 */
const houseType: OptionFilter = {
  key: 'houseTypeList',
  title: '房源类型',
  multipleChoice: true,
  onlyVal: 3,
  list: [all, { label: '合租', value: 2 }, { label: '整租', value: 1 }, { label: '独栋', value: 3 }],
  smallKey: 'roomLevelList',
  smallTurnOnIndex: 1,
  smallList: [
    { label: '主卧', value: 'a' },
    { label: '次卧', value: 'b' },
  ],
}
/**
 * With fen and isOpenAtZero, [0, 1500] is sent as null and 150000, and [8000, ''] as 800000 and
 * null.
 */
const price: OptionFilter = {
  key: ['priceBegin', 'priceEnd'],
  title: '租金',
  fen: true,
  isOpenAtZero: true,
  list: [
    all,
    { label: '≤1500元', value: [0, 1500] },
    { label: '＞8000元', value: [8000, ''] },
    { label: '自定义', type: 'money' },
  ],
}
const created: OptionFilter = { key: ['begin', 'end'], title: '录入时间', list: [all, days('近3天', -2, 0), custom] }
/**
 * Without isOpenAtZero a 0 is a real amount here, unlike in price.
 */
const amount: RangeFilter = { type: 'money', key: ['min', 'max'], title: '金额', fen: true }
const keeper: Filter = { type: 'deptEmp', key: 'deptId', otherKey: 'maintainerId', title: '部门/人员' }

/** Taps options by their labels, one after the other. */
function tap(filters: ReturnType<typeof useFilters>, filter: OptionFilter, ...labels: string[]) {
  // Options and choice are read afresh for every label, because a tap builds on the choice that
  // the tap before it left.
  for (const label of labels) {
    const known = { list: filters.optionsOf(filter.list), small: filters.optionsOf(filter.smallList) }
    const option = known.list.find(one => one.label === label)!
    filters.choose([[filter, chooseOption(filter, known, filters.choiceOf(filter), option)]])
  }
}

const open = (...moreTitleArr: Filter[]) => useFilters({ moreTitleArr })

describe('what a choice writes', () => {
  // The rows are matched in part, so criteria that a row doesn't name, such as isLocked, may stand
  // beside the expected ones. For 整租 then 合租 the list grows from [1] to [1, 2], and the opening of
  // the second choice selects all of it. Tapping 合租 once more removes 2 and empties roomLevelList.
  it.each<[string, OptionFilter, string[], object]>([
    ['one value', status, ['已租'], { status: 3 }],
    ['"全部" empties it', status, ['已租', '全部'], { status: '' }],
    ['a second tap takes it back', { ...created, canTakeBack: true }, ['近3天', '近3天'], { begin: '', end: '' }],
    ['yuan leave as fen, and a rent of 0 is no limit', price, ['≤1500元'], { priceBegin: null, priceEnd: 150000 }],
    ['an open end', price, ['＞8000元'], { priceBegin: 800000, priceEnd: null }],
    ['several in their order', houseType, ['整租', '合租'], { houseTypeList: [1, 2], roomLevelList: ['a', 'b'] }],
    [
      'the second choice goes with its option',
      houseType,
      ['合租', '整租', '合租'],
      { houseTypeList: [1], roomLevelList: [] },
    ],
    ['"全部" among several', houseType, ['合租', '全部'], { houseTypeList: [], roomLevelList: [] }],
    [
      'an option that goes only by itself',
      houseType,
      ['合租', '整租', '独栋'],
      { houseTypeList: [3], roomLevelList: [] },
    ],
    ['and is left by any other', houseType, ['独栋', '整租'], { houseTypeList: [1] }],
  ])('%s', (_, filter, labels, expected) => {
    const filters = open(filter)
    tap(filters, filter, ...labels)
    expect(filters.query).toMatchObject(expected)
  })

  it('asks again for options that were lost', async () => {
    // The first request fails and the second brings one option, so the second pass holds only if a
    // failed list is asked for again.
    const answers = [Promise.reject(new Error()), Promise.resolve([all])]
    const list = () => answers.shift()!
    const filters = open()
    for (const [options, isLacking] of [
      [[], true],
      [[all], false],
    ] as const) {
      filters.optionsOf(list)
      await flushPromises()
      expect([filters.optionsOf(list), filters.lacks(list)]).toEqual([options, isLacking])
    }
  })

  it('works out days anew on each day', () => {
    // The filters are opened on 30 May but tapped on 1 June. Days worked out at opening would
    // begin on 28 May instead of 30 May.
    vi.useFakeTimers({ now: parseDate('2024-05-30 23:00')! })
    const filters = open(created)
    vi.setSystemTime(parseDate('2024-06-01 01:00')!)
    tap(filters, created, '近3天')
    expect(filters.query).toEqual({ begin: '2024-05-30', end: '2024-06-01' })
    vi.setSystemTime(parseDate('2024-06-02 08:00')!)
    // The clock has moved to 2 June with no new choice; after this event the same option must
    // stand for 31 May to 2 June. Its label stays, as a dated choice is found again by its label
    // and not by its days.
    dispatchEvent(new Event('pointerdown'))
    expect(filters.query).toEqual({ begin: '2024-05-31', end: '2024-06-02' })
    expect(filters.labelOf(created)).toBe('近3天')
  })

  it('sends picked days as UTC midnights, in the right order', () => {
    // Days as "YYYY-MM-DD" sort as text in the order of time, which is how the two ends are found
    // to be reversed. Date.UTC counts months from 0, so 4 is May.
    const choice = chooseRange(created, 'billType', ['2024-05-10', '2024-05-01'])
    expect(choice.criteria).toEqual({ begin: Date.UTC(2024, 4, 1), end: Date.UTC(2024, 4, 10) })
    expect(labelOf(created, [], choice)).toBe('05-01 ~ 05-10')
    // The years differ, so the label keeps them; without them both ends would read 12-31.
    const years = chooseRange(created, 'billType', ['2026-12-31', '2029-12-31'])
    expect(labelOf(created, [], years)).toBe('2026-12-31 ~ 2029-12-31')
  })

  it('keeps typed ends over a slip to another option, and a second tap', () => {
    const filters = open(price)
    filters.choose([[price, chooseRange(price, 'money', ['1200', '1800'])]])
    // Leaving the custom range stores its ends in typed, as 120000 and 180000, while the query
    // follows the new option. The first tap on "自定义" puts them back, and the second reads them
    // from the criteria again.
    tap(filters, price, '≤1500元')
    expect(filters.query).toMatchObject({ priceBegin: null, priceEnd: 150000 })
    tap(filters, price, '自定义', '自定义')
    expect(filters.query).toMatchObject({ priceBegin: 120000, priceEnd: 180000 })
  })

  it('takes either a department or an employee', () => {
    // Both keys are written each time, so that a department chosen earlier can't stay in the query
    // beside an employee.
    expect(choosePerson(keeper, { id: 'd', name: '浦东', type: 'dept' }).criteria).toEqual({
      deptId: 'd',
      maintainerId: '',
    })
    expect(choosePerson(keeper, { id: 'e', name: '王芳', type: 'employee' }).criteria).toEqual({
      deptId: '',
      maintainerId: 'e',
    })
    expect(choosePerson(keeper, undefined).criteria).toEqual({ deptId: '', maintainerId: '' })
  })

  it('narrows by the last place chosen', () => {
    const path = [
      { id: 'c', name: '上海' },
      { id: 'a', name: '徐汇区' },
    ]
    expect(choosePlace(path).criteria).toEqual({
      cityId: '',
      areaId: 'a',
      townId: '',
      cityName: '',
      areaName: '徐汇区',
    })
    expect(choosePlace([]).criteria).toEqual({ cityId: '', areaId: '', townId: '', cityName: '', areaName: '' })
  })

  it('narrows by the filter that was used last where two write the same name', () => {
    // This filter writes the same deptId as keeper. A choice in one must therefore empty the label
    // of the other, or two tabs would claim the same criterion.
    const store: Filter = { type: 'deptEmp', key: 'deptId', title: '入账门店', noMaintainerFul: true }
    const filters = open(keeper, store)
    for (const [filter, name, labels] of [
      [keeper, '浦东', ['浦东', '']],
      [store, '财务', ['', '财务']],
      [keeper, '徐汇', ['徐汇', '']],
    ] as const) {
      filters.choose([[filter, choosePerson(filter, { id: name, name, type: 'dept' })]])
      expect([filters.query.deptId, [keeper, store].map(filters.labelOf)]).toEqual([name, labels])
    }
  })
})

it.each([
  [['0', '50'], { min: 0, max: 5000 }],
  [['0', '0'], { min: 0, max: 0 }],
  [['', '0.5'], { min: null, max: 50 }],
] as const)('sends the amounts %j as %o', (ends, criteria) =>
  expect(chooseRange(amount, 'money', ends).criteria).toEqual(criteria),
)

const length: Filter = { type: 'dayNum', key: ['min', 'max'], title: '租期' }
const hours: Filter = { type: 'dropDown', key: ['from', 'to'], title: '时段' }
// Lengths of time are day counts in which 372 is a year and 31 a month. The ends are compared as
// numbers: as text, "9" would come after "10". A null end must be passed over, since as a number
// it would be 0 and lie below 372.
it.each<[string, Filter, Choice, string | undefined]>([
  [
    'a longest time below the shortest',
    length,
    { custom: 'dayNum', criteria: { min: 372, max: 31 } },
    '最大时长不得小于最小时长',
  ],
  ['hours that end before they begin', hours, { criteria: { from: 9, to: 8 } }, '最早时间不得大于最晚时间'],
  [
    'a highest amount below the lowest',
    amount,
    chooseRange(amount, 'money', ['500', '300']),
    '最大金额不能小于最小金额',
  ],
  ['not amounts of one and two digits', amount, chooseRange(amount, 'money', ['9', '10']), undefined],
  ['not one open end', length, { custom: 'dayNum', criteria: { min: 372, max: null } }, undefined],
])('refuses %s', (_, filter, choice, problem) => expect(rangeProblem(filter, choice)).toBe(problem))

// An end at RENT_MAX is sent as an empty string, which means no limit, while a begin of 0 stays 0.
// Other rents are multiplied by 100, so 1500 is sent as 150000.
it.each<[number, number, object, string]>([
  [0, RENT_MAX, { begin: 0, end: '' }, '不限'],
  [0, 3000, { begin: 0, end: 300000 }, '0元-3000'],
  [1000, 1500, { begin: 100000, end: 150000 }, '1000-1500'],
  [8000, RENT_MAX, { begin: 800000, end: '' }, '8000-不限'],
])('rents from %i to %i', (begin, end, criteria, label) => {
  const rent = { type: 'rent', key: ['begin', 'end'], title: '租金' } as const
  const choice = chooseRent(rent, [begin, end])
  expect(choice.criteria).toEqual(criteria)
  expect(labelOf(rent, [], choice)).toBe(label)
})

describe('the live state', () => {
  const definition: FilterDefinition = { titleArr: [status, keeper], moreTitleArr: [houseType, price, created] }

  it('opens with what the route brings as text', () => {
    const same = { begin: '2024-05-01', end: '2024-05-31', maintainerId: 'e' }
    // Route values are text: '3' takes the option's own number 3, and '1,3' is split before its
    // parts are matched. The two days fit no quick option, so they are adopted as a custom range
    // and labelled as one.
    const filters = useFilters(definition, { ...same, status: '3', houseTypeList: '1,3', other: 'x' })
    expect(filters.query).toMatchObject({ ...same, status: 3, houseTypeList: [1, 3], deptId: '' })
    // A name that no filter writes must not reach the query.
    expect(filters.query).not.toHaveProperty('other')
    expect(filters.labelOf(status)).toBe('已租')
    expect(filters.labelOf(created)).toBe('05-01 ~ 05-31')
  })

  it('keeps the switches beside an option that is set from outside', () => {
    const filters = useFilters(definition)
    filters.choose([[status, flipToggle(filters.choiceOf(status), 'isLocked')]])
    // Setting status from outside must leave isLocked at 1, though one filter writes both. The
    // label then joins the option and the switch with "、". A reset clears both.
    filters.set({ status: 1 })
    expect(filters.query).toMatchObject({ status: 1, isLocked: 1 })
    expect(filters.labelOf(status)).toBe('空置、有锁房')
    filters.reset()
    expect(filters.query).toMatchObject({ status: '', isLocked: 0 })
    expect(filters.labelOf(status)).toBe('')
  })

  // Tags A and B occur in both mocked groups, so the expected ids also show that the right group
  // was used. Without a child type the whole group is chosen.
  it.each([
    [{ defaultFeeSubType: 'DEPOSIT' }, ['A', 'B', 'C'].map(tag => `FEESUBJECT@DEPOSIT-${tag}`)],
    [{ defaultFeeSubType: 'DEPOSIT', defaultFeeChildType: 'A,C' }, ['A', 'C'].map(tag => `FEESUBJECT@DEPOSIT-${tag}`)],
  ])('chooses the fee subjects of %o before the list is asked for', async (defaults, ids) => {
    const filters = open({ type: 'feeSubject', key: 'feeSubjectIdList', title: '费用科目', ...defaults })
    const asked: unknown[] = []
    const fetch = async () => {
      // Records the criterion as it stands at the moment of the request. An early request would
      // add an entry without the ids, and asked would no longer equal a single one.
      asked.push(filters.query.feeSubjectIdList)
      return { code: '200', data: { records: [], total: 0, pages: 0 } }
    }
    // The scope lets the composable run outside a component.
    effectScope().run(() => usePagedList({ fetch, restartOn: filters }))
    await expect.poll(() => asked).toEqual([ids])
  })

  it('holds no list back for fee subjects that the gateway never tells', async () => {
    // The rejection holds for one call and has to be queued before open, which leads to the
    // request. Lists wait for isReady, so a failure must end the waiting too.
    vi.mocked(listEnableDictByLable).mockRejectedValueOnce({ status: 404 })
    const filters = open({ type: 'feeSubject', key: 'feeSubjectIdList', title: '费用科目', defaultFeeSubType: 'RENT' })
    await flushPromises()
    expect(filters.isReady).toBe(true)
  })

  it('searches along with the filters, from the keyword that the route brings', () => {
    const filters = useFilters({ ...definition, search: {} }, { fuzzyKeyword: '王芳', status: 1 })
    expect(filters.query).toMatchObject({ fuzzyKeyword: '王芳', fuzzyQueryType: 0, status: 1 })
    // Keyword and type are replaced together, and the status that came from the route must survive
    // the change.
    filters.search = { fuzzyKeyword: '138', fuzzyQueryType: 5 }
    expect(filters.query).toMatchObject({ fuzzyKeyword: '138', fuzzyQueryType: 5, status: 1 })
  })
})
