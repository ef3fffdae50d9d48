import { parsePath } from '@/core/endpoint'
import type { Area } from './area'
import * as areas from './areas'
import type { Answer, SocketHandlers } from './context'
import type { Store } from './store'

const all: Area[] = Object.values(areas)

export const answers = all.flatMap(area => area.handlers ?? []).flat()

/** Everything that the back end answers, by its path without the fields. */
export const handlers: Record<string, Answer> = Object.fromEntries(
  answers.map(answer => [parsePath(answer.path).base, answer]),
)

/** The connections that it keeps open. */
export const sockets = Object.assign({}, ...all.map(area => area.sockets)) as SocketHandlers

export function catchUp(store: Store): void {
  for (const area of all) area.catchUp?.(store)
}
