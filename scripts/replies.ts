// Compares a gateway's replies with what the app reads of them. In the browser's network tab, save the requests with their
// content as a HAR file: `npm run replies -- FILE`.
import { readFileSync } from 'node:fs'
import { parseDate } from '../src/core/date'
import { isOk, type Envelope } from '../src/core/request/types'
import type { Kind } from '../src/core/request/wire'
import { parseJson } from '../src/core/text'
import { wireTypes } from './wire.ts'

interface Har {
  log: { entries: { request: { url: string }; response: { status: number; content: { text?: string } } }[] }
}

const { replies, records } = wireTypes()
// The longest first: some paths end like others.
const paths = Object.keys(replies).sort((one, other) => other.length - one.length)
/**
 * What counts as not sent. Zero and false are values.
 */
const isNothing = (value: unknown) => value === null || value === undefined || value === ''
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Of all replies to one request, by the places of their fields. */
const blankFindings = () => ({
  came: new Set<string>(),
  awaited: new Set<string>(),
  unread: new Set<string>(),
  unreadable: new Set<string>(),
})
type Findings = ReturnType<typeof blankFindings>

/**
 * Whether a value has the shape of its kind, without a look at what it holds. Text and the
 * remaining kinds take anything.
 */
function fits(kind: Kind, value: unknown): boolean {
  // A list may also come as a page, a record with the list in its "records"; the next line allows
  // the reverse.
  if (Array.isArray(kind)) return Array.isArray(value) || (isRecord(value) && Array.isArray(value.records))
  if (typeof kind === 'number') return isRecord(value) || (Array.isArray(value) && 'records' in records[kind]!)
  if (kind === 'day' || kind === 'stamp') return !!parseDate(value as string)
  // Goes by what Number makes of it: "12" and true pass, "abc" doesn't.
  if (kind === 'number' || kind === 'flag') return !Number.isNaN(Number(value))
  return true
}

/**
 * Walks the kind and the value down together and notes each place, such as "rooms.name", in the
 * findings, which it changes in place.
 */
function compare(kind: Kind, value: unknown, place: string, findings: Findings): void {
  if (isNothing(value)) return
  findings.came.add(place)
  // The place is noted with the first 60 characters of the value, so different bad values at one
  // place are listed apart. Nothing below it is compared.
  if (!fits(kind, value)) findings.unreadable.add(`${place} ${JSON.stringify(value).slice(0, 60)}`)
  else if (Array.isArray(kind) && Array.isArray(value)) {
    // Items share the place of their list, so a field has come as soon as one item fills it.
    for (const one of value) compare(kind[0], one, place, findings)
  } else if (typeof kind === 'number' && isRecord(value)) {
    const at = (name: string) => (place ? `${place}.${name}` : name)
    // A "?" after a name belongs to the declaration and not to the reply: "note?" is looked up as
    // "note".
    const fields = new Map(Object.entries(records[kind]!).map(([name, inner]) => [name.replace('?', ''), inner]))
    // Fields are awaited only once their record has come, so a missing record is told by itself
    // and not again for each field.
    for (const name of fields.keys()) if (name !== '*') findings.awaited.add(at(name))
    for (const [name, inner] of Object.entries(value)) {
      // "*" stands for any name that isn't declared, so with it no field is left unread.
      const read = fields.get(name) ?? fields.get('*')
      if (read !== undefined) compare(read, inner, at(name), findings)
      else if (!isNothing(inner)) findings.unread.add(at(name))
    }
  }
}

const found = new Map<string, Findings>()
const har = JSON.parse(readFileSync(process.argv[2] ?? '', 'utf8')) as Har
for (const { request, response } of har.log.entries) {
  const { pathname } = new URL(request.url)
  // A path that ends in a slash has something after it, such as an id: "/bill/" is found within
  // "/api/bill/17". Requests that match no path are passed over.
  const path = paths.find(one => pathname.endsWith(one) || (one.endsWith('/') && pathname.includes(one)))
  if (path === undefined) continue
  if (response.status !== 200) {
    console.log(`${path}\n  HTTP ${response.status}`)
    continue
  }
  try {
    const reply = parseJson(response.content.text ?? '') as Envelope
    // Undefined data is left out of the JSON, which leaves the rest of the envelope to tell why.
    if (!isOk(reply)) console.log(`${path}\n  refused: ${JSON.stringify({ ...reply, data: undefined })}`)
    else {
      // One set for all replies to a path, so that they complete each other.
      if (!found.has(path)) found.set(path, blankFindings())
      compare(replies[path]!, reply.data, '', found.get(path)!)
    }
  } catch (cause) {
    console.log(`${path}\n  no JSON: ${String(cause)}`)
  }
}

for (const [path, { came, awaited, unread, unreadable }] of found) {
  // Told only if no reply filled the field; optional ones are among them.
  const missing = [...awaited].filter(place => !came.has(place))
  const lines = { 'can’t be read': unreadable, 'nobody reads': unread, 'never came': missing }
  const told = Object.entries(lines).flatMap(([what, places]) => {
    const list = [...places].join(', ')
    // An empty set gives no line, and a path without lines isn't printed at all.
    return list ? [`  ${what}: ${list}`] : []
  })
  if (told.length > 0) console.log([path, ...told].join('\n'))
}
