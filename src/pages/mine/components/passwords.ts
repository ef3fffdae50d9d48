import { modifyPassword, modifySecurePassword, type NewPassword } from '@/areas/accounts/api/account'
import { signOut } from '@/areas/accounts/flows/entry'
import { emitEvent } from '@/core/events'
import { HOME, relaunch } from '@/core/navigation'
import type { Envelope } from '@/core/request'
import { session } from '@/core/session'
import { isPassword, passwordMessage, passwordTips } from '@/core/validate'
import { getDevice } from '@/platform/device'

export interface PasswordKind {
  title: string
  account: string
  /** An SMS code proves who asks. */
  hasCode: boolean
  labels: [string, string]
  placeholders: [string, string]
  /** Under the first field. */
  note?: string
  /** Above the button. */
  use?: string
  /** Further properties for Vant's field. */
  input: { maxlength: number; autocomplete?: string; inputmode?: 'numeric'; formatter?: (text: string) => string }
  message: string
  isValid(password: string): boolean
  unequal: string
  save(body: NewPassword): Promise<Envelope>
  done: string
  /** `finish` closes the form. */
  leave(finish: () => void): void
}

const login = {
  input: { maxlength: 16, autocomplete: 'new-password' },
  note: passwordTips,
  message: passwordMessage,
  isValid: isPassword,
  unequal: '两次密码输入不一致!',
  save: modifyPassword,
}

const kinds = {
  login: {
    ...login,
    title: '修改登录密码',
    account: '登录账号：',
    hasCode: true,
    labels: ['新密码', '确认新密码'],
    placeholders: ['请输入密码', '请再次输入新密码'],
    done: '密码修改成功！',
    leave: () => signOut(),
  },
  first: {
    ...login,
    title: '设置登录密码',
    account: '登录账号：',
    hasCode: false,
    labels: ['登录密码', '确认登录密码'],
    placeholders: ['请输入密码', '请再次输入登录密码'],
    done: '密码设置成功，即将返回首页',
    leave() {
      session.patchEmployee({ isPasswordSet: 1 })
      relaunch(HOME)
    },
  },
  safe: {
    title: '安全密码',
    account: '当前手机号：',
    hasCode: true,
    labels: ['安全密码', '再次确认安全密码'],
    placeholders: ['请输入6位安全密码', '请输入6位安全密码'],
    use: '设置后，转账/付款时，可使用“扫码-输入安全密码”完成支付',
    input: { maxlength: 6, inputmode: 'numeric', formatter: text => text.replace(/\D/g, '') },
    message: '请输入6位安全密码',
    // It is entered on a keypad that has only digits.
    isValid: password => /^\d{6}$/.test(password),
    unequal: '两次安全密码输入不一致，请重新输入!',
    save: async body => modifySecurePassword({ ...body, deviceId: (await getDevice()).deviceId }),
    done: '安全密码修改成功！',
    leave(finish) {
      finish()
      emitEvent('updatePwd')
    },
  },
} satisfies Record<string, PasswordKind>

/** The login password for the first time ("first"), the one that moves money ("safe"), or else the login password anew. */
export const passwordKind = (name?: string): PasswordKind =>
  name === 'first' || name === 'safe' ? kinds[name] : kinds.login
