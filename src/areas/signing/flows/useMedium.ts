import { computed, shallowRef, watch } from 'vue'
import { askUntilCome } from '@/components/form/askUntilCome'
import type { Latest } from '@/components/form/useLatest'
import { toast } from '@/core/feedback'
import { listEContractTemplates, type Template, type TemplateQuery } from '../api'
import {
  Medium,
  settleMedium,
  unofferedIn,
  type KeptMedium,
  type MediumChoice,
  type MediumSettings,
} from '../rules/medium'

interface MediumSources {
  /** Undefined until the form knows its department. */
  query: () => TemplateQuery | undefined
  settings: () => MediumSettings
  /** How the contract was signed that the form began with, and what of that stays. */
  start: () => MediumChoice
  keeps?: KeptMedium
  /** The signed document stays, and so does all of this. */
  isLocked?: boolean
  latest: Latest
  form: () => MediumChoice
  /** What people chose of it. */
  chosen: Partial<MediumChoice>
}

/** Whether a contract is signed on paper or from a template, and from which, as the department proposes it. */
export function useMedium({ query, settings, start, keeps, isLocked, latest, form, chosen }: MediumSources) {
  const found = shallowRef<Template[]>()
  /** Undefined until they have come. */
  const templates = computed(() => {
    const configured = settings().contractMedium_02.templateList
    return configured?.length && !isLocked ? configured : found.value
  })
  const proposed = computed(() =>
    isLocked || !found.value ? start() : settleMedium(start(), settings(), templates.value!, keeps),
  )

  const asked = () => JSON.stringify(query())
  const haveCome = askUntilCome(
    options => {
      const wanted = query()
      // Of a signed document only the template's name is wanted, which another department may not know.
      return wanted && !(isLocked && found.value) ? listEContractTemplates(wanted, options) : undefined
    },
    reply => {
      if (reply?.data) found.value = reply.data
      else toast('获取电子合同模板失败')
    },
    { on: [asked], flush: 'sync' },
  )
  watch(asked, () => void latest.run('templates', haveCome(), () => {}), { immediate: true, flush: 'sync' })
  const unoffered = computed((): readonly string[] =>
    isLocked || !found.value ? [] : unofferedIn(chosen, settings(), templates.value!),
  )

  /** What follows from the medium and the template, whoever chose them. */
  const beside = computed(() => {
    const { contractMedium, templateId } = form()
    const { contractMedium: usual, certPlatform, sendFlg = 0 } = proposed.value
    const own = found.value && templates.value?.find(({ id }) => id === templateId)
    const isTold = contractMedium === Medium.paper && settings().contractMedium_01.sendFlag
    return {
      certPlatform: own ? own.certPlatform : certPlatform,
      sendFlg: contractMedium === usual ? sendFlg : Number(Boolean(isTold)),
    }
  })
  return {
    templates,
    proposed,
    beside,
    /** What was chosen in another department doesn't hold where it isn't offered. It is there again where it is. */
    isUnoffered: (field: string) => unoffered.value.includes(field),
  }
}
