/*
 * Answers the reading requests about agent payments: a single payment, the payees already paid, a
 * paged list, the pending payments grouped by wallet, and the counts for the tabs. Except for the
 * single view, the handlers start from `select`, which takes the tenant's payments newest first
 * and drops the deleted ones before the query's filters apply. The results are then turned into
 * views by `toAgentPay` and its neighbours, and nothing is written. The first two handlers check a
 * right of their own, while the other three share `agentPayMarks` through `withRight`.
 */
import {
  countAgentPay,
  listAgentPay,
  listAgentPayPayees,
  listPendingAgentPay,
  viewAgentPay,
  type AgentPayQuery,
  type AgentPayStat,
  type PayingWallet,
} from '@/areas/payments/api/agentPay'
import { AgentPayStatus } from '@/areas/payments/codes'
import { agentPayMarks } from '@/areas/payments/marks'
import type { Mark } from '@/core/marks'
import { agentPayTabs } from '@/areas/payments/rules/agentPay'
import { requireRight, withRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { newestFirst, page } from '../../queries'
import { auditStatusOf } from '../approvals/state'
import { allOf, withinAmounts, withinDays } from '../bills/filters'
import { addressOfBill } from '../bills/views'
import { departmentOfEmployee } from '../accounts/departments'
import { equal, inDepartment, mentioning } from './filters'
import type { AgentPayment } from './model'
import { agentPayStatus, applicationsOf, billOf, payeePartyOf, walletOf } from './state'
import { toAgentPay, toPayee, toPayingWallet } from './views'

/**
 * The cut comes after the keyword filter, so a narrower keyword can bring up payees that the limit
 * had hidden.
 */
const MOST_PAYEES = 50

/**
 * Deleting only sets a flag and the record stays in the store, so the flag needs its own test
 * after the lookup.
 */
export function findAgentPayment(context: Context, id: string): AgentPayment {
  const payment = ownRecord(context, context.store.agentPayments.get(id), '代付记录不存在')
  return payment.isDeleted ? fail('代付记录已删除', 404) : payment
}

function select({ store, me }: Context, query: AgentPayQuery): AgentPayment[] {
  // The first application stands for the whole payment in the filters on party, approval and
  // address. `addAgentPayment` refuses an empty list, so there is a first one.
  const bill = (one: AgentPayment) => billOf(store, applicationsOf(store, one)[0]!)
  // A missing list and an empty one both switch the wallet filter off, as `allOf` then gets
  // `false` in place of a test.
  const wallets = query.walletAccountIdList ?? []
  return newestFirst(store.agentPayments.by('tenant', me.enterprise.tenantId)).filter(
    allOf<AgentPayment>(
      one => !one.isDeleted,
      equal(query.id, one => one.id),
      equal(query.status, agentPayStatus),
      equal(query.auditStatus, one => auditStatusOf(store, one.applicationIds[0]!)),
      equal(query.payeeType, one => toPayee(one.payee).payeeType),
      equal(query.bizType, one => payeePartyOf(store, bill(one))),
      equal(query.applicantId, one => one.empId),
      inDepartment(store, query.applicantDeptId, one => departmentOfEmployee(store, one.empId)),
      wallets.length > 0 && (one => wallets.includes(one.walletId)),
      withinAmounts(query.amountMin, query.amountMax, one => one.amount),
      withinDays(query.applyTimeBegin, query.applyTimeEnd, one => one.createTime),
      withinDays(query.payTimeBegin, query.payTimeEnd, one => one.outcome?.time),
      mentioning(query.fuzzyKeyword, one => [one.payee.name, one.payee.phone, addressOfBill(store, bill(one))]),
    ),
  )
}

/** Before it is paid, a payment's wallet is named by the group in which it is listed. */
const noWallet: Partial<PayingWallet> = {
  walletAccountId: undefined,
  walletAccountAlias: undefined,
  walletOwnerName: undefined,
  walletOwnerPhone: undefined,
  walletPlatform: undefined,
}

/** Those that wait for their payee stand among those that wait to be paid. */
const tabOf = (payment: AgentPayment) => (payment.outcome ? agentPayStatus(payment) : AgentPayStatus.pending)

/** Applicants see what became of their application, with the platform's proof of it. */
export const viewingMarks: Mark[] = [...agentPayMarks, 'mk_payment_apply_ck']

export const agentPayListHandlers = [
  answer(viewAgentPay, ({ id }, context) => {
    requireRight(context, viewingMarks)
    const payment = toAgentPay(context, ownRecord(context, context.store.agentPayments.get(id), '代付记录不存在'))
    // `noWallet` has to be spread last, or the wallet fields of the payment would survive.
    return payment.status === AgentPayStatus.pending ? { ...payment, ...noWallet } : payment
  }),

  answer(listAgentPayPayees, ({ fuzzyKeyword = '' }, context) => {
    requireRight(context, 'mk_finance_bill_fk')
    // Reversed, the oldest payments come first, and a Map keeps the last value set for a key. A
    // card paid in March under one phone and in May under another is thus offered once, with the
    // phone from May.
    const paid = select(context, { status: AgentPayStatus.paid }).reverse()
    // A payee without a name drops out even for the empty keyword, because `name?.includes` then
    // gives undefined.
    return [...new Map(paid.map(({ payee }) => [payee.bankCardNo, payee])).values()]
      .filter(({ name }) => name?.includes(fuzzyKeyword))
      .slice(0, MOST_PAYEES)
      .map(({ name = '', phone, idNo, bankName, bankCardNo = '' }) => ({ name, phone, idNo, bankName, bankCardNo }))
  }),

  ...withRight(agentPayMarks, [
    answer(listAgentPay, (query, context) => {
      const found = page(select(context, query), query)
      return { ...found, records: found.records.map(one => toAgentPay(context, one)) }
    }),

    answer(listPendingAgentPay, (query, context) => {
      // A status in the query has been applied by `select` already. Without one, only payments
      // that have no outcome yet remain.
      const found = select(context, query).filter(one => query.status || tabOf(one) === AgentPayStatus.pending)
      // The Set joins equal wallets by identity and keeps the order of first sight: payments from
      // W2, W1, W2 give the groups W2, W1.
      return [...new Set(found.map(one => walletOf(context.store, one)))].map(wallet => ({
        ...toPayingWallet(context.store, wallet),
        agentPayList: found
          .filter(one => one.walletId === wallet.id)
          .map(one => ({ ...toAgentPay(context, one), ...noWallet })),
      }))
    }),

    answer(countAgentPay, (query, context) => {
      // The status is cleared before selecting, since otherwise the tab that is open would bring
      // the counts of the others to zero.
      const tabs = select(context, { ...query, status: undefined }).map(tabOf)
      const counts = agentPayTabs.map(({ status, count }) => [count, tabs.filter(tab => tab === status).length])
      return Object.fromEntries(counts) as AgentPayStat
    }),
  ]),
]
