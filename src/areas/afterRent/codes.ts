import type { CodeOf, StateLooks } from '@/core/codes'

/** Of a tenant's application to quit, change rooms, extend or sublet. */
export const ApplyStatus = { waiting: 1, passed: 2, rejected: 3, void: 9 } as const
export type ApplyStatus = CodeOf<typeof ApplyStatus>

export const applyStates: StateLooks<ApplyStatus> = {
  [ApplyStatus.waiting]: { text: '待处理', tone: 'overdue' },
  [ApplyStatus.passed]: { text: '已通过', tone: 'let' },
  [ApplyStatus.rejected]: { text: '已驳回', tone: 'due' },
  [ApplyStatus.void]: { text: '无效', tone: 'off' },
}

/** `recordType`: a step in an application's history. */
export const ApplyRecordType = { applied: 1, passed: 2, rejected: 3, carriedOut: 4, void: 5 } as const
