import { computed, shallowRef, watch } from 'vue'
import type { HouseCriteria, HouseFigures } from '@/areas/houses/api/board'
import { okReply, type Envelope } from '@/core/request'

/** The counts over a list of houses. They stay whole while the list is narrowed by the status panel. */
export function useFigures(
  criteria: () => HouseCriteria | null,
  ask: (criteria: HouseCriteria) => Promise<Envelope<HouseFigures>>,
) {
  const figures = shallowRef<HouseFigures>()
  const wanted = computed(
    () =>
      criteria() &&
      JSON.stringify({ ...criteria(), status: '', isLocked: 0, isHasBook: 0, sort: undefined, order: undefined }),
  )
  let newest = 0

  async function count() {
    if (!wanted.value) return
    const mine = ++newest
    const reply = await okReply(ask(JSON.parse(wanted.value)))
    if (mine === newest && reply?.data) figures.value = reply.data
  }
  watch(wanted, count, { immediate: true })

  return { figures, count }
}
