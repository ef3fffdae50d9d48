/*
 * Builds the definition of the filter bar over the bill desk: a search box, the main filters and a
 * set of further ones. A filter whose key is a pair of names holds a range, lower bound first. The
 * state filter has a title but no list, since the desk writes its label from its own choice.
 * Callers pass in the fee subjects chosen at first, which are spread into their filter, and the
 * mark in `resMark` is picked anew with each call.
 */
import { billKeywords } from '@/areas/bills/codes'
import { partyOptions } from '@/areas/bills/components/billFlowFilters'
import { all, custom, days, thisMonth } from '@/components/filter/quickOptions'
import { deptEmpTab } from '@/components/filter/tabs'
import type { FeeSubjectFilter, FilterDefinition } from '@/components/filter/types'
import { hasMark } from '@/core/session'

/**
 * Offsets count days from today with both ends included, so -2 to 0 are three days and -6 to 0 are
 * seven. Two filters share this array, so an option changed here changes for both.
 */
const pastDays = [all, days('今天', 0), days('3天内', -2, 0), days('7天内', -6, 0), thisMonth(), custom]

/** `subjects`: the fee subjects that are chosen at first. */
export const deskFilters = (
  subjects: Pick<FeeSubjectFilter, 'defaultFeeSubType' | 'defaultFeeChildType'>,
): FilterDefinition => ({
  search: { placeholder: '房源地址/收付款人/账单编号', keywordsList: billKeywords },
  titleArr: [
    {
      key: 'selectBizTypeList',
      title: '所属',
      multipleChoice: true,
      list: partyOptions,
      toggles: [{ key: 'freeBill', label: '仅看未关联的账单' }],
    },
    { type: 'isCustom', key: 'state', title: '状态' },
    { ...deptEmpTab, title: '人员' },
    {
      key: 'order',
      title: '排序',
      list: [
        { label: '综合排序' },
        { label: '收/付款日期(从小到大)', value: 'asc' },
        { label: '收/付款日期(从大到小)', value: 'desc' },
      ],
    },
  ],
  moreTitleArr: [
    {
      key: ['predictTimeBegin', 'predictTimeEnd'],
      title: '应收付日',
      list: [all, days('今天', 0), days('未来3天', 0, 2), days('未来7天', 0, 6), thisMonth(), custom],
    },
    {
      key: ['overdueDayMin', 'overdueDayMax'],
      title: '逾期天数',
      toInt: true,
      list: [
        all,
        { label: '1-3天', value: [1, 3] },
        { label: '4-7天', value: [4, 7] },
        { label: '8天以上', value: [8, ''] },
        { ...custom, type: 'input' },
      ],
    },
    { key: ['practicalTimeBegin', 'practicalTimeEnd'], title: '实收付日', list: pastDays },
    { key: ['createTimeBegin', 'createTimeEnd'], title: '创建日期', list: pastDays },
    { type: 'feeSubject', key: 'feeSubjectIdList', title: '费用科目', ...subjects },
    { type: 'money', key: ['notOccurredMoneyRangeStart', 'notOccurredMoneyRangeEnd'], title: '未结金额', fen: true },
    { key: 'isLock', title: '锁定状态', list: [all, { label: '已锁定', value: 1 }, { label: '未锁定', value: 0 }] },
  ],
  resMark: [hasMark('mk_fin_bill') ? 'mk_fin_bill' : 'mk_fin_bill_detail'],
})
