import { FlowStatus } from '@/areas/bills/codes'
import { at, HOUR, today } from '../../clock'
import { dictionaryEntries } from '../../core/dictionaries'
import type { Store } from '../../store'
import { agree } from '../approvals/decisions'
import { sampleEmployee, sampleStaff } from '../approvals/seed'
import { approvalOf } from '../approvals/state'
import { inRoom, type Stage } from '../houses/seed/stage'
import { applyForPayment } from '../payments/applications'
import { currentContract } from '../tenantContracts/actions'
import { collectBill, spreadOver } from './bills'
import { requestInvoice } from './invoices'
import { seedBillsByHand } from './seedByHand'
import { payerOf, stateOf } from './state'

const methods = dictionaryEntries('payMethod')
  .slice(0, 4)
  .map(({ id }) => id)

/** Everything that was due before today is paid on its day, but for the last ones. */
export function payBills(store: Store, sourceId: string, empId: string, unpaid = 0): void {
  const due = store.bills.by('source', sourceId).filter(bill => bill.due < today(store))
  for (const [index, bill] of due.slice(0, due.length - unpaid).entries()) {
    // Nothing drawn by chance: how many are due depends on the day, and the houses must not.
    const methodId = methods[index % methods.length]
    collectBill(at(store, bill.due + 10 * HOUR), { billId: bill.id, methodId, empId })
  }
}

/** The bills that are still to come, one in each state that a bill can be in. */
function spreadBillStates({ store, room, accountantId }: Stage): void {
  const contract = currentContract(store, room.id)!
  const [partlyPaid, toEnter, locked, badDebt, dropped] = store.bills
    .by('source', contract.id)
    .filter(bill => bill.due > today(store))
  if (partlyPaid) collectBill(store, { billId: partlyPaid.id, money: 50_000, empId: accountantId })
  if (toEnter) collectBill(store, { billId: toEnter.id, empId: accountantId, status: FlowStatus.toEnter })
  if (locked) locked.isLocked = true
  if (badDebt) badDebt.closed = 'badDebt'
  if (dropped) dropped.closed = 'void'
}

/** The owner's next rent has been applied for, and waits for the management. */
function applyForOwnersRent({ store, room }: Stage): void {
  const [contract] = store.ownerContracts.by('home', room.home.id)
  const bill = store.bills.by('source', contract?.id).find(({ due }) => due > today(store))
  if (!bill) return
  const { payerName: name, payerPhone: phone } = payerOf(store, bill)
  const account = {
    paymentAccountType: 1,
    bankAccountType: 1,
    bankCardNo: '6222021202004518376',
    bankName: '中国工商银行',
  }
  applyForPayment(at(store, store.now() - 26 * HOUR), sampleEmployee(store, 'bookkeeper'), {
    bill,
    settlings: spreadOver(stateOf(store, bill), bill.id),
    payee: { payeeType: 1, name, phone, ...account },
    remarks: '业主下期租金',
  })
}

/** An invoice over a tenant's first bill: the accountants have agreed, and now it waits for the management. */
function askForInvoice({ store, room }: Stage): void {
  const [bill] = store.bills.by('source', currentContract(store, room.id)!.id)
  const time = store.now() - 8 * HOUR
  const { id } = requestInvoice(at(store, time), sampleEmployee(store, 'agent'), bill!, '租客单位报销需要')
  agree(at(store, time + HOUR), approvalOf(store, id)!, { empId: sampleStaff.chiefAccountant, reason: '款项已到账' })
  agree(at(store, time + 2 * HOUR), approvalOf(store, id)!, { empId: sampleStaff.bookkeeper })
}

export function seedBills(store: Store): void {
  spreadBillStates(inRoom(store, 'h11b'))
  applyForOwnersRent(inRoom(store, 'h11b'))
  askForInvoice(inRoom(store, 'h2'))
  seedBillsByHand(store)
}
