import { change, post, type Page, type PageQuery, type Sent, type Stamp } from '@/core/endpoint'
import type { Yuan } from '@/core/money'
import type { ChargeType, RechargeStatus, WaterKind } from '../codes'
import type { BillSet, BillTerms, CostBearer, MeterBill, CostLine } from './bills'
import { forBothKinds, type OfMeter } from './kinds'
import type { Started } from './operations'

export interface Recharge {
  id: string
  feeAmount?: Yuan
  /** 1 and 2 have gone well so far. */
  status?: RechargeStatus
  statusName: string
  chargeTime?: Stamp
  comment?: string
  chargeAmount?: number
  roomName?: string
  createName?: string
  billId?: string
  cancelReason?: string
}

/** `bizId` is a check-in or a tenant contract. */
const recharges = (meter: string) =>
  post<PageQuery & { bizId: string; waterMeterType?: WaterKind }, Page<Recharge>>(
    `/app2b/sd/${meter}/charge/list_by_biz_id`,
  )

export const listElectricRecharges = recharges('electric_meter')
export const listWaterRecharges = recharges('water_meter')

export const listMeterRecharges = forBothKinds(prefix =>
  post<OfMeter & PageQuery, Page<Recharge>>(`${prefix}/charge/list`),
)
export const revokeRecharge = forBothKinds(prefix =>
  change<OfMeter & { chargeId: string; cancelReason: string }>(`${prefix}/charge/cancel`),
)

/** A fee line before it is part of a bill. */
export type CalculatedFee = Omit<CostLine, 'feeAmount'> & { feeAmount: Yuan }

interface Calculation {
  /** The quantity for money, and the money for a quantity. */
  amount: number
  feeItemList?: CalculatedFee[]
}

/** Some gateways send the amount by itself, or all of it as `chargeCalcReply`. */
export const calculateRecharge = forBothKinds((prefix, kind) =>
  post<OfMeter & { amount: number; chargeType: ChargeType }, Calculation>(
    `${prefix}/charge/${kind === 'water' ? 'v2/charge_calc' : 'get_charge_calc'}`,
    {
      read: sent =>
        typeof sent === 'object'
          ? ((sent as { chargeCalcReply?: Sent<Calculation> }).chargeCalcReply ?? sent)
          : { amount: sent },
    },
  ),
)

export interface RechargeOrder extends OfMeter {
  chargeType: ChargeType
  feeAmount: Yuan
  chargeAmount?: number
  isGenBill: 0 | 1
  comment: string
  /** The one room of a shared meter that is recharged. */
  subHouseList?: { id: string; name: string }
}

/** A recharge without a bill carries an empty one. */
const noBill = {
  electric: { electricFeeBill: { billList: [{}] } },
  water: { waterFeeBill: { feeList: [{}] } },
}
export const rechargeMeter = forBothKinds((prefix, kind) =>
  change<
    RechargeOrder & { electricFeeBill?: BillSet; waterFeeBill?: BillTerms & MeterBill & { feeAmount: Yuan } },
    Started
  >(`${prefix}/charge/charge_amount`, { always: noBill[kind] }),
)

/** The meter is recharged once this bill has been paid. */
export const applyForRecharge = forBothKinds(prefix =>
  change<RechargeOrder & { electricFeeBill?: CostBearer; waterFeeBill?: CostBearer }, { billId: string }>(
    `${prefix}/charge/charge_amount_apply`,
  ),
)
