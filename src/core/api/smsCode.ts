import { apiPost } from '@/core/request'
import { buildSettings } from '@/core/settings'

/** Good for one request that sends a code. */
export interface SecurityFactor {
  factor: string
  securityKey: string
}

export const getSecurityFactor = () =>
  apiPost<SecurityFactor>(
    '/basic/isc/extension/generate_api_security_factor',
    { apiKey: buildSettings.apiKey, ts: Date.now() },
    { fresh: true },
  )

/** Has a verification code sent to the phone. */
export async function sendVerifyCode(phoneNumber: string) {
  const { data } = await getSecurityFactor()
  const body = { phoneNumber, apiFactor: data?.factor, apiSecurityKey: data?.securityKey }
  return apiPost('/basic/isc/common/send_verify_code', body, { fresh: true })
}
