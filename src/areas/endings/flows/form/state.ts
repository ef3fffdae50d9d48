import { reactive, shallowRef } from 'vue'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { useDictionary } from '@/components/form/useDictionary'
import { useLatest } from '@/components/form/useLatest'
import { forHolders, useRecord } from '@/components/frame/useRecord'
import { buildSettings } from '@/core/settings'
import type { Applied } from '../lookups'
import { emptyQuit, type QuitEntry, type QuitFields } from '../quitValues'
import type { QuitVariant } from '../variants'

const modules = { tenantContract: 'contract.cancelByMaintainer', ownerContract: 'contract.ownerQuit', checkIn: '' }

export type QuitState = ReturnType<typeof createState>

/** What all parts of the form work on. */
export function createState(variant: QuitVariant, entry: QuitEntry) {
  const { holder, marks = [], title } = variant
  const record = useRecord(forHolders(marks, title, () => variant.view({ id: entry.id })))
  const deptId = () => record.data?.deptId
  return {
    ...{ variant, entry, record, deptId },
    /** It works on a quit that was entered before, and mends or settles that. */
    isOfStored: Boolean(entry.isEdit || entry.resubmit || variant.isStored),
    form: reactive(emptyQuit(entry)),
    /** The tenant's, which the quit carries out. */
    application: shallowRef<Applied>(),
    config: useFieldConfig(modules[holder], () => (modules[holder] ? deptId() : undefined), {} as QuitFields),
    reasons: useDictionary(holder === 'checkIn' ? 'checkOutReason' : 'quitReason'),
    latest: useLatest<'lines' | 'start'>(),
    has: (part: QuitVariant['has'][number]) =>
      variant.has.includes(part) && (part !== 'entrusting' || buildSettings.breakRentMoreFlag),
  }
}
