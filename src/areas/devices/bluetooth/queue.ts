import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { isOk, type Envelope } from '@/core/request/types'
import type { CommandExtra, GeneratedCommand, RelayReply } from '../api/commands'
import { createTimer, delay } from './timing'
import type { TransportEvent, TransportOptions } from './link'
import { BleTransport, IDLE_TIME } from './transport'

export interface CommandTask<Scene extends string> {
  sceneKey: Scene
  /** Refused while another command is in progress. */
  exclusive?: boolean
  /** In seconds from its start, 30 unless given; 0 is no limit. */
  timeOut?: number
  /** Goes to the back end as it is. */
  extraParam?: object
}

/** `extra` is what the back end told when it made the command, and at its end. */
export type TaskOutcome = { ok: true; extra: CommandExtra } | { ok: false }

/** How the commands of one kind of device are made and followed by the back end. */
export interface Relay<Scene extends string> {
  generate(task: CommandTask<Scene>): Promise<Envelope<GeneratedCommand>>
  /** Hands an answer of the device over. Undefined: nothing came of it, and the command is left to its time limit. */
  respond(hex: string): Promise<Envelope<RelayReply | undefined> | undefined>
  /** The number of the scene that goes on after its first result, until the device has joined the network. */
  wifiScene?: number
  /** Scenes that are done when there is nothing to transfer. */
  doneWithoutFrame?: readonly Scene[]
  /** Answers are handed over also while no command runs. */
  respondsAlways?: boolean
}

interface Queued<Scene extends string> extends CommandTask<Scene> {
  isStarted: boolean
  traceId: string
  extra: CommandExtra
  outcome: Promise<TaskOutcome>
  end(outcome: TaskOutcome): void
}

/** Said instead of a command that is refused for another one. */
export const BUSY = '连接设备中，请稍后重试'

/** Devices need a moment between being connected, or their last answer, and a new command. */
const WRITE_DELAY = 300

/** Carries commands between the back end and a device, one at a time. Each is made once, sent once and ends once. */
export class CommandQueue<Scene extends string> extends BleTransport {
  private tasks: Queued<Scene>[] = []
  private readonly timeLimit = createTimer()
  /** Grows when frames are dropped, so that those that are still being held back stay back. */
  private drops = 0

  constructor(
    private readonly relay: Relay<Scene>,
    options: TransportOptions = {},
  ) {
    super(options)
  }

  /** A command is in progress. */
  get isBusy(): boolean {
    return this.tasks.some(({ traceId }) => traceId)
  }

  /** Adds a task. One whose scene is queued already isn't run again: it ends as that one does. */
  run(task: CommandTask<Scene>): Promise<TaskOutcome> {
    if (task.exclusive && this.isBusy) {
      toast(BUSY)
      return Promise.resolve({ ok: false })
    }
    const twin = this.tasks.find(({ sceneKey }) => sceneKey === task.sceneKey)
    if (twin) return twin.outcome
    let end!: (outcome: TaskOutcome) => void
    const outcome = new Promise<TaskOutcome>(resolve => (end = resolve))
    this.tasks.push({ ...task, isStarted: false, traceId: '', extra: {}, outcome, end })
    void this.startFirst()
    return outcome
  }

  /** Fails every task, and takes back whatever of them hasn't gone out. The link stays as it is. */
  removeAllTask(): void {
    this.timeLimit.cancel()
    this.dropFrames()
    this.stopScan()
    for (const task of this.tasks.splice(0)) task.end({ ok: false })
  }

  override async write(hex: string, onError?: () => void): Promise<void> {
    const { drops } = this
    if (!hex) return
    await delay(WRITE_DELAY)
    if (drops === this.drops) await super.write(hex, onError)
    else onError?.()
  }

  protected override writeWaiting(): void {
    void delay(WRITE_DELAY).then(() => super.writeWaiting())
  }

  protected override dropFrames(): void {
    this.drops++
    super.dropFrames()
  }

  override closeBluetooth(): void {
    this.removeAllTask()
    super.closeBluetooth()
  }

  protected override emit(event: TransportEvent): void {
    if (event.name === 'subscribe_change' && (this.tasks.length || this.relay.respondsAlways))
      void this.handOver(event.hex)
    if (event.name === 'subscription_successful' && this.tasks.length) this.idleTimer.cancel()
    if (event.name === 'disconnect' || event.name === 'connect_error') this.removeAllTask()
    super.emit(event)
  }

  private async startFirst(): Promise<void> {
    const [task] = this.tasks
    if (!task || task.isStarted) return
    task.isStarted = true
    this.idleTimer.cancel()
    const { timeOut = 30 } = task
    if (timeOut) this.timeLimit.start(timeOut * 1000, () => this.removeAllTask())

    const reply = await this.relay.generate(task).catch(() => undefined)
    const failAll = () => task === this.tasks[0] && this.removeAllTask()
    if (task !== this.tasks[0]) return
    if (!isOk(reply)) return void failAll()
    const { traceId = '', content, extraParam = {} } = reply?.data ?? {}
    update(task, { traceId, extra: extraParam })
    if (content) await this.write(content, failAll)
    else if (this.relay.doneWithoutFrame?.includes(task.sceneKey)) this.endFirst({ ok: true, extra: task.extra })
    else failAll()
  }

  private async handOver(hex: string): Promise<void> {
    const [task] = this.tasks
    const reply = await this.relay.respond(hex)
    // A command that has been given up is carried no further: the user has been told that it failed.
    if (!reply || !task || task !== this.tasks[0]) return
    if (!isOk(reply) || !reply.data) return this.removeAllTask()
    const { cmdContent, traceId, cmdScene, cmdResult, extraParam = {} } = reply.data
    if (cmdContent) return super.write(cmdContent)
    const goesOn = !!cmdScene && cmdScene === this.relay.wifiScene && extraParam.isCompleted !== 1 && cmdResult !== 0
    if (!traceId || traceId !== task.traceId || goesOn) return
    this.endFirst(cmdResult ? { ok: true, extra: { ...task.extra, ...extraParam } } : { ok: false })
  }

  private endFirst(outcome: TaskOutcome): void {
    this.timeLimit.cancel()
    this.tasks.shift()?.end(outcome)
    if (this.tasks.length) void this.startFirst()
    else this.idleTimer.start(IDLE_TIME, () => this.disconnect())
  }
}
