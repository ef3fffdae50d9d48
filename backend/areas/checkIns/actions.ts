import type { Fen } from '@/core/money'
import { FeeDirection } from '@/areas/bills/codes'
import { CheckInStatus } from '@/areas/checkIns/codes'
import { fail } from '../../context'
import type { Store } from '../../store'
import { addRentBills } from '../bills/bills'
import { claimRoom } from '../houses/admission'
import { takeUpReservation } from '../reservations/actions'
import type { CheckIn } from './model'

export const checkInStatus = ({ ended }: CheckIn): CheckInStatus =>
  !ended ? CheckInStatus.checkedIn : ended.how === 'left' ? CheckInStatus.checkedOut : CheckInStatus.void

export const residents = (store: Store, roomId: string): CheckIn[] =>
  store.checkIns.by('room', roomId).filter(({ ended }) => !ended)
export const residentWithoutContract = (store: Store, roomId: string): CheckIn | undefined =>
  residents(store, roomId).find(({ contractId }) => !contractId)

export interface NewCheckIn {
  tenantId: string
  roomId: string
  customerId: string
  /** Somebody who lives there under a contract pays through it. */
  contractId?: string
  begin: number
  end?: number
  price?: Fen
  periodMonth?: number
  signEmpId: string
  reservationId?: string
}

/** Moves somebody in, with bills of their own unless a contract has them. */
export function checkIn(store: Store, { reservationId, price = 0, periodMonth = 1, ...stay }: NewCheckIn): CheckIn {
  const { tenantId, roomId, customerId, contractId, begin, end } = stay
  claimRoom(store, roomId, '入住')
  if (!contractId && store.tenantContracts.by('room', roomId).some(({ ended }) => !ended))
    fail('所选房源已有租客合同，无法办理入住')
  if (!contractId && residentWithoutContract(store, roomId)) fail('所选房源已有入住信息，无法办理入住')
  const id = store.newId()
  if (!contractId && end) {
    addRentBills(store, {
      tenantId,
      customerId,
      begin,
      end,
      price,
      deposit: 0,
      periodMonth,
      source: 'checkIn',
      sourceId: id,
      roomIds: [roomId],
      direction: FeeDirection.receive,
    })
  }
  if (reservationId) takeUpReservation(store, reservationId)
  return store.checkIns.add({ ...stay, id, price, periodMonth, createTime: store.now() })
}

export function endCheckIn(resident: CheckIn, how: 'left' | 'void', time: number, reason: string): void {
  resident.ended = { how, time, reason }
}
