/*
 * Decides how a coupon's state is shown and which operations its menu offers. Both start from the
 * coupon's own status together with that of its approval, and `buildMenu` gets the entries along
 * with the marks that the person holds.
 */
import { auditStates, AuditStatus } from '@/areas/approvals/codes'
import { stateLook } from '@/core/codes'
import type { HeldMarks } from '@/core/marks'
import { buildMenu, type MenuEntry } from '@/core/menu'
import { couponStates, CouponStatus } from '../codes'

export type CouponOperation = 'enable' | 'share' | 'void' | 'delete'
type Standing = { status: CouponStatus; auditStatus?: number }

/**
 * A missing or zero `auditStatus` counts as approved, so a coupon without an approval can be
 * enabled and shared.
 */
const isApproved = ({ auditStatus }: Standing) => !auditStatus || auditStatus === AuditStatus.passed

/** Until it is approved, its approval says more than that it waits. */
export const couponLook = (coupon: Standing & { isDelete?: number }) =>
  isApproved(coupon) || coupon.status === CouponStatus.invalid
    ? stateLook(couponStates, coupon.status, coupon.isDelete ? '已删除' : undefined)
    : stateLook(auditStates, coupon.auditStatus)

const entries: readonly MenuEntry<Standing, CouponOperation>[] = [
  {
    type: 'enable',
    name: '启用',
    icon: 'circle-play',
    sort: 1,
    marks: ['mk_extension_coupon_qy'],
    when: coupon => isApproved(coupon) && coupon.status === CouponStatus.waiting,
  },
  {
    type: 'share',
    name: '分享',
    icon: 'share-2',
    sort: 2,
    marks: ['mk_extension_coupon_fx'],
    when: coupon => isApproved(coupon) && coupon.status === CouponStatus.enabled,
  },
  {
    type: 'void',
    name: '置为无效',
    icon: 'ban',
    sort: 3,
    marks: ['mk_extension_coupon_zwwx'],
    // Approval isn't asked for here: a refused coupon can still be voided, which in turn opens the
    // way to deleting it.
    when: ({ status }) => status !== CouponStatus.invalid,
  },
  {
    type: 'delete',
    name: '删除',
    icon: 'trash-2',
    sort: 4,
    marks: ['mk_extension_coupon_sc'],
    when: ({ status }) => status === CouponStatus.invalid,
  },
]

/**
 * While an approval is running the menu is empty, whatever the status.
 */
export const couponOperations = (coupon: Standing, marks: HeldMarks) =>
  coupon.auditStatus === AuditStatus.running ? [] : buildMenu(entries, coupon, marks)
