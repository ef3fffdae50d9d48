/*
 * Decides which operations staff are offered on an owner's contract, from its state, its approval
 * and the marks they hold. Entries pair a label, marks and a place with a `when` rule on the
 * contract, and `buildMenu` turns them into the items shown. The house's menu first works out
 * whether the contract is past its end, since renewed contracts depend on it. The detail starts
 * from that same menu, adds operations of its own, drops what it shows elsewhere, and sorts the
 * whole again.
 */
import { getDayStartTimestamp } from '@/core/date'
import type { HeldMarks } from '@/core/marks'
import { canSignQuit } from './ownerQuit'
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
import { AuditScene, AuditStatus } from '@/areas/approvals/codes'
import { HouseScope, OwnerMode, OwnerStage, OwnerStatus } from '../codes'
import { Confirmation, ContractMedium, type QuitSync } from '@/areas/tenantContracts/codes'

/**
 * Nearly all of it may be missing, and a missing value simply fails the comparisons: without
 * `contractMedium`, for instance, `invited` is not offered.
 */
export interface OwnerContractState extends Audited {
  auditBizScene?: number
  contractStatus?: number
  status?: number
  houseId?: string
  houseScopeType?: number
  ownerContractMode?: number
  contractMedium?: number
  isSyncTenant?: number
  isSendEcontract?: number
  breakIsSyncTenant?: QuitSync
  breakIsSign?: number
  /** JSON text. */
  signDecision?: string
  ownerEndTime?: number
  /** 1: may be quit while its approval runs. */
  auditingAllowBreak?: number
}

export type OwnerContractOperation =
  | ApprovalOperation
  | 'associated'
  | 'change'
  | 'invited'
  | 'signature'
  | 'renew'
  | 'retreat'
  | 'voided'
  | 'reset'
  | 'retreatUpdate'
  | 'delete'
  | 'addAgreement'
  | 'retreatInvited'
  | 'retreatSignature'
  | 'returnLease'
  | 'billInfo'
  | 'userInfo'
  | 'property'
  | 'resubmit'

/**
 * `isPastEnd` is worked out once, in `getOwnerContractPermissions`, so that the rules need neither
 * a day nor the clock.
 */
interface DatedContract extends OwnerContractState {
  isPastEnd: boolean
}

/**
 * No approval is running: either nothing holds the contract or its approval was refused. Rules
 * that ask for `isFree` alone shut out the refused ones.
 */
const isAtRest = (contract: DatedContract) => isFree(contract) || isRefused(contract)
const isCurrent = (contract: OwnerContractState) =>
  isOneOf(contract.status, OwnerStatus.inForce, OwnerStatus.endsSoon, OwnerStatus.expired)
/**
 * Renewed contracts are not among these; `canQuit` lets them in by a condition of their own.
 */
const isOpen = (contract: OwnerContractState) => contract.status === OwnerStatus.toSign || isCurrent(contract)
/** Its day and reason stand in the quit's own record. */
export const hasBeenQuit = ({ status }: OwnerContractState): boolean =>
  isOneOf(status, OwnerStatus.quit, OwnerStatus.breached)
/** A contract's own view may tell its state alone. */
const stageOf = (contract: OwnerContractState) =>
  contract.contractStatus ?? (hasBeenQuit(contract) ? OwnerStage.quit : undefined)
/**
 * A renewed contract can be quit only once its own term is over: with today at 1000, an end at
 * 2000 refuses it and an end at 999 allows it.
 */
const canQuit = (contract: DatedContract) =>
  isOpen(contract) || (contract.status === OwnerStatus.renewed && contract.isPastEnd)
/**
 * A confirmation already given must stay in this list, because `retreatSignature` asks for exactly
 * that value and for this check as well. Without it that entry would never appear.
 */
const awaitsQuitConfirmation = (contract: DatedContract) =>
  isOneOf(contract.breakIsSyncTenant, Confirmation.awaited, Confirmation.given) && canSignQuit(contract)

/**
 * Entries without `marks` are offered to everybody, as the bills, the owner and the handover are.
 * Lower `sort` numbers come first, and equal ones keep the order of this list, so moving an entry
 * can change the menu.
 */
const entries: readonly MenuEntry<DatedContract, OwnerContractOperation>[] = [
  {
    type: 'associated',
    name: '关联房源',
    marks: ['mk_contract_owner_glfy'],
    icon: 'link',
    sort: 1,
    // Only a contract for one house can lack its house in this way.
    when: contract => isAtRest(contract) && !contract.houseId && contract.houseScopeType === HouseScope.oneHouse,
  },
  {
    type: 'change',
    name: '变更',
    marks: ['mk_contract_owner_bg'],
    icon: 'file-pen',
    sort: 99,
    // A contract that shares the income has no fixed rent; the detail offers it `switchSplit`
    // instead.
    when: contract => isFree(contract) && isCurrent(contract) && contract.ownerContractMode !== OwnerMode.sharedRent,
  },
  {
    type: 'invited',
    name: '邀请确认',
    marks: ['mk_contract_owner_yqqr'],
    icon: 'mail-check',
    sort: 98,
    // A running approval doesn't hide this, only a refused one does. A missing `isSyncTenant`
    // counts as not yet confirmed. After a quit, `retreatInvited` takes over under the same label.
    when: contract =>
      !isRefused(contract) &&
      contract.isSyncTenant !== Confirmation.given &&
      contract.contractMedium === ContractMedium.paper &&
      !hasBeenQuit(contract) &&
      !isOneOf(contract.status, OwnerStatus.void, OwnerStatus.renewed, OwnerStatus.extended),
  },
  {
    type: 'signature',
    // Once the electronic contract has been sent, the same operation reads as a reminder.
    name: contract => (contract.isSendEcontract === 1 ? '提醒签字' : '邀请签字'),
    marks: ['mk_contract_owner_yqqz'],
    icon: 'signature',
    sort: 3,
    when: contract => isFree(contract) && contract.status === OwnerStatus.toSign,
  },
  {
    type: 'renew',
    name: '续签',
    marks: ['mk_contract_owner_xq'],
    icon: 'repeat',
    sort: 1,
    when: contract => isFree(contract) && isOpen(contract),
  },
  {
    type: 'retreat',
    name: '退租',
    marks: ['mk_contract_owner_tz'],
    icon: 'log-out',
    sort: 2,
    // During an approval the quit needs `auditingAllowBreak` to be exactly 1, and the contract
    // must still be in a state that can be quit.
    when: contract =>
      canQuit(contract) && (isAtRest(contract) || (isUnderApproval(contract) && contract.auditingAllowBreak === 1)),
  },
  {
    type: 'voided',
    name: '作废',
    marks: ['mk_contract_owner_zf'],
    icon: 'ban',
    sort: 98,
    // The two branches differ on purpose of state: a free contract must be open or already quit,
    // while a refused one may be in any state but void or renewed, an extended one included.
    when: contract =>
      isFree(contract)
        ? isOpen(contract) || hasBeenQuit(contract)
        : isRefused(contract) && !isOneOf(contract.status, OwnerStatus.void, OwnerStatus.renewed),
  },
  {
    type: 'reset',
    name: '重置',
    marks: ['mk_contract_owner_cz'],
    icon: 'rotate-ccw',
    sort: 97,
    // Before signing, the medium doesn't matter. Afterwards it must be paper or electronic, so a
    // contract that names none can't be reset.
    when: contract =>
      isFree(contract) &&
      (contract.status === OwnerStatus.toSign ||
        (isCurrent(contract) && isOneOf(contract.contractMedium, ContractMedium.paper, ContractMedium.electronic))),
  },
  {
    type: 'retreatUpdate',
    name: '修改退租信息',
    marks: ['mk_contract_owner_xgtzxx'],
    icon: 'square-pen',
    sort: 4,
    // Both halves are needed: only a passed approval of the quit itself closes its data to
    // changes, while one passed for another scene leaves them open.
    when: contract =>
      isFree(contract) &&
      hasBeenQuit(contract) &&
      !(contract.auditStatus === AuditStatus.passed && contract.auditBizScene === AuditScene.ownerQuit),
  },
  {
    type: 'delete',
    name: '删除',
    marks: ['mk_contract_owner_sc'],
    icon: 'trash-2',
    sort: 99,
    // A void contract that was refused can be deleted by its submitter alone.
    when: contract =>
      contract.status === OwnerStatus.void && (isFree(contract) || (isRefused(contract) && isSubmitter(contract))),
  },
  ...approvalEntries,
  {
    type: 'resubmit',
    name: '重新提交',
    icon: 'rotate-cw',
    sort: 0,
    when: contract =>
      isRefused(contract) &&
      isSubmitter(contract) &&
      !isOneOf(contract.status, OwnerStatus.void, OwnerStatus.renewed, OwnerStatus.extended),
  },
  {
    type: 'addAgreement',
    name: '添加补充协议',
    marks: ['mk_contract_owner_tjbcxy'],
    icon: 'file-plus',
    sort: 4,
    // Approval plays no part here. The detail is stricter and asks for a free contract that is
    // current.
    when: contract => contract.status !== OwnerStatus.renewed || contract.isPastEnd,
  },
  {
    type: 'retreatInvited',
    name: '邀请确认',
    marks: ['mk_contract_owner_yqtzqr'],
    icon: 'mail-check',
    sort: 98,
    when: awaitsQuitConfirmation,
  },
  {
    type: 'retreatSignature',
    name: '邀请签字',
    marks: ['mk_contract_owner_yqtzqr'],
    icon: 'signature',
    sort: 3,
    // The confirmation has to come before the signature. Once it is given, this entry and
    // `retreatInvited` can both be offered.
    when: contract => contract.breakIsSyncTenant === Confirmation.given && awaitsQuitConfirmation(contract),
  },
  {
    type: 'returnLease',
    name: '退租还原',
    marks: ['mk_contract_owner_tzhy'],
    icon: 'archive-restore',
    sort: 18,
    // `stageOf` prefers `contractStatus` and falls back on `status` only where that is absent. A
    // refused approval doesn't stand in the way, a running one does.
    when: contract => !isUnderApproval(contract) && stageOf(contract) === OwnerStage.quit,
  },
  { type: 'billInfo', name: '业主账单', icon: 'receipt-text', sort: 5 },
  { type: 'userInfo', name: '业主信息', icon: 'user-round', sort: 6 },
  { type: 'property', name: '物业交割', icon: 'clipboard-check', sort: 7 },
]

/** `today` is the local midnight that the contract's end is held against. */
export function getOwnerContractPermissions(
  contract: OwnerContractState,
  marks: HeldMarks,
  today = getDayStartTimestamp(),
): OperationItem<OwnerContractOperation>[] {
  // The comparison is strict, so a contract whose end equals `today` isn't over yet. One without
  // an end never counts as past it.
  const isPastEnd = contract.ownerEndTime !== undefined && today > contract.ownerEndTime
  // The flag goes into a copy, and the caller's contract stays as it was.
  return buildMenu(entries, { ...contract, isPastEnd }, marks)
}

export type DetailOperation = 'addBill' | 'resetBills' | 'switchSplit'

/**
 * These rules use no `isPastEnd`, so `detailOperations` can pass the contract as it came.
 */
const ofDetail: readonly MenuEntry<OwnerContractState & { isOpenAllocation?: number }, DetailOperation>[] = [
  {
    type: 'addBill',
    name: '添加账单',
    icon: 'receipt-text',
    sort: 5,
    when: contract => isFree(contract) && contract.status !== OwnerStatus.void,
  },
  {
    type: 'resetBills',
    name: '重置账单',
    marks: ['mk_contract_owner_cz'],
    icon: 'list-restart',
    sort: 96,
    // Shares its mark with `reset`, so whoever may reset the contract may reset its bills, but
    // only after signing and with a fixed rent.
    when: contract => isFree(contract) && isCurrent(contract) && contract.ownerContractMode !== OwnerMode.sharedRent,
  },
  {
    type: 'switchSplit',
    name: contract => (contract.isOpenAllocation ? '关闭分账' : '开启分账'),
    marks: ['mk_contract_owner_bg'],
    icon: 'split',
    sort: 6,
    // The counterpart of `resetBills` for shared income, offered before signing too.
    when: contract => isFree(contract) && isOpen(contract) && contract.ownerContractMode === OwnerMode.sharedRent,
  },
]

/** In the detail, a refused contract is ended by whoever submitted it. */
const mayEnd = (contract: OwnerContractState, type: string): boolean =>
  !isRefused(contract) ||
  !isOneOf(type, 'retreat', 'voided') ||
  (isSubmitter(contract) && (type === 'voided' || isCurrent(contract)))

/** The detail has tabs where the house's menu has links, and leaves the approval to its own bar. What destroys stands last. */
export function detailOperations(
  contract: OwnerContractState,
  marks: HeldMarks,
): OperationItem<OwnerContractOperation | DetailOperation>[] {
  // Typed as plain strings so that `includes` accepts any operation. The approval types are read
  // from `approvalEntries`, and one added there is left out here as well.
  const elsewhere: string[] = [
    'billInfo',
    'userInfo',
    'property',
    'resubmit',
    ...approvalEntries.map(({ type }) => type),
  ]
  // Each menu comes in its own order, so the joined list is sorted again, after `detailSorts` has
  // replaced some of the numbers.
  return [...getOwnerContractPermissions(contract, marks), ...buildMenu(ofDetail, contract, marks)]
    .filter(
      ({ type }) =>
        !elsewhere.includes(type) &&
        mayEnd(contract, type) &&
        (type !== 'addAgreement' || (isFree(contract) && isCurrent(contract))),
    )
    .map(item => ({ ...item, sort: detailSorts[item.type] ?? item.sort }))
    .sort((one, other) => one.sort - other.sort)
}

/**
 * Places that differ in the detail. `signature` moves from 3 to 0, ahead of `renew` at 1, and
 * `change` comes forward from 99 to 4, leaving `voided` at 98 and `delete` at 99 behind it. The
 * lookup uses `??` because 0 is a real place here, which `||` would discard.
 */
const detailSorts: Partial<Record<string, number>> = { signature: 0, change: 4, addAgreement: 7, invited: 8 }
