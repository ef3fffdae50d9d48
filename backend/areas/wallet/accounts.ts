/*
 * Answers requests about the wallets themselves: lists, details, renaming, disabling, closing, the
 * bound phone and the trade password. A handler that changes a wallet first gets it through a
 * guard, then checks its state, then edits the record in place. Phone changes and closing take two
 * calls, one to send a code and one to use it, and both must arrive at the same code key. The
 * password is typed on an outside page, whose link needs the owner and a bound phone.
 */
import {
  applySetPayPassword,
  bindWalletPhone,
  cancelWallet,
  getPayPasswordSetStatus,
  getWalletAccountSetting,
  getWalletAuthInfo,
  getWalletOperationAuth,
  getWalletOwnerInfo,
  listAllWalletAccounts,
  listCollectionAccounts,
  listWalletAuth,
  listWalletsSimple,
  modifyWalletAlias,
  sendBindPhoneVerifyCode,
  sendUnbindPhoneVerifyCode,
  sendWalletCancelVerifyCode,
  setWalletValid,
  unbindWalletPhone,
  viewWallet,
  type ReceivingWallet,
  type WalletAuthInfo,
  type WalletDetail,
} from '@/areas/wallet/api/accounts'
import { HolderType, Platform, VerifyMode, WalletStatus } from '@/areas/wallet/codes'
import { cleanAlias } from '@/areas/wallet/rules/operations'
import type { ById } from '@/core/endpoint'
import { formatYuan } from '@/core/money'
import { isValidPhone } from '@/core/phone'
import { maskNumber } from '@/core/text'
import { answer, fail, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { placeOfArea } from '../../core/regions'
import { flag, page } from '../../queries'
import type { Store } from '../../store'
import { hashPassword } from '../accounts/passwords'
import { sendSmsCode, takeSmsCode } from '../accounts/smsCodes'
import { outsidePage } from '../outside/pages'
import { authorisationOf, companyWallet, myWallets, nameOfEmployee, ownWallet, toAccount, walletFor } from './access'
import type { Wallet } from './model'
import { PAYMENT_LIFE } from './payments'
import { amountsOf, walletsInUse, walletsOf } from './state'

const toName = ({ id, alias, platform }: Wallet) => ({ id, alias, platform })

/**
 * The phone stays blank until it is bound, which also keeps an unbound number out of the keyword
 * search over these rows.
 */
export const toReceivingWallet = (store: Store, wallet: Wallet): ReceivingWallet => ({
  id: wallet.id,
  alias: wallet.alias,
  name: nameOfEmployee(store, wallet.ownerId),
  phone: wallet.isPhoneBound ? wallet.phone : '',
})

/** Identity papers and the whole numbers are for the owner's eyes. */
function toDetail({ store, me }: Context, wallet: Wallet): WalletDetail {
  const { platform, userType, ownerId, yeepay, merchantNo } = wallet
  const isOwner = ownerId === me.employee.empId
  // Both platforms' sections share this part, so the owner check is made once. Other viewers get a
  // masked number and an empty photo list rather than a refusal.
  const holder = {
    userType,
    idCardNo: isOwner ? wallet.idCardNo : maskNumber(wallet.idCardNo, 1),
    idCardPhotoList: isOwner ? filesByIds(store, wallet.photoIds) : [],
  }
  const enterpriseInfo = userType === HolderType.enterprise ? { companyName: wallet.holderName } : undefined
  // Undefined for a wallet without yeepay data; spreading it below then adds nothing.
  const merchant = yeepay && {
    ...placeOfArea(yeepay.areaId),
    email: yeepay.micro.email,
    businessAddress: yeepay.address,
    bankAccountType: yeepay.micro.bankAccountType,
    bankCardNo: isOwner ? yeepay.micro.bankCardNo : undefined,
  }
  return {
    ...toAccount(wallet, me.employee.empId),
    ownerId,
    ownerName: nameOfEmployee(store, ownerId),
    bindPhone: wallet.isPhoneBound ? wallet.phone : undefined,
    authorizeList: wallet.authorisations.map(authorisation => ({
      ...authorisation,
      empName: nameOfEmployee(store, authorisation.empId),
      isOwner: flag(authorisation.empId === ownerId),
    })),
    allinpay: platform === Platform.allinpay ? { ...holder, enterpriseInfo } : undefined,
    yeepay: platform === Platform.yeepay ? { ...holder, ...merchant } : undefined,
    lakala: merchantNo ? { merchantNo } : undefined,
  }
}

/**
 * Uses companyWallet rather than walletFor, so an employee without authorisation gets an answer
 * instead of an error: no operations, and verification by SMS. The screen can then decide what to
 * offer.
 */
function authInfo({ id }: ById, context: Context): WalletAuthInfo {
  const wallet = companyWallet(context, id)
  const { empId } = context.me.employee
  const { operationList = [], transactionVerifyMode = VerifyMode.sms } = authorisationOf(wallet, empId) ?? {}
  return {
    operations: operationList.map(String),
    isSetPayPwd: flag(wallet.tradePassword),
    isOwner: flag(wallet.ownerId === empId),
    transactionVerifyMode,
    platform: wallet.platform,
    scanPay: flag(wallet.ownerId === empId || transactionVerifyMode === VerifyMode.scan),
  }
}

/**
 * The page works on the live wallet record. The lookup counts on the id having come from
 * applySetPayPassword, and cancelWallet only flags a wallet, so its record can still be found.
 */
const passwordPage = outsidePage('setTradePassword', (store, { walletId }: { walletId: string }) => {
  const wallet = store.wallet.accounts.get(walletId)!
  return {
    title: wallet.tradePassword ? '重置交易密码' : '设置交易密码',
    facts: [['钱包', wallet.alias]],
    fields: [
      { name: 'password', label: '交易密码（6位数字）', required: true, isSecret: true },
      { name: 'again', label: '确认密码', required: true, isSecret: true },
    ],
    actions: {
      save: {
        label: '确定',
        run({ password = '', again }) {
          // Tested as text, so leading zeros count: '012345' passes, '12345' and '1234567' don't.
          if (!/^\d{6}$/.test(password)) fail('交易密码须为6位数字')
          if (password !== again) fail('两次输入的密码不一致')
          // Only the hash is kept. Its presence is what isSetPayPwd and getPayPasswordSetStatus
          // report.
          wallet.tradePassword = hashPassword(password)
          return '设置成功，请返回应用'
        },
      },
    },
  }
})

/**
 * Purpose, wallet and phone are all part of the key, so a code sent to bind a phone can't unbind
 * it, close the wallet or serve another wallet. Sending and using a code must build the key from
 * the same three values.
 */
const codeKey = (purpose: 'bind' | 'unbind' | 'cancel', { id }: Wallet, phone: string) =>
  `wallet/${purpose}/${id}/${phone}`

/** Whoever is authorised may bind the owner's phone; only the owner names another, as codes for money go there. */
function phoneToBind(context: Context, id: string, typed: string | undefined) {
  const wallet = walletFor(context, id)
  // An empty string falls back to the wallet's own phone just as a missing value does.
  const phone = typed || wallet.phone
  if (wallet.isPhoneBound) fail('该钱包已绑定手机号')
  // Called only for its refusal. It runs when the typed number differs from the stored one;
  // repeating the stored number needs no ownership.
  if (phone !== wallet.phone) ownWallet(context, id)
  if (!isValidPhone(phone)) fail('手机号码输入错误')
  return { wallet, phone }
}

function requireEmpty(store: Store, wallet: Wallet): void {
  // Looks at the whole amount, not just the available part, so money frozen by a running
  // transaction is meant to block closing too.
  const { allAmount } = amountsOf(store, [wallet])
  if (allAmount > 0) fail(`钱包内还有${formatYuan(allAmount)}，请先提现或转出`)
}

export const accountHandlers = [
  answer(listWalletAuth, (_query, context) =>
    myWallets(context).map(wallet => toAccount(wallet, context.me.employee.empId)),
  ),
  answer(listWalletsSimple, (_query, { store, me }) => walletsInUse(store, me.enterprise.tenantId).map(toName)),
  answer(listAllWalletAccounts, (_query, { store, me }) => walletsOf(store, me.enterprise.tenantId).map(toName)),
  answer(listCollectionAccounts, ({ fuzzyKeyword = '', ...query }, { store, me }) => {
    const rows = walletsInUse(store, me.enterprise.tenantId).map(wallet => toReceivingWallet(store, wallet))
    // Plain, case-sensitive matching on the three fields joined by spaces. The default empty
    // keyword matches every row, and paging comes afterwards so that it counts only matches.
    const found = rows.filter(({ alias, name, phone }) => `${alias} ${name} ${phone}`.includes(fuzzyKeyword))
    return page(found, query)
  }),

  answer(viewWallet, ({ id }, context) => toDetail(context, walletFor(context, id))),
  answer(getWalletAuthInfo, authInfo),
  answer(getWalletOperationAuth, authInfo),
  answer(getWalletAccountSetting, ({ id }, context) => companyWallet(context, id).setting),
  answer(getWalletOwnerInfo, ({ id }, context) => {
    const { holderName, idCardNo, phone } = walletFor(context, id, 'bindCard', 'unbind')
    return { name: holderName, idCardNo: maskNumber(idCardNo, 1), originalIdCardNo: idCardNo, ownerPhone: phone }
  }),

  answer(modifyWalletAlias, ({ id, alias }, context) => {
    const wallet = ownWallet(context, id)
    if (!alias) fail('请输入新钱包名称')
    if (alias.length > 15) fail('钱包名称不能超过15个字')
    // A name with characters that cleanAlias would change is refused, not silently corrected, so
    // the owner never ends up with a name they didn't type.
    if (cleanAlias(alias, wallet.platform) !== alias) fail('钱包名称仅支持中文、英文和数字')
    // Leaves out the wallet itself by identity, so saving its present name again isn't reported as
    // a duplicate.
    const others = walletsOf(context.store, wallet.tenantId).filter(other => other !== wallet)
    if (others.some(other => other.alias === alias)) fail('已有同名钱包')
    wallet.alias = alias
  }),

  answer(setWalletValid, ({ id, isValid }, context) => {
    const wallet = walletFor(context, id, 'toggleStatus')
    // Disabling would strand a running payment, because the ledger's hold refuses a wallet that
    // isn't in use. Enabling skips this check.
    if (!isValid && amountsOf(context.store, [wallet]).freezenAmount) fail('钱包有进行中的交易，暂不可停用')
    wallet.status = isValid ? WalletStatus.inUse : WalletStatus.disabled
  }),

  answer(sendWalletCancelVerifyCode, ({ id }, context) => {
    const wallet = walletFor(context, id, 'unbind')
    requireEmpty(context.store, wallet)
    const key = codeKey('cancel', wallet, wallet.phone)
    sendSmsCode(context.store, wallet.phone, { key, about: `注销「${wallet.alias}」，` })
  }),
  answer(cancelWallet, ({ id, verifyCode }, context) => {
    const wallet = walletFor(context, id, 'unbind')
    // Checked again although the code was sent for an empty wallet, since money may have come in
    // between the two calls.
    requireEmpty(context.store, wallet)
    if (wallet.platform !== Platform.ccb)
      takeSmsCode(context.store, codeKey('cancel', wallet, wallet.phone), verifyCode)
    // The record stays, so past transactions can still refer to it. From here on companyWallet
    // treats the wallet as missing and the ledger refuses to move its money.
    wallet.isClosed = true
  }),

  answer(sendBindPhoneVerifyCode, (query, context) => {
    const { wallet, phone } = phoneToBind(context, query.id, query.phone)
    sendSmsCode(context.store, phone, { key: codeKey('bind', wallet, phone), about: `「${wallet.alias}」绑定手机号，` })
  }),
  answer(bindWalletPhone, (query, context) => {
    // Runs the same checks as the sending call, as the wallet may have been bound meanwhile. The
    // request must repeat the phone typed there, or the key won't match.
    const { wallet, phone } = phoneToBind(context, query.accountId, query.phone)
    takeSmsCode(context.store, codeKey('bind', wallet, phone), query.verifyCode)
    // A newly typed number replaces the stored one only here, after the code has been taken,
    // together with the flag.
    Object.assign(wallet, { phone, isPhoneBound: true })
  }),
  answer(sendUnbindPhoneVerifyCode, ({ id }, context) => {
    const wallet = ownWallet(context, id)
    if (!wallet.isPhoneBound) fail('该钱包还未绑定手机号')
    // The code goes to the phone that is bound now, so the owner must still have it to unbind.
    const key = codeKey('unbind', wallet, wallet.phone)
    sendSmsCode(context.store, wallet.phone, { key, about: `「${wallet.alias}」解绑手机号，` })
  }),
  answer(unbindWalletPhone, ({ accountId, verifyCode }, context) => {
    const wallet = ownWallet(context, accountId)
    takeSmsCode(context.store, codeKey('unbind', wallet, wallet.phone), verifyCode)
    // Only the flag is cleared. The number stays on the wallet, and phoneToBind offers it again
    // when none is typed.
    wallet.isPhoneBound = false
  }),

  answer(applySetPayPassword, ({ accountId }, context) => {
    const wallet = ownWallet(context, accountId)
    if (!wallet.isPhoneBound) fail('该钱包还未绑定手机号')
    // The link carries only the wallet's id and is issued with PAYMENT_LIFE, the same span that a
    // recharge gets.
    return passwordPage.link(context.store, { walletId: wallet.id }, PAYMENT_LIFE)
  }),
  answer(getPayPasswordSetStatus, ({ id }, context) => flag(companyWallet(context, id).tradePassword)),
]
