import { change, post, type ById, type Page, type PageQuery, type Stamp } from '@/core/endpoint'

/** What a vendor asks for. Which of them it does, and what it calls them, stands in `rules/accounts.ts`. */
export interface Credentials {
  thirdPartyAccountId?: string
  thirdPartyAccountSecret?: string
  thirdPartyAppId?: string
  thirdPartyAppSecret?: string
  thirdPartyApiSecret?: string
  iv?: string
  sigSecret?: string
  endPoint?: string
  instanceCityId?: string
  runtimeMode?: number
  /** Of Yimaxinnuo: an `Edition`. */
  mode?: number
  /** Of Dahua: the version of its platform, and the ports of the older one. */
  oemVersion?: string
  customConfig?: Partial<Record<'cardSolutionPort' | 'parkingLotPort' | 'callbackPort', string>>
}

/** A company's link to the cloud of a vendor. */
export interface DeviceAuthAccount extends Credentials {
  id: string
  brand: number
  xOpenClientId?: string
  /** As some lists spell `runtimeMode`. */
  runTimeMode?: number
  comment?: string
}

export interface AccountView extends DeviceAuthAccount {
  brandName: string
  instanceCityName?: string
  deviceTypeName?: string
  creater?: string
  createTime?: Stamp
  bindTime?: Stamp
}

export type NewAccount = Credentials & { brand: number; comment: string; ymxnType: number }

export const listDeviceAuthAccounts = post<void, DeviceAuthAccount[]>('/app2b/sd/auth_account/list_simple_all')
/** The brands that the company has switched on. */
export const listEnabledDeviceBrands = post<void, { value: number }[]>('/app2b/tenant_smart_device_brand/list')

export const listAccounts = post<PageQuery & { id?: string; brand: number; fuzzyKeyword?: string }, Page<AccountView>>(
  '/app2b/sd/auth_account/list',
)
export const viewAccount = post<ById, AccountView>('/app2b/sd/auth_account/view')
export const bindAccount = change<NewAccount>('/app2b/sd/auth_account/bind')
export const editAccount = change<ById & { comment: string }>('/app2b/sd/auth_account/edit', { repeatable: true })
/** Its devices are unbound with it. */
export const unbindAccount = change<ById>('/app2b/sd/auth_account/un_bind')
