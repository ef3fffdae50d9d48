/*
 * Carries a room change from one check-in to another through check, settlement and save.
 * `leaveStay` tries the new terms in a preview and opens the check-out, whose `next` hands the
 * finished quit to `settle`. That loads the old check-in and the rights, begins the settlement and
 * opens the page of bills with `save`. `previewOf` translates between a check-in's fees and the
 * plan groups that the settlement works with. `roomChangeApplyId` is passed all the way through,
 * as it decides the pages, the payment methods and parts of the request.
 */
import { withAuditFlag } from '@/areas/approvals/flows/submitting'
import { viewCheckIn, type CheckInPayload } from '@/areas/checkIns/api'
import { stayFacts } from '@/areas/checkIns/flows/saving'
import { toFeePreview } from '@/areas/checkIns/rules/payload'
import type { QuitLine } from '@/areas/endings/api'
import type { LeavingQuit } from '@/areas/endings/flows/form/useQuitForm'
import { quitVariants } from '@/areas/endings/flows/variants'
import { fromStayLine, toStayLine } from '@/areas/endings/rules/checkOut'
import { checkOutLineRights } from '@/areas/endings/rules/decisions'
import { isLessees } from '@/areas/endings/rules/settlement'
import { stayWords } from '@/areas/endings/rules/words'
import { paidAt, payMethodTag, systemMethods } from '@/areas/fees/rules/payment'
import { askDecision } from '@/components/configured/useDecision'
import { formatDate } from '@/core/date'
import { emitEvent } from '@/core/events'
import { toast, withLoading } from '@/core/feedback'
import { open } from '@/core/navigation'
import { isOk, okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import { changeCheckInRoom, houseCheckInChangeRoomCalView } from '../api'
import { moveKinds } from '../codes'
import { carriedIn, refundOf } from '../rules/carryOver'
import { stayBillRights } from '../rules/decisions'
import { feesOfPlan, planOfFees } from '@/areas/checkIns/rules/stayFees'
import type { KeptSteps } from '../screens'
import { sideLeft, toStayQuit } from './settling'
import type { ConfirmedMove } from './useMoveBills'
import { askPreview, useMoveSettlement, type MoveSettlementOptions } from './useMoveSettlement'

/** A carry-over settles all that isn't the lessee's. */
const settledBy = (carries: number, lines: readonly QuitLine[]): QuitLine[] =>
  carries ? lines.map(line => ({ ...line, isOccur: isLessees(line) ? 0 : 1 })) : [...lines]

// The second and third step of a check-in's room change. `addInfo` is the new check-in, with the id of the old one.

/** The old room's lines are settled by the first preview, and stay as they are in those that follow. */
const previewOf =
  (addInfo: CheckInPayload, isFirst = false): MoveSettlementOptions['preview'] =>
  async ({ quitBillDetailList: lines, isBreakDeduct }) => {
    // The refund is stated only with a carry-over, and the lines are marked as settled on the same
    // condition, so the two always agree within a query.
    const query = {
      ...{ ...toFeePreview(addInfo), isBreakDeduct, quitFeeInfoList: settledBy(isBreakDeduct, lines).map(toStayLine) },
      carryOverMoney: isBreakDeduct ? refundOf(lines) : undefined,
    }
    const { data, ...reply } = await houseCheckInChangeRoomCalView(query, { silent: true })
    // Without data the rest of the reply goes back as it came, which leaves the failure for the
    // caller to deal with.
    if (!data) return reply
    const addCalDtoList = planOfFees(data.feeInfoList)
    // Hidden lines are dropped. The others return with `isOccur` 0, which undoes the marks that
    // `settledBy` set for the query alone.
    const settled = data.quitFeeInfoList
      .filter(line => !line.isHidden)
      .map(line => ({ ...fromStayLine(line), isOccur: 0 }))
    const quitBillDetailList = isFirst ? settled : []
    const { comment } = data
    // The reply has no sum of what was paid, so it is taken from the new bills themselves.
    return { ...reply, data: { addCalDtoList, quitBillDetailList, paidMoney: carriedIn(addCalDtoList), comment } }
  }

async function settle(
  steps: KeptSteps,
  addInfo: CheckInPayload,
  quit: LeavingQuit,
  roomChangeApplyId?: string,
): Promise<void> {
  const { deptId, houseId, phone, managerPhone = '', price, signTime } = addInfo
  const { id: oldId } = quit.toRequest()
  const [old, rights, lineRights] = await withLoading(
    Promise.all([
      okReply(viewCheckIn({ id: oldId })),
      askDecision(stayBillRights, deptId),
      askDecision(checkOutLineRights, deptId),
    ]),
  )
  // The page shows the old check-in's address and name beside the new one, so it isn't opened
  // without them.
  if (!old?.data) return
  // `settle` and `preview` send the same query; they differ only in whether the old room's lines
  // are handed back.
  const settlement = useMoveSettlement(steps, {
    ...{ quit, mayCarry: true, lineRights },
    ...{ settle: previewOf(addInfo, true), preview: previewOf(addInfo) },
    editLines: quitVariants.stayChange.editLines!,
  })
  if (!(await settlement.begin())) return

  // Without an application this is empty, and in the request it is set after `addInfo` is spread,
  // so the old check-in's id isn't sent there.
  const leftId = roomChangeApplyId && addInfo.id
  async function save({ lines, balance, billInfos, isBreakDeduct, carried, payInfo, settlesNow }: ConfirmedMove) {
    // With an application the entered day goes out unchanged; otherwise `paidAt` makes the time
    // from the payment.
    const practicalTime = roomChangeApplyId ? payInfo.practicalTime : paidAt(payInfo)
    // The payment stays empty unless something is settled now, a carry-over is chosen or an
    // application is carried out. The total loses its sign and stays in fen: a balance of -90,000
    // is sent as 90,000. The lines are marked by `carried` and not by `isBreakDeduct`, since a
    // carry-over can be chosen and still pay nothing.
    const reply = await changeCheckInRoom({
      roomChangeApplyId,
      payInfo: settlesNow || isBreakDeduct || roomChangeApplyId ? { ...payInfo, practicalTime } : {},
      addInfo: { ...addInfo, id: leftId, tenantId: leftId, billFeeList: feesOfPlan(billInfos) },
      // Where the new bills take nothing, the refund is still to be paid out.
      quitInfo: toStayQuit(settlement.quit(), settledBy(carried, lines), Math.abs(balance)),
    })
    // The reply is checked here rather than through `okReply`, so that a failure without a message
    // still gets a text of its own.
    if (!isOk(reply)) {
      toast(reply.msg || '换房失败')
      return false
    }
    const done = roomChangeApplyId ? moveKinds.change.done : '换房成功'
    const saved = await withAuditFlag(reply.data)
    toast(saved?.auditFlag ? '换房成功，新入住已提交审批' : done)
    emitEvent('refreshCheckIn')
    return true
  }

  await open(
    roomChangeApplyId
      ? 'pages/contractSubcontract/changeroom/checkin/contractBillView'
      : 'pages/checkin/changeBillPreview',
    {},
    {
      ...{
        word: '换房',
        lessee: stayWords.lessee,
        mayCarry: true,
        settlement,
        lineRights,
        deptId,
        save,
        oldId,
      },
      usualMethods: [payMethodTag.cash],
      droppedMethods: roomChangeApplyId ? systemMethods : [...systemMethods, payMethodTag.related],
      paymentWords: roomChangeApplyId ? undefined : { mark: '' },
      sides: [sideLeft(old.data!, settlement.quit()), { name: '新入住', facts: stayFacts(addInfo) }],
      editable: rights.edit,
      settles: rights.settles && hasMark('mk_finance_bill_sk'),
      settlesLines: hasMark(['mk_finance_bill_sk', 'mk_finance_bill_fk']),
      couponHolder: { phone: phone || managerPhone, houseId, price, signTime },
    },
  )
}

/** Leads on to the check-out. What speaks against the new room or its terms is said first, where it can be mended. */
export async function leaveStay(steps: KeptSteps, addInfo: CheckInPayload, roomChangeApplyId?: string): Promise<void> {
  // No old lines and no carry-over are sent, so this preview is about the new check-in alone. If
  // it fails, the check-out isn't opened, and the terms can still be changed.
  if (!(await askPreview(previewOf(addInfo)({ quitBillDetailList: [], isBreakDeduct: 0 })))) return
  const { id, houseId, housePid, deptId, beginTime } = addInfo
  void open(
    roomChangeApplyId ? 'pages/contractSubcontract/changeroom/checkin/cancelRent' : 'pages/checkin/quit',
    { checkInId: id!, isChangeRoom: 1 },
    {
      movesTo: { houseId, housePid, deptId },
      nextBegin: formatDate(beginTime),
      // Runs once the check-out is drawn up, with the new check-in as it was when `leaveStay` was
      // called.
      next: quit => settle(steps, addInfo, quit, roomChangeApplyId),
    },
  )
}
