import {
  change,
  eachRecord,
  post,
  type ById,
  type Day,
  type EndpointOptions,
  type Page,
  type PageQuery,
  type Stamp,
} from '@/core/endpoint'
import type { FileRecord } from '@/core/api/files'
import type { Yuan } from '@/core/money'
import type { MeterChange, MeterOrder, MeterRole, OrderState, PaymentMode } from '../codes'
import { forBothKinds, type OfMeter } from './kinds'

type RecordQuery = OfMeter & PageQuery
const listOf = <Row, Query = object>(name: string, options?: EndpointOptions<Page<Row>, RecordQuery & Query>) =>
  forBothKinds(prefix => post<RecordQuery & Query, Page<Row>>(`${prefix}/${name}`, options))

export interface ReadRecord {
  id: string
  readValue?: number
  readTime?: Stamp
  lastReadTime?: Stamp
  consumption?: number
  unitPrice?: Yuan
  totalFee?: Yuan
  createName: string
  comment: string
  annexList: FileRecord[]
  /** The bill that was made from it, unless that is void. */
  billId?: string
}
export const listReadRecords = listOf<ReadRecord>('read_record/list')
export const viewReadRecord = forBothKinds(prefix => post<ById, ReadRecord>(`${prefix}/read_record/view`))
export const removeReadRecord = forBothKinds(prefix => change<ById>(`${prefix}/read_record/remove`))
export const listAllocations = forBothKinds(prefix =>
  post<{ readRecordId: string }, { records?: { name: string; consumption?: number; fee?: Yuan; billId?: string }[] }>(
    `${prefix}/read_record_allocation/list`,
  ),
)

export interface Deduction {
  id: string
  readTime: Stamp
  renterName: string
  readValue: number
  consumption: number
  /** The price of a unit: of electricity, and of water. */
  totalPrice?: Yuan
  unitPrice?: Yuan
  consumptionBalance: Yuan
  surplusBalance: Yuan
}
export const listDeductions = listOf<Deduction, { dayTimeBegin?: Day; dayTimeEnd?: Day }>('list_consumption_history')

export interface DayUsage {
  id: string
  day: Stamp
  totalUsage: number
  /** Its part of what an outdoor unit used. */
  consumption?: number
  /** Of a day on which the room stood empty: since when, and what has been used since. */
  vacantDate?: Stamp
  vacantTotalUsage?: number
  /** The values of the further columns. */
  [prop: string]: string | number | undefined
}
export interface UsageColumn {
  prop: string
  label: string
}
export type UsageBounds = Partial<Record<`${'power' | 'water'}DayUsage${'Begin' | 'End'}`, number>>
const usageAt = (path: string) =>
  post<OfMeter & PageQuery & UsageBounds, { dataContent: Page<DayUsage>; dynamicColumnList?: UsageColumn[] }>(
    `/app2b/sd/${path}/list`,
  )
export const listDayUsage = {
  electric: usageAt('electric_meter/power_day_usage'),
  water: usageAt('water_meter/water_day_usage'),
  withSubMeters: usageAt('electric_meter/power_day_usage_with_sub_meter'),
}

/** What the sub meters (`meterType` 2) or the outdoor units (3) of a meter have used. */
export const listAssociatedUsage = post<OfMeter & PageQuery & UsageBounds & { meterType: MeterRole }, Page<DayUsage>>(
  '/app2b/sd/electric_meter/list_association_day_usage',
)

export interface LogEntry {
  id: string
  createTime: Stamp
  createName: string
  /** Alarms have none. */
  type?: MeterChange | MeterOrder
  /** Prices by the time of day stand here as JSON, and of an order the `PaymentMode`. */
  originValue?: string
  newValue?: string
  comment?: string
  /** Of an order, with what the vendor answered. */
  state?: OrderState
  thirdResponse?: string
}
const asText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value))
export const listChanges = listOf<LogEntry, { type: MeterChange }>('modify_log/list', {
  // A price comes as a text or a number, prices by the time of day as JSON or as a record.
  read: eachRecord<LogEntry>(({ originValue, newValue, ...entry }) => ({
    ...entry,
    originValue: asText(originValue),
    newValue: asText(newValue),
  })),
})
export const listOrders = post<PageQuery & { meterId: string; operationTypeList: MeterOrder[] }, Page<LogEntry>>(
  '/app2b/sd/electric_meter/operation_record/list',
)
export const listAlarms = post<OfMeter & PageQuery, Page<LogEntry>>('/app2b/sd/electric_meter/list_alarm_record')

/** A meter that is read by hand, in the list of its building. */
export interface UnreadMeter {
  electricId?: string
  waterId?: string
  roomId: string
  houseAddress: string
  lastReadTime?: Stamp
  powerUsed?: number
  waterUsed?: number
}
export const listBuildingMeters = forBothKinds(prefix =>
  post<
    {
      buildingInfoIds: string[]
      brands: number[]
      paymentMode: PaymentMode
      deptId?: string
      withoutReadStartTime?: Day
      withoutReadEndTime?: Day
    },
    UnreadMeter[]
  >(`${prefix}/list_building_manual_reading_pre_list`),
)
type BatchReading = OfMeter & { readValue: number; readTime: Stamp; roomId: string }
export const saveBuildingReadings = forBothKinds(prefix =>
  change<{
    electricReadingFormList?: BatchReading[]
    waterReadingFormList?: BatchReading[]
    isGenBill: 0 | 1
    isIntoRecentBill?: 0 | 1
  }>(`${prefix}/list_building_batch_manual_reading`),
)
