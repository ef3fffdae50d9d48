// Bills and flows as the replies carry them.
import { AuditScene, AuditStatus } from '@/areas/approvals/codes'
import type { BillApproval, BillEntry, BillFee, BillRecord } from '@/areas/bills/api/bills'
import type { BillFlow, FlowRecord } from '@/areas/bills/api/flows'
import {
  BillKind,
  BillParty,
  BillScene,
  billStates,
  BillStatus,
  Composition,
  FeeDirection,
  flowStates,
  FlowStatus,
} from '@/areas/bills/codes'
import { onlineMethods } from '@/areas/bills/rules/flowOperations'
import { payMethodTag } from '@/areas/fees/rules/payment'
import type { Fen } from '@/core/money'
import type { Context } from '../../context'
import { filesByIds } from '../../core/files'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { nameOfDepartment } from '../accounts/departments'
import { approvalOf, auditOf, auditStatusOf } from '../approvals/state'
import { anyContract } from '../contracts/find'
import { addressOf, anyRoom } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { phoneFor, type PhoneOf } from '../people/phones'
import { awaitsContract, payMethods, tagOfMethod } from './guards'
import type { Bill, BillSource, Flow } from './model'
import { amountsOf, billIdsOf, keepersOf, payerOf, personOf, stateOf, type BillState, type LineState } from './state'

export interface BillWithState {
  bill: Bill
  state: BillState
}

/** The party of a bill, as its list filters know it; whoever reserves is a tenant to be. */
export const partyOf: Record<BillSource, BillParty> = {
  house: BillParty.house,
  tenantContract: BillParty.tenant,
  reservation: BillParty.tenant,
  ownerContract: BillParty.owner,
  checkIn: BillParty.checkIn,
  employee: BillParty.employee,
  project: BillParty.project,
  supplier: BillParty.supplier,
  split: BillParty.split,
  other: BillParty.other,
}
const phoneOf: Partial<Record<BillSource, PhoneOf>> = {
  tenantContract: 'tenant',
  reservation: 'reservation',
  ownerContract: 'owner',
  split: 'owner',
  checkIn: 'checkIn',
}

export function addressOfBill(store: Store, bill: Bill): string {
  const room = anyRoom(store, bill.roomIds[0])
  if (room) return addressOf(store, room) + (bill.roomIds.length > 1 ? `等${bill.roomIds.length}套` : '')
  // The record that it belongs to may have a typed address too.
  const contract = anyContract(store, bill.sourceId)
  return bill.address ?? contract?.details.fullAddress ?? store.reservations.get(bill.sourceId)?.address ?? ''
}

export const compositionOf = ({ roomIds, source }: Bill) =>
  roomIds.length > 1 && source === 'tenantContract' ? Composition.statement : Composition.single

export const kindOf = ({ kind, source }: Bill): BillKind =>
  kind ?? (source === 'reservation' ? BillKind.earnest : BillKind.usual)

/** It was entered with a typed name or address, and is still to be tied to its house or contract. */
export const isUntied = ({ source, sourceId }: Bill): boolean =>
  !sourceId && ['house', 'tenantContract', 'ownerContract'].includes(source)

const reimbursementIdOf = ({ cause }: Bill) => (cause?.kind === 'reimbursement' ? cause.id : undefined)

export function toFee({ state }: BillWithState, { line, occurred, exempt, coupon, open }: LineState): BillFee {
  return {
    id: line.id,
    feeSubjectId: line.subjectId,
    feeSubjectName: line.subjectName,
    feeDirection: line.direction,
    originalMoney: line.money,
    occurredMoney: occurred,
    notOccurredMoney: state.status === BillStatus.unsettled ? open : 0,
    exemptMoney: exempt,
    couponMoney: coupon,
    beginTime: line.begin,
    endTime: line.end,
    comment: line.comment,
  }
}

function approvalOfBill({ store, me }: Context, { bill, state }: BillWithState): BillApproval | undefined {
  const instance = approvalOf(store, bill.id)
  const isPaid = flag(state.status === BillStatus.settled)
  const application = state.isUnderWay && store.paymentApplications.get(bill.paymentId)
  if (application && instance?.bizId !== application.id)
    return {
      billBizId: application.id,
      bizAuditStatus: AuditStatus.none,
      auditBizScene: AuditScene.paymentApply,
      isPaid,
    }
  // An application that has ended says nothing about the bill any more.
  if (!instance || (instance.scene === AuditScene.paymentApply && instance.bizId !== bill.paymentId)) return undefined
  const { auditStatus, ...audit } = auditOf(store, me, bill.id)
  return {
    ...audit,
    billBizId: instance.bizId,
    bizAuditStatus: auditStatus,
    isPaid,
  }
}

export function toBill(context: Context, row: BillWithState): BillEntry {
  const { store, me } = context
  const { bill, state } = row
  const { payerName, payerPhone, enterpriseName } = payerOf(store, bill)
  const room = anyRoom(store, bill.roomIds[0])
  return {
    id: bill.id,
    billNumber: bill.number,
    billName: bill.name,
    bizType: partyOf[bill.source],
    bizId: bill.cause?.kind === 'split' ? bill.cause.id : bill.sourceId,
    billStatus: state.status,
    billStatusName: billStates[state.status].text,
    sceneStatus: state.isUnderWay ? BillScene.underWay : BillScene.none,
    isLock: flag(bill.isLocked),
    totalMoney: state.total,
    occurredMoney: state.occurred,
    notOccurredMoney: state.outstanding,
    exemptMoney: state.exempt,
    couponMoney: state.coupon,
    beginTime: bill.begin,
    endTime: bill.end,
    predictTime: bill.due,
    practicalTime: state.settledAt,
    overdueDays: state.overdueDays,
    payerName,
    payerPhone: phoneFor(me, phoneOf[bill.source] ?? 'payer', payerPhone),
    enterpriseName,
    fullAddress: addressOfBill(store, bill),
    houseType: room?.home.houseType,
    jumpHouseId: room?.id,
    billBizInfo: approvalOfBill(context, row),
    feeInfoList: state.lines.map(line => toFee(row, line)),
  }
}

export function toBillRecord(context: Context, bill: Bill): BillRecord {
  const { store } = context
  const entry = toBill(context, { bill, state: stateOf(store, bill) })
  const { deptId, maintainerId } = keepersOf(store, bill)
  const lacks = (source: BillSource) => flag(bill.source === source && isUntied(bill) && !bill.closed)
  const isReservation = bill.source === 'reservation'
  return {
    ...payerOf(store, bill),
    ...entry,
    billType: kindOf(bill),
    constituteType: compositionOf(bill),
    modelType: store.tenantContracts.get(bill.sourceId)?.modelType,
    isDelete: flag(!store.bills.get(bill.id)),
    contractIsAllowHanlder: flag(!awaitsContract(store, bill)),
    isAllowHouseRelation: lacks('house'),
    isAllowRCRelation: lacks('tenantContract'),
    isAllowOCRelation: lacks('ownerContract'),
    auditStatus: entry.billBizInfo?.bizAuditStatus ?? AuditStatus.none,
    houseBookId: isReservation ? bill.sourceId : undefined,
    reimbursementId: reimbursementIdOf(bill),
    comment: bill.comment,
    remindDate: bill.remindAt,
    deptId,
    deptName: nameOfDepartment(store, deptId),
    maintainerId,
    maintainerName: staffOf(store, maintainerId).name,
    createTime: bill.createTime,
    labelList: bill.labels,
    feeFlowList: store.billFlows
      .by('bill', bill.id)
      .filter(flow => !flow.isDeleted)
      .map(flow => toFlow(context, flow))
      .reverse(),
    billAnnexList: filesByIds(store, bill.fileIds),
    payUrgeRecordList: bill.urges
      .map(({ time, empId, channels }) => ({ time, createrName: staffOf(store, empId).name, sendMsgType: channels }))
      .reverse(),
  }
}

export const billOfFlow = (store: Store, flow: Flow): Bill => store.bills.known(flow.parts[0]!.billId)!

/** It moves money from one bill to another by a flow on each, but for bills whose own lines offset each other. */
export const isCarryOver = (flow: Flow): boolean =>
  tagOfMethod(flow.methodId) === payMethodTag.carryOver && amountsOf(flow).money !== 0

/** What has come in, negative where it went out. */
export const cashOf = (flow: Flow): Fen => (isCarryOver(flow) ? 0 : amountsOf(flow).money)

export const isOnline = ({ methodId }: Flow): boolean => onlineMethods.includes(tagOfMethod(methodId))

export function toFlow({ store, me }: Context, flow: Flow): BillFlow {
  const bill = billOfFlow(store, flow)
  const { payerName, payerPhone } = personOf(store, flow.party)
  const { money, exempt } = amountsOf(flow)
  return {
    id: flow.id,
    billIdList: billIdsOf(flow),
    feeDirection: (money || exempt) < 0 ? FeeDirection.pay : FeeDirection.receive,
    auditStatus: auditStatusOf(store, flow.id),
    payerName,
    payerPhone: phoneFor(me, 'payer', payerPhone),
    status: flow.status,
    statusName: flowStates[flow.status].text,
    paymentMethod: flow.methodId,
    paymentMethodName: payMethods.find(({ id }) => id === flow.methodId)?.name ?? '',
    totalMoney: money,
    exemptMoney: exempt,
    practicalTime: flow.practicalTime,
    createTime: flow.createTime,
    fullAddress: addressOfBill(store, bill),
  }
}

/** A flow that needed no confirmation was entered as it was booked. */
export function entryOf(store: Store, flow: Flow): Flow['entry'] {
  if (flow.entry || flow.status !== FlowStatus.entered) return flow.entry
  const { deptId } = keepersOf(store, billOfFlow(store, flow))
  return { time: flow.createTime, deptId, remark: '', empId: flow.empId }
}

export function toFlowRecord(context: Context, flow: Flow): FlowRecord {
  const { store, me } = context
  const bill = billOfFlow(store, flow)
  const entry = entryOf(store, flow)
  return {
    ...toFlow(context, flow),
    ...auditOf(store, me, flow.id),
    billName: bill.name,
    bizId: bill.sourceId,
    constituteType: compositionOf(bill),
    deptId: keepersOf(store, bill).deptId,
    reimbursementId: reimbursementIdOf(bill),
    isDelete: flag(flow.isDeleted),
    createrName: staffOf(store, flow.empId).name,
    txSerialNo: flow.serialNo,
    paymentNote: flow.note,
    payVoucherList: filesByIds(store, flow.voucherIds),
    invalidReason: flow.voidReason,
    flowItemList: flow.parts.map(part => {
      const own = store.bills.known(part.billId)!
      const line = own.lines.find(({ id }) => id === part.lineId)
      return {
        id: part.lineId,
        feeSubjectName: part.subjectName,
        feeDirection: part.direction,
        amount: part.money,
        exemptAmount: part.exempt,
        couponAmount: part.coupon,
        beginTime: line?.begin ?? own.begin,
        endTime: line?.end ?? own.end,
      }
    }),
    settleTime: entry?.time,
    settleDeptId: entry?.deptId,
    settleDeptName: entry && nameOfDepartment(store, entry.deptId),
    settleRemark: entry?.remark,
  }
}
