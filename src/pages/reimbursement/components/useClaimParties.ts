import type { Payer } from '@/areas/bills/api/bills'
import type { BillParty } from '@/areas/bills/codes'
import { asPayer, payerLayout } from '@/areas/bills/rules/payee'
import type { ClaimParties } from '@/areas/payments/api/claims'
import { claimFieldDefaults, noObject, partyFields, type ClaimFields } from '@/areas/payments/rules/claims'
import { usePayee } from '@/areas/people/flows/usePayee'
import type { Held } from '@/areas/people/flows/usePerson'
import { kindOfNumber } from '@/areas/people/rules/numberKinds'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { employeeViewInfo } from '@/core/api/staff'
import { normalizeCertificateNo } from '@/core/certificate'
import type { IdName } from '@/core/endpoint'
import { withLoading } from '@/core/feedback'
import { okReply } from '@/core/request'

export interface HouseChoice {
  /** The department of the house that was chosen to bear the cost. */
  houseDeptId?: string
}

/** What people have entered of a claim's parties. */
export interface EnteredParties {
  parties: HouseChoice & Partial<ClaimParties>
  payee: Held<Payer>
  /** The employee who was proposed or chosen to get the money. */
  payeeId?: string
}

interface PartySources {
  /** What the claim says by itself. A new one has no kind yet. */
  own: () => Omit<ClaimParties, 'bizType'> & Partial<ClaimParties>
  /** Who gets the money until somebody chooses. */
  paid: () => Partial<Payer>
  settings?: () => ClaimFields
}

/** Who bears a claim's cost, who makes it and who gets the money. */
export function useClaimParties(
  entered: EnteredParties,
  { own, paid, settings = () => claimFieldDefaults }: PartySources,
) {
  const { form: parties }: Choices<HouseChoice, ClaimParties> = useChoices(
    entered.parties,
    {
      ...proposeFrom(partyFields, own),
      bizType: () => own().bizType ?? (Number(settings().dimension.default) as BillParty),
    },
    // No house stays with the cost of a project.
    { together: [['bizType', ...(Object.keys(noObject) as (keyof typeof noObject)[])]] },
  )

  /** In order already: what its rows put right would be taken for typed. */
  function inOrder(payer: Partial<Payer>): Partial<Payer> {
    const certificate = { kind: payer.payerIdType, number: payer.payerIdNo }
    const payerIdType = kindOfNumber(settings().receivePaymentIdType, certificate, certificate)
    return { ...payer, payerIdType, payerIdNo: normalizeCertificateNo(payer.payerIdNo, payerIdType) }
  }
  const { form: payee, take } = usePayee(entered.payee, payerLayout, () => inOrder(paid()))

  /** Whoever may not read a colleague's account gets only their name, and types the rest. */
  async function choosePayee(employee: IdName & { phone?: string }) {
    const { payerName, payerPhone, payerIdNo, paymentAccount } = payee
    // A stored claim tells by the phone alone who that is.
    const isPresent = entered.payeeId ? employee.id === entered.payeeId : employee.phone === payerPhone
    // Whoever stands there already keeps what was entered for them. Where nothing is, the answer may have been lost.
    if (isPresent && employee.name === payerName && (payerIdNo || paymentAccount)) return
    const known = await withLoading(okReply(employeeViewInfo({ id: employee.id }, { silent: true })))
    entered.payeeId = employee.id
    take(inOrder(asPayer(employee, known?.data)))
  }

  return { parties, payee, choosePayee }
}
