import { withAuditFlag } from '@/areas/approvals/flows/submitting'
import { toast } from '@/core/feedback'
import { okReply, outcomeOf, type Envelope } from '@/core/request'
import { session } from '@/core/session'
import { orderApi } from '../api/orders'
import type { WorkOrder } from '../api/records'
import type { OrderKind } from '../codes'
import { allowedOperations, type OwnOperation } from '../rules/operations'

interface Step<Data> {
  kind: OrderKind
  id: string
  done: string | ((data: Data | undefined) => string)
  /** Said before the back end's reason. */
  failure?: string
  /** Whether the order is as the step leaves it. */
  isTaken: (order: WorkOrder) => boolean
}

/** What was done is no longer on offer. */
export const isOver = (kind: OrderKind, operation: OwnOperation) => (order: WorkOrder) =>
  !allowedOperations(kind, order, session.marks.value).includes(operation)

/** Takes the next step of an order, and tells what became of it. Without a reply the order itself says whether it was taken. */
export async function takeStep<Data>(request: Promise<Envelope<Data>>, step: Step<Data>): Promise<boolean> {
  const { kind, id, done, failure, isTaken } = step
  const outcome = await outcomeOf(request)
  if (failure && outcome.kind === 'refused') toast([failure, outcome.msg].filter(Boolean).join('：'))
  if (outcome.kind === 'done')
    toast(typeof done === 'string' ? done : done(await withAuditFlag(outcome.data, undefined, id)))
  if (outcome.kind !== 'unknown') return outcome.kind === 'done'
  const order = (await okReply(orderApi[kind].view({ id }, { silent: true })))?.data
  if (!order || !isTaken(order)) return false
  toast('工单已更新，请核对')
  return true
}
