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

/** `checkInType`, by which lists tell the kinds apart. */
export const CheckInType = { noContract: 0, oneHouse: 1, severalHouses: 2 } as const
export type CheckInType = CodeOf<typeof CheckInType>

/** The `bizType` of a stay that a short-rent order has made. */
export const SHORT_RENT = 2
/** The `periodMonth` of a stay that is settled month by month. */
export const MONTHLY = 1

export const Deduction = { charged: 1, free: 2 } as const
export type Deduction = CodeOf<typeof Deduction>
export const SignFlag = { notNeeded: 0, awaited: 1, signed: 2 } as const
export type SignFlag = CodeOf<typeof SignFlag>
export const PersonRole = { occupant: 1, coResident: 2 } as const

/** What the back end is asked about before it is begun. */
export const CheckInStep = { checkOut: 1, void: 2, changeRoom: 3 } as const
export type CheckInStep = CodeOf<typeof CheckInStep>

/** `noType`: why a check-out can't be undone. */
export const UndoObstacle = { tooOld: 1, moneyMoved: 2, overlaps: 3, history: 4, roomChange: 5 } as const
export type UndoObstacle = CodeOf<typeof UndoObstacle>

export const undoObstacleTexts: Record<UndoObstacle, string> = {
  [UndoObstacle.tooOld]: '超过90天的退房入住不允许修改/还原',
  [UndoObstacle.moneyMoved]: '退房账单已产生实际收支流水，无法还原退房信息',
  [UndoObstacle.overlaps]: '该入住周期与对应房源的其他合同、入住周期存在重叠，无法还原！',
  [UndoObstacle.history]: '历史数据不支持退房还原！',
  [UndoObstacle.roomChange]: '换房退不支持退房还原！',
}

/** Where the file store keeps the files of a stay. */
export const stayFiles = {
  attachment: { bizType: 3, subBizType: 2 },
  checkOut: { bizType: 3, subBizType: 4 },
  followUp: { bizType: 3, subBizType: 5 },
} as const

/** `quiteConfirmType`: whose confirmation a check-out waits for. */
export const CheckOutConfirmer = { occupant: 1, lessor: 2 } as const
export type CheckOutConfirmer = CodeOf<typeof CheckOutConfirmer>

/** Of somebody who asks to move in at a given time. */
