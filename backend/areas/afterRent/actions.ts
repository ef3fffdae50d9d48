import type { Store } from '../../store'
import type { Application } from './model'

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
