import { authenticate, isBiometricEnrolled, supportedBiometrics, type BiometricMode } from '@/platform/biometrics'
import { getDevice } from '@/platform/device'
import { toast } from './feedback'

/** What the device can recognise; empty when it can't tell. */
export async function checkSupport(): Promise<BiometricMode[]> {
  const result = await supportedBiometrics()
  return result.ok ? result.value : []
}

/** False, and the user knows, when no finger or face is enrolled. */
export async function checkEnrolled(mode: BiometricMode): Promise<boolean> {
  const result = await isBiometricEnrolled(mode)
  if (result.ok && result.value) return true
  toast(mode === 'fingerPrint' ? '设备未录入指纹或App未获得指纹授权' : '设备未开启面容ID或App未获得面容ID授权')
  return false
}

/** Asks for the finger or the face; whatever else happens is false, and the user knows why. */
export async function startAuthentication(mode: BiometricMode): Promise<boolean> {
  const result = await authenticate(mode === 'fingerPrint' ? '请用指纹解锁' : '请用面容解锁')
  if (result.ok) return true
  toast(result.reason === 'cancelled' ? '取消识别' : '授权失败，请稍后再试...')
  return false
}

/** What the back end keeps of a phone that may sign in by finger or face; `deviceInfo` is JSON text. */
export async function describeDevice(): Promise<{ deviceId: string; deviceInfo: string }> {
  const { deviceId, deviceType, deviceBrand, deviceModel, osVersion, osName } = await getDevice()
  return { deviceId, deviceInfo: JSON.stringify({ deviceId, deviceType, deviceBrand, deviceModel, osVersion, osName }) }
}
