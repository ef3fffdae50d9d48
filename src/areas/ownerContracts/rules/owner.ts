import type { EnterpriseMember, Member } from '@/areas/people/api/customers'
import type { CustomerType } from '@/areas/people/codes'
import { accountFields, agentFields } from '@/areas/people/rules/details'
import { withoutCard } from '@/areas/people/rules/payee'
import { otherFiles, photoFiles, photoSchemes, photosFromFiles, type IdentityPhotos } from '@/areas/people/rules/photos'
import { contactPhone } from '@/areas/tenantContracts/rules/record'
import type { FileRecord } from '@/core/api/files'
import { normalizeCertificateNo } from '@/core/certificate'
import { pick, withEmptied } from '@/core/copy'
import { flag } from '@/core/number'
import type { OwnerEdit } from '../api/operations'
import type { OwnerSigner, OwnerView } from '../api/record'
import { isCompany } from './record'

/** The owner while a form holds them. */
export interface OwnerDraft extends OwnerSigner {
  isProxy: 0 | 1
  photos: IdentityPhotos
  agentPhotos: IdentityPhotos
}

export const hasAgent = (owner: Pick<OwnerDraft, 'customerType' | 'isProxy'>): boolean =>
  isCompany(owner) || owner.isProxy === 1
export const schemeOf = (owner: Partial<OwnerSigner>) =>
  isCompany(owner) ? photoSchemes.enterprise : photoSchemes.person

const contactFields = [
  ...(['postalAddress', 'emergencyType', 'emergencyName', 'emergencyPhone'] as const),
  ...accountFields,
]
/** A number of the payee, and what belongs to it. */
export const payeeParts = [
  ['payeePhone'],
  ['payeeIdNo', 'payeeIdType', 'payeeGender'],
  ['payeePaymentNo', 'payeePaymentType', 'payeeBankAccountType', 'payeeBank', 'payeeSubBank'],
] as const
export const payeeFields = payeeParts.flat()

/** What a contract's form sends of the owner as its signer, and beside that of them as a customer. */
export const signerFields = [
  ...(['customerType', 'name', 'phone', 'gender', 'certificateType', 'certificateNo', 'fileIds'] as const),
  ...contactFields,
  ...agentFields,
  ...(['payeeName'] as const),
  ...payeeFields,
]
export const profileFields = [
  ...contactFields,
  ...(['nation', 'province', 'city', 'email', 'educationId', 'politicalOutlook'] as const),
  ...(['profession', 'employer', 'employerAddress'] as const),
]

/**
 * An owner on record. It doesn't tell who chose the payee: one who reads as the owner follows them, but for what the record
 * has for the payee alone.
 */
export function ownerOnRecord<Signer extends Partial<OwnerSigner>>(
  signer: Signer,
  isProxy: 0 | 1 = 0,
  files: readonly FileRecord[] = [],
): Signer & Omit<OwnerDraft, keyof OwnerSigner> {
  const own = { payeePhone: contactPhone(signer), payeeIdNo: signer.certificateNo, payeePaymentNo: signer.paymentNo }
  const followed = payeeParts.filter(([number]) => !signer[number] || signer[number] === own[number]).flat()
  return {
    ...{ ...signer, payeeName: signer.payeeName ?? '' },
    ...(signer.payeeName === signer.name && Object.fromEntries(followed.map(field => [field, undefined]))),
    isProxy,
    photos: photosFromFiles(files, schemeOf(signer)),
    agentPhotos: photosFromFiles(files, photoSchemes.principal),
  }
}

/** A former customer as the owner. `onlyIdentityCards`: their certificate isn't taken over. */
export function customerAsOwner(
  customer: Member | EnterpriseMember,
  customerType: CustomerType,
  onlyIdentityCards: boolean,
): Partial<OwnerDraft> {
  const known: Partial<Member> = { ...customer, ...('manageInfo' in customer && customer.manageInfo) }
  const company = isCompany({ customerType })
  return ownerOnRecord(
    {
      ...pick(known as Partial<OwnerSigner>, [...signerFields, ...profileFields]),
      customerType,
      ...(onlyIdentityCards && !company && { certificateType: undefined, certificateNo: undefined }),
      payeeName: known.payeeName || known.name,
    },
    flag(!company && Boolean(known.managerName && known.managerPhone !== undefined)),
    customer.fileList,
  )
}

const NO_AGENT = {
  ...{ managerName: '', managerPhone: '', principalIdNo: '' },
  ...{ principalGender: undefined, principalIdType: undefined },
}

const papersOf = (draft: OwnerDraft): FileRecord[] => [
  ...photoFiles(draft.photos, schemeOf(draft)),
  ...(hasAgent(draft) ? photoFiles(draft.agentPhotos, photoSchemes.principal) : []),
]

export function ownerToWire(draft: OwnerDraft): OwnerSigner {
  const { isProxy: _isProxy, photos: _photos, agentPhotos: _agents, ...owner } = draft
  return {
    ...owner,
    ...withoutCard(owner),
    certificateNo: normalizeCertificateNo(owner.certificateNo, owner.certificateType),
    principalIdNo: normalizeCertificateNo(owner.principalIdNo, owner.principalIdType),
    payeeIdNo: normalizeCertificateNo(owner.payeeIdNo, owner.payeeIdType),
    ...(!hasAgent(draft) && NO_AGENT),
    fileIds: papersOf(draft).map(({ id }) => id),
  }
}

/** Corrected data of the owner of a contract that exists, as `stored` has them. */
export function toOwnerEdit(draft: OwnerDraft, stored: OwnerView['contractSigner']): Omit<OwnerEdit, 'contractId'> {
  const { fileDTOList: before } = stored
  // An agent's papers that the form has no slot for go with the agent.
  const others = hasAgent(draft) ? otherFiles(otherFiles(before, schemeOf(draft)), photoSchemes.principal) : []
  const papers = [...papersOf(draft), ...others]
  const rmPicVideoIdList = before.flatMap(({ id }) => (papers.some(file => file.id === id) ? [] : id))
  const owner = withEmptied(ownerToWire(draft), stored)
  return { ...owner, isProxy: draft.isProxy, fileIds: papers, picVideoList: papers, rmPicVideoIdList }
}
