/*
 * Guards that throw if a contract may not be reset or renewed, and return nothing if it may. They
 * ask for a few fields only, so different kinds of contract fit.
 */
import type { Mark } from '@/core/marks'
import { requireRight } from '../../checks'
import { fail, type Context } from '../../context'
import type { Store } from '../../store'
import { isApproved, approvalOf, refuseUnderApproval, wasRefused } from '../approvals/state'
import { isPaying } from '../bills/state'

// When a contract can be made anew or renewed; the same for tenants and for owners.

interface Contract {
  id: string
  end: number
  ended?: object
  renewedBy?: string
}

export function refuseOver({ ended, renewedBy }: Contract): void {
  if (ended || renewedBy) fail('合同已退租、续签或作废，不可重置')
}

/** Who submitted a contract that was refused may always make it anew. */
export function requireResettable(context: Context, contract: Contract, right: Mark): void {
  const { store, me } = context
  const approval = approvalOf(store, contract.id)
  const isOwnRefused = wasRefused(approval) && approval.submitterId === me.employee.empId
  // Only the right is waived for the submitter of a refused contract; the checks below still apply
  // to them.
  if (!isOwnRefused) requireRight(context, right)
  refuseUnderApproval(store, contract.id, '审批状态下不允许重置')
  refuseOver(contract)
  if (isPaying(store, contract)) fail('合同有待入账的流水或付款中的账单，请先处理后再重置')
}

/**
 * Needs no context, as it looks at the contract's state alone and leaves rights and dates to
 * `requireRenewable`.
 */
export function refuseUnlessRenewable(store: Store, { id, ended, renewedBy }: Contract): void {
  if (!isApproved(store, id)) fail('原合同未审批通过，不可续签')
  if (ended || renewedBy) fail('原合同已退租、续签或作废，不可续签')
}

export function requireRenewable(context: Context, before: Contract, begin: number, right: Mark): void {
  requireRight(context, right)
  refuseUnlessRenewable(context.store, before)
  // Equality is refused too: after a contract that ends on 30 June, the next can begin on 1 July
  // at the earliest.
  if (begin <= before.end) fail('续签合同的开始日期须晚于原合同的结束日期')
}
