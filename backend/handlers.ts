import { parsePath } from '../src/core/endpoint'
import type { Area } from './area'
import * as areas from './areas'
import type { Answer, Handlers, SocketHandlers } from './context'

const all: Area[] = Object.values(areas)
const asList = (table: Answer[] | Handlers): Answer[] =>
  Array.isArray(table) ? table : Object.entries(table).map(([path, handler]) => ({ path, handler }))

export const answers = all.flatMap(area => area.handlers ?? []).flatMap(asList)

/** Everything that the back end answers, by its path without the fields. */
export const handlers: Record<string, Answer> = Object.fromEntries(
  answers.map(answer => [parsePath(answer.path).base, answer]),
)

/** The connections that it keeps open. */
export const sockets = Object.assign({}, ...all.map(area => area.sockets)) as SocketHandlers
