// Carries the revenue split out: what tenants pay becomes bills to the owner, and a real-time split pays them at once.
import { AuditScene, AuditStatus } from '@/areas/approvals/codes'
import { addDays, earlier, monthsOf, withDayOfMonth } from '@/areas/billPlan/rules/dates'
import { FeeDirection, FlowStatus } from '@/areas/bills/codes'
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import { payMethodTag } from '@/areas/fees/rules/payment'
import { isDeposit } from '@/areas/fees/rules/subjects'
import type { SplitConfig } from '@/areas/ownerContracts/api/split'
import { Delay, OwnerMode, Payout, SplitDimension } from '@/areas/ownerContracts/codes'
import { BelongType } from '@/areas/wallet/codes'
import { formatDate } from '@/core/date'
import { formatYuan, type Fen } from '@/core/money'
import { addMonths, at, today } from '../../clock'
import type { Store } from '../../store'
import { approvalOf, auditStatusOf } from '../approvals/state'
import { isEarnestCredit, feeSubjects } from '../billPlan/generator'
import {
  settleIfEven,
  addBill,
  collectBill,
  dropBill,
  methodByTag,
  rentSubject,
  stateOf,
  type NewLine,
} from '../bills/bills'
import type { Bill, Flow } from '../bills/model'
import { keepersOf, payerOf } from '../bills/state'
import { addressOfBill, isOnline } from '../bills/views'
import { timeOf } from '../tenantContracts/calculators'
import { book } from '../wallet/ledger'
import { availableIn, collectingWallet, walletsInUse } from '../wallet/state'
import type { OwnerContract, OwnerShare } from './model'
import {
  commissionOf,
  earnedIn,
  sharesOf,
  stretchOf,
  withholdingsOf,
  type Days,
  type Income,
  type Withholding,
} from './shares'
import { isSplitOn } from './state'

const withholdingNames: Record<Withholding['reason'], string> = {
  management: '公寓管理费',
  commission: '公寓佣金',
  recovery: '公寓优先收回',
  handling: '业主额外手续费',
}

export const standingShares = (store: Store, contract: OwnerContract) =>
  store.ownerShares.by('contract', contract.id).filter(({ isTakenBack }) => !isTakenBack)
const lastDayOf = ({ end, ended }: OwnerContract) => formatDate(Math.min(end, ended?.time ?? end))
/** The days whose income the owner shares in. */
export const daysOf = (contract: OwnerContract): Days => ({
  begin: formatDate(contract.begin),
  end: lastDayOf(contract),
})

/** A line of the owner's bill; a negative amount is one that the owner owes. */
const lineOf = (subject: { id: string; name: string }, money: Fen, comment: string): NewLine => ({
  subjectId: subject.id,
  subjectName: subject.name,
  direction: money < 0 ? FeeDirection.receive : FeeDirection.pay,
  money: Math.abs(money),
  comment,
})

function dueOf(store: Store, { allocationMode, allocationDimension, delaySetting }: SplitConfig): number {
  const day = today(store)
  if (allocationMode === Payout.atOnce) return day
  const dayIn = (months: number, dayOfMonth: number) =>
    timeOf(withDayOfMonth(formatDate(addMonths(day, months)), dayOfMonth))!
  const { type, isCustomize, payPattern } = delaySetting
  const payday = type === Delay.byBill && isCustomize ? payPattern : undefined
  if (allocationDimension === SplitDimension.byMonth) return dayIn(1, payday ?? 1)
  return payday ? dayIn(dayIn(0, payday) < day ? 1 : 0, payday) : day
}

/** The contract is its cause and not its source: what the owner has earned outlasts a quit or a reset. */
function billOwner(
  store: Store,
  contract: OwnerContract,
  bill: Pick<Bill, 'name' | 'roomIds' | 'begin' | 'end' | 'comment'> & { lines: NewLine[] },
): Bill | undefined {
  const { id, tenantId, customerId, details } = contract
  const lines = bill.lines.filter(({ money }) => money)
  if (!lines.length) return undefined
  const made = addBill(store, {
    ...{ ...bill, lines, tenantId, customerId },
    ...{ source: 'split', sourceId: '', cause: { kind: 'split', id } },
    due: dueOf(store, details.ownerContractAllocationConfig!),
  })
  settleIfEven(store, made, '')
  return made
}

/** Where a contract about one room is quit, the owner has a side of their own in the settlement. */
const hasOwnersSide = (store: Store, { id, sourceId, roomIds }: Bill) =>
  roomIds.length === 1 && Boolean(store.endings.get(sourceId)?.billIds.includes(id))

/** Deposits, power and water are no income. A reservation's deposit becomes one when it is set against a fee. */
function incomesOf(store: Store, contract: OwnerContract, bill: Bill, flow: Flow): Income[] {
  if (hasOwnersSide(store, bill)) return []
  const isOwners = (id: string) => contract.homeIds.includes(store.houses.rooms.get(id)?.home.id ?? '')
  const ofRooms = bill.roomIds.filter(isOwners).length / bill.roomIds.length
  return flow.parts.flatMap(({ lineId, direction, money: paid }) => {
    const line = bill.lines.find(({ id }) => id === lineId)
    if (!line || line.isOfMeter || isEarnestCredit(line)) return []
    if (isDeposit(feeSubjects.find(({ id }) => id === line.subjectId))) return []
    const { subjectId, subjectName } = line
    const [day, lastDay] = [formatDate(line.begin), formatDate(line.end)]
    const money = signed(direction, Math.round(paid * ofRooms))
    return money ? { subjectId, subjectName, day, lastDay, money, part: money / line.money } : []
  })
}

/** What the owner still owes the company out of this payment's share and later ones. */
function debtsOf(store: Store, contract: OwnerContract, { sourceId }: Bill) {
  const config = contract.details.ownerContractAllocationConfig!
  const rest = (owed: Fen, reason: Withholding['reason'], shares: OwnerShare[]) => {
    const kept = shares.flatMap(({ withheld }) => withheld).filter(one => one.reason === reason)
    return Math.max(owed - sumOf(kept, ({ money }) => money), 0)
  }
  const shares = standingShares(store, contract)
  const { price, begin, end, details } = store.tenantContracts.get(sourceId)!
  const letting = { price, months: monthsOf(formatDate(begin), formatDate(end)), signType: details.signType }
  const { amount = 0, validDate } = config.apartmentDetail
  const recovers = config.isApartmentFirst && formatDate(validDate) <= formatDate(store.now())
  const ofLetting = shares.filter(({ tenantContractId }) => tenantContractId === sourceId)
  return {
    commissionDue: rest(commissionOf(config, letting), 'commission', ofLetting),
    recoveryDue: rest(recovers ? amount : 0, 'recovery', shares),
  }
}

function sharePayment(store: Store, contract: OwnerContract, bill: Bill, flow: Flow, id: string): void {
  const { details } = contract
  const config = details.ownerContractAllocationConfig!
  const share = store.ownerShares.add({
    ...{ id, contractId: contract.id, flowId: flow.id, tenantContractId: bill.sourceId },
    ...{ incomes: [], withheld: [] },
  })
  // What came in while the split was off stays the company's.
  if (!isSplitOn(contract)) return
  const paid = incomesOf(store, contract, bill, flow)
  for (const income of paid) {
    const before = standingShares(store, contract).flatMap(({ incomes }) => incomes)
    share.incomes.push(...sharesOf(details, daysOf(contract), income, before))
  }
  if (!share.incomes.length) return
  const cameOnline = isOnline(flow)
  const debts = debtsOf(store, contract, bill)
  share.withheld = withholdingsOf(config, share.incomes, { isOnline: cameOnline, part: paid[0]!.part, ...debts })
  const lines = [
    ...share.incomes.map(({ subjectId, subjectName, money, share: own }) =>
      lineOf({ id: subjectId, name: subjectName }, own, `${money < 0 ? '退款' : '实收'}${formatYuan(Math.abs(money))}`),
    ),
    ...share.withheld.map(({ reason, money, feeSubjectId = rentSubject.id, feeSubjectName }) => {
      const why = withholdingNames[reason]
      return lineOf({ id: feeSubjectId, name: feeSubjectName ?? why }, -money, why)
    }),
  ]
  const { roomIds, begin, end } = bill
  const subjects = [...new Set(share.incomes.map(({ subjectName }) => subjectName))]
  const comment = `来自${payerOf(store, bill).payerName}的账单${bill.number}`
  share.billId = billOwner(store, contract, {
    name: `业主分账（${subjects.join('、')}）`,
    roomIds,
    begin,
    end,
    comment,
    lines,
  })?.id
  if (cameOnline && config.allocationMode === Payout.atOnce)
    share.walletId =
      store.wallet.transactions.all().findLast(({ billId, payeeId }) => billId === bill.id && payeeId)?.payeeId ??
      collectingWallet(store, bill.tenantId, keepersOf(store, bill).deptId)?.id
}

/** Money that the platform hasn't settled yet is waited for. A bill that somebody has begun to pay is left to them. */
function payAtOnce(store: Store, contract: OwnerContract, { billId, walletId: payerId }: OwnerShare): void {
  const bill = store.bills.get(billId)
  if (!bill || !payerId) return
  const { outstanding, occurred, isUnderWay } = stateOf(store, bill)
  if (outstanding >= 0 || occurred || isUnderWay || bill.isLocked) return
  const walletIds = walletsInUse(store, bill.tenantId).map(({ id }) => id)
  if (!walletIds.includes(payerId) || availableIn(store, payerId) < -outstanding) return
  const { allocationWalletId } = contract.details.ownerContractAllocationConfig!
  book(store, {
    ...{ tenantId: bill.tenantId, type: BelongType.split, amount: -outstanding, billId, payerId },
    payeeId: walletIds.find(id => id === allocationWalletId && id !== payerId),
    party: payerOf(store, bill).payerName,
    summary: bill.name,
    detail: addressOfBill(store, bill),
  })
  collectBill(store, { billId: bill.id, methodId: methodByTag(payMethodTag.platform), empId: '' })
}

/** The tenant's payment is void: so is the share, and what the owner already has of it is asked back. */
function takeBack(store: Store, contract: OwnerContract, share: OwnerShare): void {
  const bill = store.bills.get(share.billId)
  if (bill && stateOf(store, bill).isUnderWay) return
  share.isTakenBack = true
  if (!bill) return
  dropBill(store, bill)
  const { roomIds, begin, end, number } = bill
  const lines = [lineOf(rentSubject, stateOf(store, bill).occurred, '租客的付款已作废')]
  billOwner(store, contract, { name: '业主分账退回', roomIds, begin, end, comment: `来自账单${number}`, lines })
}

/**
 * Where the shares of a stretch that is over fall short of the guarantee, the company makes up the rest. What tenants
 * pay later for that time is set against it.
 */
function topUpGuarantees(store: Store, contract: OwnerContract): void {
  const incomes = standingShares(store, contract).flatMap(share => share.incomes)
  for (const period of contract.details.ownerContractAllocationConfig!.allocationDetailList) {
    if (!period.isOwnerMoney) continue
    const { amount = 0, month, beginDate, endDate } = period.ownerMoneyDetail
    const [from, until] = [beginDate || period.beginDate!, earlier(endDate || period.endDate!, lastDayOf(contract))]
    const months = month || 1
    for (let first = from; first <= until;) {
      const last = earlier(stretchOf(from, months, first).last, until)
      const id = `${contract.id}/${first}`
      if (last >= formatDate(store.now())) break
      // Time before the contract was entered has been settled elsewhere.
      if (last >= formatDate(contract.createTime)) {
        const known = store.ownerShares.get(id)
        const usual = isSplitOn(contract) ? Math.round((amount * monthsOf(first, last)) / months) : 0
        const { promised, madeUp } = known?.guarantee ?? { promised: usual, madeUp: 0 }
        const earned = sumOf(incomes, income => earnedIn(income, first, last))
        const missing = Math.max(promised - earned, 0)
        const comment = `保底${formatYuan(promised)}，已分得${formatYuan(earned)}`
        const bill = billOwner(store, contract, {
          name: missing < madeUp ? '业主保底补差退回' : '业主保底补差',
          ...{ roomIds: contract.homeIds, begin: timeOf(first)!, end: timeOf(last)! },
          lines: [lineOf(rentSubject, missing - madeUp, comment)],
        })
        const guarantee = { promised, madeUp: missing }
        if (known) known.guarantee = guarantee
        else
          store.ownerShares.add({
            ...{ id, contractId: contract.id, incomes: [], withheld: [], billId: bill?.id, guarantee },
          })
      }
      first = addDays(last, 1)
    }
  }
}

/** A quit that waits or was refused leaves the contract in force. */
function isApproved(store: Store, { id }: OwnerContract): boolean {
  const approval = approvalOf(store, id)
  return approval?.scene !== AuditScene.ownerContract || approval.status === AuditStatus.passed
}

/** What was paid before belongs to another settlement. A renewal also shares what its predecessor's tenants paid ahead. */
function sharesSince(store: Store, { createTime, details }: OwnerContract): number {
  const before = store.ownerContracts.get(details.contractPid)
  return before ? sharesSince(store, before) : createTime
}

function shareNewPayments(store: Store, contract: OwnerContract): void {
  const since = sharesSince(store, contract)
  const rooms = contract.homeIds.flatMap(id => store.houses.rooms.by('home', id))
  const payments = [...new Set(rooms.flatMap(({ id }) => store.bills.by('room', id)))]
    .filter(({ source, sourceId }) => source === 'tenantContract' && store.tenantContracts.get(sourceId))
    .flatMap(bill =>
      store.billFlows.by('bill', bill.id).map(flow => ({ bill, flow, id: `${contract.id}/${flow.id}/${bill.id}` })),
    )
    .filter(({ flow, id }) => !store.ownerShares.get(id) && flow.createTime >= since)
    .filter(({ flow }) => flow.status !== FlowStatus.void && auditStatusOf(store, flow.id) !== AuditStatus.running)
    .sort((one, other) => one.flow.createTime - other.flow.createTime)
  for (const { bill, flow, id } of payments)
    sharePayment(at(store, Math.max(flow.createTime, contract.createTime)), contract, bill, flow, id)
}

/** Payments reach bills in many ways, so the split looks for those that it hasn't seen. */
export function carryOutSplits(store: Store): void {
  for (const contract of store.ownerContracts.all()) {
    if (contract.mode !== OwnerMode.sharedRent || !contract.details.ownerContractAllocationConfig) continue
    for (const share of standingShares(store, contract))
      if (store.billFlows.get(share.flowId)?.status === FlowStatus.void) takeBack(store, contract, share)
    if (!contract.isSigned || contract.ended?.how === 'void' || !isApproved(store, contract)) continue
    shareNewPayments(store, contract)
    topUpGuarantees(store, contract)
    for (const share of standingShares(store, contract)) payAtOnce(store, contract, share)
  }
}

/** The shares of the sample companies' past have been paid on their day. */
export function seedPayouts(store: Store): void {
  carryOutSplits(store)
  for (const { billId, contractId } of store.ownerShares.all()) {
    const bill = store.bills.get(billId)
    if (!bill || bill.due >= today(store)) continue
    const { signEmpId: empId } = store.ownerContracts.get(contractId)!
    collectBill(at(store, bill.createTime), { billId: bill.id, empId })
  }
}
