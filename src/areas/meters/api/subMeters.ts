import { change, post, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { MeterRole } from '../codes'
import type { SubMeter } from './detail'

export interface AssociatedMeter {
  id: string
  sn: string
  fullAddress: string
  meterSubType?: string
  allocationAssociationTime?: Stamp
  /** 1: it is shown grey. */
  isBound?: number
}

export const listAssociatedMeters = post<{ electricId: string; meterType: MeterRole }, AssociatedMeter[]>(
  '/app2b/sd/electric_meter/list_electric_meter_association',
)
export const listBindableSubMeters = post<
  PageQuery & {
    authAccountId: string
    sn?: string
    fuzzyKeyword?: string
    fuzzyQueryType: 2
    cityId?: string
    areaId?: string
  },
  Page<SubMeter>
>('/app2b/sd/electric_meter/list_bind_sub_electric', { always: { lastDataRowIndex: 1 } })
export const associateSubMeters = change<{ associationType: 4; meterId: string; meterIds: string[] }>(
  '/app2b/sd/electric_meter/sub_association',
)
/** As a sub meter it is unbound; under an outdoor unit it only stops sharing in it. */
export const releaseSubMeter = change<{ brand: number; electricMeterId: string; meterType: MeterRole }>(
  '/app2b/sd/electric_meter/sub_disassociation',
)
