// From what the user has chosen to what is sent. Prices travel in yuan, as they were typed.
import type { DeviceAuthAccount } from '@/areas/devices/api/accounts'
import type { BindRequest, HouseInfo, SingleBinding } from '@/areas/devices/api/binding'
import { RuntimeMode } from '@/areas/devices/codes'
import { Brand, brandName } from '@/areas/devices/rules/brands'
import { lockCan } from '@/areas/locks/rules/abilities'
import type { ExtraFee, MultiRatePrice, SubMeter } from '@/areas/meters/api/detail'
import {
  AllocationMode,
  BillingMethod,
  MeterRole,
  PaymentMode,
  PriceMode,
  waterKindNames,
  type WaterKind,
} from '@/areas/meters/codes'
import { update } from '@/core/copy'
import type { Yuan } from '@/core/money'
import type { BindableHouse } from '../api/binding'
import { deviceNouns } from '../codes'
import type { Choice } from './descriptors'
import { bodyKey, vendorOf, type Source } from './vendors'

/** What a meter charges. */
export interface Terms {
  unitPrice?: Yuan
  /** With it, the price follows the time of day. */
  multiRatePrice?: MultiRatePrice
  billingMethod: BillingMethod
  extraFeeSettingList: ExtraFee[]
}

export const blankTerms = (): Terms => ({ billingMethod: BillingMethod.counter, extraFeeSettingList: [] })

/** What has been entered for one house. */
export interface Filling {
  house: BindableHouse
  device?: Choice
  remark: string
  terms: Terms
  /** Of a lock that is on the door already. */
  lockId?: string
  /** Below the house's main meter: the type of its sub meters, and the air conditioners among them. */
  meterSubType?: string
  units?: Choice[]
}

export const blankFilling = (house: BindableHouse, terms = blankTerms()): Filling => ({ house, remark: '', terms })

const isOneOf = ({ account }: Source, ...brands: number[]) => brands.includes(account.brand)

export const isPlain = (source: Source): boolean => isOneOf(source, Brand.plain)
export const offersMultiRate = (source: Source): boolean => source.kind === 'electric' && isOneOf(source, Brand.chaoyi)
/** What the user is told of a meter that can't charge by the time of day. */
export const FLAT_ONLY = '此电表不支持尖峰平谷模式'
/** Painuo's cloud holds the price itself. */
export const needsPrice = (source: Source): boolean => source.kind !== 'lock' && !isOneOf(source, Brand.painuo)

export function allocationModes(source: Source): number[] {
  // Air conditioners leave no choice.
  if (isOneOf(source, Brand.hitachi)) return [AllocationMode.separately]
  return isOneOf(source, Brand.yunding, Brand.fengdian)
    ? [AllocationMode.separately, AllocationMode.byMainMeter, AllocationMode.none]
    : [AllocationMode.separately, AllocationMode.none]
}

/** What the user is told who hasn't picked a device. */
export function noDeviceMessage({ kind, account }: Source): string {
  return `请选择一${brandName(kind, account.brand)}${kind === 'water' ? '表' : deviceNouns[kind]}绑定!`
}

/** The fields without which the vendor can't be told which meter is meant. */
function namingFields({ kind, account: { brand } }: Source): string[] {
  if (kind === 'lock') return []
  if (kind === 'water') return ['uuid']
  if (brand === Brand.lumio) return ['meterId']
  if (brand === Brand.chaoyi) return ['uuid', 'deviceId']
  const byDeviceId: number[] = [Brand.dianwate, Brand.painuo, Brand.tuoqiang, Brand.yimaxinnuo]
  return [byDeviceId.includes(brand) ? 'deviceId' : 'uuid']
}

/** A vendor's list may hold devices that it hasn't numbered yet; those can't be bound. */
export const isNamed = (source: Source, device?: Choice): boolean =>
  !!device && namingFields(source).every(field => device.fields[field])

function pricesOf(source: Source, { unitPrice, multiRatePrice, billingMethod, extraFeeSettingList }: Terms) {
  const feeType = multiRatePrice ? PriceMode.multiRate : PriceMode.flat
  return {
    unitPrice,
    extraFeeSettingList: extraFeeSettingList.map(fee => (offersMultiRate(source) ? { ...fee, feeType } : fee)),
    ...(isPlain(source) && { billingMethod }),
    ...(isOneOf(source, Brand.tkaio) && { paymentMode: PaymentMode.postpaid }),
    ...(multiRatePrice && { priceMode: PriceMode.multiRate, multiRatePrice: JSON.stringify(multiRatePrice) }),
  }
}

/** A lock carries the vendor's numbers of its place itself; those of a meter go with the house. */
function entryOf(source: Source, { house: { houseId }, device, remark, terms }: Filling) {
  const houseInfo: HouseInfo = { houseId }
  if (source.kind === 'lock')
    return { ...device?.fields, ...(isOneOf(source, Brand.weiies) && { roomId: houseId }), remark, houseInfo }
  const { deviceHouseId, deviceHousePid, ...fields } = device?.fields ?? {}
  if (deviceHouseId !== undefined) update(houseInfo, { deviceHouseId, deviceHousePid })
  return { ...fields, ...pricesOf(source, terms), remark, houseInfo }
}

function headOf(source: Source, chosenMode: AllocationMode = AllocationMode.separately): BindRequest {
  const { kind, account, meterType } = source
  // It may have been chosen for main meters, whose vendor offers others than that of their sub meters.
  const pubAllocationMode = allocationModes(source).includes(chosenMode) ? chosenMode : AllocationMode.separately
  return {
    brand: account.brand,
    ...(!isPlain(source) && { authAccountId: account.id }),
    ...(kind === 'electric' && { pubAllocationMode }),
    ...(kind === 'water' && { meterType }),
  }
}

const keyOf = ({ kind, account }: Source) => bodyKey(kind, account.brand)

/** What a single meter always carries, filled or not. Of the other texts, those that are empty are left out. */
function blankEntry(source: Source) {
  if (isPlain(source)) return { name: '', remark: '' }
  if (source.kind === 'water') return { uuid: '', sn: '', houseAddress: '', address: '', name: '', remark: '' }
  return isOneOf(source, Brand.lumio) ? { remark: '' } : { uuid: '', sn: '', houseAddress: '', remark: '' }
}

/**
 * A single electric meter goes by its numbers alone; only Lumio's and those without a vendor have a name. Yimaxinnuo's
 * device code isn't a serial number.
 */
const unsent = (source: Source): string[] => [
  ...(source.kind === 'electric' && !isOneOf(source, Brand.plain, Brand.lumio) ? ['name', 'address'] : []),
  ...(isOneOf(source, Brand.yimaxinnuo) ? ['sn'] : []),
]

export function singleRequest(source: Source, filling: Filling, pubAllocationMode?: AllocationMode): SingleBinding {
  const { houseInfo, ...filled } = entryOf(source, filling)
  const told = Object.entries(filled).filter(([field, value]) => value !== '' && !unsent(source).includes(field))
  const entry = source.kind === 'lock' ? filled : { ...blankEntry(source), ...Object.fromEntries(told) }
  const replaced = source.kind === 'lock' && { originLockId: filling.lockId ?? '' }
  return { ...headOf(source, pubAllocationMode), houseInfo, ...replaced, [keyOf(source)]: entry }
}

/** The other vendors' locks are on their doors as soon as their rows are filled. */
export const takesBatch = (source: Source): boolean =>
  source.kind !== 'lock' || lockCan(source.account.brand, 'bindsInBatches')

/** A plain meter is bound for its price; everything else for its device. */
export const isFilled = (source: Source, { device, terms, units }: Filling): boolean =>
  source.kind !== 'lock' && isPlain(source) ? !!terms.unitPrice : !!(device ?? units?.length)

/** Dianwate's meters of public areas charge nothing themselves. */
export const isFree = (source: Source, { isPubArea }: BindableHouse): boolean =>
  isOneOf(source, Brand.dianwate) && !!isPubArea

/** A price of 0 that was typed for a single meter is emptied; the other vendors' stays, to be mended. */
export const dropsZero = (source: Source): boolean => isOneOf(source, Brand.plain, Brand.yunding)

export const lacksPrice = (source: Source, { house, terms }: Filling, isMultiRate = false): boolean =>
  needsPrice(source) && !isFree(source, house) && !(isMultiRate ? terms.multiRatePrice : terms.unitPrice)

/** In a batch every vendor's meter goes by `uuid`. */
function meterOf(source: Source, filling: Filling, meterType?: number) {
  const entry = entryOf(source, filling)
  // Each fee says by which price it goes, whoever made the meter.
  const feeType = filling.terms.multiRatePrice ? PriceMode.multiRate : PriceMode.flat
  const extraFeeSettingList = filling.terms.extraFeeSettingList.map(fee => ({ ...fee, feeType }))
  return {
    ...(!isPlain(source) && { uuid: filling.device?.key }),
    ...{ ...entry, ...(source.kind === 'electric' && { extraFeeSettingList }) },
    meterType,
  }
}

/** Most locks go with all that the list told of their house; those that are on their doors already say so. */
const lockOf = (source: Source, filling: Filling) => ({
  ...(!isOneOf(source, Brand.plain, Brand.leqi) && { ...filling.house, originLockId: filling.lockId }),
  ...entryOf(source, filling),
})

export function batchRequest(
  source: Source,
  fillings: readonly Filling[],
  pubAllocationMode?: AllocationMode,
): BindRequest {
  const { kind, meterType = MeterRole.main } = source
  const entries = fillings.map(filling =>
    kind === 'lock' ? lockOf(source, filling) : meterOf(source, filling, meterType),
  )
  const alwaysSent = kind === 'lock' && {
    authAccountId: '',
    mixBrandLockList: [],
    yundingLockList: [],
    guojiaLockList: [],
    ...(isOneOf(source, Brand.lumio) && { zhiFangLockList: [], marstechLockList: [] }),
  }
  return { ...alwaysSent, ...headOf(source, pubAllocationMode), [`${keyOf(source)}List`]: entries }
}

/** What a row of sub meters lacks first. Air conditioners are charged as their main meter is. */
export function subMeterGap(source: Source, filling: Filling): string | undefined {
  if (!isFilled(source, filling)) return '请选择绑定新的子表'
  if (!filling.meterSubType) return '请选择子表类型'
  return vendorOf(source).code === 'hitachi' || filling.terms.unitPrice ? undefined : '请完善电费单价'
}

/** `source` is where the sub meters come from, which needn't be the vendor of their main meters. */
export function subMeterRequest(
  source: Source,
  fillings: readonly Filling[],
  pubAllocationMode?: AllocationMode,
): BindRequest {
  const entries = fillings.flatMap(filling => {
    const { house, meterSubType, units } = filling
    return (units ?? [filling.device]).map(device => ({
      ...meterOf(source, { ...filling, device }, MeterRole.sub),
      ...{ remark: undefined, meterSubType, pid: house.electricMeterId, meterId: house.meterId },
    }))
  })
  return { ...headOf(source, pubAllocationMode), [`${keyOf(source)}List`]: entries }
}

/** The meter of an air conditioner's outdoor unit, whose use is shared among sub meters. */
export interface OutdoorUnit {
  locat: string
  device?: Choice
  subtable: SubMeter[]
  terms: Terms
}

/** It stands alone under the key of the list. */
export function outdoorUnitRequest(source: Source, { locat, device, subtable, terms }: OutdoorUnit): BindRequest {
  const entry = {
    ...{ uuid: device?.key, ...device?.fields, ...pricesOf(source, terms) },
    houseInfo: { fullAddress: locat, virtualAddress: true },
    subMeterIds: subtable.map(({ electricMeterId }) => electricMeterId),
    meterType: MeterRole.outdoorUnit,
  }
  return { ...headOf(source), [`${keyOf(source)}List`]: entry }
}

export const priceModes = [
  { id: PriceMode.flat, name: '统一单价' },
  { id: PriceMode.multiRate, name: '尖峰平谷' },
]

export const bindingTitle = ({ kind, meterType }: Source): string =>
  `绑定智能${kind === 'water' ? (waterKindNames[meterType as WaterKind] ?? '中水表') : deviceNouns[kind]}`

/** Air conditioners are only ever sub meters. */
export const isMainVendor = ({ brand }: { brand: number }): boolean => brand !== Brand.hitachi

/** What can be bound in a batch beside main meters. */
export function meterRoles(source: Source): { id: MeterRole; name: string }[] {
  const roles = [
    { id: MeterRole.main, name: '主表' },
    { id: MeterRole.sub, name: '子表' },
    { id: MeterRole.outdoorUnit, name: '空调外机表' },
  ]
  if (source.kind !== 'electric') return []
  if (isOneOf(source, Brand.yunding)) return roles.slice(0, 2)
  return isOneOf(source, Brand.chaoyi, Brand.yimaxinnuo, Brand.lumio) ? roles : []
}

/** Whether the meters of an account can hang on the main meters of `main`. */
export function suppliesSubMeters(
  main: Source,
  { brand, runtimeMode, runTimeMode }: Omit<DeviceAuthAccount, 'id'>,
): boolean {
  if (isOneOf(main, Brand.yunding)) return brand === Brand.hitachi
  if (brand === Brand.lumio) return (runtimeMode ?? runTimeMode) !== RuntimeMode.device
  return brand === Brand.chaoyi || brand === Brand.yimaxinnuo
}

/** In a line; empty while there is no price. */
export function describeTerms({ unitPrice, multiRatePrice: rates, extraFeeSettingList: fees }: Terms): string {
  const price = rates
    ? `尖${rates.sharpPrice} 峰${rates.peakPrice} 平${rates.flatPrice} 谷${rates.valleyPrice}`
    : unitPrice && `${unitPrice}元`
  return [price, fees.length && `${fees.length}项附加费用`].filter(Boolean).join('，')
}
