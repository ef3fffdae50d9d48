import { AccountKind, DEBIT_CARD } from '../codes'
import { isLocked, presetOf, type FieldSetting } from '@/core/fieldConfig'

/** The number of a certificate or an account, with its kind. */
export interface Numbered<Kind extends number = number> {
  kind?: Kind
  number?: string
}

/** A new card is one for debit. What one on record is, only its record can tell. */
export const kindOfCard = (accountKind: number | undefined, { kind, number }: Numbered): number | undefined =>
  kind || (!number && Number(accountKind) === AccountKind.bankCard ? DEBIT_CARD : undefined)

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
