import { onPhone, type PlatformResult } from './result'

export type BiometricMode = 'fingerPrint' | 'facial'

async function readBiometry() {
  const { BiometricAuth, BiometryType } = await import('@aparajita/capacitor-biometric-auth')
  const { biometryTypes, isAvailable } = await BiometricAuth.checkBiometry()
  const has = (...types: number[]) => biometryTypes.some(type => types.includes(type))
  const modes: BiometricMode[] = []
  if (has(BiometryType.touchId, BiometryType.fingerprintAuthentication)) modes.push('fingerPrint')
  if (has(BiometryType.faceId, BiometryType.faceAuthentication)) modes.push('facial')
  return { modes, isAvailable }
}

/** What the device can recognise, whether or not somebody is enrolled. */
export const supportedBiometrics = (): Promise<PlatformResult<BiometricMode[]>> =>
  onPhone(async () => (await readBiometry()).modes)

/** Whether a finger or a face is enrolled and this app may ask for it. */
export const isBiometricEnrolled = (mode: BiometricMode): Promise<PlatformResult<boolean>> =>
  onPhone(async () => {
    const { modes, isAvailable } = await readBiometry()
    return isAvailable && modes.includes(mode)
  })

const CANCELLED = ['userCancel', 'appCancel', 'systemCancel']

/** The phone's own prompt; ok when the person was recognised. */
export const authenticate = (prompt: string): Promise<PlatformResult> =>
  onPhone(
    async () => {
      const { BiometricAuth } = await import('@aparajita/capacitor-biometric-auth')
      await BiometricAuth.authenticate({ reason: prompt, androidTitle: prompt, cancelTitle: '取消' })
    },
    ({ code = '' }) => (CANCELLED.includes(code) ? 'cancelled' : undefined),
  )
