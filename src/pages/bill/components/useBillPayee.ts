import type { PayeeInfo } from '@/areas/bills/api/settlement'
import { AccountKind } from '@/areas/people/codes'
import { isSamePerson } from '@/areas/people/rules/identity'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { pick } from '@/core/copy'

const person = ['payeeType', 'name', 'phone'] as const
const account = ['paymentAccountType', 'bankAccountType', 'bankCardNo', 'bankName', 'branchBankName'] as const

export const newCard: PayeeInfo = {
  paymentAccountType: AccountKind.bankCard,
  bankAccountType: 1,
  bankCardNo: '',
  bankName: '',
  branchBankName: '',
}

/**
 * Whom a bill is paid to: its payer, until somebody chooses. Where only cards can be paid, an account of another kind is
 * put aside until it can be, or another one has been entered.
 */
export function useBillPayee(
  chosen: Partial<PayeeInfo>,
  payer: () => PayeeInfo,
  takesCardsOnly: () => boolean,
): PayeeInfo {
  const isAside = () =>
    takesCardsOnly() && chosen.paymentAccountType !== undefined && chosen.paymentAccountType !== AccountKind.bankCard

  /** What belongs to the payer goes to nobody who is typed over them. */
  const isPayer = (): boolean => isSamePerson(pick(payer(), ['name', 'phone']), { name: form.name, phone: form.phone })

  function proposedAccount(): PayeeInfo {
    const own = isPayer() ? payer() : newCard
    if (!takesCardsOnly()) return own
    const isCard = !own.paymentAccountType || own.paymentAccountType === AccountKind.bankCard
    return isCard && !isAside() ? { ...own, paymentAccountType: AccountKind.bankCard } : newCard
  }

  const { form }: Choices<object, PayeeInfo> = useChoices(
    chosen,
    {
      ...proposeFrom(person, payer),
      idNo: () => (isPayer() ? payer().idNo : ''),
      ...proposeFrom(account, proposedAccount),
    },
    { together: [account], isFixed: field => (account as readonly string[]).includes(field) && isAside() },
  )
  return form
}
