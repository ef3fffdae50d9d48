/*
 * Hands over the houses of a tenant contract one by one and bills what is missing or damaged at
 * the moving out. The list gives a draft for each chosen house, the preview shows the charges, and
 * settling saves the handover and then makes the bill. Preview and settlement both go through the
 * same preparation, so they apply the same checks and work out the charges in the same way.
 */
import {
  listMultiHouseDelivery,
  previewHandoverSettlement,
  settleHandover,
  type Settlement,
} from '@/areas/handover/api'
import { Billing, HandoverScene } from '@/areas/handover/codes'
import { parseDate } from '@/core/date'
import { today } from '../../clock'
import { answer, fail, type Context } from '../../context'
import { addBill } from '../bills/bills'
import { mergeLines } from '../bills/merging'
import { placeOf } from '../houses/whereabouts'
import { draftOf, handoverOf, listsOf, markDamagesCharged, saveHandover } from './actions'
import { chargesOf, withoutMeters } from './charges'
import { findHolder } from './holders'

/**
 * Refuses a house outside the contract or one already handed over in this scene, so settling the
 * same house twice can't charge twice. Nothing is stored here, which lets the preview use it too.
 */
function prepare(context: Context, settlement: Settlement) {
  const { store } = context
  const { bizId, houseId: roomId, scene } = settlement
  const contract = findHolder(context, 'tenantContract', bizId)
  const key = { holder: 'tenantContract', bizId, roomId, scene } as const
  if (!contract.roomIds.includes(roomId)) fail('该房源不在合同内')
  if (handoverOf(store, key)) fail('该房源已交割')
  // What was noted at the moving in is the measure for the charges, and its creation time begins
  // their period. Without such a handover the period begins today.
  const movedIn = handoverOf(store, { ...key, scene: HandoverScene.moveIn })
  const charges =
    scene === HandoverScene.moveOut ? chargesOf(movedIn?.lists, withoutMeters(store, listsOf(settlement))) : []
  return { contract, key, charges, begin: movedIn?.createTime ?? today(store), end: today(store) }
}

export const severalHousesHandlers = [
  answer(listMultiHouseDelivery, ({ contractId: bizId, scene, houseIdList }, context) => {
    const { store } = context
    const { roomIds } = findHolder(context, 'tenantContract', bizId, true)
    // Going through the contract's rooms, not the ids asked for, drops ids that are not in the
    // contract and keeps the contract's order.
    return roomIds
      .filter(roomId => houseIdList.includes(roomId))
      .map(roomId => {
        const draft = draftOf(store, { bizId, roomId, scene })
        return { ...draft, houseId: roomId, fullAddress: placeOf(store, roomId).fullAddress, bizId: draft.id && bizId }
      })
  }),

  answer(previewHandoverSettlement, (settlement, context) => {
    const { charges, begin, end } = prepare(context, settlement)
    const detailList = charges.map(({ name, quantity, subjectId, subjectName, direction, money }) => ({
      goodsName: name,
      goodsValue: quantity,
      feeSubjectId: subjectId,
      feeSubjectName: subjectName,
      feeDirection: direction,
      amount: money,
      beginDate: begin,
      endDate: end,
    }))
    return { detailList }
  }),

  // The amounts are worked out anew; of the lines that come back only the remarks count.
  answer(settleHandover, (settlement, context) => {
    const { store } = context
    const { contract, key, charges, begin, end } = prepare(context, settlement)
    const handover = saveHandover(store, key, { ...settlement, fileIds: settlement.fileIdList })
    if (charges.length === 0) return
    // Remarks are matched by position, so they must come back in the order in which the preview
    // listed the charges.
    const lines = charges.map(({ subjectId, subjectName, direction, money }, index) => ({
      subjectId,
      subjectName,
      direction,
      money,
      comment: settlement.billDetailList?.[index]?.comment,
    }))
    // A merged settlement adds its lines to the bill that was chosen; otherwise a new bill is
    // made, due on the predicted day or today if none can be read.
    const bill =
      settlement.billType === Billing.merged
        ? mergeLines(store, key.bizId, settlement.ascriptionBillId, lines)
        : addBill(store, {
            tenantId: contract.tenantId,
            customerId: contract.customerId,
            name: '物业交割账单',
            source: 'tenantContract',
            sourceId: key.bizId,
            roomIds: [key.roomId],
            begin,
            end,
            due: parseDate(settlement.predictTime)?.getTime() ?? end,
            lines,
          })
    bill.comment = settlement.billComment ?? undefined
    // Files are added to those the bill has, since a merged bill may have brought its own.
    bill.fileIds = [...(bill.fileIds ?? []), ...(settlement.billFileIdList ?? [])]
    // Reached only when there was something to charge and the bill exists.
    markDamagesCharged(handover)
  }),
]
