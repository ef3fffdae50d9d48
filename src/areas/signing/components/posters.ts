import type { Poster, PosterText } from '@/components/media/poster'
import { formatMoney, type Fen } from '@/core/money'

export type InvitationPurpose = 'sign' | 'pay' | 'confirm'

const backgrounds: Record<InvitationPurpose, Poster['background']> = {
  sign: ['#2f6bff', '#6aa1ff'],
  pay: ['#f57c1f', '#ffb054'],
  confirm: ['#0a9f70', '#4fcf9f'],
}

/** A code under a title of two lines at most. */
export const invitationPoster = (purpose: InvitationPurpose, title: string, url: string): Poster => ({
  width: 260,
  height: 290,
  background: backgrounds[purpose],
  qr: { text: url, box: [35, 62, 190, 190] },
  texts: [{ text: title, y: 30, size: 15, wrap: { width: 225, lines: 2, cut: 180 } }],
})

export interface PosterBill {
  address: string
  summary?: string
  money: Fen
}

/** A code under what is to be paid, and for which house. */
export function paymentPoster(title: string, url: string, { address, summary, money }: PosterBill): Poster {
  const heading = `${address}的账单`
  // Twenty-two characters of this size fill a line.
  const summaryAt = heading.length > 22 ? 90 : 70
  const texts: PosterText[] = [
    { text: title, y: 28, size: 14 },
    { text: heading, y: 50, size: 12, wrap: { width: 260, lines: 2, cut: 200 } },
    { text: summary ? `账单摘要: ${summary}` : '', y: summaryAt, size: 12, wrap: { width: 260, lines: 1, cut: 200 } },
    { text: `支付金额：${formatMoney(money)}元`, y: 118, size: 18 },
  ]
  return { width: 290, height: 330, background: backgrounds.pay, qr: { text: url, box: [63, 130, 165, 165] }, texts }
}
