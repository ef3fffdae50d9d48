import { inviteToSignHouseBook } from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import { formatDay } from '@/core/date'
import { formatYuan } from '@/core/money'
import { requireRight } from '../../checks'
import { answer } from '../../context'
import { placeOf } from '../houses/whereabouts'
import { customerOf } from '../people/customers'
import { signable } from '../signing/actions'

/** Whether a reservation's agreement is signed is read from `signingOf`. */
export const reservationSigning = signable('reservation', {
  templateType: TemplateType.reservation,
  phoneOf: 'reservation',
  paperOf(store, id) {
    const reservation = store.reservations.get(id)
    if (!reservation) return undefined
    const { tenantId, roomId, money, signDate, ended } = reservation
    const signer = customerOf(store, reservation)
    const facts = [
      ['预定人', signer.name],
      ['房屋', roomId ? placeOf(store, roomId).fullAddress : '-'],
      ['定金', formatYuan(money)],
      ['预计入住', formatDay(signDate)],
    ] as const
    return { tenantId, signer, facts, closed: ended && '预定已使用或已失效' }
  },
})

export const reservationSigningHandlers = [
  answer(inviteToSignHouseBook, (query, context) => {
    requireRight(context, 'mk_contract_reserve_yqqz')
    return reservationSigning.invite(context, query)
  }),
]
