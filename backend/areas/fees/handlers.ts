/*
 * Works out the property fee of a set of rooms, and the share of a fee that a contract's occupant
 * bears.
 */
import { getContractFeeBearPercent, getHousesPropertyFee } from '@/areas/fees/api'
import { WHOLE_SHARE } from '@/areas/fees/codes'
import { answer, ownRecord } from '../../context'
import { feeSubjects } from '../billPlan/generator'
import { findRoom } from '../houses/rooms'

/** A month's property fee for each square metre, in fen. */
const PROPERTY_FEE_RATE = 280

export const feeHandlers = [
  answer(getHousesPropertyFee, ({ idList }, context) => {
    const rooms = idList.map(id => findRoom(context, id))
    // Areas are summed before rounding, so the total is rounded once: 20.5 and 30.25 make 50.75,
    // or 14210 fen.
    return Math.round(rooms.reduce((area, room) => area + room.area, 0) * PROPERTY_FEE_RATE)
  }),

  answer(getContractFeeBearPercent, ({ contractId, feeSubjectId, feeSubjectTag }, context) => {
    const contract = ownRecord(context, context.store.tenantContracts.get(contractId), '合同不存在')
    const subjectId = feeSubjectId ?? feeSubjects.find(({ tag }) => tag === feeSubjectTag)?.id
    // A stored share of 0 is kept, since only a missing one falls back to the whole.
    return contract.occupantShares?.[subjectId ?? ''] ?? WHOLE_SHARE
  }),
]
