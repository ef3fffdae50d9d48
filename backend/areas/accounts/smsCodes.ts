import { randomInt, randomUUID } from 'node:crypto'
import { getSecurityFactor, sendVerifyCode } from '@/core/api/smsCode'
import { answer, fail, failAndNote } from '../../context'
import type { Store } from '../../store'

const WINDOW = 600_000
const MOST_IN_WINDOW = 5
const MOST_TRIES = 5

export function takeSecurityFactor(store: Store, query: { apiFactor?: string; apiSecurityKey?: string }): void {
  const securityKey = store.accounts.securityFactors.take(query.apiFactor ?? '')
  if (!securityKey || securityKey !== query.apiSecurityKey) fail('请求已失效，请重新获取验证码')
}

/** A code with a `key` of its own confirms that one thing only; `about` tells the reader which. */
export function sendSmsCode(store: Store, phone: string, { key = phone, about = '' } = {}): void {
  const { smsCodes, smsSentAt } = store.accounts
  const recent = (smsSentAt.get(key) ?? []).filter(time => time > store.now() - WINDOW)
  if (recent.length >= MOST_IN_WINDOW) fail('验证码获取过于频繁，请稍后再试')
  smsSentAt.set(key, [...recent, store.now()])
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  smsCodes.issue({ code, tries: 0 }, key)
  store.send({ to: phone, text: `${about}验证码 ${code}，10分钟内有效` })
}

/** Accepts the code that was sent to the phone, or under the key, once. */
export function takeSmsCode(store: Store, key: string, code: string | undefined): void {
  const { smsCodes } = store.accounts
  const sent = smsCodes.read(key)
  if (!sent) fail('验证码已过期，请重新获取')
  if (sent.code !== code) {
    failAndNote('验证码错误', () => {
      if (++sent.tries >= MOST_TRIES) smsCodes.take(key)
    })
  }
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
