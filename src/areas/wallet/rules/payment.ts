import { maskPhone } from '@/core/phone'
import type { WalletAccount } from '../api/accounts'
import type { Verification } from '../api/transactions'
import { HolderType, Platform, scanPrefixes, VerifyMode, type ScanKind } from '../codes'

/** The wallet that pays, and how it wants the signed-in employee to confirm. */
export type Payer = Pick<WalletAccount, 'id' | 'alias' | 'platform' | 'isOwner' | 'ownerPhone'> &
  Partial<Pick<WalletAccount, 'userType'> & Verification>

/** Whether the trade password may stand in for the code. */
export function offersPassword({ userType, platform, transactionVerifyMode }: Payer, kind: 'withdrawal' | 'transfer') {
  const isPossible = kind === 'transfer' ? platform === Platform.allinpay : platform !== Platform.yeepay
  return isPossible && userType === HolderType.person && transactionVerifyMode !== VerifyMode.smsThenPassword
}

/** Over the code that 易宝支付 wants from the owner. */
export const ownersCodeNote = (phone: string): string =>
  `短信验证码将发送至钱包管理员手机:${maskPhone(phone) || '-'}，请输入验证码以验证您的身份`

export const scanKindOf = (traceId: string): ScanKind =>
  (Object.keys(scanPrefixes) as ScanKind[]).findLast(kind => traceId.includes(scanPrefixes[kind])) ?? 'payment'
