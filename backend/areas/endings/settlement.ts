// What a settlement does to the bills, and how that is taken back.
import { BillKind, BillStatus, FeeDirection } from '@/areas/bills/codes'
import type { QuitRequest } from '@/areas/endings/api'
import { QuitType, AllowedWay, Handling } from '@/areas/endings/codes'
import { allowedWays } from '@/areas/endings/rules/decisions'
import { handlingsFor, lesseeLines, netOf, ownLines } from '@/areas/endings/rules/settlement'
import { meterLists } from '@/areas/handover/rules/record'
import { payeeLayouts, type QuitPayee } from '@/areas/people/rules/payee'
import { pick } from '@/core/copy'
import { parseDate } from '@/core/date'
import { holds, requireAmount, requireRight } from '../../checks'
import { today } from '../../clock'
import { fail, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { feeSubjects } from '../billPlan/generator'
import { bookByHand } from '../bills/approvals'
import { dropOpenBills, addBill, logBill, spreadOver, stateOf, touch } from '../bills/bills'
import type { Bill } from '../bills/model'
import { billsWith } from '../bills/state'
import { occupantsPayMeters } from '../meters/billing'
import { applyForPayment } from '../payments/applications'
import { lesseeOf } from '../tenantContracts/lessees'
import { prepaidLines, balanceLines, isUnpaidOrder, leavingDay } from './lines'
import type { Ending, Leaver, OpenBill } from './model'
import { billsOfEnding, leaverOf, moneyUnderWay } from './state'
import { CertificateKind, CustomerType } from '@/areas/people/codes'
import { clearBalances, restoreBalances } from './meters'
import { ownerSide } from './ownerShare'

const timeOf = (day: Parameters<typeof parseDate>[0]) => parseDate(day)?.getTime()

export const mayWriteOff = (context: Context): boolean => holds(context, 'mk_finance_bill_bjhz')

/** Refuses lines that can't be billed, and a way of settling that isn't open to this person. */
export function checkSettlement(context: Context, { kind }: Leaver, deptId: string, request: QuitRequest): void {
  const { billDetails: lines = [], renterPayMethodType: handling = Handling.bill } = request
  for (const { feeSubjectName, amount } of lines) requireAmount(amount, `${feeSubjectName}金额`, { min: 0 })
  const allowed = kind === 'checkIn' ? Object.values(AllowedWay) : decided(context.store, allowedWays, deptId)
  const offered = handlingsFor(netOf(lines), {
    allowed,
    markBadDebtFlag: !mayWriteOff(context),
    holds: mark => holds(context, mark),
  })
  if (!offered.some(({ id }) => id === handling)) fail('不支持该账单处理方式，请重新选择')
  const atOnce = lines.filter(line => line.isOccur)
  if (atOnce.length) requireRight(context, netOf(atOnce) < 0 ? 'mk_finance_bill_fk' : 'mk_finance_bill_sk')
}

const payeeOf = (request: QuitRequest) => ({
  payeeType: request.paymentIdType === CertificateKind.creditCode ? CustomerType.enterprise : CustomerType.person,
  name: request.paymentName,
  phone: request.paymentPhone,
  idNo: request.paymentIdNo,
  paymentAccountType: request.paymentType,
  bankAccountType: request.bankAccountType,
  bankCardNo: request.paymentNo,
  bankName: request.bank,
  branchBankName: request.subBank,
})

/** Makes the one bill of a settlement and deals with it as was chosen. Undefined where nothing is owed at all. */
export function billSettlement(
  store: Store,
  by: Employee,
  leaver: Leaver,
  request: QuitRequest,
  about: Partial<Pick<Bill, 'name' | 'cause' | 'comment'>> = {},
): Bill | undefined {
  const lines = ownLines(request.billDetails ?? []).filter(({ amount }) => amount)
  if (!lines.length) return undefined
  const { kind, id, tenantId, roomIds, customerId, begin, joining } = leaver
  const { renterPayMethodType: handling, renterPayInfo: paid = {} } = request
  const day = leavingDay(request.quiteDate)
  const payee = {
    payerName: request.paymentName,
    payerPhone: request.paymentPhone,
    payerIdType: request.paymentIdType,
    payerIdNo: request.paymentIdNo,
    paymentAccountType: request.paymentType,
    bankAccountType: request.bankAccountType,
    paymentAccount: request.paymentNo,
    bankName: request.bank,
    branchBankName: request.subBank,
  }
  const bill = addBill(store, {
    ...{ tenantId, roomIds, customerId, begin: Math.min(begin, day), end: day, source: kind, sourceId: id },
    name: kind === 'checkIn' ? '退房结算' : '退租结算',
    ...about,
    kind: BillKind.finalSettlement,
    due: timeOf(request.predictTime) ?? Math.max(day, today(store)),
    // Whoever was to get a refund isn't the one who owes.
    payer: netOf(lines) < 0 ? Object.fromEntries(Object.entries(payee).filter(([, value]) => value)) : undefined,
    lines: lines.map(line => ({
      subjectId: line.feeSubjectId!,
      subjectName: feeSubjects.find(subject => subject.id === line.feeSubjectId)!.name,
      direction: line.feeDirection === FeeDirection.receive ? FeeDirection.receive : FeeDirection.pay,
      money: line.amount!,
      begin: timeOf(line.beginDate),
      end: timeOf(line.endDate),
      comment: line.comment,
      isOfMeter: Boolean(line.belongingMeterId || line.belongingDeviceType),
      joining,
    })),
  })
  const settlings = spreadOver(stateOf(store, bill), bill.id)
  const paidNow = settlings.filter((_, index) => handling === Handling.offline || lines[index]!.isOccur)
  if (paidNow.length) {
    const { paymentMethod: methodId, paymentNote: note, voucherIdList: voucherIds } = paid
    bookByHand(store, by, paidNow, { methodId, note, voucherIds, time: timeOf(paid.practicalTime) })
  } else if (handling === Handling.apply) {
    applyForPayment(store, by, { bill, settlings, payee: payeeOf(request), remarks: request.quiteComment })
  } else if (handling === Handling.badDebt) {
    Object.assign(bill, { closed: 'badDebt', closeReason: request.badDebtReason })
    logBill(store, bill, by.empId, '标记坏账', `坏账原因：${request.badDebtReason}`)
  }
  return bill
}

/** What the lessee bears of an occupant's settlement becomes a bill of the contract; a framework contract is the lessee of those under it. */
function billLessee(store: Store, by: Employee, leaver: Leaver, request: QuitRequest): Bill | undefined {
  const { id, terminateType, quiteDate, predictTime } = request
  const billDetails = lesseeLines(request.billDetails ?? []).map(line => ({
    ...line,
    feeBearer: undefined,
    isOccur: 0,
  }))
  if (!billDetails.length) return undefined
  const contract = lesseeOf(store, leaver.id) ?? fail('该入住没有承租方')
  const lessee = { ...leaver, kind: 'tenantContract', id: contract.id, customerId: contract.customerId } as const
  const name = leaver.kind === 'checkIn' ? '入住人退房结算' : '单房合同退租结算'
  const about = { name, cause: { kind: 'quit', id: leaver.id } } as const
  return billSettlement(store, by, lessee, { id, terminateType, quiteDate, predictTime, billDetails }, about)
}

const settledFields = [
  ...(['terminateType', 'quiteDate', 'predictTime', 'billDetails', 'renterPayMethodType', 'badDebtReason'] as const),
  ...(['ownerBillDetails', 'ownerPayMethodType', 'ownerPayMethodRemark'] as const),
  ...(Object.values(payeeLayouts.quit.keys) as (keyof QuitPayee)[]),
]

function settlementIn(request: QuitRequest): string {
  const meters = meterLists.flatMap(list => request.propertyDelivery?.[list] ?? [])
  const readings = meters.flatMap(({ meterId, value }) => (value === undefined ? [] : [[meterId, value]]))
  return JSON.stringify([pick(request, settledFields), readings], (_name, value: unknown) =>
    value === '' ? undefined : value,
  )
}

/** Nothing is to be billed, paid or applied for anew by the quit that is saved again. */
export function settlesAlike(store: Store, { request: before, billIds }: Ending, request: QuitRequest): boolean {
  const ways = [request.renterPayMethodType, request.ownerPayMethodType]
  const isPaidNow = ways.includes(Handling.offline) || ways.includes(Handling.apply)
  // Combined with another bill, its lines stand there.
  const stands = ({ id: billId, closed, lines }: Bill) =>
    closed !== 'void' || lines.some(({ id: lineId }) => billsWith(store, { billId, lineId }).length > 0)
  const isBilled = billIds.every(id => stands(store.bills.known(id)!))
  return isBilled && !isPaidNow && settlementIn(before) === settlementIn(request)
}

type Settled = Pick<Ending, 'billIds' | 'balanceMoves' | 'linesOfStays'>

export const together = (...all: Settled[]): Settled => ({
  billIds: all.flatMap(({ billIds }) => billIds),
  balanceMoves: all.flatMap(({ balanceMoves }) => balanceMoves),
  linesOfStays: Object.assign({}, ...all.map(({ linesOfStays }) => linesOfStays)) as Ending['linesOfStays'],
})

/** Settles with whoever leaves, and with the lessee or the owner who have a share in it. */
export function settle(store: Store, by: Employee, leaver: Leaver, request: QuitRequest): Settled {
  const ofOwner = ownerSide(store, leaver, request)
  const bills = [
    billSettlement(store, by, leaver, request),
    billLessee(store, by, leaver, request),
    ofOwner &&
      billSettlement(store, by, ...ofOwner, { name: '租客退租分成结算', cause: { kind: 'quit', id: ofOwner[0].id } }),
  ]
  return {
    billIds: bills.flatMap(bill => bill?.id ?? []),
    balanceMoves: clearBalances(
      store,
      by,
      leaver,
      request.billDetails ?? [],
      bills.flatMap(bill => bill ?? []),
    ),
  }
}

/**
 * Works out what is left between the company and those who leave with a contract, while their bills still stand.
 * What it answers is called once they have left: it gives each a settlement.
 */
export function reckonStays(store: Store, stays: readonly { id: string }[], quiteDate: string) {
  const reckoned = stays.map(({ id }) => {
    const paying = moneyUnderWay(store, id)
    if (paying) fail(`入住人的${paying}，暂不可退租`)
    const leaver = leaverOf(store, 'checkIn', id)
    const billDetails = balanceLines(store, leaver, leavingDay(quiteDate))
    return { leaver, request: { id, quiteDate, billDetails, terminateType: QuitType.normal } }
  })
  return (by: Employee): Settled[] =>
    reckoned.map(({ leaver, request }) => {
      dropOpenBills(store, leaver.id, true)
      // Of several in one room, the first finds the balances.
      if (occupantsPayMeters(store, lesseeOf(store, leaver.id)))
        request.billDetails.push(...prepaidLines(store, leaver, leavingDay(quiteDate)))
      return { ...settle(store, by, leaver, request), linesOfStays: { [leaver.id]: request.billDetails } }
    })
}

export const openBillsOf = (store: Store, sourceIds: readonly string[]): OpenBill[] =>
  sourceIds
    .flatMap(id => store.bills.by('source', id))
    .filter(bill => stateOf(store, bill).status === BillStatus.unsettled && !isUnpaidOrder(store, bill))
    .map(({ id, lines }) => ({ id, exempts: Object.fromEntries(lines.map(line => [line.id, line.exempt])) }))

export function reopenBills(store: Store, openBills: readonly OpenBill[]): void {
  for (const { id, exempts } of openBills) {
    const bill = store.bills.get(id)
    if (!bill) continue
    Object.assign(bill, { closed: undefined, gaveWay: undefined })
    for (const line of bill.lines) line.exempt = exempts[line.id] ?? line.exempt
    touch(store, bill)
  }
}

/** The bills stand as they did before the ending, which is forgotten. */
export function unsettle(store: Store, ending: Ending): void {
  for (const bill of billsOfEnding(store, ending.id)) store.bills.remove(bill)
  reopenBills(store, ending.openBills)
  restoreBalances(store, ending)
  store.endings.remove(ending)
}
