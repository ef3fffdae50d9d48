/*
 * Describes the device and tells the app's version, from Capacitor on a phone and from the user
 * agent in a browser. The description is read once and shared by later callers, while its id is
 * kept in device storage.
 */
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
}

/**
 * Sixteen random bytes become 32 hex digits; the padding keeps a byte of 5 as "05".
 */
const newDeviceId = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(16)), byte => byte.toString(16).padStart(2, '0')).join('')

/**
 * A stored id wins over a new one, so `create` runs only when none is kept.
 */
function keptDeviceId(create: () => string): string {
  const known = deviceStorage.get<string>('deviceId')
  if (known) return known
  const id = create()
  deviceStorage.set('deviceId', id)
  return id
}

async function readPhone(): Promise<DeviceInfo> {
  const { Device } = await import('@capacitor/device')
  const [{ identifier }, info] = await Promise.all([Device.getId(), Device.getInfo()])
  return {
    deviceId: keptDeviceId(() => identifier),
    deviceType: 'phone',
    deviceBrand: info.manufacturer,
    deviceModel: info.model,
    osName: info.operatingSystem,
    osVersion: info.osVersion,
  }
}

function readBrowser(): DeviceInfo {
  // Takes the text from the first bracket to a semicolon: "(Windows NT 10.0; Win64)" gives
  // "Windows NT 10.0".
  const [, system = ''] = /\(([^;)]+)/.exec(navigator.userAgent) ?? []
  return {
    deviceId: keptDeviceId(newDeviceId),
    deviceType: /Mobi/.test(navigator.userAgent) ? 'phone' : 'pc',
    deviceBrand: '',
    deviceModel: 'browser',
    osName: system,
    osVersion: '',
  }
}

/** The number of the installed app; it says nothing of the phone, which nobody may ask about before the sign-in. */
export async function installedVersion(): Promise<number> {
  if (!isPhone) return buildSettings.versionCode
  const { build } = await (await import('@capacitor/app')).App.getInfo()
  return Number(build) || buildSettings.versionCode
}

let device: Promise<DeviceInfo> | undefined

export function getDevice(): Promise<DeviceInfo> {
  // Keeps the promise, not its result, so calls made during the first read share it.
  return (device ??= isPhone ? readPhone() : Promise.resolve(readBrowser()))
}
