/*
 * Builds the filters for two lists, coupons and received coupons, out of shared parts. Small
 * helpers turn names into numbered options and a field name into a pair of period keys; the store
 * options are loaded when their list is asked for.
 */
import { channelNames, couponStates, privacyNames, receiptStates } from '@/areas/coupons/codes'
import { all, custom, days, thisMonth, thisWeek } from '@/components/filter/quickOptions'
import type { Filter, FilterDefinition } from '@/components/filter/types'
import { listStoreDept } from '@/core/api/staff'

/**
 * The value is the position plus one: for discountMethod, 立减 is 1, 折扣 is 2 and 小时券 is 3. Names
 * must stay in the order of their codes, since one inserted in the middle would shift all that
 * follow.
 */
const numbered = (key: string, title: string, names: string[]): Filter => ({
  key,
  title,
  list: [all, ...names.map((label, index) => ({ label, value: index + 1 }))],
})
/**
 * "createTime" gives the keys createTimeBegin and createTimeEnd.
 */
const period = (name: string, title: string): Filter => ({
  key: [`${name}Begin`, `${name}End`],
  title,
  list: [all, days('今天', 0), thisWeek(), thisMonth(), custom],
})

const search = { placeholder: '优惠券名称' }
const channel = numbered('couponChannelType', '投放渠道', Object.values(channelNames))
const discounts = [
  numbered('discountType', '优惠品类', ['全费用券', '租金券', '能耗券', '服务费券', '停车券']),
  numbered('discountMethod', '优惠方式', ['立减', '折扣', '小时券']),
]
const privacy = (title: string) => numbered('couponType', title, Object.values(privacyNames))
const store: Filter = {
  key: 'deptScopeId',
  title: '适用门店',
  // When the stores cannot be loaded and no data comes, `all` remains as the one option.
  list: async () => [all, ...((await listStoreDept()).data ?? []).map(({ id, name }) => ({ label: name, value: id }))],
}

export const couponFilters: FilterDefinition = {
  search,
  titleArr: [
    store,
    numbered(
      'status',
      '状态',
      Object.values(couponStates).map(({ text }) => text),
    ),
  ],
  moreTitleArr: [channel, privacy('私密类型'), ...discounts, period('createTime', '创建时间')],
}

/**
 * The states are listed in an order of their own, 2 before 1, so their values are given outright
 * instead of through `numbered`. createTime is here the time of receipt; the coupon's own creation
 * is couponCreateTime.
 */
export const receiptFilters: FilterDefinition = {
  search,
  titleArr: [
    {
      key: 'status',
      title: '状态',
      list: [all, ...([2, 1, 3, 4] as const).map(value => ({ label: receiptStates[value].text, value }))],
    },
    privacy('券种'),
  ],
  moreTitleArr: [
    store,
    channel,
    ...discounts,
    period('couponCreateTime', '创建时间'),
    period('createTime', '领取时间'),
    period('usageTime', '使用时间'),
  ],
}
