// Check-ins, leads, reservations, work orders, devices and the employee's own desk.
import { ApplyStatus } from '@/areas/afterRent/codes'
import { renewalMarks } from '@/areas/afterRent/marks'
import { ApprovalList } from '@/areas/approvals/codes'
import { CheckInStatus } from '@/areas/checkIns/codes'
import { ClueStatus, EnquiryStatus, Pool, poolNames, type ClueKind } from '@/areas/clues/codes'
import { OnlineStatus } from '@/areas/devices/codes'
import { QuitType } from '@/areas/endings/codes'
import { LockFilter } from '@/areas/locks/codes'
import { BookStatus } from '@/areas/reservations/codes'
import { OrderStatus, type OrderKind } from '@/areas/workOrders/codes'
import { moduleMarkOf } from '@/areas/workOrders/rules/kinds'
import type { IconName } from '@/core/icons'
import type { Mark } from '@/core/marks'
import type { QueryOf } from '@/core/navigation'
import { cell, late, periods, soon, to, type CardDefinition, type Definitions, type Skip, type TimeType } from './card'

/**
 * timeType stays beside the path so that placeOfSkip can work out the days: 'today' on 2024-05-10
 * sends 05-10 as both beginTime and endTime. Left undefined, it lets the card's period button
 * decide, as in 退房情况.
 */
const stays = (query: QueryOf<'pages/checkin/index'>, timeType?: TimeType): Skip => ({
  ...to('pages/checkin/index', query),
  timeType,
})
/**
 * Shared by the cells of 入住概况, so 本月入住 leaves out a stay that began this month and has already
 * ended.
 */
const living = { status: CheckInStatus.checkedIn }
/**
 * timeKey names the date that the period applies to, here the actual departure. `as const` keeps
 * it a literal, since a plain string may not fit the query's type.
 */
const left = { status: CheckInStatus.checkedOut, timeKey: 'actualEndTime' } as const

/**
 * Keyed by the values of Pool. The cards below loop over Pool and look up each mark here, so a new
 * pool needs an entry too.
 */
const poolMarks = { [Pool.private]: 'mk_source_tenant_ck', [Pool.public]: 'mk_source_tenant_gk_ck' } as const
/**
 * Cards about clues list both marks, while the cell or button for one pool lists only its own.
 */
const clueMarks = Object.values(poolMarks)
/**
 * The owner's list takes the same query shape as the renter's. The open status comes first, so a
 * status in `query` would replace it.
 */
const clues = (kind: ClueKind, query: QueryOf<'pages/source/index'> = {}) =>
  to(kind === 'renter' ? 'pages/source/index' : 'pages/source/ownerIndex', { status: ClueStatus.open, ...query })

/**
 * Gives one cell per pool, in the order of Object.values, and then one for enquiries. Those have a
 * list of their own for each kind, so the caller passes the skip. `enquiries` is the noun for
 * them: '预约' makes the label 预约待处理 and opens the second tip.
 */
const leads = (kind: ClueKind, name: string, enquiries: string, skip: Skip): CardDefinition => ({
  name,
  icon: kind === 'renter' ? 'user-round-search' : 'contact-round',
  type: 'WorkOrder',
  mark: clueMarks,
  ignoresDept: true,
  titleParams: clues(kind),
  option: [
    ...Object.values(Pool).map(type =>
      cell(`${poolNames[kind][type]}待跟进`, `pool${type}`, clues(kind, { type }), { mark: [poolMarks[type]] }),
    ),
    cell(`${enquiries}待处理`, 'enquiry', skip, soon),
  ],
  tips: ['待跟进：状态正常、还没有关闭或作废的线索。', `${enquiries}：从官网、小程序等渠道提交，还没有处理的。`],
})

/**
 * The pool comes from the pressed button: its `search` is merged over the cell's query by
 * placeOfSkip, so the cells don't name a type. The buttons carry no timeType, so no days are sent
 * and seeTimeType alone sets the time. It follows the position of the label, from 1 for 今日 to 3
 * for 未来7天, so reordering the labels changes what they count. Only the first, index 0, gets the
 * `soon` look.
 */
const viewings = (kind: ClueKind, name: string, word: string): CardDefinition => ({
  name,
  icon: 'calendar-clock',
  type: 'WorkOrder',
  mark: clueMarks,
  ignoresDept: true,
  titleParams: clues(kind),
  btnList: Object.values(Pool).map(type => ({
    label: poolNames[kind][type],
    value: type,
    search: { type },
    mark: [poolMarks[type]],
  })),
  option: ['今日', '明日', '未来7天'].map((label, index) =>
    cell(label, `see${index + 1}`, clues(kind, { seeTimeType: index + 1 }), index ? {} : soon),
  ),
  tips: [`状态正常的线索按期望${word}时间统计；未来7天从明天算起。`],
})

/**
 * With no query it opens the list unfiltered, as the title of 预定概况 does. That card's cells for new
 * bookings use submitType instead of a period.
 */
const books = (query: QueryOf<'pages/reserve/index'> = {}) => to('pages/reserve/index', query)
/**
 * Without a status `type` is undefined and is dropped from the query, so the title opens orders in
 * every status.
 */
const orders = (kind: OrderKind, type?: OrderStatus) => to('pages/workorder/list', { kind, type })

/**
 * Shared by the five progress cards, so a change to a stage or a tip shows on all of them. The
 * kind decides both the list and the mark. The tips explain the stages by dispatch and completion,
 * and need to keep matching the statuses used in the cells.
 */
const orderCard = (kind: OrderKind, name: string, icon: IconName): CardDefinition => ({
  name,
  icon,
  type: 'WorkOrder',
  mark: [moduleMarkOf(kind)],
  titleParams: orders(kind),
  option: [
    cell('待处理', 'pending', orders(kind, OrderStatus.waiting), soon),
    cell('处理中', 'processing', orders(kind, OrderStatus.underWay)),
    cell('待验收', 'acceptance', orders(kind, OrderStatus.toAccept), soon),
    cell('已完结', 'completed', orders(kind, OrderStatus.done)),
  ],
  tips: ['待处理：还没有派单。', '处理中：已派单，还没有完成。', '待验收：已完成，等待验收。'],
})

/**
 * The status of an application. Work orders have their own waiting status in OrderStatus, so the
 * two shouldn't be swapped even though both cells mean "not handled yet".
 */
const waiting = { status: ApplyStatus.waiting }
/**
 * The marks are a rest parameter because a renewal is covered by several, spread from
 * renewalMarks. They are kept on the cell, from which AFTER_RENT_TODO gathers its own.
 */
const toHandle = (label: string, valueCode: string, skip: Skip, ...mark: Mark[]) =>
  cell(label, valueCode, skip, { ...soon, mark })
/**
 * The kind serves twice, as the value code and as the filter of the list: toDispatch('维修',
 * 'repair') reads 'repair' and opens the repair orders that are still waiting.
 */
const toDispatch = (label: string, kind: OrderKind) =>
  toHandle(label, kind, orders(kind, OrderStatus.waiting), moduleMarkOf(kind))
/**
 * Built once and used twice by AFTER_RENT_TODO: as its cells, and as the source of its marks
 * through flatMap. A line added here brings its marks to the card without a second edit. The calls
 * run while the module loads, so `waiting`, `toHandle` and `toDispatch` must be defined above.
 */
const afterRentTodos = [
  toHandle('退租', 'quit', to('pages/contractSubcontract/cancelroom/index', waiting), 'mk_room_quit_apply'),
  toHandle('换房', 'change', to('pages/contractSubcontract/changeroom/index', waiting), 'mk_room_change_apply'),
  toHandle('续租', 'extend', to('pages/contractSubcontract/extendroom/index', waiting), ...renewalMarks),
  toHandle('转租', 'sublet', to('pages/workorder/subletApply/index', waiting), 'mk_room_sublet_apply_ck'),
  toHandle('入住', 'checkIn', to('pages/workorder/checkInApply/index', waiting), 'mk_room_check_in_apply_ck'),
  toDispatch('维修', 'repair'),
  toDispatch('保洁', 'clean'),
  toDispatch('投诉', 'complaint'),
  toDispatch('配货', 'distribution'),
  toDispatch('其他', 'universal'),
]

/**
 * Each risk pairs a filter with the total that belongs to it, and both must change together. The
 * numbers in listType are passed on as they are, and 0 and -1 are real values: 断水 uses 0, which
 * survives because placeOfSkip drops only undefined. The two kinds of meter use different numbers
 * for their faults, 4 for water and -1 for electricity, so a query can't simply be copied from one
 * card to the other.
 */
const meters = (
  kind: 'electric' | 'water',
  total: string,
  query: { listType?: number; statusList?: number },
): Skip => ({
  ...to('pages/smart-meter/index', { kind, ...query }),
  total,
})
/**
 * Offline meters are found by statusList, while the other risks go by listType. Both meter cards
 * share this filter.
 */
const offline = { statusList: OnlineStatus.offline }
/**
 * Locks have no `total` as meters do, only a filter. A lock that is both offline and low on power
 * counts in both cells, so the cells don't add up to a number of locks.
 */
const locks = (listType: LockFilter) => to('pages/smartDoorLock/index', { listType })
const approvals = (listType: ApprovalList) => to('pages/approve/index', { listType })

/**
 * The keys serve as card codes: view.ts tests for OTHER_FEATURES and LATEST_BULLETIN by name to
 * keep them out of the list. It also matches saved cards by code, so under a changed code a card
 * loses its saved place and comes back hidden at the end. Cards with ignoresDept cover what isn't
 * counted by department. The numbers built from an index, such as type 1 to 4 in 入住申请, depend on
 * the order of the labels.
 */
export const serviceCards: Definitions<'houseChecIn' | 'clue' | 'houseBook' | 'afterRent' | 'smartDevice' | 'other'> = {
  HOUSE_CHECK_IN: {
    name: '入住概况',
    icon: 'door-open',
    type: 'WorkOrder',
    mark: ['mk_house_check_in'],
    titleParams: stays({}),
    option: [
      cell('在住', 'checkedIn', stays(living), { className: 'let' }),
      cell('本月入住', 'arrived', stays({ ...living, timeKey: 'beginTime' }, 'thisMonth')),
      cell('今日应离', 'endsToday', stays({ ...living, timeKey: 'endTime' }, 'today'), late),
      cell('本月应离', 'endsThisMonth', stays({ ...living, timeKey: 'endTime' }, 'thisMonth'), soon),
    ],
    tips: ['只统计仍在住的入住记录。', '本月入住按入住日期统计，应离按预计离房日期统计。'],
  },
  HOUSE_CHECK_IN_QUITE: {
    name: '退房情况',
    icon: 'door-closed',
    type: 'WorkOrder',
    mark: ['mk_house_check_in'],
    titleParams: stays(left),
    btnList: periods('thisMonth', 'today'),
    option: [
      cell('已退房', 'all', stays(left)),
      cell('正常退', 'normal', stays({ ...left, terminateType: QuitType.normal })),
      cell('违约退', 'breach', stays({ ...left, terminateType: QuitType.breach }), late),
    ],
    tips: ['按实际离房日期统计的入住记录数。'],
  },
  CLUE_RENTER_TODO: leads(
    'renter',
    '获客待办',
    '预约',
    to('pages/source/onlineReservation', { status: EnquiryStatus.pending }),
  ),
  CLUE_OWNER_TODO: leads(
    'owner',
    '收房待办',
    '委托',
    to('pages/source/delegateIndex', { status: EnquiryStatus.pending }),
  ),
  CLUE_RENTER_FOLLOW_UP: viewings('renter', '租客带看', '带看'),
  CLUE_OWNER_SEE_HOUSE: viewings('owner', '业主约看', '约看'),
  HOUSE_BOOK: {
    name: '预定概况',
    icon: 'calendar-check',
    type: 'WorkOrder',
    mark: ['mk_house_book'],
    titleParams: books(),
    option: [
      cell('待支付', 'toBePay', books({ bookStatus: BookStatus.unpaid }), soon),
      cell('待入住', 'toBeUse', books({ bookStatus: BookStatus.awaited }), soon),
      cell('今日新增', 'today', books({ submitType: 1 })),
      cell('本月新增', 'thisMonth', books({ submitType: 3 })),
    ],
    tips: [
      '待支付：定金还没有收到。',
      '待入住：已收定金，还没有签约或入住。',
      '新增按提交时间统计，不含已失效的预定。',
    ],
  },
  AFTER_RENT_TODO: {
    name: '租后待处理',
    icon: 'inbox',
    type: 'WorkOrder',
    mark: afterRentTodos.flatMap(({ mark = [] }) => mark),
    ignoresDept: true,
    option: afterRentTodos,
    tips: ['租客提交、还没有处理的申请，以及还没有派单的工单。'],
  },
  AFTER_RENT_REPAIR: orderCard('repair', '维修进度', 'wrench'),
  AFTER_RENT_CLEAN: orderCard('clean', '保洁进度', 'brush-cleaning'),
  AFTER_RENT_DISTRIBUTION: orderCard('distribution', '配货进度', 'package'),
  AFTER_RENT_OTHER: orderCard('universal', '其他工单进度', 'clipboard-list'),
  AFTER_RENT_COMPLAINT: orderCard('complaint', '投诉进度', 'message-square-warning'),
  AFTER_RENT_CHECK_IN: {
    name: '入住申请',
    icon: 'key-round',
    type: 'WorkOrder',
    mark: ['mk_room_check_in_apply_ck'],
    ignoresDept: true,
    titleParams: to('pages/workorder/checkInApply/index'),
    option: ['待处理', '今日入住', '明日入住', '本周入住'].map((label, index) =>
      cell(
        label,
        `type${index + 1}`,
        to('pages/workorder/checkInApply/index', { type: index + 1 }),
        index < 2 ? soon : {},
      ),
    ),
    tips: ['待处理：租客提交、还没有处理的预约入住申请。', '其余为已通过的申请，按预约入住时间统计。'],
  },
  SMART_DEVICE_RISK_WATER_METER: {
    name: '水表风险',
    icon: 'droplets',
    type: 'WorkOrder',
    mark: ['mk_smartdevice_watermeter'],
    titleParams: meters('water', 'total', {}),
    option: [
      cell('离线', 'offline', meters('water', 'abnormalTotal', offline), late),
      cell('欠费', 'arrears', meters('water', 'arrearsTotal', { listType: 3 }), late),
      cell('断水', 'cutOff', meters('water', 'valveCloseTotal', { listType: 0 }), soon),
      cell('阀门异常', 'error', meters('water', 'valveErrorTotal', { listType: 4 }), soon),
    ],
    tips: ['需要关注的水表数，一块表可能同时属于几类。'],
  },
  SMART_DEVICE_RISK_ELECTRIC_METER: {
    name: '电表风险',
    icon: 'zap',
    type: 'WorkOrder',
    mark: ['mk_smartdevice_electricmeter'],
    titleParams: meters('electric', 'total', {}),
    option: [
      cell('离线', 'offline', meters('electric', 'abnormalTotal', offline), late),
      cell('欠费', 'arrears', meters('electric', 'arrearsTotal', { listType: 3 }), late),
      cell('断电', 'cutOff', meters('electric', 'powerOffTotal', { listType: 2 }), soon),
      cell('异常', 'error', meters('electric', 'errTotal', { listType: -1 }), soon),
    ],
    tips: ['需要关注的电表数，一块表可能同时属于几类。'],
  },
  SMART_DEVICE_RISK_DOOR_LOCK: {
    name: '门锁风险',
    icon: 'lock',
    type: 'WorkOrder',
    mark: ['mk_smartdevice_doorlock'],
    titleParams: to('pages/smartDoorLock/index'),
    option: [
      cell('离线', 'offline', locks(LockFilter.offline), late),
      cell('低电量', 'lowPower', locks(LockFilter.lowPower), late),
      cell('3天未开门', 'unopened', locks(LockFilter.unopened), soon),
    ],
    tips: ['需要关注的门锁数，一把锁可能同时属于几类。', '低电量：电量不高于公司设置的预警值。'],
  },
  OTHER_FEATURES: {
    name: '常用功能',
    icon: 'layout-grid',
    type: 'Standalone',
    tips: ['在仪表盘顶部显示您选择的常用应用。'],
  },
  LATEST_BULLETIN: {
    name: '最新消息',
    icon: 'volume-2',
    type: 'Standalone',
    tips: ['在数据概览上方显示最新一条系统通知。'],
  },
  OTHER_CUSTOM_TODO: {
    name: '待办',
    icon: 'list-todo',
    type: 'ToDo',
    ignoresDept: true,
    titleParams: to('pages/todoShare/list'),
    tips: [],
  },
  OTHER_WORKFLOW_AUDIT: {
    name: '我的审批',
    icon: 'stamp',
    type: 'WorkOrder',
    ignoresDept: true,
    titleParams: to('pages/approve/index'),
    option: [
      cell('待我审批', 'toDecide', approvals(ApprovalList.toDecide), soon),
      cell('我发起的', 'submitted', approvals(ApprovalList.submitted), { subLabel: '审批中' }),
      cell('抄送我的', 'copied', approvals(ApprovalList.copied), { subLabel: '未读', ...soon }),
    ],
    tips: [
      '待我审批：正在等您处理的申请。',
      '我发起的：您提交的、还在审批中的申请。',
      '抄送我的：抄送给您、还没有查看的申请。',
    ],
  },
  PUSH_MESSAGE: { name: '消息通知', icon: 'bell', type: 'MessageNotification', ignoresDept: true, tips: [] },
}
