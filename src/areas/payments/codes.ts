import type { CodeOf, StateLooks } from '@/core/codes'

export const ApplicationStatus = { pending: 1, inPayment: 2, invalid: 5, paid: 9 } as const
export type ApplicationStatus = CodeOf<typeof ApplicationStatus>

export const applicationStates: StateLooks<ApplicationStatus> = {
  [ApplicationStatus.pending]: { text: '待付款', tone: 'overdue' },
  [ApplicationStatus.inPayment]: { text: '付款中', tone: 'info' },
  [ApplicationStatus.paid]: { text: '已付款', tone: 'let' },
  [ApplicationStatus.invalid]: { text: '无效', tone: 'off' },
}

/** `thirdStatus`: how far the payment platform has got. What it has accepted can't be called back. */
export const PlatformStatus = { waiting: 1, accepted: 2 } as const

export const AgentPayStatus = { unconfirmed: 1, pending: 2, inPayment: 3, failed: 4, invalid: 5, paid: 9 } as const
export type AgentPayStatus = CodeOf<typeof AgentPayStatus>

export const agentPayStatusNames: StateLooks<AgentPayStatus> = {
  [AgentPayStatus.unconfirmed]: { text: '待确认收款信息', tone: 'due' },
  [AgentPayStatus.pending]: { text: '待付款', tone: 'overdue' },
  [AgentPayStatus.inPayment]: { text: '付款中', tone: 'info' },
  [AgentPayStatus.failed]: { text: '付款失败', tone: 'overdue' },
  [AgentPayStatus.invalid]: { text: '无效', tone: 'off' },
  [AgentPayStatus.paid]: { text: '已付款', tone: 'let' },
}

/** `paymentMode`: whether the payee has a say in the account that is paid to. */
export const PaymentMode = { confirmedByPayee: 1, direct: 2 } as const
export type PaymentMode = CodeOf<typeof PaymentMode>

/** `handlingFeeBearer` */
export const FeePayer = { company: 1, payee: 2 } as const

export const OwnerParty = { managed: 31, leased: 32 } as const

/** `bizType` of what is paid out. It is a bill's, but for the two kinds of owners. */
export const payeeParties = new Map([
  [12, '项目'],
  [1, '房源'],
  [2, '租客'],
  [6, '入住'],
  [OwnerParty.managed, '业主 (轻托管)'],
  [OwnerParty.leased, '业主 (包租)'],
  [7, '员工'],
  [8, '多经'],
  [11, '短租'],
  [9, '其他'],
])

/** Who is told that an application was cancelled, and how. */
export const NoticeWho = { applicant: 1, maintainer: 2 } as const
export const NoticeType = { message: 1, sms: 2 } as const

export const BANK_REMARK_LENGTH = 32

/** `isPreIssue`; it reads the other way round than its name. */
export const PreIssue = { yes: 0, no: 1 } as const

export const ClaimStatus = { pending: 1, processing: 2, completed: 3, refused: 4, void: 5 } as const
export type ClaimStatus = CodeOf<typeof ClaimStatus>

export const claimStates: StateLooks<ClaimStatus> = {
  [ClaimStatus.pending]: { text: '待处理', tone: 'due' },
  [ClaimStatus.processing]: { text: '报销中', tone: 'let' },
  [ClaimStatus.completed]: { text: '已报销', tone: 'info' },
  [ClaimStatus.refused]: { text: '已拒绝', tone: 'overdue' },
  [ClaimStatus.void]: { text: '已作废', tone: 'off' },
}

/** `operationResult` */
export const ClaimVerdict = { refuse: 0, agree: 1 } as const
export type ClaimVerdict = CodeOf<typeof ClaimVerdict>

export const claimUploads = { bizType: 101, subBizType: 2, orderIndex: 1, isPrivate: 1 } as const

/** `sceneStatus`: a transaction that is still to be confirmed holds the payment. */
export const PaymentScene = { free: 0, held: 1 } as const
