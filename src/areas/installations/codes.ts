import type { CodeOf, StateLooks } from '@/core/codes'

export const ReportStatus = { pending: 1, processing: 2, completed: 4, withdraw: 5, invalid: 6 } as const
export type ReportStatus = CodeOf<typeof ReportStatus>

export const reportStates: StateLooks<ReportStatus> = {
  [ReportStatus.pending]: { text: '待处理', tone: 'overdue' },
  [ReportStatus.processing]: { text: '处理中', tone: 'let' },
  [ReportStatus.completed]: { text: '已完成', tone: 'info' },
  [ReportStatus.withdraw]: { text: '已撤回', tone: 'off' },
  [ReportStatus.invalid]: { text: '已作废', tone: 'off' },
}

export const DeviceContractStatus = { signing: 1, inRent: 2, expired: 3, obsoleted: 4 } as const
export type DeviceContractStatus = CodeOf<typeof DeviceContractStatus>

export const deviceContractStates: StateLooks<DeviceContractStatus> = {
  [DeviceContractStatus.signing]: { text: '待签字', tone: 'due' },
  [DeviceContractStatus.inRent]: { text: '合约中', tone: 'info' },
  [DeviceContractStatus.expired]: { text: '已到期', tone: 'overdue' },
  [DeviceContractStatus.obsoleted]: { text: '已作废', tone: 'off' },
}

export const StageStatus = { open: 1, settled: 2 } as const
export type StageStatus = CodeOf<typeof StageStatus>

export const stageStates: StateLooks<StageStatus> = {
  [StageStatus.open]: { text: '待付', tone: 'due' },
  [StageStatus.settled]: { text: '已结算', tone: 'let' },
}

/** `paymentType` of a payment, and `payType` of a contract. */
export const StagePayment = { manual: 1, split: 2 } as const
export const stagePaymentNames: Record<number, string> = {
  [StagePayment.manual]: '人工付款',
  [StagePayment.split]: '自动分账',
}

/** `payPattern`: the months from one stage to the next. */
export const payPatternNames: Record<number, string> = { 1: '月付', 3: '季付', 6: '半年付', 12: '年付' }

/** `certPlatform`: where a device contract is signed. */
export const SignPlatform = { webPage: 1, plugin: 2 } as const
