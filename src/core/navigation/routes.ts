import type { Component } from 'vue'
import { aliases } from './aliases'
import type { Place, Query } from './types'

type Loader = () => Promise<{ default: Component }>

const files = import.meta.glob<{ default: Component }>(['/src/pages/**/*.vue', '!/src/pages/**/components/**'])
const screens = new Map<string, Loader>(
  Object.entries(files).map(([file, load]) => [file.slice('/src/'.length, -'.vue'.length), load]),
)

/** Registers screens that have no file of their own; the tests use it. */
export function registerScreens(extra: Record<string, Component>): void {
  for (const [route, component] of Object.entries(extra))
    screens.set(route, () => Promise.resolve({ default: component }))
}

function cleanRoute(route: string): string {
  return route.replace(/^\/+/, '').replace(/\/+$/, '')
}

export function cleanQuery(query: Query = {}): Record<string, string> {
  const result: Record<string, string> = {}
  for (const [key, value] of Object.entries(query)) {
    if (value !== undefined && value !== null) result[key] = String(value)
  }
  return result
}

/** Follows aliases to the screen that serves the route; undefined when no screen does. */
export function resolvePlace(route: string, query: Query = {}): Place | undefined {
  const clean = cleanRoute(route)
  const alias = aliases[clean]
  if (alias) return resolvePlace(alias.route, { ...alias.query, ...query })
  return screens.has(clean) ? { route: clean, query: cleanQuery(query) } : undefined
}

export function isRoute(route: string): boolean {
  return resolvePlace(route) !== undefined
}

export function loadScreen(route: string): Promise<Component> {
  const load = screens.get(route)
  if (!load) return Promise.reject(new Error(`No screen at ${route}`))
  return load().then(module => module.default)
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
