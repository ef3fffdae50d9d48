/*
 * Holds the withdrawal form and leads it to the payment screen. Wallet, amounts, cards and
 * settings arrive as one record, and the card, the type, the fee and the highest amount are
 * computed from it and the form. The form is kept as a draft per wallet. `submit` checks it, has
 * `hasAgreement` confirm that the card can be paid to, and opens `pages/wallet/withdraw` with all
 * that screen is to show and send.
 */
import { dateParts } from '@/core/date'
import { computed, reactive } from 'vue'
import { useDraft } from '@/components/form/useDraft'
import { useForm } from '@/components/form/useForm'
import { useSubmit } from '@/components/form/useSubmit'
import { confirm, openPopup } from '@/components/overlay/dialogs'
import { toast, withLoading } from '@/core/feedback'
import { formatYuan, type Fen } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { getWalletAccountSetting } from '@/areas/wallet/api/accounts'
import { applyWalletCardAgreement, listWalletBankCards, type BankCard } from '@/areas/wallet/api/cards'
import { Platform, WithdrawType } from '@/areas/wallet/codes'
import { addCard } from '@/areas/wallet/flows/cards'
import { pause, visitProvider } from '@/areas/wallet/flows/provider'
import { ifTold } from '@/areas/wallet/flows/useWallet'
import {
  availableOf,
  isWithdrawalFree,
  isWithdrawalHour,
  mostToWithdraw,
  withdrawalFee,
} from '@/areas/wallet/rules/amounts'
import { isWalletOperationSupported } from '@/areas/wallet/rules/operations'
import CardPicker from './CardPicker.vue'
import { usePayingWallet } from './usePayingWallet'

export function useWithdrawal(id: string) {
  const { record, payer } = usePayingWallet(id, 'withdraw', {
    cards: () => listWalletBankCards({ waId: id }),
    setting: () => ifTold(getWalletAccountSetting({ id }, { silent: true })),
  })
  const form = reactive({
    cardId: '',
    amount: undefined as Fen | undefined,
    bankRemark: '',
    type: WithdrawType.normal as WithdrawType,
  })
  useDraft(`withdraw/${id}`, form)

  const isYeepay = computed(() => record.data?.wallet.platform === Platform.yeepay)
  /** The first one, until somebody chooses; it stays in whatever order the cards come the next time. */
  const card = computed<BankCard | undefined>(before => {
    const cards = record.data?.cards ?? []
    const cardOf = (id: string | undefined) => cards.find(one => one.id === id)
    // The user's choice comes first, then the card shown before, then the first in the list. With
    // cards a, b and no choice, a is shown; if they next come as b, a, it is still a, and b only
    // when a is gone.
    return cardOf(form.cardId) ?? cardOf(before?.id) ?? cards[0]
  })
  const available = computed(() => availableOf(record.data?.amounts))
  // Without a setting the rate counts as 0 and the quick type isn't offered, so the form still
  // works for a normal withdrawal.
  const rate = computed(() => record.data?.setting?.withdrawRate ?? 0)
  const offersQuick = computed(() => !isYeepay.value && record.data?.setting?.isSupportQuickWithdraw === 1)
  // `form.type` may still say quick, from a draft for instance, when the wallet doesn't offer it.
  // Fee, limit and request therefore use this value and not the form's.
  const type = computed(() => (offersQuick.value ? form.type : WithdrawType.normal))
  const fee = computed(() => (form.amount ? withdrawalFee(form.amount, type.value, rate.value) : 0))
  const most = computed(() => mostToWithdraw(available.value, type.value, rate.value))
  const tooMuch = computed(() => `提现金额不能超过${formatYuan(most.value)}`)

  // A function, because the text of the limit changes with `most`. The card rule tests `card`, not
  // `form.cardId`, which stays empty while the first card is merely the default. An empty amount
  // fails the second rule and counts as 0 in the third.
  const { check } = useForm(form, () => [
    { field: 'cardId', message: '请选择提现银行卡', test: () => !!card.value },
    { field: 'amount', message: '请输入提现金额', test: ({ amount }) => !!amount },
    { field: 'amount', message: tooMuch.value, test: ({ amount = 0 }) => amount <= most.value },
  ])

  function chooseType(type: WithdrawType) {
    // The hour is tested when quick is chosen, and the form keeps its former type if it doesn't
    // fit.
    if (type === WithdrawType.quick && !isWithdrawalHour(dateParts().hour)) toast('仅支持06:00 - 24:00之间')
    else form.type = type
  }

  async function chooseCard() {
    const { wallet, cards } = record.data!
    const mayAdd = isWalletOperationSupported(wallet, 'bindCard')
    const chosen = await openPopup(CardPicker, { cards, chosenId: card.value?.id, mayAdd })
    if (chosen) form.cardId = chosen
    // `null` from the picker asks for a new card, while `undefined` means that it was closed and
    // changes nothing. If no card is added, the earlier choice stays.
    if (chosen === null) form.cardId = (await addCard(record))?.id ?? form.cardId
  }

  /** 通联支付 pays only to a card whose agreement is signed. */
  async function hasAgreement({ id: bankCardId, isAgreementSigned }: BankCard): Promise<boolean> {
    // Only an explicit 0 counts as unsigned; a card without this field passes.
    if (payer.value.platform !== Platform.allinpay || isAgreementSigned !== 0) return true
    const reply = await okReply(applyWalletCardAgreement({ walletAccountId: id, bankCardId }))
    if (!reply) return false
    const { isSignedContract, signUrl } = reply.data ?? {}
    // Nothing is left to sign when the contract exists already or no page for signing is given.
    if (isSignedContract || !signUrl) return true
    const question = {
      title: '签署提现协议',
      tips: '首次提现到该银行卡，需先在支付平台签署提现协议',
      confirmText: '去签署',
    }
    // After the visit the cards are loaded again, two seconds later, so that a fresh signature can
    // show. The result is false all the same: the user submits once more, and the reloaded card is
    // then judged anew.
    if ((await confirm(question)) && (await visitProvider(signUrl))) await withLoading(pause(2000).then(record.reload))
    return false
  }

  const { busy, submit } = useSubmit(async () => {
    if (!check() || !(await hasAgreement(card.value!))) return
    const { amount = 0, bankRemark } = form
    // 易宝 wallets send no `withdrawType`; the others send the computed one.
    const withdrawal = {
      accountId: id,
      amount,
      bankCardId: card.value!.id,
      bankRemark,
      withdrawType: isYeepay.value ? undefined : type.value,
    }
    const isFree = isWithdrawalFree(record.data!.wallet, card.value!, record.data!.setting)
    void open(
      'pages/wallet/withdraw',
      {},
      { payer: payer.value, withdrawal, card: card.value!, fee: fee.value, isFree },
    )
  })

  return { record, form, card, available, most, tooMuch, rate, fee, offersQuick, chooseType, chooseCard, busy, submit }
}
