import { CertificateKind, CustomerType, Sex } from '@/areas/people/codes'
import type { PersonSettings } from '@/areas/people/rules/details'
import { kindOfNumber } from '@/areas/people/rules/numberKinds'
import { presetOf, type FieldSetting } from '@/core/fieldConfig'
import type { Companion, Signer } from '../api/record'
import type { ContractFields } from './fields'

// What the department's settings put into a contract. A value that is there stays, unless the setting is locked, or it
// was the default of the settings before, `former`.

type Setting = FieldSetting<number | string> | undefined

const numberOf = (setting: Setting, present?: number | string, former?: Setting) => {
  const value = presetOf(setting, present, former)
  return value === undefined ? undefined : Number(value)
}

/** Where the settings of the tenant's further details stand. */
export const detailSettings = (
  { customerType }: Pick<Signer, 'customerType'>,
  fields: ContractFields,
): PersonSettings => (customerType === CustomerType.enterprise ? fields.customerInfo.enterprise : fields)

/** Numbers that came with a `recorded` customer keep their kind, whatever the settings fix for others. */
export function signerDefaults(
  signer: Signer,
  fields: ContractFields,
  former?: ContractFields,
  recorded: Partial<Signer> = {},
): Partial<Signer> {
  const settings = detailSettings(signer, fields)
  const before: PersonSettings = former ? detailSettings(signer, former) : {}
  const isEnterprise = signer.customerType === CustomerType.enterprise
  const kindIn = ({ principalInfo, customerInfo }: ContractFields) =>
    (isEnterprise ? principalInfo : customerInfo.personal).certificateType

  function certificate(kindField: 'certificateType' | 'principalIdType', field: 'certificateNo' | 'principalIdNo') {
    const [kind, number] = [signer[kindField], signer[field]]
    const usual = (former && kindIn(former)?.default) ?? CertificateKind.identityCard
    const known = { kind: recorded[kindField], number: recorded[field] }
    const preset = kindOfNumber(kindIn(fields), { kind, number }, known, usual)
    return { kind: preset, number: Number(preset) === Number(kind) ? number : '' }
  }
  const own = certificate('certificateType', 'certificateNo')
  const principal = certificate('principalIdType', 'principalIdNo')
  return {
    ...(isEnterprise
      ? {
          principalIdType: principal.kind,
          principalIdNo: principal.number,
          principalGender: signer.principalGender ?? Sex.male,
        }
      : { certificateType: own.kind, certificateNo: own.number }),
    paymentType: kindOfNumber(
      settings.paymentType,
      { kind: signer.paymentType, number: signer.paymentNo },
      { kind: recorded.paymentType, number: recorded.paymentNo },
      before.paymentType?.default,
    ),
    nationality: presetOf(settings.ethnicType, signer.nationality, before.ethnicType) as string | undefined,
    emergencyType: presetOf(settings.emergencyType, signer.emergencyType, before.emergencyType),
    customerResource: presetOf(fields.customerResource, signer.customerResource, former?.customerResource) as
      string | undefined,
  }
}

/** Somebody who moves in for the rest of the term. */
export function newCoResident(
  fields: ContractFields,
  term: { beginTime: string; endTime: string },
  today: string,
): Companion {
  const { togetherInfo = {} } = fields
  return {
    name: '',
    phone: '',
    gender: numberOf(fields.togetherGender) ?? 1,
    certificationType: numberOf(fields.togetherCertificateType),
    customerResource: presetOf(fields.toCustomerResource, undefined) as string | undefined,
    nation: '中国',
    paymentType: numberOf(togetherInfo.paymentType),
    emergencyType: numberOf(togetherInfo.emergencyType),
    beginTime: fields.checkInStartDate?.isShow
      ? term.beginTime <= today && today <= term.endTime
        ? today
        : term.beginTime
      : undefined,
    endTime: fields.checkInEndDate?.isShow ? term.endTime : undefined,
  }
}
