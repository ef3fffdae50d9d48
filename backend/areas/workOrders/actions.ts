/*
 * Moves a work order through its life: raised, dispatched, completed, accepted, rated or
 * cancelled. Each step changes the order itself, records the step in the history and tells the
 * people concerned. Raising and accepting may pass through an approval first; the scene rules then
 * run the same functions later, in the name of the submitter. Complaints take no approval and
 * carry no fees, and can come back through their rating. Rejected work returns to waiting with its
 * old dispatch and completion kept, which later steps rely on.
 */
import { AuditScene } from '@/areas/approvals/codes'
import type { Acceptance, Appraisal, Completion, Dispatch } from '@/areas/workOrders/api/records'
import { AcceptingResult, OrderStatus, StepType } from '@/areas/workOrders/codes'
import { signedAmount } from '@/areas/workOrders/rules/fees'
import { goodsText } from '@/areas/workOrders/rules/goods'
import { kinds } from '@/areas/workOrders/rules/kinds'
import { formatYuan } from '@/core/money'
import { HOUR } from '../../clock'
import { fail } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { needsApproval, submitForApproval } from '../approvals/actions'
import type { ApprovalRequest } from '../approvals/model'
import { defineScene, type SceneRules } from '../approvals/scenes'
import { staffOf } from '../houses/staff'
import { checkDelivery, furnishRoom, handOverGoods } from './deliveries'
import { colleagueOf, ownFileIds } from './entry'
import { billAdvances, checkedFee, dropFees, moveFees, setFees } from './fees'
import { recordStep, tell } from './history'
import type { WorkOrder } from './model'
import { addressOfOrder, needsAcceptance } from './state'

// The steps of an order. Whether one may be taken now is for the handlers to ask.

type Outcome = { auditFlag: 0 | 1 }

/**
 * Requests made here carry the id of their order as bizId, so the lookup is taken to succeed.
 */
const orderOf = (store: Store, { bizId }: ApprovalRequest<unknown>) => store.workOrders.get(bizId)!
const facts = (store: Store, request: ApprovalRequest<unknown>) => {
  const { status, deptId } = orderOf(store, request)
  return { status, deptId }
}

/** An order that was raised with a handler goes to them once it is approved. */
const raising: SceneRules<Dispatch | undefined> = {
  facts,
  // Also called directly by submitOrder for complaints, with no more than bizId, data and
  // submitterId, so it must not read anything else of the request.
  passed(store, request) {
    const order = orderOf(store, request)
    if (request.data) dispatchOrder(store, request.submitterId, order, request.data)
    else tell(store, order, { by: request.submitterId, to: [order.maintainerId], title: '待派单' })
  },
}

const accepting: SceneRules<Acceptance> = {
  facts,
  // The decision is carried out only now, with the form as it was submitted, so the time of
  // acceptance is that of the approval.
  passed: (store, request) => decideAcceptance(store, request.submitterId, orderOf(store, request), request.data),
  refused(store, request, how) {
    // Only a rejection sends the work back. A request that ends in another way leaves the order
    // where it stands.
    if (how === 'rejected') sendBack(store, request.submitterId, orderOf(store, request))
  },
}

const scenesOf = (raised: AuditScene, accepted: AuditScene) => ({
  raised: defineScene(raised, raising),
  accepted: defineScene(accepted, accepting),
})
/**
 * Complaints have no entry. submitOrder and acceptOrder both branch off for them before they look
 * up a scene here.
 */
const scenes = {
  repair: scenesOf(AuditScene.repair, AuditScene.repairAcceptance),
  clean: scenesOf(AuditScene.clean, AuditScene.cleanAcceptance),
  distribution: scenesOf(AuditScene.distribution, AuditScene.distributionAcceptance),
  universal: scenesOf(AuditScene.universal, AuditScene.universalAcceptance),
}

export const deliveriesNeedApproval = (store: Store, by: Employee) =>
  needsApproval(store, by, scenes.distribution.raised)

const summaryOf = (store: Store, order: WorkOrder) => [
  `房源：${addressOfOrder(store, order)}`,
  `${kinds[order.kind].requester}：${order.applyName}`,
  ...(order.promotionDesc ? [`描述：${order.promotionDesc}`] : []),
  ...(order.goods.length ? [`物品：${order.goods.map(line => `${goodsText(line)}*${line.quantity}`).join('、')}`] : []),
]

/** Sends a new or mended order on its way: into its approval, and then to the handler if one is named. */
export function submitOrder(store: Store, by: Employee, order: WorkOrder, dispatch?: Dispatch): Outcome {
  // Checked before anything is submitted, so that a wrong handler shows up at once and not when
  // the approval passes.
  if (dispatch) colleagueOf(store, order, dispatch.handler, '请选择处理人')
  const request = { bizId: order.id, data: dispatch }
  if (order.kind === 'complaint') {
    // A complaint is treated as approved on the spot, which dispatches it or tells the maintainer.
    raising.passed!(store, { ...request, submitterId: by.empId })
    return { auditFlag: 0 }
  }
  // While deliveries need approval, a handler can't be named along with the order.
  if (dispatch && order.kind === 'distribution' && deliveriesNeedApproval(store, by))
    fail('已开启配货审批，审批通过后才能指派')
  return submitForApproval(store, scenes[order.kind].raised, { ...request, by, lines: summaryOf(store, order) })
}

/**
 * Serves first dispatch, reassignment and renewed dispatch alike. The handler is looked up before
 * the order is touched.
 */
export function dispatchOrder(store: Store, by: string, order: WorkOrder, dispatch: Partial<Dispatch>): void {
  const { empId, name } = colleagueOf(store, order, dispatch.handler, '请选择处理人')
  // Urgency carries over from the last dispatch unless it is given anew; the comment doesn't.
  const { dispatchComment = '', isExpedited = order.dispatch?.isExpedited ?? 0 } = dispatch
  // Has to be read before the status and the dispatch are overwritten. Only an order under way has
  // a former handler; one that was sent back keeps its old dispatch but is waiting.
  const former = order.status === OrderStatus.underWay ? order.dispatch?.handler : undefined
  // An order under way is handed on. Otherwise an earlier completion means that the work was sent
  // back, and without one this is the first dispatch.
  const type = former ? StepType.handedOn : order.completion ? StepType.dispatchedAgain : StepType.dispatched
  order.status = OrderStatus.underWay
  order.dispatch = { handler: empId, handName: name, dispatchComment, isExpedited }
  // A complaint that came back unsolved is rated anew.
  if (order.kind === 'complaint') order.appraisal = undefined
  recordStep(store, order, by, { type, currentHandlerName: name, content: dispatchComment })
  tell(store, order, { by, to: [empId], title: isExpedited ? '待处理（加急）' : '待处理' })
  if (former !== empId) tell(store, order, { by, to: [former], title: `已改派给${name}` })
}

const URGE_PAUSE = HOUR / 2

/** The id of the record; none while the last urge is too recent. */
export function urgeHandler(store: Store, by: string, order: WorkOrder, ways: string[]): string | undefined {
  // Urged at 10:00, it refuses at 10:29 and allows again at 10:30.
  if (order.urgedAt && store.now() - order.urgedAt < URGE_PAUSE) return undefined
  // Expects an order that has been dispatched.
  const { handler, handName } = order.dispatch!
  const { title, job } = kinds[order.kind]
  // The pause starts and the step is recorded whichever ways were chosen.
  order.urgedAt = store.now()
  if (ways.includes('pushMsg')) tell(store, order, { to: [handler], title: '催单提醒', subType: job?.urgeMessageType })
  if (ways.includes('sms'))
    store.send({
      to: staffOf(store, handler).phone,
      text: `${addressOfOrder(store, order)}的${title}被催单，请尽快处理`,
    })
  return recordStep(store, order, by, { type: StepType.urged, content: `已提醒${handName}尽快处理` }).id
}

/**
 * Without liability no name is needed, and an id that was sent anyway is ignored. With it, the
 * person goes through the same lookup as a handler.
 */
const liableName = (store: Store, order: WorkOrder, isLiable?: number, empId?: string) =>
  isLiable ? colleagueOf(store, order, empId, '请选择责任人').name : undefined

export function completeOrder(store: Store, by: string, order: WorkOrder, form: Completion): void {
  // The id and the fee rows are kept out of what is stored as the completion; the rows go to
  // setFees.
  const { id: _id, expenseBillFormList, ...completion } = form
  // The field is named after the kind: a repair reads repairContent, a complaint complaintContent.
  const content = form[`${order.kind}Content`]?.trim()
  // Only an explicit 0 means unsolved; a missing answer counts as solved.
  const isSolved = form.completeIsSolve !== 0
  // Whoever completes a complaint is its finisher, whatever the form says.
  const finisherId = order.kind === 'complaint' ? by : form.finisherId
  const finisher = colleagueOf(store, order, finisherId, '请选择完成人')
  const liable = liableName(store, order, form.completeIsLiable, form.completePersonLiableId)
  // Compared while order.completion still holds the earlier choice; after the assignment below
  // both sides would be the same.
  const mergeChanged = flag(order.completion?.isMergeRecentBill) !== flag(form.isMergeRecentBill)
  // Work that is done again must not keep the verdict on the earlier attempt.
  order.acceptance = undefined
  order.completion = {
    ...completion,
    finisherId,
    finisherName: finisher.name,
    finisherPhone: staffOf(store, finisher.empId).phone,
    completePicIdList: ownFileIds(store, order, form.completePicIdList),
    completePersonLiableId: liable && form.completePersonLiableId,
    completePersonLiableName: liable,
  }
  if (order.kind !== 'complaint') setFees(store, order, expenseBillFormList, mergeChanged)
  if (order.kind === 'distribution') checkDelivery(store, order)
  recordStep(store, order, by, {
    type: StepType.completed,
    content,
    fileIds: order.completion.completePicIdList,
    ...(order.kind === 'complaint' && { result: isSolved ? '已解决' : '未解决', resultType: flag(isSolved) }),
  })
  // Without an acceptance step the order closes right away, with its advances billed and its goods
  // handed over.
  if (needsAcceptance(store, order)) order.status = OrderStatus.toAccept
  else close(store, by, order)
  // Read after the branch above, because close has set the status by then.
  const title = order.status === OrderStatus.done ? '已完结' : '待验收'
  tell(store, order, { by, to: [order.maintainerId, order.createrId], title })
}

/**
 * Shared by completion without acceptance and by passed acceptance, so both end with the same
 * billing and handover.
 */
function close(store: Store, by: string, order: WorkOrder): void {
  order.status = OrderStatus.done
  order.closedAt = store.now()
  billAdvances(store, order)
  if (order.kind === 'distribution') handOverGoods(store, by, order)
}

function sendBack(store: Store, by: string, order: WorkOrder): void {
  order.status = OrderStatus.waiting
  // A complaint may have been closed before its rating sends it back, so the closing time is
  // cleared.
  order.closedAt = undefined
  tell(store, order, {
    by,
    to: [order.dispatch?.handler, order.completion?.finisherId, order.maintainerId],
    title: '需重新处理',
  })
}

/** Work that is passed may need an approval; a rejection counts at once. */
export function acceptOrder(
  store: Store,
  by: Employee,
  order: WorkOrder,
  form: Acceptance & Partial<Dispatch>,
): Outcome {
  const isPassed = form.acceptingResult === AcceptingResult.passed
  // A missing or unknown result stops here, before it could be taken for a rejection.
  if (!isPassed && form.acceptingResult !== AcceptingResult.rejected) fail('请选择验收结果')
  if (isPassed && order.kind !== 'complaint') {
    // The rows are checked before submitting, and the checked ones go into the request, so the
    // approvers see the same fees that are set once it passes.
    const fees = (form.expenseBillFormList ?? []).map(row => checkedFee(store, row))
    const feeTexts = fees.map(fee => `${fee.feeSubjectName}：${formatYuan(signedAmount(fee))}`)
    const lines = [...summaryOf(store, order), ...feeTexts]
    const data: Acceptance = { ...form, expenseBillFormList: fees }
    return submitForApproval(store, scenes[order.kind].accepted, { by, bizId: order.id, lines, data })
  }
  // Rejections of all kinds and passed complaints are decided at once.
  decideAcceptance(store, by.empId, order, form)
  // By now sendBack has set the order to waiting, so this is recorded as dispatched again, not as
  // handed on.
  if (!isPassed && form.handler) dispatchOrder(store, by.empId, order, form)
  return { auditFlag: 0 }
}

/**
 * Runs straight from acceptOrder or later from a passed approval, and needs an order that has been
 * completed.
 */
function decideAcceptance(store: Store, by: string, order: WorkOrder, form: Acceptance): void {
  const { acceptingResult, acceptingComment, acceptingIsLiable, acceptingPersonLiableId, isMergeRecentBill } = form
  const completion = order.completion!
  const isPassed = acceptingResult === AcceptingResult.passed
  // Work that is sent back may leave open who is to blame.
  const isNamed = isPassed || acceptingPersonLiableId
  // Passed work marked as liable must name the person. Rejected work without an id stores the mark
  // but no name.
  const liable = isNamed ? liableName(store, order, acceptingIsLiable, acceptingPersonLiableId) : undefined
  const acceptingPicIdList = ownFileIds(store, order, form.acceptingPicIdList)
  order.acceptance = {
    ...{ acceptingResult, acceptingComment, acceptingPicIdList, acceptingIsLiable },
    acceptingPersonLiableId: liable && acceptingPersonLiableId,
    acceptingPersonLiableName: liable,
    empId: by,
    time: store.now(),
  }
  if (order.kind !== 'complaint') {
    // As in completeOrder, compared before the new choice is written into the completion.
    const mergeChanged = flag(completion.isMergeRecentBill) !== flag(isMergeRecentBill)
    // Settlement terms left out of the form stay as the completion had them.
    const { settlementMethod = completion.settlementMethod, settlementType = completion.settlementType } = form
    Object.assign(completion, { isMergeRecentBill, settlementMethod, settlementType })
    setFees(store, order, form.expenseBillFormList, mergeChanged)
  }
  const type = isPassed ? StepType.accepted : StepType.rejected
  recordStep(store, order, by, { type, content: acceptingComment, fileIds: acceptingPicIdList })
  // Ends here for rejected work, so nothing is billed or handed over. The fees from the form have
  // been set all the same.
  if (!isPassed) return sendBack(store, by, order)
  close(store, by, order)
  tell(store, order, { by, to: [completion.finisherId, order.createrId], title: '已验收通过' })
}

export function appraiseOrder(store: Store, by: string, order: WorkOrder, form: Appraisal): void {
  const { star, appraiseContent = '' } = form
  const appraiseIsSolve = flag(form.appraiseIsSolve)
  const isComplaint = order.kind === 'complaint'
  order.appraisal = { star, appraiseContent, appraiseIsSolve, time: store.now() }
  recordStep(store, order, by, {
    type: StepType.appraised,
    star,
    content: appraiseContent,
    ...(isComplaint && { result: appraiseIsSolve ? '已解决' : '未解决', resultType: appraiseIsSolve }),
  })
  // Only an unsolved complaint goes back. Other kinds keep their status however they are rated.
  if (isComplaint && !appraiseIsSolve) sendBack(store, by, order)
}

export function relateOrder(store: Store, by: string, order: WorkOrder, roomId: string): void {
  store.workOrders.change(order, { roomId })
  moveFees(store, order)
  // A delivery that is done has already handed over its goods, so the new room has to be furnished
  // now; an unfinished one gets there through close.
  if (order.kind === 'distribution' && order.status === OrderStatus.done) furnishRoom(store, by, order)
}

export function cancelOrder(store: Store, by: string, order: WorkOrder, reason = ''): void {
  // Read before the status changes. Only a handler with the work in hand is told; a waiting or
  // finished order has nobody to stop.
  const handler = order.status === OrderStatus.underWay ? order.dispatch?.handler : undefined
  order.status = OrderStatus.void
  order.cancelReason = reason
  dropFees(store, order)
  recordStep(store, order, by, { type: StepType.cancelled, content: reason })
  tell(store, order, { by, to: [handler], title: '已取消' })
}

/** It leaves its house and every list; its approvals still show it. */
export function deleteOrder(store: Store, order: WorkOrder): void {
  store.workOrders.change(order, { isDeleted: true })
}
