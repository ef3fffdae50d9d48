import { confirm, notice } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { getBankName, getBankNameCode } from '@/core/api/lookups'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import type { WalletAccount } from '../api/accounts'
import { unbindBankCard, type BankCard } from '../api/cards'
import { cardLimitProblem, takesBothKinds } from '../rules/cards'

/** The number that a card's bank was found for. */
const foundFor = new WeakMap<object, string>()

/**
 * Fills in the bank of the card's number, or empties it. False when no bank knows the number; undefined when nobody could
 * be asked, which says nothing of the number, and of which the user knows by then.
 */
export async function findBankName(card: { bankCardNo: string; bankName: string }): Promise<boolean | undefined> {
  const { bankCardNo: no } = card
  if (card.bankName && foundFor.get(card) === no) return true
  const reply = no ? await okReply(getBankName({ no })) : {}
  if (card.bankCardNo !== no) return undefined
  card.bankName = reply?.data ?? ''
  foundFor.set(card, no)
  return reply && card.bankName !== ''
}

/** The same with the bank's code. */
export async function findBank(card: {
  bankCardNo: string
  bankName: string
  bankCode: string
}): Promise<boolean | undefined> {
  const { bankCardNo } = card
  if (card.bankName && foundFor.get(card) === bankCardNo) return true
  const reply = bankCardNo ? await okReply(getBankNameCode({ bankCardNo })) : {}
  if (card.bankCardNo !== bankCardNo) return undefined
  const { bankName = '', bankCode = '' } = reply?.data ?? {}
  update(card, { bankName, bankCode: bankName && bankCode })
  foundFor.set(card, bankCardNo)
  if (reply && bankCardNo && !bankName) toast('请输入正确的银行卡号')
  return reply && bankName !== ''
}

const kinds = [
  { value: 1, title: '对公户' },
  { value: 0, title: '借记卡' },
]

/** Leads through binding a further card to those that are `bound`, and answers its number. */
export async function addCard(wallet: WalletAccount, bound: number): Promise<string | undefined> {
  const problem = cardLimitProblem(wallet, bound)
  if (problem) return void toast(problem)
  const isPublicAccount = takesBothKinds(wallet) ? await chooseRecord({ title: '银行卡类型', choices: kinds }) : 0
  if (typeof isPublicAccount !== 'number') return undefined
  return (await open('pages/wallet/addBankCard', { id: wallet.id, isPublicAccount }))?.bankCardNo
}

export async function unbindCard({ id, bankName, bankCardNo, isAllowUnbind }: BankCard): Promise<boolean> {
  if (isAllowUnbind !== 1) {
    await notice({ title: '企业银行卡不支持解绑', tips: '如需变更请联系对接商务', confirmText: '关闭' })
    return false
  }
  const isUnbound = await confirm({
    title: `确定要解绑「${bankName || '-'}(${bankCardNo || '-'})」吗？`,
    tips: '解绑后，不可恢复，请谨慎操作',
    icon: 'warning',
    danger: '解绑',
    submit: async () => !!(await okReply(unbindBankCard({ id }))),
  })
  if (isUnbound) toast('解绑成功!')
  return isUnbound
}
