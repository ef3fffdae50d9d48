import { getBankName } from '@/core/api/lookups'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { BANK_UNKNOWN, isBankCard, payeePatch, readPayee, type Payee, type PayeeLayout } from '../rules/payee'

/** The account number that a record's bank belongs to. */
const numbers = new WeakMap<object, string>()
const numberIn = (record: object, layout: PayeeLayout) => (readPayee(record, layout).accountNo ?? '').replace(/\s/g, '')

/** Whoever types the same number again, or only passes through its row, keeps the bank as it is. */
export const enterNumber = (record: object, layout: PayeeLayout): unknown =>
  numbers.set(record, numberIn(record, layout))

/**
 * No other bank stays with a new number: money sent there comes back late, or never. The answer is a card that no bank knows.
 */
export async function followNumber(
  record: object,
  layout: PayeeLayout,
  write: (changes: Payee) => unknown = changes => update(record, payeePatch(changes, layout)),
): Promise<string | undefined> {
  const no = numberIn(record, layout)
  const payee = readPayee(record, layout)
  const { accountNo, bank, branch } = payee
  // It may have been copied in groups.
  if (accountNo && no !== accountNo) write({ accountNo: no })
  const isNew = no !== (numbers.get(record) ?? '')
  if (!isBankCard(payee) || (!isNew && (bank || !no))) return undefined
  numbers.set(record, no)
  // At once, since the user may name the bank before the answer comes.
  if (isNew && (bank || branch)) write({ bank: '', branch: '' })
  if (!no) return undefined
  const reply = await okReply(getBankName({ no }, { silent: true }))
  const present = readPayee(record, layout)
  if (no !== present.accountNo) return undefined
  const found = reply?.data
  if (found && found !== present.bank) write({ bank: found, branch: found === bank ? branch : '' })
  if (!found) toast(reply ? (layout.unknownCard ?? '未查到该卡号的所属银行，请核对') : BANK_UNKNOWN)
  return reply && !found ? no : undefined
}

/** As it stood when its row got the focus, which only one row has. */
let former = ''

export const enterBank = (bank = ''): void => void (former = bank)

/** Whether the branch has to go, since another bank was typed. The same one's name may also have been completed. */
export function leavesBranch(bank = '', branch = ''): boolean {
  const isOther = !!branch && !!former && !bank.includes(former)
  if (isOther) toast('所属银行已变更，请重新填写支行')
  return isOther
}
