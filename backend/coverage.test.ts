// @vitest-environment node
import { expect, it } from 'vitest'
import { parsePath } from '@/core/endpoint'
import type { Kind } from '@/core/request/wire'
import { wireTypes } from '../scripts/wire'
import { answers, handlers } from './handlers'

const modules = import.meta.glob<object>(
  ['/src/core/api/*.ts', '/src/areas/*/api.ts', '/src/areas/*/api/**/*.ts', '!**/*.test.ts'],
  { eager: true },
)

/** Endpoints are exported one by one, or as tables of twins. */
function endpointsIn(value: unknown): { path: string }[] {
  if (typeof value === 'function') return 'path' in value ? [value as { path: string }] : []
  return typeof value === 'object' && value ? Object.values(value).flatMap(endpointsIn) : []
}

const declared = [...new Set(Object.values(modules).flatMap(endpointsIn))].map(({ path }) => parsePath(path).base)
const repeated = (paths: string[]) => paths.filter((path, index) => paths.indexOf(path) !== index)

it('answers every endpoint that the app declares', () => {
  expect(declared.filter(path => !(path in handlers))).toEqual([])
})

it('has one endpoint and one handler for a path', () => {
  expect(repeated(declared)).toEqual([])
  expect(repeated(answers.map(({ path }) => parsePath(path).base))).toEqual([])
})

it('knows the types of every endpoint', () => {
  const { replies } = wireTypes()
  expect(declared.filter(path => !(path in replies))).toEqual([])
})

/** A code, a flag, a version that goes back as it came, a number of days, and hours of the day. */
const noDates = [
  ...['downPaymentBillDate', 'isShowTime', 'originUpdateTime', 'ruleLimitTime'],
  ...['visitBeginTime', 'visitEndTime', 'visitTime'],
]

it('knows every date in a reply as a `Day` or a `Stamp`, so that it may come in any form', () => {
  const { records, replies } = wireTypes()
  const reached = new Set<number>()
  const others = new Set<string>()
  function look(kind: Kind, name = ''): void {
    if (Array.isArray(kind)) return look(kind[0], name)
    if (typeof kind === 'string') {
      if (/(time|date)$/i.test(name) && kind !== 'day' && kind !== 'stamp') others.add(name)
    } else if (!reached.has(kind)) {
      reached.add(kind)
      for (const [field, inner] of Object.entries(records[kind]!)) look(inner, field.replace('?', ''))
    }
  }
  Object.values(replies).forEach(kind => look(kind))
  expect([...others].sort()).toEqual(noDates)
})
