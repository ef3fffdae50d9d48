/** The codes by which a failed Bluetooth call is told apart. */
export const BleCode = {
  ownLimit: -1,
  notOpened: 10000,
  switchedOff: 10001,
  connectFailed: 10003,
  linkLost: 10006,
  unsupported: 10007,
  unknown: 10008,
  alreadyConnected: 10010,
  timedOut: 10012,
} as const

/** Unlike other phone services, Bluetooth calls throw: their callers go through many steps and act on the code. */
export class BleError extends Error {
  constructor(
    readonly code: number,
    message = `Bluetooth failed with ${code}`,
  ) {
    super(message)
  }
}

/** Stops listening. */
export type Off = () => void

export interface FoundDevice {
  /** On Android the MAC address; elsewhere an id that the phone has made up. */
  deviceId: string
  name?: string
  localName?: string
  advertisData?: Uint8Array
  manufacturerData?: Uint8Array
  serviceData?: Record<string, Uint8Array>
}

export interface Characteristic {
  uuid: string
  /** Flags by their names, or the bit field of the Bluetooth standard. */
  properties?: number | object
}

export interface CharacteristicAddress {
  deviceId: string
  service: string
  characteristic: string
}

export type WriteType = 'write' | 'writeNoResponse'

/** The phone as the side that looks for devices and connects to them. */
export interface BleCentral {
  /** Asks for the permissions first, where the phone wants that. */
  open(): Promise<void>
  close(): Promise<void>
  /** Fails with `notOpened` before `open`. */
  state(): Promise<{ available: boolean }>
  onState(listener: (state: { available: boolean }) => void): Off
  /** Always at high power. */
  startScan(options: { services?: readonly string[]; allowDuplicates: boolean }): Promise<void>
  stopScan(): Promise<void>
  onFound(listener: (devices: FoundDevice[]) => void): Off
  connect(deviceId: string, timeout: number): Promise<void>
  disconnect(deviceId: string): Promise<void>
  /** Hears the id of a device whose link went down by itself. */
  onLinkLost(listener: (deviceId: string) => void): Off
  requestMtu?(deviceId: string, mtu: number): Promise<unknown>
  services(deviceId: string): Promise<string[]>
  characteristics(deviceId: string, service: string): Promise<Characteristic[]>
  startNotifications(address: CharacteristicAddress): Promise<void>
  onValue(listener: (report: { deviceId: string; value: Uint8Array }) => void): Off
  /** Without a type the phone chooses. */
  write(address: CharacteristicAddress, value: Uint8Array, type?: WriteType): Promise<void>
}

export type Advertisement = { manufacturerId: number; data: Uint8Array } | { serviceUuid: string }

/** The phone as a device that others hear. */
export interface BlePeripheral {
  open(): Promise<void>
  /** Its one characteristic can be read, written and notified, and holds a zero byte. */
  addService(service: string, characteristic: string): Promise<void>
  /** At high power, and not connectable. */
  advertise(advertisement: Advertisement): Promise<void>
  /** Also ends the advertising. */
  close(): Promise<void>
}

export type PlatformType = 'android' | 'ios' | 'harmony' | 'web'

export interface SwitchState {
  platformType: 'android' | 'ios' | ''
  bluetoothEnabled: boolean
  /** False only on Android, where a scan needs the location service. */
  locationEnabled: boolean
  wifiEnabled: boolean
}

export interface Radio {
  platformType: PlatformType
  central: BleCentral
  /** Missing where the phone can't advertise. */
  peripheral?: BlePeripheral
  /** Read anew at every call. */
  switches(): Promise<SwitchState>
  /** The names of the networks nearby; an iPhone tells only the one that it is in. */
  listWifi(): Promise<string[]>
}

/** Listeners of one kind of report. */
export function createListeners<Report>() {
  const all = new Set<(report: Report) => void>()
  return {
    add(listener: (report: Report) => void): Off {
      all.add(listener)
      return () => void all.delete(listener)
    },
    tell(report: Report): void {
      for (const listener of [...all]) listener(report)
    },
  }
}
