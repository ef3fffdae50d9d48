import { claimStates } from '@/areas/payments/codes'
import {
  auditFilter,
  daysFilter,
  moneyFilter,
  option,
  recentDays,
  stateOptions,
} from '@/areas/payments/components/filters'
import { costBearers } from '@/areas/payments/rules/claims'
import { all, thisMonth } from '@/components/filter/quickOptions'
import type { FilterDefinition } from '@/components/filter/types'

const lately = [...recentDays, thisMonth('本月内')]

export const claimFilters: FilterDefinition = {
  search: { placeholder: '报销编号/申请人/房源地址/项目' },
  titleArr: [
    { type: 'deptEmp', key: 'searchDeptId', otherKey: 'searchEmpId', title: '申请人' },
    { key: 'bizType', title: '费用归属', list: [all, ...costBearers.map(({ id, name }) => option(name, id))] },
    { key: 'status', title: '状态', list: [all, ...stateOptions(claimStates)] },
    {
      key: ['sort', 'order'],
      title: '排序',
      list: [
        { label: '默认排序' },
        { label: '提交时间(升序)', value: ['createTime', 'asc'] },
        { label: '提交时间(降序)', value: ['createTime', 'desc'] },
      ],
    },
  ],
  moreTitleArr: [
    { type: 'feeSubject', key: 'feeSubjectIdList', title: '报销费用项', placeholderTips: '请选择报销费用项' },
    auditFilter(['待审批', '审批通过', '审批驳回', '已撤销']),
    daysFilter('提交时间', 'applyBeginDate', 'applyEndDate', lately),
    daysFilter('审批通过日期', 'auditPassBeginTime', 'auditPassEndTime', lately),
    moneyFilter('金额', 'totalMoneyRangeStart', 'totalMoneyRangeEnd'),
  ],
  resMark: ['mk_fin_reimbursement'],
}
