/*
 * Decides which operations a tenant contract offers, given its state and the marks that a person
 * holds. A table of entries, whose conditions are built from a few shared predicates, goes through
 * `buildMenu` together with the contract and the marks. The list menu takes that table as it is;
 * the footer of the detail adds entries of its own, hides what the page shows elsewhere, keeps one
 * entry per type and sorts again. No state is kept between calls.
 */
import type { HeldMarks } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry, type OperationItem } from '@/core/menu'
import {
  approvalEntries,
  isFree,
  isRefused,
  isSubmitter,
  isUnderApproval,
  type ApprovalOperation,
  type Audited,
} from '@/areas/approvals/rules/audit'
import { AuditScene } from '@/areas/approvals/codes'
import { Confirmation, ContractMedium, ContractModel, QuitSync, TenantStatus } from '../codes'
import { tabMarks } from './detail'

/**
 * The fields below are all optional, and a missing one fails a test for equality but passes a test
 * for inequality. Without `isSettlement` there is no checkout, while a contract without
 * `modelType` is treated as one that is no framework.
 */
export interface TenantContractState extends Audited {
  auditBizScene?: number
  /** A room change or sublet that was refused, and that this person may ask for again. */
  refusedMoveId?: string
  status?: number
  modelType?: number
  houseId?: string
  contractMedium?: number
  isSendEcontract?: number
  /** The tenant's confirmation of the contract. */
  isSyncTenant?: number
  /** The tenant's confirmation of the quit. */
  breakIsSyncTenant?: QuitSync
  /** 0: the quit is still to be settled. */
  isSettlement?: number
  authFlag?: number
  smartDeviceOpenButtonShow?: number
  isDelete?: number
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
  | 'resubmit'
  | 'extend'
  | 'faceReminder'
  | 'openDevices'

/**
 * An expired contract isn't among these, which is why change, reset, changeHouse and sublease end
 * with the last day, while renew and retreat, which rest on `isRunning`, go on.
 */
export const isLet = (contract: TenantContractState) =>
  isOneOf(contract.status, TenantStatus.let, TenantStatus.movingIn, TenantStatus.movingOut)
/** Signed and not ended, also past its last day. */
const isRunning = (contract: TenantContractState) => isLet(contract) || contract.status === TenantStatus.expired
const isOpen = (contract: TenantContractState) => contract.status === TenantStatus.toSign || isRunning(contract)
export const isQuit = (contract: TenantContractState) =>
  isOneOf(contract.status, TenantStatus.quit, TenantStatus.breached)
const canMove = (contract: TenantContractState) =>
  isFree(contract) && isLet(contract) && contract.modelType !== ContractModel.framework
const canGoOn = (contract: TenantContractState) => isFree(contract) && isRunning(contract)
/**
 * This asks for no pending approval, which is less than `isFree` asks: a refused contract isn't
 * free, yet it isn't under approval either. Swapping the two would take these operations away
 * after a refusal.
 */
export const canEditQuit = (contract: TenantContractState) => isQuit(contract) && !isUnderApproval(contract)

/** Its signing or quit was refused, and can be sent again from the form. */
const isRefusedForm = (contract: TenantContractState) =>
  isRefused(contract) &&
  isSubmitter(contract) &&
  isOneOf<number>(contract.auditBizScene, AuditScene.tenantContract, AuditScene.tenantQuit) &&
  !isOneOf(contract.status, TenantStatus.void, TenantStatus.renewed)

/**
 * Entries that can't appear together may share a sort number: checkout and renew both have 1, but
 * one needs a quit contract and the other a running one.
 */
const entries: readonly MenuEntry<TenantContractState, TenantContractOperation>[] = [
  {
    type: 'associated',
    name: '关联房源',
    marks: ['mk_contract_tenant_glfy'],
    icon: 'link',
    sort: 1,
    // An empty `houseId` counts as no house, just as a missing one does.
    when: contract =>
      isOpen(contract) &&
      !isUnderApproval(contract) &&
      !contract.houseId &&
      !isOneOf(contract.modelType, ContractModel.severalHouses, ContractModel.framework),
  },
  {
    type: 'change',
    name: '变更',
    // It has no mark of its own: whoever may make a contract anew may change it, too.
    marks: ['mk_contract_tenant_cz'],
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
    // A record without `isSyncTenant` still gets the invitation, as it differs from a given
    // confirmation; one without `contractMedium` doesn't, as it has to be paper.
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
    // The entries for faces call this condition too, so a change here reaches them as well.
    when: contract => isFree(contract) && contract.status === TenantStatus.toSign,
  },
  {
    type: 'renew',
    name: contract => (contract.modelType === ContractModel.framework ? '续时长' : '续签'),
    marks: ['mk_contract_tenant_xq'],
    icon: 'repeat',
    sort: 1,
    when: canGoOn,
  },
  {
    type: 'retreat',
    name: '退租',
    marks: ['mk_contract_tenant_tzbjz', 'mk_contract_tenant_xtzhxjz'],
    icon: 'log-out',
    sort: 2,
    // A refusal doesn't stand in the way: with status 2 and a refused approval, retreat is still
    // offered while renew, which needs a free contract, is not.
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
    // The settlement must be exactly 0. A record that leaves it out is not taken for unsettled.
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
    // Where the record doesn't say how that stands, whoever invites learns it.
    when: contract =>
      canEditQuit(contract) &&
      isOneOf(contract.breakIsSyncTenant ?? QuitSync.awaited, QuitSync.awaited, QuitSync.withdrawn),
  },
  {
    type: 'withdraw',
    name: '撤回退租确认单',
    marks: ['mk_contract_tenant_chtzqrd'],
    icon: 'undo-2',
    sort: 17,
    // Unlike the invitation above, this has no default: without a recorded state there is nothing
    // known to be out that could be withdrawn.
    when: contract => canEditQuit(contract) && contract.breakIsSyncTenant === QuitSync.awaited,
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
    // `isOpen` would be too wide here, since it also takes in expired contracts.
    when: contract => isFree(contract) && (contract.status === TenantStatus.toSign || isLet(contract)),
  },
  {
    type: 'voided',
    name: '作废',
    marks: ['mk_contract_tenant_zf'],
    icon: 'ban',
    sort: 98,
    // Contracts that are already void fall outside both groups, so voided and delete exclude each
    // other.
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
    type: 'resubmit',
    name: '重新提交',
    icon: 'rotate-cw',
    sort: 0,
    // A `refusedMoveId` suffices by itself, because it is set for the person who may ask again.
    // The other way checks the submitter, the scene and the status.
    when: contract => !!contract.refusedMoveId || isRefusedForm(contract),
  },
  {
    type: 'addAgreement',
    name: '添加补充协议',
    marks: ['mk_contract_tenant_tjbcxy'],
    icon: 'file-plus',
    sort: 4,
    when: canGoOn,
  },
  // These lead to tabs of the detail.
  { type: 'billInfo', name: '租客账单', marks: tabMarks.bill, icon: 'receipt-text', sort: 7 },
  { type: 'userInfo', name: '租客信息', marks: tabMarks.tenent, icon: 'user-round', sort: 8 },
  {
    type: 'property',
    name: '物业交割',
    icon: 'clipboard-check',
    sort: 9,
    when: contract => contract.modelType !== ContractModel.framework,
  },
]

/**
 * Takes the shared table alone, so extend, openDevices, the entries for faces and the test of
 * `isDelete` play no part here.
 */
export const getTenantContractPermissions = (
  contract: TenantContractState,
  marks: HeldMarks,
): OperationItem<TenantContractOperation>[] => buildMenu(entries, contract, marks)

/**
 * Kept apart from the shared table so that the list menu doesn't offer them.
 */
const ofDetail: typeof entries = [
  {
    type: 'extend',
    name: '合同延期',
    marks: ['mk_contract_tenant_htyq'],
    icon: 'calendar-plus',
    sort: 7,
    // Tighter than renew, which a framework contract keeps under another name.
    when: contract => canGoOn(contract) && contract.modelType !== ContractModel.framework,
  },
  {
    type: 'openDevices',
    name: '智能设备开户',
    marks: ['mk_contract_tenant_znsbkh'],
    icon: 'plug-zap',
    sort: 8,
    // It is for the days before somebody moves in, also where the record doesn't say whether anything is left to open.
    when: contract =>
      isFree(contract) &&
      (contract.smartDeviceOpenButtonShow ?? Number(contract.status === TenantStatus.movingIn)) === 1,
  },
]

/** Where faces are verified, that comes before the signature, and the right to remind of it also invites to sign. */
const ofFaces = entries
  .filter(({ type }) => type === 'signature')
  .flatMap((signature): typeof entries => [
    {
      ...signature,
      type: 'faceReminder',
      name: '提醒人脸验证',
      marks: ['mk_contract_tenant_zkht_txrlyz'],
      icon: 'scan-face',
      // The assertion holds because the signature entry defines `when`; removing it there would
      // make this throw. An `authFlag` that is missing matches neither of the two variants.
      when: contract => signature.when!(contract) && contract.authFlag === 0,
    },
    {
      ...signature,
      marks: ['mk_contract_tenant_zkht_txrlyz'],
      // The type stays `signature` and only the mark and the condition differ, so somebody who
      // holds both marks can get two entries of one type. `detailOperations` drops the second.
      when: contract => signature.when!(contract) && contract.authFlag === 1,
    },
  ])

/** The detail has tabs and an approval bar for these. */
const ofMenuOnly = ['billInfo', 'userInfo', 'property', ...approvalEntries.map(({ type }) => type)]

/** A framework contract has no devices, and its quit stands: all that is left to do then is to settle it. */
const neverOfFramework = ['retreatUpdate', 'returnLease', 'withdraw', 'openDevices', 'faceReminder']

/** The operations in the footer of a contract's detail. */
export function detailOperations(
  contract: TenantContractState,
  marks: HeldMarks,
  edition: { checksFaces?: boolean; hidesRenewal?: boolean } = {},
): OperationItem<TenantContractOperation>[] {
  // Comes before everything else, since the status alone doesn't tell: a deleted contract may
  // still be void, which would offer delete again.
  if (contract.isDelete === 1) return []
  // A condition that doesn't hold leaves false or undefined in this list, which is harmless
  // because no type equals either.
  const hidden = [
    ...ofMenuOnly,
    ...(contract.modelType === ContractModel.framework ? neverOfFramework : []),
    edition.hidesRenewal && 'renew',
    isRefusedForm(contract) && 'resubmit',
  ]
  // The shared entries come first, so they win where a type occurs twice. Sorting has to follow
  // the mapping, which moves addAgreement from 4 to 9, behind changeHouse 5, sublease 6, extend 7
  // and openDevices 8. It works on the new array that the mapping made.
  return buildMenu([...entries, ...ofDetail, ...(edition.checksFaces ? ofFaces : [])], contract, marks)
    .filter(({ type }, index, all) => !hidden.includes(type) && all.findIndex(other => other.type === type) === index)
    .map(item => (item.type === 'addAgreement' ? { ...item, sort: 9 } : item))
    .sort((one, other) => one.sort - other.sort)
}
