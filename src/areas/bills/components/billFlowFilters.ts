import { listEnableDict } from '@/core/api/common'
import { isOk } from '@/core/request'
import { dictionary } from '@/core/dictionaries'
import { all, custom, dayStamps } from '@/components/filter/quickOptions'
import type { FilterDefinition, FilterOption } from '@/components/filter/types'

const option = (label: string, value: FilterOption['value']): FilterOption => ({ label, value })

/** Ways in which no money moves. */
const notPaid = ['PAY_METHOD_VOID', 'PAY_METHOD_FREEPAY']

async function payMethods(): Promise<FilterOption[]> {
  const reply = await listEnableDict(dictionary.payMethod)
  const methods = isOk(reply) ? (reply.data ?? []) : []
  return [all, ...methods.filter(({ tag }) => !notPaid.includes(tag ?? '')).map(({ id, name }) => option(name, id))]
}

/** What lists of payments narrow by. */
export const billFlowFilters: FilterDefinition = {
  titleArr: [
    {
      key: 'selectBizTypeList',
      title: '账单所属',
      multipleChoice: true,
      list: [
        all,
        option('项目', 12),
        option('房源', 1),
        option('租客', 2),
        option('业主', 3),
        option('分账', 4),
        option('员工', 7),
        option('手续费', 5),
        option('多经', 8),
        option('商城', 10),
        option('短租', 11),
        option('其他', 9),
        option('入住', 6),
        option('供应商', 33),
      ],
    },
    { key: 'status', title: '状态', list: [all, option('待入账', 0), option('已入账', 1), option('已作废', 2)] },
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
    { key: 'feeDirection', title: '支付类型', list: [all, option('收入', 1), option('支出', 2)] },
    {
      key: 'auditStatus',
      title: '审批状态',
      list: [all, option('待审批', 1), option('审批通过', 9), option('审批驳回', 5), option('已撤销', 6)],
    },
    { key: 'paymentMethodList', title: '收/付款途径(多选)', multipleChoice: true, list: payMethods },
    {
      key: ['practicalTimeBegin', 'practicalTimeEnd'],
      title: '实际收/付款时间',
      list: [all, dayStamps('今日', 0), dayStamps('3天内', 0, 2), dayStamps('7天内', 0, 6), custom],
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
