import { randomInt, randomUUID } from 'node:crypto'
import { getSecurityFactor, sendVerifyCode } from '@/core/api/smsCode'
import { answer, fail, failAndNote } from '../../context'
import type { Store } from '../../store'

const WINDOW = 600_000
const MOST_IN_WINDOW = 5
const MOST_TRIES = 5

/** Accepts the code that was sent to the phone, once. */
export function takeSmsCode(store: Store, phone: string, code: string | undefined): void {
  const { smsCodes } = store.accounts
  const sent = smsCodes.read(phone)
  if (!sent) fail('验证码已过期，请重新获取')
  if (sent.code !== code) {
    failAndNote('验证码错误', () => {
      if (++sent.tries >= MOST_TRIES) smsCodes.take(phone)
    })
  }
  smsCodes.take(phone)
}

export const smsCodeHandlers = [
  answer(getSecurityFactor, ({ apiKey }, { store }) => {
    if (!apiKey) fail('缺少接口密钥')
    const securityKey = randomUUID()
    return { factor: store.accounts.securityFactors.issue(securityKey), securityKey }
  }),

  answer(sendVerifyCode, ({ phoneNumber, apiFactor, apiSecurityKey }, { store }) => {
    const { securityFactors, smsCodes, smsSentAt } = store.accounts
    const securityKey = securityFactors.take(apiFactor ?? '')
    if (!securityKey || securityKey !== apiSecurityKey) fail('请求已失效，请重新获取验证码')
    if (!phoneNumber) fail('请输入手机号')
    const recent = (smsSentAt.get(phoneNumber) ?? []).filter(time => time > store.now() - WINDOW)
    if (recent.length >= MOST_IN_WINDOW) fail('验证码获取过于频繁，请稍后再试')
    smsSentAt.set(phoneNumber, [...recent, store.now()])
    const code = String(randomInt(1_000_000)).padStart(6, '0')
    smsCodes.issue({ code, tries: 0 }, phoneNumber)
    store.send({ to: phoneNumber, text: `验证码 ${code}，10分钟内有效` })
  }),
]
