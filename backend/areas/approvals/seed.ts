import { AuditScene, AuditStatus, NodeType } from '@/areas/approvals/codes'
import { at, HOUR } from '../../clock'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { MAIN_COMPANY } from '../houses/seed/stage'
import { agree, reject, withdraw } from './decisions'
import type { ApprovalRule } from './model'
import { approvalOf, awaitedIds, isRunning } from './state'

/** Who takes part in the sample company's approvals. */
export const sampleStaff = {
  administrator: 'e138001',
  deputy: 'e138003',
  chiefAccountant: 'e138012',
  agent: 'e138016',
  bookkeeper: 'e138017',
}

export const sampleEmployee = (store: Store, who: keyof typeof sampleStaff): Employee =>
  store.accounts.employees.find(({ empId }) => empId === sampleStaff[who])!

const { administrator, deputy, chiefAccountant, bookkeeper } = sampleStaff
const management = { type: NodeType.anyOne, approverIds: [administrator, deputy] }

const rules: Omit<ApprovalRule, 'id' | 'tenantId'>[] = [
  {
    roleIds: ['lettingAgent'],
    scenes: [AuditScene.invoice],
    steps: [{ type: NodeType.everyOne, approverIds: [chiefAccountant, bookkeeper] }, management],
    copyToIds: [],
  },
  { roleIds: ['lettingAgent'], steps: [management], copyToIds: [bookkeeper] },
  {
    roleIds: ['accountant'],
    scenes: [AuditScene.paymentApply, AuditScene.reimbursement, AuditScene.ownerContract],
    steps: [management],
    copyToIds: [],
  },
]

export function seedApprovalRules(store: Store): void {
  for (const rule of rules)
    store.approvalRules.add({ ...structuredClone(rule), id: store.newId(), tenantId: MAIN_COMPANY })
}

/** For sample stories: plays the running approval of a record to an end, an hour after it began. */
export function playApproval(store: Store, bizId: string, outcome: AuditStatus, reason = ''): void {
  const instance = approvalOf(store, bizId)
  if (!instance || outcome === AuditStatus.running) return
  const later = at(store, Math.min(instance.createTime + HOUR, store.now()))
  while (isRunning(instance)) {
    const empId = awaitedIds(instance)[0]!
    if (outcome === AuditStatus.withdrawn) withdraw(later, instance, instance.submitterId)
    else if (outcome === AuditStatus.rejected) reject(later, instance, { empId, reason: reason || '请核对后重新提交' })
    else agree(later, instance, { empId, reason })
  }
  // Whoever took part has seen the messages of an approval that is over.
  for (const message of store.messages.all) if (message.extraParam.includes(instance.id)) message.isRead = 1
}
