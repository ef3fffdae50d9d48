import type { Area } from '../../area'
import { entryHandlers, movingHandlers, readHandlers } from './handlers'
import { createGoodsData, type GoodsData } from './model'
import { seedGoods } from './seed'

declare module '../../store' {
  interface Records {
    goods: GoodsData
  }
}

export const goods: Area = {
  records: () => ({ goods: createGoodsData() }),
  seed: seedGoods,
  seedAfter: ['houses'],
  handlers: [readHandlers, entryHandlers, movingHandlers],
}
