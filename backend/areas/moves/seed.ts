/*
 * Builds the request that the move screens would send, and uses it to play sample moves.
 * `moveRequest` derives the new contract from the old one, works out the settlement, and previews
 * how the refund spreads over the new bills. `seedMoves` signs and pays leases in the past, then
 * moves them through `moveContract`, the same function that a real save can use. Each step runs in
 * a store set to its own time, so dates and payments fall where they would have.
 */
import { formatDate } from '@/core/date'
import type { MoveKind } from '@/areas/moves/codes'
import { moveKinds } from '@/areas/moves/codes'
import { ofNewRenter, successorOf } from '@/areas/moves/rules/successor'
import { addDays as dayAfter } from '@/areas/billPlan/rules/dates'
import { netOf } from '@/areas/endings/rules/settlement'
import { QuitType } from '@/areas/endings/codes'
import { fromView, toPayload, type ContractForm } from '@/areas/tenantContracts/rules/convert'
import { fieldDefaults } from '@/areas/tenantContracts/rules/fields'
import type { MoveRequest } from '@/areas/moves/api'
import { addDays, addMonths, at, HOUR, today } from '../../clock'
import type { Context } from '../../context'
import { dictionaryEntries } from '../../core/dictionaries'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { personOf } from '../accounts/sessions'
import { sampleEmployee } from '../approvals/seed'
import { planBills } from '../billPlan/generator'
import { collectBill, stateOf } from '../bills/bills'
import { settlementLines } from '../endings/lines'
import { leaverOf } from '../endings/state'
import { addCustomer } from '../people/customers'
import { signTenantContract } from '../tenantContracts/actions'
import type { TenantContract } from '../tenantContracts/model'
import { toView } from '../tenantContracts/view'
import { previewMove } from './carryOver'
import { moveContract } from './contracts'

export function contextOf(store: Store, employee: Employee): Context {
  const me = personOf(store, employee)
  return { store, me, visitor: me }
}

/** What the three screens send when the tenant leaves today, and nothing but `changes` is typed. */
export function moveRequest(
  context: Context,
  kind: MoveKind,
  old: TenantContract,
  changes: Partial<ContractForm>,
  isBreakDeduct: 0 | 1 = 1,
): MoveRequest {
  const { store } = context
  const quiteDate = formatDate(store.now())
  // The new contract begins on the day after the tenant leaves: leaving on the 10th means
  // beginning on the 11th, with no gap and no day charged twice.
  const days = { contractPid: old.id, beginTime: dayAfter(quiteDate, 1), today: quiteDate }
  // `changes` is spread last and so wins over what was taken from the old contract.
  const form = { ...successorOf(kind, fromView(toView(context, old)), days), ...changes }
  const payload = toPayload(form, fieldDefaults(form.modelType), [])
  const quit = {
    id: old.id,
    quiteDate,
    terminateType: QuitType.normal,
    terminateBizType: moveKinds[kind].terminateBizType,
  }
  const billDetails = settlementLines(store, leaverOf(store, 'tenantContract', old.id), quit)
  // The preview plans the new bills and spreads the settlement over them. Its result is what goes
  // into `addInfo`, so the carried amounts match the `billDetails` sent beside it, as a save
  // demands.
  const { addCalDtoList } = previewMove(planBills(payload), { quitBillDetailList: billDetails, isBreakDeduct })
  return {
    ...{ isBreakDeduct, payInfo: {}, carryOverMoney: netOf(billDetails) },
    ...{ changeReasonType: 1, changeReasonId: dictionaryEntries('customerChangeReason')[0]!.id },
    addInfo: { ...payload, billInfos: addCalDtoList },
    quitInfo: { ...quit, billDetails },
  }
}

/** A room change and a sublet of last week, and a room change that waits for approval, in a house that the company doesn't keep in the system. */
export function seedMoves(store: Store): void {
  const administrator = sampleEmployee(store, 'administrator')
  const agent = sampleEmployee(store, 'agent')
  const { tenantId, empId, deptId } = administrator
  const begin = addDays(today(store), -50)
  // These moves happen six days ago, while the leases begin 50 days ago, so each has run for 44
  // days within its first paid quarter.
  const context = contextOf(at(store, addDays(store.now(), -6)), administrator)

  function lease(name: string, phone: string, fullAddress: string) {
    const then = at(store, begin)
    // There is no room id, only an address in the details, because the house isn't kept in the
    // system.
    const contract = signTenantContract(then, {
      ...{ tenantId, begin, roomIds: [], price: 240_000, periodMonth: 3, signEmpId: empId },
      customerId: addCustomer(store, { tenantId, name, phone }).id,
      end: addDays(addMonths(begin, 12), -1),
      details: { deptId, fullAddress, maintainerId: agent.empId },
    })
    collectBill(then, { billId: contract.plannedBillIds[0]!, empId })
    return contract
  }
  // Moves the contract and then settles what has fallen due on both sides, so that a finished move
  // leaves no old debt in the sample data.
  function play(kind: MoveKind, old: TenantContract, changes: Partial<ContractForm>, carries: 0 | 1) {
    const { id } = moveContract(context, kind, moveRequest(context, kind, old, changes, carries))
    // What is due is judged by the present, not by the day of the move.
    const due = [old.id, id].flatMap(one => store.bills.by('source', one)).filter(bill => bill.due <= store.now())
    // Bills that the carry-over has paid in full have nothing outstanding and are skipped. The
    // others are booked at the time of the move.
    for (const bill of due) if (stateOf(store, bill).outstanding) collectBill(context.store, { billId: bill.id, empId })
  }

  const larger = { fullAddress: '望江公寓5幢602室', price: 290_000, deposit: 290_000 }
  play('change', lease('温以宁', '13900007311', '望江公寓5幢201室'), larger, 1)
  const colleague = ofNewRenter({ newRenterName: '陆星遥', newRenterPhone: '13900007313' })
  // Passing 0 carries nothing over: the refund and the new tenant's bills are settled apart.
  play('sublet', lease('程亦舟', '13900007312', '望江公寓5幢301室'), colleague, 0)

  // Submitted by the agent three hours ago and not played any further, so it stays open.
  const agents = contextOf(at(store, store.now() - 3 * HOUR), agent)
  const quieter = { fullAddress: '望江公寓5幢703室' }
  moveContract(
    agents,
    'change',
    moveRequest(agents, 'change', lease('江予安', '13900007314', '望江公寓5幢101室'), quieter),
  )
}
