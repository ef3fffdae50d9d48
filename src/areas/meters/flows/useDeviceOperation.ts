import { reactive } from 'vue'
import { delay } from '@/areas/devices/bluetooth/timing'
import { usePoll } from '@/components/common/usePoll'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { answerOf, isOk, okReply, outcomeOf, type Envelope } from '@/core/request'
import type { MeterDetail } from '../api/detail'
import { getOperationResult, type Started } from '../api/operations'
import { useMeterBle } from '../bluetooth/useMeterBle'
import { OperationResult, type MeterKind } from '../codes'
import type { MeterBleOperation } from '../rules/bluetooth'
import { roadFor, type MeterOperation } from '../rules/operations'

export interface Progress {
  show: boolean
  state: 'running' | 'done' | 'failed'
  title: string
  hint?: string
}

export interface DeviceOperation {
  type: MeterOperation
  title: string
  running: string
  send: () => Promise<Envelope<Started>>
  overBluetooth: MeterBleOperation
  /** What the back end has to know before the phone takes the operation to the meter. */
  announce?: () => Promise<Envelope<unknown>>
  /** The gateway's answer settles it, whatever the answer holds. */
  isDoneAtOnce?: boolean
}

/** The gateway's record of a meter shows what the meter has done a moment later. */
const SETTLING_TIME = 2000
/** A meter hears the network again a moment after its Bluetooth link was closed. */
const UNLINKING_TIME = 1200

const NOT_ADVERTISED = '手机未能发出蓝牙广播，请改用网络方式'

interface Asking {
  every: number
  times: number
  /** While the gateway refuses to say what became of the operation, it counts as failed. */
  refusalFails?: boolean
}

/** Takes an operation to a meter, over the network or Bluetooth, and follows it to its result. */
export function useDeviceOperation(
  kind: MeterKind,
  meter: () => MeterDetail,
  { refusalFails = false, ...timing }: Asking = { every: 1000, times: 30 },
) {
  const progress = reactive<Progress>({ show: false, state: 'running', title: '' })
  const poll = usePoll()
  const ble = useMeterBle(meter, kind)
  const checkLink = `请检查${kind === 'water' ? '水' : '电'}表连接是否正常`
  let newest = 0

  /** Undefined when the user has thought better of it. */
  async function chooseRoad(type: MeterOperation) {
    const road = roadFor(type, kind, meter())
    if (road !== 'ask') return road
    return chooseRecord<'network' | 'bluetooth'>({
      title: '选择连接方式',
      choices: [
        { value: 'network', title: '网络', lines: ['远程下发，设备须在线'] },
        { value: 'bluetooth', title: '蓝牙', lines: ['请靠近设备，并打开手机蓝牙'] },
      ],
    })
  }

  /** True once the meter has done it. */
  async function follow(
    { title, running, send, overBluetooth, announce, isDoneAtOnce }: DeviceOperation,
    road: 'network' | 'bluetooth',
  ) {
    const mine = ++newest
    update(progress, { show: true, state: 'running', title: running, hint: undefined })
    async function succeed() {
      await delay(SETTLING_TIME)
      return end(true)
    }
    function end(isDone: boolean, hint = checkLink) {
      if (mine === newest) {
        update(
          progress,
          isDone
            ? { state: 'done', title: `${title}成功`, hint: undefined }
            : { state: 'failed', title: `${title}失败`, hint },
        )
      }
      return isDone
    }

    if (road === 'bluetooth') {
      const result = await ble
        .run(overBluetooth, announce && (async () => !!(await okReply(announce()))))
        .catch(() => 'failed')
      if (result === 'done') return succeed()
      return end(false, result === 'advertisingFailed' ? NOT_ADVERTISED : undefined)
    }
    if (ble.release()) await delay(UNLINKING_TIME)
    const outcome = await outcomeOf(send())
    if (outcome.kind === 'unknown') return end(false, '未收到结果，请先查看设备状态，再决定是否重试')
    if (outcome.kind === 'refused') return end(false, outcome.msg || '操作失败，请稍后重试')
    const started = outcome.data
    if (!started?.operationId || isDoneAtOnce) return succeed()

    // A failure that is reported doesn't end the asking: a late success still wins. Nor does a refusal, which is told once.
    let told: string | undefined
    async function ask() {
      const named = kind === 'electric' && { meterId: meter().id }
      const reply = await answerOf(getOperationResult[kind]({ ...started, ...named }, { silent: 'wholly' }))
      const result = isOk(reply) ? reply?.data?.result : undefined
      const isRefused = !!reply && !isOk(reply)
      if (isRefused && reply.msg && reply.msg !== told) toast((told = reply.msg))
      if (result === OperationResult.failed || (isRefused && refusalFails)) end(false, told)
      else if (result && mine === newest) update(progress, { state: 'running', title: running, hint: undefined })
      return result
    }
    const { how } = await poll.run({ ...timing, ask, until: result => result === OperationResult.done })
    return how === 'done' ? succeed() : how !== 'stopped' && end(false, told)
  }

  /** Ahead of an operation, which then finds the link up. */
  async function connect() {
    if ((await ble.goConnectBle()) === 'advertisingFailed') toast(NOT_ADVERTISED)
  }

  return { progress, chooseRoad, follow, connect, connectType: ble.connectType, release: ble.release }
}
