import type { IncomingMessage } from 'node:http'
import { fail } from '../context'
import { createGatewayCipher } from './gatewayCipher'
import { parseMultipart } from './multipart'

const LARGEST_BODY = 52 * 1024 * 1024

export function readUrl(request: IncomingMessage): URL | undefined {
  try {
    const url = new URL(request.url ?? '/', 'http://localhost')
    decodeURIComponent(url.pathname)
    return url
  } catch {
    return undefined
  }
}

export const readToken = (request: IncomingMessage) => (request.headers.authorization ?? '').replace(/^Bearer /, '')

/** What the request carries in its address and its body, as one record; a list stays a list. */
export async function readQuery(request: IncomingMessage, url: URL, cipherSetting?: string): Promise<object> {
  const address = Object.fromEntries(url.searchParams)
  const body = await readBody(request)
  const type = request.headers['content-type'] ?? ''
  if (type.startsWith('multipart/')) return { ...address, ...parseMultipart(body, type) }
  const sent = (JSON.parse(body.toString() || '{}') as object | null) ?? {}
  if (Array.isArray(sent)) return sent
  const { data, ...plain }: { data?: unknown } = { ...address, ...sent }
  if (!cipherSetting || data === undefined) return { ...address, ...sent }
  const opened = JSON.parse(createGatewayCipher(cipherSetting).openRequest(String(data))) as object
  return Array.isArray(opened) ? opened : { ...plain, ...opened }
}

async function readBody(request: IncomingMessage): Promise<Buffer> {
  const parts: Buffer[] = []
  let size = 0
  for await (const part of request as AsyncIterable<Buffer>) {
    size += part.length
    // The rest is still taken in, or the refusal wouldn't reach the sender.
    if (size <= LARGEST_BODY) parts.push(part)
  }
  if (size > LARGEST_BODY) fail('文件大小不能大于50M，请重新选择')
  return Buffer.concat(parts)
}
