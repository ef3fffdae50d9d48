/*
 * Answers the requests made on a stay that already exists, from the test whether a step is allowed
 * to voiding it, undoing its check-out and keeping its follow-ups. A handler first finds the stay
 * by way of findCheckIn or `allowing`, then refuses through `fail`, and changes the stay in place
 * only after that, together with the bills, the reservation and the room's log. Voiding has to
 * come before deleting. The check before an undo and the undo itself share undoObstacle, so that
 * they can't disagree on its rules.
 */
import {
  addCheckInFollowUp,
  checkInOperationCheck,
  checkUndoCheckOut,
  deleteCheckIn,
  listCheckInFollowUps,
  openSmartDeviceAccounts,
  sendEvaluationInvite,
  setCheckInDeduction,
  undoCheckOut,
  voidCheckIn,
} from '@/areas/checkIns/api'
import { CheckInStep, Deduction, UndoObstacle, undoObstacleTexts } from '@/areas/checkIns/codes'
import { checkInOperations, type CheckInOperation } from '@/areas/checkIns/rules/menu'
import { HandoverScene } from '@/areas/handover/codes'
import { daysBetween } from '@/core/date'
import type { Mark } from '@/core/marks'
import { answer, fail, type Context } from '../../context'
import { flag, page } from '../../queries'
import type { Store } from '../../store'
import { payersIn } from '../meters/billing'
import { openAccountsOf } from '../meters/holders'
import { refuseUnderApproval } from '../approvals/state'
import { reopenLead } from '../clues/actions'
import { dropBill, dropOpenBills } from '../bills/bills'
import { validFlows } from '../bills/state'
import { followUpsOf, writeFollowUp } from '../followUps/actions'
import { dropHandovers } from '../handover/actions'
import { logChange } from '../houses/log'
import { outsidePage } from '../outside/pages'
import { contactOf, customerOf } from '../people/customers'
import { endCheckIn, roomObstacle } from './actions'
import { releaseReservation } from '../reservations/actions'
import { stayFacts } from './approvals'
import { billStay } from './billing'
import { note } from './editing'
import { findCheckIn, isTenantsOwn, requirePlaces, stepObstacle } from './guards'
import type { CheckIn } from './model'
import { toRecord } from './views'
import { takeBack } from '../endings/actions'
import { hasSettledMoney } from '../endings/state'

/**
 * Compared with `>`, so a check-out 90 days back can still be undone and one 91 days back cannot.
 */
const UNDO_DAYS = 90

/** The stay, as long as the rule that draws its buttons offers the operation. */
function allowing(context: Context, id: string, operation: CheckInOperation, mark: Mark): CheckIn {
  const stay = findCheckIn(context, id, mark)
  // Judged anew from the stay as it stands and from the caller's marks, so a button drawn before
  // the stay changed is refused here. A change to what toRecord returns can thereby change what is
  // permitted.
  const isOffered = checkInOperations(toRecord(context, stay), context.me.marks).some(({ type }) => type === operation)
  return isOffered ? stay : fail('入住状态已变化，不可进行此操作')
}

const evaluationPage = outsidePage('checkInEvaluation', (store, { id }: { id: string }) => {
  const stay = store.checkIns.get(id)!
  return {
    title: '入住评价',
    facts: stayFacts(store, stay).slice(0, 3),
    fields: [
      { name: 'score', label: '评分（1-5）', required: true },
      { name: 'comment', label: '评价内容' },
    ],
    actions: {
      send: {
        label: '提交评价',
        run({ score = '', comment = '' }) {
          // The score arrives as text: "5" passes, while "0", "6", "4.5" and an empty field fail,
          // so the number stored below is whole and from 1 to 5.
          if (!/^[1-5]$/.test(score)) fail('评分须为1到5的整数')
          stay.evaluation = { score: Number(score), comment }
          return '感谢您的评价'
        },
      },
    },
  }
})

/**
 * Both the test for moved money and the rollback go by this list, so the bills dropped are the
 * ones that were tested.
 */
const quitBills = (store: Store, { quit }: CheckIn) => store.bills.among(quit?.billIds)

/**
 * Gives the first obstacle in a fixed order, or undefined when the undo may go ahead. A stay that
 * nobody has left, or that isTenantsOwn claims, fails outright instead, so even the mere check
 * answers with an error there.
 */
function undoObstacle(store: Store, stay: CheckIn): UndoObstacle | undefined {
  const { ended, quit, contractId } = stay
  if (ended?.how !== 'left' || isTenantsOwn(store, stay)) fail('当前入住不支持退房还原')
  if (daysBetween(ended.time, store.now()) > UNDO_DAYS) return UndoObstacle.tooOld
  // Whoever left with their contract had no check-out of their own.
  if (!quit || store.tenantContracts.get(contractId)?.ended) return UndoObstacle.history
  // In a room change the people went on to another room, so this stay can't be revived on its own.
  if (quit.isRoomChange) return UndoObstacle.roomChange
  // A single valid flow on one of the check-out's bills is enough, because the undo drops those
  // bills.
  if (hasSettledMoney(store, stay.id) || quitBills(store, stay).some(bill => validFlows(store, bill).length))
    return UndoObstacle.moneyMoved
  // Somebody else may have taken the room since. The text that roomObstacle gives is replaced by
  // one general code.
  return roomObstacle(store, stay) ? UndoObstacle.overlaps : undefined
}

export const operationHandlers = [
  answer(checkInOperationCheck, ({ id, operation }, context) => {
    const notAllowReason = stepObstacle(context.store, findCheckIn(context, id, 'mk_house_check_in'), operation)
    return { isAllowOperation: flag(!notAllowReason), notAllowReason }
  }),

  answer(setCheckInDeduction, ({ id, deduction }, context) => {
    const stay = allowing(context, id, 'marker', 'mk_house_chec_in_msfbj')
    // Whatever isn't `free` is stored as `charged`, so no third value gets into the books.
    stay.deduction = deduction === Deduction.free ? Deduction.free : Deduction.charged
    note(context, stay, stay.deduction === Deduction.free ? '标记为不扣费' : '标记为扣费')
  }),

  answer(voidCheckIn, ({ id }, context) => {
    const { store, me } = context
    const stay = findCheckIn(context, id, 'mk_house_chec_in_zwwx')
    const obstacle = isTenantsOwn(store, stay) ? '合同入住请作废租客合同' : stepObstacle(store, stay, CheckInStep.void)
    if (obstacle) fail(obstacle)
    // Has to be asked before endCheckIn, while `ended` still tells whether the stay was running. A
    // stay that was over, or one under a contract, leaves the room's state as it is.
    if (!stay.ended && !stay.contractId)
      logChange(store, { id: stay.roomId }, 5, '入住作废，房态变更为空置', me.employee.empId)
    endCheckIn(stay, 'void', store.now(), '')
    dropOpenBills(store, id)
    // A stay that went through a check-out keeps its reservation as it stands.
    if (!stay.quit) releaseReservation(store, stay, me.employee.empId)
    reopenLead(store, stay, me.employee.empId, '入住已作废')
    note(context, stay, '作废入住')
  }),

  answer(deleteCheckIn, ({ id }, context) => {
    const stay = findCheckIn(context, id, 'mk_house_chec_in_sc')
    if (stay.ended?.how !== 'void') fail('只有已作废的入住才可删除')
    // The record stays in the store and is only marked; toRecord passes the mark on.
    stay.isDeleted = true
  }),

  answer(sendEvaluationInvite, ({ id }, context) => {
    const { store } = context
    const stay = allowing(context, id, 'evaluation', 'mk_house_chec_in_yqpj')
    store.send({
      to: contactOf(customerOf(store, stay)).phone,
      text: `请评价您的入住体验：${evaluationPage.link(store, { id })}`,
    })
  }),

  answer(openSmartDeviceAccounts, ({ id }, context) => {
    const { store } = context
    const stay = allowing(context, id, 'openDevices', 'mk_house_chec_in_znsbkh')
    // With the opening moved to now, awaitsDevices turns false and the record no longer shows the
    // button.
    stay.devicesOpenAt = store.now()
    openAccountsOf(store, stay.roomId, payersIn(store, stay.roomId), context.me.employee.name)
    note(context, stay, '智能设备开户')
  }),

  answer(checkUndoCheckOut, ({ id }, context) => {
    const noType = undoObstacle(context.store, findCheckIn(context, id, 'mk_house_chec_in_tfhy'))
    return { isCanReduction: flag(!noType), noType }
  }),

  answer(undoCheckOut, ({ id }, context) => {
    const { store, me } = context
    const stay = findCheckIn(context, id, 'mk_house_chec_in_tfhy')
    // From here to requirePlaces nothing is changed, so a refusal by one of these tests leaves the
    // stay as it was.
    refuseUnderApproval(store, id)
    const obstacle = undoObstacle(store, stay)
    if (obstacle) fail(undoObstacleTexts[obstacle])
    requirePlaces(store, stay)
    // An ending is kept under the stay's own id. Where there is one, takeBack does the rollback;
    // the other branch does it step by step.
    const ending = store.endings.get(id)
    if (ending) takeBack(store, ending, me.employee.empId)
    else {
      // A check-out from former books has not kept how the bills stood.
      for (const bill of quitBills(store, stay)) dropBill(store, bill)
      // The loop above finds its bills through `quit`, so `quit` may be cleared only after it. The
      // stay is made to run again before billStay bills its terms anew.
      dropHandovers(store, id, HandoverScene.moveOut)
      Object.assign(stay, { ended: undefined, quit: undefined })
      billStay(store, stay, me.employee.empId)
    }
    // As in voidCheckIn and `register`, only a stay without a contract changes the room's state in
    // the log.
    if (!stay.contractId) logChange(store, { id: stay.roomId }, 5, '退房还原，房态变更为已租', me.employee.empId)
    note(context, stay, '退房还原')
  }),

  answer(listCheckInFollowUps, (query, context) =>
    page(followUpsOf(context.store, 'checkIn', findCheckIn(context, query.checkInId, 'mk_house_check_in').id), query),
  ),
  answer(addCheckInFollowUp, ({ checkInId, content, picIdList }, context) => {
    // Finding the stay first keeps a follow-up from being written for an id that the caller can't
    // reach.
    const { id } = findCheckIn(context, checkInId, 'mk_house_check_in')
    writeFollowUp(context, { family: 'checkIn', bizId: id, content, fileIds: picIdList })
  }),
]
