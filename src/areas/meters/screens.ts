import type { AliasTable } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'
import type { Pretreatment } from './api/bills'
import type { MeterDetail, SubMeter } from './api/detail'
import type { Started } from './api/operations'
import type { RechargeOrder } from './api/recharges'
import type { ReadRecord } from './api/records'
import type { MeterKind } from './codes'
import type { BillDraft } from './rules/bills'

const water = <Route extends string>(route: Route) => ({ route, query: { kind: 'water' } }) as const

export const aliases = {
  'pages/smart-meter/smartWater/index': water('pages/smart-meter/index'),
  'pages/smart-meter/smartWater/detail': water('pages/smart-meter/detail'),
  'pages/smart-meter/smartWater/charge-amount': water('pages/smart-meter/charge-amount'),
  'pages/smart-meter/smartWater/add-bill-meter': water('pages/smart-meter/add-bill-meter'),
  'pages/smart-meter/smartWater/add-read-record': water('pages/smart-meter/add-read-record'),
  'pages/smart-meter/smartWater/read-record-detail': water('pages/smart-meter/read-record-detail'),
  'pages/smart-meter/smartWater/add-bill-meter-readRecord': water('pages/smart-meter/add-bill-meter-cb'),
  'pages/smart-meter/smartWater/modifyWaterBill': water('pages/smart-meter/modifyElectricityBill'),
  'pages/smart-meter/smartWater/chooseWater': water('pages/smart-meter/choosePower'),
  'pages/contractExd/createdBill': { route: 'pages/smart-meter/add-bill-meter' },
} as const satisfies AliasTable

/** One screen serves both kinds of meter; without `kind` the electric one. */
type OfKind = { kind?: MeterKind }

declare module '@/core/navigation' {
  interface Screens {
    'pages/contractExd/rechargeRecord': { query: { contractId: string } }
    'pages/contractExd/consumptionRecord': { query: { contractId: string; uniqueId?: string } }
    /** `price` is the balance of that account, in fen. */
    'pages/contractExd/rechargeFee': {
      query: { contractId: string; accountType: number; deptId: string; price?: number; contractSigner: string }
    }
    'pages/smart-meter/index': { query: OfKind & { listType?: number; statusList?: number; meterType?: number } }
    'pages/smart-meter/detail': { query: OfKind & { id: string; meterType?: number } & FromMessage }
    /** With `roomId` it recharges that room of a shared meter. */
    'pages/smart-meter/charge-amount': { query: OfKind & { id: string; roomId?: string } }
    /** The bill that goes with a recharge: of the meter `meterId`, or of a contract's account. */
    'pages/smart-meter/add-bill-meter': {
      query: OfKind & { meterId?: string; roomId?: string; deptId?: string; genBillUnEditFlag?: number }
      input: BillDraft
      result: BillDraft
    }
    /** `deviceType` 1 is a water meter, 2 an electric one. True: the recharge has been applied for and paid. */
    'pages/smart-meter/setCostBearer': {
      query: { deviceType: number; businessId: string; offlinePay?: string; fullAddress: string }
      input: RechargeOrder
      result: true
    }
    'pages/smart-meter/offlinePayment': { query: { billId: string }; result: true }
    /** The gateway may have begun an operation, which is then followed where the reading was asked for. */
    'pages/smart-meter/add-read-record': {
      query: OfKind & { id: string; billingMethod: number; fullAddress?: string; houseId?: string; deptId?: string }
      result: Started
    }
    /** The reading as its list has it. */
    'pages/smart-meter/read-record-detail': { query: OfKind & { id: string; meterId: string }; input?: ReadRecord }
    'pages/smart-meter/add-bill-meter-cb': {
      query: OfKind & { readRecordId: string; fullAddress?: string }
      input: Pretreatment
      result: true
    }
    'pages/smart-meter/choosePower': {
      query: OfKind & { buildingInfoId: string; isGenBill: number; isIntoRecentBill: number }
    }
    'pages/smart-meter/modifyElectricityBill': { query: OfKind & { id: string } }
    'pages/smart-meter/setGuarantee': { input: MeterDetail }
    'pages/smart-meter/viewSubtable': { query: { id: string; brand?: number } }
    /** Without `from` it answers the sub meters that were ticked, beginning with those of its input. */
    'pages/smart-meter/selectSubMetercy': {
      query: { authAccountId: string; from?: 'detail'; meterId?: string }
      input?: SubMeter[]
      result: SubMeter[]
    }
  }
  interface Aliases {
    meters: typeof aliases
  }
}
