import * as api from '@/areas/meters/api/bluetooth'
import type { PaymentMode } from '@/areas/meters/codes'
import { MeterCommand } from '@/areas/meters/rules/bluetooth'
import { meterMarks } from '@/areas/meters/rules/operations'
import type { Mark } from '@/core/marks'
import { requireRight, withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import type { Store } from '../../store'
import { beginCommand, takeAnswer, WIFI_PASSWORD } from '../devices/frames'

import type { Meter } from './model'
import { carryOutNow, ordersFor, type Order } from './orders'
import { readingOrder } from './readRecords'
import { hasBluetooth, kindOf, meterIn, protocolsOf } from './state'

type Request = Pick<api.MeterBleCommandRequest, 'cmdType' | 'extraParam' | 'valveForcePowerOff'>

/** It was named for this clearing alone. */
function takeRoomToClear(meter: Meter): string | undefined {
  const { roomToClear } = meter
  meter.roomToClear = undefined
  return roomToClear
}

function orderOf(context: Context, meter: Meter, { cmdType, extraParam, valveForcePowerOff }: Request): Order {
  const [orders, marks] = [ordersFor(context, meter), meterMarks[kindOf(meter)]]
  const extra: { overdraft?: number; paymentMode?: PaymentMode; needGenBill?: boolean } = extraParam ?? {}
  const commands: Record<number, [Mark, () => Order]> = {
    [MeterCommand.powerOff]: [marks.powerOff, () => orders.powerOff(valveForcePowerOff)],
    [MeterCommand.powerOn]: [marks.powerOn, orders.powerOn],
    [MeterCommand.clear]: [marks.clear, () => orders.clear(takeRoomToClear(meter))],
    [MeterCommand.overdraft]: [marks.overdraft, () => orders.overdraft(extra.overdraft)],
    [MeterCommand.paymentMode]: [marks.paymentMode, () => orders.paymentMode(extra.paymentMode, extra.overdraft)],
    [MeterCommand.read]: [marks.read, () => readingOrder(context, meter, extra.needGenBill)],
    [MeterCommand.init]: [marks.view, orders.init],
    [MeterCommand.sync]: [marks.view, orders.sync],
  }
  const [mark, make] = commands[cmdType] ?? fail('不支持的指令')
  requireRight(context, mark)
  return make()
}

function setFrame({ meterFrames }: Store, id: string, cmd = ''): void {
  const frame = meterFrames.get(id) ?? meterFrames.add({ id, cmd })
  frame.cmd = cmd
}

function beginOrder(context: Context, meter: Meter, request: Request) {
  if (!hasBluetooth(meter)) fail('该设备不支持蓝牙')
  const order = orderOf(context, meter, request)
  const finish = () => !meter.isFailing && carryOutNow(context, meter, order)
  return beginCommand(context.store, { scene: request.cmdType, finish })
}

type Scene = Exclude<Parameters<typeof api.createStarBleOperation>[0], Request>

/** A frame with the network's name, and then one with its password. */
function joinNetwork({ store }: Context, meter: Meter, { cmdScene, extraParam }: Scene) {
  if (!protocolsOf(meter).includes('WiFi')) fail('此设备不支持Wi-Fi')
  const { pwd }: { pwd?: string } = extraParam ?? {}
  function finish() {
    if (pwd !== WIFI_PASSWORD) return false
    meter.isOnline = meter.isNetworkConfigured = true
    return { isCompleted: 1 }
  }
  return beginCommand(store, { scene: cmdScene, steps: 2, finish })
}

export const bluetoothHandlers = [
  ...withRight(meterMarks.electric.view, [
    answer(api.createStarBleOperation, (query, context) => {
      const meter = meterIn(context, 'electric', query)
      if ('cmdScene' in query) {
        return joinNetwork(context, meter, query)
      }
      const command = beginOrder(context, meter, query)
      setFrame(context.store, meter.id, command.content)
      return command
    }),
    answer(api.getStarNextCmd, (query, context) => ({
      cmd: context.store.meterFrames.get(meterIn(context, 'electric', query).id)?.cmd,
    })),
    answer(api.checkStarBleResult, (query, context) => {
      const { id } = meterIn(context, 'electric', query)
      const reply = takeAnswer(context.store, query.resCmd ?? query.respContent ?? '')
      if (!query.resCmd) return reply
      if (reply.cmdResult === 0) fail('设备执行失败，请重试')
      if (!reply.traceId && !reply.cmdContent) return undefined
      setFrame(context.store, id, reply.cmdContent)
      return reply
    }),
    answer(api.getStarSwitchCmd, (query, context) => ({
      cmd: meterIn(context, 'electric', query).sn.slice(-16).padStart(16, '0'),
    })),
  ]),
  ...withRight(meterMarks.water.view, [
    answer(api.createStarWaterBleOperation, () => undefined),
    answer(api.getStarWaterNextCmd, ({ id, cmdScene, extraParam }, context) =>
      beginOrder(context, meterIn(context, 'water', { id }), { cmdType: cmdScene, extraParam }),
    ),
    answer(api.checkStarWaterBleResult, (query, context) => {
      meterIn(context, 'water', query)
      return takeAnswer(context.store, query.respContent ?? '')
    }),
  ]),
]
