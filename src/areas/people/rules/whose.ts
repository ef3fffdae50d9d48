import { isFilled } from '@/core/copy'
import { hasIdCardForm } from '@/core/identity'
import type { PersonDetails } from '../api/customers'

const [phone, card, account, photo, ethnicGroup] = ['手机号', '证件号码', '收款账号', '证件照片', '民族']
const [home, family, work, contact, talent] = ['籍贯', '婚姻状况', '工作单位', '紧急联系人', '人才信息']
const other = '其他资料'

const ofCertificate = ['birthday', 'nation', 'province', 'city'] as const
const ofAccount = ['bankAccountType', 'bank', 'subBank', 'bankName', 'bankCode', 'branchBankName'] as const
/** What a number tells, and what tells nothing without it: they stay and go together. */
const followers = {
  certificateNo: ['certificateType', 'certificationType', ...ofCertificate],
  idNo: ['idType', 'payeeType', ...ofCertificate],
  principalIdNo: ['principalIdType', ...ofCertificate],
  paymentIdNo: ['paymentIdType'],
  payerIdNo: ['payerIdType'],
  payeeIdNo: ['payeeIdType'],
  paymentNo: ['paymentType', ...ofAccount],
  paymentAccount: ['paymentAccountType', ...ofAccount],
  bankCardNo: ['paymentAccountType', ...ofAccount],
  payeePaymentNo: ['payeePaymentType', 'payeeBankAccountType', 'payeeBank', 'payeeSubBank'],
} as const
type Follower = (typeof followers)[keyof typeof followers][number]
const followersOf = (number: string): readonly string[] =>
  (followers as Record<string, readonly string[]>)[number] ?? []

/**
 * What people call the details of somebody, by the names of their fields in any form. Nobody is asked about one whose word is
 * empty, nor about what goes with a number. Any other that is missing here is asked about as `other`.
 */
const words: Record<Exclude<keyof PersonDetails, Follower>, string> & Record<string, string> = {
  ...{ phone, managerPhone: phone, paymentPhone: phone, payeePhone: phone, payerPhone: phone },
  // All that tells who gets this money, so it is worth a question.
  payPhone: '收款人手机号',
  ...{ certificateNo: card, idNo: card, principalIdNo: card, paymentIdNo: card, payerIdNo: card, payeeIdNo: card },
  ...{ paymentNo: account, paymentAccount: account, bankCardNo: account, payeePaymentNo: account },
  ...{ invoiceInfo: '开票信息', legalPersonName: '法人', customerLableList: '客户标签' },
  ...{ photos: photo, principalPhotos: photo, agentPhotos: photo, fileDTOList: photo, otherPapers: photo },
  ...{ birthday: '出生日期', province: home, city: home, nationality: ethnicGroup },
  ...{ email: '邮箱', postalAddress: '联系地址', domicileAddress: '户籍地址', educationId: '学历' },
  ...{ maritalStatus: family, maritalDate: family, politicalOutlook: '政治面貌', profession: '职业' },
  ...{ interest: '爱好', interestIdList: '爱好', employer: work, employerAddress: work, businessLicenseNumber: work },
  ...{ employerContactPerson: work, employerContactPhone: work },
  ...{ emergencyType: '', emergencyName: contact, emergencyPhone: contact, emergencyList: contact },
  ...{ talentCategory: talent, talentEducationId: talent, isHaveHouse: talent, subsidyPrice: talent },
  ...{ gender: '', principalGender: '', payeeGender: '', professionName: '', isSelectTalent: '' },
  ...{ fileIds: '', submitPhoto: '', rmPicVideoIdList: '' },
}
/** Of a photo ("photos.front"), the field with all of them. */
export const fieldOf = (detail: string): string => detail.split('.')[0]!
/** What a field tells of a detail: of a photo, what lies in its slot. */
export function partOf(value: unknown, detail: string): unknown {
  const slot = detail.split('.')[1]
  return slot ? (value as Record<string, unknown> | undefined)?.[slot] : value
}
/** Whether anything is filled in, also within a list or a record: slots without a photo are nothing, nor is a relation alone. */
export const tells = (value: unknown): boolean =>
  typeof value === 'object' && value
    ? Object.entries(value).some(([key, part]) => key !== 'type' && tells(part))
    : isFilled(value)
/** Phones within a record don't count: an invoice's follows the tenant's. */
const textOf = (value: unknown) =>
  JSON.stringify(value ?? null, (key, part: unknown) => (/phone/i.test(key) ? undefined : part))
export const isSame = (one: unknown, other: unknown): boolean => textOf(one) === textOf(other)

const wordFor = (detail: string): string =>
  words[fieldOf(detail)] ?? (numberOf(detail, Object.keys(followers)) ? '' : other)
/**
 * Whether it makes a question by itself. A phone stands in sight beside the name, and most people are of one ethnic group: these
 * are asked about with other details.
 */
export const isWorthAsking = (detail: string): boolean => !['', phone, ethnicGroup].includes(wordFor(detail))

/** The number that a field goes with, of those that the form has. */
export const numberOf = <Field extends string>(field: string, fields: readonly Field[]): Field | undefined =>
  fields.find(one => followersOf(one).includes(field))

/**
 * Of somebody's records, the first that tells a detail. What goes with a number comes with the first that is known, but a
 * birthday is theirs whichever record has the number.
 */
export function recordTelling<Told extends Record<string, unknown>>(
  detail: string,
  records: readonly Told[],
  number = '',
): Told | undefined {
  const isTheirs = (ofCertificate as readonly string[]).includes(detail)
  const known = isTheirs ? undefined : records.map(one => one[number]).find(tells)
  const among = records.filter(one => !known || one[number] === known)
  return among.find(one => tells(partOf(one[fieldOf(detail)], detail))) ?? among[0]
}

/** A kind of number: it stands there before the number is typed, and stays for the next one. */
export const isKind = (field: string): boolean => field.endsWith('Type')

/** What tells namesakes apart: the number of an identity card or a licence, or a colleague's id. */
export const tellsApart = (field: string): boolean => field === 'userId' || followersOf(field).includes('birthday')

/** The fields that a number tells by itself, as an identity number does. */
export const toldBy = (field: string, number: unknown): readonly string[] =>
  hasIdCardForm(String(number)) ? ofCertificate.filter(one => followersOf(field).includes(one)) : []

const bare = (name: string) => name.replace(/\s/g, '')

/** A surname alone may be anybody's, and is no name yet. */
export const wholeName = (name: unknown): string =>
  typeof name === 'string' && bare(name).length > 1 ? name.trim() : ''

/** A name that completes the other one is the same. */
export function isSameName(one: string, other: string): boolean {
  const [short, long] = [one, other].map(bare).sort((a, b) => a.length - b.length) as [string, string]
  return short === long || (!!short && long.includes(short))
}

/** What stands in a form of a detail, and whose it is. */
export interface Standing {
  who: string
  value: unknown
  /** Typed in this form, perhaps already for whoever was named afterwards. Otherwise it was on record. */
  isTyped: boolean
}

/** A detail that stands there although somebody else is named `now`. */
export interface Left extends Standing {
  detail: string
  now: string
  /** The number that it goes with, where that is left, too. */
  number?: string
}

export interface Question {
  former: string
  now: string
  /** What people call the details, with the last digits of numbers. */
  words: string[]
  isTyped: boolean
  asked: Left[]
  /** What goes with the numbers among them. */
  along: Left[]
}

const rankOf = ({ detail }: Left) => Object.keys(words).indexOf(fieldOf(detail))

/**
 * What is asked first. What was typed is asked about apart from what was on record, so that each answer can be true. Where it
 * can't all the same, each detail is asked about by itself.
 */
export function questionAbout(left: readonly Left[], oneByOne: boolean): Question | undefined {
  // Many a 0 of a record means that nobody has told.
  const open = left
    .filter(({ detail, value, number }) => wordFor(detail) && value !== 0 && !number)
    .toSorted((one, other) => rankOf(one) - rankOf(other))
  const worthwhile = oneByOne ? open : open.filter(({ detail }) => isWorthAsking(detail))
  const first = worthwhile.find(({ isTyped }) => !isTyped) ?? worthwhile[0]
  if (!first) return undefined
  const { who: former, now, isTyped } = first
  const asked = open
    .filter(one => one.who === former && one.now === now && one.isTyped === isTyped)
    .filter(({ detail }) => !oneByOne || wordFor(detail) === wordFor(first.detail))
  const words = asked.map(({ detail, value }) => {
    const word = wordFor(detail)
    return typeof value === 'string' && word.includes('号') ? `${word} 尾号${value.slice(-4)}` : word
  })
  return {
    ...{ former, now, isTyped, asked, words: [...new Set(words)] },
    // What a record tells doesn't go with a number that was typed over its own.
    along: left.filter(one => asked.some(({ detail }) => detail === one.number) && (one.isTyped || !isTyped)),
  }
}
