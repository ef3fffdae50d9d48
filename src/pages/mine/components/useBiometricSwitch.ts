/*
 * Turns signing in by face or finger on and off for this phone. The phone's system picks one entry
 * of settings, which decides the mode that is tested, the type that is sent and the field of the
 * session's employee that holds the state. A change has to pass a prompt or a question first, then
 * goes to the back end, and the session is patched only after a good reply. The switch itself is
 * computed from the session, so a change that fails needs no undoing.
 */
import { computed } from 'vue'
import { BiometricType, LoginType } from '@/areas/accounts/codes'
import { setBiometricStatus } from '@/areas/accounts/api/account'
import { useSubmit } from '@/components/form/useSubmit'
import { confirm } from '@/components/overlay/dialogs'
import { checkEnrolled, checkSupport, describeDevice, startAuthentication } from '@/core/biometrics'
import { toast } from '@/core/feedback'
import { isOk } from '@/core/request'
import { session } from '@/core/session'
import { storage } from '@/core/storage'
import type { BiometricMode } from '@/platform/biometrics'
import { phoneSystem } from '@/platform/result'

interface Biometrics {
  mode: BiometricMode
  type: BiometricType
  label: string
  field: 'faceIdSwitchStatus' | 'fingerprintSwitchStatus'
  unsupported: string
}

/** What each system offers for signing in; browsers offer nothing. */
const bySystem: Partial<Record<typeof phoneSystem, Biometrics>> = {
  ios: {
    mode: 'facial',
    type: BiometricType.face,
    label: '面容登录',
    field: 'faceIdSwitchStatus',
    unsupported: '当前设备不支持面容',
  },
  android: {
    mode: 'fingerPrint',
    type: BiometricType.fingerprint,
    label: '指纹登录',
    field: 'fingerprintSwitchStatus',
    unsupported: '当前设备不支持指纹',
  },
}

async function mayEnable({ mode, unsupported }: Biometrics): Promise<boolean> {
  const supported = await checkSupport()
  // The prompt opens only for a mode that is both supported and enrolled, and its result is the
  // answer. A list without this mode brings the message of the system, an empty one the general
  // message.
  if (supported.includes(mode)) return (await checkEnrolled(mode)) && startAuthentication(mode)
  toast(supported.length ? unsupported : '当前设备不支持指纹或面容')
  return false
}

/** The switch for signing in by finger or face on this phone; it moves only once the back end has agreed. */
export function useBiometricSwitch() {
  const biometrics = bySystem[phoneSystem]
  const isOn = computed(() => Boolean(biometrics && session.employee.value?.[biometrics.field]))

  const { submit: change } = useSubmit(async (next: boolean) => {
    if (!biometrics) return
    const isAllowed = next
      ? await mayEnable(biometrics)
      : await confirm({ icon: 'warning', title: '关闭后，当前设备无法使用指纹/人脸免密登录，确认关闭？' })
    // A failed prompt and a declined question both end here, before anything is sent.
    if (!isAllowed) return
    const { deviceId, deviceInfo } = await describeDevice()
    const status = next ? 1 : 0
    const reply = await setBiometricStatus({
      deviceId,
      type: biometrics.type,
      status,
      deviceInfo: next ? deviceInfo : undefined,
    })
    if (!isOk(reply)) return
    session.patchEmployee({ [biometrics.field]: status })
    // Only switching off rewrites the stored sign-in, to the password type; switching on leaves it
    // alone.
    if (!next)
      storage.set('loginInfo', { deviceId, username: session.employee.value?.phone, loginType: LoginType.password })
    toast(next ? '开启成功' : '关闭成功')
  })

  return { label: biometrics?.label, isOn, change }
}
