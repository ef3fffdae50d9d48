import type { RecordState } from '@/components/frame/useRecord'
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

interface Found {
  no: string
  bankName: string
}
/** What was found last for a card. */
const found = new WeakMap<object, Found>()
const isFoundFor = (card: object, no: string) => found.get(card)?.no === no

/**
 * Fills in the bank of the card's number. Where no bank knows that, one that was typed stays, and without it the answer is
 * false. Undefined when nobody could be asked, which says nothing of the number, and of which the user knows by then.
 */
export async function findBankName(card: { bankCardNo: string; bankName: string }): Promise<boolean | undefined> {
  const { bankCardNo: no } = card
  if (card.bankName && isFoundFor(card, no)) return true
  const reply = no ? await okReply(getBankName({ no })) : {}
  if (card.bankCardNo !== no) return undefined
  const bankName = reply?.data ?? ''
  if (bankName || card.bankName === found.get(card)?.bankName) card.bankName = bankName
  found.set(card, { no, bankName })
  return card.bankName !== '' || (reply && false)
}

/** The same with the bank's code. */
export async function findBank(card: {
  bankCardNo: string
  bankName: string
  bankCode: string
}): Promise<boolean | undefined> {
  const { bankCardNo } = card
  if (card.bankName && isFoundFor(card, bankCardNo)) return true
  const reply = bankCardNo ? await okReply(getBankNameCode({ bankCardNo })) : {}
  if (card.bankCardNo !== bankCardNo) return undefined
  const { bankName = '', bankCode = '' } = reply?.data ?? {}
  update(card, { bankName, bankCode: bankName && bankCode })
  found.set(card, { no: bankCardNo, bankName })
  if (reply && bankCardNo && !bankName) toast('请输入正确的银行卡号')
  return reply && bankName !== ''
}

const kinds = [
  { value: 1, title: '对公户' },
  { value: 0, title: '借记卡' },
]

interface WithCards {
  wallet: WalletAccount
  cards: BankCard[]
}

/** Leads through binding a further card, and answers it. Its number may come masked, so it is known by being new. */
export async function addCard(record: RecordState<WithCards>): Promise<BankCard | undefined> {
  const { wallet, cards } = record.data!
  const problem = cardLimitProblem(wallet, cards.length)
  if (problem) return void toast(problem)
  const isPublicAccount = takesBothKinds(wallet) ? await chooseRecord({ title: '银行卡类型', choices: kinds }) : 0
  if (typeof isPublicAccount !== 'number') return undefined
  if (!(await open('pages/wallet/addBankCard', { id: wallet.id, isPublicAccount }))) return undefined
  await record.reload()
  return record.data?.cards.find(({ id }) => !cards.some(card => card.id === id))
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
