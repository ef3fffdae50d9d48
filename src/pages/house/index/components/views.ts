/** The ways to look at houses in communities, by the number that routes and the saved default carry. */
export const views = [
  { type: 1, name: '房态（按小区）', icon: 'layout-grid' },
  { type: 2, name: '房态（按房源）', icon: 'grid-2x2' },
  { type: 3, name: '列表', icon: 'list' },
] as const

export const VIEW_MARK = 'HOUSE_DECENTRALIZED_LIST_PAGE_APP'
