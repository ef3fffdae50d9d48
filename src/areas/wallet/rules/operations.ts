import { isOneOf } from '@/core/menu'
import type { WalletAccount } from '../api/accounts'
import { Grant, Platform, WalletStatus } from '../codes'

export type WalletOperation =
  Exclude<keyof typeof Grant, 'basic'> | 'accountInfo' | 'transaction' | 'unbind' | 'toggleStatus' | 'paymentCode'

/** Some platforms have no list of cards, and there a card is bound on the way to a withdrawal. */
export type WalletRight = WalletOperation | 'bindCard'

type Account = Pick<WalletAccount, 'id' | 'platform' | 'status' | 'operationList' | 'isOwner'>

/** What the lists of wallets show. */
export type ListedWallet = Pick<WalletAccount, 'id' | 'alias' | 'platform'> & Partial<Pick<WalletAccount, 'status'>>

export const UNSUPPORTED = '当前钱包暂不支持该操作'

/** The one gate for everything that can be done with a wallet. */
export function isWalletOperationSupported(account: Account | undefined, operation: WalletRight): boolean {
  if (!account?.id) return false
  const isOn = (...platforms: number[]) => platforms.includes(Number(account.platform))
  const isOwner = Number(account.isOwner) === 1
  const status = Number(account.status)

  if (operation === 'accountInfo') return true
  if (operation === 'transaction') return isOn(Platform.allinpay, Platform.yeepay)
  if (operation === 'toggleStatus') return isOwner && isOneOf(status, WalletStatus.inUse, WalletStatus.disabled)
  if (status === WalletStatus.disabled) return false
  if (operation === 'unbind') return isOwner
  if (operation === 'paymentCode') return isOn(Platform.yeepay, Platform.xingyi)
  if (operation === 'bindCard') return isOwner || !!account.operationList?.includes(Grant.bankCard)
  if (operation === 'bankCard' && !isOn(Platform.allinpay, Platform.yeepay, Platform.adapay)) return false
  if (operation === 'terminal' && !isOn(Platform.allinpay)) return false
  return account.operationList?.includes(Grant[operation]) ?? false
}

export const candidatesFor = <Row extends Account>(wallets: readonly Row[], operation: WalletOperation): Row[] =>
  wallets.filter(wallet => isWalletOperationSupported(wallet, operation))

/** The platform hasn't taken it into use yet. */
export const isBeingOpened = ({ status }: Pick<WalletAccount, 'status'>): boolean =>
  status !== WalletStatus.inUse && status !== WalletStatus.disabled

/** Only 通联支付 knows wallets without a phone. */
export const lacksPhone = ({ platform, isBindPhone }: Pick<WalletAccount, 'platform' | 'isBindPhone'>): boolean =>
  platform === Platform.allinpay && isBindPhone !== 1

const menuTitles = {
  accountInfo: '账户信息',
  transaction: '交易流水',
  bankCard: '银行卡管理',
  authorize: '账户授权',
  terminal: '管理终端',
  unbind: '解绑账号',
  toggleStatus: '启用/停用钱包',
} as const

/** What some of the wallets in view offer. `chosen` is the wallet that is in view alone. */
export function settingsMenu(wallets: readonly Account[], chosen?: Account) {
  const toggle = chosen && (chosen.status === WalletStatus.disabled ? '启用钱包' : '停用钱包')
  return (Object.keys(menuTitles) as (keyof typeof menuTitles)[])
    .filter(operation => candidatesFor(wallets, operation).length > 0)
    .map(operation => ({ operation, title: (operation === 'toggleStatus' && toggle) || menuTitles[operation] }))
}

const buttons = [
  { operation: 'recharge', title: '充值', icon: 'circle-plus' },
  { operation: 'withdraw', title: '提现', icon: 'landmark' },
  { operation: 'transfer', title: '转账', icon: 'arrow-left-right' },
  { operation: 'paymentCode', title: '收款码', icon: 'qr-code' },
] as const

export const operationButtons = (wallets: readonly Account[]) =>
  buttons.filter(({ operation }) => candidatesFor(wallets, operation).length > 0)

/** 易宝支付 takes Chinese, Latin letters and digits, and no name that holds its own. */
export function cleanAlias(typed: string, platform: number | undefined): string {
  if (platform !== Platform.yeepay) return typed
  const alias = typed.replace(/[^A-Za-z0-9\u4e00-\u9fa5]/g, '')
  return alias.includes('易宝') ? '' : alias
}

/** The wallets whose names hold the keyword, whatever the case of its letters. */
export function groupWallets(wallets: readonly ListedWallet[], keyword: string) {
  const found = wallets.filter(({ alias }) => alias.toLowerCase().includes(keyword.trim().toLowerCase()))
  return {
    usable: found.filter(({ status }) => status !== WalletStatus.disabled),
    disabled: found.filter(({ status }) => status === WalletStatus.disabled),
  }
}
