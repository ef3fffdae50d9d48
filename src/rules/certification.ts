/** How an enterprise proved itself to the platform, in the words and tones of tags. */
export interface CertificationState {
  text: string
  tone: 'let' | 'due' | 'overdue'
}

export const INDIVIDUAL = 2

/** `type` names what was certified: 1 enterprise, 2 individual landlord. */
export function certificationState(auditStatus: number | undefined, type?: number): CertificationState {
  if (auditStatus === 0) return { text: '未认证', tone: 'overdue' }
  if (auditStatus === 1) return { text: '审核中', tone: 'due' }
  if (auditStatus !== 2) return { text: '审核驳回', tone: 'overdue' }
  return { text: type === 1 ? '企业认证' : type === INDIVIDUAL ? '个人房东' : '已认证', tone: 'let' }
}
