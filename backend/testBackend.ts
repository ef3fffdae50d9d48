import type { AddressInfo } from 'node:net'
import { onTestFinished } from 'vitest'
import { wireReader } from '@/core/request/wireReader'
import type { LoginResult } from '@/core/session'
import { createServer, type ServerOptions } from './server'
import { createStore } from './store'
import { samplePassword } from './areas/accounts/seed'

interface Reply<Data> {
  code: string
  msg: string
  data: Data
}

/** A back end of the test's own, asked over HTTP, with a clock that the test moves. */
export async function startBackend(options: ServerOptions = {}) {
  let ahead = 0
  const store = createStore({ now: () => Date.now() + ahead })
  const server = createServer({ store, ...options })
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`

  async function post<Data = unknown>(path: string, body: object = {}, token = ''): Promise<Reply<Data>> {
    const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` }
    const response = await fetch(`${origin}/gateway${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
    const reply = (await response.json()) as Reply<Data>
    return { ...reply, data: wireReader.readReply(path, reply.data) as Data }
  }

  return {
    store,
    origin,
    post,
    /** Milliseconds that pass at once. */
    wait: (time: number) => void (ahead += time),
    signIn: async (username: string, password = samplePassword) =>
      (await post<LoginResult>('/users/isc/uaa/emp_app_login', { username, password, deviceId: 'phone' })).data,
    /** Has a code sent to the phone and reads it there. */
    async smsCode(phoneNumber: string): Promise<string> {
      const { data } = await post<{ factor: string; securityKey: string }>(
        '/basic/isc/extension/generate_api_security_factor',
        { apiKey: 'test' },
      )
      await post('/basic/isc/common/send_verify_code', {
        phoneNumber,
        apiFactor: data.factor,
        apiSecurityKey: data.securityKey,
      })
      return /\d{6}/.exec(store.outbox.findLast(message => message.to === phoneNumber)?.text ?? '')?.[0] ?? ''
    },
  }
}
