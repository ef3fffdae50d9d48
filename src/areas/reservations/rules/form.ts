/*
 * Holds the shape of the reservation form, its rules and its conversions from and to the wire. A
 * refused reservation enters through `fromRecord` and its terms through `termsFormOf`; `toPayload`
 * sends the whole form, while `toTermsEdit` sends only the terms of a reservation that stands.
 * Both ways out share `termsToWire`, so an emptied amount is sent as an empty string instead of
 * being left out. The rules are built from the department's settings, and their order decides
 * which problem is reported first.
 */
import { depositFor, depositStays } from '@/areas/billPlan/rules/deposit'
import { paidAt, type PaymentRecord, type PaymentWords } from '@/areas/fees/rules/payment'
import { CertificateKind, Sex } from '@/areas/people/codes'
import { photoIds, photoSchemes, photosFromFiles, shownSlots, type IdentityPhotos } from '@/areas/people/rules/photos'
import { createSubmitData } from '@/areas/tenantContracts/rules/leaseDiscount'
import type { FormRule, FormRules } from '@/components/form/useForm'
import type { FileRecord } from '@/core/api/files'
import { normalizeCertificateNo, validateCertificateNo } from '@/core/certificate'
import { pick, withEmptied } from '@/core/copy'
import { formatDate, startOfUtcDay, timeTodate } from '@/core/date'
import { isRequired } from '@/core/fieldConfig'
import { isIdCardNo } from '@/core/identity'
import type { Fen } from '@/core/money'
import { isValidPhone } from '@/core/phone'
import type { BookPayload, BookRecord, BookTerms, SavedReservation, SentTerms, TermsEdit } from '../api'
import { bookFiles, BookType } from '../codes'
import type { BookFields } from './fields'
import { agreedDepositMonth, stayInDays } from './record'

/** What the form and the later edit have in common. Days are "YYYY-MM-DD". */
export interface TermsForm extends BookTerms {
  /**
   * Both days are text here, empty while none is chosen; `toTermsEdit` makes timestamps of them,
   * whereas `toPayload` passes the text on.
   */
  signDate: string
  preSignDate: string
}

/**
 * The literal names serve twice: as keys for the type of `Holder`, and at run time for `pick` in
 * `fromRecord`.
 */
const subsidyFields = [
  ...(['isHaveHouse', 'talentCategory', 'talentEducationId', 'politicalOutlook', 'subsidyPrice'] as const),
] satisfies (keyof BookRecord)[]

/** Whoever reserves. What decides on a subsidy has no row: it goes back as it came, unless somebody else stands there. */
export interface Holder
  extends
    Pick<BookPayload, 'name' | 'phone' | 'gender' | 'certificateType' | 'certificateNo' | 'domicileAddress'>,
    Partial<Pick<BookRecord, (typeof subsidyFields)[number]>> {
  photos: IdentityPhotos
}

/**
 * What the form and the payload share under the same name and type. The omitted keys are held in
 * another shape, such as `practicalTime` within `payment`, or are declared by the other parts of
 * the form.
 */
type Plain = Omit<
  BookPayload,
  keyof TermsForm | keyof Holder | 'money' | 'paymentMethod' | 'practicalTime' | 'picIdList' | 'certificatePicIdList'
>

/** Who reserves what, and who looks after it. */
export interface HolderForm extends Plain {
  holder: Holder
  /**
   * Undefined means not filled in, while 0 is a valid amount for a deposit taken offline.
   * `toPayload` sends 0 for both.
   */
  money?: Fen
  payment: PaymentRecord
  deptName: string
  maintainerName: string
  signEmpName: string
  /**
   * Not stored itself: `fromRecord` derives it from `templateId`, and `toPayload` clears the
   * template when it is false.
   */
  invites: boolean
  vouchers: FileRecord[]
  /** What is sent anew goes back whole, also what this form doesn't show. */
  refused?: BookRecord
}
export type BookForm = HolderForm & TermsForm

/** What the department proposes, until somebody chooses. */
export const proposedFields = [
  ...(['holder', 'money', 'bookType', 'invites', 'templateId', 'otherExpenseList'] as const),
]
export type HolderProposals = Pick<HolderForm, (typeof proposedFields)[number]>

/**
 * The return type leaves out the proposed fields, so a new required field must be given here or
 * listed in `proposedFields`, or this won't compile.
 */
export const emptyForm = (): Omit<HolderForm, keyof HolderProposals> => ({
  ...{ fullAddress: '', houseId: '', housePid: '' },
  ...{ deptId: '', deptName: '', maintainerId: '', maintainerName: '', signEmpId: '', signEmpName: '' },
  ...{ payment: {}, comment: '', vouchers: [] },
})

/** Of a reservation that is sent anew, what isn't proposed. */
export const sentFields = [
  ...(['fullAddress', 'houseId', 'housePid', 'comment'] as const),
  ...(['deptId', 'deptName', 'maintainerId', 'maintainerName', 'signEmpId', 'signEmpName'] as const),
  ...(['payment', 'vouchers', 'resubmit', 'originalBookId', 'refused'] as const),
]

/**
 * `satisfies` catches a wrong name but not a missing one: a field added to `TermsForm` has to be
 * added here by hand.
 */
export const termsFields = [
  ...(['applyTypeId', 'signDate', 'preSignDate', 'rentYear', 'rentMonth', 'rentDay'] as const),
  ...(['agreePrice', 'agreeDeposit', 'agreeDepositMonth', 'agreePeriodMonth'] as const),
  ...(['leaseDiscountValue', 'leaseDiscountSchemeId'] as const),
] satisfies (keyof TermsForm)[]

/** So many months' rent, unless the one that was `agreed` stays. */
export function proposedDeposit(
  { agreePrice: price, agreeDepositMonth: depositMonth = 0 }: Omit<BookTerms, 'agreeDeposit'>,
  agreed?: BookTerms,
): Fen | undefined {
  // Missing months count as 0 on both sides, so a reservation without them and a form with 0
  // compare as equal.
  const { agreeDeposit: deposit, agreePrice, agreeDepositMonth = 0 } = agreed ?? {}
  const former = { deposit, price: agreePrice, depositMonth: agreeDepositMonth }
  // The agreed deposit may differ from months times rent, so it is returned as it stands, not
  // worked out again. Otherwise a result of 0 becomes undefined, and the field counts as empty.
  if (agreed && depositStays(former, depositMonth, agreePrice === price)) return deposit
  return depositFor(price, depositMonth) || undefined
}

/**
 * Copies named fields only, so a whole record can be passed in without its other data reaching the
 * form or an edit. An amount of 0 or an empty string becomes undefined. The two days are left to
 * the callers.
 */
export function termsIn(terms: BookTerms | SentTerms): BookTerms {
  const { applyTypeId, rentYear, rentMonth, rentDay, agreePrice, agreeDeposit, agreeDepositMonth, agreePeriodMonth } =
    terms
  const { discount, leaseDiscountSchemeId } = createSubmitData(terms.leaseDiscountValue, terms.leaseDiscountSchemeId)
  return {
    ...{ applyTypeId, rentYear, rentMonth, rentDay, agreeDepositMonth, agreePeriodMonth, leaseDiscountSchemeId },
    ...{ agreePrice: agreePrice || undefined, agreeDeposit: agreeDeposit || undefined, leaseDiscountValue: discount },
  }
}

/**
 * Puts back what `termsIn` made undefined, since an undefined key would vanish from the JSON and
 * the emptied amount would go unnoticed. `??` keeps a 0 as 0, which `toTermsEdit` then overrides
 * with an empty string.
 */
const termsToWire = (form: TermsForm) => ({
  ...termsIn(form),
  agreePrice: form.agreePrice ?? ('' as const),
  agreeDeposit: form.agreeDeposit ?? ('' as const),
})

export const termsFormOf = (record: BookRecord): TermsForm => ({
  ...termsIn(record),
  signDate: formatDate(record.signDate || undefined),
  preSignDate: formatDate(record.preSignDate),
  // What was never agreed isn't agreed by changing something else.
  agreeDepositMonth: agreedDepositMonth(record),
  agreePeriodMonth: record.agreePeriodMonth || undefined,
})

export const filesOf = ({ picList }: BookRecord, kind: { subBizType: number }): FileRecord[] =>
  picList.filter(file => file.subBizType === kind.subBizType)

/** A refused reservation as it was sent, for the form to begin with. */
export function fromRecord(record: BookRecord) {
  const { cityName, areaName, townName, houseAddress, houseId, housePid } = record
  const { name, gender, phone, certificateType, certificateNo, domicileAddress = '' } = record
  const { money, bookType, paymentMethod, otherExpenseList, comment, templateId = '' } = record
  const { deptId, deptName, maintainerId, maintainerName, signEmpId, signEmpName } = record
  // `resubmit` makes `formRules` accept masked numbers, and `refused` is what `toPayload` builds
  // on. The terms aren't included; they come from `termsFormOf`.
  return {
    ...{ fullAddress: cityName + areaName + townName + houseAddress, houseId, housePid },
    holder: {
      ...{ name, gender: gender || Sex.female, phone, certificateType, certificateNo, domicileAddress },
      ...pick(record, subsidyFields),
      photos: photosFromFiles(record.picList, photoSchemes.reservation),
    },
    ...{ money, bookType, otherExpenseList, comment, templateId, invites: !!templateId },
    ...{ deptId, deptName, maintainerId, maintainerName, signEmpId, signEmpName },
    // A deposit of nothing came on no day.
    payment:
      bookType === BookType.offline
        ? { paymentMethod, practicalTime: timeTodate('Y-m-d H:i:s', record.practicalTime) || undefined }
        : {},
    vouchers: filesOf(record, bookFiles.voucher),
    resubmit: 1 as const,
    originalBookId: record.id,
    refused: record,
  }
}

export function toPayload(form: BookForm): BookPayload {
  // The names taken out here exist only in the form; what remains in `sent` goes out under its own
  // name.
  const { payment, vouchers, invites, refused, holder, ...sent } = form
  const { photos, ...person } = holder
  const isOffline = form.bookType === BookType.offline
  // The order matters, as later entries win: the refused record lies at the bottom, the form's
  // values cover it, and the converted values come last. If `refused` were spread later, old
  // values would undo what was changed.
  return {
    ...refused,
    ...sent,
    ...withEmptied(person, refused ?? {}),
    ...termsToWire(form),
    applyTypeId: form.applyTypeId ?? '',
    money: form.money ?? 0,
    certificateNo: normalizeCertificateNo(person.certificateNo, person.certificateType),
    paymentMethod: isOffline ? payment.paymentMethod : '',
    practicalTime: isOffline ? paidAt(payment) : undefined,
    templateId: invites ? form.templateId : '',
    picIdList: photoIds(photos, photoSchemes.reservation),
    certificatePicIdList: vouchers.map(({ id }) => id),
  }
}

/** Whether the tenant is to sign or pay now. A deposit that staff have taken isn't asked for again, whatever links came. */
export function isInvited({ bookType, invites }: Pick<HolderForm, 'bookType' | 'invites'>, saved: SavedReservation) {
  const isOnline = bookType === BookType.online
  // A link alone isn't enough: with `isSendEcontract` 0 the agreement is still held back, and
  // nobody is asked to sign.
  const isToSign = saved.isSendEcontract === 1 && !!saved.signUrl
  // An online reservation leads to signing even without `invites`; an offline one needs `invites`,
  // and its payment link is ignored.
  return (isOnline && !!saved.h5PayUrl) || ((isOnline || invites) && isToSign)
}

/**
 * Uses `||` where `termsToWire` uses `??`, so here a rent or deposit of 0 also goes out as an
 * empty string, the same as one that was emptied.
 */
export const toTermsEdit = (id: string, form: TermsForm): TermsEdit => ({
  id,
  ...termsToWire(form),
  agreePrice: form.agreePrice || '',
  agreeDeposit: form.agreeDeposit || '',
  signDate: startOfUtcDay(form.signDate),
  preSignDate: startOfUtcDay(form.preSignDate),
})

/** A house under a lock is only kept for somebody who says from when and for how long. */
export function termsRules(
  fields: BookFields,
  { isLocked = false, isEdit = false, hasTypes = true } = {},
): FormRule<TermsForm>[] {
  // Returns a function, so the setting is looked at when the rule is checked; `always` overrules a
  // setting that doesn't require the field.
  const asks =
    (setting: Parameters<typeof isRequired>[0], always = false) =>
    () =>
      always || isRequired(setting)
  // Kept apart from the list below because an edit asks for them in reverse. With both days
  // missing, a new reservation reports `signDate` first and an edit `preSignDate`.
  const dates: FormRule<TermsForm>[] = [
    { field: 'signDate', message: '请选择预计入住日期', when: asks(fields.signDate, isLocked) },
    { field: 'preSignDate', message: '请选择预计签约日期', when: asks(fields.predictContractDate) },
  ]
  return [
    { field: 'applyTypeId', message: '请选择预定类型', when: () => hasTypes && isRequired(fields.applyTypeId) },
    ...(isEdit ? dates.toReversed() : dates),
    {
      field: 'rentYear',
      message: '请输入预计入住时长',
      when: asks(fields.rentInfo, isLocked),
      // Years, months and days count together, so 0 years and 3 months will do. The problem is
      // shown at `rentYear` for all three.
      test: form => stayInDays(form) > 0,
    },
    { field: 'agreePrice', message: '请输入约定租金', when: asks(fields.agreePrice), test: form => !!form.agreePrice },
    {
      field: 'agreeDeposit',
      message: '请输入约定押金',
      when: asks(fields.agreeDeposit),
      // With a test of its own, a required deposit of 0 counts as missing, like the rent above.
      test: form => !!form.agreeDeposit,
    },
  ]
}

/**
 * Slots that are shown but not required get no rule. `formRules` has only a `photos` section in
 * their place, so these checks must be supplied separately.
 */
export const photoChecks = (fields: BookFields): FormRule<{ photos: IdentityPhotos }>[] =>
  shownSlots(photoSchemes.reservation, fields)
    .filter(({ required }) => required)
    .map(({ slot, label }) => ({
      field: `photos.${slot}`,
      message: `请上传${slot === 'others' ? '其它证件' : label}!`,
    }))

/**
 * The tests read the form given here, partly through values taken out at the start, not the one
 * they are called with. The rules therefore have to be built anew after each change.
 */
export function formRules(
  form: HolderForm,
  fields: BookFields,
  { isBlacklisted = false, needsHouse = false } = {},
): FormRules<HolderForm> {
  const { money, holder } = form
  const { name, phone, certificateType, certificateNo } = holder
  const needsCertificate = isRequired(fields.certificateType)
  // Worked out once, as the last rule needs it both as its message and as its test.
  const numberProblem = validateCertificateNo(normalizeCertificateNo(certificateNo, certificateType), certificateType)
  const isIdentityCard = certificateType === CertificateKind.identityCard
  // A number that came masked stands for the one that is stored.
  const isKept = (number: string) => !!form.resubmit && number.includes('*')
  // For each field, the check that it is filled comes before the check of its content, so an empty
  // phone number is reported as missing and not as wrong.
  return [
    { field: 'fullAddress', message: '请填写房源地址' },
    // The address may have been typed under a department that does without a house.
    { field: 'fullAddress', message: '请在检索结果中选择相应房源', test: () => !needsHouse || !!form.houseId },
    { field: 'money', message: '请填写定金', when: () => isRequired(fields.money) },
    {
      field: 'money',
      message: '请填写定金',
      // The rule before this one accepts 0; a deposit to be paid online must be more than nothing.
      when: () => isRequired(fields.money) && form.bookType === BookType.online,
      test: () => !!money,
    },
    { field: 'holder.name', message: '请填写预定人姓名' },
    { field: 'holder.name', message: '姓名长度不够，请重新输入', test: () => name.trim().length >= 2 },
    { field: 'holder.phone', message: '请输入手机号!' },
    {
      field: 'holder.phone',
      message: '手机号码输入错误!',
      // The pattern wants eleven digits beginning with 13 to 19, with one 0 allowed in front. A
      // masked number such as 137****2222 passes only when a reservation is sent anew.
      test: () => isKept(phone) || isValidPhone(phone, /^0?1[3-9]\d{9}$/),
    },
    { field: 'holder.phone', message: '该用户已被加入黑名单', test: () => !isBlacklisted },
    { field: 'holder.certificateType', message: '请选择证件类型', when: () => needsCertificate || !!certificateNo },
    { field: 'holder.certificateNo', message: '请输入证件号', when: () => needsCertificate },
    {
      field: 'holder.certificateNo',
      message: '请输入正确证件号',
      // An empty number passes, as the rule above decides whether one is needed. Other kinds of
      // certificate pass too and are left to the last rule.
      test: () => !certificateNo || !isIdentityCard || isKept(certificateNo) || isIdCardNo(certificateNo.trim()),
    },
    { field: 'holder.domicileAddress', message: '请输入户籍地址', when: () => isRequired(fields.domicileAddress) },
    { section: 'photos' },
    { section: 'terms' },
    { section: 'fees' },
    { field: 'comment', message: '请输入备注', when: () => isRequired(fields.comment) },
    { field: 'vouchers', message: '请上传附件', when: () => isRequired(fields.picIdList) },
    { field: 'signEmpId', message: '请选择预定办理人', when: () => isRequired(fields.signEmpId) },
    { field: 'holder.certificateNo', message: numberProblem, test: () => !numberProblem },
  ]
}

/**
 * Labels the payment from the side that receives the money.
 */
export const receiptWords: PaymentWords = { mark: '', methodLabel: '收款方式', dateLabel: '实收时间' }
