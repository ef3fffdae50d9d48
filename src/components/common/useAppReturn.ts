import { onScopeDispose } from 'vue'
import { useScreenContext } from '@/core/navigation'

/** Runs whenever the user comes back to this screen from another app. */
export function useAppReturn(handler: () => unknown): void {
  const active = useScreenContext()?.active
  const look = () => document.visibilityState === 'visible' && active?.value !== false && handler()
  document.addEventListener('visibilitychange', look)
  onScopeDispose(() => document.removeEventListener('visibilitychange', look))
}
