import { computed } from 'vue'
import type { ContractFee } from '@/areas/billPlan/api'
import { changesBetween, undecided, withChanges, type Change, type OpenChange } from '@/core/changes'
import { feeLikeness } from '../../rules/fees'

type Changes = readonly Change<ContractFee>[]

/** The fees that are proposed for a contract, with what people did to them: `keep` puts that into the form. */
export function useFeeList(propose: () => ContractFee[], changes: () => Changes, keep: (changes: Changes) => void) {
  const proposed = computed(propose)
  const list = computed(() => {
    // What was added by hand has its own terms, whatever is proposed for that subject by now.
    const added = changes().flatMap(({ on, to }) => (!on && to ? to : []))
    const others = proposed.value.filter(line => !added.some(own => feeLikeness.isKin(line, own)))
    return withChanges(others, changes(), feeLikeness)
  })
  return {
    lines: () => list.value.rows.map(({ line }) => line),
    open: computed(() => list.value.open),
    edit(lines: readonly ContractFee[]) {
      const made = changesBetween(proposed.value, lines, feeLikeness)
      keep([...made, ...undecided(list.value.open, made)])
    },
    decide: (open: OpenChange<ContractFee>, holds: boolean) => keep(list.value.decide(open, holds)),
  }
}
