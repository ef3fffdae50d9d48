/*
 * Works out for whom a bill is advanced. The contracts are looked up only while the advance is on
 * and the target has a house; the one in force today is proposed, and a choice made by hand goes
 * before it.
 */
import { computed, reactive } from 'vue'
import type { BillParty } from '@/areas/bills/codes'
import type { Terms } from '@/areas/bills/rules/adding'
import type { BillTarget } from '@/areas/bills/rules/targets'
import { useLookup } from '@/components/form/useLookup'
import { open } from '@/core/navigation'
import { askContracts, chooseContract, presentOf, searchOf } from './targets'

export interface AdvanceChoices {
  isOn: boolean
  bizType: BillParty
  /** Whom people chose, by house and party. */
  targets: Record<string, BillTarget>
  terms: Terms
}

export type Advance = ReturnType<typeof useAdvance>

/** For whom the company advances a bill: who has a contract for its house now, until somebody chooses another. */
export function useAdvance(chosen: AdvanceChoices, house: () => BillTarget | undefined) {
  // The party is part of the key, so switching from tenant to owner and back finds each choice
  // again.
  const key = computed(() => `${house()?.houseId ?? ''}/${chosen.bizType}`)
  const found = useLookup(
    () => (chosen.isOn && house()?.houseId ? key.value : ''),
    (isAsked, options) => (isAsked ? askContracts(house()!, chosen.bizType, options) : undefined),
  )
  const contracts = computed(() => found.value?.data)
  const target = computed(() => chosen.targets[key.value] ?? presentOf(contracts.value))

  async function choose() {
    // Read before the wait, as the house or party may change meanwhile and the choice belongs to
    // the place it was made for.
    const [{ bizType }, place, present] = [chosen, key.value, house()]
    const picked = await (present?.houseId
      ? chooseContract(present, bizType, { takesAll: true })
      : open('pages/bill/advancePaymentSearch', { bizType: searchOf(bizType) }, { keyword: target.value?.name }))
    if (picked) chosen.targets[place] = picked
  }

  return reactive({ form: chosen, target, hasNone: computed(() => contracts.value?.length === 0), choose })
}
