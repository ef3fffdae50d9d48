import { reactive, ref } from 'vue'
import { CertificationType, type CertificationStatus } from '@/areas/accounts/codes'
import type { FileRecord } from '@/core/api/files'
import type { IdName } from '@/core/endpoint'
import {
  applyApprove,
  getCertificationInfo,
  type Certification,
  type CertificationRecord,
} from '@/areas/accounts/api/enterprise'
import { useKeptDraft } from '@/components/form/useDraft'
import { useForm } from '@/components/form/useForm'
import { useRecord } from '@/components/frame/useRecord'
import { uploadedIds } from '@/components/media/files'
import { normalizeCertificateNo, validateCertificateNo } from '@/core/certificate'
import { update } from '@/core/copy'
import { isValidPhone } from '@/core/phone'
import { isOk, type Envelope } from '@/core/request'

const IDENTITY_CARD = 1
const CREDIT_CODE = 5

/** Places of the pictures within the application. */
export const pictures = { licence: 1, portrait: 4, emblem: 5 } as const

const emptyRecord: Certification = {
  type: 0,
  bizMode: '',
  name: '',
  cityList: [],
  legalPersonName: '',
  legalPersonIdCard: '',
  businessLicenseNo: '',
  isTriple: 1,
  organizationCode: '',
  taxRegistrationNo: '',
  businessRegisterdAddress: '',
  businessLicense: '',
  isAllowedOtherPlatform: '',
  contactPhone: '',
  id: '',
}

/** What the company has applied with; an empty record where it never has. */
export async function loadCertification(): Promise<Envelope<Partial<CertificationRecord>>> {
  const reply = await getCertificationInfo()
  return isOk(reply) ? { ...reply, data: reply.data ?? {} } : reply
}

export type Step = 0 | 1 | 2

/** The application in three steps: what kind, what about, and the proof that the phone is theirs. */
export function useCertification() {
  const form = reactive({
    ...emptyRecord,
    auditStatus: undefined as CertificationStatus | undefined,
    cityList: [] as IdName[],
    modes: [] as string[],
    licence: [] as FileRecord[],
    portrait: [] as FileRecord[],
    emblem: [] as FileRecord[],
    verifyCode: '',
  })
  const restore = useKeptDraft('certification', form, { secrets: ['verifyCode'] })
  const step = ref<Step>(0)
  /** The furthest step that may be opened. */
  const reached = ref<Step>(0)
  /** The phone as the company's record has it; without one that takes messages it is typed. */
  const knownPhone = ref('')

  const isEnterprise = () => form.type === CertificationType.enterprise
  const isIndividual = () => form.type === CertificationType.individual
  const needsOtherCodes = () => isEnterprise() && !form.isTriple
  const idCardProblem = () => validateCertificateNo(form.legalPersonIdCard, IDENTITY_CARD)
  const licenceProblem = () => validateCertificateNo(form.businessLicenseNo, CREDIT_CODE, '营业执照号')

  const { check } = useForm(form, () => [
    { field: 'name', message: '请输入企业名称!' },
    { field: 'modes', message: '请选择运营模式!' },
    { field: 'cityList', message: '请选择运营覆盖城市!' },
    { field: 'legalPersonName', message: '请输入法人姓名!' },
    { field: 'legalPersonIdCard', message: '请输入法人身份证!' },
    { field: 'legalPersonIdCard', message: idCardProblem(), test: () => !idCardProblem() },
    { field: 'businessLicenseNo', message: '营业执照号!', when: isEnterprise },
    { field: 'businessLicenseNo', message: licenceProblem(), when: isEnterprise, test: () => !licenceProblem() },
    { field: 'organizationCode', message: '请输入组织机构代码!', when: needsOtherCodes },
    { field: 'taxRegistrationNo', message: '请输入税务登记号!', when: needsOtherCodes },
    { field: 'licence', message: '请上传营业执照!', when: isEnterprise },
    { field: 'businessRegisterdAddress', message: '请输入企业注册地址!', when: isEnterprise },
    { field: 'portrait', message: '请上传身份证人像面照片!', when: isIndividual },
    { field: 'emblem', message: '请上传身份证国徽面照片!', when: isIndividual },
    { field: 'contactPhone', message: '请输入手机号!', when: () => step.value === 2 },
    { field: 'verifyCode', message: '请输入验证码!', when: () => step.value === 2 },
  ])

  function fill({ picList = [], ...record }: Partial<CertificationRecord>) {
    const picturesAt = (place: number) => picList.filter(picture => picture.subBizType === place)
    update(form, record, {
      modes: (record.bizMode ?? '').split(',').filter(Boolean),
      licence: picturesAt(pictures.licence),
      portrait: picturesAt(pictures.portrait),
      emblem: picturesAt(pictures.emblem),
    })
    if (isValidPhone(form.contactPhone)) knownPhone.value = form.contactPhone
    if (form.auditStatus) reached.value = 2
    restore()
    // One that was typed before the record had any is shown nowhere.
    if (knownPhone.value) form.contactPhone = knownPhone.value
  }
  // The record is sent back whole, so nothing is typed before it has come. Where none is told, the form begins empty.
  const record = useRecord(async () => {
    const reply = await getCertificationInfo(undefined, { silent: true })
    return { code: 200, data: (isOk(reply) && reply.data) || {} }
  }, fill)

  function chooseType(type: CertificationType) {
    form.type = type
    reached.value = step.value = 1
  }

  function next() {
    if (check()) reached.value = step.value = 2
  }

  async function send(): Promise<boolean> {
    form.businessLicenseNo = normalizeCertificateNo(form.businessLicenseNo, CREDIT_CODE)
    // A step that was passed over comes up again where something is wrong in it.
    const isWhole = ([1, 2] as const).every(each => {
      step.value = each
      return check()
    })
    if (!isWhole) return false
    const { modes, licence, portrait, emblem, ...record } = form
    const picList = uploadedIds(isEnterprise() ? licence : [...portrait, ...emblem])
    return isOk(await applyApprove({ ...record, bizMode: modes.join(), picList }))
  }

  return { record, form, step, reached, knownPhone, check, chooseType, next, send }
}
