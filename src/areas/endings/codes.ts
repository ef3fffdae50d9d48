import { AuditScene } from '@/areas/approvals/codes'
import type { CodeOf } from '@/core/codes'

export const QuitType = { normal: 1, breach: 2, sublet: 3 } as const
export type QuitType = CodeOf<typeof QuitType>
/** Those that staff choose between. */
export const quitTypes = [
  { id: QuitType.normal, name: '正常退' },
  { id: QuitType.breach, name: '违约退' },
]

/** How the net of a settlement is dealt with. */
export const Handling = { bill: 1, offline: 2, apply: 3, badDebt: 4 } as const
export type Handling = CodeOf<typeof Handling>

/** The company's `billProcessingMethod` counts the same ways differently. */
export const AllowedWay = { offline: 1, apply: 2, badDebt: 3 } as const

/** What a department allows of the leaving day. */
export const DayOption = {
  beforeMonth: 1,
  beforeApplied: 2,
  daysBefore: 3,
  afterMonth: 4,
  afterApplied: 5,
  daysAfter: 6,
} as const

export const HandledBy = { tenant: 1, entrusted: 2 } as const
export type HandledBy = CodeOf<typeof HandledBy>
export const handlers = [
  { id: HandledBy.tenant, name: '本人办理' },
  { id: HandledBy.entrusted, name: '委托办理' },
]
export const depositReceipts = [
  { id: 1, name: '已收回' },
  { id: 2, name: '未收回' },
]

export const APPLICATION_MARK = 'room_quit_apply'

export const quitScenes = {
  tenantContract: AuditScene.tenantQuit,
  ownerContract: AuditScene.ownerQuit,
  checkIn: AuditScene.checkOut,
} as const

/** The pages of the web site on which a quit is confirmed. */
export const confirmationPaths = {
  tenantContract: '/pages/contract/confirmRenterBreakBill',
  ownerContract: '/pages/contract/confirmOwnerQuit',
  checkIn: '/pages/contract/confirmCheckInQuit',
} as const
