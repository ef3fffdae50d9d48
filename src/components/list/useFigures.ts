import { computed, shallowRef, watch } from 'vue'
import { okReply, type Envelope } from '@/core/request'

/**
 * The counts over a list; they wait while there are no criteria. They stay whole while the list is narrowed by what
 * they count: `unnarrowed` gives those criteria their empty values.
 */
export function useFigures<Query extends object, Figures>(
  criteria: () => Query | null | undefined,
  ask: (criteria: Query) => Promise<Envelope<Figures>>,
  unnarrowed: Partial<NoInfer<Query>> = {},
) {
  const figures = shallowRef<Figures>()
  const whole = { ...unnarrowed, sort: undefined, order: undefined }
  const wanted = computed(() => criteria() && JSON.stringify({ ...criteria(), ...whole }))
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
