import { HouseType } from '@/areas/houses/codes'
import { bookStates, BookStatus } from '@/areas/reservations/codes'
import { all, custom, days, thisMonth, thisWeek } from '@/components/filter/quickOptions'
import type { Filter, FilterDefinition } from '@/components/filter/types'
import { dictionary } from '@/core/dictionaries'
import { getDictOptions } from '@/core/dictionaryOptions'
import { explain, type StatusHelp } from '@/components/filter/statusHelp'

export const listedStates = [
  BookStatus.unpaid,
  BookStatus.awaited,
  BookStatus.movedIn,
  BookStatus.cancelled,
  BookStatus.void,
]

const statusHelp: StatusHelp = {
  groups: [
    {
      list: [
        explain(bookStates[BookStatus.unpaid], '预定已创建，定金尚未支付，预定未生效'),
        explain(bookStates[BookStatus.awaited], '预定已生效，但未签约或办理入住'),
        explain(bookStates[BookStatus.movedIn], '已根据预定完成签约或办理入住'),
        explain(bookStates[BookStatus.cancelled], '预定已办理退定', '已退订'),
        explain(bookStates[BookStatus.void], '预定已失效，无法继续办理签约或入住'),
      ],
    },
  ],
}

const choice = (key: string, title: string, options: Record<string, number>): Filter => ({
  key,
  title,
  list: [all, ...Object.entries(options).map(([label, value]) => ({ label, value }))],
})
const coming = [all, days('近3天', 0, 2), days('近7天', 0, 6), thisMonth('本月内'), custom]
const past = [all, days('近3天', -2, 0), days('近7天', -6, 0), thisMonth('本月内'), custom]
const stays = [1, 3, 6, 12].map(months => ({ label: `${months}个月内`, value: [0, 31 * months] as const }))

export const reservationFilters: FilterDefinition = {
  search: { placeholder: '预定人/手机号/房源地址' },
  resMark: ['mk_house_book'],
  titleArr: [
    {
      key: 'bookStatus',
      title: '状态',
      statusHelp,
      list: [all, ...listedStates.map(value => ({ label: bookStates[value].text, value }))],
    },
    choice('houseType', '房源类型', { 整租: HouseType.whole, 合租: HouseType.shared, 独栋: HouseType.centralized }),
  ],
  moreTitleArr: [
    {
      type: 'deptEmp',
      key: 'signEmpDeptId',
      otherKey: 'signEmpId',
      title: '预定办理人',
      titleTips: '所属部门或人员',
      placeholderTips: '请选择预定办理人或预定办理人所属部门',
    },
    { key: 'applyTypeId', title: '预定类型', list: () => getDictOptions(dictionary.reservationType, true) },
    choice('isSign', '签字状态', { 待签字: 0, 已签字: 1 }),
    choice('isPractical', '是否收款', { 待收款: 0, 已收款: 1 }),
    { key: ['practicalTimeBegin', 'practicalTimeEnd'], title: '实收时间', list: past },
    { key: ['preSignDateStart', 'preSignDateEnd'], title: '预计签约日期', list: coming },
    { key: ['signDateStart', 'signDateEnd'], title: '预计入住日期', list: coming },
    {
      key: ['rentTotalDayStart', 'rentTotalDayEnd'],
      title: '预计入住时长',
      list: [all, ...stays, { ...custom, type: 'dayNum' }],
    },
    {
      key: ['createTimeBegin', 'createTimeEnd'],
      title: '提交时间',
      list: [all, days('今天', 0), thisWeek(), thisMonth(), custom],
    },
  ],
}
