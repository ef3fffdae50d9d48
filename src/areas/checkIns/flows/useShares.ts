import { shallowRef, watch } from 'vue'
import { getContractFeeBearPercent } from '@/areas/fees/api'
import type { useLatest } from '@/components/form/useLatest'
import { feeSubjectTag } from '@/core/dictionaries'
import { okReply } from '@/core/request'

/** In place of a subject's id. */
export const RENT = feeSubjectTag.rent

export type Asker = Pick<ReturnType<typeof useLatest<'shares'>>, 'run'>

/** How much of a fee the occupant pays, as the contract has it; undefined until that is known. */
export function useShares(latest: Asker, contractId: () => string, subjects: () => string[]) {
  const known = shallowRef(new Map<string, number>())
  const keyOf = (subject: string) => `${contractId()}/${subject}`
  const shareOf = (subject = '') => known.value.get(keyOf(subject))

  async function ask(subject: string): Promise<[string, number][]> {
    const key = keyOf(subject)
    const named = subject === RENT ? { feeSubjectTag: subject } : { feeSubjectId: subject }
    const share = (await okReply(getContractFeeBearPercent({ contractId: contractId(), ...named })))?.data
    return share === undefined ? [] : [[key, share]]
  }
  const lacking = () => (contractId() ? subjects().filter(subject => shareOf(subject) === undefined) : [])
  watch(
    () => lacking().map(keyOf).join(),
    missing =>
      missing &&
      latest.run('shares', Promise.all(lacking().map(ask)), found => {
        known.value = new Map([...known.value, ...found.flat()])
      }),
    // At once: a save waits for what is under way.
    { flush: 'sync' },
  )
  return shareOf
}
