// Hands the wire's types (`wireTypes.ts`) to the build and to the local back end. Reading them takes seconds, so they are
// kept until a file that they came from changes.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import type { Plugin } from 'vite'
import type { Kind, Wire } from '../src/core/request/wire'
import { endpointFiles } from './endpointFiles.ts'

const root = join(import.meta.dirname, '..')
const cache = join(root, '.cache/wire.json')

interface Kept {
  wire: Wire
  /** The digests of the files that the types came from. */
  sources: Record<string, string>
}

const digest = (file: string) =>
  existsSync(join(root, file))
    ? createHash('sha1')
        .update(readFileSync(join(root, file)))
        .digest('base64')
    : ''

function readKept(): Kept | undefined {
  if (!existsSync(cache)) return undefined
  const kept = JSON.parse(readFileSync(cache, 'utf8')) as Kept
  const isFresh =
    endpointFiles(root).every(file => file in kept.sources) &&
    Object.entries(kept.sources).every(([file, known]) => digest(file) === known)
  return isFresh ? kept : undefined
}

/** For `wireTypes.ts`, which runs by itself. */
export function keep(wire: Wire, files: string[]): void {
  mkdirSync(dirname(cache), { recursive: true })
  const sources = Object.fromEntries(files.map(file => [file, digest(file)]))
  // Several processes may write at once, and others read.
  writeFileSync(`${cache}.${process.pid}`, JSON.stringify({ wire, sources } satisfies Kept))
  renameSync(`${cache}.${process.pid}`, cache)
}

function readWire(): Kept {
  const kept = readKept()
  if (kept) return kept
  spawnSync(process.execPath, ['--import', 'tsx', 'scripts/wireTypes.ts'], { cwd: root, stdio: 'inherit' })
  return JSON.parse(readFileSync(cache, 'utf8')) as Kept
}

/** Every name that a request or a reply may hold. */
export const wireTypes = (): Wire => readWire().wire

/** What the app needs of it: the fields that have to be completed or written in their form. */
function wireForApp({ records, replies, queries }: Wire): Wire {
  const places = new Map<string, Kind>()
  const kept: Wire['records'] = []

  /** "other" for all that needs nothing. Requests need only the forms of their days. */
  function lean(kind: Kind, isReply: boolean, isOpen = false): Kind {
    if (kind === 'text' || kind === 'flag' || kind === 'number') return isReply ? kind : 'other'
    if (Array.isArray(kind)) {
      const inner = lean(kind[0], isReply)
      return inner === 'other' && (isOpen || !isReply) ? 'other' : [inner]
    }
    if (typeof kind !== 'number') return kind
    const key = `${kind} ${isReply}`
    if (!places.has(key)) {
      const place = kept.push({}) - 1
      places.set(key, place)
      const fields = Object.entries(records[kind]!).flatMap(([name, inner]) => {
        const leanInner = lean(inner, isReply, name.endsWith('?'))
        return leanInner === 'other' ? [] : [[name, leanInner] as const]
      })
      if (fields.length) kept[place] = Object.fromEntries(fields)
      else places.set(key, 'other')
    }
    return places.get(key)!
  }

  const leanAll = (kinds: Record<string, Kind>, isReply: boolean) =>
    Object.fromEntries(
      Object.entries(kinds).flatMap(([path, kind]) => {
        const leanKind = lean(kind, isReply)
        return leanKind === 'other' ? [] : [[path, leanKind]]
      }),
    )
  return { replies: leanAll(replies, true), queries: leanAll(queries, false), records: kept }
}

const NAME = 'virtual:wire'

export function wire(): Plugin {
  return {
    name: 'wire',
    resolveId: id => (id === NAME ? `\0${NAME}` : undefined),
    load(id) {
      if (id !== `\0${NAME}`) return undefined
      const { wire, sources } = readWire()
      for (const file of Object.keys(sources)) this.addWatchFile(join(root, file))
      return `export default JSON.parse(${JSON.stringify(JSON.stringify(wireForApp(wire)))})`
    },
  }
}
