/*
 * Describes a reservation's agreement to the shared signing code, which returns the operations for
 * inviting, withdrawing and looking up a signing. The paper is built from the reservation as it
 * stands at the time of the call.
 */
import { TemplateType } from '@/areas/signing/codes'
import { formatDay } from '@/core/date'
import { formatYuan } from '@/core/money'
import { customerOf } from '../people/customers'
import { signable } from '../signing/actions'
import { addressOf } from './state'

/** Whether a reservation's agreement is signed is read from `signingOf`. */
export const reservationSigning = signable('reservation', {
  templateType: TemplateType.reservation,
  phoneOf: 'reservation',
  paperOf(store, id) {
    const reservation = store.reservations.get(id)
    // A deleted reservation has no paper.
    if (!reservation) return undefined
    const { tenantId, money, signDate, ended } = reservation
    const signer = customerOf(store, reservation)
    const facts = [
      ['预定人', signer.name],
      ['房屋', addressOf(store, reservation)],
      ['定金', formatYuan(money)],
      ['预计入住', formatDay(signDate)],
    ] as const
    // A cancelled, void or lapsed reservation closes the paper with this text; a live or used one
    // doesn't.
    return { tenantId, signer, facts, closed: ended && ended.how !== 'used' ? '预定已失效' : undefined }
  },
})
