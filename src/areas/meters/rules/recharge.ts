import { Brand } from '@/areas/devices/rules/brands'
import type { Yuan } from '@/core/money'
import type { MeterDetail } from '../api/detail'
import { ChargeType, kindWords, RechargeStatus, type MeterKind } from '../codes'
import { meterCan } from './abilities'
import { isSetBlePowerLumio } from './bluetooth'
import { isOnPlatform } from './operations'

/** Booked or on its way, and not taken back as far as is known. */
export const isStanding = ({ status }: { status?: number }): boolean =>
  status === undefined || status === RechargeStatus.awaited || status === RechargeStatus.done

/** It counts its balance down itself, so it has to hear of a recharge. */
export const hearsRecharges = (kind: MeterKind, meter: MeterDetail): boolean =>
  kind === 'water' ? meter.brand === Brand.lumio : isSetBlePowerLumio(meter)

/** Its vendor keeps the price, so money can't be turned into a quantity. */
export const takesMoneyOnly = (kind: MeterKind, meter: MeterDetail): boolean =>
  kind === 'water'
    ? meter.brand === Brand.tuoqiang
    : meter.brand === Brand.painuo || (meter.brand === Brand.tuoqiang && !isOnPlatform(meter))

/** How much a balance still buys at the meter's one price, with its extra fees; undefined where that isn't known. */
export function quantityLeft({ unitPrice, extraFeeSettingList }: MeterDetail, balance: Yuan): number | undefined {
  if (unitPrice === undefined) return undefined
  const price = extraFeeSettingList.reduce((sum, fee) => sum + (fee.unitPrice ?? 0), unitPrice)
  return price > 0 && balance > 0 ? Number((balance / price).toFixed(2)) : 0
}

/** What a typed amount comes to; undefined where that isn't known, as the quantity for money is where the vendor keeps the price. */
export function outcomeText(kind: MeterKind, meter: MeterDetail, chargeType: ChargeType, amount?: number) {
  const { what, unit } = kindWords[kind]
  if (amount === undefined) return undefined
  if (chargeType !== ChargeType.money) return `应付金额 ${amount}元`
  return takesMoneyOnly(kind, meter) ? undefined : `可充${what}量 ${amount}${unit}`
}

export function rechargeBounds(kind: MeterKind, meter: MeterDetail, chargeType: number, mayTakeBack: boolean) {
  const isLumio = meter.brand === Brand.lumio
  const isWide =
    kind === 'water' ? meterCan(kind, meter, 'largeRecharge') : meter.brand !== Brand.plain && isOnPlatform(meter)
  const mostQuantity = kind === 'water' ? 99_999 : 999_999
  return {
    min: mayTakeBack && isLumio ? -9999 : mayTakeBack && isWide ? -999_999 : 0.01,
    max: !isWide ? 9999 : chargeType === ChargeType.money ? 9_999_999 : mostQuantity,
  }
}

/** What is wrong with the amount that was typed, and with the one that it comes to. */
export function amountProblem(
  kind: MeterKind,
  meter: MeterDetail,
  chargeType: number,
  typed?: number | null,
  calculated?: number,
) {
  const names = ['充值金额', `充值${kindWords[kind].what}量`]
  const [own, other] = chargeType === ChargeType.money ? names : names.toReversed()
  if (typed == null) return `请输入${own}!`
  // Water may be free of charge. Only what a quantity costs has to be known.
  if (kind === 'water')
    return calculated === undefined && chargeType !== ChargeType.money ? `${other}不能为0!` : undefined
  if (!typed) return `${own}不能为0!`
  return calculated || takesMoneyOnly(kind, meter) ? undefined : `${other}不能为0!`
}
