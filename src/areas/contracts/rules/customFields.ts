import type { CustomFieldConfig } from '@/core/api/configuration'
import { isFilled } from '@/core/copy'
import { formatDate, formatDay, parseDate } from '@/core/date'
import type { CustomFieldValue } from '../api'

export const CustomFieldType = { oneChoice: 1, severalChoices: 2, wholeNumber: 3, decimal: 4, day: 5 } as const

export type CustomValues = Record<string, CustomFieldConfig['value']>

export interface CustomEntries {
  customValues: CustomValues
  /** What of them the department has filled in. Until somebody changes that, it is no choice. */
  customDefaults?: CustomValues
}

export const customValuesOf = (stored: readonly CustomFieldValue[]): CustomValues =>
  Object.fromEntries(
    stored.map(({ mark, type, value }) => [mark, type === CustomFieldType.day ? formatDate(value as number) : value]),
  )

/**
 * Empty fields take their default, and so do those that still hold the one of the department before. Of a contract that
 * exists, only the choices do.
 */
export function withCustomDefaults(
  { customValues, customDefaults: former = {} }: CustomEntries,
  configs: readonly CustomFieldConfig[],
  isStored?: boolean,
): CustomEntries {
  const isFormer = ([mark, value]: [string, CustomValues[string]]) =>
    isFilled(former[mark]) && String(value) === String(former[mark])
  const values: CustomValues = Object.fromEntries(Object.entries(customValues).filter(entry => !isFormer(entry)))
  const presets = configs.flatMap(({ mark, default: preset, customFieldConfig: { type } }) => {
    const isChoice = type === CustomFieldType.oneChoice || type === CustomFieldType.severalChoices
    if (isFilled(values[mark]) || !isFilled(preset) || (isStored && !isChoice)) return []
    return [[mark, type === CustomFieldType.severalChoices ? [preset].flat().map(String) : preset]]
  })
  const defaults: CustomValues = Object.fromEntries(presets)
  return { customValues: { ...values, ...defaults }, customDefaults: presets.length ? defaults : undefined }
}

/** A contract may be older than a field. What came empty can be filled in, or a required one would hold up every save. */
export const isLockedIn = ({ mark, unEditable }: CustomFieldConfig, stored: CustomValues): boolean =>
  unEditable === 1 && isFilled(stored[mark])

/** `kind`: what the field is called before its name. */
export function missingText({ customFieldConfig: { name, type } }: CustomFieldConfig, kind = ''): string {
  const isPicked =
    type === CustomFieldType.oneChoice || type === CustomFieldType.severalChoices || type === CustomFieldType.day
  return `${isPicked ? '请选择' : '请输入'}${kind}${name}`
}

/**
 * Every field goes out: what was emptied must not stay as it was. So does what a contract that is made anew has `stored` in
 * fields that the company has given up since.
 */
export const customValuesToWire = (
  values: CustomValues,
  configs: readonly CustomFieldConfig[],
  stored: readonly CustomFieldValue[] = [],
): CustomFieldValue[] => [
  ...configs.map(({ mark, customFieldConfig: { name, type } }) => {
    const value = type === CustomFieldType.day ? parseDate(values[mark] as string)?.getTime() : values[mark]
    return { mark, name, type, value: isFilled(value) ? value : null }
  }),
  ...stored.filter(({ mark }) => !configs.some(config => config.mark === mark)),
]

/** The company's fields, and behind them those that a contract still holds after the company has given them up. */
export const fieldsOfContract = (
  values: readonly CustomFieldValue[],
  configs: readonly CustomFieldConfig[],
): CustomFieldConfig[] => [
  ...configs,
  ...values
    .filter(({ mark }) => !configs.some(config => config.mark === mark))
    .map(({ mark, name, type }) => ({ mark, customFieldConfig: { name, type } })),
]

export const customFieldText = (field: CustomFieldValue | undefined): string =>
  field?.type === CustomFieldType.day ? formatDay(field.value as number) : [field?.value ?? []].flat().join('、')
