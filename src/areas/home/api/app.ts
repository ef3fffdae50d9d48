import type { DemandType } from '../codes'
import { apiChange, apiPost } from '@/core/request'

export interface AppConfig {
  pluginConfig?: { amapKey?: string; tencentMapKey?: string }
  extendConfig?: { paymentWxMaAppId?: string; wxMsgPushMpQrcode?: string; refWxMpAppId?: string }
  appVersion?: AppVersion
}

export interface AppVersion {
  versionCode: number
  title?: string
  subtitle?: string
  /** 1: the app can't be used without it. */
  isForce?: number
  /** The installation package for Android phones and its SHA-256, as hexadecimal digits. */
  packageUrl?: string
  packageHash?: string
  /** Where the user can get it by hand: a store or a web page. */
  downloadUrl?: string
}

/** Keys, mini programs and the newest version of this edition. */
export const getAppConfig = (query: { appId: string; deviceType: string }) =>
  apiPost<AppConfig>('/bizconfig/isc/ac/get_app_config', { ...query, appType: 21 })

/** `appType` 12: a mini program for tenants. */
export const getMiniAppConfig = () =>
  apiPost<{ appType: number; appId: string; appName: string }[]>('/bizconfig/get_mini_app_config')
export const miniAppInit = (handOff: object) => apiPost('/bizconfig/isc/tpac/mini_app_init', handOff)
export const bindWxMpOpenId = (binding: object) => apiChange('/users/bind_wx_mp_open_id', binding, { silent: true })
export const bindWxMaOpenId = (binding: object) => apiChange('/users/bind_wx_ma_open_id', binding)

export interface TrialRequest {
  cityId: string
  phone: string
  verifyCode: string
  demandType: DemandType
  source: 2
}

export const applyContact = (request: TrialRequest) => apiChange('/cms/isc/apply_contact', request)
