import { computed, shallowRef } from 'vue'
import { addUserAppConfig, getUserAppConfig, updateUserAppConfig } from './api/app'
import {
  catalogue,
  openGroups,
  openMenu,
  tones,
  type CatalogueEntry,
  type CatalogueGroup,
  type CatalogueItem,
} from './catalogue'
import type { Mark } from '@/core/marks'
import { parsePath, type Route } from '@/core/navigation'
import { answerOf, isOk } from '@/core/request'
import { hasMark, session } from '@/core/session'
import { companyStorage } from '@/core/storage'
import { parseJsonSafe } from '@/core/text'

/** Pages of the home screen, and the menu of everything else; they can be moved but not taken off the bar. */
export type HomeTab = CatalogueItem & { fixed: true }
export type TabBarItem = (HomeTab | CatalogueEntry | CatalogueGroup) & { saved?: SavedItem }

/** As a bar is kept. Of the entries that this app knows only the ids count; any other shows as it was saved. */
interface SavedItem {
  id: string
  text?: string
  pageUrl?: string
  pagePath?: string
  mark?: Mark[]
  children?: SavedItem[]
}

const color = tones.daily
const homeTabs: readonly HomeTab[] = [
  { id: 'message', name: '消息', icon: 'message-square-text', color, fixed: true },
  { id: 'index', name: '工作台', icon: 'layout-dashboard', color, fixed: true },
  { id: 'user', name: '我的', icon: 'circle-user-round', color, fixed: true },
  { id: 'more', name: '更多', icon: 'layout-grid', color, fixed: true },
]

const known = new Map<string, TabBarItem>(
  [...homeTabs, ...catalogue, ...catalogue.flatMap(({ entries }) => entries)].map(item => [item.id, item]),
)
const arrangement = shallowRef<SavedItem[]>([])

function foreignEntry({ id, text = '', pageUrl, pagePath = '', mark = [] }: SavedItem): CatalogueEntry {
  const path = pageUrl ?? pagePath
  const place = parsePath(path) ?? { route: path as Route }
  return { id, name: text, icon: 'app-window', color: tones.office, marks: mark, ...place }
}

const foreignItem = (saved: SavedItem): TabBarItem => ({
  ...foreignEntry(saved),
  ...(saved.children?.length && { entries: saved.children.map(foreignEntry) }),
  saved,
})

/** What the user has put on the bar, as far as their rights still open it. */
export const tabBar = computed<TabBarItem[]>(() => {
  const groups = openGroups(marks => marks.length > 0 && hasMark(marks))
  const chosen = arrangement.value.map(saved => known.get(saved.id) ?? foreignItem(saved))
  const items = chosen.length ? chosen : homeTabs
  return items.flatMap((item): TabBarItem | TabBarItem[] => {
    if (!('entries' in item)) return 'marks' in item && !hasMark(item.marks) ? [] : item
    if (!item.saved) return groups.filter(({ id }) => id === item.id)
    const entries = item.entries.filter(({ marks }) => marks.length > 0 && hasMark(marks))
    return entries.length ? { ...item, entries } : []
  })
})

/** What "更多" offers: everything that isn't on the bar itself. */
export const moreMenu = computed(() => openMenu(hasMark).filter(({ id }) => !tabBar.value.some(item => item.id === id)))

/**
 * Shows the arrangement that this phone remembers, then the one that the user saved last, wherever that was. False when
 * nobody knows that one.
 */
export async function loadTabBar(): Promise<boolean> {
  arrangement.value = companyStorage.get<SavedItem[]>('tabBarList') ?? []
  const asked = session.number()
  const reply = await answerOf(getUserAppConfig())
  if (!reply || asked !== session.number()) return false
  if (!isOk(reply)) return true
  companyStorage.set('userTabBarId', reply.data?.id)
  const saved = parseJsonSafe<unknown>(reply.data?.bottomNavBar, undefined)
  if (!Array.isArray(saved)) take([])
  else if (saved.length) take(saved as SavedItem[])
  return true
}

function take(items: SavedItem[]): void {
  arrangement.value = items
  companyStorage.set('tabBarList', items)
}

/** False, and the user knows why, when it could not be saved. */
export async function saveTabBar(items: readonly TabBarItem[]): Promise<boolean> {
  const id = companyStorage.get<string>('userTabBarId')
  const before = arrangement.value
  const bar = items.map(item => before.find(saved => saved.id === item.id) ?? { id: item.id, text: item.name })
  const bottomNavBar = JSON.stringify(bar)
  const reply = await (id ? updateUserAppConfig({ id, bottomNavBar }) : addUserAppConfig({ bottomNavBar })).catch(
    () => undefined,
  )
  if (!isOk(reply)) return false
  take(bar)
  return true
}
