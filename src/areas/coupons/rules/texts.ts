/*
 * Puts a coupon's terms into Chinese sentences: its kind, value and validity, the rules for its
 * use and the reasons why a bill can't take it. Rules of use and reasons both go through
 * `ruleTexts`, so a condition reads the same whether it is announced or has failed. Terms that
 * aren't set are left out.
 */
import { formatDay, formatPeriod } from '@/core/date'
import { formatMoney, type Fen } from '@/core/money'
import type { Coupon, CouponRule, OfferedCoupon } from '../api'
import { CouponKind, CouponMethod, ON_ANOTHER_BILL, Stacking, Validity } from '../codes'

const kindNames: Partial<Record<number, string>> = {
  [CouponKind.all]: '全费用券',
  [CouponKind.rent]: '租金券',
  [CouponKind.energy]: '能耗券',
  [CouponKind.parking]: '停车券',
}
/**
 * The order matters: `named` finds a name by its code, counted from 1.
 */
const periodNames = ['“一月一付”', '“二月一付”', '“三月一付”', '“半年一付”', '“一年一付”', '“一次付清”']
const tenantNames = ['“新签租客”', '“续签租客”']
const NOT_WHEN_SHARED = '此券暂不支持轻托管/分账模式'
const HOUSES_ONLY = '仅限指定房源可用'

// An approval may be told only some of a coupon's terms. Nothing is said of the others.

export const kindText = ({ discountType }: Partial<Coupon>) =>
  discountType ? (kindNames[discountType] ?? '服务券') : ''
export const stackingText = ({ overlayUseLimit }: Partial<Coupon>) =>
  overlayUseLimit ? (overlayUseLimit === Stacking.alone ? '仅可单独使用' : '可与其它优惠叠加') : ''

/**
 * The stored value is a hundredfold. A rate of 850 gives 8.5折 and 200 hours-units give 2小时, while
 * whole yuan amounts lose their `.00`. A value of 0 still gets a text; only a missing one gives
 * none.
 */
export function valueText({ discountMethod, discountValue }: Partial<Coupon>): string {
  if (!discountMethod || discountValue === undefined) return ''
  if (discountMethod === CouponMethod.amount) return formatMoney(discountValue, { symbol: true }).replace(/\.00$/, '')
  return `${discountValue / 100}${discountMethod === CouponMethod.hours ? '小时' : '折'}`
}

/**
 * Without a number of days, or with 0, it falls back to the period, even for a coupon that counts
 * from its receipt.
 */
export const validityText = ({ timeLimitType, beginTime, endTime, effectiveDays }: Coupon): string =>
  timeLimitType === Validity.fixedPeriod || !effectiveDays
    ? formatPeriod(beginTime, endTime)
    : `领取后${effectiveDays}天内有效`

/**
 * Zero counts as set, unlike in a plain truth test, so a minimum rent of 0 still gets its
 * sentence.
 */
const isSet = <Value>(value: Value | '' | null | undefined): value is Value => (value ?? '') !== ''
const yuan = (fen: Fen | '' | undefined) => (isSet(fen) ? formatMoney(fen, { plain: true }) : '-')
const day = (time: number | undefined) => formatDay(time) || '-'
/**
 * Code 3 in `periodNames` gives “三月一付”. Codes beyond the list are skipped, and with none left the
 * result is an empty string, which drops the whole sentence in `ruleTexts`.
 */
const named = (names: string[], codes: number[] = []) => codes.flatMap(code => names[code - 1] ?? []).join('、')

function ruleTexts(rule: CouponRule): string[] {
  const {
    useTime,
    stayOverDays,
    payOverAmount,
    signTimeRange,
    rentalFeeRange,
    validPeriod,
    validDays,
    togetherUse,
    signDays,
  } = rule
  const periods = named(periodNames, rule.payPeriod?.periodList)
  const tenants = named(tenantNames, rule.signType?.typeList)
  const channels = rule.dealChannel?.flatMap(({ name }) => name || []).join('、')
  // Conditions that aren't set leave `false`, `undefined`, an empty string or 0 in the list, and
  // the filter at the end takes them out. One rule may yield several sentences, in this fixed
  // order.
  return [
    rule.houseDisable && HOUSES_ONLY,
    useTime && `领取后${useTime.type === 1 ? '当月可开始使用' : '次月可开始使用'}；`,
    isSet(stayOverDays?.overDays) && `入住满${stayOverDays.overDays}天的租客可用；`,
    isSet(payOverAmount?.amount) && `单次支付金额满${yuan(payOverAmount.amount)}元的租客可用；`,
    signTimeRange?.beginTime &&
      `签约日期在${day(signTimeRange.beginTime)} - ${day(signTimeRange.endTime)}期间的租客可用；`,
    isSet(rentalFeeRange?.amountMin) &&
      `单月租金在${yuan(rentalFeeRange.amountMin)}-${yuan(rentalFeeRange.amountMax)}区间的租客可用；`,
    validPeriod?.beginTime && `${day(validPeriod.beginTime)}-${day(validPeriod.endTime)}内可用；`,
    validDays?.effectiveDate && `领取后${validDays.effectiveDays}天内有效：${day(validDays.effectiveDate)}前可用；`,
    periods && `使用${periods}的支付方式的租客可用；`,
    tenants && `${tenants}的租客可用；`,
    togetherUse && `此券${togetherUse.isTogetherUse ? '支持' : '不支持'}同住人使用；`,
    isSet(signDays?.days) && `合约满${signDays.days}天的租客可用；`,
    channels && `成交渠道为${channels}的租客可用；`,
    rule.discountType && '可优惠费用科目不匹配，无法使用；',
  ].filter((text): text is string => typeof text === 'string' && text !== '')
}

/** `isShared`: the house's income is shared with its owner. */
export const unavailableReasons = ({ hitRuleConfig = [], disableType }: OfferedCoupon, isShared: boolean): string[] => [
  ...hitRuleConfig.flatMap(ruleTexts),
  ...(isShared ? [`${NOT_WHEN_SHARED}；`] : []),
  ...(disableType === ON_ANOTHER_BILL ? ['已被其他账单选中'] : []),
]

export function rulesOfUse(coupon: Coupon, isShared: boolean): string[] {
  const rules = coupon.ruleConfig ?? []
  // If no rule speaks of sharing with a flatmate, one is added that says it isn't supported.
  const unsaid = rules.some(rule => rule.togetherUse) ? [] : [{ togetherUse: { isTogetherUse: 0 } }]
  // The set keeps the first of equal sentences, so a rule with `houseDisable` doesn't repeat the
  // line that opens the list.
  return [
    ...new Set([HOUSES_ONLY, ...[...rules, ...unsaid].flatMap(ruleTexts)]),
    stackingText(coupon),
    '同一类型优惠券不可同时使用',
    ...(isShared ? [NOT_WHEN_SHARED] : []),
    '此券由公寓方发放，与平台无关，优惠券最终解释权归公寓方所有',
  ].filter(Boolean)
}
