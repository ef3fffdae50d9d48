// What follows from contracts and reports; nothing here changes them.
import { DeviceContractStatus, ReportStatus } from '@/areas/installations/codes'
import { isOneOf } from '@/core/menu'
import { today } from '../../clock'
import type { Store } from '../../store'
import type { Report, StoredContract } from './model'

export function contractStatus(store: Store, { isVoid, signTime, terms }: StoredContract): DeviceContractStatus {
  if (isVoid) return DeviceContractStatus.obsoleted
  if (!signTime) return DeviceContractStatus.signing
  return terms.endTime < today(store) ? DeviceContractStatus.expired : DeviceContractStatus.inRent
}

/** A report that was withdrawn or voided gives its rooms back. */
export const holdsRooms = ({ status }: Report): boolean => !isOneOf(status, ReportStatus.withdraw, ReportStatus.invalid)

export const isReported = (store: Store, roomId: string): boolean =>
  store.deviceReports.by('room', roomId).some(holdsRooms)

export const reportedRooms = (store: Store, { id }: StoredContract): string[] =>
  store.deviceReports
    .by('contract', id)
    .filter(holdsRooms)
    .flatMap(({ roomIds }) => roomIds)
