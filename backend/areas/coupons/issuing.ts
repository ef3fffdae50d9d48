// The coupons that a company gives out, and how they come into tenants' hands.
import { AuditScene } from '@/areas/approvals/codes'
import { CouponStatus, Validity } from '@/areas/coupons/codes'
import { kindText, rulesOfUse, validityText, valueText } from '@/areas/coupons/rules/texts'
import { pick } from '@/core/copy'
import { isValidPhone } from '@/core/phone'
import { today } from '../../clock'
import { fail } from '../../context'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { submitForApproval } from '../approvals/actions'
import { defineScene } from '../approvals/scenes'
import { outsidePage } from '../outside/pages'
import { grantCoupon } from './actions'
import type { CouponIssue } from './model'

const couponScene = defineScene(AuditScene.coupon)

export function submitCoupon(store: Store, issue: CouponIssue, by: Employee): void {
  const lines = [`名称：${issue.name}`, `优惠：${valueText(issue)} ${kindText(issue)}`]
  submitForApproval(store, couponScene, { by, bizId: issue.id, lines })
}

/** What a copy of a coupon has from its issue. */
const copied = [
  ...(['tenantId', 'name', 'discountType', 'discountMethod', 'discountValue', 'overlayUseLimit'] as const),
  ...(['timeLimitType', 'effectiveDays', 'beginTime', 'endTime', 'ruleConfig', 'houseIds'] as const),
]

export const handOut = (store: Store, issue: CouponIssue, phone: string) =>
  grantCoupon(store, { ...pick(issue, copied), couponId: issue.id, phone })

export const claimPage = outsidePage<{ id: string }>('coupon', (store, { id }) => {
  const issue = store.couponIssues.get(id)!
  const isOver =
    issue.status !== CouponStatus.enabled ||
    (issue.timeLimitType === Validity.fixedPeriod && issue.endTime! < today(store))
  return {
    title: issue.name,
    facts: [
      ['优惠', `${valueText(issue)} ${kindText(issue)}`],
      ['有效期', validityText(issue)],
    ],
    paragraphs: rulesOfUse(issue, false),
    fields: [{ name: 'phone', label: '手机号', required: true }],
    isReusable: true,
    closed: isOver ? '该优惠券已失效' : undefined,
    actions: {
      claim: {
        label: '立即领取',
        run({ phone = '' }) {
          if (!isValidPhone(phone)) fail('请输入正确的手机号')
          if (store.heldCoupons.by('phone', phone).some(held => held.couponId === id)) fail('您已领取过该优惠券')
          handOut(store, issue, phone)
          return '领取成功，支付账单时即可使用'
        },
      },
    },
  }
})
