import type { MultiRatePrice } from '../api/detail'

export const ratePeriods = [
  ['sharpPrice', '尖'],
  ['peakPrice', '峰'],
  ['flatPrice', '平'],
  ['valleyPrice', '谷'],
] as const

/** The periods that have a price: "尖（1.2元/度）、谷（0.4元/度）". */
export const ratesText = (rates: MultiRatePrice): string =>
  ratePeriods.flatMap(([key, name]) => (rates[key] == null ? [] : `${name}（${rates[key]}元/度）`)).join('、')
