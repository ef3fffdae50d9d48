import { onMounted, ref, type ShallowRef } from 'vue'
import { useScreen } from '@/core/navigation'

type Box = Readonly<ShallowRef<HTMLElement | null>>

/** How long a jump may take; meanwhile the floors that fly past don't count. */
const JUMP = 800
/** A floor counts from a little before it reaches the head. */
const EARLY = 10

/**
 * Follows the user along the floors of a building: `[data-floor]` inside `card`, under the
 * sticky `head`. Titles marked `data-unit` name the unit once they are out of sight. Of the board's first building the first
 * floor counts from the beginning.
 */
export function useFloors(card: Box, head: Box, isFirst: () => boolean) {
  const active = ref('')
  const unit = ref('')
  let jumpEnds = 0

  const all = (selector: string) => [...(card.value?.querySelectorAll<HTMLElement>(selector) ?? [])]

  function follow() {
    if (!card.value || !head.value) return
    const line = head.value.getBoundingClientRect().bottom
    const { top, bottom } = card.value.getBoundingClientRect()
    const isPassing = head.value.getBoundingClientRect().top > top
    const isStuck = isPassing && bottom > line
    const passed = (selector: string, edge: 'top' | 'bottom', reach: number) =>
      isStuck ? all(selector).findLast(part => part.getBoundingClientRect()[edge] <= reach)?.dataset : undefined
    unit.value = passed('[data-unit]', 'bottom', line)?.unit ?? ''
    if (Date.now() < jumpEnds) return
    const floor =
      isFirst() && !isPassing ? all('[data-floor]')[0]?.dataset : passed('[data-floor]', 'top', line + EARLY)
    active.value = floor?.floor ?? ''
  }
  useScreen().onScroll(follow)
  onMounted(follow)

  function jump(floor: string) {
    jumpEnds = Date.now() + JUMP
    active.value = floor
    all('[data-floor]')
      .find(({ dataset }) => dataset.floor === floor)
      ?.scrollIntoView({ behavior: 'smooth' })
  }

  return { active, unit, jump }
}
