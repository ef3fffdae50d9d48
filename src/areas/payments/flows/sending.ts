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
 * The same for a verdict in a pop-up over its record. Without a reply it stays open with all that was typed, unless
 * `isDecided` finds that the verdict has arrived.
 */
export const deciding =
  <Args extends unknown[]>(send: (...args: Args) => Promise<Envelope>, isDecided: () => Promise<boolean>) =>
  async (...args: Args): Promise<boolean> => {
    const { kind } = await outcomeOf(send(...args))
    if (kind === 'done') toast('操作成功')
    return kind === 'done' || (kind === 'unknown' && (await isDecided()))
  }
