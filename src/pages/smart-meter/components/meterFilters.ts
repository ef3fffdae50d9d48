/*
 * Builds the search box, tabs and filters of a smart meter list, in one layout for water and
 * another for electric meters. meterFilters picks the layout by kind and fills it from the shared
 * pieces here: the sort order, the binding filters, the common filters, and choices whose codes
 * follow their position in a list. The shared arrays are constants spread into each result, so a
 * change to one reaches both layouts.
 */
import { houseTypeFilter } from '@/areas/houses/components/houseTypeFilter'
import { brandOptions } from '@/areas/devices/rules/brands'
import { deviceKeywords } from '@/areas/devices/rules/search'
import type { MeterKind } from '@/areas/meters/codes'
import { all, custom, days, thisMonth } from '@/components/filter/quickOptions'
import { cityTownTab, deptEmpTab } from '@/components/filter/tabs'
import type { Filter, FilterDefinition } from '@/components/filter/types'

/** The options of codes that are counted from 1. */
const counted = (key: string, title: string, labels: string[]): Filter => ({
  key,
  title,
  list: [all, ...labels.map((label, index) => ({ label, value: index + 1 }))],
})

/**
 * The key and each value are pairs that match by position: the first entry names the field, the
 * second the direction. The default choice carries two empty strings.
 */
const order: Filter = {
  key: ['sort', 'order'],
  title: '排序',
  list: [
    { label: '综合排序', value: ['', ''] },
    { label: '房源地址升序', value: ['fullAddress', 'asc'] },
    { label: '房源地址降序', value: ['fullAddress', 'desc'] },
  ],
}

/**
 * The offsets count from today, so -6 to 0 spans seven days with today among them.
 */
const boundWhere: Filter[] = [
  houseTypeFilter,
  {
    key: ['bindTimeBegin', 'bindTimeEnd'],
    title: '绑表时间',
    list: [all, days('今天', 0), days('近7天', -6, 0), thisMonth('本月内'), custom],
  },
]

/**
 * An empty string as the upper end leaves a range open, as in 100 and above. The type has to
 * follow the spread of custom to take effect on the copy alone.
 */
const common: Filter[] = [
  {
    key: ['surplusBalanceMin', 'surplusBalanceMax'],
    title: '可用余额',
    list: [
      all,
      { label: '0元', value: [0, 0] },
      { label: '0-20元', value: [0, 20] },
      { label: '20-50元', value: [20, 50] },
      { label: '50-100元', value: [50, 100] },
      { label: '≥100元', value: [100, ''] },
      { ...custom, type: 'money' },
    ],
  },
  cityTownTab,
]

export function meterFilters(kind: MeterKind): FilterDefinition {
  const search = { placeholder: '房源地址、序列号、承租人', keywordsList: deviceKeywords('设备序列号') }
  // Their order is their code: 预付费 is sent as 1 and 后付费 as 2, so a new mode belongs at the end.
  const modes = ['预付费', '后付费']
  const list = brandOptions(kind)
  return kind === 'water'
    ? {
        search,
        resMark: ['mk_smartdevice_watermeter'],
        titleArr: [counted('meterType', '水资源类型', ['冷水', '热水', '中水']), deptEmpTab, order],
        moreTitleArr: [
          { key: 'brand', title: '水表类型', list },
          counted('paymentMode', '水表付费模式', modes),
          ...boundWhere,
          ...common,
        ],
      }
    : {
        search,
        resMark: ['mk_smartdevice_electricmeter'],
        titleArr: [counted('paymentMode', '付费模式', modes), deptEmpTab, order],
        moreTitleArr: [
          { key: 'brand', title: '电表类型', list },
          ...boundWhere,
          {
            key: 'enableGuarantee',
            title: '保电模式',
            list: [all, { label: '开启', value: 1 }, { label: '关闭', value: 0 }],
          },
          counted('meterType', '表类型', ['主表', '子表', '空调外机表']),
          ...common,
        ],
      }
}
