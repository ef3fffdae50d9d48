import { change, get, post, type ById } from '@/core/endpoint'
import type { EmployeeWithDepartments } from '@/core/api/staff'
import type { Employee, LoginResult } from '@/core/session'
import type { BiometricType, DemandType } from '../codes'

export interface SignInBody {
  username: string
  deviceId: string
  pushClientId: string
  password?: string
  smsCode?: string
  secureCode?: string
}

/** Signing in always goes out by itself: what an earlier try answered says nothing about this one. */
export const empAppLogin = post<SignInBody, LoginResult>('/users/isc/uaa/emp_app_login', { fresh: true, silent: true })

/** The web console may sign in as this employee. */
export const qrCodeLoginAuth = change<{ traceId: string; deviceId: string; loginId: string }>(
  '/users/isc/uaa/emp/qr_code_login_auth',
  { repeatable: true },
)

// Registration and forgotten passwords

export interface AccountProof {
  /** The phone number. */
  account: string
  verifyCode: string
  password: string
}

/** 1 when the number is registered. */
export const existVerify = post<{ phone: string }, number>('/basic/isc/employee_account/exist_verify')
export const register = change<AccountProof, { accountName: string; accountId: string }>('/isc/emp_registration', {
  always: { regFrom: '2' },
})
export const retrievePassword = change<AccountProof>('/basic/isc/employee_account/retrieve_password')

// The signed-in person; `id` is the employee's

/** `isNotJump` asks without being sent to the maintenance screen. */
export const fetchEmployeeInfo = post<{ deviceId: string; isNotJump?: 1 }, Employee>('/basic/employee/me?isNotJump')

export interface NewPassword {
  id: string
  /** Missing while no password is set yet. */
  verifyCode?: string
  newPassword: string
  newPasswordQR: string
}

export const editSelf = change<{ id: string; name: string; idCardNo: string }>('/basic/employee/self_edit?id')
export const modifyPassword = change<NewPassword>('/basic/employee/modify_password')
export const modifySecurePassword = change<NewPassword & { deviceId: string }>('/app2b/employee/modify_secure_password')
export const changeAccountPhone = change<{
  id: string
  password: string
  newAccountPhone: string
  smsVerifyCode: string
}>('/basic/employee_account/phone_change')

// Signing in by finger or face

export interface BiometricCheck {
  /** A `BiometricResult`; any other number means that it is set up. */
  result: number
  secureCode: string
}

export interface BiometricStatus {
  deviceId: string
  type: BiometricType
  status: 0 | 1
  /** JSON text about the device, where it is switched on. */
  deviceInfo?: string
}

export const checkBiometricAuth = post<{ deviceId: string; account: string; type: BiometricType }, BiometricCheck>(
  '/basic/isc/employee_account/biometric_auth/check',
  { always: { platform: 'HV' }, fresh: true },
)
export const setBiometricStatus = change<BiometricStatus>('/basic/employee_account/biometric_auth/set_status', {
  repeatable: true,
})
export const grantBiometricAuth = change<{ deviceId: string; deviceInfo: string; type: BiometricType }>(
  '/basic/employee_account/biometric_auth/grant',
  { repeatable: true },
)
/** 1: a new password takes finger and face off all devices. */
export const setBiometricReset = change<{ resetBiometricAuth: 0 | 1 }>(
  '/basic/employee_account/biometric_auth/reset_password_status',
  { repeatable: true },
)

// The address book

export interface Colleague extends EmployeeWithDepartments {
  /** The main department. */
  deptName: string
}

export interface ColleagueRecord extends Omit<EmployeeWithDepartments, 'isLocked'> {
  /** 0 while the account is active. */
  isLocked: 0 | 1
  empNo?: string
  workingYears?: string
  email?: string
}

export const listColleagues = get<{ keyword: string }, Colleague[]>('/basic/employee/list_emp_by_res_mark', {
  always: { resMark: 'mk_address_book_emp_info' },
})
export const viewColleague = get<ById, ColleagueRecord>('/basic/employee/view_info')

// Asking to be called about the product

export interface TrialRequest {
  cityId: string
  phone: string
  verifyCode: string
  demandType: DemandType
  source: 2
}

export const applyContact = change<TrialRequest>('/cms/isc/apply_contact')
