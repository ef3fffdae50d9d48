import type {
  BillCounts,
  BillEntry,
  BillFeeStat,
  BillListQuery,
  BillOwner,
  BillSortRule,
} from '../../../src/areas/bills/api/bills'
import type { Fen } from '../../../src/core/money'
import type { Context, Handlers } from '../../context'
import { flag, page } from '../../queries'
import { addressOf, anyRoom, scopeOf } from '../houses/rooms'
import { auditOf } from '../approvals/approvals'
import { stateOf, type BillState } from './bills'
import { customerOf } from '../people/customers'
import type { Bill, BillSource } from '../business/model'
import { phoneFor, type PhoneOf } from '../people/phones'

const sourceOf: Record<Exclude<BillOwner, 0>, BillSource> = {
  2: 'tenantContract',
  3: 'ownerContract',
  4: 'reservation',
  6: 'checkIn',
}
/** The party of a bill, as its list filters know it; whoever reserves is a tenant to be. */
const partyOf: Record<BillSource, number> = {
  house: 1,
  tenantContract: 2,
  reservation: 2,
  ownerContract: 3,
  checkIn: 6,
}
const phoneOf: Record<BillSource, PhoneOf> = {
  house: 'payer',
  tenantContract: 'tenant',
  reservation: 'reservation',
  ownerContract: 'owner',
  checkIn: 'checkIn',
}
const statusNames: Record<BillState['status'], string> = { 1: '未结算', 2: '已结算', 8: '坏账', 9: '已作废' }

export interface BillWithState {
  bill: Bill
  state: BillState
}

/** The bills of one object: a house with all its rooms, a room, a contract … */
export function billsOf(
  context: Context,
  { bizType, id, pid }: Pick<BillListQuery, 'bizType' | 'id' | 'pid'>,
): BillWithState[] {
  const { store, me } = context
  const { bills } = store.business
  const owner = Number(bizType) as BillOwner
  const found =
    owner === 0
      ? [...new Set(scopeOf(context, { houseId: id, housePid: pid }).flatMap(roomId => bills.by('room', roomId)))]
      : bills.by('source', id).filter(bill => bill.source === sourceOf[owner])
  return found
    .filter(({ tenantId }) => tenantId === me.enterprise.tenantId)
    .map(bill => ({ bill, state: stateOf(store, bill) }))
}

/** States below the main ones; several together all have to hold. */
const closerStates: Record<number, (state: BillState) => boolean> = {
  11: ({ overdueDays }) => overdueDays > 0,
  12: ({ status, total }) => status === 1 && total >= 0,
  13: ({ status, total }) => status === 1 && total < 0,
  14: ({ isUnderWay }) => isUnderWay,
  16: ({ status, total }) => status === 2 && total >= 0,
  17: ({ status, total }) => status === 2 && total < 0,
}

type StateQuery = Pick<BillListQuery, 'billStatus' | 'exBillStatusList'>

const inState =
  ({ billStatus, exBillStatusList = [] }: StateQuery) =>
  ({ state }: BillWithState) =>
    (!billStatus || state.status === Number(billStatus)) &&
    exBillStatusList.every(wanted => closerStates[Number(wanted)]?.(state) ?? true)

const sortValues: Record<BillSortRule['sort'], (row: BillWithState) => number> = {
  fb_predict_time: ({ bill }) => bill.due,
  fb_create_time: ({ bill }) => bill.createTime,
  fb_total_money: ({ state }) => state.total,
  fb_practical_time: ({ state }) => state.settledAt ?? 0,
}

/** By the rules asked for, one after the other; otherwise what is open comes first, the oldest on top. */
function sort(rows: BillWithState[], { sort: key, order, multiSortRuleList = [] }: BillListQuery): BillWithState[] {
  const rules = key ? [{ sort: key, order } as BillSortRule, ...multiSortRuleList] : multiSortRuleList
  const isOpen = ({ state }: BillWithState) => state.status === 1
  const compare = (one: BillWithState, other: BillWithState): number => {
    for (const rule of rules) {
      const valueOf = sortValues[rule.sort]
      const difference = valueOf ? valueOf(one) - valueOf(other) : 0
      if (difference) return rule.order === 'desc' ? -difference : difference
    }
    return (
      Number(isOpen(other)) - Number(isOpen(one)) ||
      (isOpen(one) ? one.bill.due - other.bill.due : other.bill.due - one.bill.due)
    )
  }
  return [...rows].sort(compare)
}

export function toBill({ store, me }: Context, { bill, state }: BillWithState): BillEntry {
  const { id, number, name, source, sourceId, begin, end, due, lines, isLocked, approval } = bill
  const customer = customerOf(store, bill)
  const room = anyRoom(store, bill.roomIds[0])
  const audit = approval && auditOf(store, me, approval)
  return {
    id,
    billNumber: number,
    billName: name,
    bizType: partyOf[source],
    bizId: sourceId,
    billStatus: state.status,
    billStatusName: statusNames[state.status],
    sceneStatus: state.isUnderWay ? 2 : 0,
    isLock: flag(isLocked),
    totalMoney: state.total,
    occurredMoney: state.occurred,
    notOccurredMoney: state.outstanding,
    exemptMoney: state.exempt,
    couponMoney: state.coupon,
    beginTime: begin,
    endTime: end,
    predictTime: due,
    practicalTime: state.settledAt,
    overdueDays: state.overdueDays,
    payerName: customer.type === 2 ? customer.managerName : customer.name,
    payerPhone: phoneFor(me, phoneOf[source], customer.type === 2 ? customer.managerPhone : customer.phone),
    enterpriseName: customer.type === 2 ? customer.name : undefined,
    fullAddress: room ? addressOf(store, room) : '',
    houseType: room?.home.houseType,
    jumpHouseId: room?.id,
    billBizInfo: audit && { bizAuditStatus: audit.auditStatus, auditInstanceId: audit.auditInstanceId },
    feeInfoList: lines.map(line => {
      const due = line.money - line.exempt - line.coupon
      const settled =
        state.total === 0 ? 0 : Math.round((due * state.occurred) / (state.total - state.exempt - state.coupon || 1))
      return {
        id: line.id,
        feeSubjectId: line.subjectId,
        feeSubjectName: line.subjectName,
        feeDirection: line.direction,
        originalMoney: line.money,
        occurredMoney: settled,
        notOccurredMoney: state.status === 1 ? due - settled : 0,
        exemptMoney: line.exempt,
        couponMoney: line.coupon,
        beginTime: begin,
        endTime: end,
      }
    }),
  }
}

const sum = (rows: BillWithState[], amountOf: (state: BillState) => Fen) =>
  rows.reduce((total, { state }) => total + amountOf(state), 0)
/** Income and expense by themselves, the expense negative, and what remains. */
function inAndOut(
  rows: BillWithState[],
  amountOf: (state: BillState) => Fen,
): [income: Fen, expense: Fen, difference: Fen] {
  const income = sum(
    rows.filter(({ state }) => state.total >= 0),
    amountOf,
  )
  const expense = sum(
    rows.filter(({ state }) => state.total < 0),
    amountOf,
  )
  return [income, expense, income + expense]
}

function countsOf(all: BillWithState[], shown: BillWithState[]): BillCounts {
  const count = (query: StateQuery) => all.filter(inState(query)).length
  const [incomeAmountTotal, expendAmountTotal, amountDiffTotal] = inAndOut(shown, ({ total }) => total)
  return {
    dataTotal: all.length,
    undoneTotal: count({ billStatus: 1 }),
    incomeTotal: count({ exBillStatusList: [12] }),
    expendTotal: count({ exBillStatusList: [13] }),
    completedTotal: count({ billStatus: 2 }),
    cancelTotal: count({ billStatus: 9 }),
    badDebtTotal: count({ billStatus: 8 }),
    overdueTotal: count({ exBillStatusList: [11] }),
    inPaymentTotal: count({ exBillStatusList: [14] }),
    incomeAmountTotal,
    expendAmountTotal,
    amountDiffTotal,
  }
}

/** Void bills ask for nothing. */
function feesOf(shown: BillWithState[]): BillFeeStat {
  const rows = shown.filter(({ state }) => state.status !== 9)
  const [incomeNeedAmountTotal, expendNeedAmountTotal, needAmountDiffTotal] = inAndOut(rows, ({ total }) => total)
  const [incomePaidAmountTotal, expendPaidAmountTotal, paidAmountDiffTotal] = inAndOut(rows, ({ occurred }) => occurred)
  const [incomeUnpaidAmountTotal, expendUnpaidAmountTotal, unpaidAmountDiffTotal] = inAndOut(
    rows,
    ({ outstanding }) => outstanding,
  )
  const [exemptRecvAmountTotal, exemptPayAmountTotal] = inAndOut(rows, ({ exempt }) => exempt)
  return {
    incomeNeedAmountTotal,
    expendNeedAmountTotal,
    needAmountDiffTotal,
    incomePaidAmountTotal,
    expendPaidAmountTotal,
    paidAmountDiffTotal,
    incomeUnpaidAmountTotal,
    expendUnpaidAmountTotal,
    unpaidAmountDiffTotal,
    exemptRecvAmountTotal,
    exemptPayAmountTotal,
    couponAmountTotal: sum(rows, ({ coupon }) => coupon),
  }
}

export const billListHandlers: Handlers = {
  '/app2b/bill/list': (query: BillListQuery, context) => {
    const { records, ...totals } = page(sort(billsOf(context, query).filter(inState(query)), query), query)
    return { ...totals, records: records.map(row => toBill(context, row)) }
  },
  '/app2b/bill/biz_stat': (query: BillListQuery, context) => {
    const all = billsOf(context, query)
    return countsOf(all, all.filter(inState(query)))
  },
  '/app2b/bill/get_bill_fee_simple_stat': (query: BillListQuery, context) =>
    feesOf(billsOf(context, query).filter(inState(query))),
}
