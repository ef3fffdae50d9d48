// @vitest-environment node
import { readFileSync, readdirSync } from 'node:fs'
import { expect, it } from 'vitest'
import { findByPath } from './context'
import { areas, handlers } from './handlers'

const list = 'backend/unanswered.txt'

function pathsOfTheApp(): string[] {
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter(file =>
    /(\/api(\/\w+)?|\/checks)\.ts$/.test(file),
  )
  const paths = sources.flatMap(file =>
    [...readFileSync(`src/${file}`, 'utf8').matchAll(/['`](\/[a-z]\w*\/[^'`?$]+)/g)].map(match => match[1]!),
  )
  return [...new Set(paths)].sort()
}

it('answers what the app asks, but for a list that only gets shorter', async () => {
  const unanswered = pathsOfTheApp().filter(path => !findByPath(handlers, path))
  const known = readFileSync(list, 'utf8').split('\n')
  expect(
    unanswered.filter(path => !known.includes(path)),
    'These paths need a handler in backend/areas',
  ).toEqual([])
  // Run with "-u" to take off what is answered by now.
  await expect(`${unanswered.join('\n')}\n`).toMatchFileSnapshot(`../${list}`)
})

it('answers each path in one area', () => {
  const paths = areas.flatMap(Object.keys)
  expect(paths.filter((path, index) => paths.indexOf(path) !== index)).toEqual([])
})
