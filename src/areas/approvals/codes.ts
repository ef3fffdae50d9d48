import type { CodeOf, StateLooks } from '@/core/codes'

export const AuditStatus = { none: 0, running: 1, rejected: 5, withdrawn: 6, passed: 9 } as const
export type AuditStatus = CodeOf<typeof AuditStatus>

export const auditStates: StateLooks<Exclude<AuditStatus, typeof AuditStatus.none>> = {
  [AuditStatus.running]: { text: '审批中', tone: 'due' },
  [AuditStatus.rejected]: { text: '审批驳回', tone: 'overdue' },
  [AuditStatus.withdrawn]: { text: '已撤销', tone: 'off' },
  [AuditStatus.passed]: { text: '审批通过', tone: 'info' },
}

/** The viewer's part in an approval. */
export const AuditRelation = { none: 0, submitter: 1, approver: 2, both: 5 } as const
export type AuditRelation = CodeOf<typeof AuditRelation>

export const AuditResult = { pass: 1, reject: 2 } as const
export type AuditResult = CodeOf<typeof AuditResult>

/** What an approval is about. */
export const AuditScene = { tenantContract: 10, tenantVoid: 16, ownerQuit: 23 } as const
export type AuditScene = CodeOf<typeof AuditScene>
