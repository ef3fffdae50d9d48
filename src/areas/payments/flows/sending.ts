import { toast } from '@/core/feedback'
import { okReply, type Envelope } from '@/core/request'

/** The work behind a button: it sends, says so when that has worked, and answers whether it has. */
export const sending =
  <Args extends unknown[]>(send: (...args: Args) => Promise<Envelope>, done = '操作成功') =>
  async (...args: Args): Promise<boolean> => {
    const reply = await okReply(send(...args))
    if (reply) toast(done)
    return !!reply
  }
