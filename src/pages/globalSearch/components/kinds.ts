import type { SearchKind } from '@/areas/search/api'
import type { Mark } from '@/core/marks'
import type { Route } from '@/core/navigation'

export interface Kind {
  key: SearchKind
  name: string
  /** Houses have none: each kind of house has a detail of its own. */
  route?: Route
  /** Kinds with a mark share a strip of tabs. */
  mark?: Mark
  /** What the row's amount is called. */
  money?: string
}

export const kinds: readonly Kind[] = [
  { key: 'house', name: '房源', money: '租金' },
  { key: 'reserve', name: '预定', route: 'pages/reserve/detail', money: '定金' },
  { key: 'tenantContract', name: '租客合同', route: 'pages/contract/tenant/detail', money: '租金' },
  { key: 'ownerContract', name: '业主合同', route: 'pages/ownerContract/detail', money: '租金' },
  { key: 'bill', name: '账单', route: 'pages/bill/billDetail', money: '金额' },
  { key: 'repair', name: '维修', route: 'pages/plugin/repairDetail', mark: 'mk_workorder_repair_ck' },
  { key: 'cleaning', name: '保洁', route: 'pages/plugin/cleaningDetail', mark: 'mk_workorder_clean_ck' },
  {
    key: 'distribution',
    name: '配货',
    route: 'pages/workorder/distribution/detail',
    mark: 'mk_workorder_distribution_ck',
  },
  { key: 'universal', name: '其他工单', route: 'pages/workorder/universal/detail', mark: 'mk_workorder_universal' },
  { key: 'complaint', name: '投诉', route: 'pages/workorder/complaint/detail', mark: 'mk_workorder_complaint' },
  {
    key: 'roomChange',
    name: '换房申请',
    route: 'pages/contractSubcontract/changeroom/detail',
    mark: 'mk_room_change_apply',
  },
  {
    key: 'cancelroom',
    name: '退租申请',
    route: 'pages/contractSubcontract/cancelroom/detail',
    mark: 'mk_room_quit_apply',
  },
  {
    key: 'extendroom',
    name: '续租申请',
    route: 'pages/contractSubcontract/extendroom/detail',
    mark: 'mk_room_extend_apply',
  },
]
