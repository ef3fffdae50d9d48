// What the codes on Lumio's locks and meters say.
import type { MeterDetail } from '@/areas/meters/api/detail'
import { MeterModel, type MeterKind } from '@/areas/meters/codes'
import type { MeterAnalysis, MeterCode } from '../api/scan'

/** Undefined for a text that is no lock's code. One with a second part has to be confirmed by the vendor. */
export function readLockCode(text: string): { code: string; needsCheck: boolean } | undefined {
  const [code = '', ...rest] = text.split('#')
  if (rest.length) return code ? { code, needsCheck: true } : undefined
  return code.length === 15 || code.length === 16 ? { code, needsCheck: false } : undefined
}

/** A single code tells only the number: the user has to say who made the meter and what it is. */
export function readMeterCode(kind: MeterKind, text: string): MeterCode & { form: 'boming' | 'parted' | 'single' } {
  if (text.includes('http')) return { form: 'boming', deviceNo: /\d+$/.exec(text)?.[0] ?? '' }
  if (kind === 'water') return { form: 'boming', deviceNo: '' }
  if (/^0[34]\d*$/.test(text)) return { form: 'boming', deviceNo: text }
  const [first = '', commProviderCode, deviceCode] = text.split(',')
  if (commProviderCode === undefined) return { form: 'single', deviceNo: text }
  return { form: 'parted', deviceNo: first.split(':')[1] ?? '', commProviderCode, deviceCode }
}

export const isPrepaidOnly = (kind: MeterKind, meter: MeterAnalysis | undefined): boolean =>
  kind === 'water' || (meter?.firmwareProvider === 'BOMING' && meter.supportedCommProtocols === 'BLE')

export const hasWifi = ({
  type,
  supportedCommProtocols = '',
}: Pick<MeterDetail, 'type' | 'supportedCommProtocols'>): boolean =>
  type === MeterModel.wifi || (type === MeterModel.collector && supportedCommProtocols.split(',').includes('WiFi'))
