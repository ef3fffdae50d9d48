import { shallowRef, watch } from 'vue'
import { getContractFeeBearPercent } from '@/areas/fees/api'
import type { useLatest } from '@/components/form/useLatest'
import { feeSubjectTag } from '@/core/dictionaries'
import { isOk } from '@/core/request'

/** In place of a subject's id. */
export const RENT = feeSubjectTag.rent

export type Asker = Pick<ReturnType<typeof useLatest<'shares'>>, 'run' | 'settled'>

/** How much of a fee the occupant pays, as the contract has it; undefined until that is known. */
export function useShares(latest: Asker, contractId: () => string, subjects: () => string[]) {
  /** What was refused is undefined; what got no reply is missing. */
  const answers = shallowRef(new Map<string, number | undefined>())
  const keyOf = (subject: string) => `${contractId()}/${subject}`

  async function ask(subject: string): Promise<[string, number | undefined][]> {
    const key = keyOf(subject)
    const named = subject === RENT ? { feeSubjectTag: subject } : { feeSubjectId: subject }
    const query = { contractId: contractId(), ...named }
    const reply = await getContractFeeBearPercent(query, { silent: true }).catch(() => undefined)
    return reply ? [[key, isOk(reply) ? reply.data : undefined]] : []
  }
  const lacking = () => (contractId() ? subjects().filter(subject => !answers.value.has(keyOf(subject))) : [])
  const askLacking = () =>
    latest.run('shares', Promise.all(lacking().map(ask)), found => {
      answers.value = new Map([...answers.value, ...found.flat()])
    })
  watch(
    () => lacking().map(keyOf).join(),
    missing => missing && askLacking(),
    // At once: a save waits for what is under way.
    { flush: 'sync' },
  )

  return {
    shareOf: (subject = '') => answers.value.get(keyOf(subject)),
    /** Asks again for what got no reply; false when there is none now either. */
    async complete(): Promise<boolean> {
      if (lacking().length) await askLacking()
      await latest.settled()
      return !lacking().length
    },
  }
}
