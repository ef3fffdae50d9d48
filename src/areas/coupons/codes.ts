import { toneColor, type CodeOf, type StateLooks } from '@/core/codes'

/** `discountType`: the fees that a coupon is for. */
export const CouponKind = { all: 1, rent: 2, energy: 3, service: 4, parking: 5 } as const
export type CouponKind = CodeOf<typeof CouponKind>

/** `discountMethod`; `discountValue` holds a hundred times the yuan, the tenths or the hours. */
export const CouponMethod = { amount: 1, rate: 2, hours: 3 } as const
export type CouponMethod = CodeOf<typeof CouponMethod>

/** `overlayUseLimit` */
export const Stacking = { alone: 1, withOthers: 9 } as const
export type Stacking = CodeOf<typeof Stacking>

/** `timeLimitType` */
export const Validity = { fixedPeriod: 1, afterReceipt: 2 } as const

/** As `disableType`: it lies on another bill of the same plan. */
export const ON_ANOTHER_BILL = 2

export const CouponStatus = { waiting: 1, enabled: 2, invalid: 3 } as const
export type CouponStatus = CodeOf<typeof CouponStatus>
export const couponStates: StateLooks<CouponStatus> = {
  [CouponStatus.waiting]: { text: '待启用', tone: 'due' },
  [CouponStatus.enabled]: { text: '已启用', tone: 'let' },
  [CouponStatus.invalid]: { text: '无效', tone: 'off' },
}

export const ReceiptStatus = { unused: 1, used: 2, expired: 3, invalid: 4 } as const
export type ReceiptStatus = CodeOf<typeof ReceiptStatus>
export const receiptStates: StateLooks<ReceiptStatus> = {
  [ReceiptStatus.unused]: { text: '未使用', tone: 'info' },
  [ReceiptStatus.used]: { text: '已使用', tone: 'let' },
  [ReceiptStatus.expired]: { text: '已过期', tone: 'due' },
  [ReceiptStatus.invalid]: { text: '无效', tone: 'off' },
}

/** The counts over a list; `values` are in the order of the states. */
export const stateCounts = (states: StateLooks<number>, values: (number | string)[]) =>
  Object.values(states).map(({ text, tone }, index) => ({
    key: index + 1,
    name: text,
    color: toneColor(tone),
    value: values[index],
  }))

/** `couponType` and `couponChannelType` */
export const PUBLIC_COUPON = 1
export const privacyNames: Readonly<Record<number, string>> = { [PUBLIC_COUPON]: '公开券', 2: '私密券' }
export const channelNames: Readonly<Record<number, string>> = { 1: '房源引流券', 2: '营销活动券' }

export const sceneName = (houseType: number) => ['整租', '合租'][houseType - 1] ?? '独栋'
