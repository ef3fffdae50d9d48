import type { HeldMarks } from '@/core/marks'
import type { BiometricType, CertificationStatus, CertificationType } from '../../../src/areas/accounts/codes'
import type { RoleId } from './roles'

export interface Account {
  id: string
  phone: string
  /** Hashed; missing until the person sets one. */
  password?: string
  /** Asked for when money is moved by scanning; hashed as well. */
  safePassword?: string
  name: string
  /** Six characters by which others name who brought them. */
  inviteCode: string
  isDisabled?: boolean
  /** The enterprise that the person worked in last. */
  tenantId?: string
  /** Phones that may sign in by fingerprint or face. */
  biometricDevices: { deviceId: string; type: BiometricType }[]
  /** A new password then forgets the phones above. */
  resetBiometricAuth: boolean
}

export interface NamedId {
  id: string
  name: string
}

export interface Enterprise {
  /** Eight digits; also the number by which others join. */
  tenantId: string
  name: string
  /** Empty for the standard colour. */
  color: string
  isDisabled?: boolean
  cities: NamedId[]
  /** "1" whole and shared flats, "2" whole buildings, joined by ",". */
  bizMode: string
  certification: Certification
}

export interface Certification {
  auditStatus: CertificationStatus
  type: CertificationType
  contactPhone: string
  /** Ids of the pictures sent with the application. */
  picList: string[]
  [field: string]: unknown
}

export interface Department {
  id: string
  /** Empty for the top one. */
  pid: string
  tenantId: string
  name: string
  isDisabled?: boolean
  /** Shops receive customers. */
  isStore?: boolean
}

export interface Employee {
  empId: string
  accountId: string
  tenantId: string
  deptId: string
  /** Further departments, besides the main one. */
  partTimeDeptIds?: string[]
  name: string
  isAdmin: boolean
  roleId: RoleId
  empNo: string
  idCardNo?: string
  /** Where expenses are paid back to. */
  bankCardNo?: string
  email?: string
  /** The day on which they started, in milliseconds. */
  since: number
  isLocked?: boolean
}

/** Somebody who wants to join an enterprise and waits for its administrator. */
export interface JoinApplication {
  accountId: string
  tenantId: string
  name: string
}

/** Who asks: an account in one of its enterprises, with the marks of its role there. */
export interface Person {
  account: Account
  employee: Employee
  enterprise: Enterprise
  marks: HeldMarks
}
