import { computed } from 'vue'
import type { ContractFee } from '../api'
import { withChanges, type Change, type OpenChange } from '@/core/changes'
import { feeLikeness } from '../rules/fees'

type Changes = readonly Change<ContractFee>[]

/** The fees that are proposed for a contract, with what people did to them: `keep` puts that into the form. */
export function useFeeList(propose: () => ContractFee[], changes: () => Changes, keep: (changes: Changes) => void) {
  const proposed = computed(propose)
  const list = computed(() => withChanges(proposed.value, changes(), feeLikeness))
  return {
    lines: () => list.value.rows.map(({ line }) => line),
    open: computed(() => list.value.open),
    edit: (lines: readonly ContractFee[]) => keep(list.value.edit(lines)),
    decide: (open: OpenChange<ContractFee>, holds: boolean) => keep(list.value.decide(open, holds)),
  }
}
