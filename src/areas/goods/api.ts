import { apiChange, apiPost, type Page, type PageQuery } from '@/core/request'
import type { Fen } from '@/core/money'
import type { FileRecord, IdName } from '@/core/api/common'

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

export const warehouseList = () => apiPost<IdName[]>('/app2b/assets/warehouse_list')
export const assetsList = (query: AssetQuery) => apiPost<Page<Asset>>('/app2b/assets/list', query)
export const listWarehouseIdleAssets = (query: object) =>
  apiPost<Page<Asset>>('/app2b/assets/list_warehouse_idle_assets', query)
export const listForHouse = (houseId: string) => apiPost<Asset[]>('/app2b/assets/list_for_house', { houseId })
export const listForHouseGoods = (houseId: string) =>
  apiPost<Asset[]>('/app2b/assets/list_for_house_goods', { houseId })
export const assetsView = (id: string) => apiPost<Asset>('/app2b/assets/view', { id })
export const assetsOperateRecordList = (query: PageQuery & { id: string }) =>
  apiPost<Page<object>>('/app2b/assets/operate_record_list', query)

export const batchAdd = (assetsAddFormList: object[]) => apiChange('/app2b/assets/batch_add', { assetsAddFormList })
export const assetsEdit = (asset: object) => apiChange('/app2b/assets/edit', asset)
export const assetsDelete = (id: string) => apiChange('/app2b/assets/delete', { id })
export const assetsLost = (body: { id: string; quantity: number }) => apiChange('/app2b/assets/lost', body)
export const assetsAllocate = (body: { id: string; allocateDataList: AssetPlace[]; remark: string }) =>
  apiChange('/app2b/assets/allocate', body)
export const batchAllocate = (allocateDataList: { id: string; houseId: string; quantity: number }[]) =>
  apiChange('/app2b/assets/batch_allocate', { allocateDataList })
/** `scrappedType` 1 keeps the pieces in a warehouse, 2 throws them away. */
export const assetsScrapped = (body: {
  id: string
  scrappedDataList: { quantity: number; scrappedType: 1 | 2; warehouseId?: string }[]
}) => apiChange('/app2b/assets/scrapped', body)
