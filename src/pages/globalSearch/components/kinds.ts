/*
 * A constant table that tells how each kind of record found by a search is labelled, which texts
 * its states have and which detail page it leads to. It holds data only: the state texts come from
 * the areas that own the records, and several kinds share one table, so a change to the work order
 * or application states shows in all of those kinds at once. Whoever reads an entry has to handle
 * its optional fields being absent.
 */
import { applyStates } from '@/areas/afterRent/codes'
import { billStates } from '@/areas/bills/codes'
import { roomStates } from '@/areas/houses/codes'
import { ownerStates } from '@/areas/ownerContracts/codes'
import { bookStates } from '@/areas/reservations/codes'
import type { SearchKind } from '@/areas/search/api'
import { tenantStates } from '@/areas/tenantContracts/codes'
import { orderStates } from '@/areas/workOrders/codes'
import type { StateLooks } from '@/core/codes'
import type { Mark } from '@/core/marks'
import type { Route } from '@/core/navigation'

export interface Kind {
  key: SearchKind
  name: string
  /**
   * Partial, so a state number may have no entry and a lookup has to allow for undefined. The key
   * is a plain number because the tables of different areas, each with its own codes, have to fit
   * this one field.
   */
  states: Partial<StateLooks<number>>
  /** Houses have none: each kind of house has a detail of its own. */
  route?: Route
  /** Kinds with a mark share a strip of tabs. */
  mark?: Mark
  /** What the row's amount is called. */
  money?: string
  /** Whoever lacks it sees the phone numbers masked. Of a bill, that depends on its party. */
  phoneMark?: Mark
}

/**
 * The type checks each key but not that every search kind appears, or appears once, so a new kind
 * has to be added by hand. The first five entries carry no mark; the eight from `repair` on each
 * carry one and so belong to the strip of tabs.
 */
export const kinds: readonly Kind[] = [
  { key: 'house', name: '房源', states: roomStates, money: '租金', phoneMark: 'mk_contract_tenant_zkdh' },
  {
    key: 'reserve',
    name: '预定',
    states: bookStates,
    route: 'pages/reserve/detail',
    money: '定金',
    phoneMark: 'mk_contract_reserve_zkdh',
  },
  {
    key: 'tenantContract',
    name: '租客合同',
    states: tenantStates,
    route: 'pages/contract/tenant/detail',
    money: '租金',
    phoneMark: 'mk_contract_tenant_zkdh',
  },
  {
    key: 'ownerContract',
    name: '业主合同',
    states: ownerStates,
    route: 'pages/ownerContract/detail',
    money: '租金',
    phoneMark: 'mk_contract_owner_yzdh',
  },
  { key: 'bill', name: '账单', states: billStates, route: 'pages/bill/billDetail', money: '金额' },
  {
    key: 'repair',
    name: '维修',
    states: orderStates,
    route: 'pages/plugin/repairDetail',
    mark: 'mk_workorder_repair_ck',
    phoneMark: 'mk_workorder_repair_ckbxrdh',
  },
  {
    key: 'cleaning',
    name: '保洁',
    states: orderStates,
    route: 'pages/plugin/cleaningDetail',
    mark: 'mk_workorder_clean_ck',
    phoneMark: 'mk_workorder_clean_cksqrdh',
  },
  {
    key: 'distribution',
    name: '配货',
    states: orderStates,
    route: 'pages/workorder/distribution/detail',
    mark: 'mk_workorder_distribution_ck',
    phoneMark: 'mk_workorder_distribution_cksqrdh',
  },
  {
    key: 'universal',
    name: '其他工单',
    states: orderStates,
    route: 'pages/workorder/universal/detail',
    mark: 'mk_workorder_universal',
    phoneMark: 'mk_workorder_universal_cksqrdh',
  },
  {
    key: 'complaint',
    name: '投诉',
    states: orderStates,
    route: 'pages/workorder/complaint/detail',
    mark: 'mk_workorder_complaint',
  },
  {
    key: 'roomChange',
    name: '换房申请',
    states: applyStates,
    route: 'pages/contractSubcontract/changeroom/detail',
    mark: 'mk_room_change_apply',
  },
  {
    key: 'cancelroom',
    name: '退租申请',
    states: applyStates,
    route: 'pages/contractSubcontract/cancelroom/detail',
    mark: 'mk_room_quit_apply',
  },
  {
    key: 'extendroom',
    name: '续租申请',
    states: applyStates,
    route: 'pages/contractSubcontract/extendroom/detail',
    mark: 'mk_room_extend_apply',
  },
]
