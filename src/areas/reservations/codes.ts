/*
 * Number codes for reservations and for the queue, with the labels and tones that show a status on
 * screen. Nothing here computes anything: callers compare a record's field with a code, or hand a
 * table of looks and the code to `stateLook`.
 */
import type { CodeOf, StateLooks } from '@/core/codes'

/** A reservation takes effect once its deposit is paid. */
export const BookStatus = {
  unpaid: 1,
  awaited: 2,
  movedIn: 3,
  cancelled: 4,
  void: 5,
  lapsed: 6,
  unconfirmed: 7,
} as const
export type BookStatus = CodeOf<typeof BookStatus>

/**
 * `void` and `lapsed` share one text and tone, so a user can't tell them apart; code that needs
 * the difference has to compare the codes.
 */
export const bookStates: StateLooks<BookStatus> = {
  [BookStatus.unpaid]: { text: '待生效', tone: 'overdue' },
  [BookStatus.awaited]: { text: '待入住', tone: 'due' },
  [BookStatus.movedIn]: { text: '已入住', tone: 'info' },
  [BookStatus.cancelled]: { text: '已退定', tone: 'off' },
  [BookStatus.void]: { text: '无效', tone: 'off' },
  [BookStatus.lapsed]: { text: '无效', tone: 'off' },
  [BookStatus.unconfirmed]: { text: '待确认', tone: 'due' },
}

/** Staff take the deposit, or the tenant pays it behind a link. */
export const BookType = { offline: 1, online: 2 } as const
export const bookTypes = [
  { id: BookType.offline, name: '线下已收' },
  { id: BookType.online, name: '线上支付' },
]

/**
 * Only `any` leaves the invitation to sign open in the form. `signFirst` also forces payment
 * online.
 */
export const PaySignOrder = { any: 1, signFirst: 2, payFirst: 3 } as const
export const RefundMode = { byHand: 1, wayItCame: 2 } as const
export type RefundMode = CodeOf<typeof RefundMode>

/**
 * Both kinds share one `bizType`; `subBizType` keeps them apart.
 */
export const bookFiles = {
  voucher: { bizType: 12, subBizType: 1, orderIndex: 1, isPrivate: 1, isImgCompress: 0 },
  refund: { bizType: 12, subBizType: 2, orderIndex: 1, isPrivate: 1 },
} as const

export const QueueStatus = { queuing: 1, void: 2 } as const
export type QueueStatus = CodeOf<typeof QueueStatus>

export const queueStates: StateLooks<QueueStatus> = {
  [QueueStatus.queuing]: { text: '排队中', tone: 'due' },
  [QueueStatus.void]: { text: '无效', tone: 'off' },
}

/** `receiptStatus` of a deposit that is added to a reservation. */
export const DepositReceipt = { owed: 0, received: 1 } as const
