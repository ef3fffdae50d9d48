import { isFilled } from '@/core/copy'
import { hasIdCardForm } from '@/core/identity'
import type { PersonDetails } from '../api/customers'

const [card, account, photo] = ['证件号码', '收款账号', '证件照片']
const [home, family, work, contact, talent] = ['籍贯', '婚姻状况', '工作单位', '紧急联系人', '人才信息']

/** What people call the details of somebody, under whatever names forms keep them. Nobody is asked about those without a word. */
const words: Record<keyof PersonDetails, string> & Record<string, string> = {
  ...{ certificateNo: card, idNo: card, principalIdNo: card, paymentIdNo: card, payerIdNo: card, payeeIdNo: card },
  ...{ paymentNo: account, paymentAccount: account, bankCardNo: account, payeePaymentNo: account },
  ...{ bank: account, bankName: account, payeeBank: account, paymentType: '', bankAccountType: '' },
  ...{ subBank: account, branchBankName: account, payeeSubBank: account },
  ...{ payPhone: '手机号', invoiceInfo: '开票信息', legalPersonName: '法人', customerLableList: '客户标签' },
  ...{ photos: photo, principalPhotos: photo, agentPhotos: photo, fileDTOList: photo, otherPapers: photo },
  ...{ birthday: '出生日期', nation: '', province: home, city: home, nationality: '民族' },
  ...{ email: '邮箱', postalAddress: '联系地址', domicileAddress: '户籍地址', educationId: '学历' },
  ...{ maritalStatus: family, maritalDate: family, politicalOutlook: '政治面貌', profession: '职业' },
  ...{ interest: '爱好', interestIdList: '爱好', employer: work, employerAddress: work, businessLicenseNumber: work },
  ...{ employerContactPerson: work, employerContactPhone: work },
  ...{ emergencyType: '', emergencyName: contact, emergencyPhone: contact, emergencyList: contact },
  ...{ talentCategory: talent, talentEducationId: talent, isHaveHouse: talent, subsidyPrice: talent },
}
/** Of a photo ("photos.front"), the field with all of them. */
export const fieldOf = (detail: string): string => detail.split('.')[0]!
/** What a field tells of a detail: of a photo, what lies in its slot. */
export function partOf(value: unknown, detail: string): unknown {
  const slot = detail.split('.')[1]
  return slot ? (value as Record<string, unknown> | undefined)?.[slot] : value
}
/** Also what a list or a record holds: one of empty photos tells nothing. */
export const tells = (value: unknown): boolean =>
  typeof value === 'object' && value ? Object.values(value).some(tells) : isFilled(value)
/** But for the phones in it: invoices follow the tenant's. */
const textOf = (value: unknown) =>
  JSON.stringify(value ?? null, (key, part: unknown) => (/phone/i.test(key) ? undefined : part))
export const isSame = (one: unknown, other: unknown): boolean => textOf(one) === textOf(other)

export const wordFor = (detail: string): string => words[fieldOf(detail)] ?? ''

const ofCertificate = ['birthday', 'nation', 'province', 'city']
const ofAccount = ['bankAccountType', 'bank', 'subBank', 'bankName', 'branchBankName']
/** What a number tells, or what tells nothing without it: they stay and go together. */
const followers: Record<string, readonly string[]> = {
  certificateNo: ofCertificate,
  idNo: ofCertificate,
  paymentNo: ['paymentType', ...ofAccount],
  paymentAccount: ['paymentAccountType', ...ofAccount],
  bankCardNo: ['paymentAccountType', ...ofAccount],
  payeePaymentNo: ['payeePaymentType', 'payeeBankAccountType', 'payeeBank', 'payeeSubBank'],
}
/** The number that a field goes with, of those that the form has. */
export const numberOf = <Field extends string>(field: string, fields: readonly Field[]): Field | undefined =>
  fields.find(one => followers[one]?.includes(field))

/** The fields that a number tells by itself, as an identity number does. */
export const toldBy = (field: string, number: unknown): readonly string[] =>
  words[field] === card && hasIdCardForm(String(number)) ? (followers[field] ?? []) : []

const bare = (name: unknown) => (typeof name === 'string' ? name.replace(/[\s@]/g, '') : '')

/** A surname alone may be anybody's, and is no name yet. */
export const wholeName = (name: unknown): string => (bare(name).length > 1 ? bare(name) : '')

/** A name that completes the other one is the same, and so is none. */
export function isSameName(one: unknown, other: unknown): boolean {
  const [short, long] = [bare(one), bare(other)].sort((a, b) => a.length - b.length) as [string, string]
  return !short || short === long || (short.length > 1 && long.includes(short))
}

/** What is kept of a detail under somebody's name. */
export interface Kept {
  who: string
  value: unknown
  /** In this form, where it may have been meant for the one who was named only then. */
  isTyped: boolean
}

/** For whom a detail was typed, each as in `paymentNo@吴海燕`; the latest first. */
export const typedFor = (typed: object, detail: string): Kept[] =>
  Object.entries(typed)
    .reverse()
    .flatMap(([place, whole]) => {
      const [[field, who], value] = [place.split('@'), partOf(whole, detail)]
      return field === fieldOf(detail) && who !== undefined && value !== undefined ? { who, value, isTyped: true } : []
    })

/** A detail that stands in a form although it is kept under another name than the one that stands there `now`. */
export interface Left extends Kept {
  detail: string
  now: string
  /** The number that it stays or goes with. */
  goesWith?: string
}

export interface Question {
  /** The details are kept under this name. */
  former: string
  now: string
  /** What people call them, with the last digits of numbers. */
  words: string[]
  /** What to keep under the present name where they are theirs, and where they aren't. */
  kept: object
  cleared: object
}

const rankOf = ({ detail }: Left) => Object.keys(words).indexOf(fieldOf(detail))

/** What is asked first. What was typed is asked about apart from what was on record, so that each answer can be true. */
export function questionAbout(left: readonly Left[]): Question | undefined {
  const asked = left.filter(({ detail, goesWith }) => wordFor(detail) && !goesWith)
  const first = asked.find(({ isTyped }) => !isTyped) ?? asked[0]
  if (!first) return undefined
  const { who: former, now, isTyped } = first
  const theirs = asked
    .filter(one => one.who === former && one.now === now && one.isTyped === isTyped)
    .toSorted((one, other) => rankOf(one) - rankOf(other))
  const words = theirs.map(({ detail, value }) => {
    const word = wordFor(detail)
    return typeof value === 'string' && word.includes('号') ? `${word} 尾号${value.slice(-4)}` : word
  })
  // What a record tells doesn't go with a number that was typed over its own.
  const kept = left.filter(
    one => (one.isTyped || !isTyped) && theirs.some(({ detail }) => detail === (one.goesWith ?? one.detail)),
  )
  return {
    ...{ former, now, words: [...new Set(words)] },
    kept: Object.fromEntries(kept.map(({ detail, value }) => [detail, value])),
    cleared: Object.fromEntries(theirs.map(({ detail }) => [detail, undefined])),
  }
}
