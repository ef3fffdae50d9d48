// The bills that come of meters: who bears them, and their making.
import { FeeDirection } from '@/areas/bills/codes'
import type { BillSet, CostBearer, CurrentRenter, MeterBill } from '@/areas/meters/api/bills'
import { Bearer, UsualPayer } from '@/areas/meters/codes'
import { bearsDeviceFees } from '@/areas/tenantContracts/rules/framework'
import { parseDate } from '@/core/date'
import { requireAmount } from '../../checks'
import { today } from '../../clock'
import { fail, type Context } from '../../context'
import type { Store } from '../../store'
import { bookByHand } from '../bills/approvals'
import { addBill, stateOf, voidBill } from '../bills/bills'
import { isMergeable, mergeLines, nextBillOf } from '../bills/merging'
import type { BillSource, Charge } from '../bills/model'
import { residents, takesOccupants } from '../checkIns/actions'
import { contactOf } from '../people/customers'
import { currentContract, latestOf } from '../tenantContracts/actions'
import { meterLesseeOf } from '../tenantContracts/lessees'
import type { TenantContract } from '../tenantContracts/model'
import type { Residence } from '../tenantContracts/residence'
import { subjects } from './prices'

export interface Party {
  source: BillSource
  sourceId: string
  customerId: string
  roomId: string
}

/** The bills stay with the contract, also where the company of its framework contract pays them. */
export const tenantParty = (store: Store, contract: TenantContract, roomId: string): Party => ({
  ...{ source: 'tenantContract', sourceId: contract.id, roomId },
  customerId: (meterLesseeOf(store, contract.id) ?? contract).customerId,
})

/** Undefined where the room has no such person. */
export function partyOf(store: Store, roomId: string, bearer: number): Party | undefined {
  const party = (source: BillSource, record?: { id: string; customerId: string }) =>
    record && { source, sourceId: record.id, customerId: record.customerId, roomId }
  const contract = currentContract(store, roomId)
  if (bearer === Bearer.tenant) return contract && tenantParty(store, contract, roomId)
  if (bearer === Bearer.occupant) return party('checkIn', residents(store, roomId)[0])
  if (bearer === Bearer.company) return party('house', { id: roomId, customerId: '' })
  return party('ownerContract', store.ownerContracts.by('home', store.houses.rooms.get(roomId)?.home.id).at(-1))
}

export const requireParty = (store: Store, roomId: string, bearer: number): Party =>
  partyOf(store, roomId, bearer) ?? fail('该房源当前没有此类费用承担方，请重新选择')

/** The contract leaves the meters to those who are checked in under it. */
export const occupantsPayMeters = (store: Store, contract: TenantContract | undefined): boolean =>
  !!contract?.details.feeBearer &&
  takesOccupants(store, contract) &&
  !bearsDeviceFees(contract.details) &&
  !meterLesseeOf(store, contract.id)

/** The contracts and stays that pay for the room's meters now. */
export function payersIn(store: Store, roomId: string): string[] {
  const [contract, stays] = [currentContract(store, roomId), residents(store, roomId)]
  const payers = contract && !(stays.length && occupantsPayMeters(store, contract)) ? [contract] : stays
  return payers.map(({ id }) => id)
}

/** A renewal goes on with what was paid under the contract before. */
export const withForerunners = (store: Store, id: string | undefined): string[] =>
  id ? [id, ...withForerunners(store, store.tenantContracts.get(id)?.details.contractPid)] : []

/** Others pay for the room's meters now, or nobody does any more. */
export function haveLeft(store: Store, roomId: string, ids: readonly string[]): boolean {
  const payers = payersIn(store, roomId)
  const isSame = payers.some(id => withForerunners(store, id).some(one => ids.includes(one)))
  return payers.length + ids.length > 0 && !isSame
}

/** Somebody who has left and is still to be settled with: what they left or owe waits for that. */
export function unsettledAmong(store: Store, ids: readonly string[] = []): Residence | undefined {
  const latest = store.tenantContracts.among(ids).map(contract => latestOf(store, contract))
  return (
    latest.find(({ ended, quit }) => ended && quit?.isSettlement === 0) ??
    // Whoever left with a contract is settled with when that is.
    store.checkIns
      .among(ids)
      .find(({ ended, quit, contractId }) => ended && !quit && contractId && unsettledAmong(store, [contractId]))
  )
}

export function usualBearer(store: Store, roomId: string): Bearer {
  const contract = currentContract(store, roomId)
  const [resident] = residents(store, roomId)
  if (!contract) return resident ? Bearer.occupant : Bearer.company
  return resident && occupantsPayMeters(store, contract) ? Bearer.occupant : Bearer.tenant
}

export function payerOf(store: Store, party: Party | undefined): { name: string; phone: string } {
  const customer = store.customers.get(party?.customerId)
  return { name: customer?.name ?? '', phone: (customer && (customer.phone || contactOf(customer).phone)) ?? '' }
}

export function personOf(store: Store, roomId: string, bearer: number): { name: string; phone: string } {
  return payerOf(store, partyOf(store, roomId, bearer))
}

export function renterOf(store: Store, roomId: string): CurrentRenter {
  const [tenant, occupant] = [personOf(store, roomId, Bearer.tenant), personOf(store, roomId, Bearer.occupant)]
  return {
    defaultType:
      usualBearer(store, roomId) === Bearer.occupant
        ? UsualPayer.occupant
        : tenant.name
          ? UsualPayer.tenant
          : undefined,
    ...{ renterName: tenant.name, renterPhone: tenant.phone },
    ...{ checkInName: occupant.name, checkInPhone: occupant.phone },
  }
}

/** The account that the room's tenant has last named on a bill. */
export function paymentAccountOf(store: Store, roomId: string) {
  const party = partyOf(store, roomId, Bearer.tenant)
  const { payer } =
    store.bills
      .by('source', party?.sourceId)
      .findLast(bill => bill.customerId === party?.customerId && bill.payer?.paymentAccount) ?? {}
  return {
    renterPaymentType: payer?.paymentAccountType,
    renterPaymentNo: payer?.paymentAccount,
    renterBank: payer?.bankName,
  }
}

/** Unpaid bills that are due today. */
export const plainBillSet = (
  bills: (CostBearer & Pick<MeterBill, 'houseId' | 'feeList'>)[],
  isIntoRecentBill: 0 | 1 = 0,
): BillSet => ({
  ...{ predictTime: '', comment: '', annexIdList: [], voucherIdList: [], isIntoRecentBill },
  billList: bills.map(bill => ({ ...bill, paymentAccountType: 1, paymentAccount: '', bankName: '', isPaid: 0 })),
})

function makeBill({ store, me }: Context, party: Party, causeId: string, set: BillSet, sent: MeterBill): Charge {
  const timeOf = (day: string | number | undefined) => parseDate(day)?.getTime() ?? today(store)
  const lines = sent.feeList.map(({ feeSubjectId, feeAmount, beginTime, endTime, description }) => ({
    subjectId: feeSubjectId,
    subjectName: (subjects.find(({ id }) => id === feeSubjectId) ?? fail('请选择费用类型')).name,
    direction: FeeDirection.receive,
    money: requireAmount(feeAmount, '费用金额', { min: 0 }),
    ...{ begin: timeOf(beginTime), end: timeOf(endTime), comment: description, isOfMeter: true },
  }))
  const first = lines.find(({ money }) => money > 0) ?? fail('账单金额须大于0')
  const { roomId, ...whose } = party
  const { payerName, payerPhone, paymentAccountType, paymentAccount, bankName } = sent
  const recent = set.isIntoRecentBill && !sent.isPaid ? nextBillOf(store, party) : undefined
  if (recent) {
    const merged = mergeLines(store, party.sourceId, recent.id, lines)
    return { billId: merged.id, lineId: merged.lines.at(-lines.length)!.id }
  }
  const bill = addBill(store, {
    ...{ ...whose, tenantId: me.enterprise.tenantId, roomIds: roomId ? [roomId] : [], lines },
    ...{ name: first.subjectName, begin: first.begin, end: first.end, due: timeOf(set.predictTime) },
    ...{
      cause: { kind: 'meter', id: causeId },
      empId: me.employee.empId,
      comment: set.comment,
      fileIds: set.annexIdList,
    },
    payer: { payerName, payerPhone, paymentAccountType, paymentAccount, bankName },
  })
  if (sent.isPaid) {
    const settlings = bill.lines.map(({ id, money }) => ({ billId: bill.id, lineId: id, money }))
    const { paymentMethod: methodId, practicalTime: time, paymentNote: note, voucherIdList: voucherIds } = set
    bookByHand(store, me.employee, settlings, { methodId, time, note, voucherIds })
  }
  return { billId: bill.id, lineId: bill.lines[0]!.id }
}

export function makeBills(
  context: Context,
  partyFor: (bill: MeterBill) => Party,
  causeId: string,
  set?: BillSet,
): Charge[] {
  if (!set?.billList.length) fail('请先完善账单信息')
  return set.billList.map(bill => makeBill(context, partyFor(bill), causeId, set, bill))
}

/** Each bill goes to its own house, which has to be one of `roomIds`; without one, to the first of them. */
export function billRooms(context: Context, roomIds: string[], causeId: string, set?: BillSet): Charge[] {
  function partyFor({ houseId = roomIds[0]!, bizType }: MeterBill) {
    if (!roomIds.includes(houseId)) fail('账单的房源与设备不符')
    return requireParty(context.store, houseId, bizType)
  }
  return makeBills(context, partyFor, causeId, set)
}

/** Voids a bill that was made for this cause alone, unless somebody has begun to deal with it. True when it is void. */
export function withdrawBill(
  { store, me }: Context,
  causeId: string,
  billId: string | undefined,
  reason: string,
): boolean {
  const bill = store.bills.get(billId)
  // Lines that were merged into it have ids of their own.
  const isUntouched =
    bill?.cause?.id === causeId &&
    bill.lines.every(({ id }) => id.startsWith(bill.id)) &&
    isMergeable(store, bill) &&
    !stateOf(store, bill).occurred &&
    !bill.paymentId
  if (isUntouched) voidBill(store, bill, me.employee.empId, reason)
  return isUntouched
}
