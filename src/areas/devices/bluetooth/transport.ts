import { toast } from '@/core/feedback'
import { openAppSettings } from '@/platform/app'
import { BleCode, BleError, radio as phoneRadio, type FoundDevice, type Off, type Radio } from '@/platform/radio'
import { hexToBuffer, toHexText } from './bytes'
import { discoverChannel, type Channel } from './channel'
import { bleDeviceCache } from './deviceCache'
import { hasCode, isAdapterError, isStaleLinkError, isUnsupported } from './errors'
import { isTarget, type Target } from './recognition'
import { createTimer, delay, ignoring, withTimeout } from './timing'
import { writeBytes } from './writing'

export interface TransportOptions {
  /** The name that the device advertises. Without it a scan reports every device that it sees. */
  sn?: string
  /** The device's MAC address with colons, which is also its id on Android. */
  deviceId?: string
  /** Of a device with several services, the one to use. */
  fixedServiceId?: string
  /** Scans only for devices with these services. */
  services?: readonly string[]
  /** Scans at once, and closes a link on which nothing is written. */
  immediate?: boolean
  /** Says goodbye to the device before the link closes. */
  disconnectSendCmd?: boolean
  /** Scans again when the device refuses the connection. */
  powerRefresh?: boolean
  radio?: Radio
}

export type TransportEvent =
  | { name: 'subscribe_change'; hex: string }
  | { name: 'find_bles'; device: FoundDevice }
  | { name: 'subscription_successful' | 'write_successful' | 'disconnect' | 'connect_error' | 'not_author' }

/** A link goes through these from left to right, and from each of them back to idle. */
export type LinkPhase = 'idle' | 'scanning' | 'connecting' | 'connected' | 'subscribed'

interface Frame {
  hex: string
  onError?: () => void
}

export const DISCONNECT_FRAME = 'AA010827000084CC'
export const IDLE_TIME = 15_000
const CONNECT_TIME = 15_000
const CONNECT_GUARD = 16_000
const STEP_TIME = 8000
const REPEAT_TIME = 800
const RECOVERY_PAUSE = 8000

/** Only one transport hears its device: the one that was used last. */
let active: BleTransport | undefined

/** The link to one lock or meter. It moves frames as hex text, knows nothing of their meaning and never logs them. */
export class BleTransport {
  phase: LinkPhase = 'idle'
  /** Grows whenever the link is given up; a step that was waiting then finds that it is no longer wanted. */
  private attempt = 0

  private readonly radio: Radio
  private target: Target
  private deviceId: string
  private fixedServiceId: string | undefined
  private channel: Channel | undefined
  /** Connected, but its notifications were refused or not confirmed in time. */
  private isDeaf = false
  private listener: ((event: TransportEvent) => void) | undefined

  private isAdapterReady = false
  /** Bluetooth was found off; the adapter must be reset before it is used again. */
  private wasOff = false
  private adapterCheck: Promise<boolean> | undefined
  private isStartingScan = false
  /** The known id isn't trusted: the next connection looks for the device first. */
  private needRescan = false
  /** Grows when the owner closes the link, so that a scan or connection that is just starting gives up. */
  private closings = 0

  /** Frames in their order; the first waits for the link or is on the air. */
  private frames: Frame[] = []
  private isWriting = false
  /** Devices repeat old answers to a new link, so only those after a write count. */
  private hasWritten = false
  private lastAnswer = { hex: '', time: 0 }
  private lastRecovery = -Infinity

  private readonly watching: { adapter?: Off; found?: Off; link?: Off; values?: Off } = {}
  private readonly connectGuard = createTimer()
  protected readonly idleTimer = createTimer()

  constructor(private readonly options: TransportOptions = {}) {
    this.radio = options.radio ?? phoneRadio
    this.deviceId = options.deviceId ?? ''
    this.target = { sn: options.sn ?? '', mac: this.deviceId }
    this.fixedServiceId = options.fixedServiceId
    this.activate()
    this.watchAdapter()
    if (options.immediate) void this.startScan()
  }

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

  private activate(): void {
    // eslint-disable-next-line @typescript-eslint/no-this-alias
    active = this
  }

  private watch(what: keyof typeof this.watching, off?: Off): void {
    this.watching[what]?.()
    this.watching[what] = off
  }

  /** Back to idle, without a word to the phone. */
  private giveUp(): void {
    this.phase = 'idle'
    this.attempt++
    this.isWriting = this.isDeaf = false
    this.connectGuard.cancel()
    this.idleTimer.cancel()
    for (const what of ['found', 'link', 'values'] as const) this.watch(what)
  }

  // The adapter

  private watchAdapter(): void {
    this.watching.adapter ??= this.radio.central.onState(({ available }) => {
      if (available) return
      this.markUnavailable()
      this.emit({ name: 'disconnect' })
    })
  }

  private markUnavailable(): void {
    this.giveUp()
    this.dropFrames()
    this.needRescan = this.wasOff = true
    this.isAdapterReady = false
  }

  private async isSwitchedOff(): Promise<boolean> {
    const isOff = !(await this.radio.switches()).bluetoothEnabled
    if (isOff) this.markUnavailable()
    return isOff
  }

  /** Makes the adapter usable; all who ask meanwhile share one check. */
  ensureAdapterReady(): Promise<boolean> {
    return (this.adapterCheck ??= this.checkAdapter().finally(() => (this.adapterCheck = undefined)))
  }

  private async checkAdapter(): Promise<boolean> {
    this.watchAdapter()
    if (await this.isSwitchedOff()) return false
    const { wasOff } = this
    this.wasOff = false
    if (!wasOff) {
      const state = await withTimeout(this.radio.central.state(), 2000, 'state').catch(() => undefined)
      if (state?.available) return (this.isAdapterReady = true)
    }
    this.giveUp()
    this.needRescan = true
    return wasOff ? this.resetAdapter() : this.openAdapter()
  }

  private async openAdapter(): Promise<boolean> {
    this.isAdapterReady = false
    try {
      await withTimeout(this.radio.central.open(), STEP_TIME, 'open')
      this.watchAdapter()
      this.isAdapterReady = true
    } catch (error) {
      if (hasCode(error, BleCode.ownLimit)) return false
      this.emit({ name: 'not_author' })
      this.closeBluetooth()
    }
    return this.isAdapterReady
  }

  private async resetAdapter(): Promise<boolean> {
    await ignoring(withTimeout(this.radio.central.close(), 1500))
    await delay(200)
    return this.openAdapter()
  }

  /** For after the user was asked to allow Bluetooth: tells them, or leads to the settings, when it still can't be used. */
  async getBluetoothAdapterState(): Promise<boolean> {
    try {
      if ((await this.radio.central.state()).available) return true
      toast('您的设备无法开启蓝牙连接')
    } catch (error) {
      if (!hasCode(error, BleCode.notOpened)) return false
      void openAppSettings()
    }
    this.closeBluetooth()
    return false
  }

  // Finding the device

  async startScan(): Promise<void> {
    if (this.phase !== 'idle' || this.isStartingScan) return
    const { closings } = this
    this.isStartingScan = true
    const isReady = await this.ensureAdapterReady()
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

  /** These phones make up an id for each device instead of telling its address. */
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
    const isReady = await this.ensureAdapterReady()
    if (!isReady) return this.emit({ name: 'connect_error' })
    if (this.phase !== 'idle' || closings !== this.closings) return
    if (this.needRescan || !this.deviceId) return this.scan()

    const attempt = this.beginConnecting()
    this.connectGuard.start(CONNECT_GUARD, () => {
      this.markUnavailable()
      this.emit({ name: 'connect_error' })
    })
    try {
      await this.createLink().catch((error: unknown) => {
        if (!isStaleLinkError(error) || attempt !== this.attempt) throw error
        this.connectGuard.cancel()
        return this.rebuildLink()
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

  private createLink(): Promise<void> {
    return withTimeout(this.radio.central.connect(this.deviceId, CONNECT_TIME), CONNECT_GUARD, 'connect')
  }

  /** Closes a link that the phone still holds and makes a new one; if that isn't enough, with a new adapter. */
  private async rebuildLink(): Promise<void> {
    await ignoring(this.radio.central.disconnect(this.deviceId))
    await delay(400)
    try {
      await this.createLink()
    } catch (error) {
      if (!isStaleLinkError(error)) throw error
      if (!(await this.resetAdapter())) throw new BleError(BleCode.switchedOff)
      await delay(200)
      await this.createLink()
    }
  }

  private connectFailed(error: unknown): void {
    this.giveUp()
    if (isAdapterError(error)) this.markUnavailable()
    if (this.hidesAddresses) {
      bleDeviceCache.removeDevice(this.target.sn)
      this.deviceId = ''
    }
    this.emit({ name: 'connect_error' })
    if (this.options.powerRefresh && hasCode(error, BleCode.connectFailed)) void this.startScan()
  }

  /** From a bare link to one that can be written to and heard. Phones need the pauses between the steps. */
  private async prepareLink(attempt: number): Promise<void> {
    const { central, platformType } = this.radio
    const { deviceId } = this
    const isWanted = () => attempt === this.attempt
    if (!isWanted()) return void (this.phase === 'idle' && ignoring(central.disconnect(deviceId)))

    this.connectGuard.cancel()
    this.phase = 'connected'
    this.watch(
      'link',
      central.onLinkLost(lostId => lostId === deviceId && this.linkLost()),
    )
    await delay(platformType === 'ios' ? 800 : 500)
    if (platformType === 'harmony') await ignoring(central.requestMtu?.(deviceId, 512))
    if (platformType === 'android') {
      await ignoring(withTimeout(ignoring(central.requestMtu?.(deviceId, 247)), 3000))
      await delay(200)
    }
    if (!isWanted()) return

    const channel = await discoverChannel(central, deviceId, this.fixedServiceId).catch(() => undefined)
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
    this.hasWritten = false
    this.activate()
    this.watch(
      'values',
      central.onValue(report => report.deviceId === deviceId && this.hear(toHexText(report.value))),
    )
    if (platformType === 'android') await delay(300)
    if (!isWanted()) return
    this.phase = 'subscribed'
    if (this.options.immediate && !this.frames.length) this.idleTimer.start(IDLE_TIME, () => this.disconnect())
    this.emit({ name: 'subscription_successful' })
    void this.writeNext()
  }

  private linkLost(): void {
    // The device may have got the frame that was on the air: it is never sent a second time.
    if (this.isWriting) this.frames.shift()
    this.giveUp()
    this.emit({ name: 'disconnect' })
    void this.isSwitchedOff()
  }

  // Frames

  private hear(hex: string): void {
    const time = Date.now()
    const isRepeat = hex === this.lastAnswer.hex && time - this.lastAnswer.time < REPEAT_TIME
    if ((active && active !== this) || !hex || !this.hasWritten || isRepeat) return
    this.lastAnswer = { hex, time }
    this.emit({ name: 'subscribe_change', hex })
  }

  /** Writes the frame after those before it, and connects first where the link is down. */
  async write(hex: string, onError?: () => void): Promise<void> {
    const frame = { hex, onError }
    this.idleTimer.cancel()
    this.activate()
    // Without a link only the latest frame waits.
    this.frames = this.isSubscribed ? [...this.frames, frame] : [frame]

    if (await this.isSwitchedOff()) {
      toast('请打开手机蓝牙')
      return onError?.()
    }
    if (this.isSubscribed && this.isAdapterReady) return this.writeNext()
    if (!(await this.ensureAdapterReady())) return onError?.()
    if (!this.frames.includes(frame)) return
    if (this.isSubscribed) return this.writeNext()
    await this.reConnect()
  }

  /** Forgets the frames that haven't gone out. */
  protected dropFrames(): void {
    this.frames = []
  }

  private async writeNext(): Promise<void> {
    const [frame] = this.frames
    const { attempt, channel } = this
    if (!frame || !channel || this.isWriting || !this.isSubscribed) return
    this.isWriting = this.hasWritten = true
    let failure: { error: unknown } | undefined
    try {
      if (frame.hex.length % 2) throw new Error('A frame has whole bytes')
      await writeBytes(this.radio, this.deviceId, channel, hexToBuffer(frame.hex))
    } catch (error) {
      failure = { error }
    }
    if (attempt !== this.attempt) return
    this.isWriting = false
    if (failure && isUnsupported(failure.error) && (await this.recover())) return

    this.frames = this.frames.filter(other => other !== frame)
    if (failure && hasCode(failure.error, BleCode.linkLost)) this.giveUp()
    if (failure) frame.onError?.()
    else this.emit({ name: 'write_successful' })
    if (this.frames.length) await (this.isSubscribed ? this.writeNext() : this.reConnect())
  }

  /** A link that takes no kind of write is made anew, though not again and again. The frame goes out on the new one. */
  private async recover(): Promise<boolean> {
    if (Date.now() - this.lastRecovery <= RECOVERY_PAUSE) return false
    this.lastRecovery = Date.now()
    const attempt = this.beginConnecting()
    try {
      await this.rebuildLink()
    } catch {
      if (attempt === this.attempt) this.giveUp()
      return false
    }
    await this.prepareLink(attempt)
    return true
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
    const { central } = this.radio
    const { channel, deviceId, phase } = this
    if (channel && this.isSubscribed && this.options.disconnectSendCmd !== false) {
      const address = { deviceId, service: channel.service, characteristic: channel.write }
      void ignoring(central.write(address, hexToBuffer(DISCONNECT_FRAME), channel.writeType))
    }
    this.closings++
    this.stopScan()
    this.giveUp()
    this.dropFrames()
    if (phase !== 'idle' && phase !== 'scanning') void ignoring(central.disconnect(deviceId))
  }

  /** Ends everything, the adapter too. The next scan or write begins anew. */
  closeBluetooth(): void {
    this.disconnect()
    this.watch('adapter')
    this.needRescan = true
    this.isAdapterReady = false
    // The adapter is the whole app's: another transport that has been used since keeps it.
    if (active && active !== this) return
    active = undefined
    void ignoring(this.radio.central.close())
  }
}
