import type { GoodsDetails } from '@/areas/goods/api'
import { GoodsOwner } from '@/areas/goods/codes'
import { formatDate } from '@/core/date'
import { toFen } from '@/core/money'
import { addDays, addMonths, at, HOUR, today } from '../../clock'
import { entryId } from '../../core/dictionaries'
import type { Store } from '../../store'
import { isLettable } from '../houses/rooms'
import { MAIN_COMPANY, SECOND_COMPANY } from '../houses/seed/stage'
import { addGoods } from './actions'
import type { GoodsPlace } from './model'
import { goodsKinds } from './state'

const articles = {
  床: ['林氏木业', '1.5米', 1280],
  床垫: ['顾家', '1.5米 乳胶', 860],
  衣柜: ['宜家', '双门', 899],
  书桌: ['宜家', '1.2米', 399],
  沙发: ['顾家', '三人位', 2399],
  餐桌: ['林氏木业', '四人位', 760],
  空调: ['格力', '1.5匹 变频', 2699],
  冰箱: ['海尔', '218升', 1499],
  洗衣机: ['海尔', '8公斤 滚筒', 1699],
  热水器: ['美的', '60升', 1099],
  微波炉: ['美的', '20升', 349],
  路由器: ['小米', 'AX3000', 199],
} as const
type Article = keyof typeof articles

const inRooms: Article[] = ['床', '衣柜', '书桌', '空调']
const inPublicAreas: Article[] = ['沙发', '餐桌', '冰箱', '洗衣机']
const warehouses: [id: string, tenantId: string, name: string, stock: Partial<Record<Article, number>>][] = [
  ['wh1', MAIN_COMPANY, '西湖总仓', { 床: 6, 床垫: 10, 衣柜: 4, 书桌: 8, 空调: 3, 热水器: 2, 路由器: 12 }],
  ['wh2', MAIN_COMPANY, '滨江门店库房', { 床垫: 3, 沙发: 1, 冰箱: 2, 洗衣机: 2, 微波炉: 5 }],
  ['wh3', SECOND_COMPANY, '总部库房', { 床: 2, 空调: 1 }],
]

export function seedGoods(store: Store): void {
  function buy(
    article: Article,
    quantity: number,
    place: GoodsPlace,
    daysAgo: number,
    tenantId: string,
    empId: string,
  ) {
    const [brand, specification, price] = articles[article]
    const time = addDays(today(store), -daysAgo) + 10 * HOUR
    const details: GoodsDetails = {
      goodsId: goodsKinds.find(({ name }) => name === article)!.id,
      // Flats are handed over with their air conditioners.
      ownerType: article === '空调' && place.roomId ? GoodsOwner.landlord : GoodsOwner.company,
      brandId: brandIds[brand],
      specification,
      unitPrice: toFen(price),
      purchaseDate: formatDate(time),
      warrantyDate: formatDate(addMonths(time, 36)),
    }
    addGoods(at(store, time), { tenantId, details, quantity, place }, { empId })
  }
  const brandIds = Object.fromEntries(Object.values(articles).map(([brand]) => [brand, entryId('goodsBrand', brand)]))

  for (const room of store.houses.rooms.all()) {
    const { tenantId, maintainerId } = room.home
    for (const article of isLettable(room) ? inRooms : inPublicAreas)
      buy(article, 1, { roomId: room.id }, 400, tenantId, maintainerId)
  }
  for (const [id, tenantId, name, stock] of warehouses) {
    store.goods.warehouses.add({ id, tenantId, name })
    const keeperId = store.houses.rooms.by('tenant', tenantId)[0]!.home.maintainerId
    Object.entries(stock).forEach(([article, quantity], index) =>
      buy(article as Article, quantity, { warehouseId: id }, 20 + index * 9, tenantId, keeperId),
    )
  }
}
