// The company's bill list. Tabs, quick filters and the status panel all change one choice, and one query follows from it.
import type { Presets } from '@/components/filter/choice'
import { beforeDays, beforeMonths, getEndDayOfMonth, getNowDay, getStartDayOfMonth } from '@/core/date'
import type { BillEntry } from '../api/bills'
import type { DeskCriteria, FeeLineEntry } from '../api/desk'
import {
  BillScene,
  BillStatus,
  BillSubStatus,
  BillTab,
  DueSet,
  FeeDirection,
  QuickFilter,
  type Closing,
} from '../codes'
import type { BillListPresets } from '../screens'

const { unsettled, settled, badDebt } = BillStatus
const { receive, pay } = FeeDirection

type Asked = [bills: DeskCriteria, lines: DeskCriteria]

/** What each state asks of bills, and of fee lines. */
const states = {
  all: [{}, { isAll: 1 }],
  unsettled: [{ billStatus: unsettled }, { isOccur: 0 }],
  toReceive: [
    { billStatus: unsettled, exBillStatusList: [BillSubStatus.toReceive] },
    { isOccur: 0, feeDirection: receive },
  ],
  toPay: [
    { billStatus: unsettled, exBillStatusList: [BillSubStatus.toPay] },
    { isOccur: 0, feeDirection: pay },
  ],
  toBalance: [{ billStatus: unsettled, exBillStatusList: [BillSubStatus.toBalance] }, { isOccur: 0 }],
  paying: [
    { billStatus: unsettled, sceneStatus: BillScene.underWay },
    { isOccur: 0, feeDirection: pay },
  ],
  settled: [{ billStatus: settled }, { isOccur: 1 }],
  received: [
    { billStatus: settled, exBillStatusList: [BillSubStatus.received] },
    { isOccur: 1, feeDirection: receive },
  ],
  paid: [
    // This list has no code for them; they are the settled ones of their tab.
    { billStatus: settled, type: BillTab.payable },
    { isOccur: 1, feeDirection: pay },
  ],
  void: [{ billStatus: BillStatus.void }, { isAll: 1 }],
  badDebt: [{ billStatus: badDebt }, { isBadDebt: 1 }],
} satisfies Record<keyof typeof BillStatus, Asked> & Record<string, Asked>

export type DeskState = keyof typeof states

/** What bills end in that aren't settled. The status panel ends with them, in this order. */
const closings: Record<Closing, string> = { void: '已作废', badDebt: '坏账' }
const closingStates = Object.keys(closings) as Closing[]

export const stateNames: Record<DeskState, string> = {
  all: '全部',
  unsettled: '待收/付',
  toReceive: '待收',
  toPay: '待付',
  toBalance: '待平账',
  paying: '付款中',
  settled: '已结算',
  received: '已收',
  paid: '已付',
  ...closings,
}

/** The first quick filter of a tab is what it opens with. */
export const deskTabs: { id: BillTab; name: string; quick: DeskState[]; options: DeskState[] }[] = [
  {
    id: BillTab.all,
    name: '全部账单',
    quick: ['toReceive', 'toPay', 'received', 'paid', 'all'],
    options: ['all', 'toReceive', 'toPay', 'toBalance', 'paying', 'settled', ...closingStates],
  },
  {
    id: BillTab.receivable,
    name: '应收账单',
    quick: ['toReceive', 'received', 'all'],
    options: ['all', 'toReceive', 'received', ...closingStates],
  },
  {
    id: BillTab.payable,
    name: '应付账单',
    quick: ['toPay', 'paying', 'paid', 'all'],
    options: ['all', 'toPay', 'paying', 'paid', ...closingStates],
  },
  {
    id: BillTab.balancing,
    name: '平账账单',
    quick: ['toBalance', 'settled', 'all'],
    options: ['all', 'toBalance', 'settled', ...closingStates],
  },
]

export interface DeskChoice {
  /** Single fee lines in place of bills. */
  isLines: boolean
  tab: BillTab
  state: DeskState
  isOverdue: boolean
  /** The workbench's set, until the user switches "逾期". */
  dueSet?: (typeof DueSet)[keyof typeof DueSet]
}

const lineOptions: DeskState[] = ['all', 'toReceive', 'toPay', 'received', 'paid', 'badDebt']

export const quickStates = ({ isLines, tab }: DeskChoice) => deskTabs[isLines ? BillTab.all : tab]!.quick
export const stateOptions = ({ isLines, tab }: DeskChoice) => (isLines ? lineOptions : deskTabs[tab]!.options)

const statusOf = (state: DeskState) => (states[state][0] as DeskCriteria).billStatus

export const offersOverdue = ({ state }: Pick<DeskChoice, 'state'>) => state === 'all' || statusOf(state) === unsettled

/** Whether there can be rows whose payers owe something. */
export const offersUrging = ({ isLines, tab, state }: DeskChoice) =>
  !isLines &&
  (tab === BillTab.all || tab === BillTab.receivable) &&
  (state === 'all' || state === 'unsettled' || state === 'toReceive')

/** Which sums are those of the rows. */
export const leadingSums = ({ state }: DeskChoice) =>
  statusOf(state) === unsettled ? 'open' : statusOf(state) === settled ? 'done' : 'due'

export type DeskAction =
  { tab: BillTab } | { state: DeskState } | { isLines: boolean } | { dueSet: undefined } | 'toggleOverdue'

export function choose(choice: DeskChoice, action: DeskAction): DeskChoice {
  const next: DeskChoice =
    action === 'toggleOverdue'
      ? { ...choice, isOverdue: !choice.isOverdue, dueSet: undefined }
      : { ...choice, ...action }
  const isOffered = [...quickStates(next), ...stateOptions(next)].includes(next.state)
  if (next.tab !== choice.tab || (next.isLines !== choice.isLines && !isOffered))
    next.state = next.isLines && next.tab === BillTab.balancing ? 'all' : deskTabs[next.tab]!.quick[0]!
  const isBalancing = next.state === 'toBalance' && choice.state !== 'toBalance'
  return { ...next, isOverdue: next.isOverdue && offersOverdue(next) && !isBalancing }
}

/** How the status tab of the filter bar reads; empty while it narrows nothing. */
export function stateLabel({ state, isOverdue }: DeskChoice): string {
  if (state === 'all') return isOverdue ? '逾期' : ''
  return stateNames[state] + (isOverdue ? '(逾期)' : '')
}

/** What settled and void bills come by, the latest first. */
const endingOf = (state: DeskState) =>
  statusOf(state) === settled ? 'fb_finish_time' : state === 'void' ? 'fb_update_time' : undefined

/** What is open comes by its due day, what is over by when it ended; `order` is the user's own wish. */
function sorting({ isLines, state }: DeskChoice, order: string | undefined): Pick<DeskCriteria, 'sort' | 'order'> {
  if (order) return { sort: isLines ? 'fbd_predict_time' : 'fb_predict_time', order }
  if (isLines) return { sort: '', order: '' }
  const sort = endingOf(state)
  return sort ? { sort, order: 'desc' } : { sort: 'fb_predict_time', order: 'asc' }
}

/** Whoever turns to what is over wants the latest, whatever order was chosen for what is open. */
export const dropsOrder = (before: DeskChoice, { isLines, state }: DeskChoice): boolean =>
  !isLines && state !== before.state && !!endingOf(state)

export type DeskRow = Readonly<BillEntry> | Readonly<FeeLineEntry>

/** A line names its bill, and may list its payments as a bill lists its lines. In a bill, its own id may stand twice. */
export const isLine = (row: DeskRow): row is Readonly<FeeLineEntry> => 'billId' in row && row.billId !== row.id

/** The one query for rows, sums and a single row. `filtered` is what the filter bar has chosen. */
export function deskQuery(choice: DeskChoice, filtered: DeskCriteria): DeskCriteria {
  const { isLines, tab, state, isOverdue, dueSet } = choice
  const asked: DeskCriteria = states[state][isLines ? 1 : 0]
  const due = isOverdue ? (isLines ? [] : [BillSubStatus.overdue]) : dueSet ? [dueSet] : []
  return {
    ...filtered,
    type: tab,
    ...asked,
    ...sorting(choice, filtered.order),
    ...(isLines && { isOverdue: isOverdue ? 1 : 0 }),
    exBillStatusList: [...due, ...(asked.exBillStatusList ?? [])],
  }
}

type Given = { [Name in keyof BillListPresets]?: string }

const quickFilters = Object.keys(QuickFilter) as (keyof typeof QuickFilter)[]
const byQuickFilter = (value: string | undefined): DeskState | undefined =>
  quickFilters.find(state => String(QuickFilter[state]) === value)

const byPayType: DeskState[] = ['unsettled', 'toReceive', 'toPay', 'settled', 'void', 'paying', 'badDebt']
const bySet: Record<string, DeskState> = {
  12: 'toReceive',
  13: 'toPay',
  sevenDayIncome: 'toReceive',
  sevenDayExpend: 'toPay',
}
const knownTimes = ['thisMonth', 'today', 'sevenDay', 'nextMonth', 'prevMonth', 'yesterday', 'thisYear', 'custom']
const subjectGroups: Record<string, string> = { deposit: 'DEPOSIT', rent: 'RENT', energy: 'ENERGY' }

/** How many days ago a bucket begins and ends. */
const ageing: Record<string, [number, number]> = { 1: [0, 0], 2: [3, 1], 3: [7, 4], 4: [14, 8] }

function ageingDays(bucket: string): [string, string] {
  if (bucket === '5') return [beforeMonths(beforeDays(15), 15 * 12), beforeDays(15)]
  const days = ageing[bucket]
  return days ? [beforeDays(days[0]), beforeDays(days[1])] : ['', '']
}

function dueDays(given: Given, opensOnMonth: boolean): [string?, string?] | undefined {
  const { dateType, isToday, timeType = '', inOut, feeDirection } = given
  if (dateType) return ageingDays(dateType)
  if (isToday === '1') return [getNowDay(), getNowDay()]
  if (knownTimes.includes(timeType)) {
    // What was collected is counted by the day on which it came.
    const isByPayment = byQuickFilter(feeDirection) === 'received' && timeType !== 'today' && timeType !== 'sevenDay'
    return isByPayment ? undefined : [given.beginTime, given.endTime]
  }
  return opensOnMonth && !inOut && timeType !== 'all' ? [getStartDayOfMonth(), getEndDayOfMonth()] : undefined
}

/** What a route's query chooses: in the list itself, and in its filter bar. */
export function openingOf(given: Given, { opensOnMonth = false } = {}) {
  const { inOut = '', timeType = '', source = '' } = given
  const dueSet = Object.values(DueSet).find(code => code === Number(inOut))
  const state =
    byQuickFilter(given.feeDirection) ??
    (given.dateType ? 'all' : undefined) ??
    bySet[dueSet ? (given.indexType ?? '') : inOut] ??
    byPayType[Number(given.payType || NaN)] ??
    (given.billStatus === '2' ? 'settled' : given.billStatus === '0' || dueSet ? 'all' : 'toReceive')
  const isOverdue = given.isOverdue === '1' && !(inOut && given.clearExBillStatus) && offersOverdue({ state })
  const due = dueDays(given, opensOnMonth)
  const isPaidWithin = state === 'received' && knownTimes.includes(timeType) && timeType !== 'today'
  const filters: Presets = {
    ...(given.bizType && { selectBizTypeList: given.bizType.split(',').map(Number) }),
    ...(due && { predictTimeBegin: due[0], predictTimeEnd: due[1] }),
    ...(isPaidWithin && { practicalTimeBegin: given.beginTime, practicalTimeEnd: given.endTime }),
    ...(given.overdueDayMin && { overdueDayMin: Number(given.overdueDayMin) }),
    ...(given.overdueDayMax && { overdueDayMax: Number(given.overdueDayMax) }),
  }
  return {
    choice: {
      isLines: given.billType === '2',
      tab: Object.values(BillTab).find(tab => tab === Number(given.tab)) ?? BillTab.all,
      state,
      isOverdue,
      dueSet,
    } satisfies DeskChoice as DeskChoice,
    filters,
    feeBizType: source === 'deposit' ? 2 : ('' as const),
    subjects: { defaultFeeSubType: subjectGroups[source], defaultFeeChildType: given.defaultValue },
  }
}

/** What a route's query chooses in the list of flows. */
export const openingFlowCriteria = ({ feeDirection, beginTime, endTime }: Given) => ({
  ...(feeDirection && { feeDirection: Number(feeDirection) }),
  ...(beginTime && { practicalTimeBegin: beginTime, practicalTimeEnd: endTime }),
})
