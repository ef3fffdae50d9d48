/*
 * Checks and changes how the rent of a shared-rent contract is divided with its owner, and records
 * when the division is switched on or off. The three handlers that change something all get their
 * contract from splitToChange, which holds the conditions they have in common. The two exported
 * checks first ask the shared rules for a problem and then test the amounts: checkSplit for the
 * setting by periods, checkAllocation for the single division kept directly in the details.
 */
import {
  editAllocation,
  editAllocationConfig,
  listAllocationSwitches,
  switchAllocation,
  type Allocation,
  type SplitConfig,
} from '@/areas/ownerContracts/api/split'
import { OwnerMode, ShareType } from '@/areas/ownerContracts/codes'
import { allocationProblem, delayForEnterprise, INCOMPLETE, splitProblem } from '@/areas/ownerContracts/rules/split'
import { formatDate } from '@/core/date'
import { requireAmount, requireRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { flag } from '../../queries'
import { refuseUnderApproval, takesPart } from '../approvals/state'
import { staffOf } from '../houses/staff'
import { customerOf } from '../people/customers'
import { walletsInUse } from '../wallet/state'
import { findOwnerContract, isSplitOn } from './state'
import type { OwnerContract } from './model'

/**
 * The whole rent as a percent share. Shares count in hundredths of a percent, so 8500 stands for
 * 85% and 10,000 for 100%.
 */
const ALL = 10_000

function checkShare(type: number, value: unknown): void {
  const share = requireAmount(value, '分账金额', { min: 0 })
  // Only percent shares have an upper limit; for other types the amount just may not be negative.
  if (type === ShareType.percent && share > ALL) fail('百分比只能在1-100之间')
}

/** Also brings the setting of an enterprise to the delayed split. */
export function checkSplit(
  context: Context,
  config: SplitConfig | undefined,
  term: { beginTime: string; endTime: string },
  customerType: number,
): void {
  if (!config?.allocationDetailList) fail(INCOMPLETE)
  // Runs before splitProblem so that the rules judge the setting as adjusted. It changes the
  // caller's object, which is also the one editAllocationConfig stores.
  delayForEnterprise(config, customerType)
  const problem = splitProblem(config, term, customerType)
  if (problem) fail(problem)
  for (const { type, value } of config.allocationDetailList.flatMap(period => period.costAllocationList))
    checkShare(type, value)
  const wallets = walletsInUse(context.store, context.me.enterprise.tenantId)
  // The wallet is optional, but one that is named must be among the tenant's wallets in use.
  if (config.allocationWalletId)
    ownRecord(
      context,
      wallets.find(({ id }) => id === config.allocationWalletId),
      '钱包不存在',
    )
}

export function checkAllocation(allocation: Allocation): void {
  const { isWholeAllocation, wholeAllocationPercent, costAllocation } = allocation
  const problem = allocationProblem(allocation)
  if (problem) fail(problem)
  // For a whole division the single percentage decides, so the rows of costAllocation aren't
  // looked at.
  if (isWholeAllocation) return checkShare(ShareType.percent, wholeAllocationPercent)
  for (const row of costAllocation) checkShare(row.allocationType, row.allocationValue)
}

function splitToChange(context: Context, id: string): OwnerContract {
  requireRight(context, 'mk_contract_owner_bg')
  const contract = findOwnerContract(context, id)
  // A fixed rent has nothing to divide, and an ended contract keeps the division it had.
  if (contract.mode !== OwnerMode.sharedRent || contract.ended) fail('该合同不支持分账设置')
  refuseUnderApproval(context.store, id)
  return contract
}

export const splitHandlers = [
  answer(
    editAllocation,
    ({ id, isWholeAllocation, wholeAllocationPercent, costAllocation, handlingFeeBearType }, context) => {
      const { details } = splitToChange(context, id)
      // A whole division is stored with no rows, so that rows sent along with it can't linger
      // beside the percentage.
      Object.assign(details, {
        isWholeAllocation,
        wholeAllocationPercent,
        handlingFeeBearType,
        costAllocation: isWholeAllocation ? [] : costAllocation,
      })
      checkAllocation(details)
    },
  ),
  answer(editAllocationConfig, ({ contractId, ...config }, context) => {
    const contract = splitToChange(context, contractId)
    const term = { beginTime: formatDate(contract.begin), endTime: formatDate(contract.end) }
    checkSplit(context, config, term, customerOf(context.store, contract).type)
    // Replaces the earlier setting as a whole, and only after checkSplit has let the new one pass.
    contract.details.ownerContractAllocationConfig = config
  }),
  answer(switchAllocation, ({ contractId, isOpenAllocation }, context) => {
    const contract = splitToChange(context, contractId)
    const isOn = isOpenAllocation === 1
    // Only a real change is recorded. A contract without entries counts as on, so switching it on
    // first adds nothing, while switching it off adds the first entry.
    if (isOn !== isSplitOn(contract))
      contract.splitSwitches.push({ createTime: context.store.now(), empId: context.me.employee.empId, isOn })
  }),
  answer(listAllocationSwitches, ({ id }, context) => {
    const { splitSwitches } = findOwnerContract(context, id)
    if (!takesPart(context, id)) requireRight(context, ['mk_contract_owner', 'mk_contract_owner_ck'])
    // Newest first for the reader. The reversal works on a copy, because isSplitOn takes the last
    // stored entry as the current state.
    return splitSwitches.toReversed().map(({ createTime, empId, isOn }) => ({
      createTime,
      creater: staffOf(context.store, empId).name,
      isOpenAllocation: flag(isOn),
    }))
  }),
]
