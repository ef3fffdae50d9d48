import { toFen, toYuan, type Fen } from '@/core/money'
import type { RentFilter } from './types'
import { valuesIn, write, type Choice } from './values'

/** The slider's right end: no upper limit. */
export const RENT_MAX = 8100
export const RENT_STEP = 100

/** In yuan. */
export type RentRange = [begin: number, end: number]

export const rentBands: readonly { label: string; range: RentRange }[] = [
  { label: '全部', range: [0, RENT_MAX] },
  { label: '≤1000元', range: [0, 1000] },
  { label: '1000-1500元', range: [1000, 1500] },
  { label: '1500-2000元', range: [1500, 2000] },
  { label: '2000-3000元', range: [2000, 3000] },
  { label: '3000-5000元', range: [3000, 5000] },
  { label: '5000-8000元', range: [5000, 8000] },
  { label: '≥8000元', range: [8000, RENT_MAX] },
]

export function chooseRent(filter: RentFilter, [begin, end]: RentRange): Choice {
  return { criteria: write(filter.key, [toFen(begin), end >= RENT_MAX ? '' : toFen(end)]) }
}

export function rentRangeOf(filter: RentFilter, choice: Choice): RentRange {
  const [begin, end] = filter.key.map(name => valuesIn(choice.criteria[name])[0])
  return [toYuan(Number(begin ?? 0)), end === undefined ? RENT_MAX : toYuan(Number(end))]
}

/** Empty while nothing was chosen; "不限" once the user has chosen that. */
export function rentLabel(filter: RentFilter, choice: Choice): string {
  const [begin, end] = filter.key.map(name => valuesIn(choice.criteria[name])[0])
  if (begin === undefined && end === undefined) return ''
  const yuan = (fen: unknown) => toYuan(Number(fen) as Fen)
  if (!begin || Number(begin) === 0) return end === undefined ? '不限' : `0元-${yuan(end)}`
  return `${yuan(begin)}-${end === undefined ? '不限' : yuan(end)}`
}
