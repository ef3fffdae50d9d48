import type { ActualGoods, ExpenseItem } from '@/areas/workOrders/api/records'
import { OrderStatus } from '@/areas/workOrders/codes'
import { isPaidOut } from '@/areas/workOrders/rules/fees'
import { goodsText, isBought } from '@/areas/workOrders/rules/goods'
import { requireAmount } from '../../checks'
import { fail } from '../../context'
import type { Store } from '../../store'
import { addGoods, moveGoods, readDetails, requirePieces } from '../goods/actions'
import type { GoodsRecord } from '../goods/model'
import { billFee, checkedFee, debtorOf } from './fees'
import type { WorkOrder } from './model'
import { titleOf } from './state'

// What a delivery has brought counts once the order is closed: work that is sent back has moved nothing.

const goodsOf = (order: WorkOrder) => order.completion?.actualGoodsList ?? []

const detailsOf = ({ goodsSubId = '', ownerType, price }: ActualGoods) => ({
  goodsId: goodsSubId,
  ownerType,
  unitPrice: price,
})

function stockOf(store: Store, order: WorkOrder, goods: ActualGoods): GoodsRecord {
  const record = store.goods.records.get(goods.assetsId)
  const isAtHand = record?.tenantId === order.tenantId && record.place.warehouseId && !record.place.isScrap
  return isAtHand ? record : fail(`${goodsText(goods)}已不在库房，请重新调配`)
}

/** Pieces of a stock that this delivery, or one that waits for its acceptance, has taken. */
const piecesPromised = (store: Store, order: WorkOrder, stock: GoodsRecord): number =>
  store.workOrders
    .by('tenant', order.tenantId)
    .filter(other => other.id === order.id || other.status === OrderStatus.toAccept)
    .flatMap(goodsOf)
    .reduce((pieces, { assetsId, quantity = 0 }) => (assetsId === stock.id ? pieces + quantity : pieces), 0)

/** Only what was bought costs money: the warehouse's goods have been paid for before. */
const costsOf = (store: Store, order: WorkOrder): ExpenseItem[] =>
  goodsOf(order)
    .filter(goods => isBought(goods) && goods.totalPrice)
    .map(goods => {
      const { undertaker, feeSubjectId, payName, payPhone, userId, totalPrice: money } = goods
      const remarks = `${goodsText(goods)}*${goods.quantity}`
      return checkedFee(store, { undertaker, feeSubjectId, payName, payPhone, userId, money, remarks })
    })

/** Refuses at the completion what couldn't be booked at the acceptance. */
export function checkDelivery(store: Store, order: WorkOrder): void {
  for (const goods of goodsOf(order)) {
    requirePieces(goods.quantity)
    requireAmount(goods.totalPrice, '物品总价', { min: 0 })
    readDetails(detailsOf(goods))
    if (isBought(goods)) continue
    if (!order.roomId) fail('工单未关联房源，不能从仓库调配')
    const stock = stockOf(store, order, goods)
    if (piecesPromised(store, order, stock) > stock.quantity)
      fail(`${goodsText(goods)}库存不足，或已被待验收的配货工单占用`)
  }
  for (const cost of costsOf(store, order)) if (!isPaidOut(cost)) debtorOf(store, order, cost.undertaker!)
}

export function furnishRoom(store: Store, empId: string, order: WorkOrder): void {
  const deed = { empId, remark: titleOf(order) }
  const place = { roomId: order.roomId }
  for (const goods of goodsOf(order)) {
    const quantity = goods.quantity!
    if (isBought(goods)) addGoods(store, { tenantId: order.tenantId, details: detailsOf(goods), quantity, place }, deed)
    else moveGoods(store, stockOf(store, order, goods), quantity, place, deed)
  }
}

/** Goods for a typed address come into the room when the order is tied to one. */
export function handOverGoods(store: Store, by: string, order: WorkOrder): void {
  order.goodsFees = costsOf(store, order).map(cost => billFee(store, order, cost))
  if (order.roomId) furnishRoom(store, by, order)
}
