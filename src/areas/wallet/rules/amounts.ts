import type { Fen } from '@/core/money'
import type { WalletSetting } from '../api/accounts'
import type { ScanConfirmInfo } from '../api/scan'
import type { WalletAmounts, WalletFlow } from '../api/statements'
import { Direction, FreeCase, HolderType, Platform, WithdrawType } from '../codes'

export const MOST_RECHARGE: Fen = 9_999_900
/** A payment to a wallet or a card may be ten times what other inputs take. */
export const MOST_PAYMENT: Fen = 9_999_999_999

/** What can be withdrawn or transferred now. */
export const availableOf = (amounts: WalletAmounts | undefined): Fen =>
  amounts ? amounts.allAmount - amounts.freezenAmount - amounts.beSettledAmount : 0

/** A payment to bank cards may also use what is still to be settled. */
export const availableForBatch = (amounts: WalletAmounts | undefined): Fen =>
  amounts ? amounts.allAmount - amounts.freezenAmount : 0

export const totalOf = (rows: readonly { amount?: Fen | null }[]): Fen =>
  rows.reduce((sum, row) => sum + (row.amount ?? 0), 0)

export const signedAmount = ({ amount, direction }: Pick<WalletFlow, 'amount' | 'direction'>): Fen =>
  direction === Direction.expense ? -Math.abs(amount) : amount

export const netOf = ({ incomeTotal, expendTotal }: { incomeTotal: Fen; expendTotal: Fen }): Fen =>
  incomeTotal + expendTotal

export const actualPayAmount = ({ amount, serviceFee, handlingFee }: ScanConfirmInfo): Fen =>
  amount - (serviceFee ?? 0) + (handlingFee ?? 0)

/** The wallet's rate counts millionths of the amount. */
const WHOLE = 1_000_000

/** Only a quick withdrawal costs something, and then at least one fen. */
export const withdrawalFee = (amount: Fen, type: WithdrawType | undefined, rate = 0): Fen =>
  type === WithdrawType.quick && rate > 0 ? Math.max(Math.round((amount * rate) / WHOLE), 1) : 0

/** The fee leaves the wallet on top of the amount. */
export function mostToWithdraw(available: Fen, type: WithdrawType, rate: number): Fen {
  let amount = type === WithdrawType.quick ? Math.ceil((available * WHOLE) / (WHOLE + rate)) : available
  while (amount > 0 && amount + withdrawalFee(amount, type, rate) > available) amount--
  return Math.max(amount, 0)
}

/** The banks rest from midnight to six. */
export const isWithdrawalHour = (hour: number): boolean => hour >= 6

export const arrivalText = (type: WithdrawType | undefined): string =>
  type === WithdrawType.quick ? '预计2小时内到账' : '预计24小时内到账'

/** Whether the wallet's settings let a withdrawal to this card go without any confirmation. */
export function isWithdrawalFree(
  { platform, userType }: { platform?: number; userType: HolderType },
  { isPublicAccount }: { isPublicAccount: number },
  setting: WalletSetting | undefined,
): boolean {
  const isYeepay = platform === Platform.yeepay
  const isEnterprise = userType === HolderType.enterprise
  if (isYeepay && !isEnterprise && isPublicAccount) return true
  const usual = isEnterprise ? FreeCase.enterpriseToAccount : FreeCase.personToCard
  const present = isEnterprise && !isPublicAccount ? FreeCase.enterpriseToCard : usual
  return (setting?.withdrawPwdFreeVerifyList ?? (isYeepay ? [usual] : [])).includes(present)
}
