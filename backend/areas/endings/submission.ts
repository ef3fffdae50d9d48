/*
 * Takes a quit of a tenant's contract, an owner's contract, a stay or a single contract room from
 * request to execution. submitQuit checks and completes the request, then opens an approval that
 * stores it together with the balance of that moment. Once the approval passes, the scene looks
 * the leaver up afresh, repeats the checks that time can upset, and carries the quit out. The same
 * request also feeds the facts that approvers read and the form that is shown again later.
 */
import { ApplyStatus } from '@/areas/afterRent/codes'
import type { AuditScene } from '@/areas/approvals/codes'
import type { QuitReply, QuitRequest } from '@/areas/endings/api'
import { depositReceipts, HandledBy, quitScenes, QuitType } from '@/areas/endings/codes'
import { handlingName, netOf } from '@/areas/endings/rules/settlement'
import type { HolderKind } from '@/areas/handover/screens'
import { daysBetween, formatDay } from '@/core/date'
import { formatYuan } from '@/core/money'
import { directionWord } from '@/areas/bills/rules/amounts'
import { fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { submitForApproval } from '../approvals/actions'
import { defineScene } from '../approvals/scenes'
import { anyContract } from '../contracts/find'
import { anyRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { contactOf, customerOf } from '../people/customers'
import { carryOut } from './actions'
import { balanceLines, leavingDay } from './lines'
import type { Asked, Leaver } from './model'
import { checkSettlement } from './settlement'
import { askedRequest, endingOf, hasSettledMoney, leaverOf, moneyUnderWay } from './state'
import { approvalOf, wasRefused } from '../approvals/state'
import { checkDay, checkLines } from './limits'
import { ownerSide } from './ownerShare'
import { carryOutRoom } from './rooms'

/**
 * Computed once at submission and again on passing; the two results must match for the quit to go
 * through.
 */
const balanceOf = (store: Store, leaver: Leaver, { quiteDate }: QuitRequest) =>
  netOf(balanceLines(store, leaver, leavingDay(quiteDate)))

/**
 * With three rooms this gives the first room's address followed by 等3套, so the count includes the
 * room named. Without rooms it falls back to the contract's own address, or to an empty string.
 */
export const addressOfLeaver = (store: Store, { roomIds, id }: Leaver): string =>
  roomIds.length
    ? placeOf(store, roomIds[0]).fullAddress + (roomIds.length > 1 ? `等${roomIds.length}套` : '')
    : (anyContract(store, id)?.details.fullAddress ?? '')

/**
 * A leaver without a contract under its id takes the department of its first room's home, so it
 * must have at least one room.
 */
export const deptOfLeaver = (store: Store, { id, roomIds }: Leaver): string =>
  anyContract(store, id)?.details.deptId ?? anyRoom(store, roomIds[0])!.home.deptId

const roles = { tenantContract: '租客', ownerContract: '业主', checkIn: '入住人' }

function handlingFacts({
  handleMethodFlag,
  entrustUserName,
  entrustPhone,
  depositReceiptFlag,
}: QuitRequest): [string, string][] {
  // Without a handling method the request says nothing of who handles it or of the receipt, so
  // both facts are left out.
  if (!handleMethodFlag) return []
  return [
    [
      '办理方式',
      handleMethodFlag === HandledBy.entrusted ? `委托${entrustUserName}（${entrustPhone}）办理` : '本人办理',
    ],
    ['押金收据', depositReceipts.find(({ id }) => id === depositReceiptFlag)?.name ?? '-'],
  ]
}

/** What approver and leaver read of a quit. */
export function quitFacts(store: Store, leaver: Leaver, request: QuitRequest): [string, string][] {
  // The sign of the net picks the direction word, and the amount is printed without it. Missing
  // bill lines count as an empty list.
  const net = netOf(request.billDetails ?? [])
  const settled = `应${directionWord(net)}${formatYuan(Math.abs(net))}，${handlingName(request.renterPayMethodType ?? 1, net)}`
  return [
    ['房源', addressOfLeaver(store, leaver)],
    [roles[leaver.kind], customerOf(store, leaver).name],
    [
      '离房日期',
      `${formatDay(request.quiteDate)}（${request.terminateType === QuitType.breach ? '违约退' : '正常退'}）`,
    ],
    ['结算', request.isSettlement === 0 ? '后续结账' : settled],
    ...handlingFacts(request),
  ]
}

/**
 * Settlement bills are looked up under the room's row when there is one, but payments under way
 * under the whole record. So a payment running on a bill of the contract also holds up the quit of
 * one of its rooms.
 */
function refuseWhilePaying(store: Store, { id, rowId = id }: Leaver): void {
  if (hasSettledMoney(store, rowId)) fail('退租账单已产生实际收支流水，无法修改退租信息')
  const paying = moneyUnderWay(store, id)
  if (paying) fail(`${paying}，暂不可退租`)
}

/** Nothing changes before the last approver has agreed, so a refusal leaves record and bills as they were. */
const sceneFor = (id: AuditScene, kind: HolderKind) =>
  defineScene<Asked>(id, {
    // Uses request.id and not the approval's own record id: for a room it has the form
    // contract~room, and leaverOf needs that to return a leaver with a rowId.
    passed(store, { data: { by, request, balance } }) {
      const leaver = leaverOf(store, kind, request.id)
      refuseWhilePaying(store, leaver)
      // A balance of 1200 at submission and 900 on passing stops the quit, because the approvers
      // agreed to other figures. A whole record that is to be settled later has no payment method
      // and skips this comparison.
      if ((request.renterPayMethodType || leaver.rowId) && balanceOf(store, leaver, request) !== balance)
        fail('提交后账单已发生变化，请驳回后重新提交')
      if (leaver.rowId) carryOutRoom(store, by, leaver, request)
      else carryOut(store, by, leaver, request)
    },
    facts: (_store, { bizId }) => (kind === 'checkIn' ? { checkInId: bizId } : { contractId: bizId }),
  })

const scenes = {
  tenantContract: sceneFor(quitScenes.tenantContract, 'tenantContract'),
  ownerContract: sceneFor(quitScenes.ownerContract, 'ownerContract'),
  checkIn: sceneFor(quitScenes.checkIn, 'checkIn'),
}

/**
 * The leaver's quit that waits or was refused; without one, the quit that stands. That comes first for a tenant's contract
 * as a whole, unless the refused one is handed in again.
 */
export function enteredRequest(
  store: Store,
  leaver: Pick<Leaver, 'id' | 'kind' | 'rowId'>,
  isAgain = false,
): QuitRequest | undefined {
  // Approvals are filed under the contract, so the one found may belong to one of its rooms. If
  // c1~r2 is waiting, the ids differ for c1 as a whole and it counts as having no request of its
  // own.
  const asked = askedRequest(store, leaver)
  const own = asked?.id === (leaver.rowId ?? leaver.id) ? asked : undefined
  const standing = endingOf(store, leaver)?.request
  return leaver.kind === 'tenantContract' && !leaver.rowId && !isAgain ? (standing ?? own) : (own ?? standing)
}

/** It is an edit of the quit that stands, or such an edit again after its refusal. */
export function changesQuit(store: Store, { id, isEdit, resubmit }: QuitRequest): boolean {
  // With resubmit alone, an ending must already be stored. A first quit that was refused has none,
  // so handing it in again is not a change.
  const approval = approvalOf(store, id)
  return Boolean(isEdit || (resubmit && store.endings.get(id) && wasRefused(approval)))
}

/**
 * Returns the request to go on with, which can differ from the one sent in its phone number.
 * Callers must use the result.
 */
export function checkRequest(context: Context, leaver: Leaver, sent: QuitRequest): QuitRequest {
  const { store } = context
  // Leaving on the day the record begins gives 0 and passes; one day earlier gives -1 and fails.
  if (daysBetween(leaver.begin, leavingDay(sent.quiteDate)) < 0) fail('实际离房日期不能小于合同开始日期!')
  refuseWhilePaying(store, leaver)
  checkSettlement(context, leaver, deptOfLeaver(store, leaver), sent)
  // When the quit also has an owner's side, that side's leaver and lines go through the same
  // settlement check, under the department of the original leaver.
  const ofOwner = ownerSide(store, leaver, sent)
  if (ofOwner) checkSettlement(context, ofOwner[0], deptOfLeaver(store, leaver), ofOwner[1])
  if (sent.extraScene) {
    const { contractId, checkInId, status } = ownRecord(
      context,
      store.applications.get(sent.extraScene.bizId),
      '申请不存在',
    )
    // The application must name this very contract or stay. A room's leaver keeps the contract's
    // id, so its application matches through the contract.
    if (![contractId, checkInId].includes(leaver.id) || status !== ApplyStatus.passed) fail('退租申请未通过或已失效')
  }
  // Whoever may not see the number has been shown it with stars.
  const isMasked = sent.paymentPhone?.includes('*')
  // A starred number is exchanged for the one in the entered request, else the customer's contact
  // number; otherwise the stars would be stored as the phone. An unmasked number stays as sent.
  const known =
    enteredRequest(store, leaver, !!sent.resubmit)?.paymentPhone ?? contactOf(customerOf(store, leaver)).phone
  return isMasked ? { ...sent, paymentPhone: known } : sent
}

/**
 * The data stored here is what the scene's passed step reads later, so request and balance must
 * belong to the same moment. For a room, bizId is still the contract's id.
 */
export const askForApproval = (store: Store, by: Employee, leaver: Leaver, request: QuitRequest) =>
  submitForApproval(store, scenes[leaver.kind], {
    by,
    bizId: leaver.id,
    lines: quitFacts(store, leaver, request).map(fact => fact.join('：')),
    data: { by, request, balance: balanceOf(store, leaver, request) },
  })

/** Checks a quit, and carries it out at once or after its approval. */
export function submitQuit(context: Context, leaver: Leaver, sent: QuitRequest): QuitReply {
  const { store, me } = context
  // Comes first because the later checks and the approval must work on the request with its phone
  // number restored.
  const request = checkRequest(context, leaver, sent)
  checkDay(store, leaver, deptOfLeaver(store, leaver), request)
  checkLines(store, leaver, [deptOfLeaver(store, leaver)], request)
  const { auditFlag } = askForApproval(store, me.employee, leaver, request)
  // Read after the approval call, since a quit carried out at once has its ending by then. While
  // it waits for approval no key is returned.
  const quiteConfirmId = auditFlag ? undefined : endingOf(store, leaver)?.confirmation?.key
  return { isAllowHandleBusiness: true, auditFlag, quiteConfirmId }
}
