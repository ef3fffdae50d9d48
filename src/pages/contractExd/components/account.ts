import { AccountType } from '@/areas/devices/rules/contractAccount'
import { sumOf } from '@/areas/bills/rules/amounts'
import type { Page } from '@/core/endpoint'
import { toYuan, type Fen } from '@/core/money'

export const accountTabs = [
  { value: AccountType.water, name: '水费' },
  { value: AccountType.electric, name: '电费' },
]

/** Asks for all records at once: what they come to is told nowhere else. */
export const allRecords = { current: 1, size: 10_000 }

/** Undefined where there are more records than one page holds. */
export const totalOf = <Row extends { amount: Fen }>(
  { records, pages }: Page<Row>,
  counts: (row: Row) => boolean = () => true,
): Fen | undefined => (pages > 1 ? undefined : sumOf(records.filter(counts), ({ amount }) => amount))

/** These accounts show four decimals. */
export const inYuan = (fen: Fen | undefined): string => `${toYuan(fen).toFixed(4)}元`
