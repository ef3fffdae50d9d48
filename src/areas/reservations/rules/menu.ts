/*
 * Decides which operations a reservation offers, from its status, its audit and the marks that the
 * user holds. Small predicates on `BookingState` feed the `when` of a table of entries, from which
 * `buildMenu` makes the menu. The bar of the detail reuses those entries in an order of its own,
 * adds `append` and replaces the conditions of `associated` and `signature`; other changes to a
 * shared entry reach both. `orderRefusal` stands apart: it hides nothing, but returns the text
 * that speaks against an operation.
 */
import type { HeldMarks } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry, type OperationItem } from '@/core/menu'
import {
  approvalEntries,
  isFree,
  isRefused,
  isSubmitter,
  type ApprovalOperation,
  type Audited,
} from '@/areas/approvals/rules/audit'
import { AuditStatus } from '@/areas/approvals/codes'
import { BookStatus, PaySignOrder } from '../codes'

/**
 * A missing flag isn't the same as 0: without `isSign`, `canSign` still holds, while
 * `awaitsSignature` and `orderRefusal` ask for exactly 0.
 */
export interface BookingState extends Audited {
  bookStatus?: number
  houseId?: string
  isSign?: number
  isSendEcontract?: number
  isCancelSign?: number
  paySignDecision?: number
}

export type BookingOperation =
  | ApprovalOperation
  | 'tenantCollection'
  | 'collection'
  | 'invalid'
  | 'edit'
  | 'collectionCode'
  | 'signature'
  | 'retreat'
  | 'checkIn'
  | 'changeHouse'
  | 'signing'
  | 'reduction'
  | 'delete'
  | 'associated'
  | 'cancel'
  | 'billInfo'
  | 'append'
  | 'resubmit'

const isUnpaid = (booking: BookingState) => booking.bookStatus === BookStatus.unpaid
const isAwaited = (booking: BookingState) => booking.bookStatus === BookStatus.awaited
const isReady = (booking: BookingState) => isAwaited(booking) && isFree(booking)
/**
 * Wider than `isReady`: after a refusal the reservation can still be edited, given up or voided,
 * but not moved into. While approval runs, neither holds.
 */
const isLeft = (booking: BookingState) => isAwaited(booking) && (isFree(booking) || isRefused(booking))
const canChange = (booking: BookingState) =>
  isUnpaid(booking) || isLeft(booking) || booking.bookStatus === BookStatus.cancelled
/**
 * Only a rejected audit bars signing here. A withdrawn one passes, which the bar relies on and the
 * menu narrows further.
 */
const canSign = (booking: BookingState) =>
  booking.isSign !== 1 &&
  (isOneOf(booking.bookStatus, BookStatus.unpaid, BookStatus.movedIn) ||
    (isAwaited(booking) && booking.auditStatus !== AuditStatus.rejected))
/** The link to sign with is out and waits for its answer. */
const awaitsSignature = (booking: BookingState) =>
  booking.isSign === 0 && booking.isSendEcontract === 1 && booking.isCancelSign === 0

/**
 * `sort` sets the order, not the place in this table; on a tie, as between `signature` and
 * `associated`, the tests expect the table's order. Entries without `marks` don't depend on the
 * user's marks.
 */
const entries: readonly MenuEntry<BookingState, BookingOperation>[] = [
  {
    type: 'tenantCollection',
    name: '邀请租客支付',
    marks: ['mk_contract_reserve_yqzkzf'],
    icon: 'hand-coins',
    sort: 2,
    when: isUnpaid,
  },
  { type: 'collection', name: '线下收款', marks: ['mk_finance_bill_sk'], icon: 'banknote', sort: 3, when: isUnpaid },
  { type: 'invalid', name: '置为无效', marks: ['mk_contract_reserve_zf'], icon: 'ban', sort: 96, when: canChange },
  {
    type: 'edit',
    name: '编辑预定信息',
    marks: ['mk_contract_reserve_xgydxx'],
    icon: 'square-pen',
    sort: 5,
    when: canChange,
  },
  { type: 'collectionCode', name: '收款码', icon: 'qr-code', sort: 12, when: isUnpaid },
  {
    type: 'signature',
    name: booking => (isInvitedToSign(booking) ? '提醒签字' : '邀请签字'),
    marks: ['mk_contract_reserve_yqqz'],
    icon: 'signature',
    sort: 1,
    // `isRefused` covers withdrawn audits as well: status 2 with audit status 6 and `isSign` 0
    // passes `canSign` but gets no signature in the menu.
    when: booking => canSign(booking) && !(isAwaited(booking) && isRefused(booking)),
  },
  { type: 'retreat', name: '退定', marks: ['mk_contract_reserve_td'], icon: 'log-out', sort: 95, when: isLeft },
  { type: 'checkIn', name: '办理入住', marks: ['mk_house_chec_in_blrz'], icon: 'key-round', sort: 3, when: isReady },
  {
    type: 'changeHouse',
    name: '变更房源',
    marks: ['mk_contract_reserve_bgydfy'],
    icon: 'arrow-left-right',
    sort: 6,
    // Without a house there is nothing to change from; `associated` is offered then, so the two
    // never appear together.
    when: booking => isReady(booking) && !!booking.houseId,
  },
  { type: 'signing', name: '签约', marks: ['mk_contract_tenant_tjdfyht'], icon: 'file-pen', sort: 4, when: isReady },
  {
    type: 'reduction',
    name: '还原定金',
    marks: ['mk_contract_reserve_hydj'],
    icon: 'archive-restore',
    sort: 7,
    when: booking => booking.bookStatus === BookStatus.cancelled,
  },
  {
    type: 'delete',
    name: '删除',
    marks: ['mk_contract_reserve_sc'],
    icon: 'trash-2',
    sort: 99,
    when: booking => isOneOf(booking.bookStatus, BookStatus.void, BookStatus.lapsed),
  },
  {
    type: 'associated',
    name: '关联房源',
    marks: ['mk_contract_reserve_glfy'],
    icon: 'link',
    sort: 1,
    when: booking => !booking.houseId,
  },
  {
    type: 'cancel',
    name: '取消签字',
    marks: ['mk_contract_reserve_qxqz'],
    icon: 'file-x',
    sort: 98,
    when: booking => isFree(booking) && isInvitedToSign(booking),
  },
  ...approvalEntries,
  {
    type: 'resubmit',
    name: '重新提交',
    icon: 'rotate-cw',
    sort: 0,
    // Where its payment was refused as well, it is unpaid again.
    when: booking => (isUnpaid(booking) || isAwaited(booking)) && isRefused(booking) && isSubmitter(booking),
  },
  { type: 'billInfo', name: '预定账单', icon: 'receipt-text', sort: 99 },
]

export const getBookingPermissions = (booking: BookingState, marks: HeldMarks): OperationItem<BookingOperation>[] =>
  buildMenu(entries, booking, marks)

/**
 * Kept out of `entries` so that the menu doesn't show it. Its `sort` of 0 has no effect, as the
 * bar puts its own position there.
 */
const append: MenuEntry<BookingState, BookingOperation> = {
  type: 'append',
  name: '追加定金',
  marks: ['mk_contract_reserve_zjdj'],
  icon: 'circle-plus',
  sort: 0,
  when: booking => isFree(booking) && (isUnpaid(booking) || isAwaited(booking)),
}

/**
 * The position becomes the `sort`, from 0 for `passedOk` to 19 for `invalid`. Each type listed
 * must be found in `entries` or be `append`, or its bar entry would have nothing but a `sort`.
 * `billInfo` isn't listed and so stays in the menu only.
 */
const barOrder: BookingOperation[] = [
  ...(['passedOk', 'turnDown', 'urge', 'undo', 'resubmit', 'tenantCollection', 'signature', 'collection'] as const),
  ...(['checkIn', 'signing', 'reduction', 'delete', 'edit', 'changeHouse', 'associated', 'retreat'] as const),
  ...(['collectionCode', 'cancel', 'append', 'invalid'] as const),
]
/** Nothing is changed about a deposit whose approval runs or was refused, nor before the reservation is confirmed. */
const associated = {
  // Without a house, an unpaid reservation passes through `!isAwaited`, an awaited one only
  // through `isReady`.
  when: (booking: BookingState) =>
    !booking.houseId && booking.bookStatus !== BookStatus.unconfirmed && (isReady(booking) || !isAwaited(booking)),
}
/**
 * Later spreads win: first the shared entry, then the bar's own `when`, last the position.
 * Spreading `false` adds nothing.
 */
const barEntries = barOrder.map((type, sort) => ({
  ...[...entries, append].find(entry => entry.type === type)!,
  ...(type === 'associated' && associated),
  // Whoever has withdrawn a deposit's approval can still have the reservation signed from here.
  ...(type === 'signature' && { when: canSign }),
  sort,
}))

/** The bar of its detail, the most important first. */
export const reservationOperations = (booking: BookingState, marks: HeldMarks): OperationItem<BookingOperation>[] =>
  buildMenu(barEntries, booking, marks)

/** What the company's order of paying and signing has against an operation; empty when nothing. */
export function orderRefusal(operation: BookingOperation, booking: BookingState): string {
  const mustSign = booking.paySignDecision === PaySignOrder.signFirst && booking.isSign === 0
  if (operation === 'tenantCollection' && mustSign) return '租客未签署预定协议，不可邀请支付'
  // Once the signature is cancelled, money may be taken offline although signing comes first;
  // inviting the tenant to pay stays refused. With `isSign` 0 and `isCancelSign` 1, `collection`
  // gives an empty text and `tenantCollection` its refusal.
  if (operation === 'collection' && mustSign && booking.isCancelSign === 0) return '租客未签署预定协议，不可收款'
  // Holds only while unpaid, so the invitation to sign is free again as soon as the status moves
  // on.
  const mustPay = booking.paySignDecision === PaySignOrder.payFirst && isUnpaid(booking)
  return operation === 'signature' && mustPay ? '租客未支付定金，不可邀请签字' : ''
}

/**
 * The entries above call this inside arrow functions, which run after the module has loaded;
 * handing it over directly as a `when` would read it before it is set.
 */
export const isInvitedToSign = (booking: BookingState): boolean =>
  awaitsSignature(booking) && booking.bookStatus !== BookStatus.movedIn
