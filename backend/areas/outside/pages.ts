import { randomUUID } from 'node:crypto'
import type { Fen } from '@/core/money'
import { fail } from '../../context'
import type { Store } from '../../store'

// Tenants, owners and payment providers act on pages that the real platform serves elsewhere.
// Here each is a plain page that an area describes, and that changes the records through the area's actions.

export interface OutsideAction {
  label: string
  /** It refuses or gives up, so it stands last and needs none of the fields. */
  declines?: boolean
  /** Changes the records and answers what the person is told; refuses with `fail`. */
  run: (typed: Record<string, string>) => string
}

/** What the person sees. It is worked out anew for every visit and every action. */
export interface OutsideView {
  title: string
  amount?: Fen
  facts?: readonly (readonly [label: string, text: string])[]
  paragraphs?: readonly string[]
  fields?: readonly { name: string; label: string; required?: boolean; isSecret?: boolean }[]
  actions?: Record<string, OutsideAction>
  /** Why nothing can be done here any more. With it, no action is offered or taken. */
  closed?: string
  /** The link serves again after an action, as a collection code does. */
  isReusable?: boolean
}

export interface OutsideLink {
  /** The secret that the address ends in. */
  id: string
  page: string
  params: object
  expires: number
  /** What came of it, once it has been used. */
  outcome?: string
}

type Describe<Params> = (store: Store, params: Params) => OutsideView

const pages = new Map<string, Describe<never>>()

export const subjectOf = ({ page, params }: Pick<OutsideLink, 'page' | 'params'>) => `${page} ${JSON.stringify(params)}`

function register(name: string, describe: Describe<never>): void {
  if (pages.has(name)) throw new Error(`There are two outside pages named ${name}`)
  pages.set(name, describe)
}

/** A page that is reached by a secret link. `params` are plain data, usually a record's id. */
export function outsidePage<Params extends object>(page: string, describe: Describe<Params>) {
  register(page, describe)
  const linksOf = (store: Store, params: Params) => store.outsideLinks.by('subject', subjectOf({ page, params }))
  const openLink = (store: Store, params: Params) =>
    linksOf(store, params).find(({ expires, outcome }) => !outcome && expires > store.now())

  return {
    /** The address to send or show as a code. It stays the same until it is used, revoked or `lasts` milliseconds old. */
    link(store: Store, params: Params, lasts = Infinity): string {
      const { id } =
        openLink(store, params) ??
        store.outsideLinks.add({ id: randomUUID(), page, params, expires: store.now() + lasts })
      return `${store.origin}/gateway/isc/outside/page/${id}`
    },
    isOpen: (store: Store, params: Params): boolean => openLink(store, params) !== undefined,
    revoke(store: Store, params: Params): void {
      for (const link of [...linksOf(store, params)]) store.outsideLinks.remove(link)
    },
  }
}

/** A page of the platform's web site, whose address the app builds by itself: "/pages/…", with a query. */
export function sitePage<Query extends object>(path: `/pages/${string}`, describe: Describe<Partial<Query>>): void {
  register(path, describe)
}

/** A visit comes with a link's secret, or with the address within the web site. */
export interface Visit {
  key?: string
  at?: string
  /** What stood on the page when a button was pressed, so that nobody pays more than they have seen. */
  shown?: string
}

export const shownOn = ({ title, amount }: OutsideView): string => [title, amount].join(' ')

const LAPSED = '链接已失效，请联系管家重新发送'

function readSiteAddress(at: string): { path: string; query: Record<string, string> } {
  const [path = '', search = ''] = at.split(/\?(.*)/s)
  const query = Object.fromEntries(new URLSearchParams(search))
  // This page hands over to the tenants' mini program; the query inside its query is joined by "$".
  const isTransfer = path === '/pages/transfer/jumpcmas' && query.path
  return isTransfer ? readSiteAddress(`/${query.path}?${(query.query ?? '').replaceAll('$', '&')}`) : { path, query }
}

export function viewOf(store: Store, { key, at }: Visit): OutsideView {
  if (at !== undefined) {
    const { path, query } = readSiteAddress(at)
    const describe = path.startsWith('/pages/') ? pages.get(path) : undefined
    return (describe ?? fail('页面不存在', 404))(store, query as never)
  }
  const link = store.outsideLinks.get(key) ?? fail(LAPSED, 404)
  if (!link.outcome && link.expires <= store.now()) fail(LAPSED, 404)
  const view = pages.get(link.page)!(store, link.params as never)
  return { ...view, closed: link.outcome ?? view.closed }
}

export function act(store: Store, visit: Visit, name: string, sent: Record<string, unknown>): string {
  const view = viewOf(store, visit)
  const { closed, actions = {}, fields = [], isReusable } = view
  if (closed) fail(closed)
  const action = Object.hasOwn(actions, name) ? actions[name]! : fail('不支持该操作')
  if (!action.declines && visit.shown !== undefined && visit.shown !== shownOn(view))
    fail('金额或内容已变化，请刷新页面后核对')
  const typed = Object.fromEntries(fields.map(field => [field.name, String(sent[field.name] ?? '').trim()]))
  const missing = fields.find(field => field.required && !typed[field.name])
  if (missing && !action.declines) fail(`请输入${missing.label}`)
  const outcome = action.run(typed)
  const link = store.outsideLinks.get(visit.key)
  if (link && !isReusable) link.outcome = outcome
  return outcome
}
