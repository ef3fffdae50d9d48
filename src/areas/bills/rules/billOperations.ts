/*
 * Decides what can be done with a bill, and in which order it is offered. Small checks of its
 * state feed both the `when` conditions of the menu entries and `restrictionOf`. `billOperations`
 * turns away deleted bills, then asks for a restriction, and only then picks a list of entries by
 * the bill's status; `buildMenu` narrows that list to the marks held and the conditions met.
 * `approvalViewOperations` builds a shorter menu from the same entries. Nothing is kept between
 * calls.
 */
import { AuditScene, AuditStatus } from '@/areas/approvals/codes'
import {
  approvalEntries,
  isRefused,
  isSubmitter,
  isUnderApproval,
  type ApprovalOperation,
} from '@/areas/approvals/rules/audit'
import { ContractModel } from '@/areas/tenantContracts/codes'
import type { IconName } from '@/core/icons'
import type { HeldMarks, Mark } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry, type OperationItem } from '@/core/menu'
import type { BillRecord } from '../api/bills'
import { BillKind, BillParty, BillScene, BillStatus, Composition } from '../codes'
import { directionWord } from './amounts'
import { canBeUrged } from './parties'

export type BillOperation =
  | 'handle'
  | 'apply'
  | 'payCode'
  | 'dun'
  | 'edit'
  | 'resubmit'
  | 'badDebt'
  | 'void'
  | 'waive'
  | 'split'
  | 'relateHouse'
  | 'relateTenant'
  | 'relateOwner'
  | 'recover'
  | 'delete'
  | 'receipt'
  | 'combine'
  | 'lock'
  | 'application'
  | 'share'

/**
 * Only three fields are required, so the checks must cope with the others missing: a bill without
 * `isLock`, for one, counts as unlocked.
 */
export type Bill = Pick<BillRecord, 'billStatus' | 'notOccurredMoney' | 'bizType'> & Partial<BillRecord>
type Entry = MenuEntry<Bill, BillOperation>

/** The bill of a contract over several rooms is no statement, whatever it says. */
export const compositionOf = ({
  modelType,
  constituteType,
}: Pick<Partial<BillRecord>, 'modelType' | 'constituteType'>) =>
  modelType === ContractModel.severalHouses ? Composition.severalRooms : constituteType

/** A tenant's bill over several rooms, which the contract lists. */
export const isOverRooms = ({
  bizType,
  ...bill
}: Pick<Partial<BillRecord>, 'bizType' | 'modelType' | 'constituteType'>) =>
  bizType === BillParty.tenant && isOneOf(compositionOf(bill), Composition.statement, Composition.severalRooms)

/** How a bill's approval stands, as other records hold it. A bill that doesn't name the approval may still tell its state. */
export const auditOf = ({ billBizInfo: info, auditStatus }: Pick<Bill, 'billBizInfo' | 'auditStatus'>) => ({
  ...info,
  auditStatus: info?.bizAuditStatus ?? auditStatus ?? AuditStatus.none,
})
const isRefusedAs = (bill: Bill, scene: AuditScene) =>
  isRefused(auditOf(bill)) && bill.billBizInfo?.auditBizScene === scene
/**
 * An `isDelete` of 2 restricts the bill like a running payment, while 1 leaves it no operations at
 * all.
 */
const isBusy = (bill: Bill) => bill.isDelete === 2 || isOneOf(bill.sceneStatus, BillScene.underWay, BillScene.busy)
/** A payment or an approval of it is under way. */
export const isHeld = (bill: Bill): boolean => isBusy(bill) || isUnderApproval(auditOf(bill))
/** The application for payment that a bill waits for, where no other approval holds it. */
export function applicationOf(bill: Bill): string | undefined {
  // An approval that doesn't name its scene is taken for a payment application. Without any
  // approval info the id is undefined, even for a held bill.
  const { billBizId, auditBizScene = AuditScene.paymentApply } = bill.billBizInfo ?? {}
  return isHeld(bill) && auditBizScene === AuditScene.paymentApply ? billBizId : undefined
}
const isOpen = (bill: Bill) => bill.billStatus === BillStatus.unsettled
/**
 * Zero falls on this side, so an open bill is either to receive or to pay, never both. 收款 and 付款
 * can therefore share the type `handle` and the sort 1.
 */
const toReceive = (bill: Bill) => isOpen(bill) && bill.notOccurredMoney >= 0
const toPay = (bill: Bill) => isOpen(bill) && bill.notOccurredMoney < 0
/**
 * Leaves out bad debts and bills that are void already.
 */
const canBeVoided = (bill: Bill) => isOpen(bill) || bill.billStatus === BillStatus.settled

const entry = (
  type: BillOperation,
  name: Entry['name'],
  icon: IconName,
  sort: number,
  marks: Mark | Mark[],
  when?: Entry['when'],
): Entry => ({
  type,
  name,
  icon,
  sort,
  marks: [marks].flat(),
  when,
})

/** Also asked for where bills are urged by the dozen, and where a bill's labels change. */
export const billMarks = { dun: 'mk_finance_bill_cszd', edit: 'mk_finance_bill_bjzd' } as const

const collect = entry('handle', '收款', 'hand-coins', 1, 'mk_finance_bill_sk', toReceive)
/**
 * Holding one of the two marks is enough: whoever may only apply for a payment sees the entry too.
 */
const pay = entry('handle', '付款', 'banknote', 1, ['mk_finance_bill_fk', 'mk_finance_bill_sqfk'], toPay)
const payCode = entry('payCode', '收款码', 'qr-code', 8, 'mk_finance_bill_scskewm', toReceive)
const dun = entry('dun', '催收', 'bell', 6, billMarks.dun, bill => toReceive(bill) && canBeUrged(bill.bizType))
const edit = entry('edit', '编辑', 'pencil', 3, billMarks.edit, isOpen)
const voiding = entry('void', '作废账单', 'ban', 5, 'mk_finance_bill_zf', canBeVoided)
const lock = entry('lock', '锁定', 'lock', 12, 'mk_finance_bill_lock', bill => bill.isLock !== 1)
const share: Entry = {
  type: 'share',
  name: '分享',
  icon: 'share-2',
  sort: 13,
  // The amount matters only while the bill is open: a settled bill of -100 can be shared, an open
  // one can't.
  when: bill => canBeUrged(bill.bizType) && canBeVoided(bill) && !toPay(bill),
}
const relations = [
  entry('relateHouse', '关联房源', 'link', 6, 'mk_finance_bill_glfy', bill => bill.isAllowHouseRelation === 1),
  entry('relateTenant', '关联租客', 'link', 7, 'mk_finance_bill_glzk', bill => bill.isAllowRCRelation === 1),
  entry('relateOwner', '关联业主', 'link', 8, 'mk_finance_bill_glyz', bill => bill.isAllowOCRelation === 1),
]

/**
 * Several entries share a sort, and their order here then decides: 催收 comes before 账单拆分, both at
 * 6. Moving an entry can thus change the menu.
 */
const usual: Entry[] = [
  pay,
  collect,
  payCode,
  dun,
  edit,
  entry('badDebt', '标记坏账', 'triangle-alert', 9, 'mk_finance_bill_bjhz', isOpen),
  entry('receipt', '开收据', 'file-check', 5, 'mk_finance_bill_ksj'),
  voiding,
  entry('waive', bill => `免${directionWord(bill.notOccurredMoney)}`, 'badge-minus', 8, 'mk_finance_bill_msf', isOpen),
  entry(
    'split',
    '账单拆分',
    'split',
    6,
    'mk_finance_bill_cfzd',
    bill => isOpen(bill) && !isOneOf(bill.billType, BillKind.earnest, BillKind.finalSettlement),
  ),
  ...relations,
  entry(
    'recover',
    '账单复原',
    'rotate-ccw',
    10,
    'mk_finance_bill_zdfy',
    bill => bill.billStatus === BillStatus.badDebt,
  ),
  entry(
    'combine',
    '账单合并',
    'merge',
    11,
    'mk_finance_bill_zdhb',
    bill => isOpen(bill) && !bill.occurredMoney && isOneOf(bill.bizType, BillParty.tenant, BillParty.owner),
  ),
  lock,
  share,
]

/**
 * Voiding loses its condition here, and its sort of 7 puts it after resubmitting at 6. Only the
 * submitter may hand the entry in again.
 */
const ofRefusedEntry: Entry[] = [
  { ...voiding, sort: 7, when: undefined },
  entry('resubmit', '重新提交账单', 'refresh-cw', 6, billMarks.edit, bill => isSubmitter(auditOf(bill))),
  lock,
]

/**
 * Recovering a void bill asks for another mark than recovering a bad debt in `usual`.
 */
const ofVoid: Entry[] = [
  entry('recover', '账单复原', 'rotate-ccw', 0, 'mk_finance_bill_fy'),
  entry('delete', '删除', 'trash-2', 1, 'mk_finance_bill_sc'),
]

/**
 * 锁定 and 解锁 have opposite conditions on `isLock`, so just one of them can show. This keeps a
 * locked bill from being stuck.
 */
const ofRestricted: Entry[] = [
  lock,
  entry('lock', '解锁', 'lock-open', 12, 'mk_finance_bill_unlock', bill => bill.isLock === 1),
  entry(
    'application',
    '查看付款申请单',
    'file-search',
    1,
    'mk_payment_apply_ck',
    bill => bill.sceneStatus === BillScene.underWay,
  ),
]

/**
 * Chosen to fit around the lock entry at 12: the decisions come before it, urging and undoing
 * after.
 */
const approvalSorts: Record<ApprovalOperation, number> = { passedOk: 10, turnDown: 11, urge: 14, undo: 15 }

export interface Viewing {
  /** Where the detail was opened from. */
  goType?: string
  /** The approval lets the viewer edit. */
  isEditable?: boolean
}

/** Why no more can be done with a bill than to lock, unlock or decide about it; undefined where it can. */
export function restrictionOf(bill: Bill, { goType }: Viewing = {}): string | undefined {
  // A contract over several rooms comes out as `severalRooms`, so its bills stay operable from a
  // house even if they are marked as a statement.
  const isOverHouses = isOneOf(compositionOf(bill), Composition.statement, Composition.gathered)
  // The order sets which reason is given: a bill that is locked and also being paid reports the
  // lock, since that is what the user has to undo first.
  const restrictions: [boolean, string][] = [
    [bill.isLock === 1, '账单已锁定，请先解锁'],
    [isBusy(bill), '账单正在付款中，不可操作'],
    [bill.contractIsAllowHanlder === 0, '合同尚未审批通过，账单不可操作'],
    [isUnderApproval(auditOf(bill)), '账单正在审批中，不可操作'],
    [isRefusedAs(bill, AuditScene.paymentApply), '付款申请未通过审批，账单不可操作'],
    [goType === 'house' && isOverHouses, '该账单包含多个房源，请从合同中操作'],
  ]
  return restrictions.find(([holds]) => holds)?.[1]
}

/** The entry of a bill was refused; it can be handed in again until the bill is void. */
export const canEnterAgain = ({ billStatus }: Bill, { bizScene }: { bizScene?: number }): boolean =>
  bizScene === AuditScene.billEntry && billStatus !== BillStatus.void

/**
 * Stricter than the 催收 entry: an amount of zero is refused. The refused entry needs its own check,
 * because `restrictionOf` stops only for a refused payment application.
 */
export const isUrgeable = (bill: Bill): boolean =>
  isOpen(bill) &&
  canBeUrged(bill.bizType) &&
  bill.notOccurredMoney > 0 &&
  !restrictionOf(bill) &&
  !isRefusedAs(bill, AuditScene.billEntry)

/** What can be done with a bill on its detail. */
export function billOperations(
  bill: Bill,
  marks: HeldMarks,
  viewing: Viewing = {},
): OperationItem<BillOperation | ApprovalOperation>[] {
  // Has to come before the restrictions, or a deleted bill that is locked would still offer 解锁.
  if (bill.isDelete === 1) return []
  if (restrictionOf(bill, viewing)) {
    // The approval itself grants this edit, so neither the viewer's marks nor the bill's status is
    // asked.
    const editing = viewing.isEditable ? [{ ...edit, marks: undefined, when: undefined }] : []
    // These entries are judged by the approval, not by the bill, so they need a menu of their own
    // and sorts that fit the other one.
    const deciding = buildMenu(approvalEntries, auditOf(bill), marks).map(item => ({
      ...item,
      sort: approvalSorts[item.type],
    }))
    // Joining two menus loses their common order. Sorted again, an approver who may edit sees 编辑
    // (3), 审批通过 (10), 审批驳回 (11), 锁定 (12).
    return [...buildMenu([...ofRestricted, ...editing], bill, marks), ...deciding].sort(
      (one, other) => one.sort - other.sort,
    )
  }
  // Reached only without a restriction, so a void bill that is locked must be unlocked before it
  // can be recovered or deleted.
  if (bill.billStatus === BillStatus.void) return buildMenu(ofVoid, bill, marks)
  return buildMenu(isRefusedAs(bill, AuditScene.billEntry) ? ofRefusedEntry : usual, bill, marks)
}

/**
 * The position in this list replaces each sort, so 付款 gets 1 and 申请付款 gets 2. Applying is an entry
 * of its own here, which is why 付款 keeps only the mark to pay.
 */
const besideApproval: Entry[] = [
  collect,
  { ...pay, marks: ['mk_finance_bill_fk'] as const },
  entry('apply', '申请付款', 'file-pen-line', 1, 'mk_finance_bill_sqfk', toPay),
  edit,
  { ...voiding, name: '作废' },
  payCode,
  { ...dun, when: (bill: Bill) => bill.notOccurredMoney > 0 && dun.when!(bill) },
  ...relations,
].map((item, sort) => ({ ...item, sort }))

/** The few operations of the approval's view, for a bill that no approval governs any more. */
export const approvalViewOperations = (bill: Bill, marks: HeldMarks): OperationItem<BillOperation>[] =>
  bill.billBizInfo || bill.isDelete || restrictionOf(bill) ? [] : buildMenu(besideApproval, bill, marks)
