import { withAuditFlag } from '@/areas/approvals/flows/submitting'
import { toast } from '@/core/feedback'
import { outcomeOf, type Envelope } from '@/core/request'

interface Step<Data> {
  id: string
  done: string | ((data: Data | undefined) => string)
  /** Said before the back end's reason. */
  failure?: string
}

/** Takes the next step of an order, and tells what became of it. */
export async function takeStep<Data>(
  request: Promise<Envelope<Data>>,
  { id, done, failure }: Step<Data>,
): Promise<boolean> {
  const outcome = await outcomeOf(request)
  if (failure && outcome.kind === 'refused') toast([failure, outcome.msg].filter(Boolean).join('：'))
  if (outcome.kind !== 'done') return false
  toast(typeof done === 'string' ? done : done(await withAuditFlag(outcome.data, undefined, id)))
  return true
}
