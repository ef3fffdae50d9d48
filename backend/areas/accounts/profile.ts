/*
 * Answers the requests by which signed-in people read and change their own profile, passwords,
 * phone number and biometric sign-in. Handlers receive the person as `me` and change that account
 * or employee in place. Those that change the name, a password or the phone first compare the id
 * in the request with the employee's. Checks come before the first write, so a refused request
 * leaves the account as it was.
 */
import { flag } from '../../queries'
import {
  changeAccountPhone,
  editSelf,
  fetchEmployeeInfo,
  grantBiometricAuth,
  modifyPassword,
  modifySecurePassword,
  setBiometricReset,
  setBiometricStatus,
} from '@/areas/accounts/api/account'
import { BiometricType } from '@/areas/accounts/codes'
import type { Employee as Profile } from '@/core/session'
import { answer, fail } from '../../context'
import type { Store } from '../../store'
import { nameOfDepartment } from './departments'
import type { Account, Person } from './model'
import { checkNewPassword, hashPassword, isPassword } from './passwords'
import { roles } from './roles'
import { endSessions } from './sessions'
import { findAccount, setPassword } from './signIn'
import { takeSmsCode } from './smsCodes'

/** The token says who acts; what the request says about it must agree. */
function checkSelf(me: Person, id: string | undefined): void {
  if (id !== me.employee.empId) fail('只能修改本人的信息')
}

function profileOf(store: Store, { account, employee, enterprise }: Person, deviceId: string | undefined) {
  // Gives 1 or 0 for the asking phone alone; without a device id nothing matches and both switches
  // read 0.
  const isSetUp = (type: BiometricType) =>
    Number(account.biometricDevices.some(device => device.deviceId === deviceId && device.type === type))
  // A department that cannot be found counts as enabled below, because only `isDisabled` turns
  // `deptIsEnable` to 0.
  const department = store.accounts.departments.find(({ id }) => id === employee.deptId)
  // The business mode "1,2" becomes "合/整租、独栋"; a mode other than "1" reads as 独栋.
  const profile: Profile = {
    empId: employee.empId,
    name: employee.name,
    phone: account.phone,
    apartmentName: enterprise.name,
    deptId: employee.deptId,
    deptName: nameOfDepartment(store, employee.deptId),
    deptIsEnable: department?.isDisabled ? 0 : 1,
    isPasswordSet: account.password ? 1 : 0,
    authCode: enterprise.tenantId,
    isAdmin: flag(employee.isAdmin),
    apartmentColor: enterprise.color,
    organizationAuditStatus: enterprise.certification.auditStatus,
    organizationName: enterprise.name,
    type: enterprise.certification.type,
    idCardNo: employee.idCardNo,
    empNo: employee.empNo,
    roleName: roles[employee.roleId].name,
    inviteCode: account.inviteCode,
    fingerprintSwitchStatus: isSetUp(BiometricType.fingerprint),
    faceIdSwitchStatus: isSetUp(BiometricType.face),
    resetBiometricAuth: Number(account.resetBiometricAuth),
    tenantBizMode: enterprise.bizMode
      .split(',')
      .map(mode => (mode === '1' ? '合/整租' : '独栋'))
      .join('、'),
    tenantCities: enterprise.cities.map(city => city.name).join('、'),
  }
  return {
    ...profile,
    faceIdStatus: isSetUp(BiometricType.face),
    fingerprintStatus: isSetUp(BiometricType.fingerprint),
  }
}

function setBiometricDevice(account: Account, deviceId: string, type: BiometricType, isOn: boolean): void {
  // Taking out the entry for this phone and type first means that granting twice leaves one entry.
  // Fingerprint and face on one phone are separate entries, so turning one off keeps the other.
  const others = account.biometricDevices.filter(device => device.deviceId !== deviceId || device.type !== type)
  account.biometricDevices = isOn ? [...others, { deviceId, type }] : others
}

export const profileHandlers = [
  answer(fetchEmployeeInfo, ({ deviceId }, { store, me }) => profileOf(store, me, deviceId)),

  answer(editSelf, ({ id, name, idCardNo }, { me }) => {
    checkSelf(me, id)
    // Touches the employee of the current enterprise, not the account's name. An `idCardNo` that
    // is undefined still overwrites the stored one.
    Object.assign(me.employee, { name, idCardNo })
  }),

  answer(modifyPassword, ({ id, verifyCode, newPassword }, { store, me }) => {
    checkSelf(me, id)
    checkNewPassword(newPassword)
    // Whoever has no password yet sets the first one without a code.
    if (me.account.password) takeSmsCode(store, me.account.phone, verifyCode)
    // Replacing a password ends all sessions of the account, this one too; setting the first one
    // ends none.
    setPassword(store, me.account, newPassword)
  }),

  answer(modifySecurePassword, ({ id, verifyCode, newPassword }, { store, me }) => {
    checkSelf(me, id)
    takeSmsCode(store, me.account.phone, verifyCode)
    me.account.safePassword = hashPassword(newPassword)
  }),

  answer(changeAccountPhone, ({ id, password, newAccountPhone, smsVerifyCode }, { store, me }) => {
    checkSelf(me, id)
    // An account without a password cannot pass, since isPassword gives false when there is no
    // hash.
    if (!isPassword(password, me.account.password)) fail('登录密码错误')
    if (findAccount(store, newAccountPhone)) fail('手机号已注册，请更换手机号')
    // The code must be the one for the new number, not for the current one.
    takeSmsCode(store, newAccountPhone, smsVerifyCode)
    me.account.phone = newAccountPhone
    endSessions(store, me.account, '登录账号已更换，请重新登录')
  }),

  answer(grantBiometricAuth, ({ deviceId, type }, { me }) => setBiometricDevice(me.account, deviceId, type, true)),
  answer(setBiometricStatus, ({ deviceId, type, status }, { me }) =>
    setBiometricDevice(me.account, deviceId, type, status === 1),
  ),
  answer(setBiometricReset, ({ resetBiometricAuth }, { me }) => {
    // Takes effect later, when setPassword replaces an existing password.
    me.account.resetBiometricAuth = resetBiometricAuth === 1
  }),
]
