/*
 * Checks the switch for biometric sign-in on a mocked Android phone with an enrolled finger: it
 * turns on, and the back end is told, only after the prompt succeeded. The cases differ in what
 * `authenticate` answers.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { setBiometricStatus } from '@/areas/accounts/api/account'
import { toastText } from '@/core/feedback'
import { session, type Employee } from '@/core/session'
import { authenticate } from '@/platform/biometrics'
import { useBiometricSwitch } from './useBiometricSwitch'

vi.mock('@/platform/result', async original => ({ ...(await original<object>()), phoneSystem: 'android' }))
vi.mock('@/platform/biometrics', () => ({
  supportedBiometrics: async () => ({ ok: true, value: ['fingerPrint'] }),
  isBiometricEnrolled: async () => ({ ok: true, value: true }),
  authenticate: vi.fn(),
}))
vi.mock('@/areas/accounts/api/account', () => ({ setBiometricStatus: vi.fn(async () => ({ code: '200' })) }))

beforeEach(() => {
  // Forgets the earlier calls but keeps the mocked answer, so each case can count on its own
  // calls. The session is shared between the cases, so its switch is put back to off as well.
  vi.mocked(setBiometricStatus).mockClear()
  session.setEmployee({ phone: '13800000001', fingerprintSwitchStatus: 0 } as Employee)
})

it.each([
  ['cancelled', '取消识别'],
  ['failed', '授权失败，请稍后再试...'],
] as const)('stays off when the prompt was %s', async (reason, text) => {
  vi.mocked(authenticate).mockResolvedValue({ ok: false, reason })
  const { isOn, change } = useBiometricSwitch()
  await change(true)
  expect([isOn.value, toastText.value]).toEqual([false, text])
  expect(setBiometricStatus).not.toHaveBeenCalled()
})

it('turns on for this phone once the finger was recognised', async () => {
  vi.mocked(authenticate).mockResolvedValue({ ok: true, value: undefined })
  const { isOn, change } = useBiometricSwitch()
  await change(true)
  expect(isOn.value).toBe(true)
  // The device details travel as JSON text inside one field, so the key is looked for with its
  // quotes.
  expect(setBiometricStatus).toHaveBeenCalledWith(
    expect.objectContaining({ type: 2, status: 1, deviceInfo: expect.stringContaining('"deviceId"') }),
  )
})
