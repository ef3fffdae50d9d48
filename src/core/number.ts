/** How requests and replies say yes and no. */
export const flag = (value: unknown): 0 | 1 => (value ? 1 : 0)

export interface NumberLimits {
  /** Decimals that may be typed. */
  dot?: number
  min?: number
  max?: number
  /** What stood there until now. */
  before?: string
}

const DEFAULTS = { dot: 2, min: 1, max: 9_999_999 }

/**
 * "007" is 7; "0", "0." and "0.0" stay. So do the zeros that came to the front of `before` when the digits there were
 * deleted: 1000 is about to become 2000, and not 20.
 */
export const dropLeadingZeros = (text: string, before = ''): string =>
  before.endsWith(text) ? text : text.replace(/^(-?)0+(?=\d)/, '$1')

/**
 * The number that a typed or pasted text gives, as it was written: "¥1,234.50元" gives "1234.50", and "１２" gives "12".
 * Undefined where it isn't one, such as "1e9" or "3-5", or counts in words, such as "2万" and "2w".
 */
export function numberIn(text: string): string | undefined {
  const plain = text
    .replace(/[²³㎡㎥]/g, '') // They would add a digit.
    .normalize('NFKC')
    .replace(/[\s,，]/g, '')
    .replace(/。/g, '.')
    .replace(/[—–−]/g, '-')
  if (/\d([百千万亿](?!瓦)|[kw](?![a-z]))/i.test(plain)) return undefined
  const number = /^[^\d.-]*(-?\d*\.?\d*)\D*$/.exec(plain)?.[1]
  return number === '' && plain ? undefined : number?.replace(/^(-?)\./, '$10.')
}

function cutDecimals(text: string, dot: number): string {
  const pattern = dot > 0 ? new RegExp(`^-?\\d+(?:\\.\\d{0,${dot}})?`) : /^-?\d+/
  return pattern.exec(text)?.[0] ?? '0'
}

/** What a number input may hold after this key; "0", "0." and "0.0" stay while typing. */
export function limitNumberInput(value: string | number, limits: NumberLimits = {}): string {
  const { dot, min, max, before } = { ...DEFAULTS, ...limits }
  const text = dropLeadingZeros(String(value), before)
  const number = parseFloat(text)
  if (Number.isNaN(number)) return ''
  if (number === 0) return text
  if (number <= min) return String(min)
  if (number >= max) return String(max)
  return cutDecimals(text, dot)
}

/** The same where an amount may be negative: a sign alone stays while typing. */
export function limitSignedNumberInput(value: string | number | null | undefined, limits: NumberLimits = {}): string {
  const { dot, min, max, before } = { ...DEFAULTS, ...limits }
  const text = dropLeadingZeros(String(value ?? '').trim(), before)
  if (text === '' || text === '-') return text
  if (Number(text) <= min) return String(min)
  if (Number(text) >= max) return String(max)
  return cutDecimals(text, dot)
}

/** Keeps the digits, with `allowSigns` also "+" and every kind of dash as "-"; one leading zero goes. */
export function filterDigitInput(
  value: string | number | null | undefined,
  allowSigns = false,
  max = Infinity,
): string {
  const text = String(value ?? '')
  const kept = allowSigns ? text.replace(/[—–−]/g, '-').replace(/[^\d+-]/g, '') : text.replace(/\D/g, '')
  const digits = kept.replace(/^0(?=.)/, '')
  return Number(digits) > max ? String(max) : digits
}
