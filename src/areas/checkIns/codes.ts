import type { CodeOf, StateLooks } from '@/core/codes'

export const CheckInStatus = { checkedIn: 1, checkedOut: 2, void: 3 } as const
export type CheckInStatus = CodeOf<typeof CheckInStatus>

export const checkInStates: StateLooks<CheckInStatus> = {
  [CheckInStatus.checkedIn]: { text: '已入住', tone: 'info' },
  [CheckInStatus.checkedOut]: { text: '已退房', tone: 'overdue' },
  [CheckInStatus.void]: { text: '无效', tone: 'off' },
}

/** `modelType`: whether the stay belongs to the tenant of a contract. */
export const CheckInModel = { ofContract: 1, alone: 2 } as const
export type CheckInModel = CodeOf<typeof CheckInModel>

/** `quiteConfirmType`: whose confirmation a check-out waits for. */
export const CheckOutConfirmer = { occupant: 1, lessor: 2 } as const
export type CheckOutConfirmer = CodeOf<typeof CheckOutConfirmer>

/** Of somebody who asks to move in at a given time. */
export const AppointmentStatus = { waiting: 1, passed: 2, rejected: 3, void: 9 } as const
export type AppointmentStatus = CodeOf<typeof AppointmentStatus>

export const appointmentStates: StateLooks<AppointmentStatus> = {
  [AppointmentStatus.waiting]: { text: '待处理', tone: 'overdue' },
  [AppointmentStatus.passed]: { text: '已通过', tone: 'info' },
  [AppointmentStatus.rejected]: { text: '已驳回', tone: 'off' },
  [AppointmentStatus.void]: { text: '无效', tone: 'off' },
}
