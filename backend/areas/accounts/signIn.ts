/*
 * Handles what people do before they have a session: signing in, registering, resetting a
 * password, asking for contact and checking biometric sign-in. Signing in runs in two steps:
 * `prove` settles that the caller may use the account, then startSession issues the token. For
 * biometrics, checkBiometricAuth hands out a secure code, which the phone sends back with its
 * sign-in request. A failed check throws, so the steps after it do not run.
 */
import { BiometricResult } from '@/areas/accounts/codes'
import { randomUUID } from 'node:crypto'
import {
  applyContact,
  checkBiometricAuth,
  empAppLogin,
  existVerify,
  register,
  retrievePassword,
  type SignInBody,
} from '@/areas/accounts/api/account'
import { answer, fail } from '../../context'
import type { Store } from '../../store'
import type { Account } from './model'
import { checkNewPassword, hashPassword, isPassword } from './passwords'
import { endSessions, startSession } from './sessions'
import { takeSmsCode } from './smsCodes'

/**
 * Matches the phone exactly; an undefined phone finds nobody.
 */
export const findAccount = (store: Store, phone: string | undefined) =>
  store.accounts.accounts.find(account => account.phone === phone)

/** Other phones have to sign in anew, and may lose their fingerprint sign-in. */
export function setPassword(store: Store, account: Account, password: string): void {
  // Has to be read before the next line overwrites the password.
  const isChange = account.password !== undefined
  account.password = hashPassword(password)
  if (!isChange) return
  endSessions(store, account, '登录密码已修改，请重新登录')
  if (account.resetBiometricAuth) account.biometricDevices = []
}

/**
 * Accepts one proof, tried in a fixed order: SMS code, secure code, password. A proof that fails
 * does not fall through to the next, so a wrong SMS code is refused even with the right password.
 */
function prove(
  store: Store,
  account: Account | undefined,
  { username, password, smsCode, secureCode, deviceId }: SignInBody,
): Account {
  if (smsCode) {
    takeSmsCode(store, username, smsCode)
    return account ?? fail('手机号未在系统注册，请联系管理员')
  }
  if (secureCode) {
    // The secure code counts only for the account and the phone that it was issued to.
    const issued = store.accounts.secureCodes.take(secureCode)
    return account && issued?.accountId === account.id && issued.deviceId === deviceId
      ? account
      : fail('验证已失效，请重试')
  }
  // An unknown number and a wrong password give the same message.
  return account && isPassword(password, account.password) ? account : fail('账号或密码错误')
}

export const signInHandlers = [
  answer(empAppLogin, (query, { store }) =>
    startSession(store, prove(store, findAccount(store, query.username), query)),
  ),

  answer(existVerify, ({ phone }, { store }) => (findAccount(store, phone) ? 1 : 0)),

  answer(register, ({ account: phone, verifyCode, password }, { store }) => {
    const { accounts, withoutEnterprise } = store.accounts
    if (findAccount(store, phone)) fail('手机号已注册，请直接登录')
    checkNewPassword(password)
    takeSmsCode(store, phone, verifyCode)
    // The invite code counts the accounts before this one is added: with the 21 seeded ones it is
    // 620311 + 21 × 17 = 620668.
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
    // Registering gives no session, so this ticket lets the new account create or join an
    // enterprise.
    withoutEnterprise.issue(true, account.id)
    return { accountId: account.id, accountName: account.name }
  }),

  answer(retrievePassword, ({ account: phone, verifyCode, password }, { store }) => {
    const account = findAccount(store, phone) ?? fail('手机号未在系统注册，请联系管理员')
    checkNewPassword(password)
    takeSmsCode(store, phone, verifyCode)
    // If the account had a password, this ends its sessions as well.
    setPassword(store, account, password)
  }),

  answer(applyContact, ({ phone, verifyCode, ...request }, { store }) => {
    takeSmsCode(store, phone, verifyCode)
    // The code is left out of what is stored; the phone is put back in.
    store.accounts.trialRequests.push({ phone, ...request })
  }),

  /** 0 unknown number, 1 not set up on this phone, 2 set up. */
  answer(checkBiometricAuth, ({ account: phone, deviceId, type }, { store }) => {
    const account = findAccount(store, phone)
    if (!account) return { result: BiometricResult.unknownAccount, secureCode: '' }
    // Both must match: a phone set up for fingerprint is not set up for face.
    const isSetUp = account.biometricDevices.some(device => device.deviceId === deviceId && device.type === type)
    if (!isSetUp) return { result: BiometricResult.notSetUp, secureCode: '' }
    return {
      result: BiometricResult.setUp,
      secureCode: store.accounts.secureCodes.issue({ accountId: account.id, deviceId, type }),
    }
  }),
]
