import { randomInt, randomUUID } from 'node:crypto'
import { getSecurityFactor, sendVerifyCode } from '@/core/api/smsCode'
import { answer, fail } from '../../context'
import type { Store } from '../../store'

export function takeSecurityFactor(store: Store, query: { apiFactor?: string; apiSecurityKey?: string }): void {
  const securityKey = store.accounts.securityFactors.take(query.apiFactor ?? '')
  if (!securityKey || securityKey !== query.apiSecurityKey) fail('请求已失效，请重新获取验证码')
}

/** A code with a `key` of its own confirms that one thing only; `about` tells the reader which. */
export function sendSmsCode(store: Store, phone: string, { key = phone, about = '' } = {}): void {
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  store.accounts.smsCodes.issue(code, key)
  store.send({ to: phone, text: `${about}验证码 ${code}，10分钟内有效` })
}

/** Accepts the code that was sent to the phone, or under the key, once. */
export function takeSmsCode(store: Store, key: string, code: string | undefined): void {
  const { smsCodes } = store.accounts
  const sent = smsCodes.read(key)
  if (!sent) fail('验证码已过期，请重新获取')
  if (sent !== code) fail('验证码错误')
  smsCodes.take(key)
}

export const smsCodeHandlers = [
  answer(getSecurityFactor, ({ apiKey }, { store }) => {
    if (!apiKey) fail('缺少接口密钥')
    const securityKey = randomUUID()
    return { factor: store.accounts.securityFactors.issue(securityKey), securityKey }
  }),

  answer(sendVerifyCode, (query, { store }) => {
    takeSecurityFactor(store, query)
    sendSmsCode(store, query.phoneNumber || fail('请输入手机号'))
  }),
]
