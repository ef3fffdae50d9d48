// What a meter can be told, over the network or by a phone, and the log of it.
import { shareOut } from '@/areas/bills/rules/amounts'
import { Brand } from '@/areas/devices/rules/brands'
import { nameOfRoom } from '@/areas/houses/rules/identity'
import { MeterChange, MeterOrder, OrderState, PaymentMode } from '@/areas/meters/codes'
import { toFen, toYuan, type Fen, type Yuan } from '@/core/money'
import { requireAmount } from '../../checks'
import { fail, type Context } from '../../context'
import type { Store } from '../../store'
import { tellOfDevice } from '../devices/notices'
import { refuseWhileAwaited, settleAccount } from './closing'
import type { Meter, MeterLog } from './model'
import { prepayingRooms } from './sharing'
import { balanceOf, isGuaranteed } from './state'

/** How long a meter takes to answer. */
const DELAY = 1500

type Entry = Pick<MeterLog, 'log' | 'type' | 'createName'> & Partial<MeterLog>
export const note = (store: Store, { id }: Meter, entry: Entry): MeterLog =>
  store.meterLogs.add({ id: store.newId(), meterId: id, createTime: store.now(), ...entry })

export const noteChange = (
  store: Store,
  meter: Meter,
  createName: string,
  type: MeterChange,
  from: unknown,
  to: unknown,
  comment = '',
) => {
  const text = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value))
  note(store, meter, { log: 'change', type, createName, originValue: text(from), newValue: text(to), comment })
}

const isUsedUp = (meter: Meter) => meter.paymentMode === PaymentMode.prepaid && meter.balance + meter.overdraft <= 0

/** What is on a shared meter belongs to `roomIds`: they take the money in equal parts. */
export function addMoney(meter: Meter, money: Fen, roomIds: readonly string[] = []): void {
  meter.balance = toYuan(toFen(meter.balance) + money)
  const parts = shareOut(
    Math.abs(money),
    roomIds.map(() => 1),
  )
  for (const [index, id] of roomIds.entries())
    meter.roomBalances = { ...meter.roomBalances, [id]: balanceOf(meter, id) + Math.sign(money) * parts[index]! }
}

/** The supply follows the balance: it is cut when that is used up, and comes back with a recharge. */
export function moveBalance(store: Store, meter: Meter, money: Fen, roomIds?: readonly string[]): void {
  addMoney(meter, money, roomIds)
  if (!isUsedUp(meter) && meter.isCutForArrears) meter.isCutOff = meter.isCutForArrears = false
  if (!isUsedUp(meter) || meter.isCutOff || isGuaranteed(store, meter)) return
  meter.isCutOff = meter.isCutForArrears = true
  note(store, meter, { log: 'alarm', createName: '', comment: '余额不足，已自动断电' })
  tellOfDevice(store, meter.water ? 'water' : 'electric', meter, `余额不足，已自动断${meter.water ? '水' : '电'}`)
}

/** Moves the balance, and notes it in the meter's log. */
export function bookMoney(
  store: Store,
  meter: Meter,
  money: Fen,
  { by, comment, roomIds }: { by: string; comment: string; roomIds?: readonly string[] },
): void {
  const before = meter.balance
  moveBalance(store, meter, money, roomIds)
  noteChange(store, meter, by, MeterChange.balance, before, meter.balance, comment)
}

export interface Order extends Pick<MeterLog, 'type' | 'originValue' | 'newValue'> {
  carryOut: () => void
}

const checkedOverdraft = (overdraft: Yuan | undefined) =>
  toYuan(requireAmount(toFen(overdraft), '透支额度', { min: 0 }))

/** Each checks at once, and changes the meter only when it is carried out. */
export function ordersFor({ store, me }: Context, meter: Meter) {
  const by = me.employee.name
  const requirePrepaid = () => meter.paymentMode === PaymentMode.prepaid || fail('仅预付费设备支持该操作')
  function clearRoom(roomId: string): Order {
    const room = prepayingRooms(store, meter).find(({ id }) => id === roomId) ?? fail('该房间不参与此设备的分摊')
    return {
      type: MeterOrder.clear,
      carryOut: () =>
        bookMoney(store, meter, -balanceOf(meter, roomId), {
          by,
          comment: `${nameOfRoom(room.name)}清零`,
          roomIds: [roomId],
        }),
    }
  }
  return {
    powerOff(isForced?: number): Order {
      if (!isForced && isGuaranteed(store, meter)) fail('设备处于保电期间，请选择强制断电')
      const cut = { isCutOff: true, isCutForArrears: false, isCutUntilRecharge: !isForced && !meter.water }
      return { type: MeterOrder.powerOff, carryOut: () => Object.assign(meter, cut, { guaranteeDeadline: undefined }) }
    },
    powerOn(guaranteeDeadline?: number): Order {
      if (guaranteeDeadline && guaranteeDeadline <= store.now()) fail('保电截止时间须晚于当前时间')
      if (!guaranteeDeadline && isUsedUp(meter)) fail('可用余额不足，请先充值')
      return {
        type: MeterOrder.powerOn,
        carryOut: () =>
          Object.assign(meter, {
            isCutOff: false,
            isCutForArrears: false,
            isCutUntilRecharge: false,
            guaranteeDeadline,
          }),
      }
    },
    clear(roomId?: string): Order {
      requirePrepaid()
      if (roomId) return clearRoom(roomId)
      return {
        type: MeterOrder.clear,
        carryOut() {
          bookMoney(store, meter, -toFen(meter.balance), { by, comment: '清零' })
          Object.assign(meter, { reading: 0, roomBalances: undefined, lastRead: { value: 0, time: store.now() } })
        },
      }
    },
    overdraft(wanted: Yuan | undefined, comment?: string): Order {
      requirePrepaid()
      const overdraft = checkedOverdraft(wanted)
      return {
        type: MeterOrder.overdraft,
        carryOut() {
          noteChange(store, meter, by, MeterChange.overdraft, meter.overdraft, overdraft, comment)
          meter.overdraft = overdraft
          moveBalance(store, meter, 0)
        },
      }
    },
    paymentMode(paymentMode: PaymentMode | undefined, wanted?: Yuan): Order {
      const overdraft = checkedOverdraft(wanted)
      if (meter.paymentMode !== paymentMode) refuseWhileAwaited(store, meter)
      return {
        type: MeterOrder.paymentMode,
        originValue: String(meter.paymentMode),
        newValue: String(paymentMode),
        carryOut() {
          if (meter.paymentMode !== paymentMode) {
            settleAccount(store, meter, by, '已切换付费模式')
            // What was counted while it was prepaid has been paid for, and must not be billed again.
            const lastRead = { value: meter.reading, time: store.now() }
            Object.assign(meter, { balance: 0, roomBalances: undefined, lastRead })
          }
          Object.assign(meter, { paymentMode, overdraft })
          moveBalance(store, meter, 0)
        },
      }
    },
    sync: (): Order => ({ type: MeterOrder.sync, carryOut() {} }),
    init: (): Order => ({ type: MeterOrder.sync, carryOut: () => (meter.isUninitialized = false) }),
  }
}

export function requireReachable(meter: Meter): void {
  if (meter.brand === Brand.plain) fail('普通设备不支持该操作')
  if (meter.isFaulty) fail('设备异常，请检查设备')
  if (!meter.isOnline) fail('离线设备不支持该操作')
}

export function carryOutNow({ store, me }: Context, meter: Meter, { carryOut, ...entry }: Order): void {
  carryOut()
  note(store, meter, { ...entry, log: 'order', createName: me.employee.name, state: OrderState.done })
}

/** Over the network. */
export function send({ store, me }: Context, meter: Meter, { carryOut, ...entry }: Order) {
  requireReachable(meter)
  const pending = { due: store.now() + (meter.isSilent ? 120_000 : DELAY), carryOut }
  const createName = me.employee.name
  return {
    operationId: note(store, meter, { ...entry, log: 'order', createName, state: OrderState.running, pending }).id,
  }
}

export function endDueOrders(store: Store): void {
  for (const order of store.meterLogs.by('pending', 'yes').filter(({ pending }) => pending!.due <= store.now())) {
    const { isSilent, isFailing } = store.meters.get(order.meterId)!
    const failure = isSilent ? '设备无应答' : isFailing ? '设备执行失败' : undefined
    if (!failure) order.pending!.carryOut()
    const state = failure ? OrderState.failed : OrderState.done
    store.meterLogs.change(order, { pending: undefined, state, thirdResponse: failure })
  }
}
