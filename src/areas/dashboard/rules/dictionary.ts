import type { HeldMarks } from '@/core/marks'
import { dashboardGroup, type CardCode, type CardGroup } from '../codes'
import { isOpenTo, type DashboardCard, type Definitions } from './card'
import { contractCards } from './contractCards'
import { houseCards } from './houseCards'
import { moneyCards } from './moneyCards'
import { serviceCards } from './serviceCards'

const definitions: Definitions<CardGroup> = { ...houseCards, ...moneyCards, ...contractCards, ...serviceCards }

/** What a new view shows: how the houses stand, what waits, the money, then the rest. */
const shownAtFirst: CardCode[] = [
  'OTHER_FEATURES',
  'LATEST_BULLETIN',
  'HOUSE_OVERVIEW',
  'FINANCE_OVERDUE_INCOME_UN_PAID',
  'FINANCE_OVERDUE_EXPEND_UN_PAID',
  'OTHER_WORKFLOW_AUDIT',
  'AFTER_RENT_TODO',
  'RENTER_CONTRACT',
  'OTHER_PERFORMANCE_OVERVIEW',
  'FINANCE_ALL_INCOME',
  'FINANCE_BILL_FLOW',
  'FINANCE_FEE_COLLECT_RATE',
  'HOUSE_RENT_RANK',
  'RENTER_CONTRACT_WITHIN_6_MONTHS_EXPIRE',
  'HOUSE_BOOK',
  'CLUE_RENTER_TODO',
  'AFTER_RENT_REPAIR',
  'AFTER_RENT_CLEAN',
  'OTHER_CUSTOM_TODO',
  'PUSH_MESSAGE',
]

/** Every card that the app knows, in the order that a new view takes. */
export const dashboardDictionary: readonly DashboardCard[] = [
  ...new Set([...shownAtFirst, ...Object.values(dashboardGroup).flat()]),
].map(code => ({ ...definitions[code], code, isShow: shownAtFirst.includes(code) }))

/** The cards that these marks open, without the cells and buttons whose lists they don't. */
export function dashboardList(marks: HeldMarks): DashboardCard[] {
  const isOpen = isOpenTo(marks)
  return dashboardDictionary
    .filter(isOpen)
    .map(card => ({ ...card, option: card.option?.filter(isOpen), btnList: card.btnList?.filter(isOpen) }))
}
