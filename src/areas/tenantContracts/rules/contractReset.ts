import { AuditStatus } from '@/areas/approvals/codes'

export const CONTRACT_RESET_DECISION_TIP = '审批通过的合同不支持重置，请联系管理员'

/** An approved contract may be reset unless the company has switched that off. */
export const allowsReset = (
  contract: { auditStatus?: number },
  decision: { onOff: number | null } | undefined,
): boolean => contract.auditStatus !== AuditStatus.passed || decision?.onOff !== 0
