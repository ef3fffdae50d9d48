import type { Fen } from '@/core/money'
import {
  billOwner,
  billSimpleList,
  bizSimpleStat,
  getBillFeeSimpleStat,
  type BillCounts,
  type BillEntry,
  type BillFeeStat,
  type BillListQuery,
  type BillOwner,
  type BillSortRule,
} from '@/areas/bills/api/bills'
import { BillParty, BillScene, billStates, BillStatus, BillSubStatus } from '@/areas/bills/codes'
import { CustomerType } from '@/areas/people/codes'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { flag, page } from '../../queries'
import { approvalOf, auditOf } from '../approvals/state'
import { addressOf, anyRoom, scopeOf } from '../houses/rooms'
import { customerOf } from '../people/customers'
import { phoneFor, type PhoneOf } from '../people/phones'
import { stateOf, type BillState } from './bills'
import type { Bill, BillSource } from './model'

const sourceOf: Record<Exclude<BillOwner, typeof billOwner.house>, BillSource> = {
  [billOwner.tenantContract]: 'tenantContract',
  [billOwner.ownerContract]: 'ownerContract',
  [billOwner.reservation]: 'reservation',
  [billOwner.checkIn]: 'checkIn',
}
/** The party of a bill, as its list filters know it; whoever reserves is a tenant to be. */
const partyOf: Record<BillSource, BillParty> = {
  house: BillParty.house,
  tenantContract: BillParty.tenant,
  reservation: BillParty.tenant,
  ownerContract: BillParty.owner,
  checkIn: BillParty.checkIn,
}
const phoneOf: Record<BillSource, PhoneOf> = {
  house: 'payer',
  tenantContract: 'tenant',
  reservation: 'reservation',
  ownerContract: 'owner',
  checkIn: 'checkIn',
}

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
  const { bills } = store
  const owner = Number(bizType) as BillOwner
  const found =
    owner === billOwner.house
      ? [...new Set(scopeOf(context, { houseId: id, housePid: pid }).flatMap(roomId => bills.by('room', roomId)))]
      : bills.by('source', id).filter(bill => bill.source === sourceOf[owner])
  return found
    .filter(({ tenantId }) => tenantId === me.enterprise.tenantId)
    .map(bill => ({ bill, state: stateOf(store, bill) }))
}

/** States below the main ones; several together all have to hold. */
const closerStates: Record<number, (state: BillState) => boolean> = {
  [BillSubStatus.overdue]: ({ overdueDays }) => overdueDays > 0,
  [BillSubStatus.toReceive]: ({ status, total }) => status === BillStatus.unsettled && total >= 0,
  [BillSubStatus.toPay]: ({ status, total }) => status === BillStatus.unsettled && total < 0,
  [BillSubStatus.underWay]: ({ isUnderWay }) => isUnderWay,
  [BillSubStatus.received]: ({ status, total }) => status === BillStatus.settled && total >= 0,
  [BillSubStatus.paid]: ({ status, total }) => status === BillStatus.settled && total < 0,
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
  const isOpen = ({ state }: BillWithState) => state.status === BillStatus.unsettled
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
  const { id, number, name, source, sourceId, begin, end, due, lines, isLocked } = bill
  const customer = customerOf(store, bill)
  const isEnterprise = customer.type === CustomerType.enterprise
  const room = anyRoom(store, bill.roomIds[0])
  const audit = approvalOf(store, id) && auditOf(store, me, id)
  return {
    id,
    billNumber: number,
    billName: name,
    bizType: partyOf[source],
    bizId: sourceId,
    billStatus: state.status,
    billStatusName: billStates[state.status].text,
    sceneStatus: state.isUnderWay ? BillScene.underWay : BillScene.none,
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
    payerName: isEnterprise ? customer.managerName : customer.name,
    payerPhone: phoneFor(me, phoneOf[source], isEnterprise ? customer.managerPhone : customer.phone),
    enterpriseName: isEnterprise ? customer.name : undefined,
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
        notOccurredMoney: state.status === BillStatus.unsettled ? due - settled : 0,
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

/** Void bills ask for nothing. */
function feesOf(shown: BillWithState[]): BillFeeStat {
  const rows = shown.filter(({ state }) => state.status !== BillStatus.void)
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

export const billListHandlers = withRight(
  ['mk_fin_bill', 'mk_fin_bill_detail'],
  [
    answer(billSimpleList, (query, context) => {
      const { records, ...totals } = page(sort(billsOf(context, query).filter(inState(query)), query), query)
      return { ...totals, records: records.map(row => toBill(context, row)) }
    }),
    answer(bizSimpleStat, (query, context) => {
      const all = billsOf(context, query)
      return countsOf(all, all.filter(inState(query)))
    }),
    answer(getBillFeeSimpleStat, (query, context) => feesOf(billsOf(context, query).filter(inState(query)))),
  ],
)
