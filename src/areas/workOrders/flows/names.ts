import { useAnswer } from '@/components/form/useLookup'
import { listEnableDictByPids } from '@/core/api/dictionaries'
import type { WorkOrder } from '../api/records'
import type { OrderKind } from '../codes'
import { kinds } from '../rules/kinds'

/** The names of what orders hold as ids: their type, and the way they came in. */
export function useOrderNames(kind: OrderKind) {
  const { types, sources } = kinds[kind]
  const entries = useAnswer(options =>
    types ? listEnableDictByPids({ idList: [types.pid, sources.pid] }, options) : undefined,
  )
  const nameOf = (id: string | undefined) =>
    entries.value?.data?.flatMap(({ eleList }) => eleList).find(entry => entry.id === id)?.name
  return {
    typeOf: (order: WorkOrder) => (types && nameOf(order[types.field])) || order.repairTypeName,
    sourceOf: (order: WorkOrder) => nameOf(order.channelSourceId),
  }
}
