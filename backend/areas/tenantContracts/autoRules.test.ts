/*
 * Runs the automatic rules against the sample store and checks what they take away, send and give
 * back. Both tests look for a suitable sample contract, replace its decisions with rules of their
 * own and call applyAutoRules repeatedly, since the rules must not act twice on the same state.
 * They depend on the sample data containing such contracts and meters.
 */
import { expect, it } from 'vitest'
import { PaymentMode } from '@/areas/meters/codes'
import { TOTAL_ACCOUNT } from '@/areas/tenantContracts/rules/autoRules'
import { Brand } from '@/areas/devices/rules/brands'
import { addDays, today } from '../../clock'
import { createStore } from '../../store'
import { collectBill, stateOf } from '../bills/bills'
import { countPastDays } from '../meters/usage'
import { applyAutoRules } from './autoRules'
import { empId } from './testSetup'

it('cuts the power and reminds once while a bill is overdue, and gives the power back when it is paid', () => {
  const store = createStore()
  const overdueOf = (id: string) => store.bills.by('source', id).filter(bill => stateOf(store, bill).overdueDays > 0)
  const meterOf = ([roomId]: string[]) =>
    store.meters.by('room', roomId).find(one => !one.water && !one.isCutOff && one.brand !== Brand.plain)
  // Exactly one overdue bill is wanted, so that one message is expected and paying that bill ends
  // the reason for the cut.
  const contract = store.tenantContracts
    .all()
    .find(one => !one.ended && overdueOf(one.id).length === 1 && meterOf(one.roomIds))!
  const meter = meterOf(contract.roomIds)!
  const rule = (mark: string, settings: object) =>
    ({ mark, onOff: 1, operationConfig: 1, value: JSON.stringify(settings) }) as const
  contract.decisions = [
    rule('ELECTRIC_METER_RENTER_BILL_OVERDUR_AUTO_POWER_ONOFF', { overdays: 1 }),
    rule('FINANCE_BILL_PAY_URGE_AUTO_SEND_MSG', { renter: { isOverdue: true, overDuedays: 1 } }),
  ]
  const sent = store.outbox.length
  applyAutoRules(store)
  // The second run on the same day must neither send another message nor lose track of the cut
  // meter.
  applyAutoRules(store)
  expect([meter.isCutOff, store.outbox.length - sent]).toEqual([true, 1])
  collectBill(store, { billId: overdueOf(contract.id)[0]!.id, empId })
  applyAutoRules(store)
  expect(meter.isCutOff).toBe(false)
})

it('lets a total account pay within its quotas, warns, cuts off, and rests once it is switched off', () => {
  const store = createStore()
  const contract = store.tenantContracts.all().find(({ roomIds, ended }) => roomIds.length > 1 && !ended)!
  // The first meter's room gets the tight quota; the second shows what happens to power once the
  // account runs low.
  const [capped, other] = contract.roomIds
    .flatMap(id => store.meters.by('room', id))
    .filter(meter => !meter.water && !meter.isCutOff && meter.paymentMode === PaymentMode.prepaid)
  const account = store.contractAccounts.add({ id: contract.id, electric: 10_000, water: 0 })
  // This room may draw 50 a day at most, which is the amount expected in its flow below, while the
  // general monthly quota is 9000.
  const specialConfig = [{ houseId: capped!.roomId, elecAllow: 50, waterAllow: 0 }]
  const allowances = { monthElecUseAllow: 9000, monthWaterUseAllow: 0, enableSpecialConfig: true, specialConfig }
  // The account starts at 10,000, so the marks at 9900 for the warning and 9800 for the cut can
  // both be passed in a single day.
  const value = JSON.stringify({ ...allowances, autoPowerOff: 1, elecNoticeQuota: 9900, elecPowerOffQuota: 9800 })
  const rule = { mark: TOTAL_ACCOUNT, onOff: 1 as 0 | 1, operationConfig: 1 as const, value }
  contract.decisions = [rule]
  function passDay() {
    // Winding the counter back gives countPastDays a day to count on each call, although the clock
    // stands still.
    store.meterClock.countedTo = addDays(today(store), -1)
    countPastDays(store)
    applyAutoRules(store)
  }

  const sent = store.outbox.length
  passDay()
  const drawn = store.accountFlows.by('contract', contract.id).find(({ roomId }) => roomId === capped!.roomId)
  expect([drawn?.amount, store.outbox.length - sent, other!.isCutOff]).toEqual([50, 1, true])

  // The contract's decisions hold this same object, so the change takes effect without storing it
  // again.
  rule.onOff = 0
  const left = account.electric
  passDay()
  passDay()
  // Nothing more is drawn over two further days, and the meter that the rule had cut is on again.
  expect([account.electric, other!.isCutOff]).toEqual([left, false])
})
