import type { ChangeReason } from '@/areas/afterRent/api/applications'
import { applyKinds, ApplyRecordType, ApplyStatus, type ApplyKind } from '@/areas/afterRent/codes'
import { fail } from '../../context'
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

/** The application of this contract or stay, as long as it is passed and waits to be carried out. */
export function openApplication(store: Store, kind: ApplyKind, holderId: string, id: string): Application {
  const found = store.applications.get(id)
  const isOpen = found?.kind === kind && found.status === ApplyStatus.passed && !found.isCarriedOut
  const isOwn = isOpen && (found.contractId || found.checkInId) === holderId
  return isOwn ? found : fail(`${applyKinds[kind].word}申请未通过或已失效`)
}

/** The tenant's application of this kind that has been neither turned down nor carried out. */
export const waitingApplication = (store: Store, kind: ApplyKind, holderId: string): Application | undefined =>
  store.applications
    .all()
    .filter(one => one.kind === kind && (one.contractId || one.checkInId) === holderId && !one.isCarriedOut)
    .findLast(({ status }) => status === ApplyStatus.waiting || status === ApplyStatus.passed)

/** Whoever does what was applied for has agreed to it. */
export function markCarriedOut(store: Store, application: Application, empId: string): void {
  if (application.status === ApplyStatus.waiting) {
    application.status = ApplyStatus.passed
    noteOnApplication(store, application, ApplyRecordType.passed, empId)
  }
  application.isCarriedOut = true
  noteOnApplication(store, application, ApplyRecordType.carriedOut, empId)
  const room = store.houses.rooms.get(application.roomId)
  if (room && room.tag?.time === application.time) room.tag = undefined
}

/** What had carried it out was taken back, so it waits again. */
export function reopenApplication(application: Application, why: string): void {
  application.isCarriedOut = false
  const step = application.history?.findLast(({ recordType }) => recordType === ApplyRecordType.carriedOut)
  if (step) step.comment = why
}
