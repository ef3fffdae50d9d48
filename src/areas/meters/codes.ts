import type { CodeOf } from '@/core/codes'

/** A water meter's `meterType`. */
export const WaterKind = { cold: 1, hot: 2, reclaimed: 3 } as const
export type WaterKind = CodeOf<typeof WaterKind>

export const waterKindNames: Record<WaterKind, string> = {
  [WaterKind.cold]: '冷水表',
  [WaterKind.hot]: '热水表',
  [WaterKind.reclaimed]: '中水表',
}

/** What each kind is billed as. */
export const waterSubjects: Record<WaterKind, string> = {
  [WaterKind.cold]: '水费',
  [WaterKind.hot]: '热水费',
  [WaterKind.reclaimed]: '中水费',
}

export const PaymentMode = { prepaid: 1, postpaid: 2, free: 3 } as const
export type PaymentMode = CodeOf<typeof PaymentMode>

export const paymentModeNames: Record<PaymentMode, string> = {
  [PaymentMode.prepaid]: '预付费',
  [PaymentMode.postpaid]: '后付费',
  [PaymentMode.free]: '不计费',
}

export type MeterKind = 'electric' | 'water'

/** An electric meter's `meterType`. */
export const MeterRole = { main: 1, sub: 2, outdoorUnit: 3 } as const
export type MeterRole = CodeOf<typeof MeterRole>

/** A Lumio meter's `type`, as far as it matters here; there are others. */
export const MeterModel = { bluetooth: 201, wifi: 202, wired: 206, collector: 299, water: 301 } as const
export type MeterModel = CodeOf<typeof MeterModel>

/** `priceMode`: one price, or one for each time of day. */
export const PriceMode = { flat: 0, multiRate: 1 } as const
export type PriceMode = CodeOf<typeof PriceMode>

/** `billingMethod`: what is read off a meter. */
export const BillingMethod = { balance: 1, counter: 2, money: 3 } as const
export type BillingMethod = CodeOf<typeof BillingMethod>

/** `pubAllocationMode`: how the rooms share what their public area uses. */
export const AllocationMode = { none: 0, byMainMeter: 2, separately: 3 } as const
export type AllocationMode = CodeOf<typeof AllocationMode>

export const allocationModeNames: Record<number, string> = {
  [AllocationMode.separately]: '独立分摊',
  [AllocationMode.byMainMeter]: '总表分摊',
  [AllocationMode.none]: '不分摊',
}

export const kindWords = {
  electric: { what: '电', unit: '度' },
  water: { what: '水', unit: '吨' },
} as const

export const meterRoleNames: Record<number, string> = {
  [MeterRole.main]: '主表',
  [MeterRole.sub]: '子表',
  [MeterRole.outdoorUnit]: '空调外机表',
}

/** The `status` of a meter that is out of order. */
export const FAULTY = -1

export const OperationResult = { running: 1, done: 2, failed: 3 } as const
export type OperationResult = CodeOf<typeof OperationResult>

/** What the log of changes notes. */
export const MeterChange = { unitPrice: 1, overdraft: 2, balance: 6 } as const
export type MeterChange = CodeOf<typeof MeterChange>
/** What the log of orders to a meter notes, and how each ended. */
export const MeterOrder = {
  read: 2,
  powerOn: 3,
  powerOff: 4,
  clear: 6,
  overdraft: 7,
  paymentMode: 8,
  sync: 11,
} as const
export type MeterOrder = CodeOf<typeof MeterOrder>
export const OrderState = { failed: 0, done: 1, running: 2 } as const
export type OrderState = CodeOf<typeof OrderState>

export const ChargeType = { money: 1, quantity: 2 } as const
export type ChargeType = CodeOf<typeof ChargeType>
export const RechargeStatus = { awaited: 1, done: 2, revoked: 4 } as const
export type RechargeStatus = CodeOf<typeof RechargeStatus>

/** `bizType` of a meter's bill: who bears it. */
export const Bearer = { company: 1, tenant: 2, owner: 3, occupant: 4 } as const
export type Bearer = CodeOf<typeof Bearer>

export const bearerOptions = (companyName: string) => [
  { id: Bearer.tenant, name: '租客' },
  { id: Bearer.owner, name: '业主' },
  { id: Bearer.company, name: companyName },
  { id: Bearer.occupant, name: '入住' },
]

/** By `paymentAccountType`. */
export const accountTypeNames: Record<number, string> = { 1: '银联', 2: '支付宝', 3: '微信' }

/** The `arrearsStatus` that asks for the meters in arrears. */
export const IN_ARREARS = 2

/** `defaultType`: who is billed for a meter at present. */
export const UsualPayer = { tenant: 1, occupant: 2 } as const
export type UsualPayer = CodeOf<typeof UsualPayer>
