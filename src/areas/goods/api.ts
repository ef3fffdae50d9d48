import { change, post, type ById, type IdName, type Page, type PageQuery } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { FileRecord } from '@/core/api/files'

/** A stock of equal goods. */
export interface Asset {
  id: string
  goodsId: string
  goodsName: string
  goodsTypeId: string
  goodsTypeName: string
  warehouseId?: string
  warehouseName?: string
  /** Pieces that can still be given out. */
  quantity: number
  unitPrice: Fen
  /** 1 company, 2 owner. */
  ownerType: number
  serialNumber?: string
  picList?: FileRecord[]
}

export interface AssetQuery extends PageQuery {
  fuzzyKeyword?: string
  fuzzyQueryType?: number
  cityId?: string
  sort?: string
  updateTime?: string
  brandId?: string
  goodsIdList?: string[]
  ownerType?: number | string
  warehouseId?: string
  purchaseDateBegin?: string
  purchaseDateEnd?: string
  warrantyDateBegin?: string
  warrantyDateEnd?: string
}

export interface AssetPlace {
  /** 1 house, 2 warehouse. */
  locationType: 1 | 2
  houseId?: string
  fullAddress?: string
  warehouseId?: string
  quantity: number
}

export const warehouseList = post<void, IdName[]>('/app2b/assets/warehouse_list')
export const assetsList = post<AssetQuery, Page<Asset>>('/app2b/assets/list')
export const listWarehouseIdleAssets = post<object, Page<Asset>>('/app2b/assets/list_warehouse_idle_assets')
export const listForHouse = post<{ houseId: string }, Asset[]>('/app2b/assets/list_for_house')
export const listForHouseGoods = post<{ houseId: string }, Asset[]>('/app2b/assets/list_for_house_goods')
export const assetsView = post<ById, Asset>('/app2b/assets/view')
export const assetsOperateRecordList = post<PageQuery & { id: string }, Page<object>>(
  '/app2b/assets/operate_record_list',
)

export const batchAdd = change<{ assetsAddFormList: object[] }>('/app2b/assets/batch_add')
export const assetsEdit = change<object>('/app2b/assets/edit')
export const assetsDelete = change<ById>('/app2b/assets/delete')
export const assetsLost = change<{ id: string; quantity: number }>('/app2b/assets/lost')
export const assetsAllocate = change<{ id: string; allocateDataList: AssetPlace[]; remark: string }>(
  '/app2b/assets/allocate',
)
export const batchAllocate = change<{ allocateDataList: { id: string; houseId: string; quantity: number }[] }>(
  '/app2b/assets/batch_allocate',
)
/** `scrappedType` 1 keeps the pieces in a warehouse, 2 throws them away. */
export const assetsScrapped = change<{
  id: string
  scrappedDataList: { quantity: number; scrappedType: 1 | 2; warehouseId?: string }[]
}>('/app2b/assets/scrapped')
