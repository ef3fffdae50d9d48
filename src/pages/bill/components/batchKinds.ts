/*
 * Describes, for each kind of party, what can be chosen in a batch: the counting word, the request
 * that lists the rows and the filters above them. Tenants and owners share one builder and differ
 * in wording and contract states; houses have a definition of their own. The screen gets all three
 * together from batchKind, so they always match.
 */
import { listSelectHouse, listSelectOwners, listSelectTenants } from '@/areas/bills/api/pickers'
import { BillParty, OwnerStanding, TenantStanding } from '@/areas/bills/codes'
import { HouseType, RoomStatus } from '@/areas/houses/codes'
import { all, custom, days, thisMonth } from '@/components/filter/quickOptions'
import { deptEmpTab, signerTab } from '@/components/filter/tabs'
import type { FilterDefinition, FilterOption } from '@/components/filter/types'

const PLACE = '房源编号/房源地址/项目地址/门牌号'
/**
 * Labels are the keys, and they appear in the order written, after the choice for all.
 */
const options = (values: Record<string, FilterOption['value']>): FilterOption[] => [
  all,
  ...Object.entries(values).map(([label, value]) => ({ label, value })),
]

export const houseTypeFilter = {
  key: 'houseType',
  title: '房源类型',
  list: options({ 整租: HouseType.whole, 合租: HouseType.shared, '独栋(集中)': HouseType.centralized }),
}

/**
 * Each pair is a lower and an upper bound in yuan. Neighbours share a bound, so 1500 belongs to
 * two ranges. The empty string leaves the last range open at the top.
 */
const prices = options({
  '≤1000元': [0, 1000],
  '1000-1500元': [1000, 1500],
  '1500-2000元': [1500, 2000],
  '2000-3000元': [2000, 3000],
  '3000-5000元': [3000, 5000],
  '5000-8000元': [5000, 8000],
  '＞8000元': [8000, ''],
})

const ofHouses: FilterDefinition = {
  search: { placeholder: PLACE },
  titleArr: [
    deptEmpTab,
    {
      key: 'status',
      title: '房源状态',
      list: options({
        空置: RoomStatus.vacant,
        已租: RoomStatus.let,
        配置: RoomStatus.configuring,
        关闭: RoomStatus.closed,
      }),
      toggles: [
        { key: 'isHasBook', label: '有预定' },
        { key: 'isLocked', label: '有锁房' },
      ],
    },
  ],
  moreTitleArr: [
    houseTypeFilter,
    {
      key: ['actualPriceBegin', 'actualPriceEnd'],
      title: '出租价钱',
      fen: true,
      isOpenAtZero: true,
      list: [...prices, { ...custom, type: 'money' }],
    },
    { key: 'mainRoom', title: '展示类型', list: options({ 展示整套: 1 }) },
  ],
}

/**
 * The word for the person goes into the search hint twice: 租客 gives 租客姓名/租客电话, followed by the
 * places.
 */
const ofPeople = (who: string, states: Record<string, number>): FilterDefinition => ({
  search: { placeholder: `${who}姓名/${who}电话/${PLACE}` },
  titleArr: [signerTab, { key: 'status', title: '合同状态', list: options(states) }],
  moreTitleArr: [
    { type: 'billType', key: ['beginTime', 'endTime'], title: '合同周期' },
    {
      key: ['signTimeStart', 'signTimeEnd'],
      title: '签约时间',
      list: [all, days('近3天', -2, 0), days('近7天', -6, 0), thisMonth('本月内'), custom],
    },
  ],
})

/** What several can be chosen of. */
export function batchKind(party: number) {
  if (party === BillParty.tenant) {
    const { underContract, left } = TenantStanding
    const definition = ofPeople('租客', { 合约中: underContract, 已退租: left })
    return { unit: '个租客', ask: listSelectTenants, definition }
  }
  // Owners have a state more than tenants: a contract still to be signed.
  if (party === BillParty.owner) {
    const { toSign, underContract, left } = OwnerStanding
    const definition = ofPeople('业主', { 待签字: toSign, 合约中: underContract, 已退租: left })
    return { unit: '个业主', ask: listSelectOwners, definition }
  }
  // Any other party ends up here and gets houses, so a new kind of party needs a branch above.
  return { unit: '间房', ask: listSelectHouse, definition: ofHouses }
}
