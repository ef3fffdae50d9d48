import { connectEndpoints } from '@/core/endpoint'
import { LOGIN, relaunch } from '@/core/navigation'
import { session } from '@/core/session'
import { buildSettings } from '@/core/settings'
import { toast } from '@/core/feedback'
import { createClient } from './client'
import type { BodyCipher } from './cipher'
import { isOk, type Envelope } from './types'

export { isOk } from './types'
export type { CallOptions, Envelope, Page, PageQuery } from './types'

const TIMEOUT = 30_000
let cipher: Promise<BodyCipher | undefined> | undefined

const client = createClient({
  baseUrl: buildSettings.gatewayBaseUrl,
  async send({ url, ...request }) {
    const response = await fetch(url, { ...request, signal: AbortSignal.timeout(TIMEOUT) })
    return { status: response.status, header: name => response.headers.get(name), text: await response.text() }
  },
  cipher: buildSettings.bodyCipher
    ? () => (cipher ??= import('./cipher').then(module => module.createBodyCipher(buildSettings.bodyCipher)))
    : undefined,
  session: {
    number: session.number,
    token: () => session.token.value,
    renew: session.renew,
    expired() {
      if (session.token.value) toast('登录超时')
      session.end()
      relaunch(LOGIN)
    },
    endedByBackEnd(message) {
      session.end()
      relaunch(LOGIN, { tipsType: message })
    },
  },
  maintenance: (y, h) => relaunch('pages/login/maintain', { y, h }),
  toast,
})

connectEndpoints(client.request)

export const { forgetReplies } = client

/** The reply of a request that succeeded. Undefined for any other outcome; unless the call is silent, the user knows of it by then. */
export async function okReply<Data>(request: Promise<Envelope<Data>>): Promise<Envelope<Data> | undefined> {
  const reply = await request.catch(() => undefined)
  return isOk(reply) ? reply : undefined
}
