import { watch } from 'vue'
import { grantBiometricAuth } from '@/areas/accounts/api/account'
import { nothingAsked, openPopup } from '@/components/overlay/dialogs'
import { checkEnrolled, checkSupport, describeDevice, startAuthentication } from '@/core/biometrics'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { isOk } from '@/core/request'
import { session, type Employee } from '@/core/session'
import type { BiometricMode } from '@/platform/biometrics'
import { phoneSystem } from '@/platform/result'
import PromptPopup from './PromptPopup.vue'

/** What was suggested since the sign-in. Whoever goes on to another company of theirs has seen it. */
const suggested = new Set<'password' | 'biometrics'>()
watch(session.isSignedIn, () => suggested.clear(), { flush: 'sync' })
/** The session in which a suggestion is open. */
let openIn: number | undefined

/**
 * Each once after every launch and sign-in: a password for whoever has none, and signing in by finger or face, to them the
 * next time that home is shown.
 */
export async function suggestFirstSteps(employee: Employee): Promise<void> {
  const now = session.number()
  const needsPassword = employee.isPasswordSet !== 1 && !suggested.has('password')
  const step = needsPassword ? 'password' : 'biometrics'
  if (openIn === now || suggested.has(step)) return
  suggested.add(step)
  openIn = now
  await (needsPassword ? suggestPassword() : suggestBiometrics(employee))
  openIn = undefined
}

async function suggestPassword(): Promise<void> {
  await nothingAsked()
  const agreed = await openPopup(PromptPopup, {
    icon: 'lock-keyhole',
    title: '设置登录密码',
    desc: '您还没有设置登录密码，设置后可以使用手机号和密码登录',
    confirmText: '去设置',
  })
  if (agreed) void open('pages/mine/set-password')
}

const offers = {
  facial: { icon: 'scan-face', title: '开通面容登录', desc: '开通后，本机可以使用面容快速登录，无需输入密码', type: 1 },
  fingerPrint: {
    icon: 'fingerprint-pattern',
    title: '开通指纹登录',
    desc: '开通后，本机可以使用指纹快速登录，无需输入密码',
    type: 2,
  },
} as const

async function suggestBiometrics(employee: Employee): Promise<void> {
  const isIos = phoneSystem === 'ios'
  const mode: BiometricMode = isIos ? 'facial' : 'fingerPrint'
  const wasAsked = isIos ? employee.faceIdRecommendPromptStatus : employee.fingerprintRecommendPromptStatus
  const isOn = isIos ? employee.faceIdStatus : employee.fingerprintStatus
  if (wasAsked || isOn || !(await checkSupport()).includes(mode)) return
  const { type, ...offer } = offers[mode]
  await nothingAsked()
  const agreed = await openPopup(PromptPopup, { ...offer, confirmText: '立即开通' })
  if (!agreed || !(await checkEnrolled(mode)) || !(await startAuthentication(mode))) return
  const reply = await grantBiometricAuth({ ...(await describeDevice()), type }).catch(() => undefined)
  toast(isOk(reply) ? '开通成功' : '开通失败')
}
