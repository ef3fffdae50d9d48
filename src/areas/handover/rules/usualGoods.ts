import type { GoodsLine, PropertyDelivery } from '../api'
import { ValueType } from '../codes'

const names = [
  '床 床头柜 床垫 衣柜 书桌 书架 椅子 空调 空调遥控器 房间门钥匙 门禁卡 电视 电视遥控器 机顶盒 机顶盒遥控器 热水壶 穿衣镜',
  '窗帘 晾衣架 台灯 垃圾桶 接线板 鞋柜 电视柜 沙发 茶几 冰箱 洗衣机 路由器 热水器 微波炉 油烟机 厨宝 浴霸 灶具 餐桌 餐椅 智能锁',
].flatMap(row => row.split(' '))

const usualLine = (name: string): GoodsLine => ({
  name,
  value: 0,
  valueType: ValueType.count,
  selected: true,
  comment: '',
})

/** A house that is taken in has no goods on record yet: the usual ones are offered to be counted. */
export const withUsualGoods = (record: PropertyDelivery): PropertyDelivery =>
  record.id || record.roomGoodsDeliveryList.length ? record : { ...record, roomGoodsDeliveryList: names.map(usualLine) }
