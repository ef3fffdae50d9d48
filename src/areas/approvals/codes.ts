/*
 * Defines the numbers that stand for an approval's status, result, scene, lists and the like,
 * together with the wording shown for some of them. Each constant object is paired with a type of
 * the same name that `CodeOf` derives from it, so a member added to the object reaches the type by
 * itself. The API declarations use the types, while the flows compare and branch on the values.
 * Two tables build on the codes: one gives a status its text and tone, the other gives the scenes
 * their names and order.
 */
import type { CodeOf, StateLooks } from '@/core/codes'

/**
 * `as const` keeps the literal numbers; with plain `number` the `Exclude` below could not take out
 * 0.
 */
export const AuditStatus = { none: 0, running: 1, rejected: 5, withdrawn: 6, passed: 9 } as const
export type AuditStatus = CodeOf<typeof AuditStatus>

/**
 * `none` has no look, so whoever shows a state has to deal with 0 before looking it up here. A
 * status of 5, for example, gives 审批驳回 in the `overdue` tone.
 */
export const auditStates: StateLooks<Exclude<AuditStatus, typeof AuditStatus.none>> = {
  [AuditStatus.running]: { text: '审批中', tone: 'due' },
  [AuditStatus.rejected]: { text: '审批驳回', tone: 'overdue' },
  [AuditStatus.withdrawn]: { text: '已撤销', tone: 'off' },
  [AuditStatus.passed]: { text: '审批通过', tone: 'info' },
}

/** The viewer's part in an approval. */
export const AuditRelation = { none: 0, submitter: 1, approver: 2, both: 5 } as const
/**
 * The codes are not bit flags: `both` is 5, not 1 + 2, and `5 & 2` is 0. To ask whether the viewer
 * is an approver, compare with `approver` and with `both`.
 */
export type AuditRelation = CodeOf<typeof AuditRelation>

/**
 * Not interchangeable with `AuditStatus`: a rejection is 2 as a decision but 5 as the status of
 * the approval, and a pass is 1 here but 9 there.
 */
export const AuditResult = { pass: 1, reject: 2 } as const
export type AuditResult = CodeOf<typeof AuditResult>

export const ApprovalAction = {
  agree: 1,
  reject: 2,
  addApprover: 3,
  comment: 4,
  urge: 5,
  withdraw: 6,
  resubmit: 7,
  edit: 8,
  originalContract: 9,
  newContract: 10,
} as const
/**
 * `createPerformer` carries out the actions from `agree` to `withdraw`. The other four fall to its
 * default branch and yield undefined, so their callers have to handle them.
 */
export type ApprovalAction = CodeOf<typeof ApprovalAction>

/** A node's `type`: one approver suffices, or all must agree. */
export const NodeType = { anyOne: 1, everyOne: 2 } as const
export type NodeType = CodeOf<typeof NodeType>

/** `listType`: the lists of the approval centre. */
export const ApprovalList = { toDecide: 1, decided: 2, submitted: 3, copied: 4 } as const
/**
 * `listTypeOf` accepts whatever value stands in the object: "3" gives `submitted`, while "7" or no
 * text gives `toDecide`. A value added here would be asked of `listMyTask` unless `ask` gets a
 * branch for it.
 */
export type ApprovalList = CodeOf<typeof ApprovalList>

/** `auditPlatform`: where an approval runs. */
export const AuditPlatform = { own: 1, outside: 3 } as const
export type AuditPlatform = CodeOf<typeof AuditPlatform>

/** `auditType`: a step in an outside platform's history. */
export const OutsideStep = { applied: 1, decided: 2, ended: 3 } as const
export type OutsideStep = CodeOf<typeof OutsideStep>

/** `signType`: how a contract under approval came about. */
export const SignType = { fresh: 1, renewal: 2, change: 3, sublet: 4 } as const
/**
 * The signing filter of the analysis area numbers its choices differently: there 3 means new and
 * renewed contracts together, and `toSignTypeList` turns it into [1, 2]. Here 3 is a change.
 */
export type SignType = CodeOf<typeof SignType>

/** `bizScene`: what an approval is about. */
export const AuditScene = {
  tenantContract: 10,
  tenantQuit: 13,
  roomChange: 14,
  sublet: 15,
  tenantVoid: 16,
  ownerContract: 20,
  ownerQuit: 23,
  billFlow: 31,
  paymentApply: 32,
  invoice: 33,
  receipt: 34,
  billVoid: 35,
  reimbursement: 36,
  billEntry: 37,
  flowVoid: 38,
  priceAdjustment: 41,
  reservation: 42,
  distribution: 51,
  repair: 52,
  clean: 53,
  universal: 54,
  shortStay: 60,
  repairAcceptance: 71,
  cleanAcceptance: 72,
  distributionAcceptance: 73,
  universalAcceptance: 74,
  sideContract: 81,
  sideQuit: 82,
  coupon: 91,
  checkIn: 101,
  checkOut: 102,
  parkingContract: 110,
  parkingQuit: 111,
} as const
/**
 * A new scene also needs an entry in the list below, since a plain array type doesn't demand one
 * for each code. `prefixTxt` can't identify a scene: four of them share 工单 and four share 验收.
 */
export type AuditScene = CodeOf<typeof AuditScene>

/** The scenes in the order in which they are offered; `prefixTxt` heads an approval in a record's history. */
export const approvalSceneList: readonly { id: AuditScene; name: string; prefixTxt: string }[] = [
  { id: AuditScene.tenantContract, name: '租客签约', prefixTxt: '签约' },
  { id: AuditScene.tenantQuit, name: '租客退租', prefixTxt: '退租' },
  { id: AuditScene.roomChange, name: '换房审批', prefixTxt: '换房' },
  { id: AuditScene.sublet, name: '租客转租', prefixTxt: '转租' },
  { id: AuditScene.tenantVoid, name: '租客合同作废', prefixTxt: '租客合同作废' },
  { id: AuditScene.ownerContract, name: '业主签约', prefixTxt: '业主签约' },
  { id: AuditScene.billFlow, name: '财务流水', prefixTxt: '财务流水' },
  { id: AuditScene.paymentApply, name: '付款申请', prefixTxt: '付款申请' },
  { id: AuditScene.invoice, name: '开票审批', prefixTxt: '开票' },
  { id: AuditScene.receipt, name: '收据审批', prefixTxt: '收据' },
  { id: AuditScene.billVoid, name: '账单作废', prefixTxt: '账单作废' },
  { id: AuditScene.reimbursement, name: '报销审批', prefixTxt: '报销' },
  { id: AuditScene.priceAdjustment, name: '调价审批', prefixTxt: '调价' },
  { id: AuditScene.reservation, name: '预定审批', prefixTxt: '预定' },
  { id: AuditScene.distribution, name: '配货审批', prefixTxt: '工单' },
  { id: AuditScene.shortStay, name: '短租预订', prefixTxt: '短租预订' },
  { id: AuditScene.repairAcceptance, name: '维修验收', prefixTxt: '验收' },
  { id: AuditScene.cleanAcceptance, name: '保洁验收', prefixTxt: '验收' },
  { id: AuditScene.distributionAcceptance, name: '配货验收', prefixTxt: '验收' },
  { id: AuditScene.universalAcceptance, name: '其他工单验收', prefixTxt: '验收' },
  { id: AuditScene.coupon, name: '优惠券审批', prefixTxt: '优惠券' },
  { id: AuditScene.billEntry, name: '录入账单', prefixTxt: '录入账单' },
  { id: AuditScene.ownerQuit, name: '业主退租', prefixTxt: '业主退租' },
  { id: AuditScene.repair, name: '维修审批', prefixTxt: '工单' },
  { id: AuditScene.clean, name: '保洁审批', prefixTxt: '工单' },
  { id: AuditScene.universal, name: '其他工单审批', prefixTxt: '工单' },
  { id: AuditScene.flowVoid, name: '流水作废', prefixTxt: '流水作废' },
  { id: AuditScene.sideContract, name: '多经签约', prefixTxt: '多经签约' },
  { id: AuditScene.sideQuit, name: '多经退租', prefixTxt: '多经退租' },
  { id: AuditScene.checkIn, name: '办理入住', prefixTxt: '办理入住' },
  { id: AuditScene.checkOut, name: '入住退房', prefixTxt: '入住退房' },
  { id: AuditScene.parkingContract, name: '车位签约', prefixTxt: '车位签约' },
  { id: AuditScene.parkingQuit, name: '车位退租', prefixTxt: '车位退租' },
]
