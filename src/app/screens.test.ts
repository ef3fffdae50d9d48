// @vitest-environment node
import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { expect, it } from 'vitest'
import { resolvePlace } from '@/core/navigation/routes'

/**
 * A folder without `screens.ts` is passed over and adds no routes.
 */
const areas = readdirSync('src/areas').filter(area => existsSync(`src/areas/${area}/screens.ts`))

/** The routes that an area declares, its aliases among them. */
const routesOf = (area: string) => [
  ...new Set(
    [...readFileSync(`src/areas/${area}/screens.ts`, 'utf8').matchAll(/^ *'(pages\/[^']+)':/gm)].map(
      match => match[1]!,
    ),
  ),
]

it('has a screen for every declared route', () => {
  expect(areas.flatMap(routesOf).filter(route => !resolvePlace(route))).toEqual([])
})

// `checkin/quit.vue` counts as `pages/checkin/quit`; files below a `components/` folder are not
// screens.
it('declares every screen, and each in one area', () => {
  const declared = areas.flatMap(routesOf)
  const built = readdirSync('src/pages', { recursive: true, encoding: 'utf8' })
    .filter(file => file.endsWith('.vue') && !file.includes('components/'))
    .map(file => `pages/${file.slice(0, -'.vue'.length)}`)
  expect(built.filter(route => !declared.includes(route))).toEqual([])
  // `routesOf` drops repeats within an area, so a repeat here means two areas: of `a, b, a` the
  // second `a` is reported, as `indexOf` finds the first.
  expect(declared.filter((route, index) => declared.indexOf(route) !== index)).toEqual([])
})
