// The bills that come of meters: who bears them, and their making.
import { FeeDirection } from '@/areas/bills/codes'
import type { BillSet, CostBearer, CurrentRenter, MeterBill, MeterFeeLine } from '@/areas/meters/api/bills'
import { Bearer } from '@/areas/meters/codes'
import { parseDate } from '@/core/date'
import { requireAmount } from '../../checks'
import { today } from '../../clock'
import { fail, type Context } from '../../context'
import type { Store } from '../../store'
import { bookByHand } from '../bills/approvals'
import { addBill } from '../bills/bills'
import { isMergeable, mergeLines } from '../bills/merging'
import type { Bill, BillSource } from '../bills/model'
import { residents } from '../checkIns/actions'
import { currentContract } from '../tenantContracts/actions'
import type { Meter } from './model'
import { subjects } from './prices'

export interface Party {
  source: BillSource
  sourceId: string
  customerId: string
  roomId: string
}

/** Undefined where the room has no such person. */
export function partyOf(store: Store, roomId: string, bearer: number): Party | undefined {
  const party = (source: BillSource, record?: { id: string; customerId: string }) =>
    record && { source, sourceId: record.id, customerId: record.customerId, roomId }
  if (bearer === Bearer.tenant) return party('tenantContract', currentContract(store, roomId))
  if (bearer === Bearer.occupant) return party('checkIn', residents(store, roomId)[0])
  if (bearer === Bearer.company) return party('house', { id: roomId, customerId: '' })
  return party('ownerContract', store.ownerContracts.by('home', store.houses.rooms.get(roomId)?.home.id).at(-1))
}

export const requireParty = (store: Store, roomId: string, bearer: number): Party =>
  partyOf(store, roomId, bearer) ?? fail('该房源当前没有此类费用承担方，请重新选择')

export const usualBearer = (store: Store, { roomId }: Meter): number =>
  [Bearer.tenant, Bearer.occupant].find(bearer => partyOf(store, roomId, bearer)) ?? Bearer.company

export function personOf(store: Store, roomId: string, bearer: number): { name: string; phone: string } {
  const { name = '', phone = '' } = store.customers.get(partyOf(store, roomId, bearer)?.customerId) ?? {}
  return { name, phone }
}

export function renterOf(store: Store, { roomId }: Meter): CurrentRenter {
  const [tenant, occupant] = [personOf(store, roomId, Bearer.tenant), personOf(store, roomId, Bearer.occupant)]
  return {
    defaultType: tenant.name ? 1 : occupant.name ? 2 : undefined,
    ...{ renterName: tenant.name, renterPhone: tenant.phone },
    ...{ checkInName: occupant.name, checkInPhone: occupant.phone },
  }
}

/** An unpaid bill that is due today. */
export const plainBillSet = (bearer: CostBearer, feeList: MeterFeeLine[], isIntoRecentBill = 0): BillSet => ({
  ...{ predictTime: '', comment: '', annexIdList: [], voucherIdList: [], isIntoRecentBill },
  billList: [{ ...bearer, paymentAccountType: 1, paymentAccount: '', bankName: '', isPaid: 0, feeList }],
})

function makeBill({ store, me }: Context, party: Party, causeId: string, set: BillSet, sent: MeterBill): Bill {
  const timeOf = (day: string | number | undefined) => parseDate(day)?.getTime() ?? today(store)
  const lines = sent.feeList.map(({ feeSubjectId, feeAmount, beginTime, endTime, description }) => ({
    subjectId: feeSubjectId,
    subjectName: (subjects.find(({ id }) => id === feeSubjectId) ?? fail('请选择费用类型')).name,
    direction: FeeDirection.receive,
    money: requireAmount(feeAmount, '费用金额', { min: 0 }),
    ...{ begin: timeOf(beginTime), end: timeOf(endTime), comment: description },
  }))
  const first = lines.find(({ money }) => money > 0) ?? fail('账单金额须大于0')
  if (lines.some(({ begin, end }) => begin > end)) fail('账单周期错误')
  const { roomId, ...whose } = party
  const { payerName, payerPhone, paymentAccountType, paymentAccount, bankName } = sent
  const [recent] = store.bills
    .by('source', party.sourceId)
    .filter(bill => set.isIntoRecentBill && !sent.isPaid && bill.due >= today(store) && isMergeable(store, bill))
    .sort((one, other) => one.due - other.due)
  if (recent) return mergeLines(store, party.sourceId, recent.id, lines)
  const bill = addBill(store, {
    ...{ ...whose, tenantId: me.enterprise.tenantId, roomIds: roomId ? [roomId] : [], lines },
    ...{ name: first.subjectName, begin: first.begin, end: first.end, due: timeOf(set.predictTime) },
    ...{
      cause: { kind: 'meter', id: causeId },
      empId: me.employee.empId,
      comment: set.comment,
      fileIds: set.annexIdList,
    },
    payer: { ...(payerName && { payerName }), payerPhone, paymentAccountType, paymentAccount, bankName },
  })
  if (sent.isPaid) {
    const settlings = bill.lines.map(({ id, money }) => ({ billId: bill.id, lineId: id, money }))
    const { paymentMethod: methodId, practicalTime: time, paymentNote: note, voucherIdList: voucherIds } = set
    bookByHand(store, me.employee, settlings, { methodId, time, note, voucherIds })
  }
  return bill
}

/** Answers the id of the first. */
export function makeBills(
  context: Context,
  partyFor: (bearer: number) => Party,
  causeId: string,
  set?: BillSet,
): string {
  if (!set?.billList.length) fail('请先完善账单信息')
  return set.billList.map(bill => makeBill(context, partyFor(bill.bizType), causeId, set, bill))[0]!.id
}

export const billMeter = (context: Context, { roomId }: Meter, causeId: string, set?: BillSet): string =>
  makeBills(context, bearer => requireParty(context.store, roomId, bearer), causeId, set)
