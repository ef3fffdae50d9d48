import { bleRelay, getStarSwitchCmd, type MeterBleCommandRequest } from '@/areas/meters/api/bluetooth'
import type { MeterKind, PaymentMode } from '@/areas/meters/codes'
import { MeterCommand } from '@/areas/meters/rules/bluetooth'
import { meterMarks } from '@/areas/meters/rules/operations'
import type { Mark } from '@/core/marks'
import { requireRight, withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import type { Store } from '../../store'
import { beginCommand, takeAnswer } from '../devices/frames'
import { forEachKind } from './kinds'
import type { Meter } from './model'
import { carryOutNow, ordersFor, type Order } from './orders'
import { readingOrder } from './readRecords'
import { hasBluetooth, meterIn } from './state'

function orderOf(
  context: Context,
  kind: MeterKind,
  meter: Meter,
  { cmdType, extraParam }: MeterBleCommandRequest,
): Order {
  const [orders, marks] = [ordersFor(context, meter), meterMarks[kind]]
  const extra: { overdraft?: number; paymentMode?: PaymentMode; needGenBill?: number } = extraParam ?? {}
  const commands: Record<number, [Mark, () => Order]> = {
    [MeterCommand.powerOff]: [marks.powerOff, orders.powerOff],
    [MeterCommand.powerOn]: [marks.powerOn, orders.powerOn],
    [MeterCommand.clear]: [marks.clear, orders.clear],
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

export const bluetoothHandlers = [
  ...forEachKind((kind, marks) =>
    withRight(marks.view, [
      answer(bleRelay[kind].create as typeof bleRelay.electric.create, (query, context) => {
        const meter = meterIn(context, kind, query)
        if (!hasBluetooth(meter)) fail('该设备不支持蓝牙')
        if ('cmdScene' in query) {
          const finish = () => ((meter.isNetworkConfigured = true), { isCompleted: 1 })
          return beginCommand(context.store, { scene: query.cmdScene, finish })
        }
        const order = orderOf(context, kind, meter, query)
        const finish = () => !meter.isFailing && carryOutNow(context, meter, order)
        const command = beginCommand(context.store, { scene: query.cmdType, finish })
        setFrame(context.store, meter.id, command.content)
        return command
      }),
      answer(bleRelay[kind].next, (query, context) => ({
        cmd: context.store.meterFrames.get(meterIn(context, kind, query).id)?.cmd,
      })),
      answer(bleRelay[kind].check, (query, context) => {
        const { id } = meterIn(context, kind, query)
        const reply = takeAnswer(context.store, query.resCmd ?? query.respContent ?? '')
        if (!query.resCmd) return reply
        if (reply.cmdResult === 0) fail('设备执行失败，请重试')
        if (!reply.traceId && !reply.cmdContent) return undefined
        setFrame(context.store, id, reply.cmdContent)
        return reply
      }),
    ]),
  ),
  ...withRight(meterMarks.electric.view, [
    answer(getStarSwitchCmd, (query, context) => ({
      cmd: meterIn(context, 'electric', query).sn.slice(-16).padStart(16, '0'),
    })),
  ]),
]
