import { okReply, surely, type Envelope } from '@/core/request'
import { listBizAuditInstance } from '../api'
import type { AuditScene } from '../codes'
import { isSubmitter, isUnderApproval } from '../rules/audit'

/** Whether an approval runs for a record that the user has asked for. */
async function isSubmitted(id: string, scene: AuditScene | undefined): Promise<boolean> {
  const approvals = (await okReply(listBizAuditInstance({ id }, { silent: true })))?.data?.pendingAuditInstanceList
  const isOwn = approvals?.some(
    one => (one.bizScene ?? one.auditBizScene) === scene && isUnderApproval(one) && isSubmitter(one),
  )
  return !!isOwn
}

/**
 * Sends a save that may begin an approval. Answers its reply, or undefined where no success is known. Nobody can save what
 * is under approval: where the reply was lost and the user's own approval runs by now, their save has begun it. Nothing
 * shows that of a new record, which has no `id` yet, nor of a save that needed no approval.
 */
export function submitting<Args extends unknown[], Data>(
  send: (...args: Args) => Promise<Envelope<Data>>,
  id: string | undefined,
  scene: AuditScene | undefined,
) {
  let sent = ''
  const submit = surely(
    (...args: Args) => {
      sent = JSON.stringify(args)
      return send(...args)
    },
    // What was changed since didn't go in with it.
    async (...args) => !!id && JSON.stringify(args) === sent && isSubmitted(id, scene),
  )
  return async (...args: Args): Promise<{ data?: Data } | undefined> => {
    const outcome = await submit(...args)
    return outcome?.kind === 'found' ? { data: { id, auditFlag: 1 } as Data } : outcome
  }
}
