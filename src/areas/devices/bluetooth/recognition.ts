import type { FoundDevice } from '@/platform/radio/types'
import { hexDigits } from '../rules/mac'
import { hexToBuffer, toHexText } from './bytes'

export interface Target {
  /** The name that it advertises. */
  sn: string
  /** Its address, in any writing. */
  mac: string
}

const MAC_DIGITS = 12

const advertisedName = (device: FoundDevice): string => device.localName || device.name || ''

const advertisingHex = ({ advertisData, manufacturerData, serviceData = {} }: FoundDevice) =>
  [advertisData, manufacturerData, ...Object.values(serviceData)].map(toHexText).join('').toUpperCase()

const printable = (hex: string) => String.fromCharCode(...hexToBuffer(hex).filter(byte => byte >= 32 && byte <= 126))

/** iPhones hide a device's address, and some devices their name, so the advertising bytes are searched for both. */
export function isTarget(device: FoundDevice, target: Target): boolean {
  const name = target.sn.toLowerCase()
  const mac = hexDigits(target.mac)
  const advertised = advertisingHex(device)
  if (name && advertisedName(device).toLowerCase() === name) return true
  if (mac.length >= MAC_DIGITS) {
    const reversed = (mac.match(/../g) ?? []).reverse().join('')
    if (hexDigits(device.deviceId) === mac || advertised.includes(mac) || advertised.includes(reversed)) return true
  }
  return name !== '' && printable(advertised).toLowerCase().includes(name)
}
