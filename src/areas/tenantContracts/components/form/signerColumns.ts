import { CertificateKind } from '@/areas/people/codes'
import { configuredInput, configuredPicker, customerTagColumn } from '@/areas/people/components/personColumns'
import { outdatedKind, settleKind } from '@/areas/people/flows/enteredKinds'
import { WRONG_ID_CARD } from '@/areas/people/flows/identity'
import { certificateKinds, politicalStatusList, principalCertificateKinds, sexes } from '@/areas/people/rules/options'
import type { Column } from '@/components/configured/columns'
import { validateCertificateNo } from '@/core/certificate'
import type { DictOption } from '@/core/dictionaryOptions'
import { isRequired, type FieldSetting } from '@/core/fieldConfig'
import { buildSettings } from '@/core/settings'
import { ContractMedium } from '../../codes'
import type { ContractDraft } from '../../flows/form/useContractForm'
import { TENANT_LOCKED } from '../../flows/form/useTenant'
import type { SignerForm } from '../../rules/convert'
import type { ContractFields } from '../../rules/fields'
import { takesPhone, takesAnyNumber } from '../../rules/people'
import { payable } from '../../rules/rent'

type Columns = Column<SignerForm>[]

/** Where a signer is corrected. */
export const WRONG_PHONE = '手机号码输入错误!'

function phoneColumn(
  { form, tenant, variant: { editsSigner } }: ContractDraft,
  malformed: string,
): Omit<Column<SignerForm>, 'prop'> {
  const wrong = editsSigner ? WRONG_PHONE : malformed
  return {
    type: 'phone',
    required: true,
    placeholder: '请输入手机号',
    emptyTip: '请输入手机号!',
    maxlength: takesAnyNumber(form) ? 20 : 11,
    allowPhoneSeparators: takesAnyNumber(form),
    trimMainlandLeadingZero: true,
    cb: () => (tenant.isBlacklisted = false),
    blur: tenant.lookUpPhone,
    check: phone => (!takesPhone(phone, form) ? wrong : tenant.isBlacklisted ? '该用户已被加入黑名单' : ''),
  }
}

/** The kind and the number of a certificate, as the company has set them. */
function certificateColumns(
  { tenant }: ContractDraft,
  [kind, number]: ['certificateType', 'certificateNo'] | ['principalIdType', 'principalIdNo'],
  setting: FieldSetting | undefined,
  required = tenant.certificate.isNeeded,
): [kind: Column<SignerForm>, number: Column<SignerForm>] {
  const label = kind === 'principalIdType' ? '委托人证件号码' : ''
  const verify = (signer: SignerForm) =>
    validateCertificateNo(signer[number], signer[kind]) || tenant.verifyCertificate()
  return [
    {
      ...configuredPicker(setting),
      prop: kind,
      name: '证件类型',
      placeholder: '请选择证件类型',
      options: certificateKinds,
      isShow: true,
      required,
      cb: signer => signer[number] && verify(signer),
      ...(tenant.keepsKind(kind) && { disabled: true, allowEdit: false }),
    },
    {
      prop: number,
      name: '证件号',
      placeholder: '请输入证件号',
      maxlength: 20,
      required,
      emptyTip: required ? '请输入证件号' : undefined,
      order: setting?.order,
      cb: signer => settleKind(signer, kind),
      check: (text, signer) =>
        validateCertificateNo(text, signer[kind], label) ||
        outdatedKind(signer, kind) ||
        (tenant.isWrong(text) ? WRONG_ID_CARD : ''),
      blur: verify,
    },
  ]
}

const lockOf = ({ tenant }: ContractDraft) =>
  tenant.isLocked ? { disabled: true, lockedTip: TENANT_LOCKED } : undefined

const fixedTo = (kind: CertificateKind) => ({ default: kind, unEditable: 1 })

function personColumns(draft: ContractDraft, nameHooks: Partial<Column<SignerForm>>): Columns {
  const { keepsName, keepsPhone, keepsCertificate } = draft.tenant
  const { certificateType, customerLableList } = draft.fields.value.customerInfo.personal
  const isFromBooks = buildSettings.isforbidInput
  const isFixed = isFromBooks || keepsCertificate
  const [kind, number] = certificateColumns(draft, ['certificateType', 'certificateNo'], {
    ...certificateType,
    ...(draft.form.isTmallTrade && fixedTo(CertificateKind.identityCard)),
  })
  return [
    {
      prop: 'name',
      name: '姓名',
      placeholder: '请输入姓名',
      required: true,
      disabled: keepsName,
      maxlength: 50,
      switchConfig: { prop: 'gender', options: sexes },
      ...nameHooks,
      ...lockOf(draft),
    },
    {
      ...phoneColumn(draft, '手机号码格式不正确'),
      prop: 'phone',
      name: '手机号',
      disabled: keepsPhone || isFromBooks,
      ...lockOf(draft),
    },
    { ...kind, disabled: isFixed || kind.disabled, allowEdit: !keepsCertificate && kind.allowEdit },
    { ...number, disabled: isFixed },
    customerTagColumn(customerLableList) as Column<SignerForm>,
  ]
}

function enterpriseColumns(draft: ContractDraft, nameHooks: Partial<Column<SignerForm>>): Columns {
  const { legalPersonName, certificateType, certificateNo, customerLableList } =
    draft.fields.value.customerInfo.enterprise
  const isElectronic = draft.form.contractMedium === ContractMedium.electronic
  const [kind, number] = certificateColumns(
    draft,
    ['certificateType', 'certificateNo'],
    { ...certificateType, ...fixedTo(CertificateKind.creditCode) },
    isElectronic || isRequired(certificateNo) || isRequired(certificateType),
  )
  return [
    {
      prop: 'name',
      name: '企业名称',
      placeholder: '请输入企业名称',
      required: true,
      ...nameHooks,
      ...lockOf(draft),
    },
    {
      ...configuredInput(legalPersonName),
      prop: 'legalPersonName',
      name: '法定代表人',
      placeholder: '请输入法定代表人姓名',
    },
    kind,
    // Only people are verified.
    { ...number, disabled: buildSettings.isforbidInput, blur: undefined },
    customerTagColumn(customerLableList) as Column<SignerForm>,
  ]
}

/** `nameHooks`: how the name's field looks for former customers. */
export const tenantColumns = (draft: ContractDraft, nameHooks: Partial<Column<SignerForm>>): Columns =>
  draft.tenant.isEnterprise ? enterpriseColumns(draft, nameHooks) : personColumns(draft, nameHooks)

export function principalColumns(draft: ContractDraft): Columns {
  const { isLocked: disabled } = draft.tenant
  const { certificateType } = draft.fields.value.principalInfo
  const [kind, number] = certificateColumns(draft, ['principalIdType', 'principalIdNo'], certificateType)
  return [
    {
      prop: 'managerName',
      name: '委托人姓名',
      required: true,
      maxlength: 50,
      disabled,
      switchConfig: { prop: 'principalGender', options: sexes },
    },
    { ...phoneColumn(draft, '手机号格式不正确'), prop: 'managerPhone', name: '委托人电话', disabled },
    { ...kind, options: principalCertificateKinds },
    number,
  ]
}

/** Where the tenant came from. What is no longer offered keeps the name that the contract has for it. */
export function sourceColumn({ fields, origin }: ContractDraft, sources: readonly DictOption[]): Column<SignerForm> {
  const stored = origin.view?.contractSigner
  return {
    ...configuredPicker(fields.value.customerResource),
    prop: 'customerResource',
    name: '客户来源',
    options: sources,
    storedName: signer =>
      signer.customerResource === stored?.customerResource ? stored?.customerResourceName : undefined,
  }
}

/** What is said where a corrected tenant lacks them. */
const lackingTexts: Partial<Record<string, string>> = {
  talentCategory: '请选择人才类别！',
  educationId: '请选择学历！',
  politicalOutlook: '请选择政治面貌！',
  payablePrice: '补贴前金额不能为空！',
  subsidyPrice: '补贴金额不能为空！',
}

export function talentColumns(
  { form, variant: { editsSigner } }: ContractDraft,
  settings: ContractFields['talentInfo'] = {},
  { categories, educations }: Record<'categories' | 'educations', readonly DictOption[]>,
): Columns {
  const houseOwning = [
    { label: '无房', value: 0 },
    { label: '有房', value: 1 },
  ]
  const columns: Columns = [
    {
      ...configuredPicker(settings.category),
      prop: 'talentCategory',
      name: '人才类别',
      options: categories,
    },
    {
      ...configuredPicker(settings.education),
      prop: 'educationId',
      name: '学历',
      options: educations,
      placeholder: '请选择学历',
    },
    {
      ...configuredPicker(settings.politicalOutlook),
      // The edition for affordable housing corrects a tenant without it.
      ...(editsSigner && buildSettings.isAffordableHousing && { required: false }),
      prop: 'politicalOutlook',
      name: '政治面貌',
      options: politicalStatusList,
      placeholder: '请选择政治面貌',
    },
    {
      ...configuredPicker(settings.isHaveHouse),
      prop: 'isHaveHouse',
      name: '是否有房',
      options: houseOwning,
      placeholder: '请选择是否有房',
    },
    {
      ...configuredInput(settings.payablePrice),
      // It follows from the rent, which is filled in further down.
      required: form.price !== undefined && isRequired(settings.payablePrice),
      prop: 'payablePrice',
      name: '补贴前租金',
      type: 'money',
      unit: '元/月',
      disabled: true,
      placeholder: '填写月租金后,系统自动计算',
    },
    {
      ...configuredInput(settings.subsidyPrice),
      prop: 'subsidyPrice',
      name: '补贴租金',
      type: 'money',
      unit: '元/月',
      cb: signer => (signer.payablePrice = payable(form.price, signer.subsidyPrice)),
    },
  ]
  return editsSigner ? columns.map(column => ({ ...column, message: lackingTexts[column.prop] })) : columns
}
