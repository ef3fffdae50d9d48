// How a bill stands. Nothing here changes anything.
import type { Payer } from '@/areas/bills/api/bills'
import { BillStatus, FlowStatus } from '@/areas/bills/codes'
import { signed } from '@/areas/bills/rules/amounts'
import { RechargeStatus } from '@/areas/meters/codes'
import { CertificateKind, CustomerType } from '@/areas/people/codes'
import { filledOf, isFilled, pick } from '@/core/copy'
import type { Fen } from '@/core/money'
import { DAY, today } from '../../clock'
import type { Store } from '../../store'
import { anyContract } from '../contracts/find'
import { anyRoom } from '../houses/rooms'
import { payeeOf } from '../ownerContracts/payee'
import type { Bill, BillLine, Charge, Flow } from './model'

/** A line with all that has happened to it; without sign. */
export interface LineState {
  line: BillLine
  occurred: Fen
  exempt: Fen
  coupon: Fen
  open: Fen
}

export interface BillState {
  status: BillStatus
  isUnderWay: boolean
  lines: LineState[]
  /** Amounts are negative where money is to be paid out. */
  total: Fen
  exempt: Fen
  coupon: Fen
  occurred: Fen
  outstanding: Fen
  /** When money last came or went for it. */
  settledAt?: number
  overdueDays: number
}

export const validFlows = (store: Store, bill: Bill): Flow[] =>
  store.billFlows.by('bill', bill.id).filter(flow => flow.status !== FlowStatus.void)

/** The one by which money moved last, whenever it was entered. */
export const latestOf = (flows: Flow[]): Flow | undefined =>
  flows.toSorted((one, other) => one.practicalTime - other.practicalTime).at(-1)

function lineState(line: BillLine, flows: Flow[]): LineState {
  let [occurred, exempt, coupon] = [0, line.exempt, line.coupon]
  for (const flow of flows) {
    for (const part of flow.parts) {
      if (part.lineId !== line.id) continue
      occurred += part.money
      exempt += part.exempt
      coupon += part.coupon
    }
  }
  return { line, occurred, exempt, coupon, open: line.money - occurred - exempt - coupon }
}

/** How a bill stands, from its lines, the money that came and the day. */
export function stateOf(store: Store, bill: Bill): BillState {
  const flows = validFlows(store, bill)
  const lines = bill.lines.map(line => lineState(line, flows))
  const sums = { total: 0, exempt: 0, coupon: 0, occurred: 0, open: 0 }
  for (const { line, exempt, coupon, occurred, open } of lines) {
    sums.total += signed(line.direction, line.money)
    sums.exempt += signed(line.direction, exempt)
    sums.coupon += signed(line.direction, coupon)
    sums.occurred += signed(line.direction, occurred)
    sums.open += signed(line.direction, open)
  }
  const isOpen = !bill.closed && lines.some(({ open }) => open > 0)
  return {
    status: bill.closed ? BillStatus[bill.closed] : isOpen ? BillStatus.unsettled : BillStatus.settled,
    isUnderWay: isOpen && !!bill.paymentId,
    lines,
    total: sums.total,
    exempt: sums.exempt,
    coupon: sums.coupon,
    occurred: sums.occurred,
    outstanding: isOpen ? sums.open : 0,
    settledAt: latestOf(flows)?.practicalTime,
    overdueDays: isOpen && bill.due < store.now() ? Math.max(Math.round((today(store) - bill.due) / DAY), 0) : 0,
  }
}

/** `total` and `occurred` of its state by themselves, for figures over all bills: the whole state costs several times as much. */
export function collectedOf(store: Store, { id, lines }: Bill): Pick<BillState, 'total' | 'occurred'> {
  let [total, occurred] = [0, 0]
  for (const { direction, money } of lines) total += signed(direction, money)
  for (const { status, parts } of store.billFlows.by('bill', id)) {
    if (status === FlowStatus.void) continue
    for (const { billId, direction, money } of parts) if (billId === id) occurred += signed(direction, money)
  }
  return { total, occurred }
}

/** Whom money comes from or goes to. */
type Party = Pick<Bill, 'customerId' | 'payer'>

/** What an owner is owed goes to whom their contract names by now. What has been paid keeps whoever got it. */
export function partyOf(store: Store, bill: Bill): Party {
  const contract = store.ownerContracts.known(bill.cause?.kind === 'split' ? bill.cause.id : bill.sourceId)
  if (!contract) return bill
  const { status, total } = stateOf(store, bill)
  const paid = status === BillStatus.settled && latestOf(validFlows(store, bill))
  if (paid) return paid.party
  const payee = total < 0 ? payeeOf(contract) : {}
  const { isCorrection, ...own } = bill.payer ?? {}
  const isOther = bill.payer && own.payerName !== payee.payerName
  if (isOther && !isCorrection) return bill
  return { customerId: bill.customerId, payer: { ...payee, ...(!isOther && own) } }
}

/** Of an enterprise it is the contact person who pays. Whoever is named in the customer's place has no details of theirs. */
export function personOf(store: Store, { customerId, payer }: Party): Payer & { enterpriseName?: string } {
  const party = store.customers.get(customerId)
  const named = payer?.payerName
  const customer = !named || named === party?.name || named === party?.managerName ? party : undefined
  const isEnterprise = customer?.type === CustomerType.enterprise
  return {
    payerName: (isEnterprise ? customer.managerName : customer?.name) ?? '',
    payerPhone: (isEnterprise ? customer.managerPhone : customer?.phone) ?? '',
    payerIdType: isEnterprise ? CertificateKind.creditCode : customer?.certificateType,
    payerIdNo: customer?.certificateNo,
    enterpriseName: isEnterprise ? customer.name : undefined,
    ...payer,
  }
}

export const payerOf = (store: Store, bill: Bill) => personOf(store, partyOf(store, bill))

const accountFields = ['paymentAccountType', 'bankAccountType', 'paymentAccount', 'bankName', 'branchBankName'] as const

/** What a form says of the payer and the bill doesn't know by itself: all else goes on following the customer or the contract. */
export function ownPayer(store: Store, bill: Bill, sent: Partial<Payer>): Bill['payer'] {
  const party = partyOf(store, { ...bill, payer: undefined })
  const usual = personOf(store, party)
  const isOther = (field: keyof Payer) => field in sent && (sent[field] || undefined) !== (usual[field] || undefined)
  const isSameName = !sent.payerName || sent.payerName === usual.enterpriseName || !isOther('payerName')
  if (!isSameName) return sent
  // Forms propose a kind of account where none is known.
  const isOtherAccount = accountFields.some(field => isOther(field) && (usual[field] || !field.endsWith('Type')))
  const own = {
    ...(isOther('payerPhone') && pick(sent, ['payerPhone'])),
    ...(isOther('payerIdNo') && pick(sent, ['payerIdType', 'payerIdNo'])),
    ...(isOtherAccount && pick(sent, accountFields)),
  }
  // What is a payee's isn't for whomever the contract names later, nor is an enterprise's that of its contact person.
  const name = sent.payerName || usual.payerName
  const holder = filledOf({ payerName: name === usual.payerName ? party.payer?.payerName : name })
  const isCorrection = !isOtherAccount && isFilled(Object.keys(party.payer ?? {}))
  return isFilled(Object.keys(own)) ? { ...holder, ...own, ...(isCorrection && { isCorrection }) } : undefined
}

/** The department and the employee in charge: its own, its house's, or those of a contract that has no house. */
export function keepersOf(store: Store, { roomIds, sourceId, deptId, maintainerId }: Bill) {
  const usual = anyRoom(store, roomIds[0])?.home ?? anyContract(store, sourceId)?.details
  return { deptId: deptId || usual?.deptId || '', maintainerId: maintainerId || usual?.maintainerId || '' }
}

/** A payment is on its way for the contract or stay. */
export const isPaying = (store: Store, { id }: { id: string }): boolean =>
  store.bills.by('source', id).some(bill => stateOf(store, bill).isUnderWay)

/** The recharge of a meter that goes through once this bill is paid. */
export function awaitedRechargeOf(store: Store, { cause }: Bill) {
  const recharge = cause?.kind === 'meter' ? store.meterRecharges.get(cause.id) : undefined
  return recharge?.status === RechargeStatus.awaited ? recharge : undefined
}

export const isOfCharge = ({ id, originId }: BillLine, { lineId }: Charge) => id === lineId || originId === lineId

/** The bills on which it stands today, as bills are split, combined and made anew; none once somebody took it away. */
export const billsWith = (store: Store, charge: Charge): Bill[] =>
  store.bills
    .by('source', store.bills.known(charge.billId)?.sourceId)
    .filter(bill => bill.closed !== 'void' || bill.gaveWay)
    .filter(({ lines }) => lines.some(line => isOfCharge(line, charge)))

export const billIdsOf = ({ parts }: Flow): string[] => [...new Set(parts.map(({ billId }) => billId))]

/** What a flow has moved and waived; negative where it went out. */
export function amountsOf({ parts }: Pick<Flow, 'parts'>): { money: Fen; exempt: Fen } {
  let [money, exempt] = [0, 0]
  for (const part of parts) {
    money += signed(part.direction, part.money)
    exempt += signed(part.direction, part.exempt)
  }
  return { money, exempt }
}
