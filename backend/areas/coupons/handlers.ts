import {
  countCoupons,
  countReceipts,
  couponAuditView,
  enableCoupon,
  getCouponShareLink,
  listCouponHouses,
  listCouponProjects,
  listCoupons,
  listReceipts,
  removeCoupon,
  resubmitCoupon,
  viewCoupon,
  voidCoupon,
  type CouponListQuery,
  type CouponReceipt,
  type IssuedCoupon,
} from '@/areas/coupons/api'
import { CouponStatus, ReceiptStatus } from '@/areas/coupons/codes'
import { couponOperations, type CouponOperation } from '@/areas/coupons/rules/operations'
import type { Fen } from '@/core/money'
import { requireRight, withRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { flag, is, isWithinDays, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { auditOf, auditStatusOf, wasRefused } from '../approvals/state'
import { addressOf, communityOf, isLettable } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { phoneFor } from '../people/phones'
import { claimPage, submitCoupon } from './issuing'
import type { CouponIssue } from './model'
import { receiptStatus } from './offer'

const roomsOf = (store: Store, { tenantId, houseIds }: CouponIssue) =>
  store.houses.rooms
    .by('tenant', tenantId)
    .filter(room => isLettable(room) && (!houseIds || houseIds.includes(room.id)))

function toView({ store, me }: Context, issue: CouponIssue): IssuedCoupon {
  const homes = [...new Set(roomsOf(store, issue).map(({ home }) => home))]
  const cities = new Map(homes.map(home => communityOf(store, home)).map(({ cityId, cityName }) => [cityId, cityName]))
  const creater = staffOf(store, issue.createrId)
  return {
    ...issue,
    ...auditOf(store, me, issue.id),
    isDelete: flag(issue.isDeleted),
    createrName: creater.name,
    createrPhone: creater.phone,
    sceneList: [...new Set(homes.map(({ houseType }) => houseType))].sort(),
    cityList: Array.from(cities, ([id, name]) => ({ id, name })),
  }
}

/** The criteria that both lists share. */
const isOfKind = (store: Store, query: CouponListQuery, issue: CouponIssue) =>
  (['couponType', 'couponChannelType', 'discountType', 'discountMethod'] as const).every(key =>
    is(query[key], issue[key]),
  ) &&
  issue.name.includes(query.fuzzyKeyword ?? '') &&
  (!query.deptScopeId || roomsOf(store, issue).some(({ home }) => home.deptId === query.deptScopeId))

const issuesOf = ({ store, me }: Context, query: CouponListQuery) =>
  newestFirst(store.couponIssues.by('tenant', me.enterprise.tenantId)).filter(
    issue =>
      !issue.isDeleted &&
      is(query.id, issue.id) &&
      is(query.status, issue.status) &&
      isOfKind(store, query, issue) &&
      isWithinDays(issue.createTime, query.createTimeBegin, query.createTimeEnd),
  )

interface Receipt extends CouponReceipt {
  usageTime?: number
  usedMoney?: Fen
}

function receiptsOf({ store, me }: Context, query: CouponListQuery): Receipt[] {
  const receipts = store.heldCoupons.all().flatMap(({ phone, billId, use, ...held }) => {
    const issue = store.couponIssues.get(held.couponId)
    if (issue?.tenantId !== me.enterprise.tenantId || !is(query.couponId, issue.id) || !isOfKind(store, query, issue))
      return []
    if (!isWithinDays(issue.createTime, query.couponCreateTimeBegin, query.couponCreateTimeEnd)) return []
    const status = receiptStatus(store, { ...held, phone, billId })
    const usage = status === ReceiptStatus.used ? { bizId: billId, usageTime: use?.time, usedMoney: use?.money } : {}
    return { ...held, ...usage, status, userPhone: phoneFor(me, 'tenant', phone), createTime: held.receivedAt }
  })
  const { usageTimeBegin: from, usageTimeEnd: to } = query
  return newestFirst(receipts).filter(
    ({ status, createTime, usageTime }) =>
      is(query.status, status) &&
      isWithinDays(createTime, query.createTimeBegin, query.createTimeEnd) &&
      isWithinDays(usageTime, from, to),
  )
}

/** Whoever takes part in a coupon's approval may read it too. */
function findIssue(context: Context, id: string): CouponIssue {
  const issue = ownRecord(context, context.store.couponIssues.get(id), '优惠券不存在')
  if (!auditStatusOf(context.store, id)) requireRight(context, 'mk_extension_coupon_ck')
  return issue
}

function findFor(context: Context, id: string, operation: CouponOperation): CouponIssue {
  const issue = findIssue(context, id)
  const offered = couponOperations({ ...issue, auditStatus: auditStatusOf(context.store, id) }, context.me.marks)
  return !issue.isDeleted && offered.some(({ type }) => type === operation)
    ? issue
    : fail('优惠券状态已变更或暂无权限，请刷新后重试')
}

const countOf = (rows: { status: number }[], status: number) => rows.filter(row => row.status === status).length

export const issueHandlers = [
  ...withRight('mk_extension_coupon_ck', [
    answer(listCoupons, (query, context) =>
      page(
        issuesOf(context, query).map(issue => toView(context, issue)),
        query,
      ),
    ),
    answer(countCoupons, (query, context) => {
      const issues = issuesOf(context, query)
      return {
        beActivatedQuantity: countOf(issues, CouponStatus.waiting),
        activatedQuantity: countOf(issues, CouponStatus.enabled),
        invalidQuantity: countOf(issues, CouponStatus.invalid),
      }
    }),
  ]),
  ...withRight(
    ['mk_extension_coupon_ck', 'mk_extension_couponsymx_ck'],
    [
      answer(listReceipts, (query, context) => page(receiptsOf(context, query), query)),
      answer(countReceipts, (query, context) => {
        const receipts = receiptsOf(context, query)
        return {
          nonUsedQuantity: countOf(receipts, ReceiptStatus.unused),
          usedQuantity: countOf(receipts, ReceiptStatus.used),
          expiredQuantity: countOf(receipts, ReceiptStatus.expired),
          invalidQuantity: countOf(receipts, ReceiptStatus.invalid),
          incurredMarketingMoney: receipts.reduce((sum, { usedMoney = 0 }) => sum + usedMoney, 0),
        }
      }),
    ],
  ),
  ...[viewCoupon, couponAuditView].map(view =>
    answer(view, ({ id }, context) => toView(context, findIssue(context, id))),
  ),
  answer(listCouponHouses, (query, context) => {
    const rooms = roomsOf(context.store, findIssue(context, query.couponId)).filter(({ home }) =>
      is(query.houseType, home.houseType),
    )
    return page(
      rooms.map(room => ({ id: room.id, name: addressOf(context.store, room) })),
      query,
    )
  }),
  answer(listCouponProjects, ({ couponId }, context) => {
    const { projects, roomTypes } = context.store.houses
    const rooms = roomsOf(context.store, findIssue(context, couponId))
    return projects
      .all()
      .filter(({ id }) => rooms.some(({ home }) => home.projectId === id))
      .map(({ id, name }) => ({
        id,
        name,
        roomTypeNameList: roomTypes
          .by('project', id)
          .filter(type => rooms.some(room => room.roomTypeId === type.id))
          .map(type => type.name),
      }))
  }),
  answer(enableCoupon, ({ id }, context) => void (findFor(context, id, 'enable').status = CouponStatus.enabled)),
  answer(voidCoupon, ({ id }, context) => void (findFor(context, id, 'void').status = CouponStatus.invalid)),
  answer(removeCoupon, ({ id }, context) => void (findFor(context, id, 'delete').isDeleted = true)),
  answer(resubmitCoupon, ({ id }, context) => {
    const { store, me } = context
    const issue = findIssue(context, id)
    const approval = store.approvals.by('record', id).at(-1)
    const mayResubmit = wasRefused(approval) && approval.submitterId === me.employee.empId
    if (!mayResubmit || issue.status !== CouponStatus.waiting) fail('该优惠券不可重新提交')
    submitCoupon(store, issue, me.employee)
  }),
  answer(getCouponShareLink, ({ id }, context) =>
    claimPage.link(context.store, { id: findFor(context, id, 'share').id }),
  ),
]
