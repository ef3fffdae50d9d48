import { daysBetween } from '@/core/date'
import type { Fen } from '@/core/money'
import { FeeDirection } from '@/areas/bills/codes'
import { CustomerType } from '@/areas/people/codes'
import { AMOUNT_OF_ITS_OWN, ContractModel, ContractType, TenantStatus } from '@/areas/tenantContracts/codes'
import { today } from '../../clock'
import { fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import { addRentBills, dropOpenBills, moveBills } from '../bills/bills'
import { checkIn, endCheckIn, residentWithoutContract } from '../checkIns/actions'
import { claimRoom, ownerObstacles } from '../houses/admission'
import { logChange } from '../houses/log'
import { takeUpReservation } from '../reservations/actions'
import type { TenantContract, TenantEnd } from './model'

/** So many days before its end a lease counts as ending soon. */
const SOON = 30
const endStatus: Record<TenantEnd, TenantStatus> = {
  quit: TenantStatus.quit,
  breach: TenantStatus.breached,
  void: TenantStatus.void,
  renewed: TenantStatus.renewed,
  changed: TenantStatus.changed,
  extended: TenantStatus.extended,
  sublet: TenantStatus.sublet,
}

export const findContract = (context: Context, id: string | undefined): TenantContract =>
  ownRecord(context, context.store.tenantContracts.get(id), '合同不存在')

/** Negative once the lease is over. */
export const remainingDays = (store: Store, contract: TenantContract): number => daysBetween(today(store), contract.end)

export function tenantStatus(store: Store, contract: TenantContract): TenantStatus {
  if (contract.ended) return endStatus[contract.ended.how]
  if (!contract.isSigned) return TenantStatus.toSign
  if (contract.begin > today(store)) return TenantStatus.movingIn
  const days = remainingDays(store, contract)
  return days < 0 ? TenantStatus.expired : days < SOON ? TenantStatus.movingOut : TenantStatus.let
}

/** The contracts that nobody has quit, the present one first. */
export const openContracts = (store: Store, roomId: string): TenantContract[] =>
  store.tenantContracts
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

function checkRoomIsFree(store: Store, roomId: string, { begin, end }: Pick<TenantContract, 'begin' | 'end'>): void {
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
  const contract = store.tenantContracts.add({
    id,
    tenantId,
    number: `ZK${id.slice(1)}`,
    roomIds,
    customerId,
    modelType: roomIds.length > 1 ? ContractModel.severalHouses : ContractModel.oneHouse,
    contractType: terms.contractType ?? ContractType.closed,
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
    direction: FeeDirection.receive,
  })
  if (terms.reservationId) takeUpReservation(store, terms.reservationId)
  moveIn(store, contract)
  return contract
}

function moveIn(store: Store, contract: TenantContract): void {
  const { id, tenantId, roomIds, customerId, begin, end, signEmpId } = contract
  for (const roomId of roomIds) {
    const room = store.houses.rooms.get(roomId)!
    room.setStatus = undefined
    logChange(store, room, 5, '签订租客合同，房态变更为已租', signEmpId)
  }
  const [roomId] = roomIds
  const isPerson = store.customers.get(customerId)?.type === CustomerType.person
  // An enterprise's people move in one by one.
  if (isPerson && roomId && contract.modelType === ContractModel.oneHouse) {
    checkIn(store, { tenantId, roomId, customerId, contractId: id, begin, end, signEmpId })
  }
}

/** Lets a room under a contract that was made with a typed address. */
export function linkTenantContract(store: Store, contract: TenantContract, roomId: string): void {
  if (contract.roomIds.length || contract.ended) fail('合同已关联房源或已失效')
  checkRoomIsFree(store, roomId, contract)
  store.tenantContracts.change(contract, { roomIds: [roomId] })
  moveBills(store, contract.id, [roomId])
  moveIn(store, contract)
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
  const contract = store.tenantContracts.get(id) ?? fail('合同不存在')
  if (contract.ended) fail('合同已退租或作废')
  contract.ended = { how, time, reason }
  dropOpenBills(store, id)
  for (const roomId of contract.roomIds) {
    const room = store.houses.rooms.get(roomId)
    if (!room) continue
    room.tag = undefined
    for (const resident of store.checkIns.by('room', roomId)) {
      if (resident.contractId === id && !resident.ended)
        endCheckIn(resident, how === 'void' ? 'void' : 'left', time, reason)
    }
    logChange(store, room, 5, how === 'void' ? '租客合同作废，房态变更为空置' : '租客合同退租，房态变更为空置', empId)
  }
}
