import { isLocked, presetOf, type FieldSetting } from '@/core/fieldConfig'

/** The number of a certificate or an account, with its kind. */
export interface Numbered<Kind extends number = number> {
  kind?: Kind
  number?: string
}

/**
 * What kind a number is of. One that is on record keeps its kind, and any other gets the one that the company has fixed,
 * or has none yet, the usual one.
 */
export function kindOfNumber<Kind extends number>(
  setting: FieldSetting<number | string> | undefined,
  { kind, number }: Numbered<Kind>,
  recorded: Numbered<Kind> = {},
): Kind | undefined {
  // Typed over and put back, it has its kind again.
  if (number && number === recorded.number) return isLocked(setting) ? (recorded.kind ?? kind) : kind
  const preset = presetOf(setting, kind)
  return preset === undefined ? kind : (Number(preset) as Kind)
}
