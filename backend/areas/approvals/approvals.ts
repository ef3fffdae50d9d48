import type { Audit } from '../../../src/areas/houses/api/view'
import type { Store } from '../../store'
import type { Person } from '../accounts/model'
import { staffOf } from '../houses/staff'
import type { Approval } from '../business/model'

const RUNNING = 1

/** The approval of a record, seen by the person who asks: 1 submits, 2 approves, 5 both. */
export function auditOf(store: Store, { employee }: Person, approval: Approval | undefined): Audit {
  if (!approval) return { auditStatus: 0, auditRelationType: 0, auditEmpNameList: [] }
  const submits = approval.submitterId === employee.empId
  const approves = approval.status === RUNNING && approval.approverIds.includes(employee.empId)
  return {
    auditStatus: approval.status,
    auditInstanceId: approval.instanceId,
    auditBizScene: approval.scene,
    auditRelationType: submits && approves ? 5 : submits ? 1 : approves ? 2 : 0,
    auditEmpNameList: approval.approverIds.map(empId => staffOf(store, empId).name),
  }
}
