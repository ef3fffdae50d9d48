/*
 * Answers the requests behind the buttons on a tenant contract, from voiding and deleting to
 * device accounts, a longer term and stored decisions. The handlers find the contract through the
 * context and change it in the store in place. Opening devices and extending the term go through
 * `allowing` first, which refuses whatever the contract's detail view doesn't offer at that
 * moment. An extension also passes `durationOf`, which checks the request and works out a plan
 * before the handler writes anything.
 */
import { addDays } from '@/areas/billPlan/rules/dates'
import { ChangeType } from '@/areas/contracts/codes'
import { PayCycle } from '@/areas/fees/codes'
import { listContractDecisions, saveContractDecision } from '@/areas/tenantContracts/api/autoRules'
import {
  deleteTenantContract,
  extendContractDuration,
  getRenterContractVoidInfo,
  openContractDevices,
} from '@/areas/tenantContracts/api/operations'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { TOTAL_ACCOUNT } from '@/areas/tenantContracts/rules/autoRules'
import { detailOperations, type TenantContractOperation } from '@/areas/tenantContracts/rules/menu'
import { formatDate } from '@/core/date'
import type { Mark } from '@/core/marks'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { flag } from '../../queries'
import { openAccountsOf } from '../meters/holders'
import { undoableMove } from '../moves/undoing'
import { requireRightToTick } from '../billPlan/actions'
import { planBills } from '../billPlan/generator'
import { noteOnContract, recordChange } from '../contracts/history'
import { contractToSee } from '../contracts/kinds'
import { addContractBills, findContract, hasGivenWay } from './actions'
import { contractToEdit } from './edits'
import { tenantSigning } from './signing'
import type { TenantContract } from './model'
import { toView } from './view'

/** The contract, as long as the rule that draws its buttons offers the operation. */
function allowing(context: Context, id: string, operation: TenantContractOperation, mark: Mark): TenantContract {
  requireRight(context, mark)
  const contract = findContract(context, id)
  // Worked out afresh from the contract's present state and the caller's marks, so a page opened
  // earlier can't carry out an operation that is no longer offered.
  const offered = detailOperations(toView(context, contract).renterContractViewDTO, context.me.marks)
  return offered.some(({ type }) => type === operation) ? contract : fail('合同状态已变化，不可进行此操作')
}

/** The further time of a framework contract brings the fees that recur. */
export function durationOf(context: Context, { id, endTime }: { id: string; endTime: number }) {
  const contract = allowing(context, id, 'renew', 'mk_contract_tenant_xq')
  if (contract.modelType !== ContractModel.framework) fail('该合同不支持续时长')
  // The negated comparison refuses a `NaN` end as well, which `endTime <= contract.end` would let
  // through. An equal end is refused because it adds no time.
  if (!(endTime > contract.end)) fail('退租日期须晚于合同的结束日期')
  const { payPattern, payPatternValue, otherExpenses } = contract.details
  // Plans the added time alone: a contract that ends on 30 June and is extended to 30 September is
  // planned from 1 July. Price and deposit are 0, one-off fees and those due with the first bill
  // are dropped, and the remaining fees lose their own dates so that they don't carry the former
  // term into the new one.
  const plan = planBills({
    ...{ payPattern, payPatternValue, periodMonth: contract.periodMonth },
    beginTime: addDays(formatDate(contract.end), 1),
    endTime: formatDate(endTime),
    price: 0,
    deposit: 0,
    isProduceRentDeposit: 0,
    otherExpenses: otherExpenses
      .filter(({ periodMonth }) => periodMonth !== PayCycle.once && periodMonth !== PayCycle.withFirstBill)
      .map(fee => ({ ...fee, beginTime: undefined, endTime: undefined })),
  })
  return { contract, plan }
}

export const operationHandlers = [
  answer(getRenterContractVoidInfo, ({ id }, context) => {
    const { store } = context
    const { ended, details } = findContract(context, id)
    const renewed = store.tenantContracts.get(details.contractPid)
    // `type` tells whether a change has ended the contract. For one that hasn't ended,
    // `undoableMove` decides first. Only if it yields null or undefined does it matter whether the
    // former contract was renewed by exactly this one and has given way to it.
    return {
      type: flag(ended?.how === 'changed'),
      // One whose term still runs is in force anyway.
      isCanReductionOriginal: flag(
        !ended && (undoableMove(store, id) ?? (renewed?.renewedBy === id && hasGivenWay(store, renewed))),
      ),
    }
  }),

  /** Bills on which money has come stay in the books. */
  answer(deleteTenantContract, ({ id }, context) => {
    const { store } = context
    requireRight(context, 'mk_contract_tenant_sc')
    const contract = findContract(context, id)
    if (contract.ended?.how !== 'void') fail('只有已作废的合同才能删除')
    // A bill closed in another way, or still open, survives and keeps the removed contract's id as
    // its source.
    for (const bill of store.bills.by('source', id)) if (bill.closed === 'void') store.bills.remove(bill)
    for (const application of store.applications.all())
      if (application.contractId === id) store.applications.remove(application)
    tenantSigning.withdraw(store, id)
    store.tenantContracts.remove(contract)
  }),

  answer(openContractDevices, ({ id }, context) => {
    const { store, me } = context
    const contract = allowing(context, id, 'openDevices', 'mk_contract_tenant_znsbkh')
    contract.devicesOpenedAt = store.now()
    for (const roomId of contract.roomIds) openAccountsOf(store, roomId, [id], me.employee.name)
    noteOnContract(store, 'tenant', contract, me.employee.empId, '为智能设备开户')
  }),

  answer(extendContractDuration, ({ billInfos, paymentMethod, fileIdList: fileIds, ...query }, context) => {
    const { store, me } = context
    const { empId } = me.employee
    // Repeats the checks on the request itself. The plan is left aside here, since the bills to
    // book arrive in `billInfos`.
    const { contract } = durationOf(context, query)
    requireRightToTick(context, billInfos)
    // A function, because the contract is changed in place: called before and after the new end is
    // set, it gives the history two separate snapshots.
    const term = () => ({ beginTime: contract.begin, endTime: contract.end })
    const before = term()
    // Set before the bills are added, so that `addContractBills` already meets the contract with
    // its longer term.
    contract.end = query.endTime
    addContractBills(store, contract, { billInfos, paymentMethod }, empId)
    recordChange(store, { contractId: contract.id, empId, changeType: ChangeType.duration, fileIds }, before, term())
  }),

  answer(
    listContractDecisions,
    ({ id }, context) => findContract(context, contractToSee(context, 'tenant', id).id).decisions ?? [],
  ),
  answer(saveContractDecision, ({ contractId, mark, onOff, operationConfig, value }, context) => {
    const contract = contractToEdit(context, contractId)
    // Keeps one decision for each mark. Saving A, then B, then A again leaves B and the newer A,
    // in that order.
    const others = (contract.decisions ?? []).filter(decision => decision.mark !== mark)
    contract.decisions = [
      ...others,
      { mark, onOff: flag(onOff), operationConfig: flag(operationConfig), value: JSON.stringify(value) },
    ]
    const { contractAccounts } = context.store
    // An account that exists is kept, so switching the decision off and on again doesn't set its
    // figures back to 0.
    if (mark === TOTAL_ACCOUNT && onOff && !contractAccounts.get(contractId))
      contractAccounts.add({ id: contractId, electric: 0, water: 0 })
  }),
]
