import { AccountType } from '@/areas/devices/rules/contractAccount'
import { toYuan, type Fen } from '@/core/money'

export const accountTabs = [
  { value: AccountType.water, name: '水费' },
  { value: AccountType.electric, name: '电费' },
]

/** These accounts show four decimals. */
export const inYuan = (fen: Fen | undefined): string => `${toYuan(fen).toFixed(4)}元`
