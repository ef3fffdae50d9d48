import { change, post } from '@/core/endpoint'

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
export const getAppConfig = post<{ appId: string; deviceType: string }, AppConfig>('/bizconfig/isc/ac/get_app_config', {
  always: { appType: 21 },
})

/** `appType` 12: a mini program for tenants. */
export const getMiniAppConfig = post<void, { appType: number; appId: string; appName: string }[]>(
  '/bizconfig/get_mini_app_config',
)
export const miniAppInit = post<object>('/bizconfig/isc/tpac/mini_app_init')
export const bindWxMpOpenId = change<object>('/users/bind_wx_mp_open_id', { silent: true })
export const bindWxMaOpenId = change<object>('/users/bind_wx_ma_open_id')

export interface UserAppConfig {
  id?: string
  /** JSON text of the tab bar's items. */
  bottomNavBar: string
}

export const getUserAppConfig = post<void, UserAppConfig | undefined>('/bizconfig/user_app_config/get', {
  always: { current: 1, size: 10 },
})
export const addUserAppConfig = change<UserAppConfig, string>('/bizconfig/user_app_config/add')
export const updateUserAppConfig = change<UserAppConfig>('/bizconfig/user_app_config/edit', { repeatable: true })
