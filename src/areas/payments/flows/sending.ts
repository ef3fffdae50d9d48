import { toast } from '@/core/feedback'
import { okReply, surely, type Envelope } from '@/core/request'

/** The work behind a button: it sends, says so when that has worked, and answers whether it has. */
export const sending =
  <Args extends unknown[]>(send: (...args: Args) => Promise<Envelope>, done = '操作成功') =>
  async (...args: Args): Promise<boolean> => {
    const reply = await okReply(send(...args))
    if (reply) toast(done)
    return !!reply
  }

/** The same where the record itself can tell what became of it: see `surely`. */
export function deciding<Args extends unknown[]>(
  send: (...args: Args) => Promise<Envelope>,
  isDecided: () => Promise<boolean>,
  done = '操作成功',
) {
  const decide = surely(send, isDecided)
  return async (...args: Args): Promise<boolean> => {
    const outcome = await decide(...args)
    if (outcome?.kind === 'done') toast(done)
    return !!outcome
  }
}
