/*
 * Decides what a user is offered on a lead or an enquiry. For a lead, kind and status pick a list,
 * `clueMark` names the mark that each operation needs in the lead's pool, and operations whose
 * mark isn't held are dropped; the rest get icon, name and position. Enquiries use one table that
 * holds mark and look together. An operation without a mark in a pool is thus not offered there,
 * whatever the user holds.
 */
import type { IconName } from '@/core/icons'
import type { HeldMarks, Mark } from '@/core/marks'
import type { OperationItem } from '@/core/menu'
import { EnquiryStatus, Pool, poolNames, type ClueKind, type ClueStatus, type EnquiryKind } from '../codes'

/**
 * A new one needs an entry in `looks`, and one in `suffixes` unless `clueMark` gets a case for it.
 * Its place in `offered` has to be remembered: the compiler doesn't ask for it.
 */
export type ClueOperation =
  | 'remind'
  | 'edit'
  | 'take'
  | 'assign'
  | 'close'
  | 'reserve'
  | 'sign'
  | 'release'
  | 'share'
  | 'void'
  | 'reactivate'
  | 'delete'
/**
 * Viewing and adding are rights over a pool, not over one lead, so they stay out of the lists of
 * operations.
 */
type Right = ClueOperation | 'view' | 'add'

/**
 * Tenants' leads and online enquiries share these two marks, as they open the same two forms.
 */
const RESERVE = 'mk_contract_reserve_tjyd'
const SIGN = 'mk_contract_tenant_tjdfyht'

/**
 * Holds just the rights whose marks follow the pattern in the default case of `clueMark`; the
 * others are spelt out in its cases.
 */
const suffixes = {
  remind: 'tjtx',
  edit: 'bj',
  assign: 'zp',
  close: 'gb',
  share: 'gxzy',
  void: 'zf',
  reactivate: 'cxjh',
  delete: 'sc',
  add: 'tjzy',
} as const

/** Each pool has its own marks; none where the pool doesn't know the operation. */
export function clueMark(kind: ClueKind, pool: Pool, right: Right): Mark | undefined {
  const [isRenter, isPublic] = [kind === 'renter', pool === Pool.public]
  switch (right) {
    case 'view':
      // Owners have no marks of their own for viewing, so both kinds go by the tenants'.
      return isPublic ? 'mk_source_tenant_gk_ck' : 'mk_source_tenant_ck'
    case 'reserve':
      return isRenter ? RESERVE : undefined
    case 'sign':
      return isRenter ? SIGN : 'mk_contract_owner_tjht'
    case 'take':
      // Only a lead in the public pool can be taken, and only one in the private pool released;
      // undefined rules out the other way round.
      if (!isPublic) return undefined
      return isRenter ? 'mk_source_tenant_gk_qd' : 'mk_source_owner_gp_zrsp'
    case 'release':
      if (isPublic) return undefined
      return isRenter ? 'mk_source_tenant_zwgk' : 'mk_source_owner_zrgp'
    default:
      // Voiding an owner's lead in the public pool joins `owner_gp` and `zf` to
      // `mk_source_owner_gp_zf`.
      return isRenter
        ? `mk_source_${isPublic ? 'tenant_gk' : 'tenant'}_${suffixes[right]}`
        : `mk_source_${isPublic ? 'owner_gp' : 'owner'}_${suffixes[right]}`
  }
}

export function hasRight(kind: ClueKind, pool: Pool, right: Right, marks: HeldMarks): boolean {
  const mark = clueMark(kind, pool, right)
  return !!mark && marks.has(mark)
}

/** One right lets assign several at once, in either pool. */
export const mayAssignSeveral = (marks: HeldMarks): boolean => hasRight('renter', Pool.private, 'assign', marks)

/**
 * Keeps the order of `Pool`; an empty list means that the user has the right in neither pool.
 */
export const poolsWith = (kind: ClueKind, right: 'view' | 'add', marks: HeldMarks): Pool[] =>
  Object.values(Pool).filter(pool => hasRight(kind, pool, right, marks))

/**
 * The order here is the order in which they are offered. `take` and `release` may stand in one
 * list, because the lead's pool leaves a mark for just one of them.
 */
const offered: Record<ClueKind, Record<'open' | 'closed' | 'void', ClueOperation[]>> = {
  renter: {
    open: ['remind', 'edit', 'take', 'assign', 'close', 'reserve', 'sign', 'release', 'share', 'void'],
    closed: ['void', 'delete'],
    void: ['reactivate', 'delete'],
  },
  owner: {
    open: ['remind', 'edit', 'assign', 'close', 'release', 'take', 'share', 'sign', 'void'],
    closed: ['reactivate', 'delete', 'void'],
    void: ['reactivate', 'delete'],
  },
}

/**
 * The third text is for owners' leads where the wording differs; without it they get the common
 * name.
 */
const looks: Record<ClueOperation, [icon: IconName, name: string, forOwners?: string]> = {
  remind: ['bell', '添加提醒'],
  edit: ['pencil', '编辑'],
  take: ['hand', '抢单', '转入私盘'],
  assign: ['user-round-check', '指派'],
  close: ['circle-x', '关闭'],
  reserve: ['calendar-check', '预定'],
  sign: ['file-pen-line', '签约'],
  release: ['users-round', '转入公客', '转入公盘'],
  share: ['share-2', '共享'],
  void: ['ban', '作废'],
  reactivate: ['rotate-ccw', '激活', '重新激活'],
  delete: ['trash-2', '删除'],
}

export function clueOperations(
  kind: ClueKind,
  { status, clueType }: { status: ClueStatus; clueType: Pool },
  marks: HeldMarks,
): OperationItem<ClueOperation>[] {
  // Statuses 2 and 3 are offered the same. `Partial` makes the lookup possibly undefined, so the
  // compiler insists on the fallback below.
  const stages: Partial<Record<number, 'open' | 'closed' | 'void'>> = { 1: 'open', 2: 'closed', 3: 'closed', 4: 'void' }
  const stage = stages[status]
  // Nothing is offered in a state that only a newer gateway knows.
  return (stage ? offered[kind][stage] : [])
    .filter(type => hasRight(kind, clueType, type, marks))
    .map((type, sort) => {
      // Numbered after the filter, so `sort` has no gaps: with the marks for `edit` and `share`
      // alone, they get 0 and 1.
      const [icon, name, forOwners = name] = looks[type]
      return { type, icon, sort, name: kind === 'owner' ? forOwners : name }
    })
}

export type EnquiryOperation = 'assign' | 'toPublic' | 'toPrivate' | 'reserve' | 'sign' | 'cancel'

/**
 * Operation, name, icon and mark. The pools are read by number: 1 is the private one, 2 the public
 * one.
 */
const enquiryEntries: Record<EnquiryKind, [EnquiryOperation, string, IconName, Mark][]> = {
  online: [
    ['assign', '指派', 'user-round-check', 'mk_source_tenant_xsyy_zp'],
    ['toPublic', `转入${poolNames.renter[2]}`, 'users-round', 'mk_source_tenant_xsyy_zwgk'],
    ['toPrivate', `转入${poolNames.renter[1]}`, 'user-round', 'mk_source_tenant_xsyy_zwsk'],
    ['reserve', '预定', 'calendar-check', RESERVE],
    ['sign', '签约', 'file-pen-line', SIGN],
    ['cancel', '取消', 'circle-x', 'mk_source_tenant_xsyy_qx'],
  ],
  // Delegations have no marks of their own: those of the leads that they become hold.
  delegate: [
    ['assign', '指派', 'user-round-check', 'mk_source_owner_zp'],
    ['toPublic', `转入${poolNames.owner[2]}`, 'users-round', 'mk_source_owner_gp_tjzy'],
    ['toPrivate', `转入${poolNames.owner[1]}`, 'user-round', 'mk_source_owner_tjzy'],
    ['cancel', '取消', 'circle-x', 'mk_source_owner_gb'],
  ],
}

/**
 * While pending, an enquiry offers everything whose mark is held; once handled, just `assign`; in
 * another status nothing.
 */
export const enquiryOperations = (
  kind: EnquiryKind,
  { status }: { status: EnquiryStatus },
  marks: HeldMarks,
): OperationItem<EnquiryOperation>[] =>
  enquiryEntries[kind]
    .filter(
      ([type, , , mark]) =>
        marks.has(mark) &&
        (status === EnquiryStatus.pending || (status === EnquiryStatus.handled && type === 'assign')),
    )
    .map(([type, name, icon], sort) => ({ type, name, icon, sort }))
