import type { StateTone } from '@/core/codes'
import type { IconName } from '@/core/icons'
import type { HeldMarks, Mark } from '@/core/marks'
import type { AddressArguments, Query, Route } from '@/core/navigation'
import type { CardData } from '../api'
import { CUSTOM_RANGE, type CardCode, type CardGroup } from '../codes'

export type TimeType =
  | 'yesterday'
  | 'today'
  | 'thisMonth'
  | 'nextMonth'
  | 'prevMonth'
  | 'lastMonth'
  | 'thisYear'
  | 'all'
  | 'custom'
  | 'sevenDay'
  | 'fiveDays'
  | 'sixMonths'

/** The list that a figure leads to. */
export interface Skip {
  path: { route: Route; query: Query }
  /** In place of the chosen button's period. */
  timeType?: TimeType
  /** The total at the list's head that the figure is; without it, the number of its rows. */
  total?: string
}

/** Whoever holds one of the marks sees it; everybody where there are none. */
interface Guarded {
  mark?: readonly Mark[]
}

/** A period or scope that a card can be switched to. */
export interface CardButton extends Guarded {
  label: string
  value: number
  timeType?: TimeType
  /** What links carry besides while it is chosen. */
  search?: Query
  /** What the names of its figures begin with. */
  sign?: string
}

export interface CardOption extends Guarded {
  label: string
  subLabel?: string
  valueCode: string
  className?: StateTone
  skip?: Skip
  /** In place of `skip` under the basis of remaining amounts. */
  remainingSkip?: Skip
  /** Its own explanation, under the title `subName` + `label`. The data may bring a closer one as `valueCode` + "Tips". */
  tips?: string
  subName?: string
}

export type CardKind =
  | 'HouseOverview'
  | 'RealTimeVacancyRate'
  | 'OutOfHouseTarget'
  | 'SigningRanking'
  | 'WorkOrder'
  | 'FinancialStatistics'
  // Half as wide as the others; the month before or after goes to its lists as a period of its own ("custom").
  | 'DefaultRate'
  // Its links as above. Expenses keep their sign, and each figure has its own explanation.
  | 'PickerDefaultRate'
  | 'PieChartCover'
  | 'RingChartCover'
  | 'HorizontalScreenChartCover'
  | 'MessageNotification'
  | 'ToDo'
  | 'Standalone'

export interface CardDefinition extends Guarded {
  name: string
  icon: IconName
  type: CardKind
  /** What its figures mean. */
  tips: readonly string[]
  titleParams?: Skip
  btnList?: readonly CardButton[]
  selectType?: 'picker'
  /** Its cells, the parts of its ring, or the points of its axis. */
  option?: readonly CardOption[]
  /** A chart's series. The figure of a point is named by the series' code and the option's. */
  categories?: readonly { label: string; valueCode: string }[]
  chartType?: 'cloumn' | 'line' | 'area'
  /** Where the chart's own colours won't do. */
  colorList?: readonly string[]
  unitType?: 'money' | 'rate'
  unitStr?: string
  /** Cells also say how many records they sum. */
  isShowPen?: boolean
  /** A ring's total above it, and its rate in its middle. */
  isTotal?: boolean
  isShowTitle?: boolean
  /** Amounts without a sign before them. */
  isNoAdd?: boolean
  /** With these the card offers the basis of remaining amounts, and they explain it. */
  notTips?: readonly string[]
  example?: string
  /** It is about the person, or about records that have no department. */
  ignoresDept?: boolean
  /** Labels and tips count months from the present one. */
  nimbleTime?: boolean
}

export interface DashboardCard extends CardDefinition {
  code: CardCode
  isShow: boolean
}

export type Definitions<Group extends CardGroup> = Record<CardCode<Group>, CardDefinition>

export const to = <R extends Route>(route: R, ...[query]: AddressArguments<R>): Skip => ({
  path: { route, query: (query ?? {}) as Query },
})

export const cell = (label: string, valueCode: string, skip?: Skip, more?: Partial<CardOption>): CardOption => ({
  label,
  valueCode,
  skip,
  ...more,
})

/** What needs doing soon, and what is late. */
export const soon = { className: 'due' } as const
export const late = { className: 'overdue' } as const

const periodNames = {
  yesterday: '昨日',
  today: '今日',
  sevenDay: '未来7天',
  prevMonth: '上月',
  lastMonth: '上月',
  thisMonth: '本月',
  nextMonth: '下月',
  thisYear: '本年',
  all: '全部',
  custom: '自定义',
} satisfies Partial<Record<TimeType, string>>

/** A card opens on the first. */
export const periods = (...types: (keyof typeof periodNames)[]): CardButton[] =>
  types.map((timeType, index) => ({
    label: periodNames[timeType],
    value: timeType === 'custom' ? CUSTOM_RANGE : index + 1,
    timeType,
  }))

export const isOpenTo =
  (marks: HeldMarks) =>
  ({ mark }: Guarded): boolean =>
    !mark || mark.some(one => marks.has(one))

/** The button whose figures these are; the first where none is. */
export const selectedEntry = (btnList: readonly CardButton[] = [], type = 1): CardButton | undefined =>
  btnList.find(({ value }) => value === type) ?? btnList[0]

/**
 * What a card asks for before anybody has chosen. Left out, the service answers for the first button of all; where the
 * person's rights don't open that one, the first of theirs is named.
 */
export function openingType(btnList: readonly CardButton[] | undefined): number | undefined {
  const type = selectedEntry(btnList)?.value
  return type === 1 ? undefined : type
}

export const figureOf = (data: CardData | undefined, valueCode: string): number => Number(data?.[valueCode] ?? 0)

/** "第1个月" is the present month and "2月到期" is about the next; `month` counts from 1. */
export function toCalendarMonths(text: string, month: number): string {
  const named = (count: string) => (month + Number(count) - 1) % 12 || 12
  return text.replace(/第(\d+)个月|(\d+)月到期/g, (_, nth: string | undefined, ending: string) =>
    nth ? `${named(nth)}月` : `${named(ending)}月到期`,
  )
}

/** Half as wide as the others. */
export const isHalfWidth = ({ type }: CardDefinition): boolean => type === 'DefaultRate'

export const columnsOf = ({ option = [], type, unitType, isShowPen }: CardDefinition): number => {
  const most = type === 'DefaultRate' ? 1 : isShowPen ? 3 : unitType === 'money' ? 4 : 5
  return Math.ceil(option.length / Math.ceil(option.length / most)) || 1
}

const bodyHeights: Partial<Record<CardKind, number>> = {
  PieChartCover: 250,
  RingChartCover: 250,
  HorizontalScreenChartCover: 250,
  OutOfHouseTarget: 200,
  SigningRanking: 200,
  MessageNotification: 130,
  ToDo: 180,
}

/** The room that a card takes, in px, until it comes near and is drawn. */
export const heightOf = (card: CardDefinition): number =>
  56 + (bodyHeights[card.type] ?? 58 * Math.ceil((card.option?.length ?? 1) / columnsOf(card)))
