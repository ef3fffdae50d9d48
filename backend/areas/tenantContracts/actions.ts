import { daysBetween } from '../../../src/core/date'
import type { Fen } from '../../../src/core/money'
import { today } from '../../clock'
import { fail } from '../../context'
import type { Store } from '../../store'
import { logChange } from '../houses/log'
import { claimRoom, ownerObstacles } from '../houses/admission'
import { addRentBills, dropOpenBills } from '../bills/bills'
import { checkIn, endCheckIn, residentWithoutContract } from '../checkIns/actions'
import type { TenantContract, TenantEnd } from '../business/model'
import { takeUpReservation } from '../reservations/actions'

/** So many days before its end a lease counts as ending soon. */
const SOON = 30
const AMOUNT_OF_ITS_OWN = 90
const endStatus: Record<TenantEnd, number> = {
  quit: 6,
  breach: 7,
  void: 8,
  renewed: 9,
  changed: 10,
  extended: 11,
  sublet: 12,
}

export const tenantStatusNames: Record<number, string> = {
  1: '待签字',
  2: '在租中',
  3: '即将搬入',
  4: '即将搬出',
  5: '已到期',
  6: '正常退',
  7: '违约退',
  8: '已作废',
  9: '已续约',
  10: '换房退',
  11: '续签退',
  12: '转租退',
}

/** Negative once the lease is over. */
export const remainingDays = (store: Store, contract: TenantContract): number => daysBetween(today(store), contract.end)

export function tenantStatus(store: Store, contract: TenantContract): number {
  if (contract.ended) return endStatus[contract.ended.how]
  if (!contract.isSigned) return 1
  if (contract.begin > today(store)) return 3
  const days = remainingDays(store, contract)
  return days < 0 ? 5 : days < SOON ? 4 : 2
}

/** The contracts that nobody has quit, the present one first. */
export const openContracts = (store: Store, roomId: string): TenantContract[] =>
  store.business.contracts
    .by('room', roomId)
    .filter(({ ended }) => !ended)
    .sort((one, other) => one.begin - other.begin)

export const currentContract = (store: Store, roomId: string): TenantContract | undefined =>
  openContracts(store, roomId)[0]

export interface NewTenantContract {
  tenantId: string
  roomIds: string[]
  customerId: string
  /** The first and the last day. */
  begin: number
  end: number
  price: Fen
  depositMonth?: number
  /** For a deposit that is no number of rents. */
  deposit?: Fen
  periodMonth?: number
  signEmpId: string
  /** The reservation that becomes this contract. */
  reservationId?: string
  isSigned?: boolean
  awaitsConfirmation?: boolean
  contractType?: TenantContract['contractType']
}

function checkRoomIsFree(store: Store, roomId: string, { begin, end }: NewTenantContract): void {
  const { home } = claimRoom(store, roomId, '合同')
  const obstacles = ownerObstacles(store, [home.id])
  if (obstacles.length) fail(`房源存在${obstacles.join('、')}的业主合同，不支持录入租客合同！`)
  if (openContracts(store, roomId).some(contract => contract.begin <= end && begin <= contract.end))
    fail('所选房源已有租客合同，无法新增租客合同')
  if (residentWithoutContract(store, roomId)) fail('所选房源已有入住信息，无法新增租客合同')
}

/** Lets the rooms: bills for every period, the tenant moved in, a reservation used up. */
export function signTenantContract(store: Store, terms: NewTenantContract): TenantContract {
  const { tenantId, roomIds, customerId, begin, end, price, signEmpId, depositMonth = 1, periodMonth = 1 } = terms
  if (begin > end) fail('开始时间不能大于结束时间')
  for (const roomId of roomIds) checkRoomIsFree(store, roomId, terms)
  const id = store.newId()
  const deposit = terms.deposit ?? price * depositMonth
  const contract = store.business.contracts.add({
    id,
    tenantId,
    number: `ZK${id.slice(1)}`,
    roomIds,
    customerId,
    modelType: roomIds.length > 1 ? 2 : 1,
    contractType: terms.contractType ?? 1,
    begin,
    end,
    price,
    deposit,
    depositMonth: terms.deposit === undefined ? depositMonth : AMOUNT_OF_ITS_OWN,
    periodMonth,
    createTime: store.now(),
    signEmpId,
    isSigned: terms.isSigned ?? true,
    awaitsConfirmation: terms.awaitsConfirmation ?? false,
  })
  addRentBills(store, {
    tenantId,
    roomIds,
    customerId,
    begin,
    end,
    price,
    deposit,
    periodMonth,
    source: 'tenantContract',
    sourceId: id,
    direction: 1,
  })
  if (terms.reservationId) takeUpReservation(store, terms.reservationId)
  for (const roomId of roomIds) {
    const room = store.houses.rooms.get(roomId)!
    room.setStatus = undefined
    logChange(store, room, 5, '签订租客合同，房态变更为已租', signEmpId)
  }
  const [roomId] = roomIds
  const isPerson = store.business.customers.get(customerId)?.type === 1
  // An enterprise's people move in one by one.
  if (isPerson && roomId && contract.modelType === 1) {
    checkIn(store, { tenantId, roomId, customerId, contractId: id, begin, end, signEmpId })
  }
  return contract
}

export interface Quit {
  id: string
  how?: TenantEnd
  time?: number
  reason?: string
  empId: string
}

/** Frees the rooms; what hasn't been paid by now is dropped. */
export function quitTenantContract(
  store: Store,
  { id, how = 'quit', time = today(store), reason = '', empId }: Quit,
): void {
  const contract = store.business.contracts.get(id) ?? fail('合同不存在')
  if (contract.ended) fail('合同已退租或作废')
  contract.ended = { how, time, reason }
  dropOpenBills(store, id)
  for (const roomId of contract.roomIds) {
    const room = store.houses.rooms.get(roomId)
    if (!room) continue
    room.tag = undefined
    for (const resident of store.business.checkIns.by('room', roomId)) {
      if (resident.contractId === id && !resident.ended)
        endCheckIn(resident, how === 'void' ? 'void' : 'left', time, reason)
    }
    logChange(store, room, 5, how === 'void' ? '租客合同作废，房态变更为空置' : '租客合同退租，房态变更为空置', empId)
  }
}
