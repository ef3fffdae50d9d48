import { toast } from '@/core/feedback'
import { visitAppSettings } from '@/platform/app'
import { BleCode, radio as phoneRadio, type FoundDevice, type Off, type Radio } from '@/platform/radio'
import { BleAdapter } from './adapter'
import { toHexText } from './bytes'
import { discoverChannel, openChannel, type Channel } from './channel'
import { CONNECT_GUARD, createLink, rebuildLink, settleLink } from './connecting'
import { bleDeviceCache } from './deviceCache'
import { hasCode, isAdapterError, isStaleLinkError } from './errors'
import { isTarget, type Target } from './recognition'
import { createTimer, delay, ignoring, STEP_TIME, withTimeout } from './timing'

export interface TransportOptions {
  /** The name that the device advertises. Without it a scan reports every device that it sees. */
  sn?: string
  /** The device's MAC address with colons, which is also its id on Android. */
  deviceId?: string
  /** Of a device with several services, the one to use. */
  fixedServiceId?: string
  /** Where the device is written to and heard, when that is known. */
  channel?: Pick<Channel, 'service' | 'notify' | 'write'>
  /** Scans only for devices with these services. */
  services?: readonly string[]
  /** Scans at once, and closes a link on which nothing is written. */
  immediate?: boolean
  /** The frame that tells the device that the link will close. */
  farewell?: string
  /** Scans again when the device refuses the connection. */
  powerRefresh?: boolean
  radio?: Radio
}

export type TransportEvent =
  | { name: 'subscribe_change'; hex: string }
  | { name: 'find_bles'; device: FoundDevice }
  | { name: 'subscription_successful' | 'write_successful' | 'disconnect' | 'connect_error' | 'not_author' }

/** A link goes through these from left to right, and from each of them back to idle. */
type LinkPhase = 'idle' | 'scanning' | 'connecting' | 'connected' | 'subscribed'

/** Only one link hears its device: the one that was used last. */
let active: BleLink | undefined

/** Finds one lock or meter, connects to it and listens. What is said over the link is `BleTransport`'s affair. */
export abstract class BleLink {
  phase: LinkPhase = 'idle'
  /** Grows whenever the link is given up; a step that was waiting then finds that it is no longer wanted. */
  protected attempt = 0

  protected readonly radio: Radio
  protected readonly adapter: BleAdapter
  protected deviceId: string
  protected channel: Channel | undefined
  private target: Target
  private fixedServiceId: string | undefined
  /** Connected, but its notifications were refused or not confirmed in time. */
  private isDeaf = false
  private listener: ((event: TransportEvent) => void) | undefined

  private isStartingScan = false
  /** The known id isn't trusted: the next connection looks for the device first. */
  private needRescan = false
  /** Grows when the owner closes the link, so that a scan or connection that is just starting gives up. */
  private closings = 0

  private readonly watching: { found?: Off; link?: Off; values?: Off } = {}
  private readonly connectGuard = createTimer()

  constructor(protected readonly options: TransportOptions = {}) {
    this.radio = options.radio ?? phoneRadio
    this.target = { sn: options.sn ?? '', mac: options.deviceId ?? '' }
    this.deviceId = this.hidesAddresses ? '' : this.target.mac
    this.fixedServiceId = options.fixedServiceId
    this.activate()
    this.adapter = new BleAdapter(this.radio, {
      unavailable: () => {
        this.startAnew()
        this.dropFrames()
      },
      switchedOff: () => this.emit({ name: 'disconnect' }),
      reopening: () => this.startAnew(),
      refused: () => {
        this.emit({ name: 'not_author' })
        this.closeBluetooth()
      },
    })
    if (options.immediate) void this.startScan()
  }

  /** The link can be written to and heard. */
  protected abstract linkReady(): void
  protected abstract hear(hex: string): void
  /** Forgets the frames that haven't gone out. */
  protected abstract dropFrames(): void

  get isConnected(): boolean {
    return this.phase === 'connected' || this.phase === 'subscribed'
  }

  get isSubscribed(): boolean {
    return this.phase === 'subscribed'
  }

  /** Replaces the listener before it. */
  addReceiveListener(listener: (event: TransportEvent) => void): void {
    this.listener = listener
    this.activate()
  }

  /** Makes a device that a scan has reported the one to connect to. */
  aimAt({ deviceId, localName = '' }: FoundDevice, fixedServiceId = this.fixedServiceId): void {
    this.stopScan()
    this.deviceId = deviceId
    this.target = { sn: localName, mac: deviceId }
    this.fixedServiceId = fixedServiceId
  }

  protected emit(event: TransportEvent): void {
    this.listener?.(event)
  }

  protected activate(): void {
    // eslint-disable-next-line @typescript-eslint/no-this-alias
    active = this
  }

  private watch(what: keyof typeof this.watching, off?: Off): void {
    this.watching[what]?.()
    this.watching[what] = off
  }

  /** Back to idle, without a word to the phone. */
  protected giveUp(): void {
    this.phase = 'idle'
    this.attempt++
    this.isDeaf = false
    this.connectGuard.cancel()
    for (const what of ['found', 'link', 'values'] as const) this.watch(what)
  }

  private startAnew(): void {
    this.giveUp()
    this.needRescan = true
  }

  /** For after the user was asked to allow Bluetooth: tells them, or leads to the settings, when it still can't be used. */
  async getBluetoothAdapterState(): Promise<boolean> {
    try {
      if ((await this.radio.central.state()).available) return true
      toast('您的设备无法开启蓝牙连接')
    } catch (error) {
      if (!hasCode(error, BleCode.notOpened)) return false
      void visitAppSettings()
    }
    this.closeBluetooth()
    return false
  }

  // Finding the device

  async startScan(): Promise<void> {
    if (this.phase !== 'idle' || this.isStartingScan) return
    const { closings } = this
    this.isStartingScan = true
    const isReady = await this.adapter.ensureReady()
    this.isStartingScan = false
    if (isReady && this.phase === 'idle' && closings === this.closings) await this.scan()
  }

  private async scan(): Promise<void> {
    const { central, platformType } = this.radio
    this.needRescan = false
    this.activate()
    this.phase = 'scanning'
    this.watch(
      'found',
      central.onFound(devices => this.examine(devices)),
    )
    await ignoring(central.stopScan())
    if (this.phase !== 'scanning') return
    const services = platformType === 'harmony' ? undefined : this.options.services
    await central.startScan({ services, allowDuplicates: true }).catch(() => this.stopScan())
  }

  stopScan(): void {
    if (this.phase !== 'scanning') return
    this.phase = 'idle'
    this.watch('found')
    void ignoring(this.radio.central.stopScan())
  }

  /** These phones make up an id for each device instead of telling its address, and connect only to one they have found. */
  private get hidesAddresses(): boolean {
    return this.radio.platformType === 'ios' || this.radio.platformType === 'harmony'
  }

  private examine(devices: FoundDevice[]): void {
    for (const device of devices) {
      if (this.phase !== 'scanning') return
      if (isTarget(device, this.target)) {
        this.deviceId = device.deviceId
        if (this.hidesAddresses) bleDeviceCache.addOrUpdateDevice(this.target.sn, device.deviceId)
        this.stopScan()
        void this.connect()
      } else if (!this.target.sn) this.emit({ name: 'find_bles', device })
    }
  }

  // Connecting

  /** Connects, after a scan where one is needed. What comes of it is told by events. */
  async connect(): Promise<void> {
    if (this.phase !== 'idle' || this.isStartingScan) return
    const { closings } = this
    const isReady = await this.adapter.ensureReady()
    if (!isReady) return this.emit({ name: 'connect_error' })
    if (this.phase !== 'idle' || closings !== this.closings) return
    if (this.needRescan || !this.deviceId) return this.scan()

    const attempt = this.beginConnecting()
    this.connectGuard.start(CONNECT_GUARD, () => {
      this.adapter.markUnavailable()
      this.emit({ name: 'connect_error' })
    })
    try {
      await createLink(this.radio, this.deviceId).catch((error: unknown) => {
        if (!isStaleLinkError(error) || attempt !== this.attempt) throw error
        this.connectGuard.cancel()
        return rebuildLink(this.radio, this.adapter, this.deviceId)
      })
    } catch (error) {
      if (attempt === this.attempt) this.connectFailed(error)
      return
    }
    await this.prepareLink(attempt)
  }

  private beginConnecting(): number {
    this.giveUp()
    this.phase = 'connecting'
    return this.attempt
  }

  /** Makes the link anew. False when the device can't be reached again. */
  protected async relink(): Promise<boolean> {
    const attempt = this.beginConnecting()
    try {
      await rebuildLink(this.radio, this.adapter, this.deviceId)
    } catch {
      if (attempt === this.attempt) this.giveUp()
      return false
    }
    await this.prepareLink(attempt)
    return true
  }

  private connectFailed(error: unknown): void {
    this.giveUp()
    if (isAdapterError(error)) this.adapter.markUnavailable()
    if (this.hidesAddresses) {
      bleDeviceCache.removeDevice(this.target.sn)
      this.deviceId = ''
    }
    this.emit({ name: 'connect_error' })
    if (this.options.powerRefresh && hasCode(error, BleCode.connectFailed)) void this.startScan()
  }

  /** From a bare link to one that can be written to and heard. */
  private async prepareLink(attempt: number): Promise<void> {
    const { central } = this.radio
    const { deviceId } = this
    const isWanted = () => attempt === this.attempt
    if (!isWanted()) return void (this.phase === 'idle' && ignoring(central.disconnect(deviceId)))

    this.connectGuard.cancel()
    this.phase = 'connected'
    this.watch(
      'link',
      central.onLinkLost(lostId => lostId === deviceId && this.linkLost()),
    )
    await settleLink(this.radio, deviceId)
    if (!isWanted()) return

    const known = this.options.channel
    const opening = known
      ? openChannel(central, deviceId, known)
      : discoverChannel(central, deviceId, this.fixedServiceId)
    const channel = await opening.catch(() => undefined)
    if (!isWanted()) return
    if (!channel) {
      this.disconnect()
      this.needRescan = true
      return this.emit({ name: 'connect_error' })
    }
    this.channel = channel
    await this.subscribe(channel, isWanted)
  }

  /** A refusal raises no event, and a late confirmation still counts: the owner's own time limit decides. */
  private async subscribe({ service, notify }: Channel, isWanted: () => boolean): Promise<void> {
    const { central, platformType } = this.radio
    const { deviceId } = this
    const enabling = central.startNotifications({ deviceId, service, characteristic: notify })
    withTimeout(enabling, STEP_TIME).catch(() => (this.isDeaf ||= isWanted()))
    try {
      await enabling
    } catch {
      return
    }
    if (!isWanted()) return
    this.isDeaf = false
    this.activate()
    this.watch(
      'values',
      central.onValue(report => {
        if (report.deviceId === deviceId && (active ?? this) === this) this.hear(toHexText(report.value))
      }),
    )
    if (platformType === 'android') await delay(300)
    if (!isWanted()) return
    this.phase = 'subscribed'
    this.linkReady()
  }

  protected linkLost(): void {
    this.giveUp()
    this.emit({ name: 'disconnect' })
    void this.adapter.isSwitchedOff()
  }

  // Ending

  /** Keeps a link that is on its way, and makes one anew that never got ready to be heard. */
  async reConnect(): Promise<void> {
    if (this.isDeaf) {
      this.giveUp()
      await ignoring(this.radio.central.disconnect(this.deviceId))
    }
    await this.connect()
  }

  /** Closes the link and forgets what hasn't gone out; it doesn't wait for the phone. */
  disconnect(): void {
    const { deviceId, phase } = this
    this.closings++
    this.stopScan()
    this.giveUp()
    this.dropFrames()
    if (phase !== 'idle' && phase !== 'scanning') void ignoring(this.radio.central.disconnect(deviceId))
  }

  /** Ends everything, the adapter too. The next scan or write begins anew. */
  closeBluetooth(): void {
    this.disconnect()
    this.adapter.release()
    this.needRescan = true
    // The adapter is the whole app's: another link that has been used since keeps it.
    if (active && active !== this) return
    active = undefined
    void ignoring(this.radio.central.close())
  }
}
