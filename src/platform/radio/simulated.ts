// Devices for browsers and tests. The local back end tells which are nearby, and makes the frames that they
// understand (`backend/areas/devices/frames.ts`): a device repeats a frame as often as its third byte asks, each time
// followed by a count and by 1 for "done" or 0 for "refused".
import { buildSettings } from '@/core/settings'
import {
  BleCode,
  BleError,
  createListeners,
  type Advertisement,
  type BleCentral,
  type FoundDevice,
  type PlatformType,
  type Radio,
} from './types'

/** away: not in range · busy: takes no connection · silent: never answers · drops: loses the link at a command · refuses: answers no. */
export type DeviceFault = 'away' | 'busy' | 'silent' | 'drops' | 'refuses'

export interface SimulatedDevice {
  name: string
  /** Upper case, with colons. */
  mac: string
  service?: string
  fault?: DeviceFault
  /** It tells its answers to its vendor's cloud too. */
  reportsToCloud?: boolean
}

/** The switches of the simulated phone; in a browser they are `window.simulatedPhone`. */
export interface SimulatedPhone {
  bluetoothEnabled: boolean
  locationEnabled: boolean
  wifiEnabled: boolean
  /** The app may use Bluetooth. */
  isAllowed: boolean
  canAdvertise: boolean
  networks: string[]
  /** Every device has this fault, in place of its own. */
  fault?: DeviceFault
  /** What the devices have received, and what the phone has advertised. */
  received: Uint8Array[]
  advertised: Advertisement[]
}

interface Surroundings {
  platformType?: PlatformType
  nearby: () => Promise<SimulatedDevice[]>
  tellCloud?: (answer: Uint8Array) => void
}

const SERVICE = '0000FFF0-0000-1000-8000-00805F9B34FB'
/** The frame that ends a link gets no answer. */
const FAREWELL = 0xaa
const ADVERTISES_EVERY = 300
const ANSWERS_AFTER = 100
const BETWEEN_ANSWERS = 1200

export function createSimulatedRadio({ platformType = 'android', nearby, tellCloud }: Surroundings) {
  const states = createListeners<{ available: boolean }>()
  const found = createListeners<FoundDevice[]>()
  const lost = createListeners<string>()
  const values = createListeners<{ deviceId: string; value: Uint8Array }>()
  const linked = new Map<string, SimulatedDevice>()
  let isOpen = false
  let isOn = true
  let scan: ReturnType<typeof setInterval> | undefined

  const phone: SimulatedPhone = {
    get bluetoothEnabled() {
      return isOn
    },
    set bluetoothEnabled(enabled) {
      isOn = enabled
      if (!enabled) linked.clear()
      states.tell({ available: enabled })
    },
    locationEnabled: true,
    wifiEnabled: true,
    isAllowed: true,
    canAdvertise: true,
    networks: ['Halvik-2.4G', 'ChinaNet-8Kq2', '', 'TP-LINK_1301', 'CMCC-cuiyuan'],
    received: [],
    advertised: [],
  }

  const faultOf = (device: SimulatedDevice) => phone.fault ?? device.fault
  const idOf = ({ mac }: SimulatedDevice) => (platformType === 'android' ? mac : `device-${mac.slice(-5)}`)
  const inRange = (devices: SimulatedDevice[]) => devices.filter(device => isOn && faultOf(device) !== 'away')

  const advertisementOf = (device: SimulatedDevice): FoundDevice => ({
    deviceId: idOf(device),
    localName: device.name,
    advertisData: Uint8Array.of(0x4c, 0x4d, 0x64, 0, ...device.mac.split(':').map(pair => parseInt(pair, 16))),
  })

  async function open(): Promise<void> {
    if (!isOn) throw new BleError(BleCode.switchedOff)
    if (!phone.isAllowed) throw new BleError(BleCode.unknown, 'permission denied')
  }

  function linkedDevice(deviceId: string): SimulatedDevice {
    const device = linked.get(deviceId)
    if (!device) throw new BleError(BleCode.linkLost)
    return device
  }

  function answer(device: SimulatedDevice, frame: Uint8Array, count: number): void {
    const deviceId = idOf(device)
    const fault = faultOf(device)
    if (!linked.has(deviceId) || fault === 'silent') return
    if (fault === 'drops') return void (linked.delete(deviceId), lost.tell(deviceId))
    const value = Uint8Array.of(...frame, count, fault === 'refuses' ? 0 : 1)
    values.tell({ deviceId, value })
    if (device.reportsToCloud) tellCloud?.(value)
    if (count < (frame[2] ?? 1) && fault !== 'refuses') setTimeout(answer, BETWEEN_ANSWERS, device, frame, count + 1)
  }

  const central: BleCentral = {
    async open() {
      await open()
      isOpen = true
    },
    async close() {
      isOpen = false
      clearInterval(scan)
      const ended = [...linked.keys()]
      linked.clear()
      ended.forEach(deviceId => lost.tell(deviceId))
    },
    async state() {
      if (!isOpen) throw new BleError(BleCode.notOpened)
      return { available: isOn }
    },
    onState: states.add,
    async startScan() {
      if (!isOpen) throw new BleError(BleCode.notOpened)
      const devices = nearby()
      clearInterval(scan)
      scan = setInterval(async () => found.tell(inRange(await devices).map(advertisementOf)), ADVERTISES_EVERY)
    },
    stopScan: async () => clearInterval(scan),
    onFound: found.add,
    async connect(deviceId) {
      const device = inRange(await nearby()).find(candidate => idOf(candidate) === deviceId)
      if (linked.has(deviceId)) throw new BleError(BleCode.alreadyConnected)
      if (!device || faultOf(device) === 'busy') throw new BleError(BleCode.connectFailed)
      linked.set(deviceId, device)
    },
    disconnect: async deviceId => void linked.delete(deviceId),
    onLinkLost: lost.add,
    requestMtu: async () => {},
    services: async deviceId => [linkedDevice(deviceId).service ?? SERVICE],
    characteristics: async () => [
      { uuid: 'fff1', properties: { notify: true } },
      { uuid: 'fff2', properties: { write: true, writeNoResponse: true } },
    ],
    startNotifications: async ({ deviceId }) => void linkedDevice(deviceId),
    onValue: values.add,
    async write({ deviceId }, frame) {
      const device = linkedDevice(deviceId)
      phone.received.push(frame)
      if (frame[0] !== FAREWELL) setTimeout(answer, ANSWERS_AFTER, device, frame, 1)
    },
  }

  const radio: Radio = {
    platformType,
    central,
    peripheral: {
      open,
      addService: async () => {},
      async advertise(advertisement) {
        if (!phone.canAdvertise) throw new BleError(BleCode.unknown)
        phone.advertised.push(advertisement)
      },
      close: async () => {},
    },
    switches: async () => ({
      platformType: platformType === 'android' || platformType === 'ios' ? platformType : '',
      bluetoothEnabled: isOn,
      locationEnabled: platformType !== 'android' || phone.locationEnabled,
      wifiEnabled: phone.wifiEnabled,
    }),
    listWifi: async () => (phone.wifiEnabled ? [...phone.networks] : []),
  }
  return { radio, phone }
}

declare global {
  interface Window {
    /** What is set here before the first use of Bluetooth is taken over. */
    simulatedPhone?: Partial<SimulatedPhone>
  }
}

export function createBrowserRadio(): Radio {
  const ask = (path: string, body: object = {}) =>
    fetch(`${buildSettings.gatewayBaseUrl}/isc/simulated/${path}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
    })
  const { radio, phone } = createSimulatedRadio({
    platformType: /iPhone/.test(navigator.userAgent) ? 'ios' : 'android',
    nearby: () =>
      ask('nearby')
        .then(response => response.json() as Promise<SimulatedDevice[]>)
        .catch(() => []),
    tellCloud: answer => void ask('report', { answer: [...answer] }).catch(() => {}),
  })
  window.simulatedPhone = Object.assign(phone, window.simulatedPhone)
  return radio
}
