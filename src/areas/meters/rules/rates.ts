import type { MeterDetail, MultiRatePrice } from '../api/detail'
import { kindWords, PriceMode, type MeterKind } from '../codes'

export const ratePeriods = [
  ['sharpPrice', '尖'],
  ['peakPrice', '峰'],
  ['flatPrice', '平'],
  ['valleyPrice', '谷'],
] as const

export const isMultiRate = ({ priceMode }: Pick<MeterDetail, 'priceMode'>): boolean => priceMode === PriceMode.multiRate

/** The one price of a meter, where it is known. */
export const priceText = (kind: MeterKind, { unitPrice }: Pick<MeterDetail, 'unitPrice'>): string | undefined =>
  unitPrice === undefined ? undefined : `${unitPrice}元/${kindWords[kind].unit}`

/** The periods that have a price: "尖（1.2元/度）、谷（0.4元/度）". */
export const ratesText = (rates: MultiRatePrice): string =>
  ratePeriods.flatMap(([key, name]) => (rates[key] == null ? [] : `${name}（${rates[key]}元/度）`)).join('、')
