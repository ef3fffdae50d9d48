import type { CheckInFee } from '@/areas/fees/api'
import type { DeliveryConfig } from '@/areas/handover/rules/configuration'
import { decision } from '@/core/decision'
import type { FieldSetting } from '@/core/fieldConfig'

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

/** `people` is the ethnic group, `nation` the native country. */
export type DetailSettings = Settings<
  | 'people'
  | 'marriage'
  | 'birthday'
  | 'nation'
  | 'education'
  | 'interest'
  | 'domicileAddress'
  | 'paymentType'
  | 'profession'
  | 'employer'
  | 'employerAddress'
  | 'unitContact'
  | 'postalAddress'
  | 'email'
  | `emergency${'Type' | 'Info'}${1 | 2}`,
  number | string
>

type Preset = number | ''

/** What a company has set for its check-ins. */
export interface CheckInFields extends Settings<'settlementMode' | 'settlementDay' | 'annexIdList'> {
  checkInInfo: IdentitySettings
  checkInMoreInfo: DetailSettings
  togetherInfo: IdentitySettings
  togetherMoreInfo: DetailSettings
  moveInfo: Settings<'leavRoomDate'> & { moveFee?: { type: Preset; date?: Preset; mounth?: Preset; day?: Preset } }
  otherInfo: Settings<'supplement' | 'enclosure'>
  convention: FieldSetting<string>
  deliveryConfig?: DeliveryConfig
  otherExpenses: CheckInFee[]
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
