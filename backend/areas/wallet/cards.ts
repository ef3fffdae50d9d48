/*
 * Manages what is attached to a wallet: bank cards, their withdrawal agreements and terminals.
 * Both binding requests share one routine, which checks the card against the wallet and ends in
 * addCard. Requests that name only a card or terminal load that record first and then ask
 * walletFor about the wallet stored on it, so the right is checked on the wallet that really holds
 * it. Signing happens on an outside page that updates the same card record.
 */
import { bindTerminal, listTerminals, unbindTerminal } from '@/areas/wallet/api/accounts'
import {
  applyWalletCardAgreement,
  bindBankCard,
  listWalletBankCards,
  saveBindCompanyAccount,
  unbindBankCard,
  type BankCard,
  type CardBinding,
} from '@/areas/wallet/api/cards'
import { HolderType, Platform, WalletStatus } from '@/areas/wallet/codes'
import { cardLimitProblem } from '@/areas/wallet/rules/cards'
import { timeTodate } from '@/core/date'
import { maskNumber } from '@/core/text'
import { answer, fail, type Context } from '../../context'
import { nameOfBank } from '../../core/lookups'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { takeSmsCode } from '../accounts/smsCodes'
import { outsidePage } from '../outside/pages'
import { walletFor } from './access'
import type { Card, Wallet } from './model'

type Numbered = Pick<BankCard, 'bankName' | 'bankCardNo'>

/**
 * Shows the last four digits only: a number ending in 6789 appears as the bank's name followed by
 * (6789).
 */
export const cardName = ({ bankName, bankCardNo }: Numbered) => `${bankName}(${bankCardNo.slice(-4)})`

export function addCard(store: Store, wallet: Wallet, card: Numbered & Partial<BankCard>): Card {
  const isPublicAccount = flag(card.isPublicAccount)
  // Order matters here. Fields above the spread are defaults that the card may override; those
  // below always win, so the wallet id, the normalised flag and the masked identity number can't
  // be replaced by the card's own values.
  return store.wallet.cards.add({
    id: store.newId(),
    isAllowUnbind: flag(!isPublicAccount),
    isAgreementSigned: flag(wallet.platform !== Platform.allinpay),
    ...card,
    walletId: wallet.id,
    isPublicAccount,
    cardholder: card.cardholder || wallet.holderName,
    idCardNo: maskNumber(card.idCardNo || wallet.idCardNo, 1),
  })
}

/** The security code of a credit card is passed on to the bank and never kept. */
function bind(binding: CardBinding, context: Context): void {
  const { store } = context
  const { bankCardNo, isPublicAccount, cardholder, idCardNo, bankReservedPhone, validThru } = binding
  const { bankAccountName, branchBankName, branchNumber } = binding
  const wallet = walletFor(context, binding.bindAccountId, 'bindCard')
  // The right to bind isn't enough: the wallet must be in use at this moment.
  if (wallet.status !== WalletStatus.inUse) fail('钱包开通后才可绑定银行卡')
  // The number of a company's account needn't tell its bank.
  const typedBank = isPublicAccount && wallet.platform !== Platform.yeepay && binding.bankName
  // The number must have 12 to 30 digits. The bank looked up from it comes before the typed name,
  // which counts only for a public account outside yeepay. With neither, the number is refused.
  const bankName =
    (/^\d{12,30}$/.test(bankCardNo) && (nameOfBank(bankCardNo) || typedBank)) || fail('请输入正确的银行卡号')
  // Month and year, as the card has them.
  if (validThru && `20${validThru.slice(2)}${validThru.slice(0, 2)}` < timeTodate('Ym', store.now()))
    fail('该信用卡已过有效期')
  // Covers this wallet only, so the same card may be bound to another one. The count passed to
  // cardLimitProblem doesn't yet include the new card.
  const bound = store.wallet.cards.by('wallet', wallet.id)
  if (bound.some(card => card.bankCardNo === bankCardNo)) fail('该银行卡已绑定')
  const problem = cardLimitProblem(wallet, bound.length)
  if (problem) fail(problem)
  const isEnterprise = wallet.userType === HolderType.enterprise
  if (isPublicAccount && !isEnterprise) fail('个人钱包不可绑定对公户')
  // Left until last, so a binding refused for another reason never gets as far as taking the code.
  if (wallet.platform === Platform.yeepay && isEnterprise && !isPublicAccount)
    takeSmsCode(store, wallet.phone, binding.verifyCode)
  // Fields are picked by name instead of spreading the binding, which keeps codes out of the
  // stored card.
  const holder = { cardholder, idCardNo, bankReservedPhone, bankAccountName, isPublicAccount: flag(isPublicAccount) }
  addCard(store, wallet, { ...holder, bankCardNo, bankName, branchBankName, branchNumber, validThru })
}

const agreementPage = outsidePage('cardAgreement', (store, { cardId }: { cardId: string }) => {
  // The card may have been unbound after the link was handed out.
  const card = store.wallet.cards.get(cardId) ?? fail('银行卡已解绑')
  return {
    title: '账户提现协议',
    facts: [
      ['持卡人', card.cardholder ?? '-'],
      ['银行卡', cardName(card)],
    ],
    paragraphs: ['授权支付机构将钱包内的资金提现至该银行卡。'],
    actions: {
      sign: {
        label: '同意并签署',
        // Changes the stored card, so the next applyWalletCardAgreement reports it as signed and
        // gives no link.
        run() {
          card.isAgreementSigned = 1
          return '签署成功，请返回应用'
        },
      },
    },
  }
})

export const cardHandlers = [
  answer(listWalletBankCards, ({ waId }, context) => [
    ...context.store.wallet.cards.by('wallet', walletFor(context, waId, 'bankCard', 'withdraw').id),
  ]),
  answer(bindBankCard, bind),
  answer(saveBindCompanyAccount, bind),

  answer(unbindBankCard, ({ id }, context) => {
    const { cards } = context.store.wallet
    const card = cards.get(id) ?? fail('银行卡不存在或已解绑')
    walletFor(context, card.walletId, 'bankCard')
    // addCard clears this flag for public accounts by default, so those normally stop here.
    if (!card.isAllowUnbind) fail('企业银行卡不支持解绑')
    cards.remove(card)
  }),

  answer(applyWalletCardAgreement, ({ walletAccountId, bankCardId }, context) => {
    const { store } = context
    const card = store.wallet.cards.get(bankCardId)
    // A missing card has no walletId and so fails the same comparison as a card of another wallet.
    // That reveals nothing about other wallets' cards, and below this line the card is known to
    // exist.
    if (card?.walletId !== walletFor(context, walletAccountId, 'withdraw').id) fail('银行卡不存在或已解绑')
    if (card.isAgreementSigned) return { isSignedContract: 1 }
    return { isSignedContract: 0, signUrl: agreementPage.link(store, { cardId: card.id }) }
  }),

  answer(listTerminals, ({ id }, context) => [
    ...context.store.wallet.terminals.by('wallet', walletFor(context, id, 'terminal').id),
  ]),

  answer(bindTerminal, ({ accountId, type, merchantNo, terminalNo }, context) => {
    const { store } = context
    const walletId = walletFor(context, accountId, 'terminal').id
    // Looks through the terminals of all wallets, unlike the card check, because a terminal may
    // belong to one wallet at a time.
    if (store.wallet.terminals.all().some(other => other.terminalNo === terminalNo)) fail('该终端已被绑定')
    store.wallet.terminals.add({ id: store.newId(), walletId, type, merchantNo, terminalNo })
  }),

  answer(unbindTerminal, ({ id }, context) => {
    const { terminals } = context.store.wallet
    const terminal = terminals.get(id) ?? fail('终端不存在或已解绑')
    // Called for its refusal alone; it must come before the removal.
    walletFor(context, terminal.walletId, 'terminal')
    terminals.remove(terminal)
  }),
]
