import { CertificationStatus, CertificationType } from '../codes'

/** How an enterprise proved itself to the platform, in the words and tones of tags. */
export interface CertificationState {
  text: string
  tone: 'info' | 'due' | 'overdue'
}

/** `type` names what was certified, an enterprise or an individual landlord. */
export function certificationState(auditStatus: number | undefined, type?: number): CertificationState {
  if (!auditStatus) return { text: '未认证', tone: 'overdue' }
  if (auditStatus === CertificationStatus.underReview) return { text: '审核中', tone: 'due' }
  if (auditStatus !== CertificationStatus.certified) return { text: '审核驳回', tone: 'overdue' }
  return {
    text:
      type === CertificationType.enterprise
        ? '企业认证'
        : type === CertificationType.individual
          ? '个人房东'
          : '已认证',
    tone: 'info',
  }
}
