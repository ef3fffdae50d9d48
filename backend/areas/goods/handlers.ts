/*
 * Answers requests about a company's goods: reading them, entering or correcting them, and moving
 * or writing them off. The last two groups each stand behind a right of their own. Handlers turn
 * the ids of a request into records, rooms and warehouses the caller may use, then leave the
 * change to the functions in actions, which check quantities, merge equal goods and write the
 * history. Answers are built from the records by toAsset.
 */
import {
  assetsAllocate,
  assetsDelete,
  assetsEdit,
  assetsList,
  assetsLost,
  assetsOperateRecordList,
  assetsScrapped,
  assetsView,
  batchAdd,
  batchAllocate,
  listForHouse,
  listForHouseGoods,
  listWarehouseIdleAssets,
  warehouseList,
  type Asset,
  type AssetDestination,
  type AssetQuery,
} from '@/areas/goods/api'
import { GoodsLocation, ScrapType } from '@/areas/goods/codes'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { is, isAmong, isWithinDays, newestFirst, page } from '../../queries'
import { findRoom, isHome } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { addGoods, giveOut, logGoods, moveGoods, readDetails, requirePieces, takeGoods } from './actions'
import type { GoodsPlace } from './model'
import { findGoods, findWarehouse, recordsIn, toAsset } from './state'

const warehousesOf = ({ store, me }: Context) => store.goods.warehouses.by('tenant', me.enterprise.tenantId)
/**
 * The remark ends up in brackets after the text of the history entry; without one the text stands
 * alone.
 */
const deedOf = ({ me }: Context, remark?: string) => ({ empId: me.employee.empId, remark })

/**
 * All the conditions must hold together, but for the keyword one matching text is enough, whatever
 * its case: "ab" finds the model "AB-1".
 */
function matches(asset: Asset, query: AssetQuery): boolean {
  const texts = [asset.goodsName, asset.brandName, asset.serialNumber, asset.model, asset.specification]
  return (
    (['brandId', 'warehouseId', 'ownerType'] as const).every(key => is(query[key], asset[key])) &&
    isAmong(query.goodsIdList, asset.goodsId) &&
    texts.some(text => text?.toLowerCase().includes(query.fuzzyKeyword?.toLowerCase() ?? '')) &&
    isWithinDays(asset.purchaseDate, query.purchaseDateBegin, query.purchaseDateEnd) &&
    isWithinDays(asset.warrantyDate, query.warrantyDateBegin, query.warrantyDateEnd)
  )
}

function listStock(query: AssetQuery, context: Context) {
  // Stock is what lies in the company's warehouses, so goods that stand in rooms don't appear.
  const records = warehousesOf(context).flatMap(({ id }) => recordsIn(context.store, id))
  // Scrap is kept in warehouses too, and has to be left out here.
  const assets = newestFirst(records.filter(({ place }) => !place.isScrap)).map(row => toAsset(context.store, row))
  const found = assets.filter(asset => matches(asset, query))
  return page(found, query)
}

/**
 * Looking the place up first means that an unknown warehouse or room fails before any goods move.
 */
const findPlace = (context: Context, { locationType, houseId, warehouseId }: AssetDestination): GoodsPlace =>
  locationType === GoodsLocation.warehouse
    ? { warehouseId: findWarehouse(context, warehouseId).id }
    : { roomId: findRoom(context, houseId).id }

export const readHandlers = [
  answer(warehouseList, (_query, context) => warehousesOf(context).map(({ id, name }) => ({ id, name }))),
  answer(assetsList, listStock),
  answer(listWarehouseIdleAssets, listStock),
  answer(listForHouse, ({ houseId }, context) => {
    const { store } = context
    const room = findRoom(context, houseId)
    // For a whole home the goods of all its rooms are gathered; for a single room, just its own.
    const rooms = isHome(room) ? store.houses.rooms.by('home', room.id) : [room]
    return rooms.flatMap(({ id }) => recordsIn(store, id)).map(record => toAsset(store, record))
  }),
  answer(listForHouseGoods, ({ houseId, goodsId }, context) =>
    recordsIn(context.store, findRoom(context, houseId).id)
      .filter(({ details }) => details.goodsId === goodsId)
      .map(record => toAsset(context.store, record)),
  ),
  answer(assetsView, ({ id }, context) => toAsset(context.store, findGoods(context, id))),
  answer(assetsOperateRecordList, (query, context) => {
    // The map makes a new array, so the reversal below, which works in place, leaves the stored
    // history in its order.
    const events = findGoods(context, query.assetsId).history.map(({ empId, ...event }) => ({
      ...event,
      createrName: staffOf(context.store, empId).name,
    }))
    // History is appended oldest first, so it is turned round before paging to put the latest on
    // page one.
    return page(events.reverse(), query)
  }),
]

export const entryHandlers = withRight('mk_assets_management_tjwp', [
  answer(batchAdd, ({ assetsAddFormList }, context) => {
    const { tenantId } = context.me.enterprise
    for (const form of assetsAddFormList) {
      // The form also carries its place and quantity, but addGoods keeps just the descriptive
      // fields. Equal goods in the same place join: 5 chairs and then 3 more make one record of 8.
      const pieces = { tenantId, details: form, quantity: form.quantity, place: findPlace(context, form) }
      addGoods(context.store, pieces, deedOf(context))
    }
  }),
  answer(assetsEdit, (form, context) => {
    const record = findGoods(context, form.id)
    // Checked before anything is assigned, so a bad quantity leaves the record as it was.
    const quantity = requirePieces(form.quantity)
    // Has to be built while the record still holds the old quantity: going from 5 to 3 gives
    // "数量由5改为3". An unchanged quantity adds no remark.
    const recount = quantity === record.quantity ? undefined : `数量由${record.quantity}改为${quantity}`
    // The count is set outright and the record stays separate, even if its details now equal those
    // of another.
    Object.assign(record, { quantity, details: readDetails(form) })
    logGoods(context.store, record, form.isChecked ? '核对物品' : '编辑物品', deedOf(context, recount))
  }),
  answer(assetsDelete, ({ id }, context) => context.store.goods.records.remove(findGoods(context, id))),
])

export const movingHandlers = withRight('mk_assets_management_dp', [
  answer(batchAllocate, ({ allocateDataList }, context) => {
    // Unlike the request below, this one refuses goods that are not in a warehouse.
    for (const { id, houseId, quantity } of allocateDataList) giveOut(context, id, quantity, findRoom(context, houseId))
  }),
  answer(assetsAllocate, ({ id, allocateDataList, remark }, context) => {
    // One record serves all the lines, and its quantity falls with each. If a line takes the last
    // piece, the record leaves the store but is still held here with 0 pieces, so a further line
    // fails for lack of stock.
    const record = findGoods(context, id)
    for (const line of allocateDataList)
      moveGoods(context.store, record, line.quantity, findPlace(context, line), deedOf(context, remark))
  }),
  answer(assetsScrapped, ({ id, scrappedDataList }, context) => {
    const { store } = context
    const [record, deed] = [findGoods(context, id), deedOf(context)]
    for (const { scrappedType, warehouseId, quantity } of scrappedDataList) {
      // Discarded pieces leave the books. The others move to the scrap of a warehouse, which may
      // be the one they lie in, because the scrap flag makes it a different place.
      if (scrappedType === ScrapType.discarded) takeGoods(store, record, quantity, '丢弃', deed)
      else
        moveGoods(store, record, quantity, { warehouseId: findWarehouse(context, warehouseId).id, isScrap: true }, deed)
    }
  }),
  answer(assetsLost, ({ id, quantity }, context) => {
    // Lost pieces go nowhere, and once none are left the record and its history disappear too.
    takeGoods(context.store, findGoods(context, id), quantity, '丢失', deedOf(context))
  }),
])
