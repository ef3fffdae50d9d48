import { onScopeDispose, ref } from 'vue'
import { hasCode } from '@/areas/devices/bluetooth/errors'
import { delay, withTimeout } from '@/areas/devices/bluetooth/timing'
import { requireBluetooth, showBluetoothPrompt } from '@/areas/devices/flows/prompts'
import { requireLocation } from '@/areas/devices/flows/requireLocation'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { BleCode } from '@/platform/radio'
import { checkStarBleResult, createStarBleOperation, getStarNextCmd } from '../api/bluetooth'
import type { MeterKind } from '../codes'
import { addressOfMeter, bluetoothType, requestOf, type BleMeter, type MeterBleOperation } from '../rules/bluetooth'
import { ElectricMeterBleQueue, WaterMeterBleQueue } from './queue'
import { createWaker } from './waking'

/** After "failed" the user has been told why; "advertisingFailed" is for the screen to show. */
export type MeterBleResult = 'done' | 'failed' | 'advertisingFailed'

export type ConnectType = 'idle' | 'connecting' | 'connected'

type Link = ElectricMeterBleQueue | WaterMeterBleQueue

const OPERATION_TIME = 30_000
/** Meters take no frame sooner after they have been found, connected or heard. */
const pauses = { found: 2000, connected: 3000, heard: 120 }

/** Carries an operation to a Lumio meter over Bluetooth. The screen shows its progress and its result. */
export function useMeterBle(meter: () => BleMeter, kind: MeterKind = 'electric') {
  const connectType = ref<ConnectType>('idle')
  const waker = createWaker()
  let queue: Link | undefined
  /** Hears the meter while a frame is out. */
  let onAnswer: ((hex: string) => void) | undefined
  /** Ends the operation that is running. */
  let abort: (() => void) | undefined
  let isGone = false

  /** Answers whether there was a link to close. */
  function close(): boolean {
    const closing = queue
    const wasLinked = !!closing?.isConnected
    queue = onAnswer = undefined
    connectType.value = 'idle'
    closing?.closeBluetooth()
    abort?.()
    return wasLinked
  }

  function link(): Link {
    if (queue) return queue
    const options = { ...addressOfMeter(meter()), immediate: true, powerRefresh: true }
    queue =
      kind === 'water' ? new WaterMeterBleQueue(options, { meterId: meter().id }) : new ElectricMeterBleQueue(options)
    queue.addReceiveListener(event => {
      if (event.name === 'subscribe_change') onAnswer?.(event.hex)
      if (event.name === 'disconnect' || event.name === 'connect_error') connectType.value = 'idle'
      if (event.name !== 'not_author') return
      void showBluetoothPrompt()
      close()
    })
    return queue
  }

  async function connect(to: Link): Promise<boolean> {
    if (!to.isConnected) connectType.value = 'connecting'
    void to.connect()
    await delay(pauses.found)
    while (queue === to && !to.isConnected) await delay(100)
    if (queue === to) connectType.value = 'connected'
    return queue === to
  }

  /** Writes the frame, and hands the meter's answers over until the back end has heard enough. False: it refused one. */
  const exchange = (to: Link, meterId: string, frame: string) =>
    new Promise<boolean>(resolve => {
      onAnswer = async hex => {
        const reply = await okReply(checkStarBleResult({ meterId, resCmd: hex.toUpperCase() }))
        if (!reply || reply.data) resolve(!!reply)
      }
      void to.write(frame)
    }).finally(() => (onAnswer = undefined))

  async function carry(to: Link, operation: MeterBleOperation, prepare?: () => Promise<boolean>) {
    const { id } = meter()
    if (prepare && !(await prepare())) return false
    if (queue !== to) return false
    const request = requestOf(meter(), operation)
    if (to instanceof WaterMeterBleQueue) return to.carry(request.cmdType, request.extraParam)
    if (!(await okReply(createStarBleOperation(request)))) return false
    for (let pause = pauses.connected; queue === to; pause = 0) {
      const next = await okReply(getStarNextCmd({ id }))
      if (!next) return false
      await delay(pause)
      if (!next.data?.cmd) return true
      if (queue !== to || !(await exchange(to, id, next.data.cmd))) return false
      await delay(pauses.heard)
    }
    return false
  }

  async function attempt(work: (to: Link) => Promise<boolean>): Promise<MeterBleResult> {
    if (isGone || !(await requireLocation()) || !(await requireBluetooth())) return 'failed'
    if (bluetoothType(meter()) === 'bluetoothSwitch' && !queue?.isConnected) {
      const woken = await waker.wake(meter().id)
      if (woken !== 'done') return woken
    }
    if (isGone) return 'failed'
    const to = link()
    const aborted = new Promise<false>(resolve => (abort = () => resolve(false)))
    try {
      const working = connect(to).then(isConnected => isConnected && work(to))
      if (await withTimeout(Promise.race([working, aborted]), OPERATION_TIME)) return 'done'
    } catch (error) {
      if (!hasCode(error, BleCode.ownLimit)) throw error
      toast('无法连接设备蓝牙，请稍后重试')
    }
    close()
    return 'failed'
  }

  let newest: Promise<unknown> = Promise.resolve()

  /** A meter takes one operation at a time, so each waits for the one that was begun before it. */
  function inTurn(work: (to: Link) => Promise<boolean>): Promise<MeterBleResult> {
    const result = newest.then(() => attempt(work))
    newest = result.catch(() => undefined)
    return result
  }

  /** `prepare` runs once the meter is connected and before the first frame is asked for; false ends the operation. */
  const run = (operation: MeterBleOperation, prepare?: () => Promise<boolean>): Promise<MeterBleResult> =>
    inTurn(to => carry(to, operation, prepare))

  /** Only connects, so that a later operation finds the link up. */
  async function goConnectBle(): Promise<MeterBleResult> {
    if (connectType.value !== 'idle') return 'done'
    connectType.value = 'connecting'
    return inTurn(async () => true).finally(() => queue?.isConnected || (connectType.value = 'idle'))
  }

  // A link that has had nothing to do closes without an event.
  const looking = setInterval(() => {
    if (connectType.value === 'connected' && !queue?.isConnected) connectType.value = 'idle'
  }, 1000)

  onScopeDispose(() => {
    isGone = true
    clearInterval(looking)
    void waker.stop()
    close()
  })

  return { connectType, run, goConnectBle, release: close }
}
