/*
 * Describes the search box and filters of four lists: renters' and owners' leads, online viewings
 * and owners' delegations. Filters that several lists need are built once as constants or small
 * factories, and leadFilters arranges them into titleArr and moreTitleArr for each kind. Fixed
 * choices come from the code tables, while dictionary entries and cities are requested by
 * functions that run only when a filter's list is asked for.
 */
import { all, custom, days, thisMonth, thisWeek } from '@/components/filter/quickOptions'
import { deptEmpTab } from '@/components/filter/tabs'
import type { Filter, FilterDefinition, FilterOption } from '@/components/filter/types'
import { getCityList } from '@/core/api/regions'
import { listEnableDict } from '@/core/api/dictionaries'
import { nextDays, startOfUtcDay } from '@/core/date'
import { dictionary } from '@/core/dictionaries'
import { optionLists } from '@/core/options'
import { buildSettings } from '@/core/settings'
import {
  channels,
  choicesOf,
  clueStates,
  delegationTypes,
  enquiryStates,
  followStatuses,
  leasePeriods,
  urgencies,
  viewedHouseTypes,
  type ClueKind,
  type EnquiryKind,
} from '../codes'
import { seeSpans } from '../rules/list'

/**
 * Puts `all` ahead of the rows. Undefined rows count as none, so a reply without data still yields
 * that one choice.
 */
const options = (rows: readonly { id: string | number; name: string }[] = []): FilterOption[] => [
  all,
  ...rows.map(({ id, name }) => ({ label: name, value: id })),
]
/**
 * Calling this only remembers the dictionary's id; the request goes out when the returned function
 * is called.
 */
const entriesOf = (pid: string) => async () => options((await listEnableDict({ pid })).data)
/**
 * An open-ended range keeps its second place with an empty string: '≥ 110㎡' becomes [110, ''].
 */
const range = (label: string, begin: number, end: number | '' = ''): FilterOption => ({ label, value: [begin, end] })
/**
 * The two keys match the two places of a range's value: 'area' gives areaBegin and areaEnd, so
 * 30-50㎡ sends 30 and 50.
 */
const between = (name: string) => [`${name}Begin`, `${name}End`] as const

/**
 * choicesOf numbers the texts by position from 1, which fits the status codes only while they run
 * from 1 without a gap.
 */
const clueStatus: Filter = { key: 'status', title: '状态', list: options(choicesOf(clueStates)) }
const enquiryStatus: Filter = { key: 'status', title: '状态', list: options(choicesOf(enquiryStates)) }
const urgency: Filter = { key: 'urgencyLevel', title: '紧急程度', list: options(choicesOf(urgencies)) }
const source: Filter = { key: 'sourceChannelId', title: '客户来源', list: entriesOf(dictionary.customerSource) }
const channel: Filter = { key: 'sourceType', title: '来源', list: options(channels) }
/**
 * The overrides must follow the spread, or the tab's own keys would win.
 */
const assignee: Filter = { ...deptEmpTab, key: 'assigneeDeptId', otherKey: 'assigneeId' }
const dispatcher: Filter = {
  type: 'deptEmp',
  key: 'dispatchUserDeptId',
  otherKey: 'dispatchUser',
  title: '最近指派人',
  titleTips: '所属部门或人员',
  placeholderTips: '请选择最近指派人或最近指派人所属部门',
}
/** Delegations take a day gone by as a moment, like one that the user picks. */
const pastDay = (label: string, offset: number): FilterOption => ({
  label,
  // Being a function, it works out the day when called, not when the module loads, so yesterday
  // stays right after midnight. Both ends carry the same moment.
  value() {
    const moment = startOfUtcDay(nextDays(offset)) ?? null
    return [moment, moment]
  },
})
const seeDays = [all, ...seeSpans.map(span => days(...span)), custom]
/**
 * The last choice has the value 9 under either wording; only its label differs between the lists.
 */
const rooms = (most: string): Filter => ({
  key: 'room',
  title: '户型',
  list: [all, ...[1, 2, 3, 4].map(value => ({ label: `${value}居`, value })), { label: most, value: 9 }],
})
const area: Filter = {
  key: between('area'),
  title: '面积',
  list: [
    all,
    range('≤ 30㎡', 0, 30),
    ...[30, 50, 70, 90].map(from => range(`${from}-${from + 20}㎡`, from, from + 20)),
    range('≥ 110㎡', 110),
  ],
}
/**
 * Bounds are in fen: 2000 yuan is 200_000. Neighbouring bands share a bound, so 3000 yuan ends one
 * and begins the next.
 */
const price: Filter = {
  key: between('price'),
  title: '期望租金',
  list: [
    all,
    range('≤ 2000元', 0, 200_000),
    range('2000-3000元', 200_000, 300_000),
    range('3000-4000元', 300_000, 400_000),
    range('4000-6000元', 400_000, 600_000),
    range('6000-8000元', 600_000, 800_000),
    range('≥ 8000元', 800_000),
  ],
}
/**
 * Also in fen, but here each band begins one yuan above the end of the one before: 1000 yuan is
 * 100_000, and the next starts at 100_100.
 */
const budgets = [
  all,
  range('≤1000元', 0, 100_000),
  range('1001-1500元', 100_100, 150_000),
  range('1501-2000元', 150_100, 200_000),
  range('2001-3000元', 200_100, 300_000),
  range('3001-5000元', 300_100, 500_000),
  range('5001-8000元', 500_100, 800_000),
  range('＞8000元', 800_100),
]

/**
 * The Record type demands an entry for each kind of lead and enquiry. The entries are built once
 * at load, so tracksFollowStatus is read only then.
 */
export const leadFilters: Record<ClueKind | EnquiryKind, FilterDefinition> = {
  renter: {
    search: { placeholder: '租客姓名/电话/意向地址' },
    titleArr: [assignee, clueStatus],
    moreTitleArr: [
      {
        key: between('createTime'),
        title: '录入时间',
        list: [all, days('今天', 0), days('昨天', -1), days('近3天', -2, 0), custom],
      },
      ...(buildSettings.tracksFollowStatus
        ? [{ key: 'followStatus', title: '跟进状态', list: options(followStatuses) }]
        : []),
      { key: 'demandHouseType', title: '需求户型', list: entriesOf(dictionary.demandHouseType) },
      urgency,
      { key: between('money'), title: '可接受租金范围', list: budgets },
      {
        key: between('predictCheckinTime'),
        title: '预计入住日期',
        list: [all, days('近三天', 0, 2), days('近七天', 0, 6), days('近一个月', 0, 29), custom],
      },
      { key: 'leasePeriod', title: '预计入住周期', list: options(leasePeriods.renter) },
      source,
      { key: between('seeTime'), title: '期望带看时间', list: seeDays },
      dispatcher,
    ],
  },
  owner: {
    search: { placeholder: '业主姓名/电话/房源地址' },
    titleArr: [assignee, clueStatus],
    moreTitleArr: [
      urgency,
      rooms('5居及以上'),
      { key: 'decorationTypeId', title: '装修情况', list: entriesOf(dictionary.decoration) },
      area,
      price,
      source,
      { key: between('seeTime'), title: '期望约看时间', list: seeDays },
      dispatcher,
    ],
  },
  online: {
    search: { placeholder: '姓名/电话/房源地址' },
    titleArr: [enquiryStatus, { key: 'houseType', title: '房源类型', list: options(viewedHouseTypes) }, channel],
    moreTitleArr: [
      {
        key: between('seeTime'),
        title: '期望带看时间',
        list: [all, days('今天', 0), days('明天', 1), days('后天', 2), custom],
      },
      { key: between('createTime'), title: '提交时间', list: [all, days('今天', 0), thisWeek(), thisMonth(), custom] },
    ],
  },
  delegate: {
    search: { placeholder: '业主姓名/电话/委托地址进行检索' },
    titleArr: [
      { key: 'cityId', title: '城市', list: async () => options((await getCityList()).data) },
      enquiryStatus,
      channel,
    ],
    moreTitleArr: [
      { key: 'type', title: '委托类型', list: options(delegationTypes) },
      rooms('5居+'),
      { key: 'orientation', title: '朝向', list: options(optionLists.orientationData) },
      area,
      price,
      {
        key: between('time'),
        title: '提交时间',
        list: [all, days('今天', 0), pastDay('昨天', -1), pastDay('前天', -2), custom],
      },
    ],
  },
}
