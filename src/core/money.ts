/** A whole number of fen. Every amount is one, but for what stands in an input. */
export type Fen = number
/** Inside inputs, and where the back end itself speaks in yuan. */
export type Yuan = number

/** The most that can be typed or sent: 9,999,999.99 yuan. */
export const LARGEST_AMOUNT: Fen = 999_999_999

/** An amount for small places; "+" in the unit says that the figure is rounded. */
export interface AmountWithUnit {
  value: string
  unit: '元' | '万' | '万+' | '亿' | '亿+'
}

/** What an input holds, as whole fen; an empty or unreadable input is 0. */
export function toFen(yuan: Yuan | string | null | undefined): Fen {
  // 1.005 × 100 is 100.49999999999999 in binary figures.
  return Math.round(Number((Number(yuan ?? 0) * 100).toPrecision(15))) || 0
}

// A size that was taken of a missing amount is NaN.
export const toYuan = (fen: Fen | null | undefined): Yuan => (fen || 0) / 100

/** For an input: "12.5", and nothing where there is no amount. */
export const toYuanText = (fen: Fen | null | undefined): string =>
  fen === null || fen === undefined ? '' : String(fen / 100)

function groupThousands(text: string): string {
  const [whole = '', decimals] = text.split('.')
  return whole.replace(/\B(?=(\d{3})+$)/g, ',') + (decimals === undefined ? '' : `.${decimals}`)
}

export interface MoneyForm {
  /** "1234.5": no groups and no idle zeros, for an amount inside a sentence. */
  plain?: boolean
  /** "1,234.5": no idle zeros, for an amount in a table. */
  short?: boolean
  /** "+" before what is more than nothing. */
  signed?: boolean
  /** "¥" before the figure. */
  symbol?: boolean
  /** "元" behind it. */
  unit?: boolean
}

/** An amount as the user sees it: "1,234.50" yuan; "0.00" where there is none. */
export function formatMoney(
  fen: Fen | null | undefined,
  { plain, short, signed, symbol, unit }: MoneyForm = {},
): string {
  const yuan = toYuan(fen)
  const sign = yuan < 0 ? '-' : signed && yuan > 0 ? '+' : ''
  const size = Math.abs(yuan)
  const figure = plain ? String(size) : groupThousands(short ? String(size) : size.toFixed(2))
  return `${sign}${symbol ? '¥' : ''}${figure}${unit ? '元' : ''}`
}

/** An amount of a reply, with a dash until that has come. */
export const amountIn = <Name extends string>(
  figures: Partial<Record<Name, Fen | null>> | null | undefined,
  name: Name,
): string => (figures ? formatMoney(figures[name]) : '-')

/** An amount inside a sentence: "1500元". */
export const formatYuan = (fen: Fen | null | undefined): string => formatMoney(fen, { plain: true, unit: true })

export const RENT_UNIT = '元/月'

/** A monthly rent: "5400元/月", or with `symbol` "¥5400/月". */
export const formatRent = (fen: Fen | null | undefined, { symbol }: Pick<MoneyForm, 'symbol'> = {}): string =>
  formatMoney(fen, { plain: true, symbol }) + (symbol ? '/月' : RENT_UNIT)

export function formatAmountUnit(fen: Fen | null | undefined): AmountWithUnit {
  const amount = fen ?? 0
  const size = Math.abs(amount)
  if (size < 1_000_000) return { value: groupThousands(String(amount / 100)), unit: '元' }
  const [fenPerUnit, unit] = size < 10_000_000_000 ? ([1_000_000, '万'] as const) : ([10_000_000_000, '亿'] as const)
  const value = (Math.round(amount / (fenPerUnit / 100)) / 100).toFixed(2)
  return { value: groupThousands(value), unit: amount % fenPerUnit === 0 ? unit : `${unit}+` }
}

/** A percentage with at most two decimals: "33.33%". */
export const filterRate = (percent: number | null | undefined): string => `${Math.round((percent ?? 0) * 100) / 100}%`
