/*
 * Keeps the fees of an order and their bills in step. `checkedFee` cleans a row, `billFee` charges
 * it, and the fee remembers its charges as pairs of bill and line ids, through which later steps
 * take them back or read their settlement. Money to receive is charged to a debtor found through
 * the room; money to pay goes to a payee, who may be created on the way. `billAdvances` adds to
 * fees that exist already, so it has to run after `setFees`.
 */
import { BillStatus, FeeDirection } from '@/areas/bills/codes'
import type { ExpenseItem } from '@/areas/workOrders/api/records'
import { FeeSettlement, Undertaker } from '@/areas/workOrders/codes'
import { finisherAsPayee, isPaidOut, withPeriod } from '@/areas/workOrders/rules/fees'
import { requireAmount } from '../../checks'
import { today } from '../../clock'
import { fail } from '../../context'
import { feeSubjectGroups } from '../../core/dictionaries'
import type { Store } from '../../store'
import { addBill, stateOf, takeBackCharges, touch } from '../bills/bills'
import { mergeLines, nextBillOf } from '../bills/merging'
import type { Bill, Charge } from '../bills/model'
import { billsWith } from '../bills/state'
import { residents } from '../checkIns/actions'
import { anyRoom } from '../houses/rooms'
import { latestOwnerContract } from '../ownerContracts/state'
import { addCustomer } from '../people/customers'
import { currentContract } from '../tenantContracts/actions'
import type { Fee, WorkOrder } from './model'
import { titleOf } from './state'

// The fees of an order, and the bills that they become.

const subjects = feeSubjectGroups.flatMap(group => group.metaList)

type Party = Pick<Bill, 'source' | 'sourceId' | 'customerId'>

/**
 * Writes nothing, so `checkDelivery` can call it just to learn whether a debtor exists. It fails
 * when the order has no room or the chosen party has no record there.
 */
export function debtorOf(store: Store, order: WorkOrder, undertaker: Undertaker): Party {
  const { roomId, bizId, applyPhone } = order
  if (!roomId) fail('工单未关联房源，费用只能由公司承担')
  const party = (source: Bill['source'], record: { id: string; customerId: string } | undefined, missing: string) =>
    record
      ? { source, sourceId: record.id, customerId: record.customerId }
      : fail(`该房源没有${missing}，请更换费用承担方`)
  if (undertaker === Undertaker.owner)
    return party('ownerContract', latestOwnerContract(store, anyRoom(store, roomId)!.home.id), '业主合同')
  if (undertaker === Undertaker.occupant) {
    const living = residents(store, roomId)
    // The bill goes to the resident whose phone made the request. With residents A and B, a
    // request from B's number charges B, and one from an unknown number charges A, the first in
    // the list.
    const asking = living.find(({ customerId }) => store.customers.get(customerId)?.phone === applyPhone)
    return party('checkIn', asking ?? living[0], '入住人')
  }
  // The contract named in the order counts only if it belongs to this room; otherwise the room's
  // current one is charged.
  const named = store.tenantContracts.by('room', roomId).find(({ id }) => id === bizId)
  return party('tenantContract', named ?? currentContract(store, roomId), '租客合同')
}

/**
 * An existing customer is reused when company, name and phone all match; otherwise one is added.
 * `||` lets empty strings fall back to the finisher, which `billAdvances` relies on when it blanks
 * the payee.
 */
function creditorOf(store: Store, { tenantId, roomId, completion }: WorkOrder, item: ExpenseItem): Party {
  const name = item.payName || completion?.finisherName || ''
  const phone = item.payPhone || completion?.finisherPhone || ''
  const known = store.customers.all().find(one => one.tenantId === tenantId && one.name === name && one.phone === phone)
  return { source: 'house', sourceId: roomId, customerId: (known ?? addCustomer(store, { tenantId, name, phone })).id }
}

function charge(store: Store, order: WorkOrder, item: ExpenseItem, direction: FeeDirection): Charge {
  const isReceived = direction === FeeDirection.receive
  const party = isReceived ? debtorOf(store, order, item.undertaker!) : creditorOf(store, order, item)
  const line = {
    subjectId: item.feeSubjectId!,
    subjectName: item.feeSubjectName!,
    direction,
    money: item.money!,
    comment: item.remarks || titleOf(order),
  }
  const period = { begin: item.beginTime!, end: item.endTime! }
  // Just received money can join a recent bill, and only if the completion asks for it. Without
  // such a bill a new one is made below.
  const recent = isReceived && order.completion?.isMergeRecentBill ? nextBillOf(store, party) : undefined
  if (recent) {
    // The id of the new line is read from the end of the returned lines, so `mergeLines` has to
    // append it there.
    const { id: billId, lines } = mergeLines(store, party.sourceId, recent.id, [{ ...line, ...period }])
    return { billId, lineId: lines.at(-1)!.id }
  }
  // `cause` is how `moveFees` finds this bill again. Without a room the bill carries the typed
  // address, department and maintainer itself.
  const bill = addBill(store, {
    ...party,
    tenantId: order.tenantId,
    name: `${titleOf(order)}-${line.subjectName}`,
    cause: { kind: 'workOrder', id: order.id },
    roomIds: order.roomId ? [order.roomId] : [],
    ...(!order.roomId && { address: order.fullAddress, deptId: order.deptId, maintainerId: order.maintainerId }),
    ...period,
    due: today(store),
    lines: [line],
  })
  return { billId: bill.id, lineId: bill.lines[0]!.id }
}

/**
 * The subject's name comes from the dictionary, whatever the row says. A fee that is paid out gets
 * `replacePayment` 0, so `billAdvances` can't pay it a second time.
 */
export function checkedFee(store: Store, row: ExpenseItem): ExpenseItem {
  const subject = subjects.find(({ id }) => id === row.feeSubjectId) ?? fail('请选择费用科目')
  const { billId: _billId, undertakerName: _name, ...item } = withPeriod(row, today(store))
  return {
    ...item,
    feeSubjectName: subject.name,
    money: requireAmount(row.money, '费用金额', { min: 0 }),
    replacePayment: isPaidOut(row) ? 0 : (row.replacePayment ?? 0),
  }
}

/**
 * A fee of 0 is kept on the order without a charge, so it makes no bill.
 */
export function billFee(store: Store, order: WorkOrder, item: ExpenseItem): Fee {
  const direction = isPaidOut(item) ? FeeDirection.pay : FeeDirection.receive
  return { item, charges: item.money ? [charge(store, order, item, direction)] : [] }
}

/** What makes a fee another one, with another bill. */
const identityOf = (item: ExpenseItem) =>
  JSON.stringify([
    item.undertaker,
    item.feeSubjectId,
    item.money,
    item.beginTime,
    item.endTime,
    isPaidOut(item) && item.payPhone,
  ])

/**
 * Makes the order's fees these. One that stays the same keeps its bill, so work that is done again is not charged twice.
 * `mergeChanged`: bills that nobody has paid on are made anew, in or out of the recent bill.
 */
export function setFees(store: Store, order: WorkOrder, rows: ExpenseItem[] = [], mergeChanged = false): void {
  // The filter does work: a fee whose charges can be taken back drops out and is billed anew
  // below. Otherwise the list is copied, because `splice` would cut into the order's own fees.
  const left = mergeChanged ? order.fees.filter(fee => !takeBackCharges(store, fee.charges)) : [...order.fees]
  const wanted = rows.map(row => {
    const item = checkedFee(
      store,
      isPaidOut(row) && !row.payName ? { ...row, ...finisherAsPayee(order.completion!) } : row,
    )
    // Each match is removed from `left`, so equal rows pair off one to one: with two stored fees
    // of 80 and rows of 80, 80 and 50, both keep their bills and just the 50 is new.
    const index = left.findIndex(fee => identityOf(fee.item) === identityOf(item))
    return { item, charges: index < 0 ? undefined : left.splice(index, 1)[0]!.charges }
  })
  // What no row has claimed was deleted or changed, and its charges must go before the new ones
  // are made.
  for (const fee of left)
    if (!takeBackCharges(store, fee.charges))
      fail(`${fee.item.feeSubjectName}的账单已有收付款或已随退租结清，不可修改或删除`)
  order.fees = wanted.map(({ item, charges }) => (charges ? { item, charges } : billFee(store, order, item)))
}

/** What the company advances for a bearer, it owes to the supplier who did the work. */
export function billAdvances(store: Store, order: WorkOrder): void {
  if (!order.completion?.settlementType) return
  // The second charge joins the fee's own list, so both are taken back together later. An advanced
  // fee of 80 ends with 80 to receive from its bearer and 80 to pay to the finisher. A second call
  // would add the payment again.
  for (const { item, charges } of order.fees)
    if (item.replacePayment && item.money)
      charges.push(charge(store, order, { ...item, payName: '', payPhone: '' }, FeeDirection.pay))
}

/** Bills that were made under a typed address follow the order to its house. */
export function moveFees(store: Store, order: WorkOrder): void {
  // Setting `sourceId` to the room fits because a bill made without a room is one to pay, whose
  // source is 'house'; `debtorOf` refuses the others.
  for (const bill of [...store.bills.by('cause', order.id)]) {
    store.bills.change(bill, { sourceId: order.roomId, roomIds: [order.roomId], address: undefined })
    touch(store, bill)
  }
}

/** Of a cancelled order only what has been paid on stays. */
export function dropFees(store: Store, order: WorkOrder): void {
  // The result is ignored here, unlike in `setFees`: a charge that can't be taken back doesn't
  // stop the cancelling.
  for (const fee of [...order.fees, ...(order.goodsFees ?? [])]) takeBackCharges(store, fee.charges)
}

/** Undefined for an order without bills. */
export function settlementOf(store: Store, { fees, goodsFees = [] }: WorkOrder): number | undefined {
  const states = [...fees, ...goodsFees]
    .flatMap(({ charges }) => charges.flatMap(charge => billsWith(store, charge)))
    .map(bill => stateOf(store, bill).status)
  // One unsettled bill outweighs any number of settled ones: settled and unsettled together give
  // `open`. Bills in neither state give undefined, like no bills.
  if (states.includes(BillStatus.unsettled)) return FeeSettlement.open
  return states.includes(BillStatus.settled) ? FeeSettlement.settled : undefined
}
