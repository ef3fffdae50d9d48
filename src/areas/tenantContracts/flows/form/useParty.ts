import type { CustomerType } from '@/areas/people/codes'
import type { MemberAccount } from '@/areas/people/api/customers'
import { ofAgent, tell, usePerson, type Held } from '@/areas/people/flows/usePerson'
import { accountFields } from '@/areas/people/rules/details'
import { isSamePerson } from '@/areas/people/rules/identity'
import type { Fen } from '@/core/money'
import type { SignerForm } from '../../rules/convert'
import { isSignerFixed, proposedFields, proposedSigner } from '../../rules/defaults'
import type { ContractFields } from '../../rules/fields'
import { redirected } from '../../rules/invoice'
import { nobody, standing } from '../../rules/people'
import { contactPhone, identityOf } from '../../rules/record'
import { payable } from '../../rules/rent'

interface PartyOptions {
  fields: () => ContractFields | undefined
  /** Whom the contract names so far. */
  known: () => Partial<SignerForm>
  /** What is told under a phone. */
  facts: () => Record<string, Partial<SignerForm>>
  /** What they would pay without a subsidy follows it. */
  rent?: () => Fen | undefined
}

type Source = (form: SignerForm, known: Partial<SignerForm>) => Partial<SignerForm>

/** A contract's tenant of one kind, a person or an enterprise, with what the department's settings add to them. */
export function useParty(customerType: CustomerType, held: Held<SignerForm>, options: PartyOptions) {
  const { fields, facts, rent } = options
  const ofPhone: Source = form => facts()[contactPhone(form)] ?? {}
  const identify = (party: Partial<SignerForm>) => identityOf(party, customerType)
  /** Another phone brings the account under it. Whoever was typed over somebody gets none of theirs with the phone. */
  function accountOf(form: SignerForm, known: Partial<SignerForm>): MemberAccount {
    const record = held.record ?? options.known()
    const told: MemberAccount = ofPhone(form, known)
    const isKept =
      contactPhone({ ...record, customerType }) === contactPhone(form) &&
      (known.paymentNo || !isSamePerson(identify(record), identify(form)))
    return told.paymentNo && !isKept ? told : known
  }

  return usePerson(held, {
    known: options.known,
    told: {
      ...tell<SignerForm>(accountFields, accountOf),
      customerLableList: (form, known) =>
        known.customerLableList?.length ? undefined : ofPhone(form, known).customerLableList,
      ...tell<SignerForm>(proposedFields, (form, known) =>
        proposedSigner(form, fields(), { ...known, ...accountOf(form, known) }),
      ),
      invoiceInfo: (form, { invoiceInfo }) =>
        invoiceInfo && redirected(invoiceInfo, contactPhone({ ...options.known(), customerType }), contactPhone(form)),
      payablePrice: form => rent && payable(rent(), form.subsidyPrice),
    },
    identityOf: identify,
    ofOthers: ofAgent('principalPhotos'),
    blank: () => ({ ...nobody(), customerType }),
    stays: standing,
    papers: ['photos', 'principalPhotos'],
    kinds: ['certificateType', 'principalIdType', 'paymentType'],
    isFixed: field => (field === 'payablePrice' ? !!rent : isSignerFixed(field, { customerType }, fields())),
  })
}
