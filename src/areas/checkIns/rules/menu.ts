import type { HeldMarks } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry, type OperationItem } from '@/core/menu'
import {
  approvalEntries,
  isRefused,
  isUnderApproval,
  type ApprovalOperation,
  type Audited,
} from '@/areas/approvals/rules/audit'
import { CheckInModel, CheckInStatus, CheckOutConfirmer, SignFlag } from '../codes'
import { isOfContract } from './record'

export interface CheckInState extends Audited {
  status?: number
  /** 1: fees are charged. */
  deduction?: number
  isEvaluated?: number
  signFlag?: number
  modelType?: number
  contractId?: string
  isShowSign?: number
  quiteSignFlag?: number
  smartDeviceOpenButtonShow?: boolean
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
  | 'extend'
  | 'restore'
  | 'openDevices'

/** No approval stands in the way, neither a running one nor a refusal. */
const isSettled = (checkIn: CheckInState) => !isUnderApproval(checkIn) && !isRefused(checkIn)
const awaitsConfirmation = ({ status, perfectInfo }: CheckInState) =>
  status === CheckInStatus.checkedOut &&
  isOneOf(perfectInfo?.quiteConfirmType, CheckOutConfirmer.occupant, CheckOutConfirmer.lessor)
const isLivedIn = (checkIn: CheckInState) => isSettled(checkIn) && checkIn.status === CheckInStatus.checkedIn

type Entry = MenuEntry<CheckInState, CheckInOperation>

const entries: readonly Entry[] = [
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
      awaitsConfirmation(checkIn) &&
      (checkIn.modelType === CheckInModel.alone || !checkIn.contractId),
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

/** The menu of a check-in among a house's records. */
export const getCheckInPermissions = (checkIn: CheckInState, marks: HeldMarks): OperationItem<CheckInOperation>[] =>
  buildMenu(entries, checkIn, marks)

const asInMenu = (type: CheckInOperation, more: Pick<Entry, 'sort' | 'when'>): Entry => ({
  ...entries.find(entry => entry.type === type)!,
  ...more,
})

const awaitsSignature = (checkIn: CheckInState) =>
  checkIn.status === CheckInStatus.checkedOut
    ? checkIn.quiteSignFlag === 1 && !awaitsConfirmation(checkIn)
    : checkIn.status === CheckInStatus.checkedIn && checkIn.signFlag === SignFlag.awaited
const invites = (checkIn: CheckInState) => isSettled(checkIn) && checkIn.isShowSign === 1

const barEntries: readonly Entry[] = [
  { type: 'extend', name: '续住', marks: ['mk_house_chec_in_xrz'], icon: 'calendar-plus', sort: 0, when: isLivedIn },
  {
    type: 'restore',
    name: '退房还原',
    marks: ['mk_house_chec_in_tfhy'],
    icon: 'undo-2',
    sort: 0,
    when: checkIn => isSettled(checkIn) && checkIn.status === CheckInStatus.checkedOut && !isOfContract(checkIn),
  },
  asInMenu('checkOut', { sort: 1 }),
  asInMenu('change', { sort: 2 }),
  {
    type: 'openDevices',
    name: '智能设备开户',
    marks: ['mk_house_chec_in_znsbkh'],
    icon: 'gauge',
    sort: 2,
    when: checkIn => isSettled(checkIn) && !!checkIn.smartDeviceOpenButtonShow,
  },
  asInMenu('marker', { sort: 3 }),
  asInMenu('voided', { sort: 4 }),
  asInMenu('delete', { sort: 5 }),
  asInMenu('signature', { sort: 6, when: checkIn => invites(checkIn) && awaitsSignature(checkIn) }),
  asInMenu('confirmed', { sort: 7, when: checkIn => invites(checkIn) && awaitsConfirmation(checkIn) }),
  asInMenu('evaluation', { sort: 8 }),
]

/** The bar of its detail. */
export const checkInOperations = (checkIn: CheckInState, marks: HeldMarks): OperationItem<CheckInOperation>[] =>
  buildMenu(barEntries, checkIn, marks)

/** Its people, fees and terms can be changed. A refused check-in is changed by submitting it anew. */
export const isChangeable = (checkIn: CheckInState): boolean => isLivedIn(checkIn) && !isOfContract(checkIn)
