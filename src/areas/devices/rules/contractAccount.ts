import type { Fen } from '@/core/money'

/** What a recharge pays into. */
export const AccountType = { electric: 1, water: 2 } as const

/** In yuan, with the four decimals of a meter's prices. */
export const accountBalance = (fen: Fen | undefined): string => (fen ? (fen / 100).toFixed(4) : '0')
