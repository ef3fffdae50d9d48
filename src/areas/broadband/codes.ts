/*
 * Numbers the three stages of a broadband record's expiry and pairs each with its label and tone
 * for display.
 */
import type { CodeOf, StateLooks } from '@/core/codes'

/** `overdueStatus` */
export const Expiry = { normal: 1, dueSoon: 2, expired: 3 } as const
export type Expiry = CodeOf<typeof Expiry>

export const expiryStates: StateLooks<Expiry> = {
  [Expiry.normal]: { text: '正常', tone: 'let' },
  [Expiry.dueSoon]: { text: '预到期', tone: 'due' },
  [Expiry.expired]: { text: '已到期', tone: 'overdue' },
}
