// @vitest-environment node
import { existsSync } from 'node:fs'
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

const areaOf = (file: string) => /areas\/(\w+)/.exec(file)?.[1] ?? 'core'
const declared = [
  ...new Map(
    Object.entries(modules).flatMap(([file, exported]) =>
      endpointsIn(exported).map(endpoint => [endpoint, { area: areaOf(file), path: parsePath(endpoint.path).base }]),
    ),
  ).values(),
]
const repeated = (paths: string[]) => paths.filter((path, index) => paths.indexOf(path) !== index)

// "npx vitest run backend/coverage.test.ts -u" brings the lists up to date.
it.each([...new Set(declared.map(({ area }) => area))])('answers what %s asks, but for its list', async name => {
  const unanswered = declared.filter(({ area, path }) => area === name && !(path in handlers))
  const lines = unanswered.map(({ path }) => `${path}\n`).sort()
  const list = `unanswered/${name}.txt`
  if (lines.length || existsSync(`backend/${list}`)) await expect(lines.join('')).toMatchFileSnapshot(list)
})

it('has one endpoint and one handler for a path', () => {
  expect(repeated(declared.map(({ path }) => path))).toEqual([])
  expect(repeated(answers.map(({ path }) => parsePath(path).base))).toEqual([])
})
