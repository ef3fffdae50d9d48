/*
 * Keeps the app's entry points in one typed table and narrows it to what a user may open. Rows are
 * written as short tuples, which group() turns into full entries with the colour of their group
 * and a complete route. openGroups and openMenu read that table through a predicate from the
 * caller, so nothing here knows the user's rights itself. Both build new groups and leave the
 * table as it is.
 */
import { renewalMarks } from '@/areas/afterRent/marks'
import { companyFigures } from '@/areas/analysis/rules/rights'
import { viewingMarks } from '@/areas/clues/marks'
import { HouseType } from '@/areas/houses/codes'
import { reportMarks } from '@/areas/installations/rules/reports'
import { agentPayMarks, receiptMarks } from '@/areas/payments/marks'
import type { IconName } from '@/core/icons'
import type { Mark } from '@/core/marks'
import type { Query, Route } from '@/core/navigation'

/** Whatever stands as an icon with its name: in a grid, a menu or the tab bar. */
export interface CatalogueItem {
  /**
   * No two rows or groups share an id, whereas routes and rights do repeat: houses and
   * projectHouses go to the same screen.
   */
  id: string
  name: string
  icon: IconName
  /**
   * Rows don't state a colour of their own; group() copies that of the head to each entry.
   */
  color: string
}

/** One way into the business: a list, a board or a figure. */
export interface CatalogueEntry extends CatalogueItem {
  /**
   * The complete route, with "pages/" in front, although the rows leave that out.
   */
  route: Route
  /**
   * Tells apart entries that share a screen: projectHouses opens house/index/index with a house
   * type, houses opens it without one.
   */
  query?: Query
  /** Any one of these rights opens it; without any it is open to everybody. */
  marks: readonly Mark[]
}

/**
 * Has entries but no route, which is how a group can be told from a single entry in the mixed list
 * of openMenu.
 */
export interface CatalogueGroup extends CatalogueItem {
  entries: readonly CatalogueEntry[]
}

/** One colour for each area of business, in which its icons stand everywhere. */
export const tones = {
  daily: '#3370ff',
  money: '#e8830c',
  service: '#0a9f70',
  letting: '#d9487b',
  device: '#7456f1',
  office: '#0e8fb0',
}

/** A route without the "pages/" that all of them begin with. */
type ShortRoute<R = Route> = R extends `pages/${infer Rest}` ? Rest : never
/**
 * The columns go by position, and marks stand before the query. A row that needs a query but no
 * right therefore still has to fill the marks column, with an empty list or undefined. The route
 * is checked against the known routes, so a misspelt one fails to compile.
 */
type EntryRow = [
  id: string,
  name: string,
  icon: IconName,
  route: ShortRoute,
  marks?: Mark | readonly Mark[],
  query?: Query,
]

/**
 * Wrapping marks in a list and flattening it by one level lets a row give one right or several:
 * 'mk_bulletin' becomes ['mk_bulletin'], and a list stays as it was. A row without marks ends up
 * with an empty list, which means open to everybody, so a right that is forgotten in a row opens
 * the entry to all users.
 */
const group = (head: CatalogueItem, rows: EntryRow[]): CatalogueGroup => ({
  ...head,
  entries: rows.map(([id, name, icon, route, marks = [], query]) => ({
    id,
    name,
    icon,
    color: head.color,
    route: `pages/${route}`,
    query,
    marks: [marks].flat(),
  })),
})

/**
 * Either right will do for the clue entries. The viewings entry spreads this list and adds further
 * rights of its own.
 */
const clueMarks: Mark[] = ['mk_source_tenant_ck', 'mk_source_tenant_gk_ck']
/**
 * The rights of the five kinds of work order together. Each kind's own entry asks for just one of
 * them, while the ranking opens with any, so whoever handles only repairs sees it too.
 */
const workOrderMarks: Mark[] = [
  'mk_workorder_repair',
  'mk_workorder_clean',
  'mk_workorder_complaint',
  'mk_workorder_distribution',
  'mk_workorder_universal',
]

/**
 * The map of the app. The workbench, the menu behind "更多" and the tab bar draw from it, in this
 * order; the first entries are what a new employee finds among the common functions.
 */
export const catalogue: readonly CatalogueGroup[] = [
  group({ id: 'WorkTool', name: '日常业务', icon: 'briefcase-business', color: tones.daily }, [
    ['houses', '分散式房源', 'house', 'house/index/index', 'mk_house_decentralized'],
    [
      'projectHouses',
      '集中式房源',
      'building-2',
      'house/index/index',
      'mk_house_centralized',
      { houseType: HouseType.centralized },
    ],
    ['tenantContracts', '租客合同', 'file-pen-line', 'contract/tenant/index', 'mk_contract_renter'],
    ['ownerContracts', '业主合同', 'handshake', 'ownerContract/index', 'mk_contract_owner'],
    ['checkIns', '入住管理', 'door-open', 'checkin/index', 'mk_house_check_in'],
    ['reservations', '预定管理', 'calendar-check', 'reserve/index', 'mk_house_book'],
    ['approvals', '审批中心', 'stamp', 'approve/index'],
    ['todos', '待办事项', 'list-todo', 'todoShare/list'],
  ]),
  group({ id: 'FinancialManagement', name: '财务管理', icon: 'badge-japanese-yen', color: tones.money }, [
    ['bills', '账单管理', 'receipt-text', 'bill/index', ['mk_fin_bill', 'mk_fin_bill_detail']],
    ['billFlows', '收支流水', 'arrow-left-right', 'bill/billwater/index', 'mk_fin_bill_flow'],
    ['collectionCode', '收款码', 'qr-code', 'collectionCode/index', 'mk_finance_bill_scskewm'],
    ['wallet', '企业钱包', 'wallet', 'wallet/index', ['mk_wallet_ck', 'mk_wallet_ktqb']],
    ['paymentApplies', '付款申请', 'hand-coins', 'paymentApply/index', 'mk_payment_apply_ck'],
    ['agentPayments', '代付管理', 'banknote-arrow-up', 'paymentBill/index', agentPayMarks],
    ['onlinePayments', '线上代付', 'credit-card', 'onlinePayment/index', agentPayMarks],
    ['reimbursements', '费用报销', 'receipt-japanese-yen', 'reimbursement/index', 'mk_fin_reimbursement'],
    ['receipts', '收据管理', 'scroll-text', 'receipt/index', receiptMarks],
    ['cashFlow', '现金流汇总', 'chart-no-axes-combined', 'dataAnalysis/cashFlowSummary', 'mk_fin_bill_flow'],
  ]),
  group({ id: 'AfterLeaseServices', name: '租后服务', icon: 'wrench', color: tones.service }, [
    ['repairs', '维修工单', 'wrench', 'plugin/repairIndex', 'mk_workorder_repair'],
    ['cleaning', '保洁工单', 'brush-cleaning', 'plugin/cleaningIndex', 'mk_workorder_clean'],
    ['complaints', '投诉工单', 'message-square-warning', 'workorder/complaint/index', 'mk_workorder_complaint'],
    ['deliveries', '配货工单', 'package', 'workorder/distribution/index', 'mk_workorder_distribution'],
    ['generalOrders', '其他工单', 'clipboard-list', 'workorder/universal/index', 'mk_workorder_universal'],
    ['quitApplies', '退租申请', 'log-out', 'contractSubcontract/cancelroom/index', 'mk_room_quit_apply'],
    ['changeApplies', '换房申请', 'repeat', 'contractSubcontract/changeroom/index', 'mk_room_change_apply'],
    ['extendApplies', '续租申请', 'calendar-plus', 'contractSubcontract/extendroom/index', renewalMarks],
    ['subletApplies', '转租申请', 'users', 'workorder/subletApply/index', 'mk_room_sublet_apply_ck'],
    ['checkInApplies', '预约入住', 'key-round', 'workorder/checkInApply/index', 'mk_room_check_in_apply_ck'],
    [
      'inspections',
      '房源巡检',
      'clipboard-check',
      'houseInspection/index',
      ['mk_inspection_task', 'mk_inspection_index', 'mk_inspection_record'],
    ],
    ['workOrderRank', '工单绩效', 'medal', 'dataAnalysis/workOrderRank', workOrderMarks],
  ]),
  group({ id: 'TuokeTool', name: '招租拓客', icon: 'megaphone', color: tones.letting }, [
    ['vacancies', '空房速查', 'search-check', 'houseSubcontract/houseMap/list', 'mk_house_vacantSearch'],
    ['houseMap', '地图找房', 'map', 'houseSubcontract/houseMap/indexs', 'mk_house_vacantSearch'],
    ['tenantClues', '租客线索', 'user-round-search', 'source/index', clueMarks],
    ['ownerClues', '业主线索', 'contact-round', 'source/ownerIndex', clueMarks],
    ['viewings', '预约看房', 'calendar-clock', 'source/onlineReservation', [...clueMarks, ...viewingMarks]],
    ['delegations', '业主委托', 'house-plus', 'source/delegateIndex', clueMarks],
    ['queue', '排队管理', 'list-ordered', 'contractSubcontract/queue/index', 'mk_house_book'],
    ['promotion', '推广中心', 'megaphone', 'marketing/index', 'mk_extension_promotion'],
    ['promotionAccount', '推广账户', 'coins', 'marketing/account', 'mk_extension_marketing'],
    ['appeals', '申诉记录', 'scale', 'marketing/declarationRecord', 'mk_extension_declareRecord'],
    ['coupons', '优惠券', 'ticket-percent', 'coupon/index', ['mk_extension_coupon_ck', 'mk_extension_couponsymx_ck']],
    ['letOutRank', '出房排名', 'trophy', 'exitTarget/index', 'mk_house_houseRanking_ck'],
    ['targets', '出收房目标', 'target', 'exitTarget/inOutRoomTarget', companyFigures],
    ['vacancyRate', '空置率统计', 'chart-pie', 'dataAnalysis/vacancyRateStatistics', 'mk_house_vacantSearch'],
  ]),
  group({ id: 'SmartDevice', name: '智能设备', icon: 'cpu', color: tones.device }, [
    ['doorLocks', '智能门锁', 'lock', 'smartDoorLock/index', 'mk_smartdevice_doorlock'],
    ['electricMeters', '智能电表', 'zap', 'smart-meter/index', 'mk_smartdevice_electricmeter'],
    ['waterMeters', '智能水表', 'droplets', 'smart-meter/smartWater/index', 'mk_smartdevice_watermeter'],
    ['entrances', '智能门禁', 'scan-face', 'smart-entrance/index', 'mk_smartDevices_entranceGuard_ck'],
    [
      'deviceAccounts',
      '设备账号',
      'plug',
      'smart-account/index',
      ['mk_smartDevices_account_bdzh', 'mk_smartDevices_account_xgzhsm', 'mk_smartDevices_account_jbzh'],
    ],
    ['installations', '设备报装', 'hard-hat', 'reportingInstallation/index', reportMarks],
    [
      'deviceContracts',
      '设备合同',
      'file-cog',
      'reportingInstallation/device/index',
      'mk_smartdevice_reportingInstallation_cksbht',
    ],
    ['broadband', '宽带管理', 'wifi', 'broadband/index', 'mk_smartDevices'],
  ]),
  group({ id: 'Other', name: '办公数据', icon: 'folder-open', color: tones.office }, [
    ['bulletins', '公告管理', 'newspaper', 'bulletin/index', 'mk_bulletin'],
    ['addressBook', '通讯录', 'contact', 'addressBook/index', 'mk_address_book_emp_info'],
    ['knowledge', '知识库', 'book-open', 'knowledge/index'],
    ['assistant', '小助手', 'bot', 'aiChat/index', 'mk_aiChat_ck'],
    ['feedback', '问题反馈', 'message-circle-question-mark', 'problem/feedback', 'mk_sys_problem_tjfk'],
    [
      'projects',
      '项目管理',
      'building',
      'houseSubcontract/single/projectList',
      ['mk_house_centralized_bjxm', 'mk_house_centralized_tjxm'],
    ],
    [
      'pictures',
      '房源素材',
      'images',
      'houseSubcontract/material',
      ['mk_house_index_scbjtp', 'mk_house_centralized_add_fytp'],
    ],
    ['indicators', '运营指标', 'chart-column', 'operationalAnalysis/index', companyFigures],
    ['tenantProfile', '租客画像', 'square-user-round', 'dataAnalysis/userProfile', companyFigures],
    ['breakAnalysis', '退租分析', 'user-round-x', 'dataAnalysis/tenantContract', companyFigures],
    ['dataBoard', '数据看板', 'layout-dashboard', 'dataBoard/index', 'mk_projectPreview_ck'],
    ['projectPreview', '项目预览', 'map-pinned', 'projectPreview/index', 'mk_projectPreview_ck'],
  ]),
]

type Holds = (marks: readonly Mark[]) => boolean

/** What holders of the marks may open, without groups that would be empty. */
export function openGroups(holds: Holds): CatalogueGroup[] {
  return catalogue
    .map(({ entries, ...rest }) => ({ ...rest, entries: entries.filter(({ marks }) => holds(marks)) }))
    .filter(({ entries }) => entries.length > 0)
}

/** The menu behind "更多": groups of what rights open, and beside them whatever is open to everybody. */
export function openMenu(holds: Holds): (CatalogueEntry | CatalogueGroup)[] {
  // Taken from the whole table without asking the predicate, so these show even for a user who
  // holds no right at all.
  const forEverybody = catalogue.flatMap(({ entries }) => entries.filter(({ marks }) => marks.length === 0))
  return [...openGroups(marks => marks.length > 0 && holds(marks)), ...forEverybody]
}
