// The room change of somebody who is checked in.
import { applyKinds } from '@/areas/afterRent/codes'
import type { PlanGroup } from '@/areas/billPlan/api'
import { CheckInStep } from '@/areas/checkIns/codes'
import { Handling } from '@/areas/endings/codes'
import { fromCheckOut, fromStayLine } from '@/areas/endings/rules/checkOut'
import {
  changeCheckInRoom,
  houseCheckInChangeRoomCalView,
  type MoveReply,
  type MoveRequest,
  type NewContract,
  type StayMoveRequest,
  type StayQuit,
} from '@/areas/moves/api'
import { moveKinds } from '@/areas/moves/codes'
import { carriedIn } from '@/areas/moves/rules/carryOver'
import { carryOver, stayBillRights } from '@/areas/moves/rules/decisions'
import { feesOfPlan, planOfFees } from '@/areas/checkIns/rules/stayFees'
import type { ContractPayload } from '@/areas/tenantContracts/api/drafting'
import { ContractModel, SigningKind } from '@/areas/tenantContracts/codes'
import { emptySigner } from '@/areas/tenantContracts/rules/record'
import { formatDate } from '@/core/date'
import { formatYuan } from '@/core/money'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import { flag } from '../../queries'
import { openApplication } from '../afterRent/actions'
import { submitForApproval } from '../approvals/actions'
import { checkInScene, stayLines } from '../checkIns/approvals'
import { planStay } from '../checkIns/billing'
import { note } from '../checkIns/editing'
import { findCheckIn, stepObstacle } from '../checkIns/guards'
import type { CheckIn } from '../checkIns/model'
import { readTerms, register } from '../checkIns/registration'
import { noteOnContract } from '../contracts/history'
import { carryOut } from '../endings/actions'
import { checkLines } from '../endings/limits'
import { leaverOf } from '../endings/state'
import { checkRequest, deptOfLeaver } from '../endings/submission'
import { findRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { contractLines, signingScene } from '../tenantContracts/approvals'
import { enterContract, sendOut } from '../tenantContracts/saving'
import { unmasked } from '../tenantContracts/tenant'
import { previewMove, settleMove, unsettled } from './carryOver'

/**
 * Needed to change a room without an application from the tenant.
 */
const RIGHT = 'mk_house_chec_in_hf'

/**
 * Finds the stay and refuses early, before anything is written. The preview and both kinds of save
 * go through here, so they apply the same conditions.
 */
function stayToLeave(context: Context, id: string | undefined, newRoomId: string | undefined): CheckIn {
  const { store } = context
  const stay = findCheckIn(context, id, [RIGHT, applyKinds.change.carryOut.mark])
  const obstacle = stepObstacle(store, stay, CheckInStep.changeRoom)
  if (obstacle) fail(obstacle)
  return stay.roomId === newRoomId ? fail('换房房源不能与当前在住房源相同') : stay
}

interface Leaving extends Pick<MoveRequest<StayQuit>, 'quitInfo' | 'payInfo' | 'roomChangeApplyId'> {
  /** Of the room that is moved to. */
  deptId: string
  /** The refund is carried over, so that nothing of it is paid out. */
  carries: boolean
}

/** The check-out holds at once. */
function checkOut(context: Context, left: CheckIn, { deptId, carries, ...request }: Leaving): void {
  const { store, me } = context
  const { quitInfo, payInfo, roomChangeApplyId: bizId } = request
  // An open application of this very stay stands in for the right; without one the employee must
  // hold the right.
  if (bizId) openApplication(store, 'change', left.id, bizId)
  else requireRight(context, RIGHT)

  const leaver = leaverOf(store, 'checkIn', left.id)
  const asked = fromCheckOut(quitInfo)
  // Values after `asked` override what was sent. When the refund is carried, each line gets
  // `isOccur` 0, so the check-out pays nothing out and `settleMove` can use the amount for the new
  // bills. Otherwise the lines stay as sent.
  const quit = checkRequest(context, leaver, {
    ...{ ...asked, id: left.id, isSendConfirm: 0 },
    billDetails: carries ? asked.billDetails?.map(line => ({ ...line, isOccur: 0 })) : asked.billDetails,
    ...{ renterPayMethodType: Handling.bill, renterPayInfo: payInfo },
    terminateBizType: moveKinds.change.terminateBizType,
    extraScene: bizId ? { bizId, mark: 'room_change_apply' } : undefined,
  })
  // The lines must keep within the limits of both departments, the one that is left and the one
  // that is moved to.
  checkLines(store, leaver, [deptOfLeaver(store, leaver), deptId], quit)
  carryOut(store, me.employee, leaver, quit)
}

/**
 * Gives an empty list when nothing is carried, so callers can spread it into notes and approval
 * lines without a check.
 */
function carriedLines(billInfos: PlanGroup[]): string[] {
  const carried = carriedIn(billInfos)
  return carried ? [`结转金额：${formatYuan(carried)}`] : []
}

/** The new stay is approved as every registration is. */
function moveStay(context: Context, request: StayMoveRequest) {
  const { store, me } = context
  const { addInfo, quitInfo, roomChangeApplyId } = request
  const payInfo = { ...request.payInfo, practicalTime: formatDate(request.payInfo.practicalTime) || undefined }
  // The default runs only when no fees were sent, and `fail` throws, so the save stops here before
  // any change.
  const { billFeeList = fail('请先预览账单'), ...payload } = addInfo
  const billInfos = planOfFees(billFeeList)
  const left = stayToLeave(context, quitInfo.id, payload.houseId)
  const { deptId } = findRoom(context, payload.houseId).home
  // This request has no flag of its own: any carried amount in the bills means that the refund is
  // carried.
  const isBreakDeduct = flag(carriedIn(billInfos))
  checkOut(context, left, { deptId, quitInfo, payInfo, roomChangeApplyId, carries: !!isBreakDeduct })
  const mayEditBills = decided(store, stayBillRights, deptId).edit
  // The stay is registered with a plan stripped by `unsettled`, and `settleMove` gets the plan as
  // it was sent. It comes last because it needs the ended stay and the ids of the bills that
  // registering has just made.
  const stay = register(context, { ...payload, billInfos: unsettled(billInfos) }, { left, mayEditBills })
  settleMove(context, { fromId: left.id, billIds: stay.plannedBillIds, billInfos, isBreakDeduct, payInfo })

  const [from, to] = [left, stay].map(({ roomId }) => placeOf(store, roomId).fullAddress)
  const details = carriedLines(billInfos)
  note(context, left, [`换房至${to}`, ...details].join('，'))
  note(context, stay, [`由${from}换房而来`, ...details].join('，'))
  const lines = [...stayLines(store, stay), `换房前房源：${from}`, ...details]
  return { id: stay.id, ...submitForApproval(store, checkInScene, { by: me.employee, bizId: stay.id, lines }) }
}

/**
 * A list that was sent wins. Otherwise a single `houseId` 'a' becomes ['a'], and with neither the
 * result is empty.
 */
export const housesOf = ({ houseId, houseIdList = houseId ? [houseId] : [] }: NewContract): string[] => houseIdList

/** The contract that somebody signs for the room that they move to. It is their first, so it follows on none. */
export function contractAfterStay(context: Context, { checkInId, ...sent }: NewContract): ContractPayload {
  const left = stayToLeave(context, checkInId, sent.houseId)
  // The fixed fields follow `sent`, so a caller can't make this a renewal or link it to an earlier
  // contract.
  return {
    ...{
      ...sent,
      houseIdList: housesOf(sent),
      modelType: ContractModel.oneHouse,
      signType: SigningKind.fresh,
      contractPid: undefined,
      isReset: 0,
    },
    contractSignerForm: unmasked(context.store, { ...emptySigner(), ...sent.contractSignerForm }, [left]),
  }
}

/** The contract is approved as every signing is. */
export function moveStayToContract(context: Context, request: MoveRequest<StayQuit>): MoveReply {
  const { store, me } = context
  const { addInfo, payInfo, isBreakDeduct } = request
  const { billInfos = fail('请先预览账单') } = addInfo
  const payload = contractAfterStay(context, addInfo)
  // Can't be missing: `contractAfterStay` has already looked up the same id and would have failed.
  const left = store.checkIns.get(addInfo.checkInId)!
  // Checked before the check-out, so a refusal leaves the stay untouched. Only 'never' is refused
  // here.
  if (isBreakDeduct && decided(store, carryOver, payload.deptId) === 'never') fail('该门店不支持结转，请重新预览账单')
  const { quitInfo, roomChangeApplyId } = request
  // From here on things change, in a fixed order: the stay ends, the contract is entered with its
  // bills, and then the refund and the payment are settled against those bills.
  checkOut(context, left, { deptId: payload.deptId, quitInfo, payInfo, roomChangeApplyId, carries: !!isBreakDeduct })
  const contract = enterContract(context, { ...payload, billInfos: unsettled(billInfos) })
  settleMove(context, { fromId: left.id, billIds: contract.plannedBillIds, billInfos, isBreakDeduct, payInfo })

  // The room is read from the ended stay, which keeps its `roomId`.
  const from = placeOf(store, left.roomId).fullAddress
  const details = carriedLines(billInfos)
  note(context, left, [`换房至合同${contract.number}`, ...details].join('，'))
  noteOnContract(store, 'tenant', contract, me.employee.empId, [`由${from}的入住换房而来`, ...details].join('，'))
  const lines = [...contractLines(store, contract), `换房前房源：${from}`, ...details]
  // Submitted last, once the bills are settled. The resulting `auditFlag` also goes to `sendOut`.
  const { auditFlag } = submitForApproval(store, signingScene, { by: me.employee, bizId: contract.id, lines })
  return { ...sendOut(context, contract, payload, auditFlag), isAllowedHandleBusiness: true, isCertified: 1 }
}

export const stayMoveHandlers = [
  answer(houseCheckInChangeRoomCalView, ({ quitFeeInfoList = [], isBreakDeduct, ...query }, context) => {
    // Called for its refusals only; the stay that it returns isn't needed for the preview.
    stayToLeave(context, query.id, query.houseId)
    const plan = planOfFees(feesOfPlan(planStay(context.store, readTerms(context, query))))
    const quitBillDetailList = quitFeeInfoList.map(fromStayLine)
    // The settlement lines are converted for the calculation only. The answer returns them as they
    // came in, beside the new fees with the carried amounts.
    const { addCalDtoList, comment } = previewMove(plan, { isBreakDeduct, quitBillDetailList })
    return { feeInfoList: feesOfPlan(addCalDtoList), quitFeeInfoList, comment }
  }),
  answer(changeCheckInRoom, (request, context) => moveStay(context, request)),
]
