import type { HeldMarks } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry, type OperationItem } from '@/core/menu'
import {
  approvalEntries,
  isRefused,
  isUnderApproval,
  type ApprovalOperation,
  type Audited,
} from '@/areas/approvals/rules/audit'
import { CheckInModel, CheckInStatus, CheckOutConfirmer } from '../codes'

export interface CheckInState extends Audited {
  status?: number
  /** 1: fees are charged. */
  deduction?: number
  isEvaluated?: number
  signFlag?: number
  modelType?: number
  contractId?: string
  perfectInfo?: { quiteConfirmType?: number }
}

export type CheckInOperation =
  | ApprovalOperation
  | 'change'
  | 'checkOut'
  | 'marker'
  | 'voided'
  | 'evaluation'
  | 'confirmed'
  | 'delete'
  | 'signature'
  | 'userInfo'
  | 'property'
  | 'billInfo'

/** No approval stands in the way, neither a running one nor a refusal. */
const isSettled = (checkIn: CheckInState) => !isUnderApproval(checkIn) && !isRefused(checkIn)
const isLivedIn = (checkIn: CheckInState) => isSettled(checkIn) && checkIn.status === CheckInStatus.checkedIn

const entries: readonly MenuEntry<CheckInState, CheckInOperation>[] = [
  { type: 'change', name: '换房', marks: ['mk_house_chec_in_hf'], icon: 'arrow-left-right', sort: 2, when: isLivedIn },
  { type: 'checkOut', name: '退房', marks: ['mk_house_chec_in_tf'], icon: 'door-open', sort: 3, when: isLivedIn },
  {
    type: 'marker',
    name: checkIn => (checkIn.deduction === 1 ? '标记不扣费' : '标记扣费'),
    marks: ['mk_house_chec_in_msfbj'],
    icon: 'tag',
    sort: 5,
    when: checkIn => checkIn.status === CheckInStatus.checkedIn,
  },
  {
    type: 'voided',
    name: '作废',
    marks: ['mk_house_chec_in_zwwx'],
    icon: 'ban',
    sort: 98,
    when: checkIn =>
      isOneOf(checkIn.status, CheckInStatus.checkedIn, CheckInStatus.checkedOut) && !isUnderApproval(checkIn),
  },
  {
    type: 'evaluation',
    name: '邀请评价',
    marks: ['mk_house_chec_in_yqpj'],
    icon: 'star',
    sort: 97,
    when: checkIn => isLivedIn(checkIn) && checkIn.isEvaluated === 0,
  },
  {
    type: 'confirmed',
    name: '邀请确认',
    marks: ['mk_house_chec_in_yqtfqr'],
    icon: 'mail-check',
    sort: 96,
    when: checkIn =>
      isSettled(checkIn) &&
      checkIn.status === CheckInStatus.checkedOut &&
      (checkIn.modelType === CheckInModel.alone || !checkIn.contractId) &&
      isOneOf(checkIn.perfectInfo?.quiteConfirmType, CheckOutConfirmer.occupant, CheckOutConfirmer.lessor),
  },
  {
    type: 'delete',
    name: '删除',
    marks: ['mk_house_chec_in_sc'],
    icon: 'trash-2',
    sort: 99,
    when: checkIn => checkIn.status === CheckInStatus.void && !isUnderApproval(checkIn),
  },
  {
    type: 'signature',
    name: '邀请签字',
    marks: ['mk_house_chec_in_yqqz'],
    icon: 'signature',
    sort: 1,
    when: checkIn => isSettled(checkIn) && checkIn.signFlag === 1,
  },
  { type: 'userInfo', name: '入住人信息', icon: 'user-round', sort: 5, when: isSettled },
  { type: 'property', name: '物业交割', icon: 'clipboard-check', sort: 6, when: isSettled },
  { type: 'billInfo', name: '入住账单', icon: 'receipt-text', sort: 7, when: isSettled },
  ...approvalEntries,
]

export const getCheckInPermissions = (checkIn: CheckInState, marks: HeldMarks): OperationItem<CheckInOperation>[] =>
  buildMenu(entries, checkIn, marks)
