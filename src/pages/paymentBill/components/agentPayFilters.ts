/*
 * Builds the filter definition of the agent payment list from the desk and the tab. The online
 * desk has the same further filters on each tab, while the other desk picks its own by tab. On
 * either desk the pending tab puts the state filter in front of them. Nothing is remembered here,
 * so a caller has to build the definition again when the tab changes.
 */
import { AgentPayStatus, agentPayStatusNames } from '@/areas/payments/codes'
import {
  auditFilter,
  daysFilter,
  moneyFilter,
  option,
  payeePartyFilter,
  stateOptions,
} from '@/areas/payments/components/filters'
import type { AgentPayDesk } from '@/areas/payments/rules/agentPay'
import { CustomerType } from '@/areas/people/codes'
import { all, days, thisMonth } from '@/components/filter/quickOptions'
import type { Filter, FilterDefinition } from '@/components/filter/types'

const { unconfirmed, pending, invalid } = AgentPayStatus

/**
 * Offers just the two states that share the pending tab. `useAgentPayList` reads the choice back
 * under the key `status`.
 */
const stateFilter: Filter = {
  key: 'status',
  title: '状态',
  list: [all, ...stateOptions(agentPayStatusNames, [unconfirmed, pending])],
}
const amountFilter = moneyFilter('付款金额')
/**
 * Offsets count from today, which is itself a day of the range: -2 to 0 makes three days, -6 to 0
 * seven.
 */
const lately = [days('3天内', -2, 0), days('7天内', -6, 0), thisMonth('本月内')]

const ofOnline: Filter[] = [
  daysFilter('申请日期', 'applyTimeBegin', 'applyTimeEnd', [
    days('今天', 0),
    days('7天内', -6, 0),
    days('30天内', -29, 0),
  ]),
  amountFilter,
  {
    key: 'payeeType',
    title: '客户类型',
    list: [all, option('个人', CustomerType.person), option('企业', CustomerType.enterprise)],
  },
  payeePartyFilter,
]

function ofManaging(tab: AgentPayStatus): Filter[] {
  // Invalid payments are searched by the same `payTime` keys as paid ones; only the title differs.
  if (tab !== pending)
    return [daysFilter(tab === invalid ? '取消日期' : '付款日期', 'payTimeBegin', 'payTimeEnd', lately), amountFilter]
  return [
    auditFilter(['审批中', '审批通过', '审批驳回']),
    daysFilter('申请日期', 'applyTimeBegin', 'applyTimeEnd', lately),
    amountFilter,
  ]
}

export const agentPayFilters = (desk: AgentPayDesk, tab: AgentPayStatus): FilterDefinition => ({
  search: { placeholder: '收款人/电话/房源地址' },
  titleArr: [
    { type: 'deptEmp', key: 'applicantDeptId', otherKey: 'applicantId', title: '申请人' },
    { type: 'isCustom', key: 'walletAccountIdList', title: '付款账户' },
  ],
  moreTitleArr: [...(tab === pending ? [stateFilter] : []), ...(desk === 'online' ? ofOnline : ofManaging(tab))],
  resMark: ['mk_fin_bill'],
})
