/*
 * Serves the check-out of a stay: one handler prices it, the other saves it. Both turn the stay
 * into a leaver and hand that to the settlement code shared with contracts, translating the
 * check-out shapes on the way in and out. Saving passes its own guards first, then submitQuit, and
 * writes its note last.
 */
import { CheckInStep } from '@/areas/checkIns/codes'
import { getCheckOutFeeList, saveCheckOut } from '@/areas/endings/api'
import { QuitType } from '@/areas/endings/codes'
import { fromCheckOut, toStayLine } from '@/areas/endings/rules/checkOut'
import { formatDate } from '@/core/date'
import { answer, fail, type Context } from '../../context'
import { approvalOf, wasRefused } from '../approvals/state'
import { AuditScene } from '@/areas/approvals/codes'
import { note } from '../checkIns/editing'
import { findCheckIn, isTenantsOwn, stepObstacle } from '../checkIns/guards'
import { settlementLines } from './lines'
import { leaverOf } from './state'
import { submitQuit } from './submission'
import { mayWriteOff } from './settlement'

const findStay = (context: Context, id: string) =>
  findCheckIn(context, id, ['mk_house_chec_in_tf', 'mk_house_chec_in_hf'])
const leaving = (context: Context, id: string) => leaverOf(context.store, 'checkIn', findStay(context, id).id)

export const stayHandlers = [
  answer(getCheckOutFeeList, (query, context) => {
    // Spread after the query below, so the formatted day and the normal quit type replace whatever
    // the query sent under those names.
    const day = { quiteDate: formatDate(query.quiteDate), terminateType: QuitType.normal }
    return {
      otherAllocationList: [],
      ownerDetailList: [],
      detailList: settlementLines(context.store, leaving(context, query.id), { ...query, ...day }).map(toStayLine),
      markBadDebtFlag: !mayWriteOff(context),
    }
  }),

  answer(saveCheckOut, (request, context) => {
    const { store } = context
    const stay = findCheckIn(context, request.id, 'mk_house_chec_in_tf')
    if (isTenantsOwn(store, stay)) fail('合同入住请在租客合同中退租')
    const approval = approvalOf(store, stay.id)
    // A refused check-out of a stay that has not ended may be handed in again without asking
    // stepObstacle; every other request must pass it.
    const isAskedAgain = !stay.ended && approval?.scene === AuditScene.checkOut && wasRefused(approval)
    const obstacle = isAskedAgain ? '' : stepObstacle(store, stay, CheckInStep.checkOut)
    if (obstacle) fail(obstacle)
    const reply = submitQuit(context, leaving(context, stay.id), fromCheckOut(request))
    // Noted after submitQuit has returned, so a quit that fails its checks leaves no note.
    note(context, stay, reply.auditFlag ? '提交退房审批' : '办理退房')
    return reply
  }),
]
