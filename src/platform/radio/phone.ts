import type { BleClientInterface, ScanResult } from '@capacitor-community/bluetooth-le'
import { phoneSystem } from '../result'
import {
  BleCode,
  BleError,
  createListeners,
  type BleCentral,
  type FoundDevice,
  type PlatformType,
  type Radio,
} from './types'

const LOW_LATENCY = 2
const WIFI_SCAN_TIME = 8000

/** The plugin tells what went wrong only in words. */
const codes: [RegExp, number][] = [
  [/not initialized|permission/i, BleCode.notOpened],
  [/powered off|disabled|unsupported|not available/i, BleCode.switchedOff],
  [/already\s*connect/i, BleCode.alreadyConnected],
  // Its status may be called a timeout too.
  [/connection failed/i, BleCode.connectFailed],
  [/timeout/i, BleCode.timedOut],
  [/not connected|disconnected/i, BleCode.linkLost],
  // Android doesn't say why a characteristic refused a write.
  [/not support|not permitted|writing characteristic failed/i, BleCode.unsupported],
  [/connect/i, BleCode.connectFailed],
]

async function ble<Value>(call: (client: BleClientInterface) => Promise<Value>): Promise<Value> {
  try {
    return await call((await import('@capacitor-community/bluetooth-le')).BleClient)
  } catch (error) {
    const message = String((error as Error | undefined)?.message)
    throw new BleError(codes.find(([words]) => words.test(message))?.[1] ?? BleCode.unknown, message)
  }
}

/**
 * On Android only those who may know the phone's place can look for devices. The plugin asks for the exact place alone,
 * of which newer systems take no notice: they want both kinds asked for together, as the Wi-Fi's plugin does.
 */
async function askForPlace(): Promise<void> {
  if (phoneSystem !== 'android') return
  const { CapacitorWifi } = await import('@capgo/capacitor-wifi')
  await CapacitorWifi.requestPermissions().catch(() => undefined)
}

let opening: Promise<void> | undefined

/**
 * Once in each run of the app. An iPhone starts anew with every call, and forgets the devices that it has found and
 * linked. While it isn't allowed, the next call asks again.
 */
const initialize = () =>
  (opening ??= askForPlace()
    .then(() => ble(client => client.initialize()))
    .catch((error: unknown) => {
      opening = undefined
      throw error
    }))

const toBytes = ({ buffer, byteOffset, byteLength }: DataView) => new Uint8Array(buffer, byteOffset, byteLength)

/** The plugin takes the maker's number off its data; devices count it among their bytes. */
function toDevice({ device, localName, manufacturerData = {}, serviceData = {} }: ScanResult): FoundDevice {
  const bytes = Object.entries(manufacturerData).flatMap(([maker, data]) => [
    Number(maker) & 0xff,
    Number(maker) >> 8,
    ...toBytes(data),
  ])
  return {
    deviceId: device.deviceId,
    name: device.name,
    localName,
    advertisData: Uint8Array.from(bytes),
    serviceData: Object.fromEntries(Object.entries(serviceData).map(([uuid, data]) => [uuid, toBytes(data)])),
  }
}

/** The plugin asks for the largest MTU by itself while it connects. */
function createCentral(): BleCentral {
  const states = createListeners<{ available: boolean }>()
  const found = createListeners<FoundDevice[]>()
  const lost = createListeners<string>()
  const values = createListeners<{ deviceId: string; value: Uint8Array }>()
  const linked = new Set<string>()
  let isOpen = false

  const stopScan = () => ble(client => client.stopLEScan())
  function disconnect(deviceId: string) {
    linked.delete(deviceId)
    return ble(client => client.disconnect(deviceId))
  }

  return {
    async open() {
      await initialize()
      if (!(await ble(client => client.isEnabled()))) throw new BleError(BleCode.switchedOff)
      await ble(client => client.startEnabledNotifications(available => states.tell({ available })))
      isOpen = true
    },
    async close() {
      if (!isOpen) return
      isOpen = false
      const ended = [...linked]
      const closing = [stopScan(), ...ended.map(disconnect), ble(client => client.stopEnabledNotifications())]
      // Other screens may hold some of them.
      ended.forEach(deviceId => lost.tell(deviceId))
      await Promise.allSettled(closing)
    },
    async state() {
      if (!isOpen) throw new BleError(BleCode.notOpened)
      return { available: await ble(client => client.isEnabled()) }
    },
    onState: states.add,
    startScan: ({ services = [], allowDuplicates }) =>
      ble(client =>
        client.requestLEScan({ services: [...services], allowDuplicates, scanMode: LOW_LATENCY }, result =>
          found.tell([toDevice(result)]),
        ),
      ),
    stopScan,
    onFound: found.add,
    async connect(deviceId, timeout) {
      await ble(client => client.connect(deviceId, id => linked.delete(id) && lost.tell(id), { timeout }))
      linked.add(deviceId)
    },
    disconnect,
    onLinkLost: lost.add,
    services: async deviceId => (await ble(client => client.getServices(deviceId))).map(({ uuid }) => uuid),
    async characteristics(deviceId, service) {
      const services = await ble(client => client.getServices(deviceId))
      return services.find(({ uuid }) => uuid.toLowerCase() === service.toLowerCase())?.characteristics ?? []
    },
    startNotifications: ({ deviceId, service, characteristic }) =>
      ble(client =>
        client.startNotifications(deviceId, service, characteristic, value =>
          values.tell({ deviceId, value: toBytes(value) }),
        ),
      ),
    onValue: values.add,
    write: ({ deviceId, service, characteristic }, bytes, type) =>
      ble(client =>
        client[type === 'writeNoResponse' ? 'writeWithoutResponse' : 'write'](
          deviceId,
          service,
          characteristic,
          new DataView(bytes.slice().buffer),
        ),
      ),
  }
}

async function listWifi(): Promise<string[]> {
  const { CapacitorWifi } = await import('@capgo/capacitor-wifi')
  await CapacitorWifi.requestPermissions()
  if (phoneSystem === 'ios') return [(await CapacitorWifi.getSsid()).ssid]
  await new Promise<void>(scanned => {
    setTimeout(scanned, WIFI_SCAN_TIME)
    // Android allows few scans a minute; when it refuses one, the last one's networks still hold.
    void CapacitorWifi.addListener('networksScanned', scanned)
      .then(() => CapacitorWifi.startScan())
      .catch(() => scanned())
  })
  await CapacitorWifi.removeAllListeners()
  return (await CapacitorWifi.getAvailableNetworks()).networks.map(({ ssid }) => ssid)
}

async function isWifiEnabled(): Promise<boolean> {
  const { CapacitorWifi } = await import('@capgo/capacitor-wifi')
  return (await CapacitorWifi.isEnabled()).enabled
}

/** It has no peripheral role: the plugins that can advertise send neither a maker's data nor unconnectably. */
export function createPhoneRadio(): Radio {
  const platformType: PlatformType = /HarmonyOS|HMOS/.test(navigator.userAgent) ? 'harmony' : phoneSystem
  return {
    platformType,
    central: createCentral(),
    listWifi,
    async switches() {
      // Without the permission the switch can't be read. It counts as on, so that opening tells what is missing.
      const bluetoothEnabled = await initialize()
        .then(() => ble(client => client.isEnabled()))
        .catch((error: BleError) => error.code === BleCode.notOpened)
      return {
        platformType: phoneSystem === 'web' ? '' : phoneSystem,
        bluetoothEnabled,
        locationEnabled:
          phoneSystem !== 'android' || (await ble(client => client.isLocationEnabled()).catch(() => true)),
        wifiEnabled: await isWifiEnabled().catch(() => false),
      }
    },
  }
}
