import { ApprovalList, AuditStatus } from '../codes'

/** What a list is narrowed to when the centre opens with it. */
export const openingCriteria: Partial<Record<ApprovalList, Record<string, number>>> = {
  [ApprovalList.submitted]: { status: AuditStatus.running },
  [ApprovalList.copied]: { isViewed: 0 },
}
