// The room change of somebody who is checked in.
import { applyKinds } from '@/areas/afterRent/codes'
import { CheckInStep } from '@/areas/checkIns/codes'
import { Handling } from '@/areas/endings/codes'
import { fromCheckOut, fromStayLine, toStayLine } from '@/areas/endings/rules/checkOut'
import { changeCheckInRoom, houseCheckInChangeRoomCalView, type StayMoveRequest } from '@/areas/moves/api'
import { moveKinds } from '@/areas/moves/codes'
import { stayBillRights } from '@/areas/moves/rules/decisions'
import { formatYuan } from '@/core/money'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import { openApplication } from '../afterRent/actions'
import { submitForApproval } from '../approvals/actions'
import { checkInScene, stayLines } from '../checkIns/approvals'
import { planStay } from '../checkIns/billing'
import { note } from '../checkIns/editing'
import { findCheckIn, isTenantsOwn, stepObstacle } from '../checkIns/guards'
import type { CheckIn } from '../checkIns/model'
import { readTerms, register } from '../checkIns/registration'
import { carryOut } from '../endings/actions'
import { leaverOf } from '../endings/state'
import { checkRequest } from '../endings/submission'
import { findRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { carriedIn, previewMove, settleMove, unsettled } from './carryOver'

const RIGHT = 'mk_house_chec_in_hf'

function stayToLeave(context: Context, id: string | undefined, newRoomId: string): CheckIn {
  const { store } = context
  const stay = findCheckIn(context, id, [RIGHT, applyKinds.change.carryOut.mark])
  const obstacle = isTenantsOwn(store, stay)
    ? '合同入住请在租客合同中换房'
    : stepObstacle(store, stay, CheckInStep.changeRoom)
  if (obstacle) fail(obstacle)
  return stay.roomId === newRoomId ? fail('换房房源不能与当前在住房源相同') : stay
}

/** The check-out holds at once. The new stay is approved as every registration is. */
function moveStay(context: Context, request: StayMoveRequest) {
  const { store, me } = context
  const { addInfo, quitInfo, payInfo, isBreakDeduct, roomChangeApplyId: bizId } = request
  const { billFeeList: billInfos = fail('请先预览账单'), ...payload } = addInfo
  const left = stayToLeave(context, quitInfo.id, payload.houseId)
  if (bizId) openApplication(store, 'change', left.id, bizId)
  else requireRight(context, RIGHT)

  const leaver = leaverOf(store, 'checkIn', left.id)
  const quit = checkRequest(context, leaver, {
    ...{ ...fromCheckOut(quitInfo), isSendConfirm: 0, renterPayMethodType: Handling.bill, renterPayInfo: payInfo },
    terminateBizType: moveKinds.change.terminateBizType,
    extraScene: bizId ? { bizId, mark: 'room_change_apply' } : undefined,
  })
  carryOut(store, me.employee, leaver, quit)
  const mayEditBills = decided(store, stayBillRights, findRoom(context, payload.houseId).home.deptId).edit
  const stay = register(context, { ...payload, billInfos: unsettled(billInfos) }, { left, mayEditBills })
  settleMove(context, { fromId: left.id, billIds: stay.plannedBillIds, billInfos, isBreakDeduct, payInfo })

  const [from, to] = [left, stay].map(({ roomId }) => placeOf(store, roomId).fullAddress)
  const carried = carriedIn(billInfos)
  const details = carried ? [`结转金额：${formatYuan(carried)}`] : []
  note(context, left, [`换房至${to}`, ...details].join('，'))
  note(context, stay, [`由${from}换房而来`, ...details].join('，'))
  const lines = [...stayLines(store, stay), `换房前房源：${from}`, ...details]
  return { id: stay.id, ...submitForApproval(store, checkInScene, { by: me.employee, bizId: stay.id, lines }) }
}

export const stayMoveHandlers = [
  answer(houseCheckInChangeRoomCalView, ({ quitFeeInfoList = [], isBreakDeduct, ...query }, context) => {
    stayToLeave(context, query.id, query.houseId)
    const { addCalDtoList, quitBillDetailList, ...carried } = previewMove(
      planStay(context.store, readTerms(context, query)),
      { isBreakDeduct, quitBillDetailList: quitFeeInfoList.map(fromStayLine) },
    )
    return { ...carried, feeInfoList: addCalDtoList, quitFeeInfoList: quitBillDetailList.map(toStayLine) }
  }),
  answer(changeCheckInRoom, (request, context) => moveStay(context, request)),
]
