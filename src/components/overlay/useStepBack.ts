import { onScopeDispose, watch, type Ref } from 'vue'
import { addBackHandler, useScreenContext } from '@/core/navigation'

/** While `show` is true, a step back only sets it to false; not even that while `isBusy` answers true. */
export function useStepBack(show: Ref<boolean>, isBusy: () => boolean = () => false): void {
  const screen = useScreenContext()
  let forget: (() => void) | undefined

  function stepBack() {
    if (!isBusy()) show.value = false
    return true
  }

  watch(
    show,
    open => {
      forget?.()
      forget = open ? addBackHandler(stepBack, screen?.entry.id) : undefined
    },
    { immediate: true },
  )
  onScopeDispose(() => forget?.())
}
