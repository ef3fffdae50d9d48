import type { CodeOf, StateLooks } from '@/core/codes'

/** A reservation takes effect once its deposit is paid. */
export const BookStatus = {
  unpaid: 1,
  awaited: 2,
  movedIn: 3,
  cancelled: 4,
  void: 5,
  lapsed: 6,
} as const
export type BookStatus = CodeOf<typeof BookStatus>

export const bookStates: StateLooks<BookStatus> = {
  [BookStatus.unpaid]: { text: '待生效', tone: 'overdue' },
  [BookStatus.awaited]: { text: '待入住', tone: 'due' },
  [BookStatus.movedIn]: { text: '已入住', tone: 'info' },
  [BookStatus.cancelled]: { text: '已退定', tone: 'off' },
  [BookStatus.void]: { text: '无效', tone: 'off' },
  [BookStatus.lapsed]: { text: '无效', tone: 'off' },
}
