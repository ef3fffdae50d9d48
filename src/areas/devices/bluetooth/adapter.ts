import { BleCode, type Off, type Radio } from '@/platform/radio'
import { hasCode } from './errors'
import { delay, ignoring, STEP_TIME, withTimeout } from './timing'

/** What the adapter tells the link that uses it. */
interface AdapterOwner {
  /** Bluetooth can't be used: what was under way or waiting is lost. */
  unavailable(): void
  /** The phone reported that it was switched off. */
  switchedOff(): void
  /** The adapter is opened anew, which no link outlasts. */
  reopening(): void
  /** The app isn't allowed to use Bluetooth. */
  refused(): void
}

/** The phone's Bluetooth adapter, as one link knows it. */
export class BleAdapter {
  isReady = false
  /** Bluetooth was found off; the adapter must be reset before it is used again. */
  private wasOff = false
  private checking: Promise<boolean> | undefined
  private stopWatching: Off | undefined

  constructor(
    private readonly radio: Radio,
    private readonly owner: AdapterOwner,
  ) {
    this.watch()
  }

  private watch(): void {
    this.stopWatching ??= this.radio.central.onState(({ available }) => {
      if (available) return
      this.markUnavailable()
      this.owner.switchedOff()
    })
  }

  markUnavailable(): void {
    this.wasOff = true
    this.isReady = false
    this.owner.unavailable()
  }

  async isSwitchedOff(): Promise<boolean> {
    const isOff = !(await this.radio.switches()).bluetoothEnabled
    if (isOff) this.markUnavailable()
    return isOff
  }

  /** Makes the adapter usable; all who ask meanwhile share one check. */
  ensureReady(): Promise<boolean> {
    return (this.checking ??= this.check().finally(() => (this.checking = undefined)))
  }

  private async check(): Promise<boolean> {
    this.watch()
    if (await this.isSwitchedOff()) return false
    const { wasOff } = this
    this.wasOff = false
    if (!wasOff) {
      const state = await withTimeout(this.radio.central.state(), 2000, 'state').catch(() => undefined)
      if (state?.available) return (this.isReady = true)
    }
    this.owner.reopening()
    return wasOff ? this.reset() : this.open()
  }

  private async open(): Promise<boolean> {
    this.isReady = false
    try {
      await withTimeout(this.radio.central.open(), STEP_TIME, 'open')
      this.watch()
      this.isReady = true
    } catch (error) {
      if (!hasCode(error, BleCode.ownLimit)) this.owner.refused()
    }
    return this.isReady
  }

  async reset(): Promise<boolean> {
    await ignoring(withTimeout(this.radio.central.close(), 1500))
    await delay(200)
    return this.open()
  }

  /** Stops hearing of the adapter, until it is next made ready. */
  release(): void {
    this.stopWatching?.()
    this.stopWatching = undefined
    this.isReady = false
  }
}
