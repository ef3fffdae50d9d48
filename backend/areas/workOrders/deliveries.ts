import { isBought } from '@/areas/workOrders/rules/goods'
import { requireAmount } from '../../checks'
import { fail } from '../../context'
import type { Store } from '../../store'
import { billFee, checkedFee } from './fees'
import type { WorkOrder } from './model'

export function checkDelivery(_store: Store, order: WorkOrder): void {
  for (const goods of order.completion?.actualGoodsList ?? []) {
    if (!goods.quantity) fail('请输入数量')
    requireAmount(goods.totalPrice, '物品总价', { min: 0 })
  }
}

export function handOverGoods(store: Store, _by: string, order: WorkOrder): void {
  order.goodsFees = (order.completion?.actualGoodsList ?? [])
    .filter(goods => isBought(goods) && goods.totalPrice)
    .map(goods => billFee(store, order, checkedFee(store, { ...goods, money: goods.totalPrice })))
}
