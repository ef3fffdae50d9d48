import { isFree, type Audited } from '@/areas/approvals/rules/audit'
import { resetRefusal } from '@/areas/tenantContracts/rules/operations'
import type { HeldMarks } from '@/core/marks'
import { OwnerStatus, type ContractSide } from '../codes'

/** A contract with an owner or a tenant, as far as making it anew asks. */
export interface Resettable extends Audited {
  id: string
  deptId: string
  status: number
  contractMedium: number
  modelType?: number
  contractType?: number
  frameworkId?: string
}

const OPEN: number[] = [OwnerStatus.toSign, OwnerStatus.inForce, OwnerStatus.endsSoon, OwnerStatus.expired]

/** Why the contract can't be made anew; empty when it can. */
export function whyNoReset(side: ContractSide, contract: Resettable, marks: HeldMarks): string {
  if (!isFree(contract)) return '审批状态下不允许重置'
  if (!marks.has(`mk_contract_${side}_cz`)) return '没有重置合同权限'
  if (side === 'tenant') return resetRefusal(contract)
  return OPEN.includes(contract.status) ? '' : '不支持重置'
}
