import { computed, shallowRef } from 'vue'
import { addUserAppConfig, getUserAppConfig, updateUserAppConfig } from './api/app'
import { inBackground } from '@/core/background'
import {
  catalogue,
  openGroups,
  openMenu,
  tones,
  type CatalogueEntry,
  type CatalogueGroup,
  type CatalogueItem,
} from './catalogue'
import { isOk } from '@/core/request'
import { hasMark } from '@/core/session'
import { storage } from '@/core/storage'
import { parseJsonSafe } from '@/core/text'

/** Pages of the home screen, and the menu of everything else; they can be moved but not taken off the bar. */
export type HomeTab = CatalogueItem & { fixed: true }
export type TabBarItem = HomeTab | CatalogueEntry | CatalogueGroup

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
const arrangement = shallowRef<string[]>([])

/** What the user has put on the bar, as far as their rights still open it. */
export const tabBar = computed<TabBarItem[]>(() => {
  const groups = openGroups(marks => marks.length > 0 && hasMark(marks))
  const chosen = arrangement.value.flatMap(id => known.get(id) ?? [])
  const items = chosen.length ? chosen : homeTabs
  return items.flatMap((item): TabBarItem[] => {
    if ('entries' in item) return groups.filter(({ id }) => id === item.id)
    return 'marks' in item && !hasMark(item.marks) ? [] : [item]
  })
})

/** What "更多" offers: everything that isn't on the bar itself. */
export const moreMenu = computed(() => openMenu(hasMark).filter(({ id }) => !tabBar.value.some(item => item.id === id)))

/** A bar is kept as the list of its entries, of which only the ids count. */
const readIds = (text: string | undefined) => parseJsonSafe<{ id: string }[]>(text, []).map(({ id }) => id)

/** Shows the arrangement that this phone remembers, then the one that the user saved last, wherever that was. */
export async function loadTabBar(): Promise<void> {
  arrangement.value = storage.get<string[]>('tabBarList') ?? []
  const reply = await inBackground(getUserAppConfig())
  if (!reply) return
  storage.set('userTabBarId', reply.data?.id)
  take(readIds(reply.data?.bottomNavBar))
}

function take(ids: string[]): void {
  arrangement.value = ids
  storage.set('tabBarList', ids)
}

/** False, and the user knows why, when it could not be saved. */
export async function saveTabBar(items: readonly TabBarItem[]): Promise<boolean> {
  const id = storage.get<string>('userTabBarId')
  const bottomNavBar = JSON.stringify(items.map(item => ({ id: item.id, text: item.name })))
  const reply = await (id ? updateUserAppConfig({ id, bottomNavBar }) : addUserAppConfig({ bottomNavBar })).catch(
    () => undefined,
  )
  if (!isOk(reply)) return false
  take(items.map(item => item.id))
  return true
}
