// @vitest-environment node
import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { expect, it } from 'vitest'
import { parsePath } from '../src/core/endpoint'
import { findByPath } from './context'
import { answers, handlers } from './handlers'

const sources = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter(file =>
  /(\/api(\/\w+)?|\/checks)\.ts$/.test(file),
)
const areaOf = (file: string) => /^areas\/(\w+)/.exec(file)?.[1] ?? 'core'
const pathsIn = (file: string) =>
  [...readFileSync(`src/${file}`, 'utf8').matchAll(/['`](\/[a-z]\w*\/[^'`?$:]+)/g)].map(match => match[1]!)

// "npx vitest run backend/coverage.test.ts -u" brings the lists up to date.
it.each([...new Set(sources.map(areaOf))])('answers what %s asks, but for its list in "unanswered"', async area => {
  const paths = new Set(sources.filter(file => areaOf(file) === area).flatMap(pathsIn))
  const unanswered = [...paths].filter(path => !findByPath(handlers, path)).sort()
  const list = `unanswered/${area}.txt`
  if (unanswered.length || existsSync(`backend/${list}`))
    await expect(unanswered.map(path => `${path}\n`).join('')).toMatchFileSnapshot(list)
})

it('answers each path once', () => {
  const paths = answers.map(({ path }) => parsePath(path).base)
  expect(paths.filter((path, index) => paths.indexOf(path) !== index)).toEqual([])
})
