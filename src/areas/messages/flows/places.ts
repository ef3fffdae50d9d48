import { AuditScene } from '@/areas/approvals/codes'
import { placeOfHouse } from '@/areas/houses/flows/houseDetail'
import { placeAt, type Place, type Route } from '@/core/navigation'

/** What a message or an approval is about. */
export interface MessageTarget {
  /** The record's id. */
  id: string
  /** What an approval is about, where that is another record. */
  bizId?: string
  subType: number
  /** Business scene of an approval or a work order. */
  scene: number
  /** House kind: 1 whole, 2 shared, 3 centralized. */
  type?: number | string
  title?: string
  auditInstanceId?: string
  pushMsgType?: string
  source?: string
  msgId?: string
  /** The enterprise that it is about; without it the one that the user works in. */
  tenantId?: string
}

/** Where the message was opened: a tapped notification, the message list, or a link that names its enterprise. */
export type MessageEntry = 'push' | 'list' | 'link'

type RecordKind = keyof typeof records

const records = {
  wallet: 'pages/wallet/detail',
  bill: 'pages/bill/billDetail',
  paymentApply: 'pages/paymentApply/detail',
  tenantContract: 'pages/contract/tenant/detail',
  ownerContract: 'pages/ownerContract/detail',
  renterClue: 'pages/source/detail',
  ownerClue: 'pages/source/ownerDetail',
  onlineReservation: 'pages/source/onlineResDetail',
  repair: 'pages/plugin/repairDetail',
  cleaning: 'pages/plugin/cleaningDetail',
  complaint: 'pages/workorder/complaint/detail',
  delivery: 'pages/workorder/distribution/detail',
  universal: 'pages/workorder/universal/detail',
  roomChange: 'pages/contractSubcontract/changeroom/detail',
  quit: 'pages/contractSubcontract/cancelroom/detail',
  extension: 'pages/contractSubcontract/extendroom/detail',
  doorLock: 'pages/plugin/smartDoorLockDetail',
  electricMeter: 'pages/smart-meter/detail',
  waterMeter: 'pages/smart-meter/smartWater/detail',
  todo: 'pages/todoShare/pendingDetails',
} as const

const everywhere: MessageEntry[] = ['push', 'list', 'link']
const inApp: MessageEntry[] = ['push', 'list']

/** Message sub-types by the record that they are about, and the entries that know them. */
const subTypes: [kind: RecordKind | 'house' | 'broadband' | 'notice', codes: number[], entries: MessageEntry[]][] = [
  ['wallet', [11, 12, 13], everywhere],
  ['wallet', [14], inApp],
  ['bill', [21, 22, 23, 24, 25], everywhere],
  ['paymentApply', [30], inApp],
  ['tenantContract', [31, 32], everywhere],
  ['tenantContract', [311], inApp],
  ['tenantContract', [301], ['list']],
  ['ownerContract', [33, 34], everywhere],
  ['ownerContract', [310, 314], inApp],
  ['house', [41, 42, 43, 44, 48], everywhere],
  ['renterClue', [51, 54, 56, 511], everywhere],
  ['ownerClue', [52, 55, 57, 512], everywhere],
  ['onlineReservation', [53], everywhere],
  ['repair', [61], everywhere],
  ['cleaning', [62], everywhere],
  ['complaint', [63], everywhere],
  ['delivery', [64], everywhere],
  ['roomChange', [612], everywhere],
  ['quit', [613], everywhere],
  ['extension', [614], everywhere],
  ['universal', [615], everywhere],
  ['repair', [622], ['list']],
  ['cleaning', [623], ['list']],
  ['delivery', [624], ['list']],
  ['universal', [625], ['list']],
  ['doorLock', [81, 82, 84], everywhere],
  ['electricMeter', [83], everywhere],
  ['electricMeter', [86], inApp],
  ['electricMeter', [88], ['list']],
  ['waterMeter', [87], inApp],
  ['waterMeter', [89, 137], ['list']],
  ['notice', [91, 92, 93], everywhere],
  ['todo', [94], everywhere],
  ['broadband', [100], inApp],
]

/** Sub-types of approvals with the list of the approval centre that they belong to. */
const approvalLists: Record<MessageEntry, Record<number, number>> = {
  push: { 71: 1, 72: 4, 73: 3, 74: 3, 95: 10, 96: 10 },
  list: { 71: 1, 72: 4, 73: 3, 74: 3, 95: 10, 96: 10 },
  link: { 71: 1, 72: 4, 73: 3, 74: 3, 75: 0, 76: 0 },
}

const workOrderOfScene: Record<number, RecordKind> = {
  [AuditScene.repair]: 'repair',
  [AuditScene.repairAcceptance]: 'repair',
  [AuditScene.clean]: 'cleaning',
  [AuditScene.cleanAcceptance]: 'cleaning',
  [AuditScene.universal]: 'universal',
  [AuditScene.universalAcceptance]: 'universal',
}

/** The screen that a message leads to; undefined when it leads nowhere. */
export function placeOfMessage(message: MessageTarget, entry: MessageEntry): Place | undefined {
  const { id, bizId = id, subType, scene } = message
  if (!id) return undefined
  const origin =
    entry === 'link' ? { pushMsgType: message.pushMsgType, source: message.source, msgId: message.msgId } : {}
  if (subType === 76 && (scene === AuditScene.ownerContract || scene === AuditScene.ownerQuit) && entry !== 'link')
    return placeAt(records.ownerContract, { id, goType: 'message' })

  const listType = approvalLists[entry][subType]
  const workOrder = entry === 'link' ? undefined : workOrderOfScene[scene]
  // A tapped notification leads to the work order itself, the message list to its approval.
  if (listType !== undefined && !(workOrder && entry === 'push')) {
    // From a notification the way back is the usual one, and not into the message centre.
    const source = entry === 'push' ? undefined : message.source
    return placeOfApproval({ ...message, id: bizId, source }, listType)
  }

  const kind =
    subTypes.find(([, codes, entries]) => codes.includes(subType) && entries.includes(entry))?.[0] ?? workOrder
  if (!kind) return undefined
  if (kind === 'house') return placeOfHouse(id, Number(message.type), origin)
  if (kind === 'broadband') return placeAt('pages/houseExd/index/broadband', { housePid: id })
  if (kind === 'notice') return placeAt('pages/message/noticeDetail', { openType: 'message', id, ...origin })
  if (kind === 'todo') return placeAt(records.todo, { id, source: origin.source, msgId: origin.msgId, type: 'detail' })
  const returnsToMessages = entry !== 'link' && ['bill', 'tenantContract', 'ownerContract'].includes(kind)
  return placeAt(records[kind], { id, ...(returnsToMessages ? { goType: 'message' } : {}), ...origin })
}

const approvalScreens = [
  [
    'pages/approve/tenantDetail',
    [AuditScene.tenantContract, AuditScene.tenantQuit, AuditScene.roomChange, AuditScene.sublet, AuditScene.tenantVoid],
    true,
  ],
  ['pages/approve/ownerDetail', [AuditScene.ownerContract, AuditScene.ownerQuit], true],
  ['pages/approve/billDetail', [AuditScene.billFlow, AuditScene.flowVoid]],
  ['pages/approve/billDetailNew', [AuditScene.paymentApply]],
  ['pages/approve/recordDetail', [AuditScene.invoice]],
  ['pages/approve/receiptDetail', [AuditScene.receipt]],
  ['pages/bill/billDetailView', [AuditScene.billVoid, AuditScene.billEntry]],
  ['pages/approve/reimbursementDetail', [AuditScene.reimbursement]],
  ['pages/approve/priceAdjustmentDetail', [AuditScene.priceAdjustment]],
  ['pages/approve/houseBookDetail', [AuditScene.reservation]],
  ['pages/approve/distribution', [AuditScene.distribution, AuditScene.distributionAcceptance], true],
  ['pages/approve/couponDetail', [AuditScene.coupon]],
  ['pages/approve/checkInDetail', [AuditScene.checkIn, AuditScene.checkOut], true],
] as const satisfies [route: Route, scenes: number[], withScene?: boolean][]

/** The detail screen of an approval, by its business scene; `listType` names the list that it was opened from. */
export function placeOfApproval(approval: Omit<MessageTarget, 'subType'>, listType = 1): Place | undefined {
  const { id, scene, auditInstanceId, title, pushMsgType } = approval
  const origin = pushMsgType ? { pushMsgType, source: approval.source, msgId: approval.msgId, bizScene: scene } : {}
  const workOrder = workOrderOfScene[scene]
  if (workOrder) return placeAt(records[workOrder], { id, isApprove: 1, tit: title, ...origin })
  const screen = approvalScreens.find(([, scenes]) => scenes.some(known => known === scene))
  if (!screen) return undefined
  const [route, , withScene] = screen
  const flow = route === 'pages/bill/billDetailView' ? { fromFlowId: id } : {}
  return placeAt(route, {
    id,
    auditInstanceId,
    ...(withScene ? { bizScene: scene } : {}),
    listType,
    ...flow,
    ...origin,
  })
}
