import { BiometricResult, type BiometricType } from '../../../src/areas/accounts/codes'
import { randomUUID } from 'node:crypto'
import type { TrialRequest } from '../../../src/areas/home/api/app'
import { fail, type Handlers } from '../../context'
import type { Store } from '../../store'
import type { Account } from './model'
import { checkNewPassword, hashPassword, isPassword } from './passwords'
import { endSessions, startSession } from './sessions'
import { takeSmsCode } from './smsCodes'

export const findAccount = (store: Store, phone: string | undefined) =>
  store.accounts.accounts.find(account => account.phone === phone)

/** Other phones have to sign in anew, and may lose their fingerprint sign-in. */
export function setPassword(store: Store, account: Account, password: string): void {
  const isChange = account.password !== undefined
  account.password = hashPassword(password)
  if (!isChange) return
  endSessions(store, account, '登录密码已修改，请重新登录')
  if (account.resetBiometricAuth) account.biometricDevices = []
}

interface SignIn {
  username?: string
  password?: string
  smsCode?: string
  secureCode?: string
  deviceId?: string
}

function prove(
  store: Store,
  account: Account | undefined,
  { username = '', password, smsCode, secureCode, deviceId }: SignIn,
): Account {
  if (smsCode) {
    takeSmsCode(store, username, smsCode)
    return account ?? fail('手机号未在系统注册，请联系管理员')
  }
  if (secureCode) {
    const issued = store.accounts.secureCodes.take(secureCode)
    return account && issued?.accountId === account.id && issued.deviceId === deviceId
      ? account
      : fail('验证已失效，请重试')
  }
  return account && isPassword(password, account.password) ? account : fail('账号或密码错误')
}

export const signInHandlers: Handlers = {
  '/users/isc/uaa/emp_app_login': (query: SignIn, { store }) =>
    startSession(store, prove(store, findAccount(store, query.username), query)),

  '/basic/isc/employee_account/exist_verify': ({ phone }: { phone: string }, { store }) =>
    findAccount(store, phone) ? 1 : 0,

  '/isc/emp_registration': (
    { account: phone, verifyCode, password }: { account: string; verifyCode: string; password: string },
    { store },
  ) => {
    const { accounts, withoutEnterprise } = store.accounts
    if (findAccount(store, phone)) fail('手机号已注册，请直接登录')
    checkNewPassword(password)
    takeSmsCode(store, phone, verifyCode)
    const account: Account = {
      id: randomUUID(),
      phone,
      password: hashPassword(password),
      name: '',
      inviteCode: String(620_311 + accounts.length * 17),
      biometricDevices: [],
      resetBiometricAuth: false,
    }
    accounts.push(account)
    withoutEnterprise.issue(true, account.id)
    return { accountId: account.id, accountName: account.name }
  },

  '/basic/isc/employee_account/retrieve_password': (
    { account: phone, verifyCode, password }: { account: string; verifyCode: string; password: string },
    { store },
  ) => {
    const account = findAccount(store, phone) ?? fail('手机号未在系统注册，请联系管理员')
    checkNewPassword(password)
    takeSmsCode(store, phone, verifyCode)
    setPassword(store, account, password)
  },

  '/cms/isc/apply_contact': ({ phone, verifyCode, ...request }: TrialRequest, { store }) => {
    takeSmsCode(store, phone, verifyCode)
    store.common.trialRequests.push({ phone, ...request })
  },

  /** 0 unknown number, 1 not set up on this phone, 2 set up. */
  '/basic/isc/employee_account/biometric_auth/check': (
    { account: phone, deviceId, type }: { account: string; deviceId: string; type: BiometricType },
    { store },
  ) => {
    const account = findAccount(store, phone)
    if (!account) return { result: BiometricResult.unknownAccount, secureCode: '' }
    const isSetUp = account.biometricDevices.some(device => device.deviceId === deviceId && device.type === type)
    if (!isSetUp) return { result: BiometricResult.notSetUp, secureCode: '' }
    return {
      result: BiometricResult.setUp,
      secureCode: store.accounts.secureCodes.issue({ accountId: account.id, deviceId, type }),
    }
  },
}
