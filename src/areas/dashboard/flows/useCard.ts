import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useLatest } from '@/components/form/useLatest'
import type { Picked } from '@/components/pickers/types'
import { inBackground } from '@/core/background'
import { getNowDay } from '@/core/date'
import { toast } from '@/core/feedback'
import { openPlace } from '@/core/navigation'
import { getCardData, type CardData } from '../api'
import { Basis, CUSTOM_RANGE } from '../codes'
import { openingType, selectedEntry, type CardOption, type DashboardCard, type Skip } from '../rules/card'
import { placeOfSkip, type DayRange } from '../rules/links'

/** What the user has switched a card to. */
interface Choice {
  type?: number
  range?: DayRange
  basis: Basis
}

/** One card's figures. What it shows as chosen is always what they belong to, or what is on its way. */
export function useCard(config: () => DashboardCard, department: () => Picked | undefined) {
  const data = shallowRef<CardData>()
  const answered = shallowRef<Choice>({ basis: Basis.book })
  const wanted = shallowRef<Choice>()
  const hasFailed = ref(false)
  const choice = computed(() => wanted.value ?? answered.value)
  const button = computed(() => selectedEntry(config().btnList, choice.value.type))
  const latest = useLatest<'data'>()

  const deptId = () => department()?.id ?? ''
  // Another department's figures must not stand under this one's name.
  watch(deptId, () => (data.value = undefined))

  function ask(asked: Choice, silent: boolean) {
    const { type = openingType(config().btnList), range, basis } = asked
    const query = {
      deptId: deptId(),
      mark: config().code,
      type,
      ...(type === CUSTOM_RANGE && range),
      ...(config().notTips && { ext: { filterField: basis } }),
    }
    return latest.run('data', inBackground(getCardData(query, { silent })), reply => {
      wanted.value = undefined
      if (query.deptId !== deptId()) return
      // The user has heard why a switch failed, and the former figures are still true.
      hasFailed.value = !reply && (silent || !data.value)
      if (!reply) return
      const fresh = reply.data ?? {}
      // Most often nothing has changed, and no chart needs drawing again.
      if (JSON.stringify(fresh) !== JSON.stringify(data.value)) data.value = fresh
      answered.value = { ...asked, type: fresh.type ?? type }
    })
  }

  function follow(skip: Skip) {
    void openPlace(
      placeOfSkip(skip, {
        type: config().type,
        button: button.value,
        range: choice.value.range,
        today: getNowDay(),
        department: department(),
      }),
    )
  }

  return reactive({
    config: computed(config),
    data,
    hasFailed,
    loading: computed(() => !data.value || !!wanted.value),
    choice,
    button,
    /** Anew, with the present figures left standing meanwhile. */
    load: () => ask(choice.value, true),
    choose(change: Partial<Choice>) {
      wanted.value = { ...choice.value, ...change }
      return ask(wanted.value, false)
    },
    follow,
    openTitle() {
      const { titleParams = config().option?.[0]?.skip } = config()
      if (titleParams) follow(titleParams)
      else toast('敬请期待')
    },
    openCell({ skip, remainingSkip }: CardOption) {
      const leadsTo = (choice.value.basis === Basis.remaining && remainingSkip) || skip
      if (leadsTo) follow(leadsTo)
    },
  })
}

export type Card = ReturnType<typeof useCard>
