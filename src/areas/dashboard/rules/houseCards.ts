/*
 * Defines the cards about houses, vacancies and signing results, and the links to deals that the
 * contract cards use too. Small helpers build the links, `overview` and `vacantFor` build repeated
 * cells, and `houseCards` puts it all together once, as the module loads. What a person sees is
 * decided later: `dashboardList` drops cards, cells and buttons whose marks they don't hold. A
 * cell's `valueCode` has to match a name in the service's reply, or its figure reads 0.
 */
import { Nature } from '@/areas/analysis/codes'
import { HouseType, RoomStatus } from '@/areas/houses/codes'
import { HouseLink } from '@/areas/houses/rules/openingFilters'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { QUITS } from '@/areas/tenantContracts/rules/list'
import type { QueryOf } from '@/core/navigation'
import { cell, late, periods, soon, to, type CardButton, type CardDefinition, type Definitions } from './card'

/**
 * Taken from the route itself, so a filter that the list of houses doesn't know is refused by the
 * compiler.
 */
type HouseQuery = QueryOf<'pages/house/index/index'>

/**
 * Each link to the list of houses is made here; without a query it carries an empty one.
 */
const houses = (query?: HouseQuery) => to('pages/house/index/index', query)
/**
 * Used in two ways: as a fixed scope in the links of cards about projects alone, and as the
 * `search` of a button on cards that switch between both kinds.
 */
const inProjects = { houseType: HouseType.centralized, allProjects: 1 } as const
/**
 * `as const` keeps the two names literal, as `Mark` requires; plain strings would not fit.
 */
const [SCATTERED, CENTRALIZED] = ['mk_house_decentralized', 'mk_house_centralized'] as const

/** The two kinds of houses have a list each, so that a figure is always about one of them. */
const inventories: CardButton[] = [
  { label: '分散式', value: 1, mark: [SCATTERED] },
  { label: '集中式', value: 2, mark: [CENTRALIZED], search: inProjects },
]

/**
 * Builds the same eight cells for any `scope`, which is spread into every link, the title's
 * included. With an empty scope the links say nothing of the kind of house, and on
 * `HOUSE_OVERVIEW` that is left to the chosen button's `search`. `more` brings what differs: icon,
 * guard and, where there are any, buttons.
 */
function overview(
  name: string,
  scope: HouseQuery,
  more: Pick<CardDefinition, 'icon' | 'mark' | 'btnList'>,
): CardDefinition {
  // `status` is written after the scope and so would win over one given there. It takes room
  // states and the extra values of `HouseLink` alike; booked rooms have a filter of their own,
  // `isHasBook`, and don't go through here.
  const rooms = (status: number) => houses({ ...scope, status })
  return {
    name,
    type: 'HouseOverview',
    titleParams: houses(scope),
    option: [
      cell('已租', 'rentAlready', rooms(RoomStatus.let), { className: 'let' }),
      cell('空置', 'vacant', rooms(RoomStatus.vacant), { className: 'free' }),
      cell('配置', 'disposition', rooms(RoomStatus.configuring), soon),
      cell('关闭', 'closed', rooms(HouseLink.closed)),
      cell('有预定', 'booked', houses({ ...scope, isHasBook: 1 })),
      cell('到期未退', 'expired', rooms(HouseLink.expired), late),
      cell('今日应收', 'dueToday', rooms(HouseLink.dueToday), soon),
      cell('逾期欠费', 'overdue', rooms(HouseLink.overdue), late),
    ],
    tips: [
      '公式中的锁房间数指不对外出租的房间。',
      '已租、空置、配置、关闭合计为全部间数，整租一套计一间。',
      '今日应收、逾期欠费为有相应待收账单的房间数。',
    ],
    ...more,
  }
}

/**
 * The first day names the figure as well as starting the filter: 11 and 20 give `vacant11` and a
 * link from day 11 to day 20. Changing a band's start therefore changes which figure is read.
 * Without an end the band is open, as for '30天以上', which starts at 31 so that day 30 isn't counted
 * in two bands.
 */
const vacantFor = (label: string, vacantDaysBegin: number, vacantDaysEnd?: number, look = {}) =>
  cell(label, `vacant${vacantDaysBegin}`, houses({ status: RoomStatus.vacant, vacantDaysBegin, vacantDaysEnd }), look)

/**
 * `status` takes a kind of signing or `QUITS`, and `terminateTypeList` narrows quits further, as
 * the breach rate does. The fixed `sourceCode` goes along whichever card the link stands on.
 */
export const tenantDeals = (status?: number, terminateTypeList?: number) =>
  to('pages/contract/tenant/index', { sourceCode: 'RENTER_CONTRACT_PERFORMANCE', status, terminateTypeList })
/**
 * Takes the same arguments in the same order as `tenantDeals`, because both fill the `deals` of a
 * `Side` and are called there without knowing which it is.
 */
export const ownerDeals = (status?: number, terminateTypeList?: number) =>
  to('pages/ownerContract/index', { sourceCode: 'OWNER_CONTRACT_PERFORMANCE', status, terminateTypeList })

/**
 * `contracts` is the only thing in which the explanations of the two rankings differ.
 */
const rankingTips = (contracts: string) => [
  `按本月已签字的${contracts}份数排名，计入签约人及其所属部门，已作废的不计。`,
  '按合同开始日：合同在本月开始。按签约日：合同在本月签约。',
]
/**
 * Shared by three cards. The one that also counts bookings spreads it into a new list, so the
 * others don't get its extra line.
 */
const dealTips = ['签约按签约日期统计，含待签字的合同，不含已作废的合同。', '退租按退租日期统计，含正常退和违约退。']

/**
 * One of a card's marks is enough to see it, and its cells are then filtered by their own. Someone
 * with just `mk_house_book` gets `OTHER_PERFORMANCE_OVERVIEW` with one cell of its five. The mark
 * of `HOUSE_REAL_TIME_VACANT_RATE` opens none of its cells, which need the mark for their kind of
 * house. Both kinds use the same labels there, so `subLabel` tells them apart. The cells of
 * `HOUSE_AVG_RENT_DAYS` have no link, and tapping them does nothing. Its periods are the cells
 * themselves, so it needs no buttons.
 */
export const houseCards: Definitions<'house'> = {
  HOUSE_OVERVIEW: overview('房源概况', {}, { icon: 'house', mark: [SCATTERED, CENTRALIZED], btnList: inventories }),
  HOUSE_OVERVIEW_DECENTRALIZED: overview('分散式概况', {}, { icon: 'house', mark: [SCATTERED] }),
  HOUSE_OVERVIEW_CENTRALIZED: overview('集中式概况', inProjects, { icon: 'building-2', mark: [CENTRALIZED] }),
  HOUSE_RENT_RANK: {
    name: '出房目标',
    icon: 'target',
    type: 'OutOfHouseTarget',
    mark: ['mk_house_houseRanking_ckqys'],
    titleParams: to('pages/dataAnalysis/inOutRoom', { customerNature: Nature.letOut }),
    btnList: [
      { label: '全部', value: 1, sign: 'all' },
      { label: '合租', value: 2, sign: 'share', search: { houseType: HouseType.shared } },
      { label: '整租', value: 3, sign: 'whole', search: { houseType: HouseType.whole } },
      { label: '独栋', value: 4, sign: 'centralized', search: { houseType: HouseType.centralized } },
    ],
    tips: [
      '本月出房：本月开始的新签租客合同所含的间数，不含续签、换签、转租。',
      '本月目标：为本月设置的出房目标间数。',
    ],
  },
  HOUSE_RENTER_RANK: {
    name: '出房排行',
    icon: 'trophy',
    type: 'SigningRanking',
    mark: ['mk_house_houseRanking_ck', 'mk_contract_renter'],
    tips: rankingTips('租客合同'),
  },
  HOUSE_OWNER_RANK: {
    name: '收房排行',
    icon: 'trophy',
    type: 'SigningRanking',
    mark: ['mk_house_harvestRanking_ck', 'mk_contract_owner'],
    tips: rankingTips('业主合同'),
  },
  OTHER_PERFORMANCE_OVERVIEW: {
    name: '业绩概览',
    icon: 'trending-up',
    type: 'WorkOrder',
    mark: ['mk_contract_renter', 'mk_contract_owner', 'mk_house_book'],
    btnList: periods('thisMonth', 'today'),
    option: [
      cell('租客签约', 'renterSign', tenantDeals(), { className: 'let', mark: ['mk_contract_renter'] }),
      cell('业主签约', 'ownerSign', ownerDeals(), { className: 'let', mark: ['mk_contract_owner'] }),
      cell('收定', 'book', to('pages/reserve/index', { sourceCode: 'OTHER_PERFORMANCE_OVERVIEW' }), {
        mark: ['mk_house_book'],
      }),
      cell('租客退租', 'renterQuit', tenantDeals(QUITS), { ...soon, mark: ['mk_contract_renter'] }),
      cell('业主退租', 'ownerQuit', ownerDeals(QUITS), { ...soon, mark: ['mk_contract_owner'] }),
    ],
    tips: [...dealTips, '收定为这段时间内收到定金的预定数。'],
  },
  RENTER_CONTRACT_PERFORMANCE: {
    name: '出房业绩',
    icon: 'key-round',
    type: 'WorkOrder',
    mark: ['mk_contract_renter'],
    titleParams: tenantDeals(),
    btnList: periods('thisMonth', 'today'),
    option: [
      cell('新签', 'newSign', tenantDeals(SigningKind.fresh), { className: 'let' }),
      cell('续签', 'extend', tenantDeals(SigningKind.renewal)),
      cell('换签', 'change', tenantDeals(SigningKind.change)),
      cell('转租', 'sublease', tenantDeals(SigningKind.sublet)),
      cell('退租', 'quit', tenantDeals(QUITS), soon),
    ],
    tips: dealTips,
  },
  OWNER_CONTRACT_PERFORMANCE: {
    name: '收房业绩',
    icon: 'house-plus',
    type: 'WorkOrder',
    mark: ['mk_contract_owner'],
    titleParams: ownerDeals(),
    btnList: periods('thisMonth', 'today'),
    option: [
      cell('新签', 'newSign', ownerDeals(SigningKind.fresh), { className: 'let' }),
      cell('续签', 'extend', ownerDeals(SigningKind.renewal)),
      cell('退租', 'quit', ownerDeals(QUITS), soon),
    ],
    tips: dealTips,
  },
  HOUSE_REAL_TIME_VACANT_RATE: {
    name: '空置情况',
    icon: 'chart-pie',
    type: 'RealTimeVacancyRate',
    mark: ['mk_house_vacantSearch'],
    titleParams: to('pages/dataAnalysis/vacancyRateStatistics'),
    option: [
      cell('空置', 'vacant', houses({ status: RoomStatus.vacant }), {
        subLabel: '分散',
        className: 'free',
        mark: [SCATTERED],
      }),
      cell('配置', 'disposition', houses({ status: RoomStatus.configuring }), {
        subLabel: '分散',
        ...soon,
        mark: [SCATTERED],
      }),
      cell('空置', 'centralizedVacant', houses({ ...inProjects, status: RoomStatus.vacant }), {
        subLabel: '集中',
        className: 'free',
        mark: [CENTRALIZED],
      }),
      cell('配置', 'centralizedDisposition', houses({ ...inProjects, status: RoomStatus.configuring }), {
        subLabel: '集中',
        ...soon,
        mark: [CENTRALIZED],
      }),
    ],
    tips: [
      '实时空置率 = 空置间数 ÷（运营间数 - 锁房间数），分散式与集中式合并计算。',
      '配置中的房间既不算已租，也不算空置。',
      '公式中的锁房间数指不对外出租的房间。',
    ],
  },
  HOUSE_AVG_RENT_DAYS: {
    name: '平均出房天数',
    icon: 'timer',
    type: 'WorkOrder',
    mark: ['mk_contract_renter'],
    titleParams: tenantDeals(SigningKind.fresh),
    unitStr: '单位(天)',
    option: [cell('本月', 'thisMonth'), cell('上月', 'prevMonth'), cell('本年', 'thisYear')],
    tips: [
      '出房天数：从房间可以出租（上一份合同结束，或房间录入）到新合同开始的天数。',
      '按签约日期取这段时间内新签的租客合同，求平均值。',
    ],
  },
  VACANT_HOUSE_WARN: {
    name: '空置预警',
    icon: 'triangle-alert',
    type: 'WorkOrder',
    mark: [SCATTERED, CENTRALIZED],
    titleParams: houses({ status: RoomStatus.vacant }),
    btnList: inventories,
    option: [
      vacantFor('10天内', 0, 10),
      vacantFor('11-20天', 11, 20),
      vacantFor('21-30天', 21, 30, soon),
      vacantFor('30天以上', 31, undefined, late),
    ],
    tips: ['空置房间按已空置的天数分段，单位为间。', '空置天数从上一位租客搬出或房间可以出租之日算起。'],
  },
}
