import type { BleCentral, Characteristic, WriteType } from '@/platform/radio/types'
import { withTimeout } from './timing'

/** Where a device is written to and heard. */
export interface Channel {
  service: string
  notify: string
  write: string
  writeType: WriteType
  /** All characteristics of the service that can be written. */
  writable: string[]
}

const LISTING_TIME = 8000

/** The bits of the Bluetooth standard. */
const bits = { read: 0x02, writeNoResponse: 0x04, write: 0x08, notify: 0x10, indicate: 0x20 }
type CharProps = Record<keyof typeof bits, boolean>

export function normalizeCharProps(properties: Characteristic['properties'] = 0): CharProps {
  const named = properties as Partial<CharProps> & { writeWithoutResponse?: boolean }
  const has = (name: keyof CharProps) => !!(typeof properties === 'number' ? properties & bits[name] : named[name])
  return {
    read: has('read'),
    write: has('write'),
    writeNoResponse: has('writeNoResponse') || !!named.writeWithoutResponse,
    notify: has('notify'),
    indicate: has('indicate'),
  }
}

const canNotify = (flags: CharProps) => flags.notify || flags.indicate
const canWrite = (flags: CharProps) => flags.write || flags.writeNoResponse
const pickWriteType = (flags: CharProps): WriteType =>
  flags.write && !flags.writeNoResponse ? 'write' : 'writeNoResponse'

export function chooseChannel(service: string, characteristics: readonly Characteristic[]): Channel | undefined {
  const all = characteristics.map(({ uuid, properties }) => ({ uuid, flags: normalizeCharProps(properties) }))
  const writable = all.filter(({ flags }) => canWrite(flags))
  let notify = all.find(({ flags }) => canNotify(flags))
  let write = writable.find(one => one !== notify) ?? writable[0]
  // Some phones report no properties at all; the usual ids of serial services tell then.
  if (all.every(({ flags }) => !Object.values(flags).includes(true))) {
    notify = all.find(({ uuid }) => /fff1|ff01|ffe1|6e400003/i.test(uuid)) ?? all[0]
    write = all.find(({ uuid }) => /fff2|ff02|ffe2|fff3|6e400002/i.test(uuid)) ?? all[1] ?? all[0]
  }
  if (!notify || !write) return undefined
  return {
    service,
    notify: notify.uuid,
    write: write.uuid,
    writeType: pickWriteType(write.flags),
    writable: writable.map(({ uuid }) => uuid),
  }
}

/** Of a device whose characteristics are known. Phones want them listed before they are used. */
export async function openChannel(
  central: BleCentral,
  deviceId: string,
  known: Pick<Channel, 'service' | 'notify' | 'write'>,
): Promise<Channel> {
  await withTimeout(central.services(deviceId), LISTING_TIME, 'services')
  const listed = await withTimeout(central.characteristics(deviceId, known.service), LISTING_TIME, 'characteristics')
  const write = listed.find(({ uuid }) => uuid.toLowerCase() === known.write.toLowerCase())
  return { ...known, writeType: pickWriteType(normalizeCharProps(write?.properties)), writable: [known.write] }
}

/** The first service that can be both heard and written to; of several only `fixedServiceId`, where that is given. */
export async function discoverChannel(central: BleCentral, deviceId: string, fixedServiceId = ''): Promise<Channel> {
  const services = await withTimeout(central.services(deviceId), LISTING_TIME, 'services')
  for (const service of services) {
    if (fixedServiceId && services.length > 1 && service.toLowerCase() !== fixedServiceId.toLowerCase()) continue
    const listed = await withTimeout(central.characteristics(deviceId, service), LISTING_TIME, 'characteristics')
    const channel = chooseChannel(service, listed)
    if (channel) return channel
  }
  throw new Error('The device has no service to talk to')
}
