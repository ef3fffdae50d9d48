import { CertificateKind, Sex } from '@/areas/people/codes'
import { kindOfNumber } from '@/areas/people/rules/numberKinds'
import { contactPhone } from '@/areas/tenantContracts/rules/record'
import { normalizeCertificateNo } from '@/core/certificate'
import { pick } from '@/core/copy'
import { isLocked, isRequired, type FieldSetting } from '@/core/fieldConfig'
import { isGoodPhone } from '@/core/phone'
import type { OwnerFields } from './fields'
import { contactDetails, type OwnerDraft } from './owner'
import { isCompany } from './record'

// What follows from the owner until somebody chooses otherwise: the kinds of their numbers, and their payee.

const numbers = {
  certificateType: 'certificateNo',
  principalIdType: 'principalIdNo',
  payeePaymentType: 'payeePaymentNo',
} as const
type Kind = keyof typeof numbers

export const payeeCertificate = ['payeeIdType', 'payeeIdNo', 'payeeGender'] as const
export const payeeFields = ['payeePhone', ...payeeCertificate] as const

export type ProposedOwner = Pick<OwnerDraft, Kind | 'payeeName' | (typeof payeeFields)[number]>
export type OwnerChoices = Omit<OwnerDraft, keyof ProposedOwner> & Partial<ProposedOwner>

/** A record doesn't tell who chose its payee: one who reads as the owner stays the owner, whatever is corrected. */
export function choicesIn(owner: OwnerDraft): OwnerChoices {
  const { certificateType, principalIdType, payeePaymentType, ...rest } = owner
  const { name, certificateNo, principalIdNo, payeeName = '', payeePhone, payeeIdNo } = owner
  const { paymentNo, payeePaymentNo } = owner
  const usual = proposedPayee(owner)
  /** Somebody else is still known by their sex, also where the contract has no number of theirs. */
  const isTold =
    payeeName !== name &&
    (['payeeGender', 'payeeIdType'] as const).some(field => owner[field] && owner[field] !== usual[field])
  const chosen: OwnerChoices = {
    ...rest,
    payeeName,
    onRecord: {
      ...{ customerType: owner.customerType, name, phone: contactPhone(owner), paymentNo },
      ...{ payeeName, payeePhone, payeeIdNo },
      ...pick(owner, [...contactDetails, 'managerName', 'managerPhone']),
      ...{ certificateType, certificateNo, principalIdType, principalIdNo, payeePaymentType, payeePaymentNo },
      ...owner.onRecord,
    },
  }
  const follows = (ofPayee: string | undefined, own: string) => !ofPayee || (payeeName === name && ofPayee === own)
  if (payeeName === name) delete chosen.payeeName
  if (follows(payeePhone, contactPhone(owner))) delete chosen.payeePhone
  if (!isTold && follows(payeeIdNo, certificateNo)) for (const field of payeeCertificate) delete chosen[field]
  return chosen
}

/** Until somebody else is named, the owner is the payee. */
export function proposedPayee(owner: OwnerDraft): Pick<OwnerDraft, (typeof payeeFields)[number]> {
  const { gender, certificateType, certificateNo } = owner
  if (owner.payeeName !== owner.name) return { payeeGender: Sex.male, payeeIdType: CertificateKind.identityCard }
  const phone = contactPhone(owner)
  return {
    payeePhone: isGoodPhone(phone) ? phone : undefined,
    payeeGender: gender,
    payeeIdType: certificateType,
    payeeIdNo: normalizeCertificateNo(certificateNo, certificateType),
  }
}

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

/** The kind that alone will do, whatever the company has set. */
function onlyKind(kind: Kind, owner: OwnerDraft, { isShared, isSaved }: OwnerSetting) {
  if (kind === 'certificateType' && isCompany(owner)) return CertificateKind.creditCode
  const isOfSigner = kind === (isCompany(owner) ? 'principalIdType' : 'certificateType')
  return isShared && !isSaved && isOfSigner ? CertificateKind.identityCard : undefined
}

function settingOf(kind: Kind, setting: OwnerSetting): FieldSetting<number> | undefined {
  const { customerInfo, principalInfo, owner: payee } = setting.fields
  if (kind === 'payeePaymentType') return payee.paymentType
  if (keepsCertificates(setting) || (setting.isSaved && setting.isShared)) return undefined
  return (kind === 'certificateType' ? customerInfo.personal : principalInfo).certificateType
}

const isKind = (field: keyof ProposedOwner): field is Kind => field in numbers

/** The proposal holds, whatever was chosen. */
export function isFixed(field: keyof ProposedOwner, owner: OwnerDraft, setting: OwnerSetting): boolean {
  if (!isKind(field)) return false
  const configured = settingOf(field, setting)
  return onlyKind(field, owner, setting) !== undefined || (isLocked(configured) && Boolean(configured?.default))
}

export function proposedKind<Name extends Kind>(
  kind: Name,
  owner: OwnerDraft,
  setting: OwnerSetting,
): ProposedOwner[Name] | undefined {
  const { isSaved, isShared, fields } = setting
  // A company's code says nothing of the certificate of the person who takes its place.
  const isOther = kind === 'certificateType' && owner.onRecord?.customerType !== owner.customerType
  const known = isOther
    ? { kind: CertificateKind.identityCard }
    : { kind: owner.onRecord?.[kind], number: owner.onRecord?.[numbers[kind]] }
  const isAccount = kind === 'payeePaymentType'
  // A payee on record who has no account, and needs none, stays without.
  if (isAccount && isSaved && !known.kind && !isShared && !isRequired(fields.owner.paymentType)) return undefined
  // A certificate that is still to be typed begins with the usual kind.
  const present = isSaved || isAccount || known.number ? known.kind : undefined
  const certificate = { kind: present, number: owner[numbers[kind]] }
  const proposed = onlyKind(kind, owner, setting) ?? kindOfNumber(settingOf(kind, setting), certificate, known)
  return (proposed ?? known.kind) as ProposedOwner[Name] | undefined
}
