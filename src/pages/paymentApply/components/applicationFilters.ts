/*
 * Describes the search and the filters for the list of payment applications, as data for the
 * filter component. Entries name the fields a choice fills, and the ranges of dates take two of
 * them, one for the beginning and one for the end. The choices of state and account kind are drawn
 * from shared tables.
 */
import { applicationStates, ApplicationStatus } from '@/areas/payments/codes'
import {
  auditFilter,
  daysFilter,
  moneyFilter,
  option,
  payeePartyFilter,
  stateOptions,
} from '@/areas/payments/components/filters'
import { CustomerType } from '@/areas/people/codes'
import { accountKinds } from '@/areas/people/rules/options'
import { all, days } from '@/components/filter/quickOptions'
import type { FilterDefinition } from '@/components/filter/types'

/**
 * These four are listed by name below, so a state added to the codes is not offered until it is
 * named here too.
 */
const { pending, inPayment, paid, invalid } = ApplicationStatus

/**
 * The quick spans count today as day 0 and include their last day: 3天内 runs from 0 to 2, 7天内 from
 * 0 to 6.
 */
export const applicationFilters: FilterDefinition = {
  search: { placeholder: '收款人/电话/房源地址/账单编号' },
  titleArr: [
    payeePartyFilter,
    {
      key: 'status',
      title: '状态',
      zeroIndexChecked: true,
      list: stateOptions(applicationStates, [pending, inPayment, paid, invalid]),
    },
    {
      key: 'payeeType',
      title: '客户类型',
      list: [all, option('企业客户', CustomerType.enterprise), option('个人客户', CustomerType.person)],
    },
  ],
  moreTitleArr: [
    { type: 'deptEmp', key: 'searchDeptId', otherKey: 'searchEmpId', title: '房源维护人', titleTips: '所属部门或人员' },
    { type: 'deptEmp', key: 'houseDeptId', title: '房源所属部门', titleTips: '所属部门', noMaintainerFul: true },
    auditFilter(),
    daysFilter('申请日期', 'applyTimeBegin', 'applyTimeEnd'),
    moneyFilter('付款金额'),
    daysFilter('应付日期', 'predictTimeBegin', 'predictTimeEnd', [
      days('今日', 0),
      days('3天内', 0, 2),
      days('7天内', 0, 6),
    ]),
    daysFilter('实付日期', 'practicalTimeBegin', 'practicalTimeEnd'),
    daysFilter('无效日期', 'invalidTimeBegin', 'invalidTimeEnd'),
    {
      key: 'paymentAccountType',
      title: '收款账户类型',
      list: [all, ...accountKinds.map(({ id, name }) => option(name, id))],
    },
  ],
  resMark: ['mk_payment_apply_ck'],
}
