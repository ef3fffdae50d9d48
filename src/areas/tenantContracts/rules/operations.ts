import { AuditStatus } from '@/areas/approvals/codes'
import { isFree, isUnderApproval, type Audited } from '@/areas/approvals/rules/audit'
import { addMonthsWithinMonth, DAY } from '@/core/date'
import { isOneOf } from '@/core/menu'
import { ContractMedium, ContractModel, ContractType, SigningKind, TenantStatus } from '../codes'

// Why an operation of the detail or the house's menu can't be begun; an empty text where nothing is in the way.

export const FRAMEWORK_TIP = '该租客合同已关联框架合同，暂不支持此类操作!'

/** A contract about one house that follows a framework contract keeps its terms and its house. */
export const frameworkRefusal = ({ modelType, frameworkId }: { modelType?: number; frameworkId?: string }): string =>
  modelType === ContractModel.oneHouse && frameworkId ? FRAMEWORK_TIP : ''

interface Contract extends Audited {
  status?: number
  contractMedium?: number
  modelType?: number
  contractType?: number
  frameworkId?: string
}

export function resetRefusal(contract: Contract): string {
  if (!isFree(contract)) return '审批状态下不允许重置'
  const { status, contractMedium, modelType, contractType } = contract
  const isPaperOfOneHouse = contractMedium === ContractMedium.paper && modelType === ContractModel.oneHouse
  return status === TenantStatus.toSign || isPaperOfOneHouse || contractType !== ContractType.halfOpen
    ? ''
    : '不支持重置'
}

export function billResetRefusal({ frameworkId, modelType }: Contract): string {
  if (frameworkId || modelType === ContractModel.framework) return FRAMEWORK_TIP
  return modelType === ContractModel.severalHouses ? '暂不支持多房源合同重置账单，敬请期待!' : ''
}

/** Of somebody who lives there under a contract about several houses. */
export function checkOutRefusal({ auditStatus = AuditStatus.none }: Audited): string {
  const names: Partial<Record<number, string>> = {
    [AuditStatus.running]: '审批中',
    [AuditStatus.rejected]: '审批驳回',
    [AuditStatus.withdrawn]: '审批撤销',
  }
  return names[auditStatus] ? `当前入住处于“${names[auditStatus]}”不支持退房` : ''
}

export const LONGEST_DELAY = 31

export const extensionRefusal = (endTime: number, now: number): string =>
  endTime + LONGEST_DELAY * DAY < now ? `延期时间最长为${LONGEST_DELAY}天` : ''

/** `noType` of the checks before a quit is edited or taken back. */
export const QuitObstacle = { tooOld: 1, hasFlows: 2, overlaps: 3, history: 4, roomChange: 5, ownerPaid: 6 } as const

export const quitEditTexts: Partial<Record<number, string>> = {
  [QuitObstacle.tooOld]: '超过90天的退租合同不允许修改',
  [QuitObstacle.hasFlows]: '退租账单已产生实际收支流水，无法修改退租信息',
}

export const quitRestoreTexts: Partial<Record<number, string>> = {
  [QuitObstacle.tooOld]: '超过90天的退租合同不允许还原',
  [QuitObstacle.hasFlows]: '退租账单已产生实际收支流水，无法还原退租信息',
  [QuitObstacle.overlaps]: '该合同周期与对应房源的其他合同周期存在重复，无法复原',
  [QuitObstacle.history]: '历史数据无法还原！',
  [QuitObstacle.roomChange]: '该合同存在换房，无法还原！',
  [QuitObstacle.ownerPaid]: '结算了业主账单的租客合同不支持退租还原!',
}

export function quitRestoreRefusal(contract: Audited & { isCanBeRestored?: number }): string {
  if (isUnderApproval(contract)) return '退租信息正在审批中，不允许还原'
  return contract.isCanBeRestored === 0 ? '旧版本数据不支持还原' : ''
}

/** It was quit, or has given way to another room or tenant. */
export const hasLeft = (status: number): boolean =>
  isOneOf<number>(
    status,
    TenantStatus.quit,
    TenantStatus.breached,
    TenantStatus.changed,
    TenantStatus.extended,
    TenantStatus.sublet,
  )

/** Of a void contract, a gateway needn't tell a last day; of one whose quit was refused, it may. */
export const hasEnded = (status: number): boolean => status === TenantStatus.void || hasLeft(status)

const signingKinds: Partial<Record<number, number>> = {
  [SigningKind.renewal]: 5,
  [SigningKind.change]: 3,
  [SigningKind.sublet]: 4,
}

/** How the bills of the signing or of the quit are asked for, and as which kind they are shown. */
export function snapshotOf(
  moment: 'signing' | 'checkOut',
  { id, status, signType }: { id: string; status: number; signType: number },
) {
  if (moment === 'signing') return { billType: signingKinds[signType] ?? 1, query: { contractId: id, signType } }
  // These bills were made with the contract that followed.
  if (status === TenantStatus.changed || status === TenantStatus.sublet)
    return { billType: status, query: { contractPid: id } }
  return { billType: signType === SigningKind.renewal ? 11 : 2, query: { contractId: id, signType: SigningKind.other } }
}

/** The last days that a framework contract is usually lengthened to. */
export const durationChoices = (endTime: number) =>
  Object.entries({ '1月': 1, '3月': 3, '6月': 6, '1年': 12 }).map(([label, months]) => ({
    label,
    day: addMonthsWithinMonth(endTime, months),
  }))
