import { shallowRef } from 'vue'
import { askUntilCome } from '@/components/form/askUntilCome'
import { listEnableDictByPids, type DictEntry } from '@/core/api/dictionaries'
import { okReply } from '@/core/request'
import type { WorkOrder } from '../api/records'
import type { OrderKind } from '../codes'
import { kinds } from '../rules/kinds'

/** The names of what orders hold as ids: their type, and the way they came in. */
export function useOrderNames(kind: OrderKind) {
  const { types, sources } = kinds[kind]
  const entries = shallowRef<DictEntry[]>([])
  const nameOf = (id: string | undefined) => entries.value.find(entry => entry.id === id)?.name
  if (types)
    askUntilCome(async options => {
      const reply = await okReply(listEnableDictByPids({ idList: [types.pid, sources.pid] }, options))
      entries.value = reply?.data?.flatMap(({ eleList }) => eleList) ?? []
      return !!reply
    })
  return {
    typeOf: (order: WorkOrder) => (types && nameOf(order[types.field])) || order.repairTypeName,
    sourceOf: (order: WorkOrder) => nameOf(order.channelSourceId),
  }
}
