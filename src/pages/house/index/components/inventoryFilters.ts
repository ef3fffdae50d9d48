/*
 * Defines the filters for houses in communities and for projects. The community definitions are
 * built once and differ only in the sort tab; the project definition is built at each call,
 * because its room types depend on the given projects. Both kinds share the filters in `common`,
 * so a change there shows in both.
 */
import { houseRoomTypeNew, type RoomTypeEntry } from '@/areas/houses/api/projects'
import type { HouseCriteria } from '@/areas/houses/api/board'
import { all } from '@/components/filter/quickOptions'
import { cityTownTab, deptEmpTab } from '@/components/filter/tabs'
import type { CustomFilter, FilterDefinition, OptionFilter } from '@/components/filter/types'
import {
  areaFilter,
  basePriceFilter,
  bedroomsFilter,
  businessStatusFilter,
  decorationFilter,
  lettingFilter,
  lockReasonFilter,
  orientationFilter,
  rentFilter,
  requirementFilter,
  roomStatusFilter,
  tagFilter,
  vacantDaysFilter,
} from '@/areas/houses/components/houseFilters'

/**
 * Each row yields two options, ascending first. The row of 租金价格 becomes 租金价格(从小到大) with 'asc' and
 * 租金价格(从大到小) with 'desc', both on `hroom_actual_price`.
 */
const sorts: [name: string, field: string, up: string, down: string][] = [
  ['套内面积', 'hroom_house_inner_area', '(从小到大)', '(从大到小)'],
  ['建筑面积', 'hroom_house_area', '(从小到大)', '(从大到小)'],
  ['租金价格', 'hroom_actual_price', '(从小到大)', '(从大到小)'],
  ['租金底价', 'hroom_base_price', '(从小到大)', '(从大到小)'],
  ['入住开始日', 'hbiz_house_check_in_begin_time', '升序', '倒序'],
  ['入住预计离房日', 'hbiz_house_check_in_end_time', '升序', '降序'],
]
/**
 * Each value is a pair in the order of the two keys, field before direction, so both must change
 * together.
 */
const sortTab: OptionFilter = {
  key: ['sort', 'order'],
  title: '排序',
  list: [
    { label: '默认排序', value: ['', ''] },
    ...sorts.flatMap(([name, field, up, down]) => [
      { label: name + up, value: [field, 'asc'] as const },
      { label: name + down, value: [field, 'desc'] as const },
    ]),
  ],
}

/**
 * Placed as a block into both lists of further filters, in this order.
 */
const common = [rentFilter, basePriceFilter, bedroomsFilter, orientationFilter, areaFilter, vacantDaysFilter]
const more = [
  lettingFilter,
  businessStatusFilter,
  ...common,
  tagFilter,
  decorationFilter,
  requirementFilter,
  lockReasonFilter,
]

/** Houses in communities; only their list can be sorted. */
const definition = (titleArr: FilterDefinition['titleArr']): FilterDefinition => ({
  titleArr,
  moreTitleArr: more,
  resMark: ['mk_house_decentralized'],
})
const ofBoards = definition([roomStatusFilter, deptEmpTab, cityTownTab])
const ofList = definition([roomStatusFilter, deptEmpTab, cityTownTab, sortTab])

/**
 * Answers the same object at each call, so callers share it and must not alter it.
 */
export const houseFilters = (isSorted: boolean): FilterDefinition => (isSorted ? ofList : ofBoards)

const projectTab: CustomFilter = { type: 'isCustom', key: 'project', title: '全部项目' }

/** The types of rooms are those of the projects on the board. */
const roomTypeFilter = (projects: HouseCriteria['buildProjectList']): OptionFilter => ({
  key: 'roomTypeIdList',
  title: '房型',
  multipleChoice: true,
  // The request is made when the options are asked for, not when the definition is built. A reply
  // without data leaves only the option for all.
  list: async () => {
    const types = (await houseRoomTypeNew({ buildProjectList: projects })).data ?? []
    // Types of different projects can bear the same name, so the label adds the project: type A of
    // project B reads A(B).
    const toOption = ({ roomTypeId, roomTypeName, buildingProjectName }: RoomTypeEntry) => ({
      label: `${roomTypeName}(${buildingProjectName})`,
      value: roomTypeId,
    })
    return [all, ...types.map(toOption)]
  },
})

/**
 * The projects are fixed in the definition at the call, so another choice of projects needs a new
 * one.
 */
export const projectFilters = (projects: HouseCriteria['buildProjectList']): FilterDefinition => ({
  titleArr: [projectTab, roomStatusFilter, deptEmpTab],
  moreTitleArr: [
    roomTypeFilter(projects),
    businessStatusFilter,
    ...common,
    tagFilter,
    requirementFilter,
    lockReasonFilter,
  ],
  resMark: ['mk_house_centralized'],
})
