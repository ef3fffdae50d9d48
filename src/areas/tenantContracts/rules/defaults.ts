import { FreePosition } from '@/areas/billPlan/codes'
import { CustomerType } from '@/areas/people/codes'
import type { PersonSettings } from '@/areas/people/rules/details'
import { isLocked, presetOf, type FieldSetting } from '@/core/fieldConfig'
import type { Companion, ContractDetails, Signer } from '../api/record'
import { optionalFields, type ContractFields } from './fields'
import { filledOf } from './people'

// What the department's settings put into a contract. A value that is there stays, unless the setting is locked.

const numberOf = (setting: FieldSetting<number | string> | undefined, present?: number | string) => {
  const value = presetOf(setting, present)
  return value === undefined ? undefined : Number(value)
}

/** Where the settings of the tenant's further details stand. */
export const detailSettings = (
  { customerType }: Pick<Signer, 'customerType'>,
  fields: ContractFields,
): PersonSettings => (customerType === CustomerType.enterprise ? fields.customerInfo.enterprise : fields)

export function signerDefaults(signer: Signer, fields: ContractFields): Partial<Signer> {
  const settings = detailSettings(signer, fields)
  const isEnterprise = signer.customerType === CustomerType.enterprise
  // A number that is there says which kind of certificate it is of.
  const kindOf = (
    setting: FieldSetting<number | string> | undefined,
    kind: number | undefined,
    number: string | undefined,
  ) => (number && !isLocked(setting) ? kind : (numberOf(setting) ?? kind))
  return filledOf({
    ...(isEnterprise
      ? {
          principalIdType: kindOf(fields.principalInfo.certificateType, signer.principalIdType, signer.principalIdNo),
          principalGender: signer.principalGender ?? 1,
        }
      : {
          certificateType: kindOf(
            fields.customerInfo.personal.certificateType,
            signer.certificateType,
            signer.certificateNo,
          ),
        }),
    paymentType: numberOf(settings.paymentType, signer.paymentType),
    nationality: presetOf(settings.ethnicType, signer.nationality) as string | undefined,
    emergencyType: presetOf(settings.emergencyType, signer.emergencyType),
    customerResource: presetOf(fields.customerResource, signer.customerResource) as string | undefined,
  })
}

export function contractDefaults(
  form: ContractDetails & { contractNo: string; signer: Signer },
  fields: ContractFields,
): Partial<ContractDetails & { contractNo: string }> {
  // Of an employee the settings know no name that the form could show.
  const { assistEmpId: _assistant, lableList: _labels, ...texts } = optionalFields(fields)
  const presets = Object.entries(texts).map(([field, setting]) => [
    field,
    presetOf(setting, form[field as keyof typeof texts]),
  ])
  const isEnterprise = form.signer.customerType === CustomerType.enterprise
  const hasRentFree = form.freeYear || form.freeMonth || form.freeDays
  return filledOf({
    ...Object.fromEntries(presets),
    downPaymentBillDate: numberOf(isEnterprise ? fields.initialBillMoldFirm : fields.initialBillMold),
    isProduceRentDeposit: form.isTmallTrade ? 1 : numberOf(fields.isProduceRentDeposit),
    freePeriodPosition: hasRentFree ? undefined : (numberOf(fields.freeOfRent) ?? FreePosition.inside),
  })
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
