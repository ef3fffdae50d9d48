import type { CodeOf, StateLooks } from '@/core/codes'

/** Of a tenant's application to quit, change rooms, extend, sublet or move in. */
export const ApplyStatus = { waiting: 1, passed: 2, rejected: 3, void: 9 } as const
export type ApplyStatus = CodeOf<typeof ApplyStatus>

export const applyStates: StateLooks<ApplyStatus> = {
  [ApplyStatus.waiting]: { text: '待处理', tone: 'overdue' },
  [ApplyStatus.passed]: { text: '已通过', tone: 'info' },
  [ApplyStatus.rejected]: { text: '已驳回', tone: 'off' },
  [ApplyStatus.void]: { text: '无效', tone: 'off' },
}

/** `recordType`: a step in an application's history. */
export const ApplyRecordType = { applied: 1, passed: 2, rejected: 3, carriedOut: 4, void: 5 } as const

/** What tells the kinds of application apart. `mark` is the right to see them, and without its "_ck" the stem of the other rights. */
export const applyKinds = {
  quit: {
    word: '退租',
    mark: 'mk_room_quit_apply',
    carryOut: { name: '办理退房', mark: 'mk_room_quit_apply_bltf' },
    decidedLabels: ['已通过', '已驳回'],
    detail: 'pages/contractSubcontract/cancelroom/detail',
  },
  change: {
    word: '换房',
    mark: 'mk_room_change_apply',
    carryOut: { name: '办理换房', mark: 'mk_room_change_apply_blhf' },
    decidedLabels: ['已处理', '驳回'],
    detail: 'pages/contractSubcontract/changeroom/detail',
  },
  extend: {
    word: '续租',
    mark: 'mk_room_extend_apply',
    carryOut: { name: '办理续租', mark: 'mk_room_extend_apply_blxz' },
    decidedLabels: ['已通过', '已驳回'],
    detail: 'pages/contractSubcontract/extendroom/detail',
  },
  sublet: {
    word: '转租',
    mark: 'mk_room_sublet_apply_ck',
    carryOut: { name: '办理转租', mark: 'mk_room_sublet_apply_blzz' },
    decidedLabels: ['已通过', '已驳回'],
    detail: 'pages/workorder/subletApply/detail',
  },
  checkIn: {
    word: '入住',
    mark: 'mk_room_check_in_apply_ck',
    /** Passing it agrees on the hour, and that is all. */
    carryOut: undefined,
    decidedLabels: ['已通过', '已驳回'],
    detail: 'pages/workorder/checkInApply/detail',
  },
} as const

export type ApplyKind = keyof typeof applyKinds

/** `changeReasonType`: whether a room change is the tenant's doing. */
export const ChangeCause = { customer: 1, other: 2 } as const
