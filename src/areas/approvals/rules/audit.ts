import { isOneOf, type MenuEntry } from '@/core/menu'
import { AuditRelation, AuditStatus } from '../codes'

/** What every record says about its approval. */
export interface Audited {
  /** An `AuditStatus`; missing where nobody has to approve. */
  auditStatus?: number
  auditInstanceId?: string
  auditRelationType?: number
}

/** Some gateways leave the state of no approval empty. */
export const isFree = ({ auditStatus }: Audited) =>
  isOneOf<number>(auditStatus || AuditStatus.none, AuditStatus.none, AuditStatus.passed)
export const isUnderApproval = (record: Audited) => record.auditStatus === AuditStatus.running
export const isRefused = (record: Audited) => isOneOf(record.auditStatus, AuditStatus.rejected, AuditStatus.withdrawn)
export const isSubmitter = (record: Audited) =>
  isOneOf(record.auditRelationType, AuditRelation.submitter, AuditRelation.both)
export const isApprover = (record: Audited) =>
  isOneOf(record.auditRelationType, AuditRelation.approver, AuditRelation.both)

const submits = (record: Audited) => isUnderApproval(record) && !!record.auditInstanceId && isSubmitter(record)
const approves = (record: Audited) => isUnderApproval(record) && !!record.auditInstanceId && isApprover(record)

export type ApprovalOperation = 'urge' | 'undo' | 'passedOk' | 'turnDown'

export const approvalEntries: readonly MenuEntry<Audited, ApprovalOperation>[] = [
  { type: 'urge', name: '催办', icon: 'bell-ring', sort: 4, when: submits },
  { type: 'undo', name: '撤销', icon: 'undo-2', sort: 3, when: submits },
  { type: 'passedOk', name: '审批通过', icon: 'circle-check', sort: 1, when: approves },
  { type: 'turnDown', name: '审批驳回', icon: 'circle-x', sort: 2, when: approves },
]

const urgeFirst: Record<ApprovalOperation, number> = { passedOk: 1, turnDown: 2, urge: 3, undo: 4 }
/** For the records whose submitters have nothing else to do with them: then urging is the main button, not withdrawing. */
export const leadingApprovalEntries = approvalEntries.map(entry => ({ ...entry, sort: urgeFirst[entry.type] }))
