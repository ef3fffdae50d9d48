import { okReply, surely, type Envelope } from '@/core/request'
import { listBizAuditInstance, type AuditInstance } from '../api'
import type { AuditScene } from '../codes'
import { isSubmitter, isUnderApproval } from '../rules/audit'

/** Whether an approval runs for a record that the user has asked for. Without a `scene`: any. */
async function isSubmitted(id: string, scene?: AuditScene): Promise<boolean> {
  const approvals = (await okReply(listBizAuditInstance({ id }, { silent: true })))?.data?.pendingAuditInstanceList
  const isMeant = (one: AuditInstance) => !scene || (one.bizScene ?? one.auditBizScene) === scene
  return !!approvals?.some(one => isMeant(one) && isUnderApproval(one) && isSubmitter(one))
}

/**
 * What a save has answered, with whether it waits for approval: where the gateway leaves that out, the approvals of the
 * record tell.
 */
export async function withAuditFlag<Data>(saved: Data, scene?: AuditScene, ownId?: string): Promise<Data> {
  const told = saved as { id?: string; auditFlag?: number } | undefined
  const id = told?.id || ownId
  const waits = told?.auditFlag === undefined && !!id && (await isSubmitted(id, scene))
  return waits ? ({ ...told, id, auditFlag: 1 } as Data) : saved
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
    if (outcome?.kind === 'found') return { data: { id, auditFlag: 1 } as Data }
    return outcome && { data: await withAuditFlag(outcome.data, scene, id) }
  }
}
