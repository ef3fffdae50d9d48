/*
 * Builds the ordered lists of rules that the forms of a check-in are held against. The functions
 * take the current form or person with the company's field settings, and decide while a list is
 * built which rules belong in it, so a list goes stale when the form changes and has to be built
 * again. For a whole registration, registrationRules is the entry: with `terms` it hands over to
 * applicationRules, otherwise it joins identityRules, termRules and feeRules itself. Photos have
 * lists of their own, and a `section` entry holds their place in the order.
 */
import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import type { CheckInFee } from '@/areas/fees/api'
import { CertificateKind } from '@/areas/people/codes'
import type { IdentityPhotos, PhotoSlot } from '@/areas/people/rules/photos'
import type { FormRule, FormRules } from '@/components/form/useForm'
import { normalizeCertificateNo, validateCertificateNo } from '@/core/certificate'
import { formatDate } from '@/core/date'
import { isRequired, type FieldSetting } from '@/core/fieldConfig'
import { parseIdCardNo } from '@/core/identity'
import { isGoodPhone } from '@/core/phone'
import type { Identity } from '../api'
import { MONTHLY } from '../codes'
import type { CheckInFields, DetailSettings, IdentitySettings, StayFields } from './fields'
import { contractOf, hasOwnRent, settlesItself, type CheckInForm } from './form'
import { isEnterprise, type Person } from './person'
import { runsWithStay } from './record'

// What the forms of a check-in must hold, in the order in which it is asked.

const lengthProblem = ({ idNo, idType }: Identity) => validateCertificateNo(idNo, idType)

/**
 * Holds the number as typed beside the one on record, since stars pass only if the two are equal
 * and the person has an id.
 */
type Certified = Identity & Pick<Person, 'id' | 'certificate'>
/** Staff who see numbers masked send back the one on record as it came. Nobody new is recorded under stars. */
const isKept = ({ id, idNo, certificate }: Certified) => !!id && idNo.includes('*') && idNo === certificate?.number
/**
 * An empty number is not bad here; whether one is needed is up to the `filled` rules. A kept
 * number has to be let through before parsing, because its stars don't parse: 330102********3045
 * passes for a recorded person and fails for a new one. Normalizing comes first, so "330102
 * 19920508 3045" passes in spite of its spaces.
 */
export const isBadIdCard = (person: Certified): boolean => {
  const { idNo, idType } = person
  const isIdentityCard = Number(idType) === CertificateKind.identityCard
  return isIdentityCard && !!idNo && !isKept(person) && !parseIdCardNo(normalizeCertificateNo(idNo, idType))
}

/**
 * Shared by certificateProblem, where a message from lengthProblem takes precedence, and
 * coResidentRules, which refuses the two problems at different places in its order.
 */
const BAD_ID_CARD = '请输入正确的证件号码'
export const certificateProblem = (person: Certified): string =>
  lengthProblem(person) || (isBadIdCard(person) ? BAD_ID_CARD : '')

/**
 * Pairs a setting with the field that answers it, as their names differ in places: `people` asks
 * for `nationality`, `unitContact` for `employerContactPerson`. A detail missing from this table
 * is seen by neither asksForDetails nor lacksDetails. Emergency contacts are handled apart from
 * it.
 */
const neededDetails: [keyof DetailSettings, keyof Person][] = [
  ['people', 'nationality'],
  ['marriage', 'maritalStatus'],
  ['birthday', 'birthday'],
  ['nation', 'nation'],
  ['education', 'educationId'],
  ['interest', 'interest'],
  ['domicileAddress', 'domicileAddress'],
  ['paymentType', 'paymentType'],
  ['profession', 'profession'],
  ['employer', 'employer'],
  ['employerAddress', 'employerAddress'],
  ['unitContact', 'employerContactPerson'],
  ['postalAddress', 'postalAddress'],
  ['email', 'email'],
]

/**
 * Looks at the settings alone, whatever the person has filled in already.
 */
export const asksForDetails = (settings: DetailSettings): boolean =>
  neededDetails.some(([key]) => isRequired(settings[key]))

/** Whether a registration is refused without them: of an enterprise only where somebody has applied to move. */
export function needsDetails(person: Person, { terms, checkInMoreInfo: settings }: CheckInFields): boolean {
  // Without `terms` the emergency setting is undefined and counts as not required, so the details
  // table decides alone.
  if (!isEnterprise(person)) return asksForDetails(settings) || isRequired(terms?.emergencyType)
  return isRequired(terms?.paymentType) || isRequired(terms?.emergencyType)
}

/**
 * `?? ''` treats null and undefined as missing but lets 0 through, so a `maritalStatus` of 0 is an
 * answer.
 */
const lacksDetails = (person: Person, settings: DetailSettings) =>
  neededDetails.some(([key, field]) => isRequired(settings[key]) && (person[field] ?? '') === '')

/** Contacts are asked for where the details are entered, and not again. */
export const areDetailsComplete = (person: Person, settings: DetailSettings): boolean =>
  !lacksDetails(person, settings) &&
  person.emergencyList.every(
    ({ name, phone }, index) =>
      !isRequired(settings[index ? 'emergencyInfo2' : 'emergencyInfo1']) || (!!name.trim() && !!phone),
  )

/**
 * Taken from FormRule itself, so that the helpers below accept the same paths as a rule does.
 */
type Field<Form extends object> = FormRule<Form>['field']

/** Ways to write the rules of a form as a table. */
const rulesOf = <Form extends object>() => ({
  // Leaves out `test`, so the value is looked at when the rule is run, not when it is built. An
  // unneeded rule becomes an empty array, which vanishes when spread into a list.
  filled: (field: Field<Form>, message: string, isNeeded = true): FormRule<Form>[] =>
    isNeeded ? [{ field, message }] : [],
  // The verdict is reached while the list is built; the `test` fails whatever the form holds
  // later. By default the message itself decides, so the '' that certificateProblem returns for a
  // good number yields no rule.
  refuse: (field: Field<Form>, message: string, isWrong = !!message): FormRule<Form>[] =>
    isWrong ? [{ field, message, test: () => false }] : [],
})

/**
 * Asks for no more than a person, which is why registrationRules can spread identityRules into the
 * rules of a whole CheckInForm.
 */
type WithPerson = { person: Person }
/**
 * Functions that work on a CheckInForm shadow these two with the pair from `ofForm`, whose paths
 * cover the whole form.
 */
const { filled, refuse } = rulesOf<WithPerson>()

/** Of the occupant's name, number and certificate. With a convention to sign, the certificate is needed. */
export const identityRules = (
  person: Person,
  settings: IdentitySettings,
  { noPhone = '请输手机号', signs = false } = {},
): FormRule<WithPerson>[] => [
  ...filled('person.name', isEnterprise(person) ? '请输入企业名称!' : '请输姓名'),
  ...filled('person.managerName', '请输入经办人姓名!', isEnterprise(person)),
  ...filled('person.phone', isEnterprise(person) ? '请输入手机号!' : noPhone),
  ...refuse('person.phone', '请输正确的手机号', !isGoodPhone(person.phone)),
  ...filled('person.idType', '请选择证件类型', isRequired(settings.idType)),
  ...filled('person.idNo', '请输入证件号码', isRequired(settings.idNo) || signs || isEnterprise(person)),
  ...refuse('person.idNo', certificateProblem(person)),
]

/**
 * An impossible number length is refused before anything else, even where no field is required.
 * The phone's format is checked only once something is typed, so an optional phone may stay empty.
 * After the photos, a chosen `templateId` makes the number necessary whatever the settings say.
 */
export const coResidentRules = (person: Person, { togetherInfo: settings, togetherMoreInfo }: CheckInFields) =>
  [
    ...refuse('person.idNo', lengthProblem(person)),
    ...filled('person.name', '请输入姓名', isRequired(settings.name)),
    ...filled('person.phone', '请输入联系电话', isRequired(settings.phone)),
    ...filled('person.idType', '请选择证件类型', isRequired(settings.idType)),
    ...refuse('person.phone', '请输正确的手机号', !!person.phone && !isGoodPhone(person.phone)),
    ...filled('person.idNo', '请输入证件号码', isRequired(settings.idType)),
    ...refuse('person.idNo', BAD_ID_CARD, isBadIdCard(person)),
    { section: 'photos' },
    ...filled('person.idNo', '请输入证件号码', !!person.templateId),
    ...refuse('person.more', '请完善职业/爱好/工作单位及紧急联系人信息', lacksDetails(person, togetherMoreInfo)),
  ] satisfies FormRules<WithPerson>

/**
 * An undefined setting asks for nothing, so callers may pass settings that a company doesn't have.
 * Rows keep their order, and `as const` keeps a path such as `photos.front` a literal type that
 * the rule accepts.
 */
const photoRules = (
  rows: [setting: FieldSetting | undefined, slot: PhotoSlot, message: string][],
): FormRule<{ photos: IdentityPhotos }>[] =>
  rows.flatMap(([setting, slot, message]) => (isRequired(setting) ? { field: `photos.${slot}` as const, message } : []))

/**
 * With `terms` each side of the card has a setting of its own, and missing ones ask for nothing.
 * Without them `frontIdCard` decides on both sides. usualStayFields, for example, requires front
 * and back, which gives two rules.
 */
export function occupantPhotoRules({ checkInInfo: settings, terms }: CheckInFields) {
  const { idzhengPng, idfanPng, shouidPng, otherPng } = terms?.customerInfo?.personal ?? {}
  return terms
    ? photoRules([
        [idzhengPng, 'front', '请上传身份证人像面!'],
        [idfanPng, 'back', '请上传身份证国徽面!'],
        [shouidPng, 'held', '请上传手持身份证!'],
        [otherPng, 'others', '请上传其它证件!'],
      ])
    : photoRules([
        [settings.frontIdCard, 'front', '请上传身份证人像面'],
        [settings.frontIdCard, 'back', '请上传身份证国徽面'],
        [settings.holdIdCard, 'held', '请上传手持身份证'],
        [settings.moreEnclosure, 'others', '请上传其它证件'],
      ])
}

/**
 * Without `terms` the licence is required outright, as checkInInfo has no setting for it; with
 * them it is required only if their enterprise settings say so.
 */
export function enterprisePhotoRules({ checkInInfo, terms }: CheckInFields) {
  const enterprise = terms?.customerInfo?.enterprise
  return photoRules([
    [terms ? enterprise?.businessLicensePng : { required: 1 }, 'licence', '请上传统一社会信用代码!'],
    [terms ? enterprise?.otherPng : checkInInfo.moreEnclosure, 'others', '请上传其它证件!'],
  ])
}

/**
 * Unlike for an occupant without `terms`, front and back are asked for separately here.
 */
export const coResidentPhotoRules = (settings: IdentitySettings) =>
  photoRules([
    [settings.frontIdCard, 'front', '请上传身份证人像'],
    [settings.backIdCard, 'back', '请上传身份证国徽面'],
    [settings.holdIdCard, 'held', '请上传手持证件照'],
    [settings.halfIdCard, 'halfLength', '请上传半身人像照'],
    [settings.onePhoto, 'oneInch', '请上传一寸照片'],
    [settings.moreEnclosure, 'others', '请上传其他证件'],
  ])

/**
 * Bound to the whole form, so paths such as `endTime` or `coResidents.0` are accepted.
 */
const ofForm = rulesOf<CheckInForm>()
/**
 * One text serves several settlement fields, so the user is told the same whichever of them is
 * empty.
 */
const settlement = '请完善入住费用结算方式'

/**
 * Counts the first contact alone. An empty list gives false for type and name, and so does a name
 * made of spaces.
 */
const hasContact = ({ emergencyList: [contact] }: Person) => ({
  ...{ type: !!contact?.type, name: !!contact?.name.trim(), phone: isGoodPhone(contact?.phone ?? '') },
})

/** Days may have been chosen before the contract. */
function termRules(form: CheckInForm): FormRule<CheckInForm>[] {
  const { beginTime, endTime } = form
  // Undefined while no contract is chosen; the limits below then have nothing to compare with.
  const contract = contractOf(form)
  const [first, last] = [formatDate(contract?.beginTime), formatDate(contract?.endTime)]
  // Days are "YYYY-MM-DD", so comparing them as text puts them in order. The limits themselves are
  // allowed: under a contract from 2040-04-01 to 2041-03-31, a stay may begin on 2040-04-01 but
  // not on 2040-03-17. An empty `last` or `endTime` switches its checks off.
  return [
    ...ofForm.refuse('endTime', '预计离房日期不能早于入住日期', !!endTime && endTime < beginTime),
    ...ofForm.refuse('beginTime', '入住日期不在所属合同的周期内', beginTime < first || (!!last && beginTime > last)),
    ...ofForm.refuse('endTime', '预计离房日期不能晚于所属合同的结束日期', !!last && endTime > last),
  ]
}

/** Of the form that a move by application goes through, which has texts of its own. */
function applicationRules(form: CheckInForm, fields: CheckInFields, terms: StayFields): FormRules<CheckInForm> {
  const { filled, refuse } = ofForm
  const { person } = form
  // True only if the stay is also paid monthly. Paid at once, it needs an end and a rent even with
  // `isAutoSettlement` set.
  const isAuto = settlesItself(form)
  const isCompany = isEnterprise(person)
  const { paymentType, emergencyType } = terms
  // An empty object leaves both settings undefined, so a company is not asked for profession or
  // employer.
  const { profession, employer } = isCompany ? {} : terms
  // For a person, fromStayFields has derived this setting from whether the certificate type is
  // required.
  const number = isCompany ? terms.customerInfo?.enterprise?.certificateNo : fields.checkInInfo.idNo
  const contact = hasContact(person)
  // Null, undefined and '' are lacking, but false is not. That is why the flags of hasContact are
  // passed as `contact.type || ''`: a bare false would slip through.
  const lacks = (setting: FieldSetting | undefined, value: unknown, message: string) =>
    refuse('person.more', message, isRequired(setting) && (value ?? '') === '')
  return [
    ...filled('house', '请输入房源地址!'),
    ...filled('contractId', '请选择所属合同', form.contracts.length > 0),
    ...refuse('person.idNo', lengthProblem(person)),
    ...filled('person.name', isCompany ? '请输入企业名称!' : '请输入姓名!'),
    ...filled('person.managerName', '请输入经办人姓名!', isCompany),
    ...filled('person.phone', '请输入手机号!'),
    ...refuse('person.phone', '手机号码输入错误!', !isGoodPhone(person.phone)),
    ...filled('person.idNo', '请输入证件号!', isRequired(number)),
    { section: 'photos' },
    ...lacks(profession, person.profession, '请选择职业'),
    ...lacks(employer, person.employer, '请输入工作单位'),
    ...lacks(paymentType, person.paymentType, '请选择账号类型!'),
    ...lacks(paymentType, person.paymentNo, '请输入承租人收付款账号!'),
    ...lacks(emergencyType, contact.type || '', '请选择与租户关系!'),
    ...lacks(emergencyType, contact.name || '', '请输入紧急联系人姓名!'),
    ...lacks(emergencyType, contact.phone || '', '请输入紧急联系人正确的手机号码!'),
    ...filled('beginTime', '请选择入住日期'),
    ...filled('endTime', '请选择结束日期!', !isAuto),
    ...termRules(form),
    ...filled('settlementDay', isAuto ? '请选择自动结算日期!' : settlement, form.periodMonth === MONTHLY),
    ...filled('settlementMonth', settlement, form.periodMonth === MONTHLY),
    ...filled('price', '请填写入住租金', hasOwnRent(form)),
    ...filled('deposit', '请输入入住押金'),
    ...filled('attachments', '请上传合同附件!', isRequired(terms.annexIdList)),
    ...form.coResidents.flatMap((one, index) => {
      // Whatever is wrong with a co-resident is reported on their row, the second one's at
      // `coResidents.1`, since their fields are not addressed singly here.
      const at = `coResidents.${index}` as const
      return [
        ...refuse(at, lengthProblem(one)),
        ...refuse(at, '请填写同住人姓名', !one.name.trim()),
        ...refuse(at, '请填写同住人电话', isRequired(terms.togetherPhone) && !one.phone),
        ...refuse(at, '请填写同住人证件号码', isRequired(terms.togetherCertificateType) && !one.idNo),
        ...refuse(at, '请选择同住人证件类型', isRequired(terms.togetherCertificateType) && !one.idType),
      ]
    }),
    ...feeRules(form),
    ...filled('signEmpId', '请选择入住办理人'),
    ...filled('signTime', '请选择办理日期'),
  ]
}

/**
 * An amount of 0 is complete. Undefined is what newForm leaves for a usual fee without a set
 * amount.
 */
const isIncomplete = ({ feeAmount }: CheckInFee) => feeAmount === undefined

/**
 * A fee that runs with the stay can't end before it. Of the others, one that ended on 2040-03-15
 * is refused for a stay from 2040-03-18, while one ending on the first day passes. moveFees leaves
 * such ended fees untouched, so this is where the user hears of them.
 */
const feeRules = ({ otherFeeList, beginTime }: CheckInForm): FormRule<CheckInForm>[] => [
  ...ofForm.refuse('otherFeeList', '请填写完整的其他费用!', otherFeeList.some(isIncomplete)),
  ...ofForm.refuse(
    'otherFeeList',
    '有其他费用在入住前已结束，请核对',
    otherFeeList.some(fee => !runsWithStay(fee) && formatDate(fee.endTime) < beginTime),
  ),
]

/**
 * With `terms` none of the rules below apply. Otherwise a chosen `templateId` makes the
 * certificate number necessary, and paying at once makes the end necessary, whatever the settings
 * say. The rent is asked for only while hasOwnRent holds, so a rent borne by the contract may stay
 * empty.
 */
export function registrationRules(form: CheckInForm, fields: CheckInFields): FormRules<CheckInForm> {
  if (fields.terms) return applicationRules(form, fields, fields.terms)
  const { filled, refuse } = ofForm
  const { person, periodMonth } = form
  return [
    ...filled('house', '请选择房源'),
    ...filled('contractId', '请选择所属合同', form.contracts.length > 0),
    ...identityRules(person, fields.checkInInfo, { noPhone: '手机号码输入错误', signs: !!form.templateId }),
    ...form.coResidents.flatMap((one, index) => refuse(`coResidents.${index}`, lengthProblem(one))),
    { section: 'photos' },
    ...filled('beginTime', '请选择入住日期'),
    ...refuse('person.more', '请完善更多信息', !isEnterprise(person) && lacksDetails(person, fields.checkInMoreInfo)),
    ...filled(
      'endTime',
      '请选择预计离房日期',
      isRequired(fields.moveInfo.leavRoomDate) || periodMonth === PAID_AT_ONCE,
    ),
    ...termRules(form),
    ...filled('settlementDay', settlement, periodMonth === MONTHLY),
    ...filled('settlementMonth', settlement, periodMonth === MONTHLY),
    ...filled('prePayDays', settlement),
    ...filled('price', '请填写入住租金', hasOwnRent(form)),
    ...filled('deposit', '请输入入住押金'),
    ...feeRules(form),
    ...filled('addExplanation', '请输入补充说明', isRequired(fields.otherInfo.supplement)),
    ...filled('attachments', '请上传补充附件', isRequired(fields.otherInfo.enclosure)),
    ...filled('signEmpId', '请选择入住办理人'),
    ...filled('signTime', '请选择办理日期'),
    ...filled('templateId', '请选择入住公约', isRequired(fields.convention)),
  ]
}
