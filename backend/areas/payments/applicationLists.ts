/*
 * Answers the reading requests about payment applications: single views, the filtered list, the
 * totals for each status, and two searches for other applications to the same account. `ofCompany`
 * supplies the tenant's applications that aren't deleted, newest first, and `select` narrows them
 * by the query. The views go past both and fetch the record by its id, with a right that depends
 * on the approval. `findApplication` also serves the handlers that change applications.
 */
import { sumOf } from '@/areas/bills/rules/amounts'
import {
  auditViewApplication,
  auditViewPaymentApply,
  countApplications,
  listApplications,
  listPaymentApplyRiskHistory,
  listUndoneHistory,
  viewApplication,
  type ApplicationQuery,
  type ApplicationStat,
} from '@/areas/payments/api/applications'
import { ApplicationStatus } from '@/areas/payments/codes'
import { isPayable } from '@/areas/payments/rules/applications'
import type { ById } from '@/core/endpoint'
import { requireRight, withRight } from '../../checks'
import { DAY } from '../../clock'
import { answer, fail, ownRecord, type Context } from '../../context'
import { newestFirst, page } from '../../queries'
import { auditStatusOf, takesPart } from '../approvals/state'
import { allOf, withinAmounts, withinDays } from '../bills/filters'
import { keepersOf } from '../bills/state'
import { addressOfBill } from '../bills/views'
import { isSameAccount } from './agentPayments'
import { departmentOfEmployee } from '../accounts/departments'
import { chosen, equal, inDepartment, mentioning } from './filters'
import type { PaymentApplication } from './model'
import { applicationStatus, billOf, payeePartyOf, payingWallet } from './state'
import { toApplication, toApplicationRow, toPayee } from './views'

/** Whoever was paid this recently may be about to be paid twice. */
const RISK_DAYS = 30

/**
 * For requests that act on an application, so a deleted one is refused with a 404. `view` does
 * without this test and still shows it.
 */
export function findApplication(context: Context, id: string): PaymentApplication {
  const application = ownRecord(context, context.store.paymentApplications.get(id), '付款申请不存在')
  return application.isDeleted ? fail('付款申请已删除', 404) : application
}

/**
 * The list, the counts and both searches build on this, so tenant, order and the exclusion of
 * deleted ones are settled in one place.
 */
const ofCompany = ({ store, me }: Context) =>
  newestFirst(store.paymentApplications.by('tenant', me.enterprise.tenantId).filter(one => !one.isDeleted))

function select(context: Context, query: ApplicationQuery): PaymentApplication[] {
  const { store } = context
  const bill = (one: PaymentApplication) => billOf(store, one)
  // Two filters ask for a department in different ways: `searchDeptId` goes by the maintainer's
  // own department, `houseDeptId` by that of the bill. If someone from A maintains a bill of B,
  // the application is found under A by the first and under B by the second.
  const keepers = (one: PaymentApplication) => keepersOf(store, bill(one))
  return ofCompany(context).filter(
    allOf<PaymentApplication>(
      equal(query.id, one => one.id),
      equal(query.status, applicationStatus),
      equal(query.auditStatus, one => auditStatusOf(store, one.id)),
      equal(query.bizType, one => payeePartyOf(store, bill(one))),
      equal(query.payeeType, one => toPayee(one.payee).payeeType),
      equal(query.paymentAccountType, one => one.payee.paymentAccountType),
      equal(query.searchEmpId, one => keepers(one).maintainerId),
      inDepartment(store, query.searchDeptId, one => departmentOfEmployee(store, keepers(one).maintainerId)),
      inDepartment(store, query.houseDeptId, one => keepers(one).deptId),
      withinAmounts(query.amountMin, query.amountMax, one => one.money),
      withinDays(query.applyTimeBegin, query.applyTimeEnd, one => one.createTime),
      withinDays(query.predictTimeBegin, query.predictTimeEnd, one => bill(one).due),
      withinDays(
        query.practicalTimeBegin,
        query.practicalTimeEnd,
        one => store.billFlows.get(one.flowId)?.practicalTime,
      ),
      withinDays(query.invalidTimeBegin, query.invalidTimeEnd, one => one.ended?.time),
      mentioning(query.fuzzyKeyword, one => [
        one.payee.name,
        one.payee.phone,
        bill(one).name,
        bill(one).number,
        addressOfBill(store, bill(one)),
      ]),
    ),
  )
}

function view({ id }: ById, context: Context) {
  const application = ownRecord(context, context.store.paymentApplications.get(id), '付款申请不存在')
  // Whoever takes part in the approval may look without holding the right, as they have to judge
  // the application.
  if (!takesPart(context, id)) requireRight(context, 'mk_payment_apply_ck')
  return toApplication(context, application)
}

/**
 * The three views stay outside `withRight`, which would demand the right even from those who take
 * part in the approval.
 */
export const applicationListHandlers = [
  answer(viewApplication, view),
  answer(auditViewApplication, view),
  answer(auditViewPaymentApply, view),
  ...withRight('mk_payment_apply_ck', [
    answer(listApplications, (query, context) => {
      const found = page(select(context, query), query)
      // Rows are built after paging, so the lookups behind them are made for one page and not for
      // the whole result.
      return { ...found, records: found.records.map(one => toApplicationRow(context, one)) }
    }),

    answer(countApplications, (query, context) => {
      // The chosen status is dropped, or all the other statuses would be counted as empty.
      const all = select(context, { ...query, status: undefined })
      const pairs = Object.entries(ApplicationStatus).flatMap(([name, status]) => {
        // Each status yields two entries named after its key. Two pending applications of 300 and
        // 200 give `pendingQuantity` 2 and `pendingTotalAmount` 500.
        const own = all.filter(one => applicationStatus(one) === status)
        return [
          [`${name}Quantity`, own.length],
          [`${name}TotalAmount`, sumOf(own, one => one.money)],
        ]
      })
      return Object.fromEntries(pairs) as ApplicationStat
    }),

    answer(listPaymentApplyRiskHistory, ({ idList }, context) => {
      const asked = chosen(idList, id => findApplication(context, id))
      // The days are counted back from this moment, not from midnight, and compared with the time
      // of applying. An application not yet paid therefore counts as a risk too.
      const since = context.store.now() - RISK_DAYS * DAY
      // The chosen applications don't warn of each other, and one that has ended pays nobody. A
      // match with any one of the chosen is enough.
      const risky = ofCompany(context).filter(
        one =>
          !one.ended && one.createTime >= since && !asked.includes(one) && asked.some(own => isSameAccount(own, one)),
      )
      return { days: RISK_DAYS, riskApplyList: risky.map(one => toApplicationRow(context, one)) }
    }),

    answer(listUndoneHistory, ({ id }, context) => {
      const current = findApplication(context, id)
      const wallet = payingWallet(context.store, current)
      // Same account and same wallet are what `payOnline` and `addAgentPayment` demand of a merged
      // payment, so these are the candidates for paying together with the current one. Two
      // applications without a wallet also match.
      const others = ofCompany(context).filter(
        one => one !== current && isSameAccount(one, current) && payingWallet(context.store, one) === wallet,
      )
      // `isPayable` judges the finished row, so the mapping has to come before the filter.
      return {
        currentPaymentApply: toApplication(context, current),
        historyPaymentApplyList: others.map(one => toApplicationRow(context, one)).filter(isPayable),
      }
    }),
  ]),
]
