import { AuditStatus } from '@/areas/approvals/codes'
import { billOwner } from '@/areas/bills/api/bills'
import { billFlowList, billFlowStat, type BillFlow, type BillFlowQuery } from '@/areas/bills/api/flows'
import { FeeDirection, flowStates, FlowStatus } from '@/areas/bills/codes'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { dictionaryEntries } from '../../core/dictionaries'
import { isWithinDays, page } from '../../queries'
import { departmentsBelow } from '../accounts/departments'
import { approvalOf, auditStatusOf } from '../approvals/state'
import { anyRoom } from '../houses/rooms'
import { customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { billsOf, toBill, type BillWithState } from './billLists'
import type { Flow } from './model'

const methods = dictionaryEntries('payMethod')

interface BookedFlow {
  flow: Flow
  row: BillWithState
  /** With the bill's sign. */
  money: number
}

function toFlow(context: Context, { flow, row, money }: BookedFlow): BillFlow {
  const { store, me } = context
  const { payerName, fullAddress } = toBill(context, row)
  const { id, billId, status, methodId, practicalTime, createTime } = flow
  return {
    id,
    billId,
    auditStatus: auditStatusOf(store, id),
    payerName,
    payerPhone: phoneFor(me, 'payer', customerOf(store, row.bill).phone),
    status,
    statusName: flowStates[status].text,
    paymentMethodId: methodId,
    paymentMethodName: methods.find(method => method.id === methodId)?.name ?? '',
    totalMoney: money,
    practicalTime,
    createTime,
    fullAddress,
  }
}

const isSet = (value: unknown) => value !== undefined && value !== null && value !== ''

/** The payments of a house or room, narrowed as the filter bar says. */
function select(context: Context, query: BillFlowQuery): BookedFlow[] {
  const { store } = context
  // A house that is its own parent stands for all that belongs to it.
  const isHome = query.houseId === query.housePid
  const rows = billsOf(context, {
    bizType: billOwner.house,
    id: isHome ? '' : (query.houseId ?? ''),
    pid: query.housePid,
  })
  const flows = rows.flatMap(row =>
    store.billFlows.by('bill', row.bill.id).map(flow => ({
      flow,
      row,
      money: Math.sign(row.state.total) * flow.money,
    })),
  )
  const departments = query.deptId ? departmentsBelow(store, query.deptId) : []
  const keyword = query.fuzzyKeyword?.trim() ?? ''
  return flows.filter(({ flow, row, money }) => {
    const { home } = anyRoom(store, row.bill.roomIds[0]) ?? {}
    const enterer = store.accounts.employees.find(({ empId }) => empId === flow.empId)
    const { bizType, payerName, payerPhone, fullAddress } = toBill(context, row)
    return (
      (!isSet(query.status) || flow.status === Number(query.status)) &&
      (!query.selectBizTypeList?.length || query.selectBizTypeList.includes(bizType)) &&
      (!query.feeDirection || money >= 0 === (Number(query.feeDirection) === FeeDirection.receive)) &&
      (!query.auditStatus || auditStatusOf(store, flow.id) === Number(query.auditStatus)) &&
      (!query.paymentMethodList?.length || query.paymentMethodList.includes(flow.methodId)) &&
      (!departments.length || departments.includes(home?.deptId ?? '')) &&
      (!query.maintainerId || home?.maintainerId === query.maintainerId) &&
      (!query.affirmEmpId || flow.empId === query.affirmEmpId) &&
      (!query.affirmEmpDeptId || departmentsBelow(store, query.affirmEmpDeptId).includes(enterer?.deptId ?? '')) &&
      isWithinDays(flow.practicalTime, query.practicalTimeBegin, query.practicalTimeEnd) &&
      (!(query.auditPassDateStart || query.auditPassDateEnd) || auditStatusOf(store, flow.id) === AuditStatus.passed) &&
      isWithinDays(
        approvalOf(store, flow.id)?.endTime ?? flow.createTime,
        query.auditPassDateStart,
        query.auditPassDateEnd,
      ) &&
      (!query.totalMoneyRangeStart || flow.money >= Number(query.totalMoneyRangeStart)) &&
      (!query.totalMoneyRangeEnd || flow.money <= Number(query.totalMoneyRangeEnd)) &&
      [payerName, payerPhone, fullAddress].some(text => text.includes(keyword))
    )
  })
}

export const flowListHandlers = withRight('mk_fin_bill_flow', [
  answer(billFlowList, (query, context) => {
    const flows = select(context, query).sort((one, other) => other.flow.createTime - one.flow.createTime)
    return page(
      flows.map(booked => toFlow(context, booked)),
      query,
    )
  }),
  /** The sums of the payments entered, income and expense. */
  answer(billFlowStat, (query, context) => {
    const entered = select(context, query)
      .filter(({ flow }) => flow.status === FlowStatus.entered)
      .map(({ money }) => money)
    const incomeAmountTotal = entered.filter(money => money > 0).reduce((sum, money) => sum + money, 0)
    const expendAmountTotal = entered.filter(money => money < 0).reduce((sum, money) => sum + money, 0)
    return { incomeAmountTotal, expendAmountTotal, amountDiffTotal: incomeAmountTotal + expendAmountTotal }
  }),
])
