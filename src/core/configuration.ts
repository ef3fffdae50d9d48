import { getAppConfig, type AppConfig, type AppVersion } from '@/api/app'
import { getDevice } from '@/platform/device'
import { phoneSystem } from '@/platform/result'
import { open } from './navigation'
import { isOk } from './request'
import { buildSettings, settings } from './settings'
import { storage } from './storage'

const POSTPONED = 'laterUpdate'
let isFirstCheck = true

/** Fetches map keys, mini programs and the newest version of this edition. */
export async function loadConfiguration(): Promise<AppConfig | undefined> {
  const reply = await getAppConfig({ appId: buildSettings.wechatAppId, deviceType: phoneSystem }).catch(() => undefined)
  if (!isOk(reply) || !reply?.data) return undefined
  const { pluginConfig, extendConfig } = reply.data
  settings.mapKey = pluginConfig?.amapKey ?? settings.mapKey
  settings.mapServiceKey = pluginConfig?.tencentMapKey ?? settings.mapServiceKey
  settings.originId = buildSettings.miniProgramOriginId
  storage.set('appId', buildSettings.wechatAppId)
  storage.set('paymentAppId', extendConfig?.paymentWxMaAppId ?? '')
  storage.set('wxMsgPushMpQrcode', extendConfig?.wxMsgPushMpQrcode)
  storage.set('refWxMpAppId', extendConfig?.refWxMpAppId)
  return reply.data
}

/** The newest version when it is newer than the installed one. */
export async function findUpdate(): Promise<AppVersion | undefined> {
  const version = (await loadConfiguration())?.appVersion
  const installed = (await getDevice()).versionCode
  return version && installed < Number(version.versionCode) ? version : undefined
}

export const postponeUpdate = (version: AppVersion) => storage.set(POSTPONED, version.versionCode)

/** Offers a newer version by itself; a postponed one comes again only after the next launch. */
export async function offerUpdate(): Promise<void> {
  const postponed = isFirstCheck ? undefined : storage.get<number>(POSTPONED)
  isFirstCheck = false
  const version = await findUpdate()
  if (version && version.versionCode !== postponed) showUpdate(version, true)
}

/** `isAutoUpdate`: the user didn't ask for it. */
export function showUpdate(version: AppVersion, isAutoUpdate?: boolean): void {
  void open('pages/index/upgrade-popup', { isAutoUpdate }, version)
}
