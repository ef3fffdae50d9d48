import { lengthText } from '@/areas/billPlan/rules/dates'
import { stateLook, type StateLook } from '@/core/codes'
import { buildMenu, type MenuEntry } from '@/core/menu'
import type { AfterRentApply, Arrival } from '../api/applications'
import { applyKinds, ApplyRecordType, applyStates, ApplyStatus, type ApplyKind } from '../codes'
import { formatDay, formatMoment, timeTodate } from '@/core/date'
import type { HeldMarks } from '@/core/marks'

export type ApplyOperation = 'pass' | 'reject' | 'carryOut' | 'invalidate' | 'remove'
type Standing = Pick<AfterRentApply, 'status' | 'processingStatus'>
type WithoutSee<Mark> = Mark extends `${infer Before}_ck` ? Before : Mark
type Stem = WithoutSee<(typeof applyKinds)[ApplyKind]['mark']>

export function applyOperations(kind: ApplyKind, application: Standing, marks: HeldMarks) {
  const { carryOut } = applyKinds[kind]
  const mark = applyKinds[kind].mark.replace(/_ck$/, '') as Stem
  const is =
    (...states: number[]) =>
    ({ status }: Standing) =>
      states.includes(status)
  const { waiting, passed, rejected } = ApplyStatus
  const step = kind === 'checkIn' ? '审核' : '申请'
  const entries: MenuEntry<Standing, ApplyOperation>[] = [
    { type: 'pass', name: `${step}通过`, icon: 'check', sort: 1, marks: [`${mark}_sqtg`], when: is(waiting) },
    { type: 'reject', name: `${step}驳回`, icon: 'x', sort: 2, marks: [`${mark}_sqbh`], when: is(waiting) },
    {
      type: 'carryOut',
      name: carryOut?.name ?? '',
      icon: 'log-out',
      sort: 3,
      marks: carryOut && [carryOut.mark],
      when: one => !!carryOut && one.status === passed && !one.processingStatus,
    },
    {
      type: 'invalidate',
      name: '置为无效',
      icon: 'ban',
      // A sublet's bar begins with the step that carries it out; the others end with theirs.
      sort: kind === 'sublet' ? 2 : 4,
      marks: [`${mark}_zwwx`],
      when: is(passed, rejected),
    },
    { type: 'remove', name: '删除', icon: 'trash-2', sort: 5, marks: [`${mark}_sc`], when: is(ApplyStatus.void) },
  ]
  return buildMenu(entries, application, marks)
}

/** Why a passed application can't be carried out now. Gateways needn't give a reason. */
export const refusalOf = (kind: ApplyKind, { notAllowReason }: { notAllowReason?: string } = {}): string =>
  notAllowReason || `该申请暂不可${applyKinds[kind].carryOut?.name}`

export function recordLabel(kind: ApplyKind, recordType: number): string {
  if ([5, 6, 7, 9].includes(recordType)) return '无效'
  const done = kind === 'extend' ? '续签' : applyKinds[kind].word
  return ['发起申请', '已通过', '已驳回', `已${done}`][recordType - 1] ?? '-'
}

/** Where the applicant lives. The address of a change is the one to move to, and some records name only the room. */
export const homeOf = (kind: ApplyKind, { fullAddress, roomName }: AfterRentApply): string =>
  (kind !== 'change' && fullAddress) || roomName

/** What was carried out says so, in the list and in the detail. */
export const applyLook = (kind: ApplyKind, { processingStatus, status, statusName }: AfterRentApply): StateLook =>
  processingStatus && status === ApplyStatus.passed
    ? { tone: 'off', text: recordLabel(kind, ApplyRecordType.carriedOut) }
    : stateLook(applyStates, status, statusName)

export const arrivalText = ({ beginTime, endTime }: Arrival): string =>
  beginTime && endTime ? `${formatMoment(beginTime)}-${timeTodate('H:i', endTime)}` : ''

/** What is asked for, as a label and a text. */
export function wishOf(kind: ApplyKind, application: AfterRentApply): [string, string] {
  const { quitTime, targetFullAddress, fullAddress = '', subletTime } = application
  const { rentYear = 0, rentMonth = 0, renewalPeriod } = application
  const wishes: Record<ApplyKind, [string, string]> = {
    quit: ['预计离房日期', formatDay(quitTime)],
    change: ['目标地址', targetFullAddress || fullAddress],
    extend: ['续签时长', renewalPeriod || lengthText({ year: rentYear, month: rentMonth, day: 0 })],
    sublet: ['转租交接日', formatDay(subletTime)],
    checkIn: ['预计入住时间', arrivalText(application)],
  }
  return wishes[kind]
}
