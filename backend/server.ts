import { createReadStream, existsSync, statSync } from 'node:fs'
import { createServer as createHttpServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import { extname, join, normalize, sep } from 'node:path'
import { findPerson } from './areas/accounts/session'
import { Refusal, type Context, type Handler } from './context'
import { handlers } from './handlers'
import { createStore, type Store } from './store'

const GATEWAY = '/gateway'
const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
  '.woff2': 'font/woff2',
  '.woff': 'font/woff',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.json': 'application/json',
}

export interface ServerOptions {
  store?: Store
  /** The built app; without it only the gateway answers. */
  staticDir?: string
}

/** The local back end, and the built app beside it. Each server has a store of its own. */
export function createServer({ store = createStore(), staticDir }: ServerOptions = {}): Server & { store: Store } {
  const server = createHttpServer((request, response) => {
    const url = new URL(request.url ?? '/', 'http://localhost')
    if (url.pathname.startsWith(`${GATEWAY}/`)) {
      url.pathname = url.pathname.slice(GATEWAY.length)
      void answer(store, request, response, url)
    } else if (staticDir) serveFile(staticDir, url.pathname, response)
    else response.writeHead(404).end()
  })
  return Object.assign(server, { store })
}

async function answer(store: Store, request: IncomingMessage, response: ServerResponse, url: URL): Promise<void> {
  const send = (body: object, headers: Record<string, string> = {}) => {
    response.writeHead(200, { 'content-type': 'application/json; charset=utf-8', ...headers })
    response.end(JSON.stringify(body))
  }
  try {
    const token = (request.headers.authorization ?? '').replace(/^Bearer /, '')
    const visitor = findPerson(store, token)
    if (!visitor && !url.pathname.includes('/isc/')) return send({ code: '401', msg: '登录已过期，请重新登录' })
    const found = findHandler(url.pathname)
    if (!found) return send({ code: '404', msg: `本地后台还没有 ${url.pathname}` })
    const body = request.method === 'POST' ? ((JSON.parse((await readBody(request)).toString() || '{}') as object | null) ?? {}) : {}
    const query = Array.isArray(body) ? body : { ...Object.fromEntries(url.searchParams), ...body }
    const context: Context = { store, me: visitor!, visitor, token, tail: decodeURIComponent(url.pathname.slice(found.path.length)) }
    send({ code: '200', msg: '操作成功', data: (await found.handle(query, context)) ?? null })
  } catch (error) {
    if (error instanceof Refusal) return send({ code: error.code, msg: error.message, ...error.extra })
    console.error(error)
    send({ code: '500', msg: '系统繁忙，请稍后再试' })
  }
}

function findHandler(path: string): { handle: Handler; path: string } | undefined {
  if (Object.hasOwn(handlers, path)) return { handle: handlers[path]!, path }
  const parent = path.slice(0, path.lastIndexOf('/') + 1)
  return Object.hasOwn(handlers, parent) ? { handle: handlers[parent]!, path: parent } : undefined
}

async function readBody(request: IncomingMessage): Promise<Buffer> {
  const parts: Buffer[] = []
  for await (const part of request) parts.push(part as Buffer)
  return Buffer.concat(parts)
}

function serveFile(root: string, path: string, response: ServerResponse): void {
  const file = normalize(join(root, decodeURIComponent(path)))
  const inside = file === root || file.startsWith(root + sep)
  const found = inside && existsSync(file) && statSync(file).isFile() ? file : join(root, 'index.html')
  const isHashed = found.includes(`${sep}assets${sep}`)
  response.writeHead(200, {
    'content-type': types[extname(found)] ?? 'application/octet-stream',
    'cache-control': isHashed ? 'public, max-age=31536000, immutable' : 'no-cache',
  })
  createReadStream(found).pipe(response)
}
