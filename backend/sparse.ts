import { findByPath } from './context'
import { parseDate, timeTodate, type DateValue } from '@/core/date'
import type { Kind, Wire } from '../src/core/request/wire'
import { wireTypes } from '../scripts/wire'

/** Some gateways write dates and numbers as texts, and others all dates as time stamps. */
export type ReplyForm = 'texts' | 'stamps'

let wire: Wire | undefined

const isEmpty = (value: unknown) =>
  value === undefined || value === null || value === '' || (Array.isArray(value) && value.length === 0)

/**
 * The reply as a company's gateway sends it: with the fields that the app declares and no others, and without those that
 * are empty. Whatever the app needs besides would be missing there.
 */
export function sparse(path: string, reply: { data?: unknown }, form?: ReplyForm): object {
  wire ??= wireTypes()
  const kind = findByPath(wire.replies, path)?.value
  return kind === undefined || isEmpty(reply.data) ? reply : { ...reply, data: thin(kind, reply.data, form) }
}

function inForm(kind: Kind, value: unknown, form: ReplyForm | undefined): unknown {
  const isDate = kind === 'day' || kind === 'stamp'
  if (form === 'stamps') return isDate ? (parseDate(value as DateValue)?.getTime() ?? value) : value
  if (form === 'texts' && typeof value === 'number') {
    return isDate ? timeTodate('Y-m-d H:i:s', value) : kind === 'number' || kind === 'flag' ? String(value) : value
  }
  return value
}

function thin(kind: Kind, value: unknown, form: ReplyForm | undefined): unknown {
  if (Array.isArray(value)) return value.map(item => thin(Array.isArray(kind) ? kind[0] : kind, item, form))
  if (typeof value !== 'object' || value === null) return inForm(kind, value, form)
  const fields = typeof kind === 'number' ? wire!.records[kind]! : { '*?': 'other' as const }
  const kept = Object.entries(value).flatMap(([name, inner]) => {
    const declared = fields[name] ?? fields[`${name}?`] ?? fields['*?']
    return declared === undefined || (isEmpty(inner) && name !== 'records') ? [] : [[name, thin(declared, inner, form)]]
  })
  return Object.fromEntries(kept)
}
