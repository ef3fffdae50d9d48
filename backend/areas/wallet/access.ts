/*
 * Guards access to a wallet and shapes it for one employee. The guards build on each other:
 * companyWallet finds an open wallet, walletFor adds authorisation and the operations asked for,
 * and ownWallet adds ownership. Each returns the stored record itself or stops through fail, so
 * callers may change what they get.
 */
import type { WalletAccount } from '@/areas/wallet/api/accounts'
import { WalletStatus } from '@/areas/wallet/codes'
import { isWalletOperationSupported, type WalletRight } from '@/areas/wallet/rules/operations'
import { fail, ownRecord, type Context } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import type { Wallet } from './model'
import { walletsOf } from './state'

export const authorisationOf = (wallet: Wallet, empId: string) =>
  wallet.authorisations.find(authorisation => authorisation.empId === empId)

/**
 * An id that matches nobody gives an empty name, so one missing employee doesn't fail a whole
 * list.
 */
export const nameOfEmployee = (store: Store, empId: string): string =>
  store.accounts.employees.find(employee => employee.empId === empId)?.name ?? ''

/** The wallet as the employee sees it. */
export function toAccount(wallet: Wallet, empId: string): WalletAccount {
  const { id, alias, platform, status, userType } = wallet
  // A disabled wallet still counts as open, so disabling one leaves the three flags below set.
  const isOpen = flag(status === WalletStatus.inUse || status === WalletStatus.disabled)
  return {
    id,
    alias,
    platform,
    status,
    userType,
    operationList: authorisationOf(wallet, empId)?.operationList ?? [],
    isOwner: flag(wallet.ownerId === empId),
    isBindPhone: flag(wallet.isPhoneBound),
    isSetPayPwd: flag(wallet.tradePassword),
    ownerPhone: wallet.phone,
    isWxPayOpen: isOpen,
    isAliPayOpen: isOpen,
    isSignedContract: isOpen,
  }
}

/** The wallets that the employee owns or is authorised on. */
export const myWallets = ({ store, me }: Context): Wallet[] =>
  walletsOf(store, me.enterprise.tenantId).filter(wallet => authorisationOf(wallet, me.employee.empId))

export function companyWallet(context: Context, id: string | undefined): Wallet {
  const wallet = context.store.wallet.accounts.get(id)
  // A closed wallet stays in the table, so it is turned into undefined here and refused with the
  // same message as an unknown id.
  return ownRecord(context, wallet?.isClosed ? undefined : wallet, '钱包不存在')
}

const NO_RIGHT = '暂无该钱包的操作权限，请联系钱包负责人开通'

/** The wallet, when the employee is authorised on it and it offers them one of the operations. */
export function walletFor(context: Context, id: string | undefined, ...operations: WalletRight[]): Wallet {
  const wallet = companyWallet(context, id)
  const { empId } = context.me.employee
  if (!authorisationOf(wallet, empId)) fail(NO_RIGHT)
  const account = toAccount(wallet, empId)
  // Without operations, authorisation is enough. With several, one suffices: 'bindCard' and
  // 'unbind' together admit an employee who has only one of them.
  if (!operations.length || operations.some(operation => isWalletOperationSupported(account, operation))) return wallet
  return fail(wallet.status === WalletStatus.disabled ? '该钱包已停用' : NO_RIGHT)
}

export function ownWallet(context: Context, id: string): Wallet {
  const wallet = walletFor(context, id)
  return wallet.ownerId === context.me.employee.empId ? wallet : fail('仅钱包负责人可进行此操作')
}
