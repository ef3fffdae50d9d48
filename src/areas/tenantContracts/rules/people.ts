import { CertificateKind, CustomerType } from '@/areas/people/codes'
import type { EnterpriseMember, Member, MemberAccount, RiskQuery } from '@/areas/people/api/customers'
import type { Held } from '@/areas/people/flows/usePerson'
import { accountFields, detailsBut, noDetails } from '@/areas/people/rules/details'
import { photoSchemes, photosFromFiles, type PhotoSlot } from '@/areas/people/rules/photos'
import { validateCertificateList, validateCertificateNo } from '@/core/certificate'
import { filledOf, isFilled } from '@/core/copy'
import { formatDate } from '@/core/date'
import { isRequired, isShown, type FieldSetting } from '@/core/fieldConfig'
import { isGoodPhone } from '@/core/phone'
import type { Companion, Signer } from '../api/record'
import { ContractMedium, ContractModel } from '../codes'
import type { SignerForm } from './convert'
import type { CoResidentSettings, ContractFields, SectionKey } from './fields'
import { emptySigner } from './record'

type Kind = { contractMedium: number; modelType: number }

/** Also a landline's. */
export const ANY_NUMBER = /^[\d+-]+$/

/** On paper any number will do. */
export const takesAnyNumber = ({ contractMedium, modelType }: Kind): boolean =>
  contractMedium === ContractMedium.paper && modelType !== ContractModel.framework

export const takesPhone = (phone: string, kind: Kind): boolean =>
  isGoodPhone(phone, takesAnyNumber(kind) ? ANY_NUMBER : undefined)

/** The first thing that is wrong with anybody's certificate number. */
export const certificateProblem = (signer: Signer): string =>
  validateCertificateNo(signer.certificateNo, signer.certificateType) ||
  validateCertificateNo(signer.principalIdNo, signer.principalIdType, '委托人证件号码') ||
  validateCertificateList(
    signer.togetherList.map(person => ({ ...person })),
    '同住人证件号码',
  ) ||
  validateCertificateList(
    signer.managerList.map(person => ({ ...person })),
    '管理人证件号码',
  )

/** What the company's risk rules are asked about whoever signs in person. */
export function riskQueryOf(signer: Signer, deptId: string): RiskQuery {
  const { customerType, nationality, province, city, birthday, certificateType } = signer
  const gender = customerType === CustomerType.enterprise ? signer.principalGender : signer.gender
  const certificateNo = (Number(certificateType) === CertificateKind.identityCard && signer.certificateNo) || null
  const born = formatDate(birthday)
  return { nationality, province, city, deptId, gender, birthday: born ? `${born}T00:00:00.000Z` : null, certificateNo }
}

/** What a co-resident lacks first, of what their form asks for; empty when nothing. */
export function coResidentFailure(
  person: Companion,
  { _mode, ...fields }: CoResidentSettings & Partial<Pick<ContractFields, '_mode'>>,
): string {
  const isAsked = (section: SectionKey) => !_mode || Boolean(_mode[section]?.isShow)
  const info = (isAsked('togetherOtherInfo') && fields.togetherInfo) || {}
  const papers = isAsked('togetherCertPic') ? fields : {}
  const certificateNo = isShown(fields.togetherCertificateNo) ? fields.togetherCertificateType : undefined
  const photo = (slot: PhotoSlot) => photosFromFiles(person.fileDTOList, photoSchemes.person)[slot]
  const ifShown = (setting: FieldSetting | undefined) => ({ required: setting?.isShow })
  const place = person.nation === '中国' ? info.nation : undefined
  const rows: [setting: FieldSetting | undefined, value: unknown, message: string][] = [
    [fields.togetherName, person.name, '请填写同住人姓名'],
    [fields.togetherPhone, person.phone, '请填写同住人电话'],
    [fields.toCustomerResource, person.customerResource, '请选择客户来源'],
    [fields.customerLable, person.customerLableList, '请选择客户标签'],
    [ifShown(fields.checkInStartDate), person.beginTime, '请选择入住开始日期'],
    [ifShown(fields.checkInEndDate), person.endTime, '请选择入住结束日期'],
    [certificateNo, person.certificateNo, '请填写同住人证件号码'],
    [fields.togetherCertificateType, person.certificationType, '请选择同住人证件类型'],
    [papers.togetherIdzhengPng, photo('front'), '请上传同住人身份证人像面'],
    [papers.togetherIdfanPng, photo('back'), '请上传同住人身份证国徽面'],
    [papers.togetherShouidPng, photo('held'), '请上传同住人手持身份证'],
    [papers.togetherOtherPng, photo('others'), '请上传同住人其他证件'],
    [info.birthday, person.birthday, '请选择同住人出生日期'],
    [place, person.province, '请选择同住人省份'],
    [place, person.city, '请选择同住人市区'],
    [info.email, person.email, '请输入同住人邮箱'],
    [info.postalAddress, person.postalAddress, '请输入同住人联系地址'],
    [info.educationId, person.educationId, '请选择同住人学历'],
    [info.interest, person.interest, '请选择同住人爱好'],
    [info.profession, person.profession, '请选择同住人职业'],
    [info.employer, person.employer, '请输入同住人工作单位'],
    [info.employerAddress, person.employerAddress, '请输入同住人工作地点'],
    [info.paymentType, person.paymentType, '请选择同住人账号类型!'],
    [info.paymentNo, person.paymentNo, '请输入同住人收付款账号!'],
    [info.emergencyType, person.emergencyType, '请选择同住人与租户关系!'],
    [info.emergencyInfo, person.emergencyName, '请输入同住人紧急联系人姓名!'],
    [info.emergencyInfo, person.emergencyPhone, '请输入同住人紧急联系人的手机号码'],
  ]
  const missing = rows.find(([setting, value]) => isRequired(setting) && isShown(setting) && !isFilled(value))?.[2]
  const hasWrongPhone =
    isAsked('togetherOtherInfo') &&
    isShown(fields.togetherInfo?.emergencyInfo) &&
    person.emergencyPhone &&
    !isGoodPhone(person.emergencyPhone)
  return missing ?? (hasWrongPhone ? '同住人紧急联系人手机号码输入错误' : '')
}

type Term = { beginTime: string; endTime: string }

/** Another term: who stayed from its first or to its last day still does, also where that wasn't known yet. */
export function movedWith(person: Companion, before: Term, term: Term): Companion {
  const followed = (day: keyof Term) => (term[day] && person[day] === before[day] ? term[day] : person[day])
  return { ...person, beginTime: followed('beginTime'), endTime: followed('endTime') }
}

/** Somebody's stay, brought within a term that has changed since. */
export function withinTerm(person: Companion, { beginTime, endTime }: Term): Companion {
  const fitted = (day: string | undefined, otherwise: string) =>
    day && endTime && (day < beginTime || day > endTime) ? otherwise : day
  return { ...person, beginTime: fitted(person.beginTime, beginTime), endTime: fitted(person.endTime, endTime) }
}

const asNew = ({ id: _id, ...person }: Companion): Companion => person

/** The tenant's side of a contract, as that of the one that follows it. */
export const stayingOn = <Party extends Signer>(signer: Party, term: Term): Party => ({
  ...signer,
  togetherList: signer.togetherList.map(person => ({ ...asNew(person), ...term })),
  managerList: signer.managerList.map(asNew),
})

/** A party of whom nothing is known. Every field is named, so that the keys list them all. */
export const nobody = (): { [Field in keyof Required<SignerForm>]: SignerForm[Field] } => ({
  ...noDetails(),
  ...{ managerName: undefined, managerPhone: undefined, principalGender: undefined },
  ...{ principalIdType: undefined, principalIdNo: undefined, legalPersonName: undefined, customerResource: undefined },
  ...{ isSelectTalent: undefined, talentCategory: undefined, talentEducationId: undefined, isHaveHouse: undefined },
  ...{ payablePrice: undefined, subsidyPrice: undefined, fileIds: undefined, photos: {}, principalPhotos: {} },
  invoiceInfo: {},
  ...emptySigner(),
})

/** What goes with the contract, whoever signs it. */
export const ofContract = ['togetherList', 'managerList', 'customerResource'] as const

/** The parties of a contract as people have entered them, and what is told under their phones. */
export interface EnteredParties {
  parties: Record<CustomerType, Held<SignerForm>>
  customerType: CustomerType
  /** By a phone: an account and tags. */
  facts: Record<string, Partial<SignerForm>>
}

export const nobodyEntered = (customerType: CustomerType = CustomerType.person): EnteredParties => ({
  parties: { [CustomerType.person]: { typed: {} }, [CustomerType.enterprise]: { typed: {} } },
  customerType,
  facts: {},
})

/** A stored account is taken as a whole, and only where it has a number. */
export const accountPatch = (account: MemberAccount = {}): MemberAccount =>
  account.paymentNo
    ? {
        ...Object.fromEntries(accountFields.map(field => [field, account[field]])),
        paymentType: account.paymentType || 1,
      }
    : {}

const listOf = (text: string | undefined) => text?.split(',').filter(Boolean) ?? []

const memberFields = [
  ...(['name', 'phone', 'gender', 'certificateType', 'certificateNo'] as const),
  ...detailsBut('birthday', 'maritalDate', 'interest', ...accountFields),
] satisfies (keyof Member & keyof Signer)[]

const payeeAccount = (member: Member): MemberAccount => ({
  ...{ paymentType: member.payeePaymentType, paymentNo: member.payeePaymentNo, bank: member.payeeBank },
  ...{ subBank: member.payeeSubBank, bankAccountType: member.payeeBankAccountType },
})

export function memberPatch(member: Member): Partial<Signer> {
  // Somebody else may receive what an owner earns.
  const paysOther = !!member.payeeName && member.payeeName !== member.name
  return {
    ...filledOf(Object.fromEntries(memberFields.map(field => [field, member[field]]))),
    ...filledOf({ birthday: formatDate(member.birthday), maritalDate: formatDate(member.maritalDate) }),
    ...accountPatch(paysOther ? member : payeeAccount(member)),
    customerLableList: listOf(member.customerLable),
    interest: listOf(member.interest),
  }
}

export function companyPatch(company: EnterpriseMember): Partial<Signer> {
  const { name, legalPersonName, certificateNo, postalAddress, manageInfo = {} } = company
  const { fileList: _files, ...principal } = manageInfo
  return { name, legalPersonName, certificateNo, postalAddress, ...accountPatch(company), ...filledOf(principal) }
}
