import { post } from '@/core/endpoint'

/** A company's link to the cloud of a vendor. */
export interface DeviceAuthAccount {
  id: string
  brand: number
  thirdPartyAccountId: string
  thirdPartyAppId?: string
  xOpenClientId?: string
  runTimeMode?: number
  comment?: string
}

export const listDeviceAuthAccounts = post<void, DeviceAuthAccount[]>('/app2b/sd/auth_account/list_simple_all')
/** The brands that the company has switched on. */
export const listEnabledDeviceBrands = post<void, { value: number }[]>('/app2b/tenant_smart_device_brand/list')
