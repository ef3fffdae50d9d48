// Links by which an approver decides one approval without signing in.
import { randomUUID } from 'node:crypto'
import { partnerViewVerify } from '@/areas/approvals/api'
import { ApprovalList } from '@/areas/approvals/codes'
import { DAY } from '../../clock'
import { answer, fail } from '../../context'
import type { Store } from '../../store'
import { startVisit } from '../accounts/sessions'
import type { ApprovalInstance } from './model'
import { awaitedIds } from './state'

/**
 * A link made at time t works until just before t plus three days.
 */
const LIFETIME = 3 * DAY

export interface ApprovalLink {
  /** The secret in its address. */
  id: string
  instanceId: string
  empId: string
  expires: number
}

export function linkInto(store: Store, { id: instanceId }: ApprovalInstance, empId: string): string {
  // Every call stores a new link and leaves earlier ones as they are, so an approver who is urged
  // twice holds two links, each with its own expiry.
  const { id } = store.approvalLinks.add({ id: randomUUID(), instanceId, empId, expires: store.now() + LIFETIME })
  return `${store.origin}/#/pages/approve/partner?q=${id}`
}

export const linkHandlers = [
  answer(partnerViewVerify, ({ str }, { store }) => {
    const link = store.approvalLinks.get(str)
    // The employee is looked up on each opening, so locking the account also stops links that were
    // sent before. An unknown link finds no employee either.
    const employee = store.accounts.employees.find(({ empId, isLocked }) => empId === link?.empId && !isLocked)
    // All three causes give the same message. Opening a link doesn't use it up; after the decision
    // it still opens, but with the decided list as fromType.
    if (!link || !employee || link.expires <= store.now()) fail('链接已失效，请联系审批发起人')
    const instance = store.approvals.get(link.instanceId)!
    // A flow is judged by the bills that it settles.
    const billIds = store.billFlows.get(instance.bizId)?.parts.map(({ billId }) => billId) ?? []
    const documentIds = store.signings.by('record', instance.bizId).map(({ id }) => id)
    // The visit is started with the ids of everything this approval touches: itself, its records,
    // the bills of a flow and the signing documents.
    const visits = [instance.id, instance.bizId, ...instance.alsoAbout, ...billIds, ...documentIds]
    return {
      token: startVisit(store, employee, visits),
      fromType: String(awaitedIds(instance).includes(link.empId) ? ApprovalList.toDecide : ApprovalList.decided),
      bizScene: instance.scene,
      bizId: instance.bizId,
      auditInstanceId: instance.id,
    }
  }),
]
