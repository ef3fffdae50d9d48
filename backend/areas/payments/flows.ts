// Called by the bills, so it calls nothing of theirs.
import type { Store } from '../../store'
import type { Flow } from '../bills/model'

/** Its bill is open again and can be applied for anew, so it must no longer count as paid. */
export function unpayApplication(store: Store, { id, tenantId }: Flow, reason: string): void {
  const application = store.paymentApplications.by('tenant', tenantId).find(({ flowId }) => flowId === id)
  if (!application) return
  application.flowId = undefined
  application.ended = { time: store.now(), reason: ['付款流水已作废', reason].filter(Boolean).join('：') }
}
