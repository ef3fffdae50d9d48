import { buildSettings } from '@/core/settings'
import { deviceStorage } from '@/core/storage'
import { isPhone } from './result'

export interface DeviceInfo {
  /** Stays the same over sign-outs. */
  deviceId: string
  deviceType: 'phone' | 'pc'
  deviceBrand: string
  deviceModel: string
  osName: string
  osVersion: string
  /** Of the installed app. */
  versionCode: number
}

const newDeviceId = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(16)), byte => byte.toString(16).padStart(2, '0')).join('')

function keptDeviceId(create: () => string): string {
  const known = deviceStorage.get<string>('deviceId')
  if (known) return known
  const id = create()
  deviceStorage.set('deviceId', id)
  return id
}

async function readPhone(): Promise<DeviceInfo> {
  const [{ Device }, { App }] = await Promise.all([import('@capacitor/device'), import('@capacitor/app')])
  const [{ identifier }, info, app] = await Promise.all([Device.getId(), Device.getInfo(), App.getInfo()])
  return {
    deviceId: keptDeviceId(() => identifier),
    deviceType: 'phone',
    deviceBrand: info.manufacturer,
    deviceModel: info.model,
    osName: info.operatingSystem,
    osVersion: info.osVersion,
    versionCode: Number(app.build) || buildSettings.versionCode,
  }
}

function readBrowser(): DeviceInfo {
  const [, system = ''] = /\(([^;)]+)/.exec(navigator.userAgent) ?? []
  return {
    deviceId: keptDeviceId(newDeviceId),
    deviceType: /Mobi/.test(navigator.userAgent) ? 'phone' : 'pc',
    deviceBrand: '',
    deviceModel: 'browser',
    osName: system,
    osVersion: '',
    versionCode: buildSettings.versionCode,
  }
}

let device: Promise<DeviceInfo> | undefined

export function getDevice(): Promise<DeviceInfo> {
  return (device ??= isPhone ? readPhone() : Promise.resolve(readBrowser()))
}
