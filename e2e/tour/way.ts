import type { Route } from '@/core/navigation'
import type { App } from '../app'

/** A route without the "pages/" that all of them begin with. */
export type Stop<R = Route> = R extends `pages/${infer Rest}` ? Rest : never

/**
 * An address from `at` is opened; "label=text" types into the field with that label or placeholder. Anything else
 * is tapped: a selector (it begins with "." or "["), or what has this text or this name.
 */
export type Step = string | ((app: App) => unknown)
export type Walk = readonly Step[]

export type Query = Record<string, string | number>

/** How screens are reached: by a query, or by a walk where they take more than an address can carry. */
export type Ways = Partial<Record<Stop, Query | Walk>>

export function at(stop: Stop, query: Query = {}): string {
  const search = new URLSearchParams(Object.entries(query).map(([key, value]) => [key, String(value)]))
  return `pages/${stop}?${search}`
}

/** A tile of the workbench. */
export const from = (tile: string): Step[] => [at('index/home'), '全部应用', tile]
