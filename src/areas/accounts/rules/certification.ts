/** How an enterprise proved itself to the platform, in the words and tones of tags. */
export interface CertificationState {
  text: string
  tone: 'info' | 'due' | 'overdue'
}

export const ENTERPRISE = 1
export const INDIVIDUAL = 2

/** `type` names what was certified, an enterprise or an individual landlord. */
export function certificationState(auditStatus: number | undefined, type?: number): CertificationState {
  if (auditStatus === 0) return { text: '未认证', tone: 'overdue' }
  if (auditStatus === 1) return { text: '审核中', tone: 'due' }
  if (auditStatus !== 2) return { text: '审核驳回', tone: 'overdue' }
  return { text: type === ENTERPRISE ? '企业认证' : type === INDIVIDUAL ? '个人房东' : '已认证', tone: 'info' }
}
