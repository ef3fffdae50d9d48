import { CustomerType } from '@/areas/people/codes'
import type { MemberAccount } from '@/areas/people/api/customers'
import { usePerson, type Held } from '@/areas/people/flows/usePerson'
import { accountFields, noDetails, ofAgent } from '@/areas/people/rules/details'
import { proposeFrom } from '@/components/form/useChoices'
import type { Fen } from '@/core/money'
import type { SignerForm } from '../../rules/convert'
import { isSignerFixed, proposedFields, proposedSigner } from '../../rules/defaults'
import type { ContractFields } from '../../rules/fields'
import { redirected } from '../../rules/invoice'
import { nobody, ofContract } from '../../rules/people'
import { contactPhone } from '../../rules/record'
import { payable } from '../../rules/rent'

/** Beside its account, an enterprise's form asks for the details of whoever signs. */
const ofSigner = Object.fromEntries(
  Object.keys(noDetails()).flatMap(field =>
    (accountFields as readonly string[]).includes(field) ? [] : [[field, 'managerName' as const]],
  ),
)

interface PartyOptions {
  fields: () => ContractFields | undefined
  /** Whom the contract names so far. */
  known: () => Partial<SignerForm>
  /** What is told under a phone. */
  facts: () => Record<string, Partial<SignerForm>>
  /** What they would pay without a subsidy follows it. */
  rent?: () => Fen | undefined
}

/** A contract's tenant of one kind, a person or an enterprise, with what the department's settings add to them. */
export function useParty(customerType: CustomerType, held: Held<SignerForm>, options: PartyOptions) {
  const { fields, facts, rent } = options
  const ofPhone = (form: SignerForm) => facts()[contactPhone(form)] ?? {}
  /** Another phone than the record's, if that is known, brings the account under it. An account that has been cleared doesn't come back with its phone. */
  function accountOf(form: SignerForm, known: Partial<SignerForm>): MemberAccount {
    // An enterprise's phone is that of whoever signs, who has an account of their own.
    if (customerType === CustomerType.enterprise) return known
    const record = held.record?.paymentNo ? held.record : options.known()
    const isOwn = record.paymentNo && (record.phone || form.phone) === form.phone
    return ofPhone(form).paymentNo && !isOwn ? ofPhone(form) : known
  }

  return usePerson(held, {
    known: options.known,
    derived: {
      ...proposeFrom(accountFields, accountOf),
      customerLableList: (form, known) =>
        known.customerLableList?.length ? undefined : ofPhone(form).customerLableList,
      ...proposeFrom(proposedFields, (form: SignerForm, known: Partial<SignerForm>) =>
        proposedSigner(form, fields(), { ...known, ...accountOf(form, known) }),
      ),
      invoiceInfo: (form, { invoiceInfo }) =>
        invoiceInfo && redirected(invoiceInfo, contactPhone({ ...options.known(), customerType }), contactPhone(form)),
      payablePrice: form => rent && payable(rent(), form.subsidyPrice),
    },
    name: 'name',
    namedBy: {
      ...ofAgent('principalPhotos'),
      ...(customerType === CustomerType.enterprise && ofSigner),
    },
    blank: () => ({ ...nobody(), customerType }),
    ofForm: ['customerType', 'payablePrice', ...ofContract],
    photos: ['photos', 'principalPhotos'],
    isFixed: field => (field === 'payablePrice' ? !!rent : isSignerFixed(field, { customerType }, fields())),
  })
}
