/*
 * Sums up a record's approval for one viewer: its status, who its approvers are, and how the
 * viewer stands to it. auditOf works out two yes-or-no facts about the viewer, and relationOf
 * turns them into a single code.
 */
import type { Audit } from '@/areas/approvals/api'
import { AuditRelation, AuditStatus } from '@/areas/approvals/codes'
import type { Store } from '../../store'
import type { Person } from '../accounts/model'
import { staffOf } from '../houses/staff'
import type { Approval } from './model'

function relationOf(submits: boolean, approves: boolean): AuditRelation {
  if (submits) return approves ? AuditRelation.both : AuditRelation.submitter
  return approves ? AuditRelation.approver : AuditRelation.none
}

/** The approval of a record, seen by the person who asks. */
export function auditOf(store: Store, { employee }: Person, approval: Approval | undefined): Audit {
  // A record without an approval still gets a full answer, with the none codes and no names.
  if (!approval) return { auditStatus: AuditStatus.none, auditRelationType: AuditRelation.none, auditEmpNameList: [] }
  const submits = approval.submitterId === employee.empId
  // Being an approver counts only while the approval is running. Afterwards a listed approver who
  // didn't submit it gets none, and one who did gets submitter instead of both.
  const approves = approval.status === AuditStatus.running && approval.approverIds.includes(employee.empId)
  return {
    auditStatus: approval.status,
    auditInstanceId: approval.instanceId,
    auditBizScene: approval.scene,
    auditRelationType: relationOf(submits, approves),
    auditEmpNameList: approval.approverIds.map(empId => staffOf(store, empId).name),
  }
}
