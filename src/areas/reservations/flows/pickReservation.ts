import { isRefused, isUnderApproval } from '@/areas/approvals/rules/audit'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { formatDay } from '@/core/date'
import { formatYuan } from '@/core/money'
import { okReply } from '@/core/request'
import { listHouseReservations, type BookEntry } from '../api'

/** A reservation under approval, or one that was refused, can't be made use of. */
const bookingRefusal = (booking: BookEntry) =>
  isUnderApproval(booking) || isRefused(booking) ? '预定审批未通过，不可使用' : ''

/** Whoever reserved the room comes first; null when the user goes on without them. */
export async function pickReservation(
  houseId: string,
  purpose: '签约' | '入住',
  otherwise: string,
): Promise<BookEntry | null | undefined> {
  const reply = await okReply(listHouseReservations({ houseId }))
  if (!reply) return undefined
  const reservations = reply.data ?? []
  if (reservations.length === 0) return null
  return chooseRecord({
    title: '该房源已有预定',
    tips: `选择预定后，将由预定转${purpose}`,
    choices: reservations.map(reservation => ({
      value: reservation,
      title: `${reservation.name} ${reservation.phone}`,
      lines: [`预计入住 ${formatDay(reservation.signDate)} · 定金${formatYuan(reservation.money)}`],
      tag: { tone: 'due' as const, text: reservation.bookStatusName },
      refusal: bookingRefusal(reservation),
    })),
    otherwise,
  })
}
