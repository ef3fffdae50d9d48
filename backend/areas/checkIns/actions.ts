import type { Fen } from '../../../src/core/money'
import { fail } from '../../context'
import type { Store } from '../../store'
import { claimRoom } from '../houses/admission'
import { addRentBills } from '../bills/bills'
import type { CheckIn } from '../business/model'
import { takeUpReservation } from '../reservations/actions'

export const checkInStatusNames: Record<number, string> = { 1: '已入住', 2: '已退房', 3: '无效' }
export const checkInStatus = ({ ended }: CheckIn): number => (!ended ? 1 : ended.how === 'left' ? 2 : 3)

export const residents = (store: Store, roomId: string): CheckIn[] =>
  store.business.checkIns.by('room', roomId).filter(({ ended }) => !ended)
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
  if (!contractId && store.business.contracts.by('room', roomId).some(({ ended }) => !ended))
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
      direction: 1,
    })
  }
  if (reservationId) takeUpReservation(store, reservationId)
  return store.business.checkIns.add({ ...stay, id, price, periodMonth, createTime: store.now() })
}

export function endCheckIn(resident: CheckIn, how: 'left' | 'void', time: number, reason: string): void {
  resident.ended = { how, time, reason }
}
