import { createServer as createHttpServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { resolve } from 'node:path'
import { WebSocketServer } from 'ws'
import { parsePath } from '@/core/endpoint'
import { allOrNothing } from './allOrNothing'
import { findPerson, refuseStrayGuest, renewToken } from './areas/accounts/sessions'
import { siteEntry } from './areas/outside/html'
import { FileReply, Refusal, fail, findByPath, type Context } from './context'
import type { Fault } from './faults'
import { sendAppFile, sendFileReply } from './http/files'
import { createGatewayCipher } from './http/gatewayCipher'
import { catchUp, handlers, sockets } from './handlers'
import { readQuery, readToken, readUrl } from './http/requests'
import { sparse, type ReplyForm } from './sparse'
import { createStore, type Store } from './store'

const GATEWAY = '/gateway'

export interface ServerOptions {
  store?: Store
  /** The folder of the built app; without it only the gateway answers. */
  appDir?: string
  /** Lets browser tests order faults and read the outbox. */
  allowFaults?: boolean
  /** As the answers to their records come, unless it is named. */
  form?: ReplyForm
}

/** The local back end, and the built app beside it. Each server has a store of its own. */
export function createServer({
  store = createStore(),
  appDir,
  allowFaults = false,
  form,
}: ServerOptions = {}): Server & {
  store: Store
} {
  const appRoot = appDir && resolve(appDir)

  async function serve(request: IncomingMessage, response: ServerResponse): Promise<unknown> {
    const url = readUrl(request)
    if (!url) return response.writeHead(400).end()
    if (!url.pathname.startsWith(`${GATEWAY}/`)) {
      return appRoot ? sendAppFile(appRoot, decodeURIComponent(url.pathname), response) : response.writeHead(404).end()
    }
    url.pathname = url.pathname.slice(GATEWAY.length)
    allowOtherOrigins(response)
    if (request.method === 'OPTIONS') return response.writeHead(204).end()
    if (url.pathname === '/') return sendFileReply(siteEntry, request, response)
    if (allowFaults && url.pathname.startsWith('/control/')) return control(store, request, response, url)
    return answer(store, request, response, url, form)
  }

  const server = createHttpServer((request, response) => {
    serve(request, response).catch((error: unknown) => {
      console.error(error)
      response.destroy()
    })
  })
  server.on('listening', () => (store.origin = `http://localhost:${(server.address() as AddressInfo).port}`))
  const upgrades = new WebSocketServer({ noServer: true })
  server.on('upgrade', (request, socket, head) => {
    const path = readUrl(request)?.pathname ?? ''
    const found = path.startsWith(`${GATEWAY}/`) && findByPath(sockets, path.slice(GATEWAY.length))
    if (!found) return socket.destroy()
    upgrades.handleUpgrade(request, socket, head, opened => found.value(opened, { store, tail: found.tail }))
  })
  return Object.assign(server, { store })
}

/** The app on a phone has another origin than its gateway. */
function allowOtherOrigins(response: ServerResponse): void {
  response.setHeader('access-control-allow-origin', '*')
  response.setHeader('access-control-allow-headers', 'authorization, content-type, en-ch')
  response.setHeader('access-control-expose-headers', 'nt, encrypt')
}

async function answer(
  store: Store,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
  form: ReplyForm | undefined,
): Promise<unknown> {
  const fault = store.faults.meet(url.pathname)
  if (fault.delay) await new Promise(done => setTimeout(done, fault.delay))
  if (fault.cut) return request.destroy()
  if (fault.status) return response.writeHead(fault.status).end()

  const token = readToken(request)
  const reply = await handle(store, request, url, token, fault)
  if (fault.loseReply) return breakOff(response)
  if (reply instanceof FileReply) return sendFileReply(reply, request, response)
  const renewed = renewToken(store, token, fault.renewToken)
  if (renewed) response.setHeader('nt', renewed)
  if (fault.cipher) response.setHeader('encrypt', '1')
  response.writeHead(200, { 'content-type': 'application/json; charset=utf-8' })
  const json = JSON.stringify(sparse(url.pathname, reply, form))
  return response.end(fault.cipher ? createGatewayCipher(fault.cipher).sealReply(json) : json)
}

/** Browsers silently send a request again when its connection ends before the first byte, so this one ends after it. */
function breakOff(response: ServerResponse): void {
  response.writeHead(200, { 'content-type': 'application/json' }).write('{', () => response.destroy())
}

async function handle(store: Store, request: IncomingMessage, url: URL, token: string, fault: Fault): Promise<object> {
  try {
    const query = await readQuery(request, url, fault.cipher)
    if (fault.reply) return fault.reply
    const visitor = findPerson(store, token)
    const person = () => visitor ?? fail('登录已过期，请重新登录', 401)
    if (!url.pathname.includes('/isc/')) person()
    const found = findByPath(handlers, url.pathname)
    if (!found) return { code: '404', msg: `本地后台还没有 ${url.pathname}` }
    refuseStrayGuest(store, token, found.value, query)
    const { path, isChange, handler } = found.value
    const { tailField } = parsePath(path)
    const context: Context = {
      store,
      visitor,
      get me() {
        return person()
      },
    }
    catchUp(store)
    const run = () => handler((tailField ? { ...query, [tailField]: found.tail } : query) as never, context)
    const data = isChange ? allOrNothing(store, run) : run()
    return data instanceof FileReply ? data : { code: '200', msg: '操作成功', data: data ?? null }
  } catch (error) {
    if (error instanceof Refusal) return { code: error.code, msg: error.message }
    // A client that disconnected during the request gets no answer.
    if (request.complete) console.error(error)
    return { code: '500', msg: '系统繁忙，请稍后再试' }
  }
}

/** POST "/control/faults" with a list sets the faults in force; GET "/control/outbox" tells what was sent by SMS. */
async function control(store: Store, request: IncomingMessage, response: ServerResponse, url: URL): Promise<unknown> {
  if (url.pathname === '/control/outbox') return response.end(JSON.stringify(store.outbox))
  store.faults.clear()
  for (const fault of (await readQuery(request, url)) as Fault[]) store.faults.add(fault)
  return response.end()
}
