// The room change and the sublet of a tenant contract.
import { applyKinds, ApplyStatus } from '@/areas/afterRent/codes'
import type { QuitRequest } from '@/areas/endings/api'
import { Handling, QuitType } from '@/areas/endings/codes'
import {
  getRefusedChange,
  moveEndpoints,
  type MoveReply,
  type MoveRequest,
  type NewContract,
  type StayQuit,
} from '@/areas/moves/api'
import { moveKinds, type MoveKind } from '@/areas/moves/codes'
import { carriedIn } from '@/areas/moves/rules/carryOver'
import { carryOver } from '@/areas/moves/rules/decisions'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { FRAMEWORK_TIP } from '@/areas/tenantContracts/rules/operations'
import { roomChangeRefusal } from '@/areas/tenantContracts/rules/contractGuards'
import { keptEnd } from '@/areas/tenantContracts/rules/decisions'
import { formatDate, formatDay } from '@/core/date'
import { formatYuan } from '@/core/money'
import { requireRightOver } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import { filesByIds } from '../../core/files'
import type { Store } from '../../store'
import { changeReasonName, openApplication, waitingApplication } from '../afterRent/actions'
import { submitForApproval } from '../approvals/actions'
import { isApproved, findInstance, wasRefused } from '../approvals/state'
import { planBills } from '../billPlan/generator'
import { noteOnContract } from '../contracts/history'
import { carryOut } from '../endings/actions'
import { checkDay, checkLines } from '../endings/limits'
import { leaverOf } from '../endings/state'
import { checkRequest, deptOfLeaver } from '../endings/submission'
import { toStoredQuit } from '../endings/views'
import { deliveryOf } from '../handover/actions'
import { anyRoom } from '../houses/rooms'
import { customerOf } from '../people/customers'
import { findContract, handOnResidents } from '../tenantContracts/actions'
import { contractLines } from '../tenantContracts/approvals'
import { readDraft } from '../tenantContracts/drafting'
import { moneyToCheck } from '../tenantContracts/guards'
import type { TenantContract } from '../tenantContracts/model'
import { draftDocument, enterContract, sendOut } from '../tenantContracts/saving'
import { addressOfContract } from '../tenantContracts/view'
import { moveScenes, type Asked } from './approvals'
import { previewMove, settleMove, unsettled } from './carryOver'
import { snapshotOf } from './snapshot'
import { contractAfterStay, housesOf, moveStayToContract } from './stays'

/**
 * The employee over whom rights on a contract are checked. Only the first room is asked; if it
 * isn't found or its home has no maintainer, the one named in the contract's details stands in.
 */
const stewardOf = ({ store }: Context, { roomIds, details }: TenantContract) =>
  anyRoom(store, roomIds[0])?.home.maintainerId ?? details.maintainerId

/** Why nobody can move out of the contract now; empty when they can. */
export function leaveRefusal(store: Store, kind: MoveKind, old: TenantContract): string {
  // Either a text that names the money in question, which is built into the refusal below, or
  // something falsy.
  const paying = moneyToCheck(store, old)
  // The order matters, because only the first reason that holds is shown: an ended contract is
  // reported as ended, even if it is unapproved as well.
  const refusals = [
    old.ended && '合同已退租或作废',
    old.renewedBy && '该合同已续签，请先作废续签的合同',
    !isApproved(store, old.id) && `原合同未审批通过，不可${moveKinds[kind].word}`,
    (old.modelType === ContractModel.framework || old.details.frameworkId) && FRAMEWORK_TIP,
    kind === 'change' && roomChangeRefusal(old),
    paying && `${paying}，暂不可${moveKinds[kind].word}`,
  ]
  return refusals.find(refusal => !!refusal) || ''
}

/**
 * The right is checked before the state of the contract. Both the preview and the save come
 * through here, so a refusal shows up before staff have filled in a whole move.
 */
function contractToLeave(context: Context, kind: MoveKind, id: string | undefined): TenantContract {
  const { mark } = moveKinds[kind]
  const old = findContract(context, id)
  requireRightOver(context, [mark, applyKinds[kind].carryOut.mark], stewardOf(context, old), '您无权限操作该合同')
  const refusal = leaveRefusal(context.store, kind, old)
  return refusal ? fail(refusal) : old
}

/** The old contract, and the new one as it may follow on it. */
function readMove(context: Context, kind: MoveKind, sent: NewContract) {
  const old = contractToLeave(context, kind, sent.contractPid)
  const { beginTime, endTime, deptId } = sent
  const houseIdList = housesOf(sent)
  // Compares the rooms whatever their order: [a, b] equals [b, a], while [a] differs by its length
  // and [a, c] by its content.
  const isSameHouses = houseIdList.length === old.roomIds.length && old.roomIds.every(id => houseIdList.includes(id))
  if (kind === 'sublet' && !isSameHouses) fail('转租不能更换房源')
  if (kind === 'change') {
    // A change may keep a single room, for instance to sign it on new terms, but with two or more
    // rooms at least one has to differ.
    if (isSameHouses && houseIdList.length > 1) fail('换房房源不能与原合同的房源保持一致')
    const lastDay = formatDate(old.end)
    // Where the setting locks the end, a new contract that begins by the old one's last day must
    // end on that same day; one that begins later is free. With an old end of 2025-12-31, a start
    // on 2026-01-01 may run to any day. The days are compared as text, so both sides need the form
    // that `formatDate` writes.
    if (decided(context.store, keptEnd, deptId).isLocked && beginTime <= lastDay && endTime !== lastDay)
      fail('换房合同的结束日期须与原合同一致')
  }
  const { modelType } = old
  // These fields come after the spread of `sent`, so the model of the old contract and the sign
  // type of the move replace whatever the request says.
  return { old, payload: { ...sent, houseIdList, modelType, signType: moveKinds[kind].signType, isReset: 0 as const } }
}

/** Without an application it takes the right to the move itself. A sublet doesn't name the one that it answers. */
function applicationFor(context: Context, kind: MoveKind, old: TenantContract, request: MoveRequest) {
  const { mark } = moveKinds[kind]
  const { store } = context
  const { roomChangeApplyId: named } = request
  const asked = named ? openApplication(store, kind, old.id, named) : waitingApplication(store, kind, old.id)
  // A named application is enough for either kind. An unnamed one counts only for a sublet, and
  // only once it has passed; a change with an unnamed application falls through to the check of
  // the right.
  if (asked && (named || (kind === 'sublet' && asked.status === ApplyStatus.passed)))
    return { bizId: asked.id, mark: `room_${kind}_apply` }
  // `void` makes the result undefined, so `extraScene` stays empty for a move without an
  // application.
  return void requireRightOver(context, mark, stewardOf(context, old), '您无权限操作该合同')
}

/**
 * Ends and settles the old contract by the steps of the endings area: the request is checked, then
 * the day, then the lines, and only then is it carried out. A sublet passes `checkRequest` as a
 * normal quit and takes its own type afterwards.
 */
function endOld(
  context: Context,
  kind: MoveKind,
  old: TenantContract,
  request: MoveRequest,
  keptRoomIds: string[],
): void {
  const { store, me } = context
  const leaver = leaverOf(store, 'tenantContract', old.id)
  const { addInfo, quitInfo, payInfo, isBreakDeduct, changeReasonType } = request
  const isSublet = kind === 'sublet'
  // With the refund carried over, no line is marked as already paid, which leaves the settlement
  // open for `settleMove` to draw on. Without it, each line follows its own tick.
  const quit: QuitRequest = checkRequest(context, leaver, {
    ...{ ...quitInfo, id: old.id, isSendConfirm: 0, isSettlement: undefined },
    billDetails: quitInfo.billDetails?.map(line => ({ ...line, isOccur: isBreakDeduct ? 0 : line.isDealWith })),
    ...{ renterPayMethodType: Handling.bill, renterPayInfo: payInfo },
    terminateType: isSublet ? QuitType.normal : quitInfo.terminateType,
    extraScene: applicationFor(context, kind, old, request),
  })
  // The day of a move isn't bound to the one that was applied for.
  const terminateType = isSublet ? QuitType.sublet : quit.terminateType
  checkDay(store, leaver, deptOfLeaver(store, leaver), { ...quit, terminateType, extraScene: undefined })
  // The new contract may belong to another department, so the lines are checked against both.
  const deptIds = [deptOfLeaver(store, leaver), addInfo.deptId]
  checkLines(store, leaver, deptIds, { ...quit, changeReasonType, keptHouseIdList: keptRoomIds })
  if (isSublet) carryOut(store, me.employee, leaver, { ...quit, terminateType }, { how: 'sublet' })
  else carryOut(store, me.employee, leaver, quit, { how: 'changed', keptRoomIds })
}

/**
 * Turns one contract into another in an order that the steps depend on: the old one is ended
 * first, as its settlement holds the refund; the new one is entered next, as its bills receive
 * that refund; the money is settled after both. The entry in `store.moves` has the new contract's
 * id, by which a refused approval finds what to undo, so it is added before the approval is
 * submitted.
 */
export function moveContract(context: Context, kind: MoveKind, request: MoveRequest): MoveReply {
  const { store, me } = context
  const { empId } = me.employee
  const { word } = moveKinds[kind]
  const { addInfo, quitInfo, payInfo, isBreakDeduct } = request
  // The default runs only when the field is undefined, so a request without a previewed plan is
  // refused before the old contract is touched.
  const { billInfos = fail('请先预览账单') } = addInfo
  const { old, payload } = readMove(context, kind, addInfo)
  const reason = kind === 'change' ? changeReasonName(request) : undefined
  if (isBreakDeduct && decided(store, carryOver, payload.deptId) === 'never') fail('该门店不支持结转，请重新预览账单')
  const sharedIds = old.roomIds.filter(id => payload.houseIdList.includes(id))
  // Where a room is in both contracts, the new one may begin on the very day the old one is left,
  // but not a day earlier.
  if (sharedIds.length && payload.beginTime < quitInfo.quiteDate) fail('新合同的开始日期不能早于原合同的离房日期')

  // Only a change of a contract over several houses keeps rooms: going from [a, b] to [b, c] keeps
  // b. Otherwise the list is empty, even if a room is shared.
  const keptRoomIds = kind === 'change' && old.modelType === ContractModel.severalHouses ? sharedIds : []
  endOld(context, kind, old, request, keptRoomIds)
  // The bills are made without ticks and coupons, while `settleMove` below gets the untouched
  // `billInfos` and applies them. It pairs bills with plan entries by position, so
  // `plannedBillIds` must keep the order of the plan.
  const contract = enterContract(context, { ...payload, billInfos: unsettled(billInfos) }, old)
  handOnResidents(store, old, contract)
  if (kind === 'sublet' && contract.customerId === old.customerId) fail('新租客不能与原租客相同')
  settleMove(context, { fromId: old.id, billIds: contract.plannedBillIds, billInfos, isBreakDeduct, payInfo })
  store.moves.add({ id: contract.id, kind, fromId: old.id, keptRoomIds, snapshot: snapshotOf(request) })

  // The same details go into both histories and the approval. A missing reason or a carried sum of
  // 0 gives a falsy entry, which is dropped, so neither leaves an empty line.
  const carried = carriedIn(billInfos)
  const details = [reason && `换房原因：${reason}`, carried && `结转金额：${formatYuan(carried)}`].flatMap(
    one => one || [],
  )
  noteOnContract(store, 'tenant', old, empId, [`${word}至合同${contract.number}`, ...details].join('，'))
  noteOnContract(store, 'tenant', contract, empId, [`由合同${old.number}${word}而来`, ...details].join('，'))
  const left = `${customerOf(store, old).name}，${addressOfContract(store, old)}，${formatDay(quitInfo.quiteDate)}离房`
  const { auditFlag } = submitForApproval(store, moveScenes[kind], {
    by: me.employee,
    bizId: contract.id,
    alsoAbout: [old.id],
    lines: [...contractLines(store, contract), `原合同：${left}`, ...details],
    data: { originalContractId: old.id, request },
  })
  // A move entered again names the refused approval that it came from. It is sought only among the
  // approvals on the old contract, so an id from elsewhere marks nothing.
  const refused = store.approvals.by('record', old.id).find(({ id }) => id === request.auditInstanceId)
  if (wasRefused(refused)) refused.isResubmitted = true
  return { ...sendOut(context, contract, payload, auditFlag), isAllowedHandleBusiness: true, isCertified: 1 }
}

/** Whoever comes from a check-in leaves no contract. */
const readAnyMove = (context: Context, kind: MoveKind, sent: NewContract) =>
  kind === 'change' && sent.checkInId
    ? { old: undefined, payload: contractAfterStay(context, sent) }
    : readMove(context, kind, sent)

/**
 * Narrows the type as well: past this check, the save handler can treat the request as one that
 * leaves a contract.
 */
const leavesStay = (request: MoveRequest | MoveRequest<StayQuit>): request is MoveRequest<StayQuit> =>
  Boolean(request.addInfo.checkInId)

export const contractMoveHandlers = [
  ...(['change', 'sublet'] as const).flatMap(kind => [
    answer(moveEndpoints[kind].preview, (query, context) => {
      // The dates are brought into the form of `formatDate` first, since `readMove` compares them
      // as text.
      const days = { beginTime: formatDate(query.beginTime), endTime: formatDate(query.endTime) }
      const { old, payload } = readAnyMove(context, kind, { ...(query as NewContract), ...days })
      return previewMove(readDraft(context, payload, old).plan, query)
    }),
    answer(moveEndpoints[kind].document, (query, context) => {
      const { old, payload } = readAnyMove(context, kind, query)
      return draftDocument(context, { ...payload, billInfos: query.billInfos }, old)
    }),
    answer(moveEndpoints[kind].save, (request, context) => {
      if (!leavesStay(request)) return moveContract(context, kind, request)
      return kind === 'change' ? moveStayToContract(context, request) : fail('入住不支持转租')
    }),
  ]),

  answer(getRefusedChange, ({ instanceId }, context) => {
    const instance = findInstance(context, instanceId)
    // Only a change can be begun again here, and only by the employee who submitted it.
    const isOwn = instance.scene === moveScenes.change.id && instance.submitterId === context.me.employee.empId
    if (!isOwn || !wasRefused(instance)) fail('该审批不可重新提交')
    const { store } = context
    // `request` is optional in what the approval keeps, so an instance without one can't be
    // entered again.
    const { originalContractId, request = fail('该审批不可重新提交') } = instance.data as Asked
    const { addInfo, quitInfo, payInfo, isBreakDeduct, changeReasonId, changeReasonType, roomChangeApplyId } = request
    // `newContractId` is the id of the contract that the refusal took off the books, so it no
    // longer leads to a stored contract.
    return {
      ...{ originalContractId, roomChangeApplyId, isBreakDeduct, newContractId: instance.bizId },
      ...{ changeReasonId: changeReasonId!, changeReasonType: changeReasonType!, billInfos: addInfo.billInfos },
      originalContractBill: { addBillInfoList: planBills(addInfo) },
      quitInfo: toStoredQuit(store, quitInfo),
      delivery: addInfo.propertyDelivery && deliveryOf(store, addInfo.propertyDelivery),
      payment: { ...payInfo, vouchers: filesByIds(store, payInfo?.voucherIdList ?? []) },
    }
  }),
]
