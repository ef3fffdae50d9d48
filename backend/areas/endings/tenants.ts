/*
 * Handles the end of tenants' contracts, whole or room by room: showing the form, pricing it,
 * saving, settling later, taking back and correcting notes. The savers first find the contract,
 * check the caller's right over its steward and refuse while an approval runs, then check that the
 * contract's state fits the action. Quits that settle through a request end in submitQuit, which
 * may wait for approval. Rooms are addressed by row ids, which leavingRoom resolves into a leaver
 * of one room.
 */
import { applyKinds } from '@/areas/afterRent/codes'
import { moveKinds } from '@/areas/moves/codes'
import { BillStatus } from '@/areas/bills/codes'
import * as api from '@/areas/endings/api'
import { restoreQuit } from '@/areas/tenantContracts/api/afterQuit'
import { quitContractRoom } from '@/areas/tenantContracts/api/operations'
import { ContractType } from '@/areas/tenantContracts/codes'
import { quitEditTexts, quitRestoreTexts } from '@/areas/tenantContracts/rules/operations'
import type { Mark } from '@/core/marks'
import { requireRight, requireRightOver, withRight } from '../../checks'
import { today } from '../../clock'
import { answer, fail, type Context } from '../../context'
import { flag } from '../../queries'
import { refuseUnderApproval } from '../approvals/state'
import { stateOf } from '../bills/bills'
import { noteOnContract } from '../contracts/history'
import { anyRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { findContract, releaseRoom, residentsOf } from '../tenantContracts/actions'
import { editObstacle, restoreObstacle } from '../tenantContracts/afterQuit'
import type { TenantContract } from '../tenantContracts/model'
import { findContractRoom } from '../tenantContracts/rooms'
import { closeApplication, takeBack } from './actions'
import { settlementLines } from './lines'
import { reckonStays, mayWriteOff } from './settlement'
import { leaverOf } from './state'
import { changesQuit, submitQuit } from './submission'
import { toContractToQuit } from './views'
import { QuitType } from '@/areas/endings/codes'
import { needsBillsSettled } from '@/areas/endings/rules/decisions'
import { HandoverScene } from '@/areas/handover/codes'
import { formatDate, parseDate } from '@/core/date'
import { decided } from '../../core/companySettings'
import type { Store } from '../../store'
import { handoverOf } from '../handover/actions'
import { daySettingsOf } from './limits'
import type { Leaver } from './model'
import { ownerLines } from './ownerShare'

const SETTLE = 'mk_contract_tenant_tzbjz'
const LEAVE = 'mk_contract_tenant_xtzhxjz'
const EDIT = 'mk_contract_tenant_xgtzxx'
const INVITE = 'mk_contract_tenant_yqqr'
/**
 * Gives four marks, two for each kind of move. They count towards the views and fee lists below;
 * the handlers that save check other marks.
 */
const MOVES = (['change', 'sublet'] as const).flatMap(kind => [moveKinds[kind].mark, applyKinds[kind].carryOut.mark])

/**
 * leaverOf takes for granted that the contract exists, so the id goes through findContract with
 * the caller's context first.
 */
const leaving = (context: Context, id: string) =>
  leaverOf(context.store, 'tenantContract', findContract(context, id).id)

/**
 * Works for a contract and for one of its rooms alike: a room's leaver carries the contract's id,
 * so signer, bank data and details come from the contract in both cases.
 */
function viewOf(context: Context, leaver: Leaver, isAgain = false): api.ContractToQuit {
  const { store } = context
  const { signer, details, modelType } = store.tenantContracts.get(leaver.id)!
  const { paymentType, bankAccountType, paymentNo, bank, subBank } = signer
  const record = toContractToQuit(context, leaver, {
    ...{ isAgain, paymentType, bankAccountType, paymentNo, bank, subBank },
  })
  // These settings belong to the record's department. A later-day limit that is empty, 0 or not a
  // number becomes undefined.
  const { unEditable, canLaterCurrent } = daySettingsOf(store, record.deptId)
  return {
    ...record,
    modelType,
    signType: details.signType,
    predictEndTime: parseDate(details.predictEndTime)?.getTime(),
    breakDateAllowEqual: Boolean(unEditable),
    unEditable: Boolean(unEditable),
    canLaterDay: Number(canLaterCurrent) || undefined,
    isNeedSettled: flag(decided(store, needsBillsSettled, record.deptId)),
  }
}

/**
 * The owner's lines are worked out from the tenant's, so the tenant's list has to be ready first.
 */
function feeListOf(context: Context, leaver: Leaver, query: api.FeeListQuery): api.FeeList {
  const detailList = settlementLines(context.store, leaver, query)
  const ownerDetailList = ownerLines(context.store, leaver, query.quiteDate, detailList)
  return { detailList, ownerDetailList, otherAllocationList: [], markBadDebtFlag: !mayWriteOff(context) }
}

/**
 * A bill passes if it is due later than now, is no longer unsettled, or has nothing outstanding.
 * On 5 May an unsettled bill due 1 May with 300 outstanding gives false, while the same bill due 1
 * June does not count. A contract without bills gives true.
 */
const hasPaidWhatIsDue = (store: Store, id: string) =>
  store.bills.by('source', id).every(bill => {
    const { status, outstanding } = stateOf(store, bill)
    return bill.due > store.now() || status !== BillStatus.unsettled || outstanding <= 0
  })

/** For the quits that take no open bill over. */
function requireBillsPaid({ store }: Context, { id, details }: TenantContract, { terminateType }: api.QuitRequest) {
  // Applies to normal quits alone, and just where the department's setting asks for it; a breach
  // goes through with open bills.
  if (
    terminateType === QuitType.normal &&
    decided(store, needsBillsSettled, details.deptId) &&
    !hasPaidWhatIsDue(store, id)
  )
    fail('存在未结清的账单，请先结清账单，再办理正常退租')
}

/**
 * The common gate of the savers here that end, settle or restore a quit. It does not look at
 * whether the contract still runs, because corrections, later settlements and restores work on
 * ended ones; callers check that themselves.
 */
function contractToQuit(context: Context, id: string, marks: Mark | Mark[]): TenantContract {
  const contract = findContract(context, id)
  // The right is measured against the maintainer of the first room's home; the contract's own
  // maintainer stands in when that room or its maintainer is not found.
  const steward = anyRoom(context.store, contract.roomIds[0])?.home.maintainerId ?? contract.details.maintainerId
  requireRightOver(context, marks, steward, '您无权限操作该合同')
  refuseUnderApproval(context.store, id, '租客合同还在审批中，不可退租')
  return contract
}

function requireRunning({ ended, renewedBy }: TenantContract): void {
  if (ended) fail('合同已退租或作废')
  if (renewedBy) fail('该合同已续签，请先作废续签的合同')
}

/** A room that is in the contract, or the one that left it last: only that quit can still be changed. */
function leavingRoom(context: Context, rowId: string): Leaver {
  const { store } = context
  const { contract, roomId } = findContractRoom(context, rowId)
  // If r1 and then r2 left the contract, the row of r2 still resolves as long as its ending is
  // stored, while that of r1 fails.
  const leftLast = contract.leftRooms?.at(-1)?.roomId === roomId && store.endings.get(rowId)
  return contract.roomIds.includes(roomId) || leftLast ? leaverOf(store, 'tenantContract', rowId) : fail('该房间已退租')
}

/** It runs, or its quit is corrected. */
function contractToSettle(context: Context, request: api.QuitRequest, mark: Mark): TenantContract {
  // Decides both the right that is asked for and the state that is expected: a change needs a
  // contract ended by quit or breach, a new quit one that still runs. A voided contract fits
  // neither.
  const isEdit = changesQuit(context.store, request)
  const contract = contractToQuit(context, request.id, isEdit ? EDIT : mark)
  if (isEdit) {
    if (!['quit', 'breach'].includes(contract.ended?.how ?? '')) fail('该合同未退租')
    const obstacle = editObstacle(context.store, contract)
    if (obstacle) fail(quitEditTexts[obstacle] ?? '该合同的退租信息不允许修改')
  } else requireRunning(contract)
  return contract
}

export const tenantHandlers = [
  ...withRight(
    [SETTLE, LEAVE, EDIT, INVITE, ...MOVES],
    [
      answer(api.viewContractForQuit, ({ id, isAlwaysView }, context) =>
        viewOf(context, leaving(context, id), !!isAlwaysView),
      ),
      answer(api.getQuitFeeList, (query, context) => feeListOf(context, leaving(context, query.id), query)),
      answer(api.checkContractBillsSettled, ({ bizId }, context) => ({
        isSettled: flag(hasPaidWhatIsDue(context.store, findContract(context, bizId).id)),
      })),
      answer(api.viewRoomForQuit, ({ id }, context) => viewOf(context, leavingRoom(context, id))),
      answer(api.getRoomQuitFeeList, ({ propertyDelivery, ...query }, context) => {
        const { store } = context
        const leaver = leavingRoom(context, query.id)
        // A room that was handed over apart has been charged for that already.
        const key = { bizId: leaver.id, roomId: leaver.roomIds[0]!, scene: HandoverScene.moveOut }
        // An existing move-out handover means the delivery is left out of the fees. The exception
        // is a stored quit whose own request included it: when that quit is corrected, the charge
        // has to stay in the list.
        const isCharged = handoverOf(store, key) && !store.endings.get(query.id)?.request.propertyDelivery
        return feeListOf(context, leaver, { ...query, propertyDelivery: isCharged ? undefined : propertyDelivery })
      }),
    ],
  ),

  answer(api.saveQuit, (request, context) => {
    // Runs for its checks alone; it must stay ahead of submitQuit, which looks at neither the
    // caller's right nor whether the contract has ended.
    contractToSettle(context, request, SETTLE)
    if (!request.renterPayMethodType) fail('请选择付款方式!')
    // Clears a 0 that the client may have sent, which would mark the quit as one to be settled
    // later.
    return submitQuit(context, leaving(context, request.id), { ...request, isSettlement: undefined })
  }),
  answer(api.saveQuitWithoutSettlement, (request, context) => {
    const contract = contractToSettle(context, request, LEAVE)
    // A quit that was saved unsettled has 0 here and can be saved again; one that is settled must
    // not fall back to unsettled.
    if (contract.quit?.isSettlement) fail('该退租已结账，请刷新后重试')
    requireBillsPaid(context, contract, request)
    // Overrides whatever was sent. The 0 makes the facts read 后续结账, and without a payment method
    // the balance is not compared when the approval passes.
    const unsettled = { isSettlement: 0, billDetails: undefined, renterPayMethodType: undefined } as const
    return submitQuit(context, leaving(context, request.id), { ...request, ...unsettled })
  }),
  answer(api.saveQuitCheckout, (request, context) => {
    const { quit, ended } = contractToQuit(context, request.id, SETTLE)
    // Accepts a quit saved with 0 and not yet settled. requireRunning would be wrong here, as a
    // contract in this state has normally ended.
    if (quit?.isSettlement !== 0 || ended?.how === 'void') fail('该合同没有待结账的退租')
    if (!request.renterPayMethodType) fail('请选择付款方式!')
    return submitQuit(context, leaving(context, request.id), { ...request, isSettlement: undefined })
  }),

  /** The rent of a half-open contract covers whatever rooms it has, so there nothing is settled. */
  answer(quitContractRoom, (sent, context) => {
    const { store, me } = context
    const leaver = leavingRoom(context, sent.id)
    const roomId = leaver.roomIds[0]!
    // leavingRoom also lets through the room that left last, so this tells a correction from a new
    // quit, which need different marks.
    const hasLeft = !findContract(context, leaver.id).roomIds.includes(roomId)
    const contract = contractToQuit(context, leaver.id, hasLeft ? EDIT : [SETTLE, LEAVE])
    requireRunning(contract)
    if (contract.contractType === ContractType.halfOpen) {
      // Residents are found and their stays reckoned while the room is still in the contract.
      // reckonStays returns a function, and that is run after the release.
      const stays = residentsOf(store, contract).filter(one => one.roomId === roomId)
      const settleStays = reckonStays(store, stays, formatDate(store.now()))
      releaseRoom(store, contract, roomId, today(store), me.employee.empId)
      settleStays(me.employee)
      closeApplication(store, me.employee, sent.extraScene?.bizId)
      return noteOnContract(
        store,
        'tenant',
        contract,
        me.employee.empId,
        `房间「${placeOf(store, roomId).fullAddress}」退租`,
      )
    }
    // A request without a leaving date suits the half-open case above; other contracts need the
    // full quit request.
    if (!('quiteDate' in sent)) return fail('该合同的房间不可直接退租')
    // A room that has left accepts an edit or a refused request handed in again, but not a fresh
    // quit.
    if (hasLeft && !sent.isEdit && !sent.resubmit) fail('该房间已退租')
    // The last room cannot go alone, since that would leave a contract without rooms; the whole
    // contract has to be quit instead.
    if (!hasLeft && contract.roomIds.length === 1) fail('合同内的房源至少保留一间！')
    requireBillsPaid(context, contract, sent)
    return submitQuit(context, leaver, sent)
  }),

  answer(restoreQuit, ({ id }, context) => {
    const { store, me } = context
    const contract = contractToQuit(context, id, 'mk_contract_tenant_tzhy')
    // A voided contract has ended too, but not through a quit, so there is nothing to restore.
    if (!contract.ended || contract.ended.how === 'void') fail('该合同未退租')
    const obstacle = restoreObstacle(store, contract)
    if (obstacle) fail(quitRestoreTexts[obstacle]!)
    takeBack(store, store.endings.get(id)!, me.employee.empId)
  }),

  answer(api.updateBreakInfo, ({ id, quiteComment, fileIds }, context) => {
    const { store, me } = context
    requireRight(context, EDIT)
    const contract = findContract(context, id)
    // Takes the stored request of the quit or, without one, the contract's own end record. The
    // object is changed in place below, so it must be the stored one and not a copy.
    const noted = store.endings.get(id)?.request ?? contract.ended ?? fail('该合同的退租信息不允许修改')
    refuseUnderApproval(store, id, '退租信息正在审批中，不允许修改')
    // One call saves either the files or the comment. If fileIds is present, even as an empty
    // list, the comment in the same call is ignored.
    Object.assign(noted, fileIds ? { fileIds } : { quiteComment })
    noteOnContract(store, 'tenant', contract, me.employee.empId, fileIds ? '修改了退租凭证' : '修改了退租备注')
  }),
]
