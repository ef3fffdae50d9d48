import { daysBetween } from '@/core/date'
import { feeSubjectTag } from '@/core/dictionaries'
import type { Fen } from '@/core/money'
import { BillStatus, FeeDirection, FlowStatus } from '@/areas/bills/codes'
import { PAID_AT_ONCE } from '@/areas/tenantContracts/codes'
import { addDays, addMonths, today } from '../../clock'
import { fail } from '../../context'
import { dictionaryEntries, feeSubjectGroups } from '../../core/dictionaries'
import type { Store } from '../../store'
import type { Bill, BillLine, BillSource, Flow } from './model'

const subjects = feeSubjectGroups.flatMap(group => group.metaList)
const subjectByTag = (tag: string) => subjects.find(subject => subject.tag === tag)!
const rentSubject = subjectByTag(feeSubjectTag.rent)
export const depositSubject = subjectByTag(feeSubjectTag.deposit)
const usualMethod = dictionaryEntries('payMethod').find(method => method.tag === 'BANK_TRANSFER')!.id

export interface BillState {
  status: BillStatus
  isUnderWay: boolean
  /** Amounts are negative where money is to be paid out. */
  total: Fen
  exempt: Fen
  coupon: Fen
  occurred: Fen
  outstanding: Fen
  settledAt?: number
  overdueDays: number
}

const sumOf = (lines: BillLine[], amount: (line: BillLine) => Fen) =>
  lines.reduce((sum, line) => sum + (line.direction === FeeDirection.receive ? 1 : -1) * amount(line), 0)

/** How a bill stands, from its lines, the money that came and the day. */
export function stateOf(store: Store, bill: Bill): BillState {
  const total = sumOf(bill.lines, line => line.money)
  const exempt = sumOf(bill.lines, line => line.exempt)
  const coupon = sumOf(bill.lines, line => line.coupon)
  const flows = store.billFlows.by('bill', bill.id)
  const entered = flows.filter(flow => flow.status === FlowStatus.entered)
  const occurred = Math.sign(total) * entered.reduce((sum, flow) => sum + flow.money, 0)
  const outstanding = total - exempt - coupon - occurred
  const status = bill.closed ? BillStatus[bill.closed] : outstanding === 0 ? BillStatus.settled : BillStatus.unsettled
  return {
    status,
    isUnderWay: status === BillStatus.unsettled && flows.some(flow => flow.status === FlowStatus.toEnter),
    total,
    exempt,
    coupon,
    occurred,
    outstanding: status === BillStatus.unsettled ? outstanding : 0,
    settledAt: entered.at(-1)?.practicalTime,
    overdueDays: status === BillStatus.unsettled ? Math.max(daysBetween(bill.due, today(store)), 0) : 0,
  }
}

export type NewBill = Pick<
  Bill,
  'tenantId' | 'name' | 'source' | 'sourceId' | 'roomIds' | 'customerId' | 'begin' | 'end' | 'due'
> & {
  lines: (Pick<BillLine, 'subjectId' | 'subjectName' | 'direction' | 'money'> & Partial<BillLine>)[]
}

export function addBill(store: Store, bill: NewBill): Bill {
  const id = store.newId()
  return store.bills.add({
    ...bill,
    id,
    number: `ZD${id.slice(1)}`,
    createTime: store.now(),
    lines: bill.lines.map((line, index) => ({ id: `${id}l${index + 1}`, exempt: 0, coupon: 0, ...line })),
    isLocked: false,
  })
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

export interface Collection {
  billId: string
  /** All that is outstanding, when left out. */
  money?: Fen
  methodId?: string
  time?: number
  empId: string
}

/** Enters money that was received for a bill, or paid out where it is the company that owes. */
export function collectBill(
  store: Store,
  { billId, money, methodId = usualMethod, time = store.now(), empId }: Collection,
): Flow {
  const bill = store.bills.get(billId) ?? fail('账单不存在')
  const { status, outstanding } = stateOf(store, bill)
  if (status !== BillStatus.unsettled) fail('账单已结清或已作废，不可收付款')
  if (bill.isLocked) fail('账单已锁定，请先解锁')
  const due = Math.abs(outstanding)
  const amount = money ?? due
  if (amount <= 0 || amount > due) fail('金额须大于0且不能超过未结金额')
  return store.billFlows.add({
    id: store.newId(),
    billId,
    money: amount,
    methodId,
    practicalTime: time,
    createTime: store.now(),
    empId,
    status: FlowStatus.entered,
  })
}

/** Ends what nobody will pay any more: what was paid in part keeps the money, the rest is waived. */
export function dropOpenBills(store: Store, sourceId: string): void {
  for (const bill of store.bills.by('source', sourceId)) {
    const { status, occurred, outstanding } = stateOf(store, bill)
    if (status !== BillStatus.unsettled) continue
    if (occurred === 0) bill.closed = 'void'
    else bill.lines.at(-1)!.exempt += Math.abs(outstanding)
  }
}

/** The bills of a record follow it to its rooms. */
export function moveBills(store: Store, sourceId: string, roomIds: string[]): void {
  for (const bill of [...store.bills.by('source', sourceId)]) store.bills.change(bill, { roomIds })
}
