import { apiPost } from '@/core/request'
import type { LoginResult } from '@/core/session'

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

export interface BiometricCheck {
  /** 0 the number is unknown, 1 not set up on this device, otherwise set up. */
  result: number
  secureCode: string
}

/** `type`: 1 face, 2 fingerprint. */
export const checkBiometricAuth = (query: { deviceId: string; account: string; type: 1 | 2 }) =>
  apiPost<BiometricCheck>('/basic/isc/employee_account/biometric_auth/check', { ...query, platform: 'HV' }, { fresh: true })
