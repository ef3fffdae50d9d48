// What the other areas do with bills.
import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { pick } from '@/core/copy'
import { daysBetween } from '@/core/date'
import { feeSubjectTag } from '@/core/dictionaries'
import type { Fen } from '@/core/money'
import { BillStatus, FlowStatus, type FeeDirection } from '@/areas/bills/codes'
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import { payMethodTag } from '@/areas/fees/rules/payment'
import { addDays, addMonths } from '../../clock'
import { fail } from '../../context'
import { dictionaryEntries, feeSubjectGroups } from '../../core/dictionaries'
import type { Store } from '../../store'
import { cancelApproval } from '../approvals/actions'
import { unpayApplication } from '../payments/flows'
import { contactOf, customerOf, isStill } from '../people/customers'
import { unlinkLine } from '../wallet/ledger'
import type { Bill, BillLine, BillSource, Charge, Flow, FlowPart } from './model'
import {
  billIdsOf,
  billsWith,
  isOfCharge,
  ownPayer,
  partyOf,
  personOf,
  stateOf,
  validFlows,
  type BillState,
} from './state'

export { stateOf, type BillState }

const subjects = feeSubjectGroups.flatMap(group => group.metaList)
const subjectByTag = (tag: string) => subjects.find(subject => subject.tag === tag)!
export const rentSubject = subjectByTag(feeSubjectTag.rent)
export const depositSubject = subjectByTag(feeSubjectTag.deposit)
export const methodByTag = (tag: string): string => dictionaryEntries('payMethod').find(one => one.tag === tag)!.id
const usualMethod = methodByTag('BANK_TRANSFER')

export type NewLine = Pick<BillLine, 'subjectId' | 'subjectName' | 'direction' | 'money'> & Partial<BillLine>

export type NewBill = Pick<
  Bill,
  'tenantId' | 'name' | 'source' | 'sourceId' | 'roomIds' | 'customerId' | 'begin' | 'end' | 'due'
> &
  Partial<Omit<Bill, 'id' | 'number' | 'lines'>> & { lines: NewLine[] }

/** Where a line says nothing of its days, they are the bill's. */
export const lineOn = ({ begin, end }: Pick<Bill, 'begin' | 'end'>, id: string, line: NewLine): BillLine => ({
  exempt: 0,
  coupon: 0,
  ...line,
  ...{ id, begin: line.begin ?? begin, end: line.end ?? end },
})

export function addBill(store: Store, bill: NewBill): Bill {
  const id = store.newId()
  const made = store.bills.add({
    labels: [],
    urges: [],
    events: [],
    ...bill,
    id,
    number: `ZD${id.slice(1)}`,
    createTime: store.now(),
    updateTime: store.now(),
    lines: bill.lines.map((line, index) =>
      lineOn(bill, `${id}l${index + 1}`, { ...line, originId: line.originId ?? line.id }),
    ),
    isLocked: false,
  })
  made.payer &&= ownPayer(store, made, made.payer)
  return made
}

/** Every change gets a stamp of its own, also within one millisecond. */
export const touch = (store: Store, bill: Bill): void =>
  void (bill.updateTime = Math.max(store.now(), bill.updateTime + 1))

/** Notes a change in the bill's log. Its making and its flows need no note: the log reads them from the records. */
export function logBill(store: Store, bill: Bill, empId: string, action: string, content = ''): void {
  bill.events = [...bill.events, { time: store.now(), empId, action, content }]
  touch(store, bill)
}

export interface RentPlan {
  tenantId: string
  source: BillSource
  sourceId: string
  roomIds: string[]
  customerId: string
  begin: number
  end: number
  price: Fen
  deposit: Fen
  periodMonth: number
  direction: FeeDirection
}

/** The bills of a contract: one a period, the deposit with the first; a shorter last period costs its share. */
export function addRentBills(store: Store, { price, deposit, periodMonth, direction, ...about }: RentPlan): Bill[] {
  const bills: Bill[] = []
  for (let begin = about.begin, number = 1; begin <= about.end; number++) {
    const next = periodMonth === PAID_AT_ONCE ? addDays(about.end, 1) : addMonths(about.begin, number * periodMonth)
    const end = Math.min(addDays(next, -1), about.end)
    const months =
      periodMonth === PAID_AT_ONCE ? Math.max(Math.round(daysBetween(about.begin, next) / 30.4), 1) : periodMonth
    const share = (daysBetween(begin, end) + 1) / daysBetween(begin, next)
    const rent = {
      subjectId: rentSubject.id,
      subjectName: rentSubject.name,
      direction,
      money: Math.round(price * months * share),
    }
    const deposits =
      number === 1 && deposit > 0
        ? [{ subjectId: depositSubject.id, subjectName: depositSubject.name, direction, money: deposit }]
        : []
    const name = `第${number}期租金${deposits.length ? '及押金' : ''}`
    bills.push(addBill(store, { ...about, name, begin, end, due: begin, lines: [...deposits, rent] }))
    begin = next
  }
  return bills
}

/** The bill and its state, as long as money may be booked on it. `paymentId` is the payment that may hold it. */
export function openBill(store: Store, billId: string, paymentId?: string): { bill: Bill; state: BillState } {
  const bill = store.bills.get(billId) ?? fail('账单不存在')
  const state = stateOf(store, bill)
  if (state.status !== BillStatus.unsettled) fail('账单已结清或已作废，不可收付款')
  if (bill.isLocked) fail('账单已锁定，请先解锁')
  if (bill.paymentId && bill.paymentId !== paymentId) fail('账单正在付款中，请勿重复处理')
  return { bill, state }
}

export type Settling = Pick<FlowPart, 'billId' | 'lineId'> & Partial<Pick<FlowPart, 'money' | 'exempt' | 'coupon'>>

export interface Payment extends Pick<
  Flow,
  'empId' | 'note' | 'serialNo' | 'voucherIds' | 'couponIds' | 'walletFlowId'
> {
  methodId?: string
  /** Where the money goes to somebody else than the bill says. */
  party?: Flow['party']
  time?: number
  /** It counts either way; by default it needs no entry by the accountants. */
  status?: FlowStatus
  /** The payment that holds the bills, and ends with this. */
  paymentId?: string
}

/** What the settlings would do to their lines; refuses whatever can't be booked. */
export function checkedParts(store: Store, settlings: readonly Settling[], paymentId?: string): FlowPart[] {
  const parts = settlings.flatMap(({ billId, lineId, money = 0, exempt = 0, coupon = 0 }) => {
    const { lines } = openBill(store, billId, paymentId).state
    const { line, open } = lines.find(({ line }) => line.id === lineId) ?? fail('费用明细不存在，请刷新后重试')
    if ([money, exempt, coupon].some(amount => !Number.isInteger(amount) || amount < 0)) fail('金额不是有效的金额')
    if (money + exempt + coupon > open) fail(`${line.subjectName}的金额不能超过未结金额`)
    const { subjectName, direction } = line
    return money + exempt + coupon ? [{ billId, lineId, subjectName, direction, money, exempt, coupon }] : []
  })
  return parts.length ? parts : fail('金额须大于0且不能超过未结金额')
}

/** Books one flow over lines of one bill or of several. */
export function settleLines(store: Store, settlings: readonly Settling[], payment: Payment): Flow {
  const { methodId = usualMethod, time = store.now(), status = FlowStatus.entered, paymentId, ...more } = payment
  const parts = checkedParts(store, settlings, paymentId)
  const bill = store.bills.get(parts[0]!.billId)!
  const flow = store.billFlows.add({
    methodId,
    party: pick(partyOf(store, bill), ['customerId', 'payer']),
    ...more,
    id: store.newId(),
    tenantId: bill.tenantId,
    parts,
    practicalTime: time,
    createTime: store.now(),
    status,
  })
  for (const bill of billIdsOf(flow).map(id => store.bills.get(id)!)) {
    if (paymentId) bill.paymentId = undefined
    touch(store, bill)
  }
  return flow
}

/** Spreads an amount over a bill's open lines in their order. The lines that go the other way are offset first. */
export function spreadOver({ lines, outstanding }: BillState, billId: string, money?: Fen): Settling[] {
  const due = Math.abs(outstanding)
  if (money !== undefined && (money <= 0 || money > due)) fail('金额须大于0且不能超过未结金额')
  const isOffset = ({ line }: (typeof lines)[number]) => signed(line.direction, outstanding) < 0
  let left = money === undefined ? Infinity : money + sumOf(lines.filter(isOffset), ({ open }) => open)
  return lines.map(state => {
    const share = isOffset(state) ? state.open : Math.min(state.open, left)
    if (!isOffset(state)) left -= share
    return { billId, lineId: state.line.id, money: share }
  })
}

export interface Collection extends Payment {
  billId: string
  /** All that is outstanding, when left out. */
  money?: Fen
}

/** Enters money that was received for a bill, or paid out where it is the company that owes. */
export function collectBill(store: Store, { billId, money, ...payment }: Collection): Flow {
  const { state } = openBill(store, billId, payment.paymentId)
  return settleLines(store, spreadOver(state, billId, money), payment)
}

/** Nothing is left to collect of a bill whose lines offset each other, so nobody has to. */
export function settleIfEven(store: Store, bill: Bill, empId: string): void {
  const { status, outstanding } = stateOf(store, bill)
  if (status === BillStatus.unsettled && !outstanding)
    collectBill(store, { billId: bill.id, empId, methodId: methodByTag(payMethodTag.carryOver) })
}

/** Keeps everything else from settling or changing the bill while a payment for it is under way. */
export function holdBill(store: Store, billId: string, paymentId: string): void {
  const { bill } = openBill(store, billId)
  bill.paymentId = paymentId
  touch(store, bill)
}

/** For a payment that ends without money. */
export function releaseBill(store: Store, billId: string, paymentId: string): void {
  const bill = store.bills.get(billId)
  if (bill?.paymentId !== paymentId) return
  bill.paymentId = undefined
  touch(store, bill)
}

/** Takes a flow's amounts back off its lines, which are open again. */
export function voidFlow(store: Store, flow: Flow, empId: string, reason: string): void {
  if (flow.status === FlowStatus.void) fail('流水已作废')
  Object.assign(flow, { status: FlowStatus.void, voidReason: reason })
  if (flow.walletFlowId) unlinkLine(store, flow.walletFlowId)
  unpayApplication(store, flow, reason)
  for (const coupon of store.heldCoupons.among(flow.couponIds))
    if (billIdsOf(flow).includes(coupon.billId!))
      Object.assign(coupon, { billId: undefined, returnedFrom: coupon.billId })
  for (const bill of store.bills.among(billIdsOf(flow))) logBill(store, bill, empId, '作废流水', `作废原因：${reason}`)
}

/** Voids a bill with whatever was booked on it. */
export function voidBill(store: Store, bill: Bill, empId: string, reason: string): void {
  for (const flow of validFlows(store, bill)) {
    if (billIdsOf(flow).length > 1) fail('该账单的流水还结算了其他账单，请先作废流水')
    cancelApproval(store, flow.id)
    voidFlow(store, flow, empId, reason)
  }
  Object.assign(bill, { closed: 'void', closeReason: reason })
  logBill(store, bill, empId, '作废账单', reason && `作废原因：${reason}`)
  const { advances = [], number } = bill
  const owed = new Set(advances.flatMap(charge => billsWith(store, charge)))
  const outcome = takeBackCharges(store, advances) ? '代付费用已取消' : '已有收付款，代付费用保留'
  for (const other of owed) logBill(store, other, empId, '代付', `账单${number}已作废，${outcome}`)
}

/** Ends what nobody will pay any more: what was paid in part keeps the money, the rest is waived. */
export function dropBill(store: Store, bill: Bill, gaveWay = false): void {
  const { status, lines, isUnderWay } = stateOf(store, bill)
  // Money that is on its way must find its bill.
  if (status !== BillStatus.unsettled || isUnderWay) return
  cancelApproval(store, bill.id)
  if (lines.every(({ occurred }) => occurred === 0)) Object.assign(bill, { closed: 'void', gaveWay })
  else for (const { line, open } of lines) line.exempt += open
  touch(store, bill)
}

/** Takes lines off their bills again. False, and nothing happens, once money has moved there or a settlement has taken them over. */
export function takeBackCharges(store: Store, charges: readonly Charge[]): boolean {
  const bills = new Set(charges.flatMap(charge => billsWith(store, charge)))
  for (const bill of bills) {
    const { occurred, isUnderWay } = stateOf(store, bill)
    if (bill.gaveWay || occurred !== 0 || isUnderWay) return false
  }
  for (const bill of bills) {
    const others = bill.lines.filter(line => !charges.some(charge => isOfCharge(line, charge)))
    if (others.length) bill.lines = others
    else dropBill(store, bill)
    touch(store, bill)
  }
  return true
}

export function dropOpenBills(store: Store, sourceId: string, gaveWay = false): void {
  for (const bill of store.bills.by('source', sourceId)) dropBill(store, bill, gaveWay)
}

/** Points a record at another customer, who takes over what is open of its bills. */
export function handOver(store: Store, record: { id: string; customerId: string }, customerId: string): void {
  if (customerId === record.customerId) return
  const present = customerOf(store, { customerId })
  const isSame = isStill(customerOf(store, record), { ...present, phone: contactOf(present).phone })
  // An account that was given for one bill alone stays with its holder. A phone that was typed alone goes with them.
  const former = !isSame && pick(personOf(store, record), ['payerName', 'payerPhone', 'payerIdType', 'payerIdNo'])
  for (const bill of [...store.bills.by('source', record.id), ...store.bills.by('cause', record.id)]) {
    if (bill.customerId !== record.customerId || stateOf(store, bill).status !== BillStatus.unsettled) continue
    store.bills.change(bill, { customerId })
    if (!bill.payer || bill.payer.payerName) continue
    bill.payer = isSame || bill.payer.paymentAccount ? { ...former, ...bill.payer } : undefined
  }
  record.customerId = customerId
}

/** The bills of a record follow it to its rooms. */
export function moveBills(store: Store, sourceId: string, roomIds: string[]): void {
  for (const bill of [...store.bills.by('source', sourceId)]) store.bills.change(bill, { roomIds })
}
