import { shallowRef } from 'vue'
import { getAppConfig, type AppVersion } from '../api/app'
import { installedVersion } from '@/platform/device'
import { phoneSystem } from '@/platform/result'
import { afterDrawing } from '@/core/afterDrawing'
import { open } from '@/core/navigation'
import { isOk } from '@/core/request'
import { buildSettings, settings } from '@/core/settings'
import { deviceStorage, storage } from '@/core/storage'

const POSTPONED = 'laterUpdate'
let isFirstOffer = true

/** The newest version, when it is newer than the installed one. */
export const newerVersion = shallowRef<AppVersion>()

/** Fetches map keys, mini programs and the newest version of this edition. */
export async function loadConfiguration(): Promise<void> {
  // With the first request comes the code that reads replies.
  await afterDrawing()
  const installed = await installedVersion()
  const reply = await getAppConfig({ appId: buildSettings.wechatAppId, deviceType: phoneSystem }).catch(() => undefined)
  if (!isOk(reply) || !reply?.data) return
  const { pluginConfig, extendConfig, appVersion } = reply.data
  newerVersion.value = appVersion && installed < Number(appVersion.versionCode) ? appVersion : undefined
  settings.mapKey = pluginConfig?.amapKey || settings.mapKey
  settings.mapServiceKey = pluginConfig?.tencentMapKey || settings.mapServiceKey
  settings.originId = buildSettings.miniProgramOriginId
  storage.set('appId', buildSettings.wechatAppId)
  storage.set('paymentAppId', extendConfig?.paymentWxMaAppId ?? '')
  storage.set('wxMsgPushMpQrcode', extendConfig?.wxMsgPushMpQrcode)
  storage.set('refWxMpAppId', extendConfig?.refWxMpAppId)
}

export const postponeUpdate = (version: AppVersion) => deviceStorage.set(POSTPONED, version.versionCode)

/** Offers a newer version by itself; a postponed one comes again only after the next launch. True when it did. */
export async function offerUpdate(): Promise<boolean> {
  await loadConfiguration()
  const version = newerVersion.value
  if (!version) return false
  const isPostponed = !isFirstOffer && deviceStorage.get<number>(POSTPONED) === version.versionCode
  isFirstOffer = false
  if (!isPostponed) showUpdate(version, true)
  return !isPostponed
}

/** `isAutoUpdate`: the user didn't ask for it. */
export function showUpdate(version: AppVersion, isAutoUpdate?: boolean): void {
  void open('pages/index/upgrade-popup', { isAutoUpdate }, version)
}
