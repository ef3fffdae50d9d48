/*
 * Supplies the filter choices for lists of applications: spans of days, and states worded for the
 * kind of application.
 */
import { all, custom, days } from '@/components/filter/quickOptions'
import type { OptionFilter } from '@/components/filter/types'
import { applyKinds, ApplyStatus, type ApplyKind } from '../codes'

/**
 * Offsets count from today and include it, so -6 to 0 makes seven days and -29 to 0 thirty.
 */
export const pastDays = [all, days('今天', 0), days('近7天', -6, 0), days('近30天', -29, 0), custom]

export function statusFilter(kind: ApplyKind): OptionFilter {
  // The order matters: passed first, then rejected. Only the wording differs by kind, as 已处理 for a
  // change; the values sent stay the same.
  const [passed, rejected] = applyKinds[kind].decidedLabels
  return {
    key: 'status',
    title: '状态',
    list: [
      all,
      { label: '待处理', value: ApplyStatus.waiting },
      { label: passed, value: ApplyStatus.passed },
      { label: rejected, value: ApplyStatus.rejected },
      { label: '无效', value: ApplyStatus.void },
    ],
  }
}
