/*
 * Takes requests to move money out of a wallet, to a bank card or to another wallet. Each handler
 * gets the wallet through `walletFor`, checks the amount and describes a payment, which
 * `startPayment` then carries out. Whether that description has a `verify` decides the rest: with
 * it the payment is completed in the same request, without it `startPayment` asks for a
 * confirmation that follows later. `preApplyTransfer` belongs to the first way and sends the code
 * that `applyTransfer` takes.
 */
import { listTransferTargetWallets } from '@/areas/wallet/api/accounts'
import {
  applyTransfer,
  applyWithdraw,
  getTransactionVerifyMode,
  preApplyTransfer,
  type BatchPayment,
  type Transfer,
} from '@/areas/wallet/api/transactions'
import { BelongType, Platform, WithdrawType } from '@/areas/wallet/codes'
import { isWithdrawalFree, totalOf, withdrawalFee } from '@/areas/wallet/rules/amounts'
import { formatYuan, type Fen } from '@/core/money'
import { requireAmount } from '../../checks'
import { answer, fail } from '../../context'
import { nameOfBank } from '../../core/lookups'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { sendSmsCode, takeSmsCode } from '../accounts/smsCodes'
import { authorisationOf, walletFor } from './access'
import { toReceivingWallet } from './accounts'
import { cardName } from './cards'
import { requireFunds } from './ledger'
import type { Wallet } from './model'
import { startPayment } from './payments'
import { walletsInUse } from './state'

/** Only what the wallet holds limits what can leave it. */
const asHeld = { max: Number.MAX_SAFE_INTEGER }

/** A code that is sent beforehand holds for one amount. */
const transferCodeKey = (wallet: Wallet, amount: Fen) => `wallet/transfer/${wallet.id}/${amount}`

/**
 * The receiver is given as `payeeId`, so the money lands in a wallet; `toCards` names a `party`
 * instead.
 */
function toWallet(store: Store, { amount, receiveAccountId, summary }: Transfer) {
  const payee = store.wallet.accounts.get(receiveAccountId) ?? fail('收款钱包不存在')
  return { amount: requireAmount(amount, '转账金额', asHeld), payeeId: payee.id, summary: summary || '钱包转账' }
}

/**
 * Makes one transaction of the whole batch, with a line of `detail` for each receiver. One bad
 * card number or amount refuses the batch before anything is stored, and the message gives the
 * receiver's position, counted from 1.
 */
function toCards(wallet: Wallet, { yeepayList: payees }: BatchPayment) {
  if (wallet.platform !== Platform.yeepay) fail('当前钱包暂不支持该操作')
  const lines = payees.map(({ receiverName, bankCardNo, amount, summary }, index) => {
    const name = `收款方${index + 1}的`
    const bankName = nameOfBank(bankCardNo) || fail(`${name}银行卡号不正确`)
    const paid = formatYuan(requireAmount(amount, `${name}付款金额`, asHeld))
    return [receiverName, cardName({ bankName, bankCardNo }), paid, summary].filter(Boolean).join(' ')
  })
  // With three receivers this is the first one's name followed by 等3人; with one it is the name
  // alone. The list must not be empty.
  const party = payees[0]!.receiverName + (payees.length > 1 ? `等${payees.length}人` : '')
  return { amount: totalOf(payees), party, summary: '付款到银行卡', detail: lines.join('\n') }
}

export const outgoingHandlers = [
  answer(getTransactionVerifyMode, ({ id }, context) => {
    const wallet = walletFor(context, id)
    const { transactionVerifyMode } = authorisationOf(wallet, context.me.employee.empId)!
    // Tells only whether there is a trade password; the hash stays here.
    return { transactionVerifyMode, isSetPayPwd: flag(wallet.tradePassword) }
  }),

  answer(listTransferTargetWallets, ({ id }, context) =>
    walletsInUse(context.store, walletFor(context, id, 'transfer').tenantId)
      .filter(wallet => wallet.id !== id)
      .map(wallet => toReceivingWallet(context.store, wallet)),
  ),

  answer(applyWithdraw, ({ accountId, bankCardId, bankRemark, withdrawType, ...query }, context) => {
    const { store } = context
    const wallet = walletFor(context, accountId, 'withdraw')
    const amount = requireAmount(query.amount, '提现金额', asHeld)
    const card = store.wallet.cards.get(bankCardId)
    // One test covers a card that doesn't exist and a card of another wallet, with the same answer
    // for both.
    if (card?.walletId !== wallet.id) fail('银行卡不存在或已解绑')
    // Only an explicit 0 refuses; a card without this field passes.
    if (card.isAgreementSigned === 0) fail('请先签署该银行卡的提现协议')
    const isQuick = withdrawType === WithdrawType.quick
    if (isQuick && wallet.setting.isSupportQuickWithdraw !== 1) fail('该钱包未开通快速提现')

    const isFree = isWithdrawalFree(wallet, card, wallet.setting)
    // A free withdrawal still gets a function, one that checks nothing, because `startPayment`
    // would take its absence as a reason to ask for a code. The code is looked up under the phone
    // number, unlike the one for a transfer.
    const verify = () => (isFree ? undefined : takeSmsCode(store, wallet.phone, query.verifyCode))
    // `verify` has three outcomes. A free withdrawal completes at once, one on `Platform.yeepay`
    // completes if the code sent along is right, and any other is left undefined and waits for
    // confirmation.
    const payment = {
      walletId: wallet.id,
      type: BelongType.withdrawal,
      amount,
      fee: withdrawalFee(amount, withdrawType, wallet.setting.withdrawRate),
      party: cardName(card),
      summary: isQuick ? '快速提现' : '提现',
      detail: bankRemark && `银行附言：${bankRemark}`,
      verify: isFree || wallet.platform === Platform.yeepay ? verify : undefined,
    }
    return startPayment(context, payment, query)
  }),

  answer(preApplyTransfer, (query, context) => {
    const wallet = walletFor(context, query.accountId, 'transfer')
    // A transfer to a wallet has `amount`, a batch has `totalAmount`.
    const typed = 'amount' in query ? query.amount : query.totalAmount
    const amount = requireAmount(typed, '转账金额', asHeld)
    // Checked before the SMS, so that no code goes out for a sum the wallet can't pay.
    requireFunds(context.store, { payerId: wallet.id, amount })
    const about = `「${wallet.alias}」转账${formatYuan(amount)}，`
    sendSmsCode(context.store, wallet.phone, { key: transferCodeKey(wallet, amount), about })
  }),

  answer(applyTransfer, (query, context) => {
    const { store } = context
    const wallet = walletFor(context, query.accountId, 'transfer')
    const entry = 'yeepayList' in query ? toCards(wallet, query) : toWallet(store, query)
    // The key uses the amount worked out from the request itself. A code sent for 50000 fen is
    // therefore not found when the lines of a batch add up to 60000.
    const verify = () => takeSmsCode(store, transferCodeKey(wallet, entry.amount), query.verifyCode)
    const payment = { ...entry, walletId: wallet.id, type: BelongType.transfer }
    return startPayment(context, wallet.platform === Platform.yeepay ? { ...payment, verify } : payment, query)
  }),
]
