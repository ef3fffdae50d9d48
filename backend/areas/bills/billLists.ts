import {
  billOwner,
  billSimpleList,
  bizSimpleStat,
  getBillFeeSimpleStat,
  type BillCounts,
  type BillListQuery,
  type BillOwner,
  type BillSortRule,
} from '@/areas/bills/api/bills'
import { BillStatus, BillSubStatus } from '@/areas/bills/codes'
import { requireRight } from '../../checks'
import { answer, type Context } from '../../context'
import { is, page } from '../../queries'
import { takesPart } from '../approvals/state'
import { scopeOf } from '../houses/rooms'
import { marksToRead } from './guards'
import type { BillSource } from './model'
import { stateOf, type BillState } from './state'
import { feesOf, inAndOut } from './totals'
import { toBill, type BillWithState } from './views'

const sourceOf: Record<Exclude<BillOwner, typeof billOwner.house>, BillSource> = {
  [billOwner.tenantContract]: 'tenantContract',
  [billOwner.ownerContract]: 'ownerContract',
  [billOwner.reservation]: 'reservation',
  [billOwner.checkIn]: 'checkIn',
}
/** The bills of one object: a house with all its rooms, a room, a contract … */
export function billsOf(
  context: Context,
  { bizType, id, pid, reimbursementId }: Pick<BillListQuery, 'bizType' | 'id' | 'pid' | 'reimbursementId'>,
): BillWithState[] {
  const { store, me } = context
  const { bills } = store
  const owner = Number(bizType) as BillOwner
  const found =
    owner === billOwner.house
      ? [...new Set(scopeOf(context, { houseId: id, housePid: pid }).flatMap(roomId => bills.by('room', roomId)))]
      : [
          // A tenant's quit gives the owner bills that have the contract as both.
          ...new Set([
            ...bills.by('source', id).filter(bill => bill.source === sourceOf[owner]),
            ...bills.by('cause', reimbursementId || id),
          ]),
        ]
  return found
    .filter(({ tenantId }) => tenantId === me.enterprise.tenantId)
    .map(bill => ({ bill, state: stateOf(store, bill) }))
}

/** States below the main ones; several together all have to hold. */
export const closerStates: Record<number, (state: BillState) => boolean> = {
  [BillSubStatus.overdue]: ({ overdueDays }) => overdueDays > 0,
  [BillSubStatus.toReceive]: ({ status, outstanding }) => status === BillStatus.unsettled && outstanding >= 0,
  [BillSubStatus.toPay]: ({ outstanding }) => outstanding < 0,
  [BillSubStatus.toBalance]: ({ status, outstanding }) => status === BillStatus.unsettled && outstanding === 0,
  [BillSubStatus.underWay]: ({ isUnderWay }) => isUnderWay,
  [BillSubStatus.received]: ({ status, total }) => status === BillStatus.settled && total >= 0,
  [BillSubStatus.paid]: ({ status, total }) => status === BillStatus.settled && total < 0,
}

type StateQuery = Pick<BillListQuery, 'billStatus' | 'exBillStatusList'>

const inState =
  ({ billStatus, exBillStatusList = [] }: StateQuery) =>
  ({ state }: BillWithState) =>
    is(billStatus, state.status) && exBillStatusList.every(wanted => closerStates[Number(wanted)]?.(state) ?? true)

const sortValues: Record<BillSortRule['sort'], (row: BillWithState) => number> = {
  fb_predict_time: ({ bill }) => bill.due,
  fb_create_time: ({ bill }) => bill.createTime,
  fb_total_money: ({ state }) => state.total,
  fb_practical_time: ({ state }) => state.settledAt ?? 0,
}

/** By the rules asked for, one after the other; otherwise what is open comes first, the oldest on top. */
function sort(rows: BillWithState[], { sort: key, order, multiSortRuleList = [] }: BillListQuery): BillWithState[] {
  const rules = key ? [{ sort: key, order } as BillSortRule, ...multiSortRuleList] : multiSortRuleList
  const isOpen = ({ state }: BillWithState) => state.status === BillStatus.unsettled
  const compare = (one: BillWithState, other: BillWithState): number => {
    for (const rule of rules) {
      const valueOf = sortValues[rule.sort]
      const difference = valueOf(one) - valueOf(other)
      if (difference) return rule.order === 'desc' ? -difference : difference
    }
    return (
      Number(isOpen(other)) - Number(isOpen(one)) ||
      (isOpen(one) ? one.bill.due - other.bill.due : other.bill.due - one.bill.due)
    )
  }
  return [...rows].sort(compare)
}

function countsOf(all: BillWithState[], shown: BillWithState[]): BillCounts {
  const count = (query: StateQuery) => all.filter(inState(query)).length
  const [incomeAmountTotal, expendAmountTotal, amountDiffTotal] = inAndOut(
    shown.map(({ state }) => state),
    ({ total }) => total,
  )
  return {
    dataTotal: all.length,
    undoneTotal: count({ billStatus: BillStatus.unsettled }),
    incomeTotal: count({ exBillStatusList: [BillSubStatus.toReceive] }),
    expendTotal: count({ exBillStatusList: [BillSubStatus.toPay] }),
    completedTotal: count({ billStatus: BillStatus.settled }),
    cancelTotal: count({ billStatus: BillStatus.void }),
    badDebtTotal: count({ billStatus: BillStatus.badDebt }),
    overdueTotal: count({ exBillStatusList: [BillSubStatus.overdue] }),
    inPaymentTotal: count({ exBillStatusList: [BillSubStatus.underWay] }),
    incomeAmountTotal,
    expendAmountTotal,
    amountDiffTotal,
  }
}

/** Whoever has a part in the approval of a contract, claim, check-in or reservation sees its bills, whatever their rights. */
function billsToRead(context: Context, query: Parameters<typeof billsOf>[1]): BillWithState[] {
  const { bizType, id, reimbursementId } = query
  const owner = Number(bizType) as BillOwner
  const isOfRecord = owner !== billOwner.house && (reimbursementId || id) === id
  if (!isOfRecord || !takesPart(context, id))
    requireRight(context, marksToRead(owner === billOwner.house ? 'house' : sourceOf[owner]))
  return billsOf(context, query)
}

export const billListHandlers = [
  answer(billSimpleList, (query, context) => {
    const { records, ...totals } = page(sort(billsToRead(context, query).filter(inState(query)), query), query)
    return { ...totals, records: records.map(row => toBill(context, row)) }
  }),
  answer(bizSimpleStat, (query, context) => {
    const all = billsToRead(context, query)
    return countsOf(all, all.filter(inState(query)))
  }),
  answer(getBillFeeSimpleStat, (query, context) => feesOf(billsToRead(context, query).filter(inState(query)), query)),
]
