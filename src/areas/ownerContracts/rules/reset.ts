import { isFree, type Audited } from '@/areas/approvals/rules/audit'
import { ContractModel, ContractType } from '@/areas/tenantContracts/codes'
import type { HeldMarks } from '@/core/marks'
import { isOneOf } from '@/core/menu'
import { OwnerStatus, type ContractSide } from '../codes'

/** A contract with an owner or a tenant, as far as making it anew asks. */
export interface Resettable extends Audited {
  id: string
  deptId: string
  status: number
  modelType?: number
  contractType?: number
  feeBearer?: number
  frameworkId?: string
}

const OCCUPANTS_PAY = 2

function supportsReset(side: ContractSide, { status, modelType, contractType, feeBearer }: Resettable): boolean {
  if (side === 'owner') return isOneOf<number>(status, OwnerStatus.toSign, OwnerStatus.inForce, OwnerStatus.endsSoon, OwnerStatus.expired)
  const isClosedOfSeveral = modelType === ContractModel.severalHouses && contractType === ContractType.closed && feeBearer === OCCUPANTS_PAY
  return status === OwnerStatus.toSign || modelType === ContractModel.oneHouse || contractType !== ContractType.halfOpen || isClosedOfSeveral
}

/** Why the contract can't be made anew; empty when it can. */
export function whyNoReset(side: ContractSide, contract: Resettable, marks: HeldMarks): string {
  if (!isFree(contract)) return '审批状态下不允许重置'
  if (!marks.has(`mk_contract_${side}_cz`)) return '没有重置合同权限'
  return supportsReset(side, contract) ? '' : '不支持重置'
}

export function whyNoBillReset({ frameworkId, modelType }: Pick<Resettable, 'frameworkId' | 'modelType'>): string {
  if (frameworkId || modelType === ContractModel.framework) return '该租客合同已关联框架合同，暂不支持此类操作!'
  return modelType === ContractModel.severalHouses ? '暂不支持多房源合同重置账单，敬请期待!' : ''
}
