import type { FieldSetting } from '@/core/fieldConfig'
import type { PersonDetails } from '../api/customers'

type DetailKey =
  | 'birthday'
  | 'nation'
  | 'email'
  | 'postalAddress'
  | 'educationId'
  | 'interest'
  | 'ethnicType'
  | 'domicileAddress'
  | 'maritalStatus'
  | 'maritalDate'
  | 'politicalOutlook'
  | 'profession'
  | 'employer'
  | 'employerAddress'
  | 'businessLicenseNumber'
  | 'emergencyType'
  | 'emergencyInfo'
  | 'paymentType'
  | 'paymentAccount'
  | 'paymentNo'
  | 'bank'
  | 'subBank'

/** What a company has set about the further details of a person. */
export type PersonSettings = Partial<Record<DetailKey, FieldSetting<number | string>>>

export const accountFields = ['paymentType', 'paymentNo', 'bank', 'subBank', 'bankAccountType'] as const
/** Of whoever signs for them. */
export const agentFields = [
  'managerName',
  'managerPhone',
  'principalGender',
  'principalIdType',
  'principalIdNo',
] as const

/** The field that names them, for each that tells of them; `papers` are their photos. */
export const ofAgent = <Papers extends string>(papers: Papers) =>
  Object.fromEntries([...agentFields, papers].map(field => [field, 'managerName'])) as Record<Papers, 'managerName'>

/** In small letters only. */
export const isPlainEmail = (text: string): boolean =>
  /^[a-z0-9]+([._\\-]+[a-z0-9]+)*@([a-z0-9][-a-z0-9]*[a-z0-9]\.){1,63}[a-z0-9]+$/.test(text)

/** Every detail of somebody of whom nothing is known. */
export const noDetails = (): { [Field in keyof Required<PersonDetails>]: undefined } => ({
  ...{ birthday: undefined, nation: undefined, province: undefined, city: undefined, nationality: undefined },
  ...{ email: undefined, postalAddress: undefined, domicileAddress: undefined, educationId: undefined },
  ...{ maritalStatus: undefined, maritalDate: undefined, interest: undefined, politicalOutlook: undefined },
  ...{ profession: undefined, employer: undefined, employerAddress: undefined, businessLicenseNumber: undefined },
  ...{ emergencyType: undefined, emergencyName: undefined, emergencyPhone: undefined },
  ...{ paymentType: undefined, paymentNo: undefined, bank: undefined, subBank: undefined, bankAccountType: undefined },
})

/** All details but these, so that a new one is among them. */
export const detailsBut = <Other extends keyof PersonDetails>(...others: Other[]) =>
  (Object.keys(noDetails()) as Exclude<keyof PersonDetails, Other>[]).filter(one => !others.includes(one as never))
