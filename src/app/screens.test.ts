// @vitest-environment node
import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { expect, it } from 'vitest'
import { resolvePlace } from '@/core/navigation/routes'

const areas = readdirSync('src/areas').filter(area => existsSync(`src/areas/${area}/screens.ts`))
const read = (file: string) => (existsSync(file) ? readFileSync(file, 'utf8') : '')

/** The routes that an area declares, its aliases among them. */
const routesOf = (area: string) => [
  ...new Set([...read(`src/areas/${area}/screens.ts`).matchAll(/^ *'(pages\/[^']+)':/gm)].map(match => match[1]!)),
]

it.each(areas)('%s has a file for each of its screens, but for a list that only gets shorter', async area => {
  const list = `src/areas/${area}/unbuilt.txt`
  const unbuilt = routesOf(area).filter(route => !resolvePlace(route))
  const known = read(list).split('\n')
  expect(
    unbuilt.filter(route => !known.includes(route)),
    `These routes need a file in src/pages, or a line in ${list}`,
  ).toEqual([])
  // Run with "-u" to take off what is built by now.
  if (existsSync(list)) await expect(unbuilt.sort().join('\n') + '\n').toMatchFileSnapshot(`../../${list}`)
})

it('declares every screen, and each in one area', () => {
  const declared = areas.flatMap(routesOf)
  const built = readdirSync('src/pages', { recursive: true, encoding: 'utf8' })
    .filter(file => file.endsWith('.vue') && !file.includes('components/'))
    .map(file => `pages/${file.slice(0, -'.vue'.length)}`)
  expect(built.filter(route => !declared.includes(route))).toEqual([])
  expect(declared.filter((route, index) => declared.indexOf(route) !== index)).toEqual([])
})
