/*
 * Answers the requests of the order API. A handler finds the order for the operation that is asked
 * for, checks further rights where the form calls for them, and passes it to the actions, which do
 * the work. One set of functions builds the step and follow-up handlers for each kind;
 * resubmitting and urging are added for the kinds other than complaints, and two more ways to
 * dispatch for complaints.
 */
import { relateHouse } from '@/areas/houses/api/links'
import { orderApi, sendUrge } from '@/areas/workOrders/api/orders'
import type { Dispatch, OrderEntry } from '@/areas/workOrders/api/records'
import { orderKinds, OrderStatus, StepType, type OrderKind } from '@/areas/workOrders/codes'
import { kinds, moduleMarkOf } from '@/areas/workOrders/rules/kinds'
import { isResubmission, markFor } from '@/areas/workOrders/rules/operations'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { page } from '../../queries'
import { followUpsOf, writeFollowUp } from '../followUps/actions'
import { findRoom } from '../houses/rooms'
import {
  acceptOrder,
  appraiseOrder,
  cancelOrder,
  completeOrder,
  deleteOrder,
  dispatchOrder,
  relateOrder,
  submitOrder,
  urgeHandler,
} from './actions'
import { editOrder, enterOrder, ownFileIds } from './entry'
import { stepNames } from './history'
import type { WorkOrder } from './model'
import { findFor, findOrder, isSlotFull, standingOf } from './state'

/**
 * The answer of an edit that ends without `submitOrder`, whose own result is returned in the other
 * cases.
 */
const NO_APPROVAL = { auditFlag: 0 } as const

function requireRoomInSlot({ store }: Context, order: WorkOrder): void {
  if (isSlotFull(store, order)) fail('该时段已约满')
}

function add(context: Context, kind: OrderKind, entry: OrderEntry, dispatch?: Dispatch) {
  const { store, me } = context
  // The right is checked before `enterOrder` writes. Naming a handler at once takes the dispatch
  // right instead of the module's general one.
  requireRight(context, dispatch ? markFor(kind, 'dispatch') : moduleMarkOf(kind))
  const order = enterOrder(store, me.employee, kind, entry)
  // Whoever names the handler at once has found somebody, however full the slot is.
  if (!dispatch) requireRoomInSlot(context, order)
  return submitOrder(store, me.employee, order, dispatch)
}

function edit(context: Context, order: WorkOrder, entry: OrderEntry) {
  // A function, because `editOrder` changes the order in place and the values are needed before
  // and after. Joined to text they can be compared: room r1, day 1000 and hour 8 give 'r1,1000,8'.
  // A missing hour gives 'NaN', which equals itself as text, though not as a number.
  const visitOf = () => [order.roomId, order.dueDay, Number(order.visitBeginTime)].join()
  const before = visitOf()
  editOrder(context.store, context.me.employee, order, entry)
  // An edit that leaves room, day and hour alone is not refused for a full slot.
  if (visitOf() !== before) requireRoomInSlot(context, order)
}

/**
 * The first lookup just reads the status, which decides the operation that the second one asks
 * for: an order under way is handed on, another is dispatched.
 */
function findToDispatch(context: Context, kind: OrderKind, id: string | undefined): WorkOrder {
  const { status } = findOrder(context, kind, id)
  return findFor(context, kind, id, status === OrderStatus.underWay ? 'handOn' : 'dispatch')
}

function addOrEditAndDispatch(context: Context, kind: OrderKind, form: OrderEntry & Dispatch) {
  const { store, me } = context
  const { handler, handName, dispatchComment, isExpedited } = form
  // Picks out the dispatch fields, so the entry fields of the combined form don't travel on with
  // them.
  const dispatch = { handler, handName, dispatchComment, isExpedited }
  if (!form.id) return add(context, kind, form, dispatch)
  const order = findFor(context, kind, form.id, 'edit')
  editOrder(store, me.employee, order, form)
  // Judged after the edit, on the order as it now stands. This branch goes round `findToDispatch`,
  // so the dispatch right has to be required by hand.
  if (isResubmission(kind, standingOf(context, order))) {
    requireRight(context, markFor(kind, 'dispatch'))
    return submitOrder(store, me.employee, order, dispatch)
  }
  dispatchOrder(store, me.employee.empId, findToDispatch(context, kind, order.id), dispatch)
  return NO_APPROVAL
}

const byOf = ({ me }: Context) => me.employee.empId

function stepHandlers(kind: OrderKind) {
  const api = orderApi[kind]
  return [
    answer(api.add, (entry, context) => add(context, kind, entry)),
    answer(api.addDispatch, (form, context) => addOrEditAndDispatch(context, kind, form)),
    answer(api.edit, (entry, context) => {
      edit(context, findFor(context, kind, entry.id, 'edit'), entry)
      return NO_APPROVAL
    }),
    answer(api.dispatch, (form, context) =>
      dispatchOrder(context.store, byOf(context), findToDispatch(context, kind, form.id), form),
    ),
    answer(api.complete, (form, context) =>
      completeOrder(context.store, byOf(context), findFor(context, kind, form.id, 'complete'), form),
    ),
    answer(api.accepting, (form, context) => {
      // Accepting with a handler named also sends the order to somebody, so it takes the dispatch
      // right besides the one to accept.
      if (form.handler) requireRight(context, markFor(kind, 'dispatch'))
      return acceptOrder(context.store, context.me.employee, findFor(context, kind, form.id, 'accept'), form)
    }),
    answer(api.appraise, (form, context) =>
      appraiseOrder(context.store, byOf(context), findFor(context, kind, form.id, 'appraise'), form),
    ),
    answer(api.cancel, ({ id, reason }, context) =>
      cancelOrder(context.store, byOf(context), findFor(context, kind, id, 'cancel'), reason),
    ),
    answer(api.remove, ({ id }, context) => deleteOrder(context.store, findFor(context, kind, id, 'delete'))),
    answer(relateHouse[kind], ({ id, houseId }, context) => {
      // Asked before `findFor`, so that an order with a room gets this message.
      if (findOrder(context, kind, id).roomId) fail('工单已关联房源')
      relateOrder(context.store, byOf(context), findFor(context, kind, id, 'relate'), findRoom(context, houseId).id)
    }),
  ]
}

function followUpHandlers(kind: OrderKind) {
  const family = kinds[kind].followUps
  return [
    answer(orderApi[kind].followUps, (query, context) => {
      // The notes are read by the id of the order that was found, so a request whose order can't
      // be found gets none.
      const notes = followUpsOf(context.store, family, findOrder(context, kind, query.bizId, true).id)
      // A note written by hand has no step. It becomes `StepType.note`, for which `stepNames`
      // holds undefined, so its row has no type name.
      const rows = notes.map(({ content, picList, step = { type: StepType.note }, ...note }) => ({
        ...note,
        ...step,
        typeName: stepNames[step.type],
        comment: content,
        picVideoList: picList,
      }))
      return page(rows, query)
    }),
    answer(orderApi[kind].addFollowUp, ({ bizId, comment, picVideoIdList }, context) => {
      // Finding the order comes first, and its company then decides which files are kept; ids of
      // other companies' files are dropped without an error.
      const order = findOrder(context, kind, bizId)
      writeFollowUp(context, {
        family,
        bizId,
        content: comment,
        fileIds: ownFileIds(context.store, order, picVideoIdList),
      })
    }),
  ]
}

/**
 * Complaints are left out because the handlers below read `resubmit` and `job.urgeType` of each
 * kind in this list.
 */
const jobKinds = orderKinds.filter(kind => kind !== 'complaint')

export const orderHandlers = [
  ...orderKinds.flatMap(stepHandlers),
  ...orderKinds.flatMap(followUpHandlers),

  ...jobKinds.map(kind =>
    answer(orderApi[kind].resubmit, (entry, context) => {
      // `isResubmission` decides here in place of an operation passed to `findFor`. The edit comes
      // before `submitOrder`, so what is submitted is the new entry.
      const order = findOrder(context, kind, entry.id)
      if (!isResubmission(kind, standingOf(context, order))) fail('该工单不可重新提交')
      edit(context, order, entry)
      return submitOrder(context.store, context.me.employee, order)
    }),
  ),

  answer(orderApi.complaint.reassign, (form, context) => addOrEditAndDispatch(context, 'complaint', form)),
  answer(orderApi.complaint.anewDispatch, (form, context) =>
    dispatchOrder(context.store, byOf(context), findFor(context, 'complaint', form.id, 'dispatch'), form),
  ),

  answer(sendUrge, ({ workOrderId, workOrderType, noticeTypeList }, context) => {
    // The type is turned into a number before comparing, so '2' and 2 find the same kind. Anything
    // that isn't a number matches none and fails.
    const kind = jobKinds.find(one => kinds[one].job.urgeType === Number(workOrderType)) ?? fail('工单信息不完整')
    const order = findFor(context, kind, workOrderId, 'urgeHandler')
    if (!noticeTypeList.length) fail('请选择通知类型')
    return { recordId: urgeHandler(context.store, byOf(context), order, noticeTypeList) }
  }),
]
