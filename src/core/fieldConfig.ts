import { copyOf, isFilled } from './copy'
import type { IdName } from './endpoint'

// How a company's settings for the fields of a form are laid over the form's own, and how they are read.

type Flag = number | boolean | null

/** The settings of one field. Where a form reads more of them, it declares an entry that extends this one. */
export interface FieldSetting<Value = unknown> {
  required?: Flag
  isShow?: Flag
  /** The value is fixed to `default`. */
  unEditable?: Flag
  /** What a new record starts with. */
  default?: Value | null
  /** Its place, in sections that are sorted. */
  order?: number
  name?: string
}

/** The settings of a section, under `_mode`. */
export interface SectionSetting {
  title?: string
  isShow?: Flag
  /** It stands behind a button. */
  isPopup?: Flag
  isSort?: Flag
  /** The group that holds its fields' settings. */
  path?: string
}

export const isRequired = (setting: FieldSetting | undefined): boolean => Boolean(setting?.required)
export const isLocked = (setting: FieldSetting | undefined): boolean => Boolean(setting?.unEditable)
/** Locked to a value. A lock that names none would leave a field empty that has to be filled in. */
export const isPrescribed = (setting: FieldSetting | undefined): boolean =>
  isLocked(setting) && isFilled(setting?.default)
/** Only an explicit no hides a field. */
export const isShown = (setting: Pick<FieldSetting, 'isShow'> | undefined): boolean => Boolean(setting?.isShow ?? true)

/** Nobody can fill it in. */
export const isOutOfReach = (setting: FieldSetting | undefined): boolean => isLocked(setting) || !isShown(setting)

/** deep: setting by setting, lists of records position by position · entries: each field as a whole · whole: all or nothing. */
export type FieldMerge = 'deep' | 'entries' | 'whole'

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

function mergeDeep(own: unknown, configured: unknown): unknown {
  if (configured == null) return own ?? configured
  // A list of plain values is a choice, and replaces the form's own.
  if (Array.isArray(own) && Array.isArray(configured) && own.some(isRecord)) {
    const length = Math.max(own.length, configured.length)
    return Array.from({ length }, (_, index) => mergeDeep(own[index], configured[index]))
  }
  if (!isRecord(own) || !isRecord(configured)) return configured
  const keys = Object.keys({ ...own, ...configured })
  return Object.fromEntries(keys.map(key => [key, mergeDeep(own[key], configured[key])]))
}

/** A fresh copy of the form's own settings with the company's over them; what is null leaves the form's own. */
export function mergeFields<Fields extends object>(
  defaults: Fields,
  configured: object | null | undefined,
  how: FieldMerge = 'deep',
): Fields {
  const [own, theirs] = [copyOf(defaults), copyOf(configured ?? {})]
  if (how === 'deep') return mergeDeep(own, theirs) as Fields
  const entries = Object.entries(theirs).filter(([, entry]) => entry !== null)
  return { ...(how === 'whole' && entries.length ? {} : own), ...Object.fromEntries(entries) } as Fields
}

/** A default that its list no longer has can be neither preset nor prescribed. It stands until the list has come. */
export function onOffer<Value>(
  setting: FieldSetting<Value> | undefined,
  offered: readonly IdName[],
): FieldSetting<Value> | undefined {
  const preset = setting?.default
  const isGone = isFilled(preset) && offered.length > 0 && !offered.some(({ id }) => id === String(preset))
  return isGone ? { ...setting, default: undefined, unEditable: 0 } : setting
}

/** The code that a setting presets, if any. It may come as text. */
export const presetCode = <Code extends number>(setting: FieldSetting | undefined): Code | undefined =>
  (Number(setting?.default) || undefined) as Code | undefined

/** Locked to a code. 0 is none. */
export const isCodePrescribed = (setting: FieldSetting | undefined): boolean =>
  isLocked(setting) && presetCode(setting) !== undefined

/** What a field holds once its setting has had its say: the default where it is empty or fixed. */
export function presetOf<Value>(setting: FieldSetting<Value> | undefined, present: Value | null | undefined) {
  const preset = setting?.default ?? ''
  return preset !== '' && (isLocked(setting) || !isFilled(present)) ? preset : (present ?? undefined)
}
