import type { BiometricType } from '../codes'
import { apiChange, apiGet, apiPost } from '@/core/request'
import type { LoginResult } from '@/core/session'
import type { EmployeeWithDepartments } from '@/core/api/common'

/** Signing in always goes out by itself: what an earlier try answered says nothing about this one. */
const signIn = { fresh: true, silent: true }

export interface SignInBody {
  username: string
  deviceId: string
  pushClientId: string
  password?: string
  smsCode?: string
  secureCode?: string
}

export const empAppLogin = (body: SignInBody) => apiPost<LoginResult>('/users/isc/uaa/emp_app_login', body, signIn)

/** The web console may sign in as this employee. */
export const qrCodeLoginAuth = (grant: { traceId: string; deviceId: string; loginId: string }) =>
  apiChange('/users/isc/uaa/emp/qr_code_login_auth', grant)

// Registration and forgotten passwords

export interface AccountProof {
  /** The phone number. */
  account: string
  verifyCode: string
  password: string
}

/** 1 when the number is registered. */
export const existVerify = (phone: string) => apiPost<number>('/basic/isc/employee_account/exist_verify', { phone })
export const register = (proof: AccountProof) =>
  apiChange<{ accountName: string; accountId: string }>('/isc/emp_registration', { ...proof, regFrom: '2' })
export const retrievePassword = (proof: AccountProof) =>
  apiChange('/basic/isc/employee_account/retrieve_password', proof)

// The signed-in person; `id` is the employee's

export interface NewPassword {
  id: string
  /** Missing while no password is set yet. */
  verifyCode?: string
  newPassword: string
  newPasswordQR: string
}

export const editSelf = (body: { id: string; name: string; idCardNo: string }) =>
  apiChange('/basic/employee/self_edit', body)
export const modifyPassword = (body: NewPassword) => apiChange('/basic/employee/modify_password', body)
export const modifySecurePassword = (body: NewPassword & { deviceId: string }) =>
  apiChange('/app2b/employee/modify_secure_password', body)
export const changeAccountPhone = (body: {
  id: string
  password: string
  newAccountPhone: string
  smsVerifyCode: string
}) => apiChange('/basic/employee_account/phone_change', body)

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

export const checkBiometricAuth = (query: { deviceId: string; account: string; type: BiometricType }) =>
  apiPost<BiometricCheck>(
    '/basic/isc/employee_account/biometric_auth/check',
    { ...query, platform: 'HV' },
    { fresh: true },
  )
export const setBiometricStatus = (body: BiometricStatus) =>
  apiChange('/basic/employee_account/biometric_auth/set_status', body)
export const grantBiometricAuth = (body: { deviceId: string; deviceInfo: string; type: BiometricType }) =>
  apiChange('/basic/employee_account/biometric_auth/grant', body)
/** 1: a new password takes finger and face off all devices. */
export const setBiometricReset = (resetBiometricAuth: 0 | 1) =>
  apiChange('/basic/employee_account/biometric_auth/reset_password_status', { resetBiometricAuth })

// The address book

export interface Colleague extends EmployeeWithDepartments {
  /** The main department. */
  deptName: string
}

export interface ColleagueRecord extends Omit<EmployeeWithDepartments, 'isLocked'> {
  /** 0 while the account is active. */
  isLocked: number
  empNo?: string
  workingYears?: string
  email?: string
}

export const listColleagues = (keyword: string) =>
  apiGet<Colleague[]>('/basic/employee/list_emp_by_res_mark', { keyword, resMark: 'mk_address_book_emp_info' })
export const viewColleague = (id: string) => apiGet<ColleagueRecord>('/basic/employee/view_info', { id })
