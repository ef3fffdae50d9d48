import { expect, it } from 'vitest'
import { Brand } from '@/areas/devices/rules/brands'
import { createStore } from '../../store'
import { collectBill, stateOf } from '../bills/bills'
import { applyAutoRules } from './autoRules'
import { empId } from './testSetup'

it('cuts the power and reminds once while a bill is overdue, and gives the power back when it is paid', () => {
  const store = createStore()
  const overdueOf = (id: string) => store.bills.by('source', id).filter(bill => stateOf(store, bill).overdueDays > 0)
  const meterOf = ([roomId]: string[]) =>
    store.meters.by('room', roomId).find(one => !one.water && !one.isCutOff && one.brand !== Brand.plain)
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
  applyAutoRules(store)
  expect([meter.isCutOff, store.outbox.length - sent]).toEqual([true, 1])
  collectBill(store, { billId: overdueOf(contract.id)[0]!.id, empId })
  applyAutoRules(store)
  expect(meter.isCutOff).toBe(false)
})
