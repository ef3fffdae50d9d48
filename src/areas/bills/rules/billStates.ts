/** The states of a house's or contract's bills, as its list narrows to them. */
export const billTabs = [
  { value: '', name: '全部', count: 'dataTotal', color: '' },
  { value: 1, name: '待收/付', count: 'undoneTotal', color: 'var(--danger)' },
  { value: 2, name: '已结算', count: 'completedTotal', color: 'var(--state-let)' },
  { value: 9, name: '已作废', count: 'cancelTotal', color: 'var(--text-3)' },
] as const

export const billChips = [
  { value: 1, name: '待收', billStatus: 1, states: [12] },
  { value: 2, name: '待付', billStatus: 1, states: [13] },
  { value: 3, name: '已收', billStatus: 2, states: [16] },
  { value: 4, name: '已付', billStatus: 2, states: [17] },
  { value: 5, name: '坏账', billStatus: 8, states: [] },
] as const

type BillTab = (typeof billTabs)[number]['value']
type BillChip = (typeof billChips)[number]

/** Either a tab or a chip is chosen; overdue bills alone are a switch beside them. */
export interface BillChoice {
  tab?: BillTab
  chip?: BillChip
  isOverdue: boolean
}

const OVERDUE = 11
const UNSETTLED = 1

export const chooseBillTab = (tab: BillTab, { isOverdue }: BillChoice): BillChoice => ({
  tab,
  isOverdue: isOverdue && tab === UNSETTLED,
})
export const chooseBillChip = (chip: BillChip, { isOverdue }: BillChoice): BillChoice => ({
  chip,
  isOverdue: isOverdue && chip.billStatus === UNSETTLED,
})

export function billStateQuery({ tab, chip, isOverdue }: BillChoice) {
  const billStatus = chip?.billStatus ?? tab ?? ''
  return { billStatus, exBillStatusList: [...(isOverdue ? [OVERDUE] : []), ...(chip?.states ?? [])] }
}

/** What is settled, void or given up is never overdue. */
export const canBeOverdue = (choice: BillChoice): boolean => [1, ''].includes(billStateQuery(choice).billStatus)
