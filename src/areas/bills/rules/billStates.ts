import { stateLook, toneColor, type StateLook } from '@/core/codes'
import type { BillEntry } from '../api/bills'
import type { FeeLineEntry } from '../api/desk'
import { BillScene, billStates, BillStatus, BillSubStatus } from '../codes'
import { directionWord, signed } from './amounts'

type Line = Partial<
  Pick<FeeLineEntry, 'billStatus' | 'notOccurredMoney' | 'feeStatus' | 'feeDirection' | 'overdueDays'>
>

/** Only what is late is as red as a debt. */
const openLook = (text: string, overdueDays = 0): StateLook => ({ tone: overdueDays ? 'overdue' : 'due', text })

export function billLook(bill: BillEntry): StateLook {
  const { billStatus, billStatusName, sceneStatus, notOccurredMoney, overdueDays } = bill
  if (billStatus !== BillStatus.unsettled) return stateLook(billStates, billStatus, billStatusName)
  if (sceneStatus === BillScene.underWay) return openLook('付款中')
  return openLook(`待${directionWord(notOccurredMoney)}`, overdueDays)
}

/** A line may be settled while its bill isn't. Not every gateway tells of that bill, nor more of the line than its amounts. */
export function lineLook({ billStatus, notOccurredMoney, feeStatus, feeDirection, overdueDays }: Line): StateLook {
  if (billStatus && billStatus !== BillStatus.unsettled) return stateLook(billStates, billStatus, feeStatus)
  const text = feeStatus || `${notOccurredMoney ? '待' : '已'}${directionWord(signed(feeDirection, 1))}款`
  const own = /^已[收付]/.test(text) ? BillStatus.settled : text.startsWith('待') ? BillStatus.unsettled : billStatus
  return own === BillStatus.unsettled ? openLook(text, overdueDays) : stateLook(billStates, own, text)
}

/** The states of a house's or contract's bills, as its list narrows to them. */
export const billTabs = [
  { value: '', name: '全部', count: 'dataTotal', color: '' },
  { value: BillStatus.unsettled, name: '待收/付', count: 'undoneTotal', color: toneColor('overdue') },
  { value: BillStatus.settled, name: '已结算', count: 'completedTotal', color: toneColor('let') },
  { value: BillStatus.void, name: '已作废', count: 'cancelTotal', color: toneColor('off') },
] as const

export const billChips = [
  { value: 1, name: '待收', billStatus: BillStatus.unsettled, states: [BillSubStatus.toReceive] },
  { value: 2, name: '待付', billStatus: BillStatus.unsettled, states: [BillSubStatus.toPay] },
  { value: 3, name: '已收', billStatus: BillStatus.settled, states: [BillSubStatus.received] },
  { value: 4, name: '已付', billStatus: BillStatus.settled, states: [BillSubStatus.paid] },
  { value: 5, name: '坏账', billStatus: BillStatus.badDebt, states: [] },
] as const

type BillTab = (typeof billTabs)[number]['value']
type BillChip = (typeof billChips)[number]

/** Either a tab or a chip is chosen; overdue bills alone are a switch beside them. */
export interface BillChoice {
  tab?: BillTab
  chip?: BillChip
  isOverdue: boolean
  /** Newest first, as the settled ones are shown; a chip leaves the order as it is, but for open ones, which have no such day. */
  isByCompletion?: boolean
}

export const chooseBillTab = (tab: BillTab, { isOverdue }: BillChoice): BillChoice => ({
  tab,
  isByCompletion: tab === BillStatus.settled,
  isOverdue: isOverdue && tab === BillStatus.unsettled,
})
export const chooseBillChip = (chip: BillChip, { isOverdue, isByCompletion }: BillChoice): BillChoice => ({
  chip,
  isByCompletion: isByCompletion && chip.billStatus !== BillStatus.unsettled,
  isOverdue: isOverdue && chip.billStatus === BillStatus.unsettled,
})

export function billStateQuery({ tab, chip, isOverdue }: BillChoice) {
  const billStatus = chip?.billStatus ?? tab ?? ''
  return { billStatus, exBillStatusList: [...(isOverdue ? [BillSubStatus.overdue] : []), ...(chip?.states ?? [])] }
}

/** What is settled, void or given up is never overdue. */
export function canBeOverdue(choice: BillChoice): boolean {
  const { billStatus } = billStateQuery(choice)
  return billStatus === '' || billStatus === BillStatus.unsettled
}
