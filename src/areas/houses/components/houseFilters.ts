/*
 * Describes the filters for lists of houses as plain data: the query key or keys, a title and the
 * options to choose from. Fixed options are written out or derived from the code tables, while
 * those that the company keeps in dictionaries are functions, so that they are fetched when called
 * and not on import. A filter with two keys takes pairs as values, the lower bound first.
 */
import { businessStatuses, HouseType, roomStatuses } from '../codes'
import { getDictOptions } from '@/core/dictionaryOptions'
import { dictionary } from '@/core/dictionaries'
import { all, custom } from '@/components/filter/quickOptions'
import type { FilterOption, OptionFilter } from '@/components/filter/types'

/** What lists of houses narrow by. Lists take the filters that they need; `{ ...rentFilter, title: '租金' }` gives one another name. */

const option = (label: string, value: FilterOption['value']): FilterOption => ({ label, value })
/**
 * Returns a function and not a promise, so nothing is requested while the module loads. The
 * dictionary's own values are kept, with `all` in front.
 */
const dictionaryOptions = (id: string) => async () => [all, ...(await getDictOptions(id))]

/**
 * The toggles have keys of their own beside `status`, since a reservation or a lock can go with
 * various statuses.
 */
export const roomStatusFilter: OptionFilter = {
  key: 'status',
  title: '状态',
  list: [all, ...roomStatuses],
  toggles: [
    { key: 'isHasBook', label: '有预定' },
    { key: 'isLocked', label: '有锁房' },
  ],
}
export const businessStatusFilter: OptionFilter = {
  key: 'bizStatus',
  title: '业务状态',
  list: [all, ...businessStatuses],
}

/**
 * Bounds are in yuan, as the labels say, so the filters that share this list set `fen`. The last
 * fixed range has no upper bound.
 */
const rents = [
  all,
  option('≤1000元', [0, 1000]),
  option('1000-1500元', [1000, 1500]),
  option('1500-2000元', [1500, 2000]),
  option('2000-3000元', [2000, 3000]),
  option('3000-5000元', [3000, 5000]),
  option('5000-8000元', [5000, 8000]),
  option('＞8000元', [8000, '']),
  { ...custom, type: 'money' as const },
]
export const rentFilter: OptionFilter = {
  key: ['actualPriceBegin', 'actualPriceEnd'],
  title: '租金价格',
  list: rents,
  fen: true,
  isOpenAtZero: true,
}
export const basePriceFilter: OptionFilter = {
  key: ['basePriceBegin', 'basePriceEnd'],
  title: '租金底价',
  list: rents,
  fen: true,
  isOpenAtZero: true,
}

export const bedroomsFilter: OptionFilter = {
  key: 'room',
  title: '户型',
  list: [all, option('一居', 1), option('二居', 2), option('三居', 3), option('四居', 4), option('五居及以上', 5)],
}
/**
 * The options stand in reading order and not by number: 东西 is 10 but comes before 东北 with 7.
 * Moving a row is harmless, renumbering it changes what is searched for.
 */
export const orientationFilter: OptionFilter = {
  key: 'orientation',
  title: '朝向',
  list: [
    all,
    option('无', 0),
    option('东', 1),
    option('南', 2),
    option('西', 3),
    option('北', 4),
    option('南北', 5),
    option('东南', 6),
    option('东西', 10),
    option('东北', 7),
    option('西南', 8),
    option('西北', 9),
  ],
}
export const areaFilter: OptionFilter = {
  key: ['houseAreaBegin', 'houseAreaEnd'],
  title: '房屋面积',
  list: [
    all,
    option('≤10㎡', [0, 10]),
    option('10-30㎡', [10, 30]),
    option('30-50㎡', [30, 50]),
    option('50-70㎡', [50, 70]),
    option('70-90㎡', [70, 90]),
    option('90-110㎡', [90, 110]),
    option('≥110㎡', [110, '']),
    { ...custom, type: 'area' },
  ],
}
/**
 * Days are whole numbers, so a range starts one day after the previous one ends. A house vacant
 * for 10 days matches `[0, 10]` but not `[11, 20]`, although the second label begins with 10 too.
 */
export const vacantDaysFilter: OptionFilter = {
  key: ['vacantDaysBegin', 'vacantDaysEnd'],
  title: '空置天数',
  list: [
    all,
    option('≤10天', [0, 10]),
    option('10-20天', [11, 20]),
    option('20-30天', [21, 30]),
    option('＞30天', [31, '']),
    { ...custom, type: 'input' },
  ],
}

/** Tags are sent by their names. */
export const tagFilter: OptionFilter = {
  key: 'tagList',
  title: '特色',
  multipleChoice: true,
  // `dictionaryOptions` would not do here, because it keeps the dictionary's values where this
  // filter needs the label as the value.
  list: async () => [all, ...(await getDictOptions(dictionary.houseTag)).map(({ label }) => option(label, label))],
}
export const decorationFilter: OptionFilter = {
  key: 'decorationTypeId',
  title: '装修',
  list: dictionaryOptions(dictionary.decoration),
}
export const requirementFilter: OptionFilter = {
  key: 'receptionRequireIdList',
  title: '入住要求',
  multipleChoice: true,
  list: dictionaryOptions(dictionary.receptionRequirement),
}
export const lockReasonFilter: OptionFilter = {
  key: 'lockedReason',
  title: '锁房原因',
  list: dictionaryOptions(dictionary.lockReason),
}
/** Whole or shared, and of shared houses the levels of their rooms. */
export const lettingFilter: OptionFilter = {
  key: 'houseTypeList',
  title: '房源类型',
  multipleChoice: true,
  list: [all, option('合租', HouseType.shared), option('整租', HouseType.whole)],
  smallKey: 'roomLevelList',
  // `smallTurnOnIndex` counts places in `list`, where 1 is 合租 behind `all`. Reordering that list
  // without changing the index would tie the room levels to another option.
  smallList: async () => await getDictOptions(dictionary.roomLevel),
  smallTurnOnIndex: 1,
}
