import { AuditScene } from '@/areas/approvals/codes'
import type { MoveRequest } from '@/areas/moves/api'
import type { Store } from '../../store'
import { defineScene } from '../approvals/scenes'
import { billsOfEnding } from '../endings/state'
import { quitTenantContract } from '../tenantContracts/actions'
import { flowsOn, handBackResidents, resumeOld, voidFlows } from './undoing'

/** What the approval keeps, so that a refused move can be begun again as it was. */
export type Asked = { originalContractId: string; request?: MoveRequest }

/** The new contract leaves the books with all its bills, and the old one stands as before. */
function undo(store: Store, id: string, empId: string, reason: string): void {
  const [contract, move] = [store.tenantContracts.get(id)!, store.moves.get(id)!]
  const own = [...store.bills.by('source', id)]
  const bills = [...own, ...billsOfEnding(store, move.fromId)]
  voidFlows(store, bills, flowsOn(store, bills), empId, reason)
  handBackResidents(store, move)
  quitTenantContract(store, { id, how: 'void', reason, empId })
  for (const bill of own) store.bills.remove(bill)
  for (const coupon of store.heldCoupons.all())
    if (own.some(bill => bill.id === coupon.billId)) coupon.billId = undefined
  store.tenantContracts.remove(contract)
  resumeOld(store, move, empId)
}

/** A move holds from its save on, since the tenant moves in at once; a refusal undoes it. */
const sceneFor = (id: AuditScene) =>
  defineScene<Asked>(id, {
    forgetsRefusal: true,
    contracts: ({ bizId, data }) => ({ originalBizId: data.originalContractId, newBizId: bizId }),
    facts: (_store, { bizId }) => ({ contractId: bizId }),
    refused: (store, { bizId, submitterId }, how) =>
      undo(store, bizId, submitterId, how === 'rejected' ? '审批驳回' : '审批撤销'),
  })

export const moveScenes = { change: sceneFor(AuditScene.roomChange), sublet: sceneFor(AuditScene.sublet) }
