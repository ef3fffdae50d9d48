import { okReply, type Envelope } from './request'
import { session } from './session'

/**
 * For what the app asks by itself while the user does something else: the reply when it succeeded
 * and still concerns the present session, undefined otherwise.
 */
export async function inBackground<Data>(request: Promise<Envelope<Data>>): Promise<Envelope<Data> | undefined> {
  const asked = session.number()
  const reply = await okReply(request)
  return asked === session.number() ? reply : undefined
}
