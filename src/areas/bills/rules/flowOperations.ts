import { approvalEntries, isFree, type ApprovalOperation } from '@/areas/approvals/rules/audit'
import { payMethodTag, systemMethods } from '@/areas/fees/rules/payment'
import type { HeldMarks } from '@/core/marks'
import { buildMenu, type MenuEntry } from '@/core/menu'
import type { FlowRecord } from '../api/flows'
import { FlowStatus } from '../codes'

export const FlowSection = { flow: 0, fees: 1, approvals: 2, entry: 3 } as const

export type FlowOperation = 'void' | 'receipt' | 'bill' | 'delete' | 'enter' | 'editEntry' | ApprovalOperation

type Flow = Pick<FlowRecord, 'status' | 'auditStatus'> &
  Partial<Pick<FlowRecord, 'auditInstanceId' | 'auditRelationType' | 'isDelete'>>

const isValid = (flow: Flow) => isFree(flow) && flow.status !== FlowStatus.void
const stands = (status: FlowStatus) => (flow: Flow) => isFree(flow) && flow.status === status

const ofFlow: MenuEntry<Flow, FlowOperation>[] = [
  ...approvalEntries,
  { type: 'bill', name: '查看所属账单', icon: 'receipt-text', sort: 5 },
  { type: 'receipt', name: '开收据', icon: 'file-check', sort: 6, marks: ['mk_finance_bill_flow_ksj'], when: isValid },
  { type: 'void', name: '作废流水', icon: 'ban', sort: 7, marks: ['mk_finance_bill_flow_zf'], when: isValid },
  {
    type: 'delete',
    name: '删除',
    icon: 'trash-2',
    sort: 8,
    marks: ['mk_finance_bill_flow_sc'],
    when: stands(FlowStatus.void),
  },
]

const ofEntry: MenuEntry<Flow, FlowOperation>[] = [
  {
    type: 'enter',
    name: '确认入账',
    icon: 'book-check',
    sort: 1,
    marks: ['mk_finance_bill_flow_qrrz'],
    when: stands(FlowStatus.toEnter),
  },
  {
    type: 'editEntry',
    name: '编辑入账信息',
    icon: 'pencil',
    sort: 1,
    marks: ['mk_finance_bill_flow_bjrzxx'],
    when: stands(FlowStatus.entered),
  },
]

/** What can be done with a flow while this section of its detail is open. The approvals have a bar of their own. */
export function flowOperations(flow: Flow, marks: HeldMarks, section: number) {
  if (section === FlowSection.approvals) return []
  const operations = buildMenu(section === FlowSection.entry ? ofEntry : ofFlow, flow, marks)
  return flow.isDelete ? operations.filter(({ type }) => type === 'bill') : operations
}

export const mayVoidFlow = (flow: Flow, marks: HeldMarks) => isValid(flow) && marks.has('mk_finance_bill_flow_zf')

/** The tags of the channels that go through a wallet. */
export const onlineMethods: readonly (string | undefined)[] = [payMethodTag.platform, payMethodTag.terminal]

/** Whether its channel and its time may be changed. */
export const mayCorrectFlow = (flow: Flow, marks: HeldMarks, isFixed: boolean) =>
  isValid(flow) && marks.has('mk_finance_bill_flow_bjsfktj') && !isFixed

/** The tags of the channels that a flow can't be changed to. */
export const unchangeableMethods = [...systemMethods.filter(tag => tag !== payMethodTag.terminal), payMethodTag.related]

export const isWaiverMethod = (tag: string | undefined) =>
  tag === payMethodTag.waivedReceipt || tag === payMethodTag.waivedPayment
