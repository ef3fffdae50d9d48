import { shallowRef } from 'vue'
import { getContractFeeBearPercent } from '@/areas/fees/api'
import { askUntilCome } from '@/components/form/askUntilCome'
import { feeSubjectTag } from '@/core/dictionaries'
import type { CallOptions, Envelope } from '@/core/request'

/** In place of a subject's id. */
export const RENT = feeSubjectTag.rent

type Shares = Map<string, number | undefined>

/** How much of a fee the occupant pays, as the contract has it. What it doesn't tell is undefined. */
export function useShares(contractId: () => string, subjects: () => string[]) {
  const shares = shallowRef<Shares>(new Map())
  const keyOf = (subject: string) => `${contractId()}/${subject}`
  const lacking = () => (contractId() ? subjects().filter(subject => !shares.value.has(keyOf(subject))) : [])

  async function ask(asked: string[], options: CallOptions): Promise<Envelope<Shares>> {
    const [id, keys] = [contractId(), asked.map(keyOf)]
    const replies = await Promise.all(
      asked.map(subject => {
        const named = subject === RENT ? { feeSubjectTag: subject } : { feeSubjectId: subject }
        return getContractFeeBearPercent({ contractId: id, ...named }, { silent: true, ...options })
      }),
    )
    return { code: 200, data: new Map(replies.map(({ data }, index) => [keys[index]!, data])) }
  }
  askUntilCome(
    options => (lacking().length ? ask(lacking(), options) : undefined),
    reply => (shares.value = new Map([...shares.value, ...(reply?.data ?? [])])),
    { on: [() => lacking().map(keyOf).join()], flush: 'sync' },
  )

  return {
    shareOf: (subject = '') => shares.value.get(keyOf(subject)),
    /** The connection may have been lost. */
    haveCome: () => !lacking().length,
  }
}
