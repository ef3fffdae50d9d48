/** 1 vacant, 2 lived in without a contract, 3 let, 4 being set up, 8 closed. */
export type RoomStatus = 1 | 2 | 3 | 4 | 8

/** What lists of houses can be narrowed to. */
export const roomStatuses = [
  { value: 1, label: '空置' },
  { value: 3, label: '已租' },
  { value: 4, label: '配置' },
  { value: 8, label: '关闭' },
] as const

/** How it stands with whoever rents the room: the business status that lists of houses can be narrowed to. */
export const businessStatuses = [
  { value: 1, label: '待签字' },
  { value: 2, label: '待确认' },
  { value: 3, label: '履约中' },
  { value: 4, label: '预到期' },
  { value: 5, label: '已到期' },
  { value: 6, label: '有收款' },
  { value: 7, label: '有欠款' },
] as const

export type BusinessStatus = (typeof businessStatuses)[number]['value']

/** What the search box can look for, by the number that is sent. */
export const houseKeywords = [
  '综合检索',
  '房源编号',
  '房源地址',
  '门牌号',
  '租客姓名',
  '租客电话',
  '业主姓名',
  '业主电话',
  '标签',
  '备注',
  '入住人姓名',
  '入住人电话',
] as const
