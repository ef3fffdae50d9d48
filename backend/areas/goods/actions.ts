import { isDeepStrictEqual } from 'node:util'
import type { GoodsDetails, GoodsOfKind } from '@/areas/goods/api'
import { GoodsOwner } from '@/areas/goods/codes'
import { requireAmount, requireRight } from '../../checks'
import { fail, type Context } from '../../context'
import type { Store } from '../../store'
import type { Room } from '../houses/model'
import type { GoodsPlace, GoodsRecord } from './model'
import { findGoods, goodsCounts, kindOf, nameOfPlace, recordsIn } from './state'

/** Who does it, and what the record's history says beside it. */
export interface Deed {
  empId: string
  remark?: string
}

export function requirePieces(quantity: unknown): number {
  const pieces = Number(quantity)
  return Number.isSafeInteger(pieces) && pieces > 0 ? pieces : fail('请输入正确的数量')
}

/** Only what was filled in is kept, so that equal goods compare as equal. */
export function readDetails(form: GoodsDetails): GoodsDetails {
  const { goodsId, ownerType, warrantyContact } = form
  const { brandId, specification, model, serialNumber, comment, purchaseDate, warrantyDate } = form
  const optional = {
    ...{ brandId, specification, model, serialNumber, comment, purchaseDate, warrantyDate, warrantyContact },
    unitPrice: requireAmount(form.unitPrice ?? 0, '单价', { min: 0 }),
    picIdList: form.picIdList?.length ? form.picIdList : undefined,
  }
  return { goodsId, ownerType, ...Object.fromEntries(Object.entries(optional).filter(([, value]) => value)) }
}

export function logGoods(store: Store, record: GoodsRecord, text: string, { empId, remark }: Deed): void {
  const content = remark ? `${text}（${remark}）` : text
  record.history.push({ id: store.newId(), content, createTime: store.now(), empId })
}

type Pieces = Pick<GoodsRecord, 'tenantId' | 'details' | 'quantity' | 'place'>

/** Pieces join their equals where there are some. */
function putDown(store: Store, { tenantId, details, quantity, place }: Pieces): GoodsRecord {
  const equal = recordsIn(store, place.roomId ?? place.warehouseId).find(
    other => other.place.isScrap === place.isScrap && isDeepStrictEqual(other.details, details),
  )
  const fresh = { tenantId, details, place, quantity: 0, createTime: store.now(), history: [] }
  const record = equal ?? store.goods.records.add({ id: store.newId(), ...fresh })
  record.quantity += quantity
  return record
}

/** New goods, bought or found, in a room or a warehouse. */
export function addGoods(store: Store, pieces: Pieces, deed: Deed): GoodsRecord {
  const quantity = requirePieces(pieces.quantity)
  const record = putDown(store, { ...pieces, quantity, details: readDetails(pieces.details) })
  logGoods(store, record, `添加${quantity}件`, deed)
  return record
}

/** Takes pieces out of a record; `how` names it in the history: "丢弃". */
export function takeGoods(store: Store, record: GoodsRecord, quantity: number, how: string, deed: Deed): number {
  const pieces = requirePieces(quantity)
  if (pieces > record.quantity) fail(`${kindOf(record.details.goodsId)!.name}数量不足，仅剩${record.quantity}件`)
  record.quantity -= pieces
  logGoods(store, record, `${how} ${pieces}件`, deed)
  if (record.quantity === 0) store.goods.records.remove(record)
  return pieces
}

/** Answers the record in which the pieces stand now. */
export function moveGoods(store: Store, from: GoodsRecord, quantity: number, place: GoodsPlace, deed: Deed) {
  if (from.place.isScrap) fail('物品已报废')
  if (isDeepStrictEqual(from.place, place)) fail('调配地址不能是物品当前所在位置')
  const verb = place.isScrap ? '报废' : '调配'
  const past = [...from.history]
  const pieces = takeGoods(store, from, quantity, `${verb}至${nameOfPlace(store, place)}`, deed)
  const record = putDown(store, { ...from, quantity: pieces, place })
  // A record that has moved as a whole keeps its past.
  if (from.quantity === 0 && !record.history.length) record.history = past
  logGoods(store, record, `从${nameOfPlace(store, from.place)}${verb}而来 ${pieces}件`, deed)
  return record
}

/** Gives out pieces of a warehouse's stock to a room: the stock picker, a house form, a delivery. */
export function giveOut(context: Context, id: string, quantity: number, room: Room): GoodsRecord {
  const record = findGoods(context, id)
  if (!record.place.warehouseId) fail('物品已不在库房')
  return moveGoods(context.store, record, quantity, { roomId: room.id }, { empId: context.me.employee.empId })
}

/** Puts into a new room what its form lists: new records are added, those of a warehouse are given out. */
export function furnish(context: Context, room: Room, kinds: readonly GoodsOfKind[] = []): void {
  const { store, me } = context
  for (const form of kinds.flatMap(kind => kind.assetsList)) {
    requireRight(context, form.id ? 'mk_assets_management_dp' : 'mk_assets_management_tjwp')
    const pieces = { tenantId: room.home.tenantId, details: form, quantity: form.quantity, place: { roomId: room.id } }
    if (form.id) giveOut(context, form.id, form.quantity, room)
    else addGoods(store, pieces, { empId: me.employee.empId })
  }
}

/** Nothing is known of it but its kind: it was only counted in a room's configuration. */
const isOnlyCounted = ({ details: { goodsId: _kind, ownerType: _owner, ...known } }: GoodsRecord) =>
  Object.keys(known).length === 0

/** Goods that are on record go back to the company's first warehouse, so that nothing of value just disappears. */
function takeFromRoom(store: Store, record: GoodsRecord, quantity: number, deed: Deed): void {
  const [warehouse] = store.goods.warehouses.by('tenant', record.tenantId)
  if (warehouse && !isOnlyCounted(record)) moveGoods(store, record, quantity, { warehouseId: warehouse.id }, deed)
  else takeGoods(store, record, quantity, '移除', deed)
}

/** Makes the room hold so many pieces of each kind, and none of the other kinds. */
export function setGoodsCounts(store: Store, room: Room, counts: { id: string; quantity: number }[], empId: string) {
  const deed = { empId, remark: '修改物品配置' }
  for (const { id: goodsId, quantity: present } of goodsCounts(store, room.id)) {
    const wanted = counts.find(({ id }) => id === goodsId)
    let surplus = present - (wanted ? requirePieces(wanted.quantity) : 0)
    const details = { goodsId, ownerType: GoodsOwner.company }
    if (surplus < 0)
      addGoods(store, { tenantId: room.home.tenantId, details, quantity: -surplus, place: { roomId: room.id } }, deed)
    const records = recordsIn(store, room.id).filter(record => record.details.goodsId === goodsId)
    for (const record of records.sort((one, other) => Number(isOnlyCounted(other)) - Number(isOnlyCounted(one)))) {
      const pieces = Math.min(surplus, record.quantity)
      if (pieces > 0) takeFromRoom(store, record, pieces, deed)
      surplus -= pieces
    }
  }
}

/** Empties a room that ceases to exist: into the room that takes its place, or else into the warehouse. */
export function clearRoom(store: Store, room: Room, heir?: Room): void {
  const deed = { empId: room.home.maintainerId, remark: '房间已删除' }
  for (const record of [...recordsIn(store, room.id)]) {
    if (heir) moveGoods(store, record, record.quantity, { roomId: heir.id }, deed)
    else takeFromRoom(store, record, record.quantity, deed)
  }
}
