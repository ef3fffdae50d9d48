import { findByPath } from './context'
import type { Kind, Wire } from '../src/core/request/wire'
import { wireTypes } from '../scripts/wire'

let wire: Wire | undefined

const isEmpty = (value: unknown) =>
  value === undefined || value === null || value === '' || (Array.isArray(value) && value.length === 0)

/**
 * The reply as a company's gateway sends it: with the fields that the app declares and no others, and without those that
 * are empty. Whatever the app needs besides would be missing there.
 */
export function sparse(path: string, reply: { data?: unknown }): object {
  wire ??= wireTypes()
  const kind = findByPath(wire.replies, path)?.value
  return kind === undefined || isEmpty(reply.data) ? reply : { ...reply, data: thin(kind, reply.data) }
}

function thin(kind: Kind, value: unknown): unknown {
  if (Array.isArray(value)) return value.map(item => thin(Array.isArray(kind) ? kind[0] : kind, item))
  if (typeof value !== 'object' || value === null) return value
  const fields = typeof kind === 'number' ? wire!.records[kind]! : { '*?': 'other' as const }
  const kept = Object.entries(value).flatMap(([name, inner]) => {
    const declared = fields[name] ?? fields[`${name}?`] ?? ('*?' in fields ? 'other' : undefined)
    return declared === undefined || (isEmpty(inner) && name !== 'records') ? [] : [[name, thin(declared, inner)]]
  })
  return Object.fromEntries(kept)
}
