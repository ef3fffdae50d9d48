// What stands where. Rooms hold no goods of their own: their lists and handovers are read from the stock.
import type { Asset } from '@/areas/goods/api'
import { GoodsLocation, GoodsStatus } from '@/areas/goods/codes'
import type { RoomGood } from '@/areas/houses/api/houses'
import { ownRecord, type Context } from '../../context'
import { dictionaryEntries, goodsGroups } from '../../core/dictionaries'
import { filesByIds } from '../../core/files'
import type { Store } from '../../store'
import { placeOf } from '../houses/whereabouts'
import type { GoodsPlace, GoodsRecord } from './model'

export const goodsKinds = goodsGroups.flatMap(group => group.metaList.map(({ id, name }) => ({ id, name, group })))
export const kindOf = (goodsId: string) => goodsKinds.find(({ id }) => id === goodsId)
const brands = dictionaryEntries('goodsBrand')

export const findGoods = (context: Context, id: string | undefined) =>
  ownRecord(context, context.store.goods.records.get(id), '物品不存在或已被调走')
export const findWarehouse = (context: Context, id: string | undefined) =>
  ownRecord(context, context.store.goods.warehouses.get(id), '库房不存在')

export const recordsIn = (store: Store, placeId: string) => store.goods.records.by('place', placeId)

export const piecesOf = (records: readonly { quantity: number }[]) =>
  records.reduce((total, { quantity }) => total + quantity, 0)

/** Every kind of goods, with the number of its pieces in the room. */
export function goodsCounts(store: Store, roomId: string): RoomGood[] {
  const records = recordsIn(store, roomId)
  return goodsKinds.map(({ id, name, group }) => ({
    id,
    name,
    pid: group.id,
    quantity: piecesOf(records.filter(({ details }) => details.goodsId === id)),
  }))
}

export const goodsOf = (store: Store, roomId: string) => goodsCounts(store, roomId).filter(({ quantity }) => quantity)

export const nameOfPlace = (store: Store, { roomId, warehouseId }: GoodsPlace): string =>
  store.goods.warehouses.get(warehouseId)?.name ?? placeOf(store, roomId).fullAddress

export function toAsset(store: Store, { id, details, quantity, place }: GoodsRecord): Asset {
  const kind = kindOf(details.goodsId)!
  const { houseId } = placeOf(store, place.roomId)
  return {
    ...details,
    id,
    quantity,
    goodsName: kind.name,
    goodsTypeId: kind.group.id,
    goodsTypeName: kind.group.name,
    unitPrice: details.unitPrice ?? 0,
    brandName: brands.find(brand => brand.id === details.brandId)?.name,
    picList: filesByIds(store, details.picIdList),
    status: place.isScrap ? GoodsStatus.scrapped : GoodsStatus.usable,
    locationType: place.roomId ? GoodsLocation.house : GoodsLocation.warehouse,
    houseId,
    warehouseId: place.warehouseId,
    warehouseName: store.goods.warehouses.get(place.warehouseId)?.name,
  }
}
