import { dropNulls } from '../copy'
import { formatDate, parseDate } from '../date'

/**
 * What stands in a field: a text; a flag, which is 0 or 1; a number; a `Day` or `Stamp`; the index of a record; a list of
 * any of these; or something else, which is left as it is.
 */
export type Kind = 'text' | 'flag' | 'number' | 'day' | 'stamp' | 'other' | number | [Kind]

/** What the types of the endpoints say of requests and replies, by their paths. The build makes it: `scripts/wire.ts`. */
export interface Wire {
  /** Fields by their names; one that may be missing has "?" behind its name. "*?" stands for all other names. */
  records: Record<string, Kind>[]
  replies: Record<string, Kind>
  queries: Record<string, Kind>
}

type Fields = Record<string, unknown>
const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null
const DAY_LENGTH = 'YYYY-MM-DD'.length

/** The same moment in the form of its field; anything that is no date stays as it is. */
function inForm(kind: Kind, value: unknown): unknown {
  if (kind === 'day' && typeof value !== 'string') return formatDate(value as number) || value
  if (kind === 'stamp' && typeof value !== 'number') return parseDate(value as string)?.getTime() ?? value
  return value
}

/** Some gateways send their longer numbers as texts, and "" for none. */
function readNumber(value: unknown): unknown {
  if (typeof value !== 'string') return value
  const text = value.trim()
  return text === '' ? undefined : Number.isNaN(Number(text)) ? value : Number(text)
}

export function createWireReader({ records, replies, queries }: Wire) {
  const fieldsOf = records.map(({ '*?': _others, ...record }) =>
    Object.entries(record).map(([name, kind]) => ({ name: name.replace('?', ''), isOpen: name.endsWith('?'), kind })),
  )

  function fieldsIn(index: number, record: Fields) {
    const named = fieldsOf[index]!
    const kind = records[index]!['*?']
    if (kind === undefined || kind === 'other') return named
    const others = Object.keys(record).filter(name => !named.some(field => field.name === name))
    return [...named, ...others.map(name => ({ name, isOpen: true, kind }))]
  }

  /** The gateway leaves out what is empty. A type that has a list, a text or a flag keeps its word all the same. */
  function read(kind: Kind, value: unknown): unknown {
    if (typeof kind === 'number') return readRecord(kind, value)
    if (Array.isArray(kind)) return Array.isArray(value) ? readList(kind[0], value) : []
    if (kind === 'text') return typeof value === 'number' ? String(value) : (value ?? '')
    if (kind === 'flag') return Number(value) || 0
    if (kind === 'number') return readNumber(value)
    if (value === '') return undefined
    // Only here: in a request this text takes a date away, and arrives as it is.
    if (kind === 'stamp' && value === '0') return 0
    if (kind === 'day' && typeof value === 'string') {
      const isDay = value.length <= DAY_LENGTH && value.includes('-', 1)
      return isDay ? value : formatDate(value) || value
    }
    return inForm(kind, value)
  }

  function readList(kind: Kind, list: unknown[]): unknown[] {
    if (kind !== 'other') list.forEach((item, index) => (list[index] = read(kind, item)))
    return list
  }

  function readRecord(index: number, value: unknown): unknown {
    const record: Fields = isRecord(value) ? value : {}
    for (const { name, isOpen, kind } of fieldsIn(index, record)) {
      if (kind === 'other' || (isOpen && record[name] === undefined)) continue
      const isNone = isOpen && (kind === 'flag' ? record[name] === '' : typeof kind === 'number' && !record[name])
      const whole = isNone ? undefined : read(kind, record[name])
      if (whole === undefined) delete record[name]
      else record[name] = whole
    }
    return record
  }

  /** An endpoint's own `read` compares codes and fills in zeros, and so gets numbers or nothing where its type has them. */
  function withNumbers(kind: Kind, value: unknown): unknown {
    if (kind === 'number' || kind === 'flag') return readNumber(value)
    if (Array.isArray(value)) return Array.isArray(kind) ? value.map(item => withNumbers(kind[0], item)) : value
    if (typeof kind !== 'number' || !isRecord(value)) return value
    for (const { name, kind: inner } of fieldsIn(kind, value)) {
      const read = withNumbers(inner, value[name])
      if (read === undefined) delete value[name]
      else value[name] = read
    }
    return value
  }

  /** Days leave in the form of their field. What the user's form holds stays as it is. */
  function write(kind: Kind, value: unknown): unknown {
    if (Array.isArray(kind)) return Array.isArray(value) ? value.map(item => write(kind[0], item)) : value
    if (typeof kind !== 'number') return inForm(kind, value)
    if (!isRecord(value) || Array.isArray(value)) return value
    const written: Fields = { ...value }
    for (const { name, kind: inner } of fieldsIn(kind, written)) {
      if (written[name] !== undefined && inner !== 'other') written[name] = write(inner, written[name])
    }
    return written
  }

  const isPage = (kind: Kind) => typeof kind === 'number' && records[kind]!.records !== undefined

  /** What one gateway sends as a list comes as a page from another. */
  function inShape(kind: Kind, data: unknown): unknown {
    if (Array.isArray(kind)) return isRecord(data) && Array.isArray(data.records) ? data.records : data
    return isPage(kind) && Array.isArray(data) ? { records: data, total: data.length, pages: 1 } : data
  }

  return {
    /**
     * A reply as its endpoint declares it. A record that isn't there stays missing; a list is empty then. `rename` is the
     * endpoint's own `read`.
     */
    readReply(path: string, sent: unknown, rename?: (sent: never) => unknown): unknown {
      dropNulls(sent)
      const kind = replies[path] ?? 'other'
      const shaped = inShape(kind, sent)
      const data =
        rename && (shaped || shaped === 0) ? inShape(kind, rename(withNumbers(kind, shaped) as never)) : shaped
      if (Array.isArray(kind) || isPage(kind)) return read(kind, data)
      const isNone = typeof kind === 'number' ? !data : data === null || data === undefined
      return isNone ? undefined : read(kind, data)
    },
    writeQuery: (path: string, query: unknown): unknown => write(queries[path] ?? 'other', query),
  }
}

export type WireReader = ReturnType<typeof createWireReader>
