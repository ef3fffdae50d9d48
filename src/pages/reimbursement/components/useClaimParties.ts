import { computed } from 'vue'
import type { Payer } from '@/areas/bills/api/bills'
import type { BillParty } from '@/areas/bills/codes'
import { payerLayout } from '@/areas/bills/rules/payee'
import type { ClaimParties } from '@/areas/payments/api/claims'
import { claimFieldDefaults, noObject, partyFields, type ClaimFields } from '@/areas/payments/rules/claims'
import { AccountKind, CertificateKind } from '@/areas/people/codes'
import { kindOfNumber } from '@/areas/people/rules/numberKinds'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { useLookup } from '@/components/form/useLookup'
import { confirm } from '@/components/overlay/dialogs'
import { employeeViewInfo, type EmployeePayee } from '@/core/api/staff'
import { normalizeCertificateNo } from '@/core/certificate'
import type { IdName } from '@/core/endpoint'
import { session } from '@/core/session'
import { withoutMasked } from '@/core/text'

type Employee = IdName & { phone?: string }

export interface PartyChoices {
  /** The employee who was chosen to get the money. */
  payee?: Employee
  /** The department of the house that was chosen to bear the cost. */
  houseDeptId?: string
}

const payeeFields = Object.values(payerLayout.keys) as (keyof Payer & keyof ClaimParties)[]
const DEBIT_CARD = 1

/** Whoever may not read a colleague's account gets only their name, and types the rest. */
function accountOf({ name, phone = '' }: Employee, known: Partial<EmployeePayee> = {}): Partial<Payer> {
  return withoutMasked({
    payerName: known.name || name,
    payerPhone: known.phone || phone,
    payerIdType: known.idType ?? CertificateKind.identityCard,
    payerIdNo: known.idCardNo ?? '',
    paymentAccountType: known.payeePaymentType,
    bankAccountType: known.payeeBankAccountType,
    paymentAccount: known.payeePaymentNo ?? '',
    bankName: known.payeeBank ?? '',
    branchBankName: known.payeeSubBank ?? '',
  })
}

interface PartySources {
  /** What the claim says by itself. A new one has no kind yet. */
  own: () => Omit<ClaimParties, 'bizType'> & Partial<ClaimParties>
  /** Whether the money goes to the applicant. */
  paysApplicant?: (applyId: string) => boolean
  settings?: () => ClaimFields
}

/** Who bears a claim's cost, who makes it and who gets the money. */
export function useClaimParties(
  chosen: PartyChoices & Partial<ClaimParties>,
  { own, paysApplicant = () => false, settings = () => claimFieldDefaults }: PartySources,
) {
  const { form, isChosen, release }: Choices<PartyChoices, ClaimParties> = useChoices(
    chosen,
    {
      ...proposeFrom(partyFields, own),
      ...proposeFrom(payeeFields, () => payee.value),
      bizType: () => own().bizType ?? (Number(settings().dimension.default) as BillParty),
    },
    {
      // One person's account never stays under another's name, nor a house with the cost of a project.
      together: [payeeFields, ['bizType', ...(Object.keys(noObject) as (keyof typeof noObject)[])]],
    },
  )

  const employee = computed((): Employee | undefined => {
    const { payee, applyId: id, applyEmpName: name } = form
    const me = session.employee.value
    return payee ?? (paysApplicant(id) ? { id, name, phone: me?.empId === id ? me.phone : '' } : undefined)
  })
  const known = useLookup(
    () => employee.value?.id ?? '',
    id => (id ? employeeViewInfo({ id }, { silent: true }) : undefined),
  )
  /** In order already: what its rows put right would be taken for typed. */
  const payee = computed((): Partial<Payer> => {
    const found = employee.value ? accountOf(employee.value, known.value?.data) : own()
    const certificate = { kind: found.payerIdType, number: found.payerIdNo }
    const payerIdType = kindOfNumber(settings().receivePaymentIdType, certificate, certificate)
    const paymentAccountType = found.paymentAccountType || (form.payee && AccountKind.bankCard)
    const isNewCard = paymentAccountType === AccountKind.bankCard && !found.paymentAccount
    return {
      ...found,
      paymentAccountType,
      payerIdType,
      payerIdNo: normalizeCertificateNo(found.payerIdNo, payerIdType),
      bankAccountType: found.bankAccountType || (isNewCard ? DEBIT_CARD : undefined),
    }
  })

  function choosePayee(chosen: Employee | undefined) {
    // Whoever stands there already keeps the account that was typed for them.
    const isPresent = chosen && chosen.id === employee.value?.id && chosen.name === form.payerName
    form.payee = chosen
    if (!isPresent) release('payerName')
  }

  /** Whom somebody has chosen to get the money isn't changed unasked. */
  async function changeApplicant() {
    const { applyId, applyEmpName, payerName } = form
    const follows = paysApplicant(applyId)
    const isSettled = !form.payee && !isChosen('payerName') && (follows || applyId === own().applyId)
    if (isSettled || payerName === applyEmpName) return
    const tips = `收款人仍为${payerName || '已填写的账号'}，是否改为申请人${applyEmpName}？`
    if (await confirm({ title: '更换收款人', tips, confirmText: '更换', cancelText: '保留' }))
      choosePayee(follows ? undefined : { id: applyId, name: applyEmpName })
  }

  return { parties: form, choosePayee, changeApplicant }
}
