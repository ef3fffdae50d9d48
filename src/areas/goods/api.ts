import { change, post, type ById, type IdName, type Page, type PageQuery, type Stamp, type Day } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { FileRecord } from '@/core/api/files'
import type { GoodsLocation, GoodsOwner, GoodsStatus, ScrapType } from './codes'

/** What the pieces of a record have in common. Days are "YYYY-MM-DD". */
export interface GoodsDetails {
  goodsId: string
  unitPrice?: Fen
  ownerType: GoodsOwner
  brandId?: string
  specification?: string
  model?: string
  serialNumber?: string
  comment?: string
  purchaseDate?: Day
  warrantyDate?: Day
  warrantyContact?: string
  picIdList?: string[]
}

/** A record as a form holds it; one that is taken from a warehouse has its `id`. */
export interface AssetForm extends GoodsDetails {
  id?: string
  goodsName: string
  goodsTypeId: string
  goodsTypeName: string
  brandName?: string
  quantity: number
  status: GoodsStatus
  locationType: GoodsLocation
  houseId?: string
  warehouseId?: string
  warehouseName?: string
  picList: FileRecord[]
}

/** Equal pieces that stand in one room or one warehouse. */
export interface Asset extends AssetForm {
  id: string
}

/** The goods of one kind in a house form. */
export interface GoodsOfKind extends IdName {
  quantity: number
  assetsList: AssetForm[]
}

export interface AssetQuery extends PageQuery {
  fuzzyKeyword?: string
  brandId?: string
  goodsIdList?: string[]
  ownerType?: number | string
  warehouseId?: string
  purchaseDateBegin?: string
  purchaseDateEnd?: string
  warrantyDateBegin?: string
  warrantyDateEnd?: string
}

export interface AssetDestination {
  locationType: GoodsLocation
  houseId?: string
  fullAddress?: string
  warehouseId?: string
  quantity: number
}

export interface ScrapLine {
  quantity: number
  scrappedType: ScrapType
  warehouseId?: string
}

export interface AssetEvent {
  id: string
  content: string
  createTime: Stamp
  createrName: string
}

export const warehouseList = post<void, IdName[]>('/app2b/assets/warehouse_list')
/** What the warehouses can give out. */
export const assetsList = post<AssetQuery, Page<Asset>>('/app2b/assets/list')
export const listWarehouseIdleAssets = post<AssetQuery, Page<Asset>>('/app2b/assets/list_warehouse_idle_assets')
/** Of a room; of a shared house with all its rooms. */
export const listForHouse = post<{ houseId: string }, Asset[]>('/app2b/assets/list_for_house')
/** Of one kind, in this very room or public area. */
export const listForHouseGoods = post<{ houseId: string; goodsId: string }, Asset[]>(
  '/app2b/assets/list_for_house_goods',
)
export const assetsView = post<ById, Asset>('/app2b/assets/view')
export const assetsOperateRecordList = post<PageQuery & { assetsId: string }, Page<AssetEvent>>(
  '/app2b/assets/operate_record_list',
)

export const batchAdd = change<{ assetsAddFormList: AssetForm[] }>('/app2b/assets/batch_add')
export const assetsEdit = change<AssetForm & { id: string; isChecked: 0 | 1 }>('/app2b/assets/edit')
export const assetsDelete = change<ById>('/app2b/assets/delete')
export const assetsLost = change<{ id: string; quantity: number }>('/app2b/assets/lost')
export const assetsAllocate = change<{ id: string; allocateDataList: AssetDestination[]; remark: string }>(
  '/app2b/assets/allocate',
)
export const batchAllocate = change<{ allocateDataList: { id: string; houseId: string; quantity: number }[] }>(
  '/app2b/assets/batch_allocate',
)
export const assetsScrapped = change<{ id: string; scrappedDataList: ScrapLine[] }>('/app2b/assets/scrapped')
