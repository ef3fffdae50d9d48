import { reactive, shallowRef } from 'vue'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { useDictionary } from '@/components/form/useDictionary'
import { useDraft } from '@/components/form/useDraft'
import { useLatest } from '@/components/form/useLatest'
import { forHolders, useRecord } from '@/components/frame/useRecord'
import { buildSettings } from '@/core/settings'
import type { Template } from '@/areas/signing/api'
import type { ContractRoom } from '@/areas/tenantContracts/api/contracts'
import { settledIn, type Settled } from '../../rules/lineChanges'
import type { QuitView } from '../../rules/views'
import { findApplication, findLeavingRoom, type Applied } from '../lookups'
import { noChoices, type QuitEntry, type QuitFields } from '../quitValues'
import { useMeterCarryOver } from '../useMeterCarryOver'
import type { QuitVariant } from '../variant'

export type QuitState = ReturnType<typeof createState>

/** What all parts of the form work on: what people have chosen, and the answers from which the rest follows. */
export function createState(variant: QuitVariant, entry: QuitEntry) {
  const { marks = [], title, settings = '' } = variant
  const { id, again, type, roomQuitId, nextBegin, contractId, houseId } = entry
  const chosen = reactive(entry.kept ? (entry.kept.quit ??= noChoices()) : noChoices())
  // The forms of one contract's end differ in what they settle.
  useDraft(`ending/${[title, id, again, type, roomQuitId, nextBegin].join('/')}`, chosen)

  const has = (part: QuitVariant['has'][number]) =>
    variant.has.includes(part) && (part !== 'entrusting' || buildSettings.breakRentMoreFlag)

  const settled = shallowRef<Settled>()
  const application = shallowRef<Applied>()
  const refusedRoom = shallowRef<ContractRoom>()
  const carryOver = useMeterCarryOver(entry.movesTo)
  /** The form opens with all of it or not at all, for without it something else would be settled. */
  async function prepare(view: QuitView) {
    // Where the quit's own view leaves it out, the way here may tell it.
    const { contratBreakId = entry.contratBreakId } = view
    const isRoomSought = again === 'refused' && !view.isRoom
    refusedRoom.value = isRoomSought ? await findLeavingRoom({ id, contratBreakId }) : undefined
    if (refusedRoom.value) return
    if (again) settled.value = entry.start ? settledIn(entry.start) : await variant.settled?.(view)
    if (has('application') && again !== 'standing') application.value = await findApplication(view, roomQuitId)
    await carryOver.load(view, settled.value?.own.lines)
  }
  let isPrepared = false
  const record = useRecord(
    forHolders(marks, title, async () => {
      const { data, ...reply } = await variant.view({ id, ...(again === 'refused' && { isAlwaysView: 1 }) })
      const view = data && { ...data, id: contractId ?? data.id, houseId: data.houseId || houseId }
      if (view && !isPrepared) await prepare(view)
      isPrepared ||= !!view
      return { ...reply, data: view }
    }),
  )
  const deptId = () => record.data?.deptId
  return {
    ...{ variant, entry, record, deptId, chosen },
    /** The tenant's, which the quit may carry out. */
    application,
    /** What the quit that stands or was refused has settled. */
    settled,
    /** The quit that was refused is that of one room. */
    refusedRoom,
    carryOver,
    /** For the leaver's confirmation; undefined until they have come. */
    templates: shallowRef<Template[]>(),
    config: useFieldConfig(settings, () => (settings ? deptId() : undefined), {} as QuitFields),
    reasons: useDictionary(variant.reasons),
    latest: useLatest<'lines' | 'start'>(),
    has,
  }
}
