import type { FeeDirection } from '@/areas/bills/codes'
import type { FileRecord } from '@/core/api/files'
import { change, post, type ById, type Day, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { Billing, DamageLevel, HandoverScene, ValueType } from './codes'

export interface HandoverLine {
  name: string
  /** A count or a reading; missing while none was taken. */
  value?: number
  unitPrice?: Fen
  comment?: string
  fileDTOList?: FileRecord[]
  /** Only in requests, as `rmFileIds` and `sort` are. */
  fileIds?: string[]
  rmFileIds?: string[]
  sort?: number
  /** The photos that it had when it was first edited. */
  picList?: string[]
}

export interface GoodsLine extends HandoverLine {
  /** Goods are counted. */
  valueType?: ValueType
  selected?: boolean
  isDamage?: number
  damageLevel?: DamageLevel
  renterDamages?: Fen
  /** 1 once the damages stand on a bill; they can't be changed then. */
  isAlreadyGenDamages?: number
  /** An entry for each piece. */
  brandList?: string[]
  modelList?: string[]
}

export interface MeterLine extends HandoverLine {
  meterId?: string
  brand: number
  valueType?: ValueType
  accountNumber?: string
  /** The latest reading on record. */
  meterRead?: number
  isCleared?: number
  /** The kind of value came from the meter or the company, and stays. */
  disabledFul?: boolean
  /** The last try to read it failed. */
  readErrorFlag?: boolean
}

export interface BuildingMeters {
  energyDelivery: MeterLine[]
}

export interface HandoverLists {
  roomGoodsDeliveryList: GoodsLine[]
  pubGoodsDeliveryList: GoodsLine[]
  roomEnergyDeliveryList: MeterLine[]
  pubEnergyDeliveryList: MeterLine[]
  buildingHouseEnergyDeliveryList: BuildingMeters[]
}

/** What is in a room and what its meters read, at moving in or out. */
export interface PropertyDelivery extends HandoverLists {
  /** Missing until it has been saved. */
  id?: string
  fileDTOList: FileRecord[]
  comment: string
  isConfirmed?: number
}

/** A reply may leave out, or send as null, whatever is empty. */
export type DeliveryReply = { [Key in keyof PropertyDelivery]?: PropertyDelivery[Key] | null }

/** A handover as requests carry it: by itself, or as the `propertyDelivery` of a signing, a check-in or a quit. */
export type DeliveryForm = { [Key in keyof HandoverLists]?: HandoverLists[Key] | null } & {
  id?: string
  comment?: string
  fileIds?: string[]
  rmFileIds?: string[]
  sceneType?: HandoverScene
}

/**
 * With `bizId` the handover of that record, else a new one for the house. With `isView` 1 only what has been saved.
 * A check-out asks with `bizId` and the scene of the moving in alone.
 */
export interface DeliveryQuery {
  bizId?: string
  houseId?: string
  deptId?: string
  scene?: HandoverScene
  isView?: 0 | 1
  /** 1: the meters' readings are those of now. */
  isRealTimeDate?: 0 | 1
  /** It is for a contract's quit on this day. Until that has been saved, its scene is that of the moving in. */
  quiteDate?: Day
}

export const getCheckInDelivery = post<DeliveryQuery, DeliveryReply>('/app2b/house_check_in/get_property_delivery')
export const addCheckInDelivery = change<DeliveryForm & { houseCheckInId: string; scene: HandoverScene }>(
  '/app2b/house_check_in/property_delivery_add',
)
export const editCheckInDelivery = change<DeliveryForm>('/app2b/house_check_in/property_delivery_edit')

type ContractDeliveryForm = DeliveryForm & { scene: HandoverScene }
type NewContractDelivery = ContractDeliveryForm & { bizId: string }

export const getContractDelivery = post<DeliveryQuery, DeliveryReply>('/app2b/renter_contract/get_property_delivery')
export const addContractDelivery = change<NewContractDelivery>('/app2b/renter_contract/property_delivery_add', {
  always: { sceneType: 1 },
})
export const editContractDelivery = change<ContractDeliveryForm>('/app2b/renter_contract/property_delivery_edit')

export const viewOwnerPropertyDelivery = post<DeliveryQuery, DeliveryReply>(
  '/app2b/owner_contract/get_property_delivery',
)
export const addOwnerDelivery = change<NewContractDelivery>('/app2b/owner_contract/property_delivery_add', {
  always: { sceneType: 1 },
})
export const editOwnerDelivery = change<ContractDeliveryForm>('/app2b/owner_contract/property_delivery_edit')

/** The latest handover of a room, whoever it was with. */
export const listHouseDeliveredGoods = post<ById, DeliveryReply>('/app2b/house_property_delivery_record/list')

// A contract over several houses hands each of them over by itself.

export type HouseDelivery = DeliveryReply & {
  houseId: string
  fullAddress: string
  /** The contract, once this house has been handed over. */
  bizId?: string
}

export const listMultiHouseDelivery = post<
  { contractId: string; scene: HandoverScene; houseIdList: string[] },
  HouseDelivery[]
>('/app2b/renter_contract/list_multi_house_delivery', { always: { isDictionary: 1 } })

export type Settlement = Omit<ContractDeliveryForm, 'fileIds' | 'rmFileIds'> & {
  bizId: string
  houseId: string
  fileIdList?: string[]
  rmFileIdList?: string[]
}

export interface SettlementLine {
  feeDirection?: FeeDirection
  goodsName: string
  goodsValue?: number
  feeSubjectId: string
  feeSubjectName: string
  isOccur?: number
  amount: Fen
  beginDate: Stamp
  endDate: Stamp
  comment?: string
}

export interface SettlementBill {
  billType: Billing
  predictTime: string
  ascriptionBillId: string
  ascriptionBillName: string
  beginTime: string
  endTime: string
  billComment: string | null
  billFileIdList: string[]
  billDetailList: SettlementLine[]
}

export const previewHandoverSettlement = post<Settlement, { detailList: SettlementLine[] }>(
  '/app2b/renter_contract/preview_handover_settlement',
)
export const settleHandover = change<Settlement & Partial<SettlementBill>>('/app2b/renter_contract/settle_handover')
