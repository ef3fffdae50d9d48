import type { AuditStatus } from '@/areas/approvals/codes'

/** The approval that a record went through or waits for. */
export interface Approval {
  instanceId: string
  scene: number
  status: AuditStatus
  submitterId: string
  approverIds: string[]
}
