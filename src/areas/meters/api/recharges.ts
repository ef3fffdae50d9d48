import { post, type Page, type PageQuery } from '@/core/endpoint'
import type { Yuan } from '@/core/money'
import type { WaterKind } from '../codes'

export interface Recharge {
  id: string
  feeAmount?: Yuan
  /** 1 and 2 have gone well so far. */
  status: number
  statusName: string
  chargeTime?: number
  comment?: string
}

/** `bizId` is a check-in or a tenant contract. */
const recharges = (meter: string) =>
  post<PageQuery & { bizId: string; waterMeterType?: WaterKind }, Page<Recharge>>(
    `/app2b/sd/${meter}/charge/list_by_biz_id`,
  )

export const listElectricRecharges = recharges('electric_meter')
export const listWaterRecharges = recharges('water_meter')
