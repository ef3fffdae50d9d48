/*
 * Defines the search field and the filters with which lists of payments are narrowed. The choices
 * come from the code tables of bills and approvals, except for the payment methods, which are
 * fetched from a dictionary. Each `key` names the query field or pair of fields that a choice
 * fills, so it has to match what the list's request expects.
 */
import { listEnableDict } from '@/core/api/dictionaries'
import { isOk } from '@/core/request'
import { dictionary } from '@/core/dictionaries'
import { all, custom, days } from '@/components/filter/quickOptions'
import { deptEmpTab } from '@/components/filter/tabs'
import type { FilterDefinition, FilterOption } from '@/components/filter/types'
import { AuditStatus } from '@/areas/approvals/codes'
import { billKeywords, BillParty, FeeDirection, FlowStatus, partyNames } from '../codes'
import { isWaiverMethod } from '../rules/flowOperations'

const option = (label: string, value: FilterOption['value']): FilterOption => ({ label, value })

/**
 * Sets the order of display, which differs from the numeric order of the codes. Unlike
 * `partyNames`, a plain array isn't checked for completeness by the compiler: a new party has to
 * be added here too, or it can't be filtered by.
 */
const partyOrder = [
  BillParty.project,
  BillParty.house,
  BillParty.tenant,
  BillParty.owner,
  BillParty.split,
  BillParty.employee,
  BillParty.charge,
  BillParty.sideBusiness,
  BillParty.shop,
  BillParty.shortStay,
  BillParty.other,
  BillParty.checkIn,
  BillParty.supplier,
]
export const partyOptions = [all, ...partyOrder.map(party => option(partyNames[party], party))]

/**
 * The definition holds this function itself and not its result, so importing the module sends no
 * request.
 */
async function payMethods(): Promise<FilterOption[]> {
  const reply = await listEnableDict({ pid: dictionary.payMethod })
  // A failed reply, or one without data, leaves `all` as the sole option instead of an error.
  const methods = isOk(reply) ? (reply.data ?? []) : []
  // Methods that stand for a waiver are recognised by their `tag` and left out; the value sent for
  // the others is their `id`.
  return [all, ...methods.filter(({ tag }) => !isWaiverMethod(tag)).map(({ id, name }) => option(name, id))]
}

/** What lists of payments narrow by. */
export const billFlowFilters: FilterDefinition = {
  search: { placeholder: '房源编号/房源地址/门牌号/收付款人…', keywordsList: billKeywords },
  titleArr: [
    { ...deptEmpTab, title: '所属人' },
    {
      key: 'selectBizTypeList',
      title: '账单所属',
      multipleChoice: true,
      list: partyOptions,
    },
    {
      key: 'status',
      title: '状态',
      list: [
        all,
        option('待入账', FlowStatus.toEnter),
        option('已入账', FlowStatus.entered),
        option('已作废', FlowStatus.void),
      ],
    },
  ],
  moreTitleArr: [
    {
      type: 'deptEmp',
      key: 'affirmEmpDeptId',
      otherKey: 'affirmEmpId',
      title: '确认人',
      titleTips: '所属部门或人员',
      placeholderTips: '请选择确认人或确认人所属部门',
    },
    {
      key: 'feeDirection',
      title: '支付类型',
      list: [all, option('收入', FeeDirection.receive), option('支出', FeeDirection.pay)],
    },
    {
      key: 'auditStatus',
      title: '审批状态',
      list: [
        all,
        option('待审批', AuditStatus.running),
        option('审批通过', AuditStatus.passed),
        option('审批驳回', AuditStatus.rejected),
        option('已撤销', AuditStatus.withdrawn),
      ],
    },
    { key: 'paymentMethodList', title: '收/付款途径(多选)', multipleChoice: true, list: payMethods },
    {
      key: ['practicalTimeBegin', 'practicalTimeEnd'],
      title: '实际收/付款时间',
      list: [all, days('今日', 0), days('3天内', -2, 0), days('7天内', -6, 0), custom],
    },
    { type: 'money', key: ['totalMoneyRangeStart', 'totalMoneyRangeEnd'], title: '金额', fen: true },
    {
      type: 'deptEmp',
      key: 'deptId',
      title: '入账门店(部门)',
      titleTips: '所属部门或人员',
      placeholderTips: '请选择入账门店(部门)',
      noMaintainerFul: true,
    },
    { type: 'billType', key: ['auditPassDateStart', 'auditPassDateEnd'], title: '审批通过时间' },
  ],
  resMark: ['mk_finance_bill_flow_ck'],
}
