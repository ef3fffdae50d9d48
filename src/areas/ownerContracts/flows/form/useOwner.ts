import type { MemberAccount, OwnerPayee } from '@/areas/people/api/customers'
import { CertificateKind, Sex, type CustomerType } from '@/areas/people/codes'
import { usePerson, type Held } from '@/areas/people/flows/usePerson'
import { noDetails, ofAgent } from '@/areas/people/rules/details'
import { kindOfCard, kindOfNumber } from '@/areas/people/rules/numberKinds'
import { proposeFrom } from '@/components/form/useChoices'
import { pick } from '@/core/copy'
import { isPrescribed, isRequired, type FieldSetting } from '@/core/fieldConfig'
import { contactPhone } from '@/areas/tenantContracts/rules/record'
import type { OwnerFields } from '../../rules/fields'
import { payeeFields, payeeParts, type OwnerDraft } from '../../rules/owner'
import { emptyOwner, isCompany } from '../../rules/record'

/** What the owner's data have to suit. */
export interface OwnerSetting {
  fields: OwnerFields
  /** The income is shared: it is paid out only to people with an identity card and an account. */
  isShared: boolean
  isElectronic: boolean
  /** The contract exists: it stays with its kind of owner, and an electronic one with its kinds of certificate. */
  isSaved?: boolean
}

export const keepsCertificates = ({ isSaved, isElectronic }: OwnerSetting) => Boolean(isSaved && isElectronic)
/** A save asks whether their identity number is right. */
export const isToBeVerified = ({ fields, isShared, isElectronic, isSaved }: OwnerSetting) =>
  (!isSaved && (isShared || isElectronic)) || isRequired(fields.customerInfo.personal.certificateType)

const numbers = { certificateType: 'certificateNo', principalIdType: 'principalIdNo' } as const

const nobody = (customerType: CustomerType): { [Field in keyof Required<OwnerDraft>]: OwnerDraft[Field] } => ({
  ...noDetails(),
  ...emptyOwner(),
  customerType,
  ...{ managerName: undefined, managerPhone: undefined, principalIdNo: undefined, fileIds: undefined },
  ...{ principalGender: Sex.male, principalIdType: CertificateKind.identityCard },
  ...{ payeeName: '', payeePhone: undefined, payeeIdNo: undefined, payeePaymentType: undefined },
  ...{ payeeGender: Sex.male, payeeIdType: CertificateKind.identityCard, payeeBankAccountType: undefined },
  ...{ payeePaymentNo: undefined, payeeBank: undefined, payeeSubBank: undefined },
  ...{ isProxy: 0, photos: {}, agentPhotos: {} },
})

/** The owner in a contract's form, with whoever signs for them and whoever gets their money. `known`: who they were so far. */
export function useOwner(
  customerType: CustomerType,
  held: Held<OwnerDraft>,
  setting: () => OwnerSetting,
  known: () => Partial<OwnerDraft> | undefined,
) {
  type Kind = keyof typeof numbers
  const company = isCompany({ customerType })
  const ofAccount = () => setting().fields.owner.paymentType

  /** The kind of certificate that alone will do, whatever the company has set. */
  function onlyKind(kind: Kind) {
    if (company && kind === 'certificateType') return CertificateKind.creditCode
    const isOfSigner = kind === (company ? 'principalIdType' : 'certificateType')
    return setting().isShared && !setting().isSaved && isOfSigner ? CertificateKind.identityCard : undefined
  }
  function settingOf(kind: Kind): FieldSetting<number> | undefined {
    const { fields, isShared, isSaved } = setting()
    if (keepsCertificates(setting()) || (isSaved && isShared)) return undefined
    return (kind === 'certificateType' ? fields.customerInfo.personal : fields.principalInfo).certificateType
  }
  const tellKind = (kind: Kind) => (form: OwnerDraft, record: Partial<OwnerDraft>) => {
    const recorded = { kind: record[kind], number: record[numbers[kind]] }
    return (
      onlyKind(kind) ?? kindOfNumber(settingOf(kind), { kind: recorded.kind, number: form[numbers[kind]] }, recorded)
    )
  }

  /** An account as the payee's, if the company pays to such. */
  function payable({ paymentType, bankAccountType, paymentNo, bank, subBank }: MemberAccount): OwnerPayee {
    if (isPrescribed(ofAccount()) && Number(ofAccount().default) !== Number(paymentType)) return {}
    return {
      ...{ payeePaymentType: paymentType, payeeBankAccountType: bankAccountType },
      ...{ payeePaymentNo: paymentNo, payeeBank: bank, payeeSubBank: subBank },
    }
  }
  const named = (owner: Partial<OwnerDraft>): OwnerPayee => ({
    ...{ payeePhone: contactPhone(owner), payeeGender: owner.gender },
    ...{ payeeIdType: owner.certificateType, payeeIdNo: owner.certificateNo },
  })
  /** Until somebody else is named, the owner is paid, and on their own account until another one is entered. */
  function payeeOf(form: OwnerDraft, known: Partial<OwnerDraft>): OwnerPayee {
    const isOwner = form.payeeName === form.name
    const isOnOwnAccount = isOwner || (!form.payeeName && form.paymentNo !== known.paymentNo)
    const own = { ...(isOwner && named(form)), ...(isOnOwnAccount && payable(form)) }
    return Object.assign({}, ...payeeParts.map(part => pick(known[part[0]] ? known : own, part))) as OwnerPayee
  }

  /** Whoever is chosen is paid on the account that the books know, in place of the contract's. */
  function onRecord(): Partial<OwnerDraft> | undefined {
    const [owner, { record }] = [known(), held]
    const isNewer = record?.name === owner?.payeeName && payable(record ?? {}).payeePaymentNo
    return isNewer ? { ...owner, ...pick({} as OwnerDraft, payeeParts[2]) } : owner
  }

  return usePerson<OwnerDraft>(held, {
    known: onRecord,
    derived: {
      certificateType: tellKind('certificateType'),
      principalIdType: tellKind('principalIdType'),
      payeeName: (form, { name, payeeName }) => (payeeName === name ? form.name : payeeName),
      ...proposeFrom(payeeFields, payeeOf),
      payeePaymentType(form, record) {
        const { payeePaymentType: kind, payeePaymentNo: number } = payeeOf(form, record)
        return kindOfNumber(ofAccount(), { kind, number: form.payeePaymentNo }, { kind, number })
      },
      payeeBankAccountType(form, record) {
        const { payeeBankAccountType: kind, payeePaymentNo } = payeeOf(form, record)
        return kindOfCard(form.payeePaymentType, { kind, number: payeePaymentNo })
      },
    },
    name: 'name',
    namedBy: {
      ...ofAgent('agentPhotos'),
      ...Object.fromEntries(payeeFields.map(field => [field, 'payeeName' as const])),
    },
    blank: () => nobody(customerType),
    ofForm: ['customerType', 'isProxy'],
    photos: ['photos', 'agentPhotos'],
    isFixed(field) {
      if (field === 'payeePaymentType') return isPrescribed(ofAccount())
      return field in numbers && (onlyKind(field as Kind) !== undefined || isPrescribed(settingOf(field as Kind)))
    },
  })
}

export type OwnerParty = ReturnType<typeof useOwner>
