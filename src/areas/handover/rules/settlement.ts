import { FeeDirection } from '@/areas/bills/codes'
import type { Fen } from '@/core/money'
import type { SettlementLine } from '../api'

export const signedAmount = ({ feeDirection, amount }: SettlementLine): Fen =>
  feeDirection === FeeDirection.pay ? -amount : amount

/** What the tenant owes; negative when it is the company that pays. */
export const totalAmount = (lines: readonly SettlementLine[]): Fen =>
  lines.reduce((sum, line) => sum + signedAmount(line), 0)

export const goodsText = ({ goodsName, goodsValue }: SettlementLine): string =>
  goodsValue ? `${goodsName} * ${goodsValue}` : goodsName
