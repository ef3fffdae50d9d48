import type { Component } from 'vue'
import type { AddressArguments, Route } from './declarations'
import type { Place, Query } from './types'

type Loader = () => Promise<{ default: Component }>

const fileOf = (route: string) => `/src/${route}.vue`

// The build leaves only the names of these files here.
const files = new Set(Object.keys(import.meta.glob(['/src/pages/**/*.vue', '!/src/pages/**/components/**'])))

/** Home doesn't wait for the table of all the others. */
const loaders: Record<string, Loader> = import.meta.glob<{ default: Component }>('/src/pages/index/home.vue')

const areas = import.meta.glob<{ aliases?: Record<string, { route: string; query?: Query }> }>(
  '/src/areas/*/screens.ts',
  { eager: true },
)
const aliases = new Map(Object.values(areas).flatMap(area => Object.entries(area.aliases ?? {})))

/** Registers screens whose code is there already: the login, and those that tests make up. */
export function registerScreens(extra: Record<string, Component>): void {
  for (const [route, component] of Object.entries(extra)) {
    files.add(fileOf(route))
    loaders[fileOf(route)] = () => Promise.resolve({ default: component })
  }
}

function cleanRoute(route: string): string {
  return route.replace(/^\/+/, '').replace(/\/+$/, '')
}

function cleanQuery(query: Query = {}): Record<string, string> {
  const result: Record<string, string> = {}
  for (const [key, value] of Object.entries(query)) {
    if (value !== undefined && value !== null) result[key] = String(value)
  }
  return result
}

/** A place to be opened later, such as where a row or a message leads. */
export function placeAt<R extends Route>(route: R, ...[query]: AddressArguments<R>): Place {
  return { route, query: cleanQuery(query as Query | undefined) }
}

/** Follows aliases to the screen that serves the route; undefined when no screen does. */
export function resolvePlace(route: string, query: Query = {}): Place | undefined {
  const clean = cleanRoute(route)
  const alias = aliases.get(clean)
  if (alias) return resolvePlace(alias.route, { ...alias.query, ...query })
  return files.has(fileOf(clean)) ? { route: clean as Route, query: cleanQuery(query) } : undefined
}

/** Whether a screen serves the route. */
export function isRoute(route: Route): boolean {
  return resolvePlace(route) !== undefined
}

const loadTable = () => import('./screenFiles')

export async function loadScreen(route: Route): Promise<Component> {
  const load = loaders[fileOf(route)] ?? (await loadTable()).screenFiles[fileOf(route)]
  if (!load) throw new Error(`No screen at ${route}`)
  return (await load()).default
}

/** What the screen on top needs for itself comes first. */
const HEAD_START = 1000

/** Fetches the code of screens that are likely next, so that the tap doesn't wait for it. A failure is that tap's to tell. */
export function prepareScreens(routes: () => readonly Route[]): void {
  setTimeout(async () => {
    for (const route of routes()) {
      const place = resolvePlace(route)
      if (place) await loadScreen(place.route).catch(() => undefined)
    }
  }, HEAD_START)
}

/** Reads "/pages/area/screen?a=1&b=2" as it arrives from the back end, a push message or a QR code. */
export function parsePath(path: string): Place | undefined {
  const [route = '', search = ''] = path.split('#')[0]!.split(/\?(.*)/s)
  const query: Record<string, string> = {}
  for (const [key, value] of new URLSearchParams(search)) query[key] = value
  return resolvePlace(route, query)
}

export function formatPath({ route, query }: Place): string {
  const search = new URLSearchParams(query).toString()
  return `/${route}${search ? `?${search}` : ''}`
}
