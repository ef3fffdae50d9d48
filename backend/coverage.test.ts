// @vitest-environment node
import { expect, it } from 'vitest'
import { parsePath } from '@/core/endpoint'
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
