import { flag } from '@/core/number'
import type { EnterpriseMember, Member } from '@/areas/people/api/customers'
import { CertificateKind, Sex, type CustomerType } from '@/areas/people/codes'
import { isOtherAgent } from '@/areas/people/rules/agents'
import { isSamePerson } from '@/areas/people/rules/identity'
import { withoutCard } from '@/areas/people/rules/payee'
import {
  otherFiles,
  photoFiles,
  photoSchemes,
  photosFromFiles,
  withoutFormerPapers,
  type IdentityPhotos,
} from '@/areas/people/rules/photos'
import { identityOf } from '@/areas/tenantContracts/rules/record'
import type { FileRecord } from '@/core/api/files'
import { normalizeCertificateNo } from '@/core/certificate'
import { copyOf, filledOf, pick, update, withEmptied } from '@/core/copy'
import type { OwnerEdit } from '../api/operations'
import type { OwnerSigner, OwnerView } from '../api/record'
import { emptyOwner, isCompany } from './record'

/** The owner while a form holds them. */
export interface OwnerDraft extends OwnerSigner {
  isProxy: 0 | 1
  photos: IdentityPhotos
  agentPhotos: IdentityPhotos
  /** Who they were when they came, from a contract or as a former customer: their numbers, and of what kind these are. */
  onRecord?: Partial<OwnerSigner>
  /** The papers that they came with. Another customer doesn't keep them. */
  knownPapers?: string[]
  /** Who signed for them when they came. They don't sign for another company. */
  knownManager?: string
  /** What was entered for a company while the owner is a person, and the other way round. */
  ofOtherKind?: Partial<OwnerDraft>
}

export const hasAgent = (owner: OwnerDraft): boolean => isCompany(owner) || owner.isProxy === 1
export const schemeOf = (owner: OwnerSigner) => (isCompany(owner) ? photoSchemes.enterprise : photoSchemes.person)

export function ownerDraft(
  { fileDTOList, ...owner }: OwnerSigner & { fileDTOList?: FileRecord[] } = emptyOwner(),
  isProxy: 0 | 1 = 0,
): OwnerDraft {
  return {
    // Not every gateway tells it of an agent on record.
    principalGender: owner.managerName ? undefined : Sex.male,
    principalIdType: CertificateKind.identityCard,
    payeeGender: Sex.male,
    payeeIdType: CertificateKind.identityCard,
    ...copyOf(owner),
    isProxy,
    knownPapers: fileDTOList?.map(({ id }) => id),
    knownManager: owner.managerName,
    photos: photosFromFiles(fileDTOList, schemeOf(owner)),
    agentPhotos: photosFromFiles(fileDTOList, photoSchemes.principal),
  }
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
  const {
    isProxy: _isProxy,
    photos: _photos,
    agentPhotos: _agentPhotos,
    onRecord: _onRecord,
    ofOtherKind: _ofOtherKind,
    knownPapers: _knownPapers,
    knownManager: _knownManager,
    ...owner
  } = draft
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

const accounts = [
  ['paymentType', 'payeePaymentType'],
  ['bankAccountType', 'payeeBankAccountType'],
  ['paymentNo', 'payeePaymentNo'],
  ['bank', 'payeeBank'],
  ['subBank', 'payeeSubBank'],
] as const
type OwnAccount = Pick<OwnerSigner, (typeof accounts)[number][0]>
export const ownAccount = (owner: OwnerSigner): OwnAccount =>
  pick(
    owner,
    accounts.map(([own]) => own),
  )

/**
 * The payee's account is the owner's own until another one is entered. A number comes with all that belongs to it.
 * `former`: the owner's own account before this one: the payee no longer has that, and what was corrected in it is
 * corrected for them too. `keepsKind`: the payee can't have an account of another kind.
 */
export function fillPayeeAccount(
  owner: OwnerSigner,
  { former, keepsKind }: { former?: OwnAccount; keepsKind?: boolean } = {},
): void {
  const { paymentType, paymentNo, payeePaymentNo, payeePaymentType } = owner
  const isAnother = Boolean(paymentNo) && paymentNo !== payeePaymentNo
  if (payeePaymentNo && (isAnother ? payeePaymentNo !== former?.paymentNo : !paymentNo)) return
  if (keepsKind && payeePaymentType && Number(payeePaymentType) !== Number(paymentType)) return
  /** It is still the same account, of which something was corrected. */
  const isCorrected = (own: keyof OwnAccount) =>
    paymentNo && former?.paymentNo === paymentNo && String(former[own] ?? '') !== String(owner[own] ?? '')
  const isOtherBank = isCorrected('bank')
  for (const [own, ofPayee] of accounts) {
    // Filled with nothing, a kind would count as emptied, and take no department's usual one.
    const isOpen = !owner[ofPayee] && !!owner[own]
    if (isAnother || isOpen || isCorrected(own) || (own === 'subBank' && isOtherBank))
      update<object>(owner, { [ofPayee]: owner[own] })
  }
}

/** How to reach the owner, beside their own phone. */
export const contactDetails = ['postalAddress', 'emergencyType', 'emergencyName', 'emergencyPhone'] as const

/**
 * Once somebody else owns the house, the account on record isn't theirs. `typed`: the owner without what is only proposed.
 * True where anything in sight has gone.
 */
export function leaveAccount(owner: OwnerDraft, typed = owner): boolean {
  const { onRecord: former, name, payeeName } = owner
  const present = identityOf(owner)
  // A record has the phone that they were reached by.
  if (!former?.name || isSamePerson({ ...present, ...pick(former, ['name', 'phone', 'certificateNo']) }, present))
    return false
  /** Whoever was paid in the former owner's place, and now owns the house, keeps their account. */
  const wasOwners = !payeeName || (payeeName === name && former.payeeName !== name)
  const isFormers = (number: 'paymentNo' | 'payeePaymentNo' | 'payeePhone' | 'payeeIdNo') =>
    !!former[number] && owner[number] === former[number]
  const gone = [
    ...(isFormers('paymentNo') ? accounts.map(([own]) => own) : []),
    ...(isFormers('payeePaymentNo') && wasOwners ? accounts.map(([, ofPayee]) => ofPayee) : []),
  ]
  const numbers = [
    ...(isFormers('payeePhone') && wasOwners ? ['payeePhone'] : []),
    ...(isFormers('payeeIdNo') && wasOwners ? ['payeeIdNo', 'payeeIdType', 'payeeGender'] : []),
  ]
  const contacts = contactDetails.filter(field => former[field] && String(owner[field]) === String(former[field]))
  // What is known of a customer besides goes out unseen.
  const none = Object.fromEntries(
    [...gone, ...numbers, ...contacts, ...customerFields].map(field => [field, undefined]),
  )
  // Whoever enters it again wants it.
  update<object>(typed, none, {
    onRecord: { ...former, ...none },
    photos: withoutFormerPapers(owner.photos, owner.knownPapers),
  })
  return gone.length + contacts.length > 0
}

/** Whoever signs in another's place brings papers of their own. `typed`: as above. */
export function leaveAgent(owner: OwnerDraft, typed = owner): void {
  if (isOtherAgent(owner, owner.onRecord)) typed.agentPhotos = withoutFormerPapers(owner.agentPhotos, owner.knownPapers)
}

const agentFields = ['managerName', 'managerPhone', 'principalGender', 'principalIdType', 'principalIdNo'] as const
const contactFields = [
  ...contactDetails,
  ...(['paymentType', 'bankAccountType', 'paymentNo', 'bank', 'subBank'] as const),
]
const ownFields = [
  ...contactFields,
  ...(['name', 'phone', ...agentFields] as const),
  ...(['payeeName', 'payeePhone', 'payeeGender', 'payeeIdType', 'payeeIdNo', 'payeePaymentType'] as const),
  ...(['payeeBankAccountType', 'payeePaymentNo', 'payeeBank', 'payeeSubBank'] as const),
]
const customerFields = [
  ...(['nation', 'province', 'city', 'email', 'educationId', 'politicalOutlook'] as const),
  ...(['profession', 'employer', 'employerAddress'] as const),
]
const fieldsOfKind = ['certificateNo', 'phone', ...customerFields] as const
const payeeFields = ownFields.filter(field => field.startsWith('payee'))

const isOnRecord = ({ onRecord, customerType }: Partial<OwnerDraft>): boolean =>
  Boolean(onRecord?.name) && onRecord!.customerType === customerType

/**
 * Each kind of owner gets back what was entered for it, and none of the other's goes out with it. A name that was typed
 * before the kind was chosen stays, and so does the account of a payee who is somebody else. Once both kinds were entered,
 * whoever is on record goes and comes back with all that they have. `typed`: the owner without what is only proposed, as the
 * kind of an account.
 */
export function switchKind(owner: OwnerDraft, customerType: CustomerType, typed = owner): void {
  const { ofOtherKind: other, ...ofOtherKind } = typed
  const isPayee = !owner.payeeName || owner.payeeName === owner.name
  if (other && (isOnRecord(owner) || isOnRecord(other))) {
    const isTheirs = isPayee || (isOnRecord(owner) && owner.payeeName === owner.onRecord!.payeeName)
    const none = Object.fromEntries(Object.keys(typed).map(field => [field, undefined]))
    const payee = isTheirs ? {} : pick(ofOtherKind, payeeFields)
    return void update<object>(typed, none, other, payee, { customerType, ofOtherKind })
  }
  // An account never comes back without the payee whose it is.
  const fields = [...fieldsOfKind, ...accounts.map(([own]) => own), ...(isPayee ? payeeFields : [])]
  const blank = Object.fromEntries(fields.map(field => [field, undefined]))
  const known = other && pick(other as OwnerDraft, ['name', ...fields])
  update<object>(typed, blank, { certificateNo: '', phone: '' }, known, { customerType, ofOtherKind })
}

/** What a contract's form sends of the owner as its signer, and beside that of them as a customer. */
export const signerFields = [
  ...ownFields,
  ...(['customerType', 'gender', 'certificateType', 'certificateNo', 'fileIds'] as const),
]
export const profileFields = [...contactFields, ...customerFields]

/**
 * Who signs for a company needn't be known with it: whoever was entered stays, unless its record names somebody else or they
 * came with another company.
 */
function keptAgent(draft: OwnerDraft, known: Partial<Member>): Partial<OwnerSigner> {
  const { managerName, managerPhone, certificateNo } = known
  const isSameCompany = Boolean(certificateNo) && certificateNo === draft.onRecord?.certificateNo
  const isOfFormer = Boolean(draft.knownManager) && draft.managerName === draft.knownManager && !isSameCompany
  const isOther = Boolean(managerName || managerPhone) && managerName !== draft.managerName
  return isOfFormer || isOther ? {} : pick(draft, agentFields)
}

/**
 * The draft with a former customer in place of whoever it held. `onlyIdentityCards`: their certificate isn't taken over, and
 * the one that was entered stays, unless it came or was typed with another customer.
 */
export function withCustomer(
  draft: OwnerDraft,
  customer: Member | EnterpriseMember,
  onlyIdentityCards: boolean,
): OwnerDraft {
  const known: Partial<Member> = { ...customer, ...('manageInfo' in customer && customer.manageInfo) }
  const certificateType = isCompany(draft) ? CertificateKind.creditCode : known.certificateType
  const keepsCertificate = onlyIdentityCards && !isCompany(draft)
  const former = draft.onRecord?.name
  const entered = former && former !== known.name ? '' : draft.certificateNo
  const taken = ownerDraft(
    {
      ...emptyOwner(),
      ...(isCompany(draft) && keptAgent(draft, known)),
      ...filledOf(Object.fromEntries([...ownFields, ...customerFields].map(field => [field, known[field]]))),
      customerType: draft.customerType,
      gender: known.gender ?? Sex.male,
      certificateType: keepsCertificate ? draft.certificateType : (certificateType ?? draft.certificateType),
      certificateNo: keepsCertificate ? entered : customer.certificateNo,
      payeeName: known.payeeName || known.name,
    },
    flag(!isCompany(draft) && Boolean(known.managerName && known.managerPhone !== undefined)),
  )
  const own = (photos: IdentityPhotos) => withoutFormerPapers(photos, draft.knownPapers)
  taken.photos = photosFromFiles(customer.fileList, schemeOf(draft), own(draft.photos))
  const isOtherAgent = Boolean(draft.managerName) && taken.managerName !== draft.managerName
  const agentPhotos = isOtherAgent ? {} : own(draft.agentPhotos)
  taken.agentPhotos = photosFromFiles(customer.fileList, photoSchemes.principal, agentPhotos)
  taken.knownPapers = customer.fileList?.map(({ id }) => id)
  taken.knownManager = known.managerName || draft.knownManager
  taken.ofOtherKind = draft.ofOtherKind
  // Whoever is typed over this customer may be the one whose number stayed.
  if (keepsCertificate) taken.onRecord = pick(customer, ['certificateNo'])
  return taken
}
