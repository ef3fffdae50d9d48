import type { ContactFields, Member, PersonDetails } from '@/areas/people/api/customers'
import { CertificateKind, CustomerType, type Sex } from '@/areas/people/codes'
import { detailsBut, noDetails } from '@/areas/people/rules/details'
import type { Numbered } from '@/areas/people/rules/numberKinds'
import { withoutCard } from '@/areas/people/rules/payee'
import {
  otherFiles,
  photoIds,
  photoSchemes,
  photosFromFiles,
  type IdentityPhotos,
  type PhotoScheme,
} from '@/areas/people/rules/photos'
import type { FileRecord } from '@/core/api/files'
import { normalizeCertificateNo } from '@/core/certificate'
import { formatDate, parseDate, type DateValue } from '@/core/date'
import { presetCode } from '@/core/fieldConfig'
import type { EmergencyContact, Identity, Occupant } from '../api'
import type { DetailSettings, IdentitySettings } from './fields'

/** Somebody who moves in, while forms hold them: under the names that the shared rows about a person read. */
export interface Person
  extends
    Identity,
    PersonDetails,
    Pick<Occupant, 'id' | 'templateId' | 'employerContactPerson' | 'employerContactPhone'> {
  /** Always two. */
  emergencyList: EmergencyContact[]
  photos: IdentityPhotos
  /** Papers of kinds that no form shows. They stay. */
  otherPapers?: FileRecord[]
  /** The certificate that they came with: as somebody who is on record, or by a reservation. */
  certificate?: Numbered<CertificateKind>
}

/** Contracts and customers' records know one contact at most, in fields of its own. */
export const contactFrom = ({ emergencyType: type, emergencyName: name, emergencyPhone: phone = '' }: ContactFields) =>
  name ? [{ type, name, phone }] : []
export const toContactFields = ({ type, name, phone }: Partial<EmergencyContact> = {}) =>
  ({ emergencyType: type, emergencyName: name, emergencyPhone: phone }) satisfies Record<keyof ContactFields, unknown>

const twoContacts = (known: readonly EmergencyContact[] = [], settings: DetailSettings = {}): EmergencyContact[] =>
  [settings.emergencyType1, settings.emergencyType2].map((setting, index) => ({
    type: setting?.default ?? '',
    name: '',
    phone: '',
    ...known[index],
  }))

/** Somebody of whom nothing is known. Every field is named, so that the keys list them all. */
export const newPerson = (
  identity: IdentitySettings,
  details: DetailSettings,
): { [Field in keyof Required<Person>]: Person[Field] } => ({
  ...{ id: undefined, templateId: undefined, customerType: undefined, managerName: undefined },
  ...noDetails(),
  ...{ employerContactPerson: undefined, employerContactPhone: undefined },
  name: '',
  phone: '',
  idNo: '',
  gender: presetCode(identity.gender),
  idType: presetCode(identity.idType),
  certificate: undefined,
  nation: '中国',
  emergencyList: twoContacts([], details),
  photos: {},
  otherPapers: undefined,
})

/** What nobody fills in about them. */
export const ofStay = ['id', 'templateId', 'customerType', 'managerName', 'certificate'] satisfies (keyof Person)[]

export const isEnterprise = ({ customerType }: Partial<Identity>): boolean => customerType === CustomerType.enterprise

/** The papers that are kept of them. */
export const papersOf = (person: Identity, usual: PhotoScheme = photoSchemes.coResident): PhotoScheme =>
  isEnterprise(person) ? photoSchemes.enterprise : usual

export const timeOfDay = (day: DateValue | undefined): number | undefined => parseDate(formatDate(day))?.getTime()

/** Whole years by the calendar. */
export function ageOn(today: string, birthday: string): number {
  return Number(today.slice(0, 4)) - Number(birthday.slice(0, 4)) - Number(today.slice(5) < birthday.slice(5))
}

export function fromOccupant(occupant: Occupant, settings?: DetailSettings): Person {
  const { nation, country, interestList, fileList, fileIds: _ids, age: _age, ...same } = occupant
  return {
    ...same,
    nationality: nation,
    nation: country,
    birthday: formatDate(occupant.birthday) || undefined,
    maritalDate: formatDate(occupant.maritalDate) || undefined,
    interest: interestList?.map(interest => (typeof interest === 'string' ? interest : interest.id)),
    emergencyList: twoContacts(occupant.emergencyList, settings),
    photos: photosFromFiles(fileList, papersOf(occupant)),
    otherPapers: otherFiles(fileList, papersOf(occupant)),
    certificate: { kind: occupant.idType, number: occupant.idNo },
  }
}

export function toOccupant(person: Person, today: string): Occupant & { fileIds: string[] } {
  const {
    nationality,
    nation,
    interest,
    photos,
    otherPapers = [],
    birthday,
    managerName,
    certificate: _came,
    ...same
  } = person
  return {
    ...same,
    ...withoutCard(person),
    name: person.name.trim(),
    ...(isEnterprise(person) && { managerName: managerName?.trim() }),
    idNo: normalizeCertificateNo(person.idNo, person.idType),
    nation: nationality,
    country: nation,
    birthday: timeOfDay(birthday),
    ...(birthday && { age: ageOn(today, birthday) }),
    maritalDate: timeOfDay(person.maritalDate),
    interestList: interest,
    fileIds: [...photoIds(photos, papersOf(person)), ...otherPapers.map(({ id }) => id)],
  }
}

const takenOver = detailsBut(
  ...(['nation', 'birthday', 'maritalDate', 'interest', 'politicalOutlook', 'businessLicenseNumber'] as const),
  ...(['emergencyType', 'emergencyName', 'emergencyPhone'] as const),
)

/** What customers' records and check-ins both know of somebody, under the same names. */
export const sharedDetails = (details: Pick<PersonDetails, (typeof takenOver)[number]>): PersonDetails =>
  Object.fromEntries(takenOver.map(key => [key, details[key]]))

/** A former customer, as far as their record tells. */
export function fromMember(member: Member, settings?: DetailSettings): Person {
  const { name, gender, phone } = member
  return {
    ...sharedDetails(member),
    ...{ name, gender, phone, idType: member.certificateType, idNo: member.certificateNo },
    nation: member.nation || '中国',
    birthday: formatDate(member.birthday) || undefined,
    maritalDate: formatDate(member.maritalDate) || undefined,
    interest: member.interest?.split(',').filter(Boolean),
    emergencyList: twoContacts(contactFrom(member), settings),
    photos: photosFromFiles(member.fileList, photoSchemes.person),
    certificate: { kind: member.certificateType, number: member.certificateNo },
  }
}

/** What a photo of an identity card tells of its holder. */
export const cardPatch = (card: { name: string; sex: Sex; code: string; addr: string; birthday: string }) =>
  ({
    name: card.name,
    gender: card.sex,
    idType: CertificateKind.identityCard,
    idNo: card.code,
    birthday: card.birthday,
    postalAddress: card.addr,
    domicileAddress: card.addr,
  }) satisfies Partial<Person>

export const removedIds = (before: readonly { id: string }[] = [], kept: readonly string[]): string[] =>
  before.map(({ id }) => id).filter(id => !kept.includes(id))
