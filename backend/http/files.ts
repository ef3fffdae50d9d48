import { createReadStream, statSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join, sep } from 'node:path'
import type { FileReply } from '../context'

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

const isFile = (path: string) => statSync(path, { throwIfNoEntry: false })?.isFile() ?? false

/** A file of the built app. Every path that names no file is the app's own, and gets its page. */
export function sendAppFile(root: string, path: string, response: ServerResponse): void {
  // `join` resolves "..", so whatever leaves the folder no longer begins with it.
  const wanted = join(root, path)
  const found = wanted.startsWith(root + sep) && !wanted.includes('\0') && isFile(wanted)
  if (!found && extname(path)) return void response.writeHead(404).end()
  const file = found ? wanted : join(root, 'index.html')
  response.writeHead(200, {
    'content-type': types[extname(file)] ?? 'application/octet-stream',
    'cache-control': file.includes(`${sep}assets${sep}`) ? 'public, max-age=31536000, immutable' : 'no-cache',
  })
  createReadStream(file).pipe(response)
}

/** Sounds and videos are asked for in parts, so that players can jump. */
export function sendFileReply(
  { bytes, contentType, status }: FileReply,
  request: IncomingMessage,
  response: ServerResponse,
): void {
  const headers = { 'content-type': contentType, 'accept-ranges': 'bytes', 'x-content-type-options': 'nosniff' }
  const range = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '')
  const start = Number(range?.[1] ?? 0)
  if (!range || start >= bytes.length) {
    response.writeHead(status, { ...headers, 'content-length': bytes.length }).end(bytes)
    return
  }
  const end = Math.min(Number(range[2] || Infinity), bytes.length - 1)
  response.writeHead(206, {
    ...headers,
    'content-range': `bytes ${start}-${end}/${bytes.length}`,
    'content-length': end - start + 1,
  })
  response.end(bytes.subarray(start, end + 1))
}
