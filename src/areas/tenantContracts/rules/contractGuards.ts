import { isOneOf } from '@/core/menu'
import { isRefused, isSubmitter, isUnderApproval, type Audited } from '@/areas/approvals/rules/audit'
import { AuditStatus } from '@/areas/approvals/codes'
import { ContractModel, ContractType, TenantStatus } from '../codes'
import { LockType } from '@/areas/houses/codes'

// Why a contract, a reservation or a check-in can't be begun or changed. Every function answers the text for the user, empty when nothing is in the way.

/** What a house is wanted for. */
export type Claim = '合同' | '预定' | '入住'

export const lockRefusal = ({ lockedType }: { lockedType?: number }, claim: Claim): string =>
  lockedType === LockType.openEnded ? `房源处于锁房状态，不可添加${claim}` : ''

/** Tenants may only be taken in while the owner's contract allows it. */
export function ownerRefusal(
  admission: { isAllowedAdd?: number; selectedOwnerContractStatus?: string[] } | undefined,
): string {
  if (admission?.isAllowedAdd !== 0) return ''
  const statuses = admission.selectedOwnerContractStatus ?? []
  return statuses.length
    ? `房源存在${statuses.join('、')}的业主合同，不支持录入租客合同！`
    : '房源无业主合同，不支持录入租客合同！'
}

/** What can be begun with a tenant contract. */
export type ContractStep = '退租' | '续签' | '换房' | '转租'

export interface GuardedContract extends Audited {
  status?: number
  modelType?: number
  contractType?: number
}

const pendingTexts: Record<ContractStep, string> = {
  退租: '租客合同还在审批中，不可退租',
  续签: '租客合同还在审批中，不可续签',
  换房: '审核中合同不允许换房',
  转租: '租客合同还在审批中，不可转租',
}

/** Its submitter may quit a refused contract that nobody has ended yet. */
const mayQuitRefused = (contract: GuardedContract) =>
  isSubmitter(contract) &&
  !isOneOf(contract.status, TenantStatus.quit, TenantStatus.breached, TenantStatus.void, TenantStatus.renewed)

export function approvalRefusal(contract: GuardedContract, step: ContractStep): string {
  if (isUnderApproval(contract)) return pendingTexts[step]
  if (!isRefused(contract) || (step === '退租' && mayQuitRefused(contract))) return ''
  return `合同审批已${contract.auditStatus === AuditStatus.rejected ? '驳回' : '撤销'}，不可${step}`
}

export const roomChangeRefusal = ({ modelType, contractType }: GuardedContract): string =>
  modelType === ContractModel.severalHouses && contractType !== ContractType.closed
    ? '多房源签署的开口合同，不支持换房'
    : ''

/** Money that waits to be checked holds a contract. */
export const breakRefusal = (
  answer: { isCanBreak: number; descirbe?: string } | undefined,
  step: ContractStep,
): string => (answer?.isCanBreak === 0 ? answer.descirbe || `不允许操作${step}！请先对该账单流水进行审核！` : '')

/** An approved contract is only declared void where the company allows it. */
export const voidRefusal = ({
  auditStatus,
  auditingAllowObsolete,
}: Audited & { auditingAllowObsolete?: number }): string =>
  auditStatus === AuditStatus.passed && auditingAllowObsolete !== 1 ? '审批通过的合同不允许作废' : ''
