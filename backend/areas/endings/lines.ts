// What is still owed when a contract or a stay ends on a given day.
import { ChangeCause } from '@/areas/afterRent/codes'
import { BillKind, FeeDirection } from '@/areas/bills/codes'
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import type { FeeListQuery, QuitLine } from '@/areas/endings/api'
import { QuitType } from '@/areas/endings/codes'
import type { DeliveryForm } from '@/areas/handover/api'
import { HandoverScene } from '@/areas/handover/codes'
import { frameworkShare } from '@/areas/tenantContracts/rules/framework'
import { daysBetween, formatDate, parseDate } from '@/core/date'
import { depositGroup } from '@/core/dictionaries'
import type { Fen } from '@/core/money'
import { addDays } from '../../clock'
import { fail } from '../../context'
import { feeSubjectGroups } from '../../core/dictionaries'
import type { Store } from '../../store'
import { isPaymentCredit, feeSubjects } from '../billPlan/generator'
import { daysWithin, rentFreeSpans } from '../billPlan/rentFree'
import { rentSubject, stateOf } from '../bills/bills'
import type { Bill, BillLine } from '../bills/model'
import { awaitedRechargeOf } from '../bills/state'
import { anyContract } from '../contracts/find'
import { handoverOf, listsOf } from '../handover/actions'
import { chargesOf, withoutMeters } from '../handover/charges'
import { occupantsPayMeters } from '../meters/billing'
import { rentOfJoining } from '../tenantContracts/joining'
import { isLesseesBill, lesseeOf, meterLesseeOf } from '../tenantContracts/lessees'
import type { Leaver } from './model'
import { FeeBearer, isRecurring, WHOLE_SHARE } from '@/areas/fees/codes'
import { balancesOf } from './meters'
import { endingOf, leaverOf } from './state'

type Subject = Pick<BillLine, 'subjectId' | 'subjectName'>

const deposits = feeSubjectGroups.find(({ lable }) => lable === depositGroup)!.metaList
export const isDeposit = ({ subjectId }: Pick<Subject, 'subjectId'>) => deposits.some(({ id }) => id === subjectId)
const penalty = feeSubjects.find(({ name }) => name === '违约金')!

export const leavingDay = (day: string): number => parseDate(day)?.getTime() ?? fail('请输入实际离房日期!')

const toLessee = (line: QuitLine): QuitLine => ({ ...line, feeBearer: FeeBearer.tenant })

/** `net` is what the other party owes. Nothing owed makes no line. */
function lineOf(
  { subjectId, subjectName }: Subject,
  net: Fen,
  begin: number,
  end: number,
  comment: string,
): QuitLine[] {
  const feeDirection = net > 0 ? FeeDirection.receive : FeeDirection.pay
  // A contract may end before it has begun.
  const period = { beginDate: formatDate(begin), endDate: formatDate(Math.max(begin, end)) }
  const subject = { feeSubjectId: subjectId, feeSubjectName: subjectName }
  return net ? [{ ...subject, ...period, feeDirection, amount: Math.abs(net), comment, systemFul: true }] : []
}

/** A recharge that nobody has paid for was never made, and lapses with its bill. */
export const isUnpaidOrder = (store: Store, bill: Bill): boolean =>
  Boolean(awaitedRechargeOf(store, bill)) && !stateOf(store, bill).occurred

/** Those of former terms, and what a lessee was billed when somebody under its contract left. */
const isOfOtherTerms = ({ isReplaced, cause }: Bill, { isAdded }: BillLine) =>
  !isAdded && (Boolean(isReplaced) || cause?.kind === 'quit')

function freeSpansOf(store: Store, { id, kind, begin, end }: Leaver) {
  if (kind === 'checkIn' || !end) return []
  const { details } = anyContract(store, id)!
  return rentFreeSpans({ ...details, beginTime: formatDate(begin), endTime: formatDate(end) })
}

const feesOf = (store: Store, { id }: Leaver) =>
  store.checkIns.get(id)?.otherFeeList ?? anyContract(store, id)!.details.otherExpenses

/** The lines of the record's bills as they stood before it was ended, with the days that are used by `day`. */
export function billedLines(store: Store, leaver: Leaver, day: number) {
  const { id, plannedBillIds, joining } = leaver
  const ending = endingOf(store, leaver)
  const free = freeSpansOf(store, leaver)
  const lines = store.bills.by('source', id).flatMap(bill => {
    const before = ending?.openBills.find(open => open.id === bill.id)
    if (ending?.billIds.includes(bill.id) || (bill.closed && !before) || isUnpaidOrder(store, bill)) return []
    const own = stateOf(store, bill).lines.filter(
      ({ line }) => joining === undefined || (line.joining ?? '') === joining,
    )
    return own.map(({ line, occurred, open }) => {
      const { begin, end } = line
      const isPlanned = plannedBillIds.includes(bill.id) && !line.isAdded
      // Days without rent cost nothing, whether they were used or not.
      const paidDays = (until: number) =>
        Math.max(daysBetween(begin, until) + 1, 0) -
        (isPlanned && line.subjectId === rentSubject.id ? daysWithin(free, formatDate(begin), formatDate(until)) : 0)
      const days = Math.max(paidDays(end), 1)
      const used = Math.min(paidDays(Math.min(day, end)), days)
      const charged =
        occurred +
        open +
        line.exempt -
        (before?.exempts[line.id] ?? line.exempt) +
        (ending?.reduction?.cuts[line.id] ?? 0)
      const isPayment = isPaymentCredit(line) || isOfOtherTerms(bill, line)
      return { bill, line, begin, end, days, used, charged, occurred, isPlanned, isPayment }
    })
  })
  const recurring = feesOf(store, leaver).filter(isRecurring)
  // Terms may have changed since. A fee that is paid once has two lines where a lessee shares it.
  const recurs = ({ subjectId }: Subject, { customerId }: Bill) =>
    recurring.some(fee => fee.feeSubjectId === subjectId) ||
    lines
      .filter(one => one.isPlanned && !one.isPayment && !one.line.isInstalment)
      .filter(one => one.line.subjectId === subjectId && one.bill.customerId === customerId).length > 1
  return lines.map(one => {
    const { bill, line, isPlanned, isPayment } = one
    const isByDays =
      !isPayment && !isDeposit(line) && (line.subjectId === rentSubject.id || (isPlanned && recurs(line, bill)))
    return { ...one, isByDays }
  })
}

/**
 * A reservation's deposit, and what stands under other terms, is just money paid, whichever fee it was set against.
 * Only the present terms say what is rent and what is deposit.
 */
export const isFee = ({ isPayment }: { isPayment: boolean }) => !isPayment

/** A renewal bills only what the deposit has risen by: the rest is held from the contracts before it. */
function renewedLines(store: Store, { kind, id, joining }: Leaver, day: number): ReturnType<typeof billedLines> {
  if (kind === 'checkIn' || joining) return []
  const before = anyContract(store, anyContract(store, id)?.details.contractPid)
  if (before?.renewedBy !== id || store.endings.get(before.id)) return []
  const earlier = leaverOf(store, kind, before.id)
  // What is still open there stays on its bill.
  const paid = billedLines(store, earlier, day).map(one => ({ ...one, charged: one.occurred }))
  return [...renewedLines(store, earlier, day), ...paid]
}

/** A room's `share` is of what is held less what other rooms are still to get back, since that bill stays. */
function depositLines(store: Store, leaver: Leaver, day: number, share?: number): QuitLine[] {
  const { begin } = leaver
  const billed = [...renewedLines(store, leaver, day), ...billedLines(store, leaver, day)].filter(isFee)
  const refund = ({ id, name }: (typeof deposits)[number], ofLessee: boolean) => {
    const own = billed.filter(({ bill, line }) => line.subjectId === id && isLesseesBill(store, bill) === ofLessee)
    const held = sumOf(own, one =>
      signed(
        one.line.direction,
        share !== undefined && one.line.direction === FeeDirection.pay ? one.charged : one.occurred,
      ),
    )
    return lineOf({ subjectId: id, subjectName: name }, -Math.round(held * (share ?? 1)), begin, day, `退还${name}`)
  }
  return deposits.flatMap(deposit => [...refund(deposit, false), ...refund(deposit, true).map(toLessee)])
}

/** Deposits go back, what runs by days is owed up to the leaving day, and whatever else is open is owed whole. */
export function balanceLines(store: Store, leaver: Leaver, day: number): QuitLine[] {
  const billed = billedLines(store, leaver, day)
  const fees = billed.flatMap(({ bill, line, begin, end, days, used, charged, occurred, isByDays, isPayment }) => {
    if (isDeposit(line) && !isPayment) return []
    const isCut = isByDays && used < days
    const rest = (isCut ? Math.round((charged * used) / days) : charged) - occurred
    const [from, to] = !isCut || !used ? [begin, end] : rest < 0 ? [addDays(day, 1), end] : [begin, day]
    const comment = isCut ? `${bill.name}：共${days}天，已用${used}天` : `${bill.name}：未结清`
    const billDetailExt = {
      feeDirection: line.direction,
      extNotOccurredMoney: charged - occurred,
      extOccurredMoney: occurred,
    }
    const bearer = isLesseesBill(store, bill) && { feeBearer: FeeBearer.tenant }
    return lineOf(line, signed(line.direction, rest), from, to, comment).map(one => ({
      ...one,
      ...bearer,
      billDetailExt,
    }))
  })
  return [...depositLines(store, leaver, day), ...fees]
}

/** A month's rent of the rooms that leave. */
const rentLeaving = (store: Store, { id, rowId, roomIds, price }: Leaver, keptIds: readonly string[] = []): Fen =>
  rowId || !keptIds.length
    ? price
    : sumOf(
        roomIds.filter(roomId => !keptIds.includes(roomId)),
        roomId => leaverOf(store, 'tenantContract', `${id}~${roomId}`).price,
      )

const penaltyLines = (price: Fen, day: number) =>
  lineOf({ subjectId: penalty.id, subjectName: penalty.name }, price, day, day, '违约退租，按一个月租金计')

/** What is left on the meters of the leaver's rooms, and in its accounts. */
export const prepaidLines = (store: Store, leaver: Leaver, day: number, delivery?: DeliveryForm): QuitLine[] =>
  balancesOf(store, leaver, day, delivery).flatMap(({ subjectName, comment, money, source }) => {
    const subjectId = feeSubjects.find(({ name }) => name === subjectName)!.id
    const lines = lineOf({ subjectId, subjectName }, -money, leaver.begin, day, comment)
    return lines.map(line => ({ ...line, ...source, unchangeable: 1 }))
  })

/** What the handover shows, and what is left on the meters. */
function houseLines(store: Store, leaver: Leaver, query: FeeListQuery): QuitLine[] {
  const { quiteDate, propertyDelivery, keptHouseIdList = [] } = query
  const { id, roomIds, begin } = leaver
  const day = leavingDay(quiteDate)
  const movedIn = handoverOf(store, { bizId: id, roomId: roomIds[0] ?? '', scene: HandoverScene.moveIn })
  const charges = propertyDelivery ? chargesOf(movedIn?.lists, withoutMeters(store, listsOf(propertyDelivery))) : []
  return [
    ...charges.flatMap(one => lineOf(one, signed(one.direction, one.money), begin, day, `物业交割：${one.name}`)),
    ...prepaidLines(
      store,
      { ...leaver, roomIds: roomIds.filter(id => !keptHouseIdList.includes(id)) },
      day,
      propertyDelivery,
    ),
  ]
}

/** The lessee bears its share of each charge. What is left on the meters goes whole to the side that pays for them. */
function sharedWithLessee(store: Store, { id, kind }: Leaver, lines: QuitLine[]): QuitLine[] {
  const lessee = lesseeOf(store, id)
  if (!lessee) return lines
  const paysMeters = kind === 'checkIn' ? !occupantsPayMeters(store, lessee) : meterLesseeOf(store, id)
  function borneOf({ feeSubjectId = '', belongingMeterId, belongingDeviceType }: QuitLine, amount: Fen): Fen {
    if (belongingMeterId || belongingDeviceType) return paysMeters ? amount : 0
    if (kind !== 'checkIn') return frameworkShare(lessee!.details, { feeSubjectId, amount }, 1)
    return amount - Math.round((amount * (lessee!.occupantShares?.[feeSubjectId] ?? WHOLE_SHARE)) / WHOLE_SHARE)
  }
  return lines.flatMap(line => {
    const amount = borneOf(line, line.amount!)
    return [{ ...line, amount: line.amount! - amount }, toLessee({ ...line, amount })].filter(part => part.amount)
  })
}

const DAYS_OF_MONTH = 30

/** No bill covers the days that a tenant has stayed on after the term. */
function overstayLines({ kind, end = Infinity, price }: Leaver, day: number): QuitLine[] {
  if (kind !== 'tenantContract' || day <= end) return []
  const days = daysBetween(end, day)
  const subject = { subjectId: rentSubject.id, subjectName: rentSubject.name }
  const comment = `合同到期后续住${days}天，按月租金÷${DAYS_OF_MONTH}计`
  return lineOf(subject, Math.round((price * days) / DAYS_OF_MONTH), addDays(end, 1), day, comment)
}

export function settlementLines(store: Store, leaver: Leaver, query: FeeListQuery): QuitLine[] {
  const { kind, rowId } = leaver
  const day = leavingDay(query.quiteDate)
  const balance = rowId
    ? roomLines(store, leaver, leaver.price, shareOfRoom(store, leaver), query)
    : balanceLines(store, leaver, day)
  if (kind === 'ownerContract') return balance
  const isBreach =
    kind === 'tenantContract' && query.terminateType === QuitType.breach && query.changeReasonType !== ChangeCause.other
  return [
    ...balance,
    ...overstayLines(leaver, day),
    ...sharedWithLessee(store, leaver, houseLines(store, leaver, query)),
    ...(isBreach ? penaltyLines(rentLeaving(store, leaver, query.keptHouseIdList), day) : []),
  ]
}

/** A later period on which nothing was paid is billed anew when a room leaves, and so needs no line. */
export const isUntouched = ({ used, occurred, isPlanned }: ReturnType<typeof billedLines>[number]): boolean =>
  isPlanned && !used && !occurred

/** Of the rent of those that it came with, as that stood while the room was in the contract. */
export function shareOfRoom(store: Store, leaver: Leaver): number {
  const contract = store.tenantContracts.get(leaver.id)!
  const rest = rentOfJoining(store, contract, leaver.joining!)
  const whole = rest + (contract.roomIds.includes(leaver.roomIds[0]!) ? 0 : leaver.price)
  return whole && leaver.price / whole
}

/** Rents of which something was used or paid. Their bills stay, so each room that leaves gets its part of them back. */
export const standingRents = (store: Store, leaver: Leaver, day: number) =>
  billedLines(store, leaver, day)
    .filter(({ bill, line }) => line.subjectId === rentSubject.id && bill.kind !== BillKind.finalSettlement)
    .filter(one => isFee(one) && !isUntouched(one))

export const standingId = ({ id, originId }: BillLine): string => originId ?? id

/**
 * The part of such a rent that falls to rooms with this price: it was made for the rooms that came with them, and for
 * those that have left since.
 */
export function partOfRent(
  store: Store,
  { id, joining, rowId, roomIds, price: own }: Leaver,
  line: BillLine,
  price: Fen,
) {
  const contract = store.tenantContracts.get(id)!
  const leavingId = rowId && roomIds[0]
  const present =
    rentOfJoining(store, contract, joining!) + (!leavingId || contract.roomIds.includes(leavingId) ? 0 : own)
  const left = (contract.leftRooms ?? []).filter(
    ({ roomId, lineIds }) => roomId !== leavingId && lineIds?.includes(standingId(line)),
  )
  const whole = present + sumOf(left, room => room.price ?? 0)
  return whole && price / whole
}

/** Rooms leave a contract that goes on: their share of the deposit and of the rent for the days after goes back. */
export function roomLines(store: Store, leaver: Leaver, price: Fen, share: number, query: FeeListQuery): QuitLine[] {
  const day = leavingDay(query.quiteDate)
  const rents = standingRents(store, leaver, day).flatMap(({ bill, line, begin, end, days, used, charged }) => {
    const unused = Math.round((charged * partOfRent(store, leaver, line, price) * (days - used)) / days)
    const comment = `${bill.name}：该房间剩余${days - used}天`
    return lineOf(line, -signed(line.direction, unused), Math.max(begin, addDays(day, 1)), end, comment)
  })
  return [...depositLines(store, leaver, day, share), ...rents]
}
