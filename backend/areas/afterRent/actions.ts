import type { ChangeReason } from '@/areas/afterRent/api/applications'
import { dictionaryEntries } from '../../core/dictionaries'
import type { Store } from '../../store'
import type { Application } from './model'

/** Undefined for a reason that neither dictionary has. */
export const changeReasonName = ({ changeReasonId }: Partial<ChangeReason>): string | undefined =>
  [...dictionaryEntries('customerChangeReason'), ...dictionaryEntries('otherChangeReason')].find(
    ({ id }) => id === changeReasonId,
  )?.name

/** Adds a step to its history. */
export function noteOnApplication(
  store: Store,
  application: Application,
  recordType: number,
  empId: string,
  comment?: string,
): void {
  application.history = [...(application.history ?? []), { recordType, empId, comment, time: store.now() }]
}
