import { CertificateKind } from '@/areas/people/codes'
import { configuredInput, configuredPicker, customerTagColumn } from '@/areas/people/components/personColumns'
import { outdatedKind, settleKind } from '@/areas/people/flows/enteredKinds'
import { WRONG_ID_CARD } from '@/areas/people/flows/identity'
import { certificateKinds, politicalStatusList, principalCertificateKinds, sexes } from '@/areas/people/rules/options'
import type { Column } from '@/components/configured/columns'
import { validateCertificateNo } from '@/core/certificate'
import type { DictOption } from '@/core/dictionaryOptions'
import { isLocked, isRequired, isShown } from '@/core/fieldConfig'
import { buildSettings } from '@/core/settings'
import { ContractMedium } from '../../codes'
import type { ContractDraft } from '../../flows/form/useContractForm'
import { TENANT_LOCKED } from '../../flows/form/useTenant'
import type { SignerForm } from '../../rules/convert'
import type { ContractFields } from '../../rules/fields'
import { takesPhone, takesAnyNumber } from '../../rules/people'
import { payable } from '../../rules/rent'

type Columns = Column<SignerForm>[]

const NO_CERTIFICATE = '请输入证件号'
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

const keptKind = ({ tenant }: ContractDraft, field: Parameters<typeof tenant.keepsKind>[0]) =>
  tenant.keepsKind(field) ? { disabled: true, allowEdit: false } : undefined

/** `nameHooks`: how the name's field looks for former customers. */
export function tenantColumns(draft: ContractDraft, nameHooks: Partial<Column<SignerForm>>): Columns {
  const { form, tenant } = draft
  const { isEnterprise, isReserved, keepsName } = tenant
  const keepsCertificate = tenant.keepsCertificate && !isEnterprise
  const { personal, enterprise } = draft.fields.value.customerInfo
  const settings = isEnterprise ? enterprise : personal
  const lock = (isAlso = false) => ({
    disabled: tenant.isLocked || isAlso,
    lockedTip: tenant.isLocked ? TENANT_LOCKED : undefined,
  })
  const isFromBooks = buildSettings.isforbidInput
  const verify = ({ certificateNo, certificateType }: SignerForm) =>
    isEnterprise || validateCertificateNo(certificateNo, certificateType) || tenant.verifyCertificate()
  const required = isEnterprise
    ? isRequired(settings.certificateNo) ||
      isRequired(settings.certificateType) ||
      form.contractMedium === ContractMedium.electronic
    : tenant.certificate.isNeeded
  const name = { prop: 'name', required: true, ...nameHooks } as const
  return [
    isEnterprise
      ? { ...name, ...lock(), name: '企业名称', placeholder: '请输入企业名称' }
      : {
          ...name,
          ...lock(keepsName),
          name: '姓名',
          placeholder: '请输入姓名',
          maxlength: 50,
          switchConfig: { prop: 'gender', options: sexes },
        },
    {
      ...configuredInput(settings.legalPersonName),
      prop: 'legalPersonName',
      name: '法定代表人',
      placeholder: '请输入法定代表人姓名',
      isShow: isEnterprise && isShown(settings.legalPersonName),
    },
    {
      ...phoneColumn(draft, '手机号码格式不正确'),
      ...lock(isReserved || isFromBooks),
      prop: 'phone',
      name: '手机号',
      isShow: !isEnterprise,
    },
    {
      ...configuredPicker(settings.certificateType),
      prop: 'certificateType',
      name: '证件类型',
      placeholder: '请选择证件类型',
      options: certificateKinds,
      isShow: true,
      required,
      disabled:
        isEnterprise ||
        isFromBooks ||
        keepsCertificate ||
        Boolean(form.isTmallTrade) ||
        isLocked(settings.certificateType),
      defaultVal: isEnterprise
        ? CertificateKind.creditCode
        : form.isTmallTrade
          ? CertificateKind.identityCard
          : settings.certificateType?.default,
      allowEdit: !keepsCertificate,
      cb: signer => signer.certificateNo && verify(signer),
      ...keptKind(draft, 'certificateType'),
    },
    {
      prop: 'certificateNo',
      name: '证件号',
      placeholder: '请输入证件号',
      maxlength: 20,
      required,
      emptyTip: required ? NO_CERTIFICATE : undefined,
      disabled: isFromBooks || keepsCertificate,
      order: settings.certificateType?.order,
      cb: signer => settleKind(signer, 'certificateType'),
      check: (number, signer) =>
        validateCertificateNo(number, signer.certificateType) ||
        outdatedKind(signer, 'certificateType') ||
        (tenant.isWrong(number) ? WRONG_ID_CARD : ''),
      blur: verify,
    },
    customerTagColumn(settings.customerLableList) as Column<SignerForm>,
  ]
}

export function principalColumns(draft: ContractDraft): Columns {
  const { tenant } = draft
  const { isLocked: disabled, certificate } = tenant
  const verify = ({ principalIdNo, principalIdType }: SignerForm) =>
    validateCertificateNo(principalIdNo, principalIdType) || tenant.verifyCertificate()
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
    {
      ...configuredPicker(draft.fields.value.principalInfo.certificateType),
      prop: 'principalIdType',
      name: '证件类型',
      options: principalCertificateKinds,
      isShow: true,
      required: certificate.isNeeded,
      cb: signer => signer.principalIdNo && verify(signer),
      ...keptKind(draft, 'principalIdType'),
    },
    {
      prop: 'principalIdNo',
      name: '证件号',
      maxlength: 20,
      required: certificate.isNeeded,
      emptyTip: certificate.isNeeded ? NO_CERTIFICATE : undefined,
      cb: signer => settleKind(signer, 'principalIdType'),
      check: (number, signer) =>
        validateCertificateNo(number, signer.principalIdType, '委托人证件号码') ||
        outdatedKind(signer, 'principalIdType') ||
        (tenant.isWrong(number) ? WRONG_ID_CARD : ''),
      blur: verify,
    },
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

export function talentColumns(
  { form, variant: { editsSigner } }: ContractDraft,
  settings: ContractFields['talentInfo'] = {},
  { categories, educations }: Record<'categories' | 'educations', readonly DictOption[]>,
): Columns {
  const houseOwning = [
    { label: '无房', value: 0 },
    { label: '有房', value: 1 },
  ]
  const missing = (message: string) => (editsSigner ? { message } : {})
  return [
    {
      ...configuredPicker(settings.category),
      ...missing('请选择人才类别！'),
      prop: 'talentCategory',
      name: '人才类别',
      options: categories,
    },
    {
      ...configuredPicker(settings.education),
      ...missing('请选择学历！'),
      prop: 'educationId',
      name: '学历',
      options: educations,
      placeholder: '请选择学历',
    },
    {
      ...configuredPicker(settings.politicalOutlook),
      ...missing('请选择政治面貌！'),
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
      ...missing('补贴前金额不能为空！'),
      prop: 'payablePrice',
      name: '补贴前租金',
      type: 'money',
      unit: '元/月',
      disabled: true,
      placeholder: '填写月租金后,系统自动计算',
    },
    {
      ...configuredInput(settings.subsidyPrice),
      ...missing('补贴金额不能为空！'),
      prop: 'subsidyPrice',
      name: '补贴租金',
      type: 'money',
      unit: '元/月',
      cb: signer => (signer.payablePrice = payable(form.price, signer.subsidyPrice)),
    },
  ]
}
