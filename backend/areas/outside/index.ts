import type { Area } from '../../area'
import { answerLink, Refusal } from '../../context'
import type { Store } from '../../store'
import { Table } from '../../table'
import { drawView } from './html'
import { act, subjectOf, viewOf, type OutsideLink, type Visit } from './pages'

declare module '../../store' {
  interface Records {
    outsideLinks: Table<OutsideLink, 'subject'>
  }
}

function show(store: Store, visit: Visit) {
  try {
    return drawView(viewOf(store, visit), visit)
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return drawView({ title: '无法打开', closed: error.message }, visit, 404)
  }
}

const pageHandlers = [
  answerLink('/isc/outside/page/:key', ({ key }: Visit, { store }) => show(store, { key }), { isChange: false }),
  answerLink('/isc/outside/site', ({ at = '' }: Visit, { store }) => show(store, { at }), { isChange: false }),
  answerLink(
    '/isc/outside/act',
    ({ action, typed = {}, ...visit }: Visit & { action: string; typed?: Record<string, unknown> }, { store }) =>
      act(store, visit, action, typed),
  ),
]

export const outside: Area = {
  records: () => ({ outsideLinks: new Table<OutsideLink, 'subject'>({ subject: subjectOf }) }),
  handlers: [pageHandlers],
}
