import type { CheckInFee } from '@/areas/fees/api'
import type { DeliveryConfig } from '@/areas/handover/rules/configuration'
import { decision } from '@/core/decision'
import type { FieldSetting } from '@/core/fieldConfig'
import type { Yuan } from '@/core/money'

export const CHECK_IN_MODULE = 'house.houseCheckIn'

type Settings<Key extends string, Value = number> = Partial<Record<Key, FieldSetting<Value>>>

export type IdentitySettings = Settings<
  | 'name'
  | 'phone'
  | 'gender'
  | 'idType'
  | 'idNo'
  | 'frontIdCard'
  | 'backIdCard'
  | 'holdIdCard'
  | 'halfIdCard'
  | 'onePhoto'
  | 'moreEnclosure'
>

/** The company's settings keep their amounts in yuan. */
type ConfiguredFee = Omit<CheckInFee, 'feeAmount'> & { feeAmount?: Yuan | '' }

/**
 * `people` is the ethnic group, `nation` the native country. A card's `bank` is asked for with its number, unless it has a
 * setting of its own.
 */
export type DetailSettings = Settings<
  | 'people'
  | 'marriage'
  | 'birthday'
  | 'nation'
  | 'education'
  | 'interest'
  | 'domicileAddress'
  | 'paymentType'
  | 'bank'
  | 'profession'
  | 'employer'
  | 'employerAddress'
  | 'unitContact'
  | 'postalAddress'
  | 'email'
  | `emergency${'Type' | 'Info'}${1 | 2}`,
  number | string
>

/** An enterprise is asked for its account and for whom to call. */
export const ofEnterprise = ({
  paymentType,
  bank,
  emergencyType1,
  emergencyInfo1,
}: DetailSettings): DetailSettings => ({
  paymentType,
  bank,
  emergencyType1,
  emergencyInfo1,
})

type Preset = number | ''

/** What a company has set for its check-ins. */
export interface CheckInFields {
  checkInInfo: IdentitySettings
  checkInMoreInfo: DetailSettings
  togetherInfo: IdentitySettings
  togetherMoreInfo: DetailSettings
  moveInfo: Settings<'leavRoomDate'> & { moveFee?: { type: Preset; date?: Preset; mounth?: Preset; day?: Preset } }
  otherInfo: Settings<'supplement' | 'enclosure'>
  convention: FieldSetting<string>
  deliveryConfig?: DeliveryConfig
  otherExpenses: ConfiguredFee[]
  /** The settings that they were made of, where the form goes by those. */
  terms?: StayFields
}

/** For the terms of a stay that exists, and for whoever moves by an application, a company has these. */
export interface StayFields extends Settings<
  | `settlement${'Mode' | 'Day' | 'Month'}`
  | 'annexIdList'
  | `together${'Gender' | 'Phone' | 'CertificateType'}`
  | 'paymentType'
  | 'employer'
  | 'profession'
> {
  customerInfo?: {
    /** Portrait side, emblem side and held in hand are `idzhengPng`, `idfanPng` and `shouidPng`. */
    personal?: Settings<'gender' | 'certificateType' | `${'idzheng' | 'idfan' | 'shouid' | 'other'}Png`>
    enterprise?: Settings<'certificateNo' | 'businessLicensePng' | 'otherPng'>
  }
  emergencyType?: FieldSetting<string>
  otherExpenses?: ConfiguredFee[]
}

export const STAY_MODULE = 'house.checkIn'

/** A `settlementMode`: up to a fixed day, or by itself on each settlement day. */
export const Settlement = { fixedEnd: 1, automatic: 2 } as const

const required = { required: 1 }

export const usualStayFields = (): StayFields => ({
  customerInfo: {
    personal: {
      gender: { default: 1 },
      certificateType: { ...required, default: 1 },
      idzhengPng: required,
      idfanPng: required,
    },
    enterprise: { certificateNo: required, businessLicensePng: required },
  },
  togetherGender: { default: 1 },
  togetherCertificateType: { default: 1 },
  emergencyType: { default: '1' },
  paymentType: { default: 1 },
  settlementMode: { default: Settlement.fixedEnd },
  settlementDay: required,
  settlementMonth: { default: 1 },
})

export function fromStayFields(terms: StayFields): CheckInFields {
  const { customerInfo, emergencyType, paymentType, employer, profession, annexIdList } = terms
  const { gender, certificateType } = customerInfo?.personal ?? {}
  return {
    ...usualFields(),
    terms,
    checkInInfo: { gender, idType: certificateType, idNo: { required: certificateType?.required } },
    checkInMoreInfo: {
      ...{ paymentType, bank: {}, employer, profession, emergencyType1: emergencyType },
      emergencyInfo1: { required: emergencyType?.required },
    },
    togetherInfo: {
      ...{ name: required, gender: terms.togetherGender, phone: terms.togetherPhone },
      idType: terms.togetherCertificateType,
    },
    otherInfo: { enclosure: annexIdList },
    otherExpenses: terms.otherExpenses ?? [],
  }
}

export const usualFields = (): CheckInFields => ({
  checkInInfo: { idType: { default: 1 }, gender: { default: 1 } },
  checkInMoreInfo: {},
  togetherInfo: { name: { required: 1 }, idType: { default: 1 }, gender: { default: 1 } },
  togetherMoreInfo: {},
  moveInfo: {},
  otherInfo: {},
  convention: { required: 0, unEditable: 0, default: '' },
  otherExpenses: [],
})

/** The accounts of smart devices open on the day of moving in, not with the registration. */
export const devicesOpenWithStay = decision(
  'SMART_DEVICE',
  'BIZ_METER',
  'VACANT_CHECKIN_SMART_DEVICE_OPEN_TIME',
  decided => Boolean(decided?.onOff),
)
