/*
 * Works out which values stand in the data of a tenant or a co-resident before staff type
 * anything, and which of them staff can't change. `detailSettings` first finds the group of
 * settings that fits the kind of customer, `settingsOf` gathers from it what concerns the proposed
 * fields, and both `isSignerFixed` and `proposedSigner` read that result, so that lock and
 * proposal rest on the same setting. Nothing is kept between calls, and the arguments aren't
 * changed.
 */
import { CertificateKind, CustomerType, Sex } from '@/areas/people/codes'
import type { PersonSettings } from '@/areas/people/rules/details'
import { kindOfNumber } from '@/areas/people/rules/numberKinds'
import { isLocked, isShown, presetCode, presetOf, type FieldSetting } from '@/core/fieldConfig'
import type { Companion, Signer } from '../api/record'
import type { SignerForm } from './convert'
import type { ContractFields } from './fields'

// What a department's settings put into the data of people.

type Setting = FieldSetting<number | string> | undefined

const numberOf = (setting: Setting) => {
  const value = presetOf(setting, undefined)
  // Undefined has to stay undefined, since `Number(undefined)` would be NaN.
  return value === undefined ? undefined : Number(value)
}

/** Where the settings of the tenant's further details stand. */
export const detailSettings = (
  { customerType }: Partial<Pick<Signer, 'customerType'>>,
  fields: ContractFields,
): PersonSettings => (customerType === CustomerType.enterprise ? fields.customerInfo.enterprise : fields)

/**
 * Pairs the field of a kind with that of its number, because `kindOf` has to judge the two
 * together.
 */
const numbers = {
  certificateType: 'certificateNo',
  principalIdType: 'principalIdNo',
  paymentType: 'paymentNo',
} as const
const presetFields = ['nationality', 'emergencyType', 'customerResource'] as const

/** What is proposed of a tenant. */
export const proposedFields = [
  ...(['certificateType', 'principalIdType', 'paymentType', 'principalGender'] as const),
  ...presetFields,
]
type ProposedSigner = Pick<SignerForm, (typeof proposedFields)[number]>
type Told = Partial<Pick<SignerForm, 'customerType' | 'certificateNo' | 'principalIdNo' | 'paymentNo'>>

/**
 * The names of the result are those of the signer, not of the settings: `nationality` is set under
 * `ethnicType`, and `principalIdType` under the principal's `certificateType`. An enterprise gets
 * no setting for `certificateType`, anybody else none for `principalIdType`.
 */
function settingsOf(signer: Told, fields: ContractFields): Partial<Record<keyof ProposedSigner, Setting>> {
  const { paymentType, ethnicType: nationality, emergencyType } = detailSettings(signer, fields)
  const { customerInfo, principalInfo, customerResource } = fields
  return {
    ...{ paymentType, nationality, emergencyType, customerResource },
    ...(signer.customerType === CustomerType.enterprise
      ? { principalIdType: principalInfo.certificateType }
      : { certificateType: customerInfo.personal.certificateType }),
  }
}

const subsidy = { talentCategory: 'category', subsidyPrice: 'subsidyPrice' } as const

/** The department lets nobody choose it, or doesn't ask for it. */
export function isSignerFixed(field: keyof SignerForm, signer: Told, fields: ContractFields | undefined) {
  if (!fields) return false
  // The subsidy fields are judged by whether they are shown, not by a lock, and a hidden section
  // is enough to fix them.
  if (field === 'talentCategory' || field === 'subsidyPrice')
    return !isShown(fields._mode.personalTalentInfo) || !isShown(fields.talentInfo?.[subsidy[field]])
  const setting = (settingsOf(signer, fields) as Partial<Record<keyof SignerForm, Setting>>)[field]
  // A lock counts only together with a default, or an empty field could never be filled. A default
  // of 0 counts; a field that `settingsOf` doesn't know has no default and stays open.
  return isLocked(setting) && (setting?.default ?? '') !== ''
}

/** Without `fields`, a contract's tenant stays as they are `known`. Numbers that came with a customer keep their kind. */
export function proposedSigner(
  signer: Told,
  fields: ContractFields | undefined,
  known: Partial<Signer>,
): ProposedSigner {
  const settings = fields ? settingsOf(signer, fields) : {}
  const isEnterprise = signer.customerType === CustomerType.enterprise
  // Falsy without `fields` too, so that a known tenant isn't given a principal's kind or gender
  // that was never recorded.
  const isNewEnterprise = fields && isEnterprise
  function kindOf<Name extends keyof typeof numbers>(kind: Name) {
    const recorded = { kind: known[kind], number: known[numbers[kind]] }
    // A recorded kind without its number isn't passed on as present, so a preset isn't held up by
    // it; it still serves as the last resort below.
    const present = recorded.number ? recorded.kind : undefined
    const proposed = kindOfNumber(settings[kind], { kind: present, number: signer[numbers[kind]] }, recorded)
    return (proposed ?? recorded.kind) as ProposedSigner[Name] | undefined
  }
  const preset = (field: (typeof presetFields)[number]) => presetOf(settings[field], known[field])
  // Only `certificateType` falls back to a fixed kind with or without `fields`; the principal's
  // kind and gender do so just for an enterprise with settings.
  return {
    certificateType:
      kindOf('certificateType') ?? (isEnterprise ? CertificateKind.creditCode : CertificateKind.identityCard),
    principalIdType: kindOf('principalIdType') ?? (isNewEnterprise ? CertificateKind.identityCard : undefined),
    principalGender: known.principalGender ?? (isNewEnterprise ? Sex.male : undefined),
    paymentType: kindOf('paymentType'),
    nationality: preset('nationality') as string | undefined,
    emergencyType: preset('emergencyType'),
    customerResource: preset('customerResource') as string | undefined,
  }
}

/** Somebody who moves in for the rest of the term. */
export function newCoResident(
  fields: ContractFields,
  term: { beginTime: string; endTime: string },
  today: string,
): Companion {
  const { togetherInfo = {} } = fields
  // The days are compared as texts, which needs the form YYYY-MM-DD. In a term from 2025-01-01 to
  // 2025-12-31, somebody added on 2025-06-10 moves in that day; before or after the term it is
  // 2025-01-01.
  return {
    name: '',
    phone: '',
    gender: presetCode(fields.togetherGender) ?? Sex.male,
    certificationType: presetCode(fields.togetherCertificateType),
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
