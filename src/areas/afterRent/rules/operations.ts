import { buildMenu, type MenuEntry } from '@/core/menu'
import type { AfterRentApply } from '../api/applications'
import { applyKinds, ApplyStatus, type ApplyKind } from '../codes'
import { formatDay } from '@/core/date'
import type { HeldMarks } from '@/core/marks'

export type ApplyOperation = 'pass' | 'reject' | 'carryOut' | 'invalidate' | 'remove'
type Standing = Pick<AfterRentApply, 'status' | 'processingStatus'>

export function applyOperations(kind: ApplyKind, application: Standing, marks: HeldMarks) {
  const { mark, carryOut } = applyKinds[kind]
  const is =
    (...states: number[]) =>
    ({ status }: Standing) =>
      states.includes(status)
  const { waiting, passed, rejected } = ApplyStatus
  const entries: MenuEntry<Standing, ApplyOperation>[] = [
    { type: 'pass', name: '申请通过', icon: 'check', sort: 1, marks: [`${mark}_sqtg`], when: is(waiting) },
    { type: 'reject', name: '申请驳回', icon: 'x', sort: 2, marks: [`${mark}_sqbh`], when: is(waiting) },
    {
      type: 'carryOut',
      name: carryOut.name,
      icon: 'log-out',
      sort: 3,
      marks: [carryOut.mark],
      when: one => one.status === passed && !one.processingStatus,
    },
    { type: 'invalidate', name: '置为无效', icon: 'ban', sort: 4, marks: [`${mark}_zwwx`], when: is(passed, rejected) },
    { type: 'remove', name: '删除', icon: 'trash-2', sort: 5, marks: [`${mark}_sc`], when: is(ApplyStatus.void) },
  ]
  return buildMenu(entries, application, marks)
}

export const recordLabel = (kind: ApplyKind, recordType: number): string =>
  ['发起申请', '已通过', '已驳回', `已${applyKinds[kind].word}`, '无效', '无效', '无效'][recordType - 1] ?? '-'

/** What is asked for, as a label and a text. */
export const wishOf = (
  kind: ApplyKind,
  { quitTime, fullAddress = '', renewalPeriod = '' }: AfterRentApply,
): [string, string] =>
  kind === 'quit'
    ? ['预计离房日期', formatDay(quitTime)]
    : kind === 'change'
      ? ['目标地址', fullAddress]
      : ['续签时长', renewalPeriod]
