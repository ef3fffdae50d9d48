/*
 * Fetches a factor and its key, which the request that sends a code can then carry beside the
 * phone number.
 */
import { post, type Stamp } from '@/core/endpoint'

/** Good for one request that sends a code. */
export const getSecurityFactor = post<{ apiKey: string; ts: Stamp }, { factor: string; securityKey: string }>(
  '/basic/isc/extension/generate_api_security_factor',
  { fresh: true },
)
export const sendVerifyCode = post<{ phoneNumber: string; apiFactor?: string; apiSecurityKey?: string }>(
  '/basic/isc/common/send_verify_code',
  { fresh: true, always: { throwing: true } },
)
