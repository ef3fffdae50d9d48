import { inject, onScopeDispose, provide, type InjectionKey } from 'vue'
import { useScreen } from '@/core/navigation'

type Reload = () => unknown
const key: InjectionKey<Set<Reload>> = Symbol('lists of a record')

/**
 * For the detail of a record: reloads the lists inside it, after something was done with the record. Pulling the page down
 * does so too.
 */
export function provideRefresh(): () => void {
  const lists = new Set<Reload>()
  provide(key, lists)
  const refresh = () => {
    for (const reload of lists) void reload()
  }
  useScreen().onPullDown(refresh)
  return refresh
}

/** For a list inside a detail: it is up to date again whenever the user comes back to it or pulls the page down. */
export function useRefresh(reload: Reload): void {
  const lists = inject(key, undefined)
  const { onShow, onPullDown } = useScreen()
  if (!lists) onPullDown(async () => void (await reload()))
  lists?.add(reload)
  onScopeDispose(() => lists?.delete(reload))
  onShow(first => {
    if (!first) void reload()
  })
}
