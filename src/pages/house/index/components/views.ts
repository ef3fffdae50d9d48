import { InventoryLayout } from '@/areas/houses/codes'

/** The ways to look at houses in communities. */
export const views = [
  { type: InventoryLayout.byCommunity, name: '房态（按小区）', icon: 'layout-grid' },
  { type: InventoryLayout.byHouse, name: '房态（按房源）', icon: 'grid-2x2' },
  { type: InventoryLayout.list, name: '列表', icon: 'list' },
] as const

export const VIEW_MARK = 'HOUSE_DECENTRALIZED_LIST_PAGE_APP'
