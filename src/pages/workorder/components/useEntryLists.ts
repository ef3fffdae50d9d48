import { shallowReactive, watch } from 'vue'
import { repairTypeTree } from '@/areas/workOrders/api/orders'
import type { OrderEntry } from '@/areas/workOrders/api/records'
import type { EntrySettings } from '@/areas/workOrders/rules/entry'
import { kinds } from '@/areas/workOrders/rules/kinds'
import { askUntilCome } from '@/components/form/askUntilCome'
import type { Group } from '@/components/pickers/types'
import { listEnableDictByPids, type DictEntry } from '@/core/api/dictionaries'
import { update } from '@/core/copy'
import { dictionary } from '@/core/dictionaries'
import type { Entry } from './useEntry'

/**
 * The dictionaries of the entry form. A new order takes the department's defaults for what the user hasn't chosen; they are
 * written within `fill`.
 */
export function useEntryLists({ kind, form, isNew, settings, config }: Entry, fill: (write: () => void) => void) {
  const { types, sources } = kinds[kind]
  const lists = shallowReactive({
    types: [] as DictEntry[],
    sources: [] as DictEntry[],
    brands: [] as DictEntry[],
    /** Missing until they have come. */
    repairTypes: undefined as Group[] | undefined,
  })

  if (types) {
    const isRepair = kind === 'repair'
    const idList = [sources.pid, isRepair ? dictionary.goodsBrand : types.pid]
    askUntilCome(
      options => listEnableDictByPids({ idList }, options),
      reply => {
        const below = (pid: string) => reply?.data?.find(group => group.pid === pid)?.eleList ?? []
        update(lists, { sources: below(sources.pid), brands: below(dictionary.goodsBrand) })
        if (!isRepair) lists.types = below(types.pid)
      },
    )
    askUntilCome(
      options => (isRepair ? repairTypeTree({ pid: types.pid }, options) : undefined),
      reply => {
        if (!reply) return
        const tree = reply.data ?? []
        const repairTypes = tree.map(({ id, name, articleList }) => ({ id, name, childList: articleList ?? [] }))
        update(lists, { types: tree, repairTypes })
      },
    )
  }

  /** As they were filled in here. What somebody chose stays, also where a department would propose the same. */
  const presets: Partial<OrderEntry> = {}
  function preset<Field extends keyof OrderEntry>(field: Field, value: OrderEntry[Field]) {
    const present = form[field as keyof typeof form] ?? ''
    if (present !== '' && present !== presets[field]) return
    update(form, { [field]: value })
    presets[field] = value
  }

  function presetAll(fields: EntrySettings) {
    if (!types) {
      // Whoever is named already stays as they are, whatever the department of a later address proposes.
      if (fields.renterInfo?.show !== 1 || (form.userName && form.userType !== undefined)) return
      preset('userType', fields.userType?.default ?? undefined)
      return preset('gender', fields.gender?.default ?? undefined)
    }
    const known = (rows: DictEntry[], id?: string | null) => rows.find(row => row.id === id)?.id
    const firstType = kind === 'universal' ? lists.types[0]?.id : undefined
    const inspection = lists.sources.find(({ tag }) => form.bizSceneId && tag && tag === sources.inspectionTag)?.id
    // A repair type that comes with its article was chosen by hand.
    if (!form.repairArticleTypeId) preset(types.field, known(lists.types, fields[types.setting]?.default) ?? firstType)
    preset('channelSourceId', inspection ?? known(lists.sources, fields.channelSourceId?.default))
  }
  watch([settings, () => lists.sources, () => lists.types], ([fields]) => {
    if (isNew && config.isLoaded) fill(() => presetAll(fields))
  })

  return lists
}
