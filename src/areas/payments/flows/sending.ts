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
 * The same for a verdict in a pop-up over its record. Without a reply it closes too: the record has been read anew by
 * then and shows what came of it.
 */
export const deciding =
  <Args extends unknown[]>(send: (...args: Args) => Promise<Envelope>) =>
  async (...args: Args): Promise<boolean> => {
    const { kind } = await outcomeOf(send(...args))
    if (kind === 'done') toast('操作成功')
    return kind !== 'refused'
  }
