// Takes a move back: after its approval was refused, or when the contract that it made is voided.
import { fail } from '../../context'
import type { Store } from '../../store'
import { cancelApproval } from '../approvals/actions'
import { dropOpenBills, voidFlow } from '../bills/bills'
import type { Bill, Flow } from '../bills/model'
import { billIdsOf, stateOf, validFlows } from '../bills/state'
import { takeBack } from '../endings/actions'
import { billsOfEnding } from '../endings/state'
import { handOnResidents } from '../tenantContracts/actions'
import { isLetAgain } from '../tenantContracts/afterQuit'
import { carryOverMethod } from './carryOver'
import type { Move } from './model'

export const flowsOn = (store: Store, bills: readonly Bill[]): Flow[] => [
  ...new Set(bills.flatMap(bill => validFlows(store, bill))),
]

const isCarryOver = ({ methodId }: Flow) => methodId === carryOverMethod

export function voidFlows(store: Store, bills: readonly Bill[], flows: readonly Flow[], empId: string, reason: string) {
  if (bills.some(bill => stateOf(store, bill).isUnderWay)) fail('存在处理中的收付款，请先处理')
  for (const flow of flows) {
    if (billIdsOf(flow).some(id => !bills.includes(store.bills.get(id)!))) fail('流水还结算了其他账单，请先作废流水')
    cancelApproval(store, flow.id)
    voidFlow(store, flow, empId, reason)
  }
}

/** Before the new contract ends: those who never moved belong to the old one again. */
export function handBackResidents(store: Store, { id, fromId, keptRoomIds }: Move): void {
  const contract = { ...store.tenantContracts.get(id)!, roomIds: keptRoomIds }
  handOnResidents(store, contract, store.tenantContracts.get(fromId)!)
}

/** Lets the old contract run again. The new one has ended by now, and the settlement has no flows left. */
export function resumeOld(store: Store, move: Move, empId: string): void {
  if (isLetAgain(store, store.tenantContracts.get(move.fromId)!)) fail('原房源已再次出租或入住，无法还原原合同')
  takeBack(store, store.endings.get(move.fromId)!, empId)
  store.moves.remove(move)
}

/** The move that made this contract, as long as voiding it can bring the old one back: no real money has settled that. */
export function undoableMove(store: Store, id: string): Move | undefined {
  const move = store.moves.get(id)
  const old = store.tenantContracts.get(move?.fromId)
  if (!move || !old || !store.endings.get(old.id) || isLetAgain(store, old, id)) return undefined
  return flowsOn(store, billsOfEnding(store, old.id)).every(isCarryOver) ? move : undefined
}

/** After the new contract was voided: what was carried over goes back, and what was really paid stays in the books. */
export function undoVoidedMove(store: Store, move: Move, empId: string): void {
  const bills = [...store.bills.by('source', move.id), ...billsOfEnding(store, move.fromId)]
  voidFlows(store, bills, flowsOn(store, bills).filter(isCarryOver), empId, '合同作废，还原原合同')
  dropOpenBills(store, move.id)
  resumeOld(store, move, empId)
}
