// Lists every request that the app makes: how and where it goes, where it is declared, what it asks and what it reads of the
// reply. `npm run endpoints -- bill/lock` lists those whose path holds this text.
import { pathToFileURL } from 'node:url'
import { connectEndpoints, parsePath, type Endpoint } from '../src/core/endpoint'
import type { Kind } from '../src/core/request/wire'
import { endpointFiles } from './endpointFiles.ts'
import { wireTypes } from './wire.ts'

const text = process.argv[2] ?? ''
const { queries, replies, records } = wireTypes()

/** A record within itself is only named by its dots. */
function describe(kind: Kind = 'other', around: number[] = []): string {
  if (Array.isArray(kind)) return `[${describe(kind[0], around)}]`
  if (typeof kind !== 'number') return kind
  if (around.includes(kind)) return '…'
  const fields = Object.entries(records[kind]!)
  return `{ ${fields.map(([name, inner]) => `${name}: ${describe(inner, [...around, kind])}`).join(', ')} }`
}

let method = ''
connectEndpoints(request => {
  method = request.method.toUpperCase()
  return Promise.resolve({})
})

/** Endpoints are exported one by one or as tables of twins. */
function list(value: unknown, place: string): void {
  if (typeof value === 'function' && 'path' in value) {
    const { path } = value as Endpoint<object, unknown>
    if (!path.includes(text)) return
    void (value as Endpoint<object, unknown>)({})
    const { base } = parsePath(path)
    console.log(`${method} ${path}  (${place})\n  asks  ${describe(queries[base])}\n  reads ${describe(replies[base])}`)
  } else if (typeof value === 'object' && value) {
    for (const [name, inner] of Object.entries(value)) list(inner, `${place}.${name}`)
  }
}

for (const file of endpointFiles('.')) {
  const declared = (await import(pathToFileURL(file).href)) as object
  for (const [name, value] of Object.entries(declared)) list(value, `${file}: ${name}`)
}
