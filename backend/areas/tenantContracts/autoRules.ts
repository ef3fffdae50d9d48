// Carries out the rules that a contract has of its own: reminders, frozen keys, cut power and water.
import type { UrgeChannel } from '@/areas/bills/api/bills'
import { Brand } from '@/areas/devices/rules/brands'
import { PaymentMode } from '@/areas/meters/codes'
import { ruleProblem, rulesOf, type AutoRule, type Reminder } from '@/areas/tenantContracts/rules/autoRules'
import { daysBetween, formatDay } from '@/core/date'
import { formatYuan } from '@/core/money'
import { today } from '../../clock'
import type { Store } from '../../store'
import { roles } from '../accounts/roles'
import { recordMarks } from '../bills/guards'
import { stateOf } from '../bills/state'
import { changeKey } from '../locks/actions'
import { authsOf } from '../locks/state'
import { notify } from '../messages/messages'
import { isGuaranteed, kindOf } from '../meters/state'
import { contactOf, customerOf } from '../people/customers'
import { residentsOf } from './actions'
import type { TenantContract } from './model'
import { isExhausted } from './totalAccount'

const BILL_MESSAGE = 21
const CONTRACT_MESSAGE = 31
const SMS = 1

/**
 * Bills with a payment under way are left out, so a tenant whose payment is being processed is
 * neither reminded nor cut off for them.
 */
const openBills = (store: Store, { id }: TenantContract) =>
  store.bills
    .by('source', id)
    .map(bill => ({ bill, ...stateOf(store, bill) }))
    .filter(({ bill, outstanding, isUnderWay }) => !bill.closed && outstanding > 0 && !isUnderWay)

/**
 * A limit of 0 or an empty one is raised to 1, so nothing is taken on the due day itself. A
 * setting that is no number gives NaN, and the comparisons then fail.
 */
function applies(store: Store, contract: TenantContract, { form, days, settings }: AutoRule): boolean {
  const limit = Math.max(Number(settings[days!]), 1)
  // A contract that has been renewed does not count as expired. With a limit of 3, the rule starts
  // three days after the contract's end.
  if (form === 'expiry') return !contract.renewedBy && daysBetween(contract.end, today(store)) >= limit
  const counts = (subjectId: string) =>
    settings.isAllFeeSubject || settings.feeSubjectList?.some(({ id }) => id === subjectId)
  // One bill is enough, but it must be late and still have an open line of a chosen fee subject; a
  // late bill whose open lines are all of other subjects does not count.
  return openBills(store, contract).some(
    ({ overdueDays, lines }) =>
      overdueDays >= limit && lines.some(({ line, open }) => open > 0 && counts(line.subjectId)),
  )
}

/**
 * Both the overdue rules and the total account choose from these, so plain meters and guaranteed
 * ones are out of reach for either.
 */
const switchableMeters = (store: Store, { roomIds }: TenantContract) =>
  roomIds
    .flatMap(id => store.meters.by('room', id))
    .filter(meter => meter.brand !== Brand.plain && !isGuaranteed(store, meter))

/** The ids of the keys or meters that a rule takes away. */
function targetsOf(store: Store, contract: TenantContract, { mark }: AutoRule): string[] {
  const { roomIds } = contract
  if (mark.endsWith('FREE_KEY')) {
    // Keys are matched by phone number, for the tenant and the residents alike. Keys of other
    // people on the same locks stay as they are.
    const phones = [contract, ...residentsOf(store, contract)].map(one => contactOf(customerOf(store, one)).phone)
    const locks = roomIds.flatMap(id => store.doorLocks.by('room', id)).filter(({ brand }) => brand !== Brand.plain)
    const keys = locks.flatMap(lock => authsOf(store, lock))
    return keys.flatMap(({ id, personPhone }) => (phones.includes(personPhone) ? id : []))
  }
  // Any mark that does not begin with WATER is taken to mean the electric meters.
  return switchableMeters(store, contract).flatMap(({ id, water }) =>
    Boolean(water) === mark.startsWith('WATER') ? id : [],
  )
}

/** The meters that an account which has run low no longer pays for. */
const unfundedMeters = (store: Store, contract: TenantContract): string[] =>
  switchableMeters(store, contract)
    .filter(meter => meter.paymentMode === PaymentMode.prepaid && isExhausted(store, contract, kindOf(meter)))
    .map(({ id }) => id)

/** False where it was like that already. */
function suspend(store: Store, id: string, isSuspended: boolean): boolean {
  // The id may belong to a key or a meter, so both tables are asked. If it is in neither, the last
  // fallback makes the states equal and nothing happens.
  const [key, meter] = [store.lockAuths.get(id), store.meters.get(id)]
  if ((key?.isFrozen ?? meter?.isCutOff ?? isSuspended) === isSuspended) return false
  if (key) changeKey(store, key, { isFrozen: isSuspended })
  if (meter) meter.isCutOff = isSuspended
  return true
}

/** Each is taken away once, so that staff can give it back by hand; only what a rule took does it give back. */
function enforce(store: Store, contract: TenantContract, rules: AutoRule[]): void {
  // Suppose the list held a and b, and the rules now want b and c. Then a is given back, b is not
  // touched even if staff have restored it, and c is suspended and noted.
  const before = contract.suspendedIds ?? []
  const wanted = rules.flatMap(rule => {
    if (rule.form === 'account') return unfundedMeters(store, contract)
    return rule.days && applies(store, contract, rule) ? targetsOf(store, contract, rule) : []
  })
  // Whoever leaves gets no key back. The meters serve the next tenant.
  const due = contract.ended ? before.filter(id => store.lockAuths.get(id)) : wanted
  for (const id of before.filter(id => !due.includes(id))) suspend(store, id, false)
  // The filter does the suspending as it goes. Something that staff had already cut makes suspend
  // return false, so it is not noted and no rule will give it back later.
  contract.suspendedIds = [...new Set(due)].filter(id => before.includes(id) || suspend(store, id, true))
}

/**
 * The due day itself belongs to the time ahead. With 3 days in advance, sending once means day 3
 * only, otherwise days 3, 2, 1 and 0. Overdue days count from 1, and sending once again needs the
 * exact day, so a day without a run is not made up for.
 */
function isDay(part: Reminder | undefined, daysLeft: number): boolean {
  if (!part) return false
  const [ahead, late] = [Number(part.advanceDays), Math.max(Number(part.overDuedays), 1)]
  if (daysLeft >= 0) return Boolean(part.isAdvance) && (part.advanceSendOnce ? daysLeft === ahead : daysLeft <= ahead)
  return Boolean(part.isOverdue) && (part.dueSendOnce ? -daysLeft === late : -daysLeft >= late)
}

/** Whoever may not see bills is led to the contract. */
function placeOfBill(store: Store, empId: string, { id: contractId }: TenantContract, billId: string) {
  // A reader who is not among the employees is led to the contract too.
  const reader = store.accounts.employees.find(employee => employee.empId === empId)
  return reader && recordMarks.some(mark => roles[reader.roleId].marks.has(mark))
    ? { subType: BILL_MESSAGE, about: { id: billId } }
    : { subType: CONTRACT_MESSAGE, about: { id: contractId } }
}

function remind(store: Store, contract: TenantContract, { settings: { renter, housekeeper } }: AutoRule): void {
  // The stamp is per contract and set before any bill is looked at, so a bill that opens later the
  // same day waits until tomorrow, and a second reminder rule would find the day used up.
  if (contract.remindedOn === today(store)) return
  contract.remindedOn = today(store)
  const customer = customerOf(store, contract)
  const stewardId = contract.details.maintainerId
  for (const { bill, outstanding } of openBills(store, contract)) {
    const daysLeft = daysBetween(today(store), bill.due)
    const content = `${bill.name}${formatYuan(outstanding)}，应于${formatDay(bill.due)}支付`
    if (isDay(renter, daysLeft)) {
      const channels = renter!.noticeType.map((type): UrgeChannel => (type === SMS ? 'sms' : 'pushMsg'))
      bill.urges = [...bill.urges, { time: store.now(), empId: stewardId, channels }]
      if (channels.includes('sms')) store.send({ to: contactOf(customer).phone, text: `您的${content}` })
    }
    // Has its own settings, so the steward may be reminded on other days than the tenant.
    if (isDay(housekeeper, daysLeft))
      notify(store, [stewardId], {
        type: 'bill',
        ...placeOfBill(store, stewardId, contract, bill.id),
        title: '催租提醒',
        content: `${customer.name}的${content}`,
      })
  }
}

/** The sample companies have no such rules for all contracts, so one that follows the company does nothing. */
export function applyAutoRules(store: Store): void {
  for (const contract of store.tenantContracts.all()) {
    if (!contract.decisions) continue
    // An ended contract brings no rules but still goes through enforce, which is how its cut
    // meters come back on.
    const rules = rulesOf(contract.ended ? [] : contract.decisions, true).filter(
      rule => rule.onOff && rule.operationConfig && !ruleProblem(rule),
    )
    // Must run even with no rules left, because switching a rule off is what gives back the things
    // it took.
    enforce(store, contract, rules)
    for (const rule of rules) if (rule.form === 'reminders') remind(store, contract, rule)
  }
}
