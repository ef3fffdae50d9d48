import { change, post, type ById, type Stamp } from '@/core/endpoint'
import type { Yuan } from '@/core/money'
import type { AllocationMode, OperationResult, PaymentMode, PriceMode } from '../codes'
import type { ExtraFee, MultiRatePrice } from './detail'
import { forBothKinds, type OfMeter } from './kinds'

/** With an `operationId` the meter hasn't finished yet. */
export type Started = { operationId?: string }

const order = <Query>(name: string) => forBothKinds(prefix => change<Query, Started>(`${prefix}/${name}`))

export const powerOff = order<ById & { valveForcePowerOff?: number }>('power_off')
export const powerOn = order<ById & { guaranteeDeadline?: Stamp }>('power_on')
/** `sendingMethod` 1: the phone takes it to the meter. With `isAllocation` only the room `houseId` is cleared. */
export const clearMeter = order<OfMeter & { sendingMethod?: number; isAllocation?: 1; houseId?: string }>('clearing')
export const setOverdraft = order<OfMeter & { overdraft: Yuan; comment?: string }>('overdraft_set')
export const setPaymentMode = order<
  OfMeter & { electricMeterIdList?: string[]; paymentMode: PaymentMode; overdraft?: Yuan; sendingMethod?: number }
>('payment_mode_set')
export const starSync = order<ById>('star_sync')
export const starInit = order<ById>('star_init')

export interface ManualReading extends OfMeter {
  /** Of a meter that is read by hand. */
  readValue?: number
  readTime?: Stamp
  comment?: string
  annexIdList?: string[]
  totalFee?: ''
  needGenBill?: boolean
}
export const readMeter = order<ManualReading>('manual_reading')

/** Asks with the whole answer that the operation began with; electric meters also want to be named. */
export const getOperationResult = forBothKinds((prefix, kind) =>
  post<Started & { meterId?: string }, { result: OperationResult }>(
    `${prefix}/${kind === 'water' ? 'operation_result' : 'get_operation_result'}`,
    { fresh: true },
  ),
)

export const syncMeter = forBothKinds(prefix => change<ById>(`${prefix}/sync_info`, { repeatable: true }))
export const removeMeter = forBothKinds(prefix => change<ById>(`${prefix}/unbind`))

export interface PriceChange {
  electricMeterIdList?: string[]
  waterMeterIdList?: string[]
  unitPrice?: Yuan
  multiRatePrice?: MultiRatePrice
  priceMode?: PriceMode
  /** Without it the extra fees stay as they are. */
  extraFeeSettingList?: ExtraFee[]
  comment: string
  isBatchMode?: 0
}
export const setUnitPrice = forBothKinds(prefix => change<PriceChange>(`${prefix}/unit_price_set`))

export const editElectricInfo = change<ById & { uuid: string; name: string }>(
  '/app2b/sd/electric_meter/edit_electric_info',
)
export const setAllocationMode = change<{
  electricMeterIdList: string[]
  isBatchMode: false
  paymentMode: PaymentMode
  pubAllocationMode: AllocationMode
}>('/app2b/sd/electric_meter/pub_allocation_mode_set')
export const endGuarantee = change<ById & { enable: 0 }>('/app2b/sd/electric_meter/open_close_guarantee')
