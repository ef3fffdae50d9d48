import type { CodeOf } from '@/core/codes'

export const GoodsOwner = { company: 1, landlord: 2 } as const
export type GoodsOwner = CodeOf<typeof GoodsOwner>
export const goodsOwners = [
  { id: GoodsOwner.company, name: '公司' },
  { id: GoodsOwner.landlord, name: '业主' },
] as const

export const GoodsLocation = { house: 1, warehouse: 2 } as const
export type GoodsLocation = CodeOf<typeof GoodsLocation>

/** Scrap that is kept in a warehouse is never given out again. */
export const GoodsStatus = { usable: 1, scrapped: 2 } as const
export type GoodsStatus = CodeOf<typeof GoodsStatus>

export const ScrapType = { toWarehouse: 1, discarded: 2 } as const
export type ScrapType = CodeOf<typeof ScrapType>

/** A house form that is being filled: the goods screens hand their records back to it. */
export type GoodsFormMode = 'whole' | 'hezuRoom' | 'hezuPublic'
/** A house that exists: the goods screens save at once. In a shared one each record chooses its room. */
export type GoodsHouseMode = 'wholeDetail' | 'shareDetail' | 'single'
export type GoodsMode = GoodsFormMode | GoodsHouseMode
