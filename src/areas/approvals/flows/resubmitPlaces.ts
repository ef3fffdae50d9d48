/*
 * Turns a refused record into the place of the form that can send it anew, chosen by the scene of
 * its approval. `useApprovalActions` asks here when the screen gives no place of its own, and
 * hands the result to `beginResubmission`. The query names differ from form to form, since each
 * page is given its own set.
 */
import { placeAt, type Place } from '@/core/navigation'
import { AuditScene } from '../codes'
import type { RefusedRecord } from '../rules/resubmission'

/** The form in which a refused record is mended. `returnPageNum` says how many screens it goes back after its save. */
export function resubmitRouteByScene(record: RefusedRecord, returnPageNum = 1): Place | undefined {
  const { bizId: id, contractId = '', contratBreakId, houseScopeType, checkInId = '' } = record
  // Without an id no form could load the record, so this ends before the scene is looked at.
  if (!id) return undefined
  // `||` passes over an empty string too, so a blank `deptId` gives way to the submitter's; the
  // defaults above replace nothing but undefined.
  const deptId = record.deptId || record.submitterDeptId || ''
  const reset = { renew: 'renew', id, contractResetStatus: 'contractResetStatus', addType: 'addType' } as const
  const order = { id, deptId, isResubmit: true } as const
  switch (record.bizScene) {
    case AuditScene.tenantContract:
      return placeAt('pages/contract/tenant/addTenantContract', reset)
    case AuditScene.tenantQuit:
      // Here `id` is the contract's and not the record's own, as for an owner's quit below.
      // `refusedRecord` fills `contractId` with the approval's id where the record has none.
      return placeAt('pages/contract/tenant/cancelRent', {
        renew: 'cancelRent',
        resubmit: 1,
        id: contractId,
        contratBreakId,
      })
    case AuditScene.ownerContract:
      return placeAt('pages/ownerContract/addOwnerContract', reset)
    case AuditScene.ownerQuit:
      return placeAt('pages/ownerContract/cancelRent', { resubmit: 1, id: contractId, houseScopeType })
    case AuditScene.paymentApply:
      // `returnPageNum` reaches just the pages whose query lists it; for the other scenes the
      // argument has no effect.
      return placeAt('pages/paymentApply/restartApply', { id, returnPageNum })
    case AuditScene.reimbursement:
      return placeAt('pages/reimbursement/addReimbursement', { type: 'editIndex', returnPageNum, id })
    case AuditScene.billEntry:
      return placeAt('pages/bill/editBill', { id, editType: 'resubmit' })
    case AuditScene.reservation:
      return placeAt('pages/reserve/addReserve', {
        pathType: 'reserve',
        isResubmit: true,
        returnPageNum,
        reserveId: id,
      })
    case AuditScene.distribution:
      return placeAt('pages/workorder/distribution/add', { id, returnPageNum, addType: 'again', deptId })
    case AuditScene.repair:
      return placeAt('pages/workorder/repair/add', order)
    case AuditScene.clean:
      return placeAt('pages/workorder/cleaning/add', order)
    case AuditScene.universal:
      return placeAt('pages/workorder/universal/add', order)
    case AuditScene.checkIn:
      // A check-in is itself the record, so its id goes out as `checkInId`, while a check-out
      // passes the id of the check-in it belongs to.
      return placeAt('pages/checkin/addCheckin', { resubmit: 1, checkInId: id })
    case AuditScene.checkOut:
      return placeAt('pages/checkin/quit', { resubmit: 1, checkInId })
    // A scene without a form yields undefined, just as a missing id does.
    default:
      return undefined
  }
}
