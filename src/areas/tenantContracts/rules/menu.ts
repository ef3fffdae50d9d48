import type { HeldMarks } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry, type OperationItem } from '@/core/menu'
import {
  approvalEntries,
  isFree,
  isUnderApproval,
  type ApprovalOperation,
  type Audited,
} from '@/areas/approvals/rules/audit'
import { Confirmation, ContractMedium, ContractModel, TenantStatus } from '../codes'

export interface TenantContractState extends Audited {
  status?: number
  modelType?: number
  houseId?: string
  contractMedium?: number
  isSendEcontract?: number
  /** The tenant's confirmation of the contract. */
  isSyncTenant?: number
  /** The tenant's confirmation of the quit. */
  breakIsSyncTenant?: number
  /** 0: the quit is still to be settled. */
  isSettlement?: number
}

export type TenantContractOperation =
  | ApprovalOperation
  | 'associated'
  | 'change'
  | 'invited'
  | 'retreatInvited'
  | 'signature'
  | 'renew'
  | 'retreat'
  | 'voided'
  | 'reset'
  | 'changeHouse'
  | 'sublease'
  | 'checkout'
  | 'retreatUpdate'
  | 'returnLease'
  | 'delete'
  | 'withdraw'
  | 'addAgreement'
  | 'billInfo'
  | 'userInfo'
  | 'property'

const isLet = (contract: TenantContractState) =>
  isOneOf(contract.status, TenantStatus.let, TenantStatus.movingIn, TenantStatus.movingOut)
/** Signed and not ended, also past its last day. */
const isRunning = (contract: TenantContractState) => isLet(contract) || contract.status === TenantStatus.expired
const isOpen = (contract: TenantContractState) => contract.status === TenantStatus.toSign || isRunning(contract)
const isQuit = (contract: TenantContractState) => isOneOf(contract.status, TenantStatus.quit, TenantStatus.breached)
const canMove = (contract: TenantContractState) =>
  isFree(contract) && isLet(contract) && contract.modelType !== ContractModel.framework
const canEditQuit = (contract: TenantContractState) => isQuit(contract) && !isUnderApproval(contract)
const awaitsQuitConfirmation = (contract: TenantContractState) =>
  canEditQuit(contract) && contract.breakIsSyncTenant === Confirmation.awaited

const entries: readonly MenuEntry<TenantContractState, TenantContractOperation>[] = [
  {
    type: 'associated',
    name: '关联房源',
    marks: ['mk_contract_tenant_glfy'],
    icon: 'link',
    sort: 1,
    when: contract =>
      isOpen(contract) &&
      !isUnderApproval(contract) &&
      !contract.houseId &&
      !isOneOf(contract.modelType, ContractModel.severalHouses, ContractModel.framework),
  },
  {
    type: 'change',
    name: '变更',
    marks: ['mk_contract_tenant_bg'],
    icon: 'file-pen',
    sort: 99,
    when: contract => isFree(contract) && isLet(contract),
  },
  {
    type: 'invited',
    name: '邀请确认',
    marks: ['mk_contract_tenant_yqqr'],
    icon: 'mail-check',
    sort: 98,
    when: contract =>
      isFree(contract) &&
      isOpen(contract) &&
      contract.contractMedium === ContractMedium.paper &&
      contract.isSyncTenant !== Confirmation.given,
  },
  {
    type: 'signature',
    name: contract => (contract.isSendEcontract === 1 ? '提醒签字' : '邀请签字'),
    marks: ['mk_contract_tenant_yqqz'],
    icon: 'signature',
    sort: 3,
    when: contract => isFree(contract) && contract.status === TenantStatus.toSign,
  },
  {
    type: 'renew',
    name: '续签',
    marks: ['mk_contract_tenant_xq'],
    icon: 'repeat',
    sort: 1,
    when: contract => isFree(contract) && isRunning(contract),
  },
  {
    type: 'retreat',
    name: '退租',
    marks: ['mk_contract_tenant_tzbjz', 'mk_contract_tenant_xtzhxjz'],
    icon: 'log-out',
    sort: 2,
    when: contract => !isUnderApproval(contract) && isRunning(contract),
  },
  {
    type: 'changeHouse',
    name: '换房',
    marks: ['mk_contract_tenant_hf'],
    icon: 'arrow-left-right',
    sort: 5,
    when: canMove,
  },
  { type: 'sublease', name: '转租', marks: ['mk_contract_tenant_zkzz'], icon: 'replace', sort: 6, when: canMove },
  {
    type: 'checkout',
    name: '结账',
    marks: ['mk_contract_tenant_tzbjz'],
    icon: 'calculator',
    sort: 1,
    when: contract => isQuit(contract) && isFree(contract) && contract.isSettlement === 0,
  },
  {
    type: 'retreatUpdate',
    name: '修改退租信息',
    marks: ['mk_contract_tenant_xgtzxx'],
    icon: 'square-pen',
    sort: 4,
    when: canEditQuit,
  },
  {
    type: 'retreatInvited',
    name: '邀请确认',
    marks: ['mk_contract_tenant_yqqr'],
    icon: 'mail-check',
    sort: 3,
    when: awaitsQuitConfirmation,
  },
  {
    type: 'withdraw',
    name: '撤回退租确认单',
    marks: ['mk_contract_tenant_chtzqrd'],
    icon: 'undo-2',
    sort: 17,
    when: awaitsQuitConfirmation,
  },
  {
    type: 'returnLease',
    name: '退租还原',
    marks: ['mk_contract_tenant_tzhy'],
    icon: 'archive-restore',
    sort: 18,
    when: canEditQuit,
  },
  {
    type: 'reset',
    name: '重置',
    marks: ['mk_contract_tenant_cz'],
    icon: 'rotate-ccw',
    sort: 97,
    when: contract => isFree(contract) && (contract.status === TenantStatus.toSign || isLet(contract)),
  },
  {
    type: 'voided',
    name: '作废',
    marks: ['mk_contract_tenant_zf'],
    icon: 'ban',
    sort: 98,
    when: contract => !isUnderApproval(contract) && (isOpen(contract) || isQuit(contract)),
  },
  {
    type: 'delete',
    name: '删除',
    marks: ['mk_contract_tenant_sc'],
    icon: 'trash-2',
    sort: 99,
    when: contract => !isUnderApproval(contract) && contract.status === TenantStatus.void,
  },
  ...approvalEntries,
  {
    type: 'addAgreement',
    name: '添加补充协议',
    marks: ['mk_contract_tenant_tjbcxy'],
    icon: 'file-plus',
    sort: 4,
    when: contract => contract.status !== TenantStatus.void,
  },
  { type: 'billInfo', name: '租客账单', icon: 'receipt-text', sort: 7 },
  { type: 'userInfo', name: '租客信息', icon: 'user-round', sort: 8 },
  { type: 'property', name: '物业交割', icon: 'clipboard-check', sort: 9 },
]

export const getTenantContractPermissions = (
  contract: TenantContractState,
  marks: HeldMarks,
): OperationItem<TenantContractOperation>[] => buildMenu(entries, contract, marks)
