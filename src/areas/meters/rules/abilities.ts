import { Brand, type ByBrand } from '@/areas/devices/rules/brands'
import type { MeterKind } from '../codes'

export type MeterAbility =
  /** Its supply can be cut and restored. */
  | 'switch'
  /** Prepaid, it can be recharged and cleared. */
  | 'charge'
  | 'read'
  | 'price'
  | 'overdraft'
  | 'paymentMode'
  /** Large amounts can be recharged, and taken back. */
  | 'largeRecharge'
  /** There is a log of changed balances. */
  | 'balanceLog'

export type MeterOrder = 'recharge' | 'powerOff' | 'powerOn' | 'clear' | 'price' | 'overdraft' | 'paymentMode'

interface MeterBrand {
  /** What its meters are offered. */
  can: readonly MeterAbility[]
  /** Offered all the same, though the vendor can't do it yet. */
  lacks?: readonly MeterOrder[]
  /** What can be done for one room of a shared water meter. */
  forRooms?: readonly MeterOrder[]
}

const everything = ['switch', 'charge', 'read', 'price', 'overdraft', 'paymentMode'] as const
const allOrders = ['recharge', 'powerOff', 'powerOn', 'clear', 'price', 'overdraft', 'paymentMode'] as const

/** What the meters of each brand can do. Plain ones are read by hand. */
const meterBrands: { [Kind in MeterKind]: ByBrand<Kind, MeterBrand> } = {
  electric: {
    [Brand.plain]: { can: [] },
    [Brand.hitachi]: { can: [] },
    [Brand.yunding]: { can: everything },
    [Brand.guojia]: { can: everything },
    [Brand.fengdian]: { can: ['switch', 'charge', 'read', 'overdraft', 'paymentMode'] },
    [Brand.chaoyi]: { can: everything },
    [Brand.dianwate]: { can: everything },
    [Brand.zhifang]: { can: ['switch', 'charge', 'read', 'price'] },
    [Brand.tkaio]: { can: ['switch', 'charge', 'read', 'overdraft', 'paymentMode'] },
    [Brand.shibei]: { can: ['read'] },
    [Brand.nayu]: { can: ['switch', 'read'] },
    [Brand.nanshuo]: { can: ['switch', 'charge', 'price', 'overdraft', 'paymentMode'] },
    [Brand.painuo]: { can: ['switch', 'charge'] },
    [Brand.tuoqiang]: { can: everything },
    [Brand.yimaxinnuo]: { can: everything },
    [Brand.weiliu]: { can: everything },
    [Brand.chenyu]: { can: everything },
    [Brand.lumio]: { can: everything },
  },
  water: {
    [Brand.plain]: { can: [] },
    [Brand.yunding]: {
      can: [...everything, 'largeRecharge', 'balanceLog'],
      lacks: ['powerOff', 'powerOn', 'overdraft'],
      forRooms: ['recharge', 'clear'],
    },
    [Brand.guojia]: { can: ['charge', 'read', 'overdraft', 'paymentMode'], lacks: allOrders },
    [Brand.fengdian]: {
      can: ['switch', 'charge', 'read', 'overdraft', 'largeRecharge', 'balanceLog'],
      lacks: ['powerOff', 'powerOn'],
    },
    [Brand.chaoyi]: { can: [...everything, 'largeRecharge', 'balanceLog'], forRooms: ['recharge', 'clear'] },
    [Brand.dianwate]: { can: everything, lacks: allOrders },
    [Brand.nayu]: { can: ['switch', 'read'], lacks: ['powerOn'] },
    [Brand.xingmiao]: { can: ['read'] },
    [Brand.tuoqiang]: { can: ['charge', 'read'] },
    [Brand.yimaxinnuo]: { can: [...everything, 'largeRecharge', 'balanceLog'] },
    [Brand.weiliu]: { can: [...everything, 'balanceLog'] },
    [Brand.lumio]: { can: ['switch', 'charge', 'read'], forRooms: ['clear'] },
  },
}

export const meterCan = (kind: MeterKind, { brand }: { brand: number }, ability: MeterAbility): boolean =>
  !!meterBrands[kind][brand]?.can.includes(ability)

/** Whether a vendor can carry out what its water meter, or one of the rooms that share it, is offered. */
export function waterObeys({ brand }: { brand: number }, order: MeterOrder, ofRoom: boolean): boolean {
  const { lacks = [], forRooms = [] } = meterBrands.water[brand] ?? { lacks: allOrders }
  return ofRoom ? forRooms.includes(order) : !lacks.includes(order)
}
