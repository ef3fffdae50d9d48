import { toast } from '@/core/feedback'
import { okReply, outcomeOf, type Envelope } from '@/core/request'

/** The work behind a button: it sends, says so when that has worked, and answers whether it has. */
export const sending =
  <Args extends unknown[]>(send: (...args: Args) => Promise<Envelope>, done = '操作成功') =>
  async (...args: Args): Promise<boolean> => {
    const reply = await okReply(send(...args))
    if (reply) toast(done)
    return !!reply
  }

/**
 * The same where the record itself can tell what became of it. Without a reply the form stays open with all that was
 * typed, unless `isDecided` finds that the work is done. It is asked again before the next try: perhaps it is by then.
 */
export function deciding<Args extends unknown[]>(
  send: (...args: Args) => Promise<Envelope>,
  isDecided: () => Promise<boolean>,
  done = '操作成功',
) {
  let isInDoubt = false
  return async (...args: Args): Promise<boolean> => {
    if (isInDoubt && (await isDecided())) return true
    const { kind } = await outcomeOf(send(...args))
    if (kind === 'done') toast(done)
    isInDoubt ||= kind === 'unknown'
    return kind === 'done' || (kind === 'unknown' && (await isDecided()))
  }
}
