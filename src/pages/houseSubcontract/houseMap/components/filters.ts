/*
 * Declares the filters of the house map and of the two layouts of the vacancies. Small helpers
 * turn records of labels and values into options, and filters shared with other screens are spread
 * and changed where one needs another title or list. The map's definition is a function because
 * web and phones differ in it. Both vacancy layouts share one long list of further filters and
 * differ in their tabs and house types.
 */
import { GenderRequirement, FloorType, HouseType, ViewingTime } from '@/areas/houses/codes'
import {
  areaFilter,
  basePriceFilter,
  bedroomsFilter,
  decorationFilter,
  lettingFilter,
  orientationFilter,
  rentFilter,
  tagFilter,
  vacantDaysFilter,
} from '@/areas/houses/components/houseFilters'
import { MapPictures, Vacancy, VacancyLayout } from '@/areas/maps/codes'
import { isCustom } from '@/components/filter/options'
import { all } from '@/components/filter/quickOptions'
import { cityTownTab, deptEmpTab, rentTab } from '@/components/filter/tabs'
import type { Filter, FilterDefinition, FilterOption, OptionFilter } from '@/components/filter/types'

/**
 * Options keep the order in which the labels are written, as none of them is a whole number, which
 * an object would move to the front.
 */
const options = (values: Record<string, number>): FilterOption[] =>
  Object.entries(values).map(([label, value]) => ({ label, value }))
/**
 * One value is enough: 可短租 with 1 gives a list of `all` and that option.
 */
const choice = (key: string, title: string, values: Record<string, number>): OptionFilter => ({
  key,
  title,
  list: [all, ...options(values)],
})
/**
 * A list given as a function isn't called but counts as empty, so the caller can filter the result
 * in either case.
 */
const listOf = ({ list }: OptionFilter) => (typeof list === 'function' ? [] : list)

const houseTypes = options({ 合租: HouseType.shared, 整租: HouseType.whole, 独栋: HouseType.centralized })
const anyType: FilterOption = { label: '不限' }
const shortRentFilter = choice('isShortRent', '是否可短租', { 可短租: 1 })
const viewingFilter = choice('viewType', '看房时间', {
  随时看房: ViewingTime.anyTime,
  提前预约: ViewingTime.byAppointment,
})
const floorFilter = choice('floorType', '楼层', {
  低楼层: FloorType.low,
  中楼层: FloorType.middle,
  高楼层: FloorType.high,
})
const moveInFilter = choice('fewDays', '可入住时间', {
  近5天内: 5,
  近10天内: 10,
  近15天内: 15,
  近20天内: 20,
  近30天内: 30,
})
/** The phones' map counts decorations from the best down; the other one and all lists send their ids. */
const countedDecorationFilter = choice('decorationType', '装修', { 豪华装: 1, 精装: 2, 简装: 3, 毛坯: 4, 清水: 5 })
const resMark = ['mk_house_vacantSearch'] as const

/**
 * The tab under this key has no options of its own; the map writes its caption when a line or
 * station is chosen.
 */
export const SUBWAY = 'subway'

/** The map's service has numbers of its own for five rooms and more, and for pictures. */
export const mapFilters = (inWeb: boolean): FilterDefinition => ({
  titleArr: [{ type: 'isCustom', key: SUBWAY, title: '地铁找房' }, { ...deptEmpTab, confirmText: '查看房源' }, rentTab],
  moreTitleArr: [
    { ...lettingFilter, list: [all, ...houseTypes] },
    choice('room', '户型', { 一居: 1, 二居: 2, 三居: 3, 四居: 4, 五居及以上: 9 }),
    orientationFilter,
    { ...tagFilter, title: '特色(多选)' },
    shortRentFilter,
    viewingFilter,
    inWeb ? decorationFilter : countedDecorationFilter,
    { ...areaFilter, list: listOf(areaFilter).filter(option => !isCustom(option)) },
    floorFilter,
    choice('isHavePic', '是否有图', { 有图: MapPictures.with, 无图: MapPictures.without }),
    { ...moveInFilter, title: '入住时间' },
  ],
  keepsStaff: !inWeb,
  resMark,
})

/**
 * Not interchangeable with the map's filters, even under the same key: pictures are 1 and 0 here
 * but `MapPictures` there, and decorations don't use the counted list.
 */
const vacancyMore: Filter[] = [
  choice('statusList', '房源状态', {
    空置: Vacancy.vacant,
    配置: Vacancy.configuring,
    预到期: Vacancy.endsSoon,
    已到期: Vacancy.expired,
  }),
  vacantDaysFilter,
  bedroomsFilter,
  orientationFilter,
  tagFilter,
  shortRentFilter,
  viewingFilter,
  decorationFilter,
  rentFilter,
  basePriceFilter,
  areaFilter,
  floorFilter,
  choice('isHavePic', '是否有图', { 有图: 1, 无图: 0 }),
  moveInFilter,
  choice('genderRequire', '入住性别要求', { 限男生: GenderRequirement.men, 限女生: GenderRequirement.women }),
  {
    type: 'inputGroup',
    key: ['floorBegin', 'floorEnd'],
    title: '所在楼层',
    placeholderArr: ['最低楼层', '最高楼层'],
    toInt: true,
    maxInt: 99,
  },
]

/**
 * Gives two entries, ascending first: 租金 becomes 租金从低到高 with 'asc' and 租金从高到低 with 'desc'. After
 * the default at position 0 each call takes two positions, so these two stand at 5 and 6. An entry
 * put in between would shift the positions after it, and with them the preferences already kept.
 */
const sorted = (name: string, sort: string, up: string, down: string) => [
  { label: name + up, value: [sort, 'asc'] as const },
  { label: name + down, value: [sort, 'desc'] as const },
]
/** The user's preference is kept as a position in this list. */
export const vacancySorts = [
  { label: '默认排序', value: ['', ''] as const },
  ...sorted('地址', 'hroom_full_address', '升序', '降序'),
  ...sorted('可入住日', 'hroom_avaliable_date', '从早到晚', '从晚到早'),
  ...sorted('租金', 'hroom_actual_price', '从低到高', '从高到低'),
  ...sorted('底价', 'hroom_base_price', '从低到高', '从高到低'),
]
/**
 * The two keys match the pairs in the list: the first part of a value is the field, the second the
 * direction.
 */
export const vacancySortTab: OptionFilter = { key: ['sort', 'order'], title: '排序', list: vacancySorts }

const typeFilter: OptionFilter = {
  key: 'houseType',
  title: '房源类型',
  multipleChoice: true,
  list: [anyType, ...houseTypes],
}
/**
 * Offers the same types as the filter above, but without its multiple choice, and takes the key
 * from the shared letting filter.
 */
export const vacancyTypeTab: OptionFilter = { ...lettingFilter, title: '类型', list: [anyType, ...houseTypes] }
const search = { placeholder: '搜索小区、地址、门牌号' }

/**
 * A record over the layouts, so a new layout doesn't compile without its filters. The disabled
 * option by area is a copy, since `anyType` itself also serves the list layout, where it has to
 * stay open.
 */
export const vacancyFilters: Record<VacancyLayout, FilterDefinition> = {
  [VacancyLayout.list]: {
    search,
    titleArr: [vacancyTypeTab, cityTownTab, deptEmpTab, vacancySortTab],
    moreTitleArr: [typeFilter, ...vacancyMore],
    resMark,
  },
  // Here the chips decide the house types, and groups have no order.
  [VacancyLayout.byArea]: {
    search,
    titleArr: [cityTownTab, deptEmpTab],
    moreTitleArr: [
      { ...typeFilter, list: [{ ...anyType, disabled: true }, ...houseTypes], onlyVal: HouseType.centralized },
      ...vacancyMore,
    ],
    resMark,
  },
}
