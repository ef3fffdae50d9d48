/*
 * Answers requests about applications of five kinds: listing, viewing, deciding, removing, and
 * checking whether one can be carried out. `handlersOf` builds the handlers for one kind and keeps
 * that kind in its closure. A decision goes through `toOperate`, which finds the application and
 * asks the button rules about it, and then through `decide`, which sets the status, writes the
 * history and may clear the room's tag. The pre-checks leave the status alone: `preCheck` collects
 * obstacles and answers with the first that holds, along with what the next form needs.
 */
import {
  addQuitApplyFollowUp,
  applyEndpoints,
  listQuitApplyFollowUps,
  auditCheckInApply,
  preHandleRoomChangeApply,
  preHandleRoomExtendApply,
  preHandleRoomQuitApply,
  preHandleSubletApply,
  Verdict,
  type AfterRentApply,
  type ChangeReason,
} from '@/areas/afterRent/api/applications'
import { applyKinds, ApplyRecordType, ApplyStatus, type ApplyKind } from '@/areas/afterRent/codes'
import { renewalMarks } from '@/areas/afterRent/marks'
import { applyOperations, type ApplyOperation } from '@/areas/afterRent/rules/operations'
import { isUnderApproval } from '@/areas/approvals/rules/audit'
import { CheckInStep } from '@/areas/checkIns/codes'
import { ContractType } from '@/areas/tenantContracts/codes'
import { requireRight, withRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import { flag, is, isWithinDays, newestFirst, page } from '../../queries'
import { auditStatusOf } from '../approvals/state'
import { stepObstacle } from '../checkIns/guards'
import { lockOf } from '../houses/roomLock'
import { anyRoom, scopeOf, visibleTo } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { placeOf } from '../houses/whereabouts'
import { leaveRefusal } from '../moves/contracts'
import { customerOf } from '../people/customers'
import { lacksDeposit, moneyToCheck } from '../tenantContracts/guards'
import { holdersOf } from '../tenantContracts/holders'
import { changeReasonName, noteOnApplication } from './actions'
import { holderOf, toApplication } from './views'
import type { Application } from './model'
import { filesByIds } from '../../core/files'
import { followUpsOf, writeFollowUp } from '../followUps/actions'

/**
 * Builds the full record from the shorter row of `toApplication`. Later spreads win, so the blank
 * name and phone of an arrival have to follow `row`; the real ones are kept as `applyName` and
 * `applyPhone`. Months are split for an extension: 18 become `rentYear` 1 and `rentMonth` 6.
 */
function toRecord(context: Context, application: Application): AfterRentApply {
  const { store } = context
  const { roomId, tenantId, checkInId, createTime, kind, months = 0, history = [] } = application
  const { deptId, houseType } = anyRoom(store, roomId)!.home
  const row = toApplication(context, application)
  return {
    ...application.payee,
    ...application.newRenter,
    changeReasonId: application.changeReasonId,
    targetFullAddress: kind === 'change' ? row.fullAddress : undefined,
    ...(kind === 'extend' && { rentYear: Math.floor(months / 12), rentMonth: months % 12 }),
    ...(kind === 'checkIn' && {
      gender: customerOf(store, holderOf(store, application)).gender,
      ...{ applyName: row.name, applyPhone: row.phone, beginTime: application.time, endTime: application.until },
    }),
    ...row,
    ...(kind === 'checkIn' && { name: '', phone: '' }),
    ...{ tenantId, checkInId, deptId, houseType, houseId: roomId },
    fileDTOList: filesByIds(store, application.fileIds),
    processingStatus: flag(application.isCarriedOut),
    recordList: [
      { recordType: ApplyRecordType.applied, createTime, name: row.name },
      ...history.map(({ time, empId, ...step }) => ({ ...step, createTime: time, name: staffOf(store, empId).name })),
    ],
  }
}

/**
 * An application of another kind is handed on as undefined, just like an unknown id, so the
 * endpoints of one kind can't reach those of another.
 */
function findApplication(context: Context, kind: ApplyKind, id: string): Application {
  const found = context.store.applications.get(id)
  return ownRecord(context, found?.kind === kind ? found : undefined, '申请不存在')
}

/**
 * What passing and turning down have in common: only a change reads the reason's id, and only a
 * refusal reads `rejectReason`.
 */
type Audit = Partial<ChangeReason> & { id: string; rejectReason?: string }

function handlersOf(kind: ApplyKind) {
  const { list, view, invalidate, remove } = applyEndpoints[kind]

  /** The rule that draws the buttons also guards them. */
  function toOperate(context: Context, id: string, operation: ApplyOperation): Application {
    const application = findApplication(context, kind, id)
    // The rules judge the record, not the stored application, so it is built first, together with
    // the marks of whoever asks.
    const offered = applyOperations(kind, toRecord(context, application), context.me.marks)
    return offered.some(({ type }) => type === operation) ? application : fail('申请状态已变化或暂无权限，请刷新后重试')
  }
  function decide(
    context: Context,
    application: Application,
    status: ApplyStatus,
    recordType: number,
    reason?: string,
  ) {
    application.status = status
    noteOnApplication(context.store, application, recordType, context.me.employee.empId, reason)
    const room = anyRoom(context.store, application.roomId)!
    // The tag is matched by time, so one left by an application for another time stays. A passed
    // application keeps its tag until `markCarriedOut` clears it.
    if (status !== ApplyStatus.passed && room.tag?.time === application.time) room.tag = undefined
  }

  function agree({ id, ...reason }: Audit, context: Context) {
    const application = toOperate(context, id, 'pass')
    // Every check comes before `decide`, so a refused request leaves status and history as they
    // were. A holder who has ended can only be turned down here, not passed.
    if (holderOf(context.store, application).ended) fail('该租客已退租或合同已作废，请驳回申请')
    if (kind === 'change')
      application.changeReasonId = changeReasonName(reason) ? reason.changeReasonId : fail('请选择换房原因')
    decide(context, application, ApplyStatus.passed, ApplyRecordType.passed)
  }
  function turnDown({ id, rejectReason }: Audit, context: Context) {
    // A reason of nothing but spaces is trimmed to an empty string and refused, before the
    // application is even looked for.
    const reason = rejectReason?.trim() || fail('请输入驳回原因')
    decide(context, toOperate(context, id, 'reject'), ApplyStatus.rejected, ApplyRecordType.rejected, reason)
  }

  // Renewals have marks of their own; the other kinds use the one in `applyKinds`. The right
  // covers all the handlers in this array.
  return withRight(kind === 'extend' ? renewalMarks : applyKinds[kind].mark, [
    answer(list, (query, context) => {
      const { store, me } = context
      const { id, status, houseType, fuzzyKeyword = '' } = query
      // The same bounds may come under two names. The second name counts only when the first is
      // undefined; an empty string under the first is kept.
      const { createTimeBegin = query.applyBeginTime, createTimeEnd = query.applyEndTime } = query
      const { completeTimeBegin = query.processBeginTime, completeTimeEnd = query.processEndTime } = query
      const isVisible = visibleTo(store, me)
      // Undefined means that no house was asked for, and then `isVisible` decides. When there is a
      // list, a room outside it yields false, which `??` keeps, so visibility isn't tried as a
      // second chance.
      const roomIds = query.houseId || query.housePid ? scopeOf(context, query) : undefined
      const found = store.applications.all().filter(one => {
        if (one.kind !== kind || one.tenantId !== me.enterprise.tenantId || !is(id, one.id)) return false
        const room = anyRoom(store, one.roomId)!
        const { name, phone } = customerOf(store, holderOf(store, one))
        // The time of the latest step in the history, whatever that step was; undefined while
        // there is none.
        const completed = one.history?.at(-1)?.time
        return (
          (roomIds?.includes(room.id) ?? isVisible(room)) &&
          is(status, one.status) &&
          is(houseType, room.home.houseType) &&
          isWithinDays(one.createTime, createTimeBegin, createTimeEnd) &&
          isWithinDays(one.time ?? one.createTime, query.preBeginTime, query.preEndTime) &&
          isWithinDays(completed, completeTimeBegin, completeTimeEnd) &&
          `${name} ${phone} ${room.home.alias} ${placeOf(store, one.roomId).fullAddress}`.includes(fuzzyKeyword.trim())
        )
      })
      // Paging comes before `toRecord`, so customers, files and staff are looked up only for the
      // rows that are sent.
      const rows = page(newestFirst(found), query)
      return { ...rows, records: rows.records.map(one => toRecord(context, one)) }
    }),
    // Only rows say in words how much longer somebody would like to stay.
    answer(view, ({ id }, context) => ({
      ...toRecord(context, findApplication(context, kind, id)),
      renewalPeriod: undefined,
    })),
    ...(kind === 'checkIn'
      ? [
          answer(auditCheckInApply, (query, context) =>
            (query.operationType === Verdict.pass ? agree : turnDown)(query, context),
          ),
        ]
      : [answer(applyEndpoints[kind].pass, agree), answer(applyEndpoints[kind].reject, turnDown)]),
    answer(invalidate, ({ id, invalidReason }, context) =>
      decide(context, toOperate(context, id, 'invalidate'), ApplyStatus.void, ApplyRecordType.void, invalidReason),
    ),
    answer(remove, ({ id }, context) => void context.store.applications.remove(toOperate(context, id, 'remove'))),
  ])
}

/**
 * An arrival has no pre-check, so the functions below needn't handle it.
 */
type Handled = Exclude<ApplyKind, 'checkIn'>
/**
 * The reason is told when the first part is truthy, which lets a text serve as both condition and
 * message.
 */
type Obstacle = [holds: unknown, reason: string]

/** Why the contract or the stay can't be left so; empty when it can. */
function holderRefusal(store: Store, kind: Handled, { contractId, checkInId }: Application): string {
  // A contract takes precedence over a stay. Quitting under a contract gives an empty text here,
  // because its money is checked in the handler for quitting.
  const contract = store.tenantContracts.get(contractId)
  if (contract) return kind === 'change' || kind === 'sublet' ? leaveRefusal(store, kind, contract) : ''
  const stay = store.checkIns.get(checkInId)
  if (!stay || kind === 'extend') return ''
  // Subletting a stay without a contract is held to the same step as changing rooms.
  return stepObstacle(store, stay, kind === 'quit' ? CheckInStep.checkOut : CheckInStep.changeRoom)
}

/** Whether it can be carried out now. */
function preCheck(context: Context, kind: Handled, application: Application, ...more: Obstacle[]) {
  const { store } = context
  const { carryOut, word } = applyKinds[kind]
  // A missing right is handled apart from the obstacles, which come back as a reason in an
  // ordinary answer.
  requireRight(context, carryOut.mark)
  const { contractId, checkInId, status, isCarriedOut } = application
  const holder = holderOf(store, application)
  const refusal = holderRefusal(store, kind, application)
  // The order decides which reason is told: general ones first, those of the particular handler
  // last. An application that is already carried out and whose holder has ended is reported as
  // carried out.
  const obstacles: Obstacle[] = [
    [status !== ApplyStatus.passed || isCarriedOut, '该申请未通过或已办理'],
    [holder.ended, '该租客已退租或合同已作废'],
    [isUnderApproval({ auditStatus: auditStatusOf(store, holder.id) }), `正在审批中，不可${word}`],
    [refusal, refusal],
    ...more,
  ]
  const notAllowReason = obstacles.find(([holds]) => holds)?.[1]
  return { isAllowOperation: flag(!notAllowReason), notAllowReason, contractId, checkInId }
}

export const applicationHandlers = [
  ...(['quit', 'change', 'extend', 'sublet', 'checkIn'] as const).flatMap(handlersOf),

  ...withRight(applyKinds.quit.mark, [
    answer(listQuitApplyFollowUps, ({ id, ...query }, context) =>
      page(followUpsOf(context.store, 'application', findApplication(context, 'quit', id).id), query),
    ),
    answer(addQuitApplyFollowUp, ({ id, content, picIdList: fileIds }, context) => {
      writeFollowUp(context, {
        family: 'application',
        bizId: findApplication(context, 'quit', id).id,
        content,
        fileIds,
      })
    }),
  ]),

  answer(preHandleRoomQuitApply, ({ id }, context) => {
    const { store } = context
    const application = findApplication(context, 'quit', id)
    // Somebody who checked in without a contract has none here, so no money is checked for them
    // either.
    const contract = store.tenantContracts.get(application.contractId)
    // A room leaves a half-open contract without a settlement.
    const isSettled = contract && contract.contractType !== ContractType.halfOpen
    const paying = isSettled ? moneyToCheck(store, contract) : ''
    // With nothing to pay `paying` is empty and the obstacle doesn't hold, so the sentence built
    // around the empty text is never shown.
    const check = preCheck(context, 'quit', application, [paying, `${paying}，暂不可退租`])
    return { ...check, beginTime: holderOf(store, application).begin }
  }),
  answer(preHandleRoomChangeApply, ({ id }, context) => {
    const application = findApplication(context, 'change', id)
    const targetHouseId = application.targetRoomId!
    // Holders come grouped, so the groups are flattened and a single one of whatever sort makes
    // the target taken.
    const isTaken = Object.values(holdersOf(context.store, [targetHouseId])).flat().length > 0
    const target = anyRoom(context.store, targetHouseId)!
    return {
      ...preCheck(
        context,
        'change',
        application,
        [isTaken, '目标房源已出租，不可换房'],
        [lockOf(context.store, target), '目标房源处于锁房状态，不可换房'],
      ),
      targetHouseId,
      targetHousePid: target.home.id,
      targetHouseDeptId: target.home.deptId,
      targetHousePrice: target.price,
    }
  }),
  answer(preHandleRoomExtendApply, ({ id }, context) => {
    const application = findApplication(context, 'extend', id)
    const { store } = context
    const contract = store.tenantContracts.get(application.contractId)
    // Without a contract only the first of these can hold: the other two become undefined instead
    // of reading from it.
    return preCheck(
      context,
      'extend',
      application,
      [!contract, '该租客没有租客合同，请在入住详情中续时长'],
      [contract?.renewedBy, '该合同已续签'],
      [contract && lacksDeposit(store, contract.id), '请先确认该合同的押金已收取，再办理续租'],
    )
  }),
  answer(preHandleSubletApply, ({ id }, context) => {
    const check = preCheck(context, 'sublet', findApplication(context, 'sublet', id))
    // This answer carries a real boolean, whereas the other pre-checks pass the flag on as it is.
    return { ...check, isAllowOperation: Boolean(check.isAllowOperation) }
  }),
]
