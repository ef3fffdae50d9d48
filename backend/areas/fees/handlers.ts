import { editOtherFee, getContractFeeBearPercent, getHousesPropertyFee } from '@/areas/fees/api'
import { WHOLE_SHARE } from '@/areas/fees/codes'
import { requireAmount, requireRight } from '../../checks'
import { answer, fail, ownRecord } from '../../context'
import { findRoom } from '../houses/rooms'

/** A month's property fee for each square metre, in fen. */
const PROPERTY_FEE_RATE = 280

export const feeHandlers = [
  answer(getHousesPropertyFee, ({ idList }, context) => {
    const rooms = idList.map(id => findRoom(context, id))
    return Math.round(rooms.reduce((area, room) => area + room.area, 0) * PROPERTY_FEE_RATE)
  }),

  answer(getContractFeeBearPercent, ({ contractId, feeSubjectId }, context) => {
    const contract = ownRecord(context, context.store.tenantContracts.get(contractId), '合同不存在')
    return contract.occupantShares?.[feeSubjectId] ?? WHOLE_SHARE
  }),

  answer(editOtherFee, ({ checkInId, otherFeeList }, context) => {
    requireRight(context, 'mk_house_chec_in_blrz')
    const checkIn = ownRecord(context, context.store.checkIns.get(checkInId), '入住信息不存在')
    if (checkIn.ended) fail('入住已结束，不能修改其他费用')
    for (const { feeSubjectId, feeAmount, beginTime, endTime } of otherFeeList) {
      if (!feeSubjectId) fail('请选择费用科目')
      requireAmount(feeAmount, '金额', { min: 0 })
      if (beginTime && endTime && beginTime > endTime) fail('开始日期不能大于结束日期')
    }
    checkIn.otherFeeList = otherFeeList
  }),
]
