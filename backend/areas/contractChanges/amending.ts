/*
 * Changes the term and rent of an approved contract and records the terms before and after. The
 * checks stand apart from the change itself, so that a bill reset can refuse early and call amend
 * later.
 */
import type { ContractChange } from '@/areas/ownerContracts/api/changes'
import { requireAmount, requireRight } from '../../checks'
import { fail, type Context } from '../../context'
import { isApproved } from '../approvals/state'
import { recordChange } from '../contracts/history'
import { changeRent } from '../contracts/rent'
import type { AnyContract, Side } from './sides'

/** Why nothing of the contract can be changed now. */
export function whyNoChange({ store }: Context, contract: AnyContract): string {
  // An empty answer means that changes are allowed, so callers test the text itself.
  if (contract.ended || contract.renewedBy) return '合同已退租、续签或作废，不可变更'
  return isApproved(store, contract.id) ? '' : '合同未审批通过，不可变更'
}

export function checkChange(context: Context, side: Side, contract: AnyContract, change: ContractChange): void {
  requireRight(context, side.rights.change)
  const refusal = whyNoChange(context, contract)
  if (refusal) fail(refusal)
  requireAmount(change.newPrice, '现月租金', { min: 0 })
  // The request carries the terms its sender saw. If another change came in between, they no
  // longer match and nothing is overwritten.
  if (
    change.originBeginTime !== contract.begin ||
    change.originEndTime !== contract.end ||
    change.originPrice !== contract.price
  )
    fail('合同已被修改，请返回后重新打开')
}

function termsOf({ begin, end, price, details }: AnyContract) {
  // Where the details have no predicted dates this is false, and spreading false adds nothing.
  const predicted = 'predictBeginTime' in details && {
    predictBeginTime: details.predictBeginTime,
    predictEndTime: details.predictEndTime,
  }
  return { beginTime: begin, endTime: end, price, ...predicted }
}

/** Gives the contract another term and rent. Its bills stay as they are. */
export function amend(
  context: Context,
  side: Side,
  contract: AnyContract,
  change: ContractChange,
  resetRecordId?: string,
): void {
  const { store, me } = context
  checkChange(context, side, contract, change)
  // Must be taken before the assignments below, or the history would show the new terms twice.
  const before = termsOf(contract)
  // Runs while the contract still has its former begin and end.
  side.takeTerm(store, contract, change)
  Object.assign(contract, { begin: change.newBeginTime, end: change.newEndTime })
  changeRent(store, contract, change.newPrice)
  const entry = { contractId: contract.id, empId: me.employee.empId, comment: change.comment, resetRecordId }
  recordChange(store, entry, before, termsOf(contract))
}
