import { toast } from '@/core/feedback'
import { BleCode } from '@/platform/radio'
import { hexToBuffer } from './bytes'
import { hasCode, isUnsupported } from './errors'
import { BleLink } from './link'
import { createTimer, ignoring } from './timing'
import { writeBytes } from './writing'

interface Frame {
  hex: string
  onError?: () => void
}

export const IDLE_TIME = 15_000
const REPEAT_TIME = 800
const RECOVERY_PAUSE = 8000

/** Moves frames to and from one lock or meter as hex text. It knows nothing of their meaning and never logs them. */
export class BleTransport extends BleLink {
  /** Frames in their order; the first waits for the link or is on the air. */
  private frames: Frame[] = []
  private isWriting = false
  /** Devices repeat old answers to a new link, so only those after a write count. */
  private hasWritten = false
  private lastAnswer = { hex: '', time: 0 }
  private lastRecovery = -Infinity
  protected readonly idleTimer = createTimer()

  protected linkReady(): void {
    if (this.options.immediate && !this.frames.length) this.idleTimer.start(IDLE_TIME, () => this.disconnect())
    this.emit({ name: 'subscription_successful' })
    this.writeWaiting()
  }

  /** The frame for which the link was made. */
  protected writeWaiting(): void {
    void this.writeNext()
  }

  protected hear(hex: string): void {
    const time = Date.now()
    const isRepeat = hex === this.lastAnswer.hex && time - this.lastAnswer.time < REPEAT_TIME
    if (!hex || !this.hasWritten || isRepeat) return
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

    if (await this.adapter.isSwitchedOff()) {
      toast('请打开手机蓝牙')
      return onError?.()
    }
    if (this.isSubscribed && this.adapter.isReady) return this.writeNext()
    if (!(await this.adapter.ensureReady())) return onError?.()
    if (!this.frames.includes(frame)) return
    if (this.isSubscribed) return this.writeNext()
    await this.reConnect()
  }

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
    return this.relink()
  }

  protected override giveUp(): void {
    super.giveUp()
    this.isWriting = this.hasWritten = false
    this.idleTimer.cancel()
  }

  protected override linkLost(): void {
    // The device may have got the frame that was on the air: it is never sent a second time.
    if (this.isWriting) this.frames.shift()
    super.linkLost()
  }

  override disconnect(): void {
    const { channel, deviceId } = this
    const { farewell } = this.options
    if (channel && this.isSubscribed && farewell) {
      const address = { deviceId, service: channel.service, characteristic: channel.write }
      void ignoring(this.radio.central.write(address, hexToBuffer(farewell), channel.writeType))
    }
    super.disconnect()
  }
}
