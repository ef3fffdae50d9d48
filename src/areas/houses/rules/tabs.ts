/*
 * Defines the tabs of a house's detail page and the lists inside them, and picks the tabs that a
 * person's marks open. Tabs with marked lists inside gather their marks from those lists, so a
 * mark added to a list also opens its tab. The house decides as well: a partner's house and a
 * public place get fewer tabs, whatever marks are held.
 */
import type { HeldMarks, Mark } from '@/core/marks'
import { DetailTab, HouseType, MoneyList, RecordsList } from '../codes'
import { isPublicPlace } from './identity'
import { houseMark } from './rights'

/** One list behind a tab that has several. */
export interface HouseSubTab {
  value: number
  name: string
  /**
   * Without one the list asks for no mark of its own.
   */
  mark?: Mark
}

export interface HouseTab {
  value: number
  label: string
  /** Any one of them opens it; without any it is open to everybody. */
  marks: readonly Mark[]
}

export const workOrderTabs: readonly HouseSubTab[] = [
  { value: 1, name: '维修', mark: 'mk_workorder_repair_ck' },
  { value: 2, name: '保洁', mark: 'mk_workorder_clean_ck' },
  { value: 3, name: '配货', mark: 'mk_workorder_distribution_ck' },
  { value: 4, name: '其他工单', mark: 'mk_workorder_universal_ck' },
]
export const applicationTabs: readonly HouseSubTab[] = [
  { value: 1, name: '换房', mark: 'mk_room_change_apply' },
  { value: 2, name: '退房', mark: 'mk_room_quit_apply' },
  { value: 3, name: '续租', mark: 'mk_room_extend_apply_ck' },
  { value: 4, name: '转租', mark: 'mk_room_sublet_apply_ck' },
]
/**
 * The gas meters have no mark, so they add nothing to what opens the devices tab: one of the other
 * four marks is needed for that.
 */
export const deviceTabs: readonly HouseSubTab[] = [
  { value: 6, name: '门锁', mark: 'mk_smartDevices_doorLoc_ck' },
  { value: 7, name: '门禁', mark: 'mk_smartDevices_entranceGuard_ck' },
  { value: 1, name: '电表', mark: 'mk_smartDevices_electric_ck' },
  { value: 2, name: '水表', mark: 'mk_smartDevices_water_ck' },
  { value: 3, name: '燃气表' },
]
/** Whoever sees the tab sees both. */
export const moneyTabs: readonly HouseSubTab[] = [
  { value: MoneyList.bills, name: '账单' },
  { value: MoneyList.flows, name: '流水' },
]

/** What is written down about a house. */
export const recordTabs = ({ houseType }: { houseType: number }): readonly HouseSubTab[] => [
  { value: RecordsList.followUps, name: '跟进' },
  { value: RecordsList.rent, name: '租金修改' },
  { value: RecordsList.lock, name: '锁房' },
  { value: RecordsList.steward, name: '维护人修改' },
  { value: RecordsList.status, name: '状态变更' },
  { value: RecordsList.inspections, name: '巡检' },
  { value: RecordsList.handover, name: '交割信息' },
  ...(houseType === HouseType.centralized ? [{ value: RecordsList.details, name: '房源修改记录' }] : []),
]

/**
 * A list without a mark becomes an empty array, which flatMap drops. Five device lists thus give
 * four marks. Were no list marked, the result would be empty and the tab open to everybody.
 */
const marksOf = (tabs: readonly HouseSubTab[]) => tabs.flatMap(({ mark }) => mark ?? [])

/** The tabs of a house's detail that the marks open, in their order. What is seen of a partner's house is the first alone. */
export function houseTabs(house: { houseType: number; isCooperation?: number }, marks: HeldMarks): HouseTab[] {
  // Its empty marks let it pass the filter below for everyone.
  const information: HouseTab = { value: DetailTab.information, label: '房源信息', marks: [] }
  const devices: HouseTab = { value: DetailTab.devices, label: '智能设备', marks: marksOf(deviceTabs) }
  // Only the mark for the records depends on the kind of house; the others are the same for all.
  const business: HouseTab[] = [
    { value: DetailTab.records, label: '房源记录', marks: [houseMark('records', house)] },
    { value: DetailTab.checkIns, label: '入住信息', marks: ['mk_house_check_in'] },
    { value: DetailTab.reservations, label: '预定信息', marks: ['mk_house_book'] },
    { value: DetailTab.tenantContracts, label: '租客合同', marks: ['mk_contract_renter'] },
    { value: DetailTab.ownerContracts, label: '业主合同', marks: ['mk_contract_owner'] },
    { value: DetailTab.money, label: '财务账单', marks: ['mk_fin_bill', 'mk_fin_bill_detail', 'mk_fin_bill_flow'] },
    { value: DetailTab.workOrders, label: '租后服务', marks: marksOf(workOrderTabs) },
    { value: DetailTab.applications, label: '退转换续', marks: marksOf(applicationTabs) },
    { value: DetailTab.appointments, label: '预约入住', marks: ['mk_room_check_in_apply_ck'] },
    { value: DetailTab.listings, label: '历史上下架', marks: ['mk_extension_promotion_lsjl'] },
  ]
  // Returns before any mark is looked at, so even somebody who holds them all sees one tab here.
  if (house.isCooperation) return [information]
  // A public place has no tabs about tenants, contracts or money, so the business tabs are left
  // out before the marks are asked.
  const tabs = isPublicPlace(house) ? [information, devices] : [information, devices, ...business]
  // One mark is enough: whoever holds just 'mk_fin_bill_flow' gets the money tab.
  return tabs.filter(tab => tab.marks.length === 0 || tab.marks.some(mark => marks.has(mark)))
}
