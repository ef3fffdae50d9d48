import { AuditStatus } from '@/areas/approvals/codes'
import type { ConfirmedPlan } from '@/areas/billPlan/api'
import type { ContractDetails, SignedHouse } from '@/areas/tenantContracts/api/record'
import { usualDetails } from '@/areas/tenantContracts/rules/record'
import { daysBetween, formatDate, formatPeriod } from '@/core/date'
import type { Fen } from '@/core/money'
import { BillKind, FeeDirection } from '@/areas/bills/codes'
import { CustomerType } from '@/areas/people/codes'
import { AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { depositFor } from '@/areas/billPlan/rules/deposit'
import { ContractModel, ContractType, SigningKind, TenantStatus } from '@/areas/tenantContracts/codes'
import { today } from '../../clock'
import { fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import { reopenApplication } from '../afterRent/actions'
import { auditStatusOf } from '../approvals/state'
import { replacePlannedBills, addPlannedBills } from '../billPlan/actions'
import { addRentBills, dropOpenBills, moveBills } from '../bills/bills'
import type { Bill } from '../bills/model'
import { checkIn, endWithContract, hasLeftBy, residentWithoutContract } from '../checkIns/actions'
import { recordReset } from '../contracts/history'
import { diffValues } from '../contracts/values'
import { reopenLead } from '../clues/actions'
import { claimRoom, ownerObstacles } from '../houses/admission'
import { logChange } from '../houses/log'
import { releaseReservation, takeUpReservation } from '../reservations/actions'
import { forgetJoinings, joiningOf } from './joining'
import { frameworkOf } from './lessees'
import type { LeftRent, TenantContract, TenantEnd } from './model'
import { snapshotOf } from './snapshot'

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

export const hasGivenWay = (store: Store, contract: TenantContract) =>
  !!contract.renewedBy && contract.end < today(store)

export function tenantStatus(store: Store, contract: TenantContract): TenantStatus {
  if (contract.ended) return endStatus[contract.ended.how]
  if (hasGivenWay(store, contract)) return TenantStatus.renewed
  if (!contract.isSigned) return TenantStatus.toSign
  if (contract.begin > today(store)) return TenantStatus.movingIn
  const days = remainingDays(store, contract)
  if (days < 0) return TenantStatus.expired
  return days < SOON && !contract.renewedBy ? TenantStatus.movingOut : TenantStatus.let
}

/** The contracts that nobody has quit, the present one first. With `day`, also those that are quit for then or later. */
export const openContracts = (store: Store, roomId: string, day = Infinity): TenantContract[] =>
  store.tenantContracts
    .by('room', roomId)
    .filter(contract => !hasLeftBy(contract, day) && !hasGivenWay(store, contract))
    .sort((one, other) => one.begin - other.begin)

export const currentContract = (store: Store, roomId: string): TenantContract | undefined =>
  openContracts(store, roomId)[0]

/** The contract itself, or the last of its renewals. */
export function latestOf(store: Store, contract: TenantContract): TenantContract {
  const renewal = contract.renewedBy ? store.tenantContracts.get(contract.renewedBy) : undefined
  return renewal ? latestOf(store, renewal) : contract
}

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
  modelType?: ContractModel
  number?: string
  details?: Partial<ContractDetails>
  signer?: TenantContract['signer']
  /** Its bills; without a plan it has one for each period, the deposit with the first. */
  plan?: ConfirmedPlan
  /** Who enters it, where that isn't who signed it. */
  empId?: string
}

/** Contracts that have moved out. A move that is refused gives the room back to its tenant. */
export const leftForNow = (store: Store, roomId: string): TenantContract[] =>
  store.tenantContracts
    .by('room', roomId)
    .filter(({ id, ended }) => ended?.how === 'changed' && auditStatusOf(store, id) === AuditStatus.running)

/** `exceptId`: the contract that is being made anew, or on which this one follows. */
export function checkRoomIsFree(
  store: Store,
  roomId: string,
  term: Pick<TenantContract, 'begin' | 'end'>,
  exceptId?: string,
): void {
  const { begin, end } = term
  const { home } = claimRoom(store, roomId, '合同', term)
  const obstacles = ownerObstacles(store, [home.id])
  if (obstacles.length) fail(`房源存在${obstacles.join('、')}的业主合同，不支持录入租客合同！`)
  if (leftForNow(store, roomId).length) fail('该房源的换房还在审批中，暂不可签约')
  const whole = openContracts(store, roomId, begin).map(one => ({ ...one, end: one.ended?.time ?? one.end }))
  // A contract over several rooms goes on without those that have left it.
  const left = store.tenantContracts
    .by('leftRoom', roomId)
    .flatMap(one => one.leftRooms!.flatMap(room => (room.roomId === roomId ? { ...one, end: room.time } : [])))
  const other = [...whole, ...left].find(one => one.id !== exceptId && one.begin <= end && begin <= one.end)
  if (other) fail(`所选房源已有租客合同（${formatPeriod(other.begin, other.end)}），租期不能重叠`)
  if (residentWithoutContract(store, roomId, begin)) fail('所选房源已有入住信息，无法新增租客合同')
}

function signedHouseOf(store: Store, roomIds: string[]): SignedHouse | undefined {
  const rooms = store.houses.rooms.among(roomIds)
  const sum = (field: 'price' | 'basePrice' | 'area') => rooms.reduce((total, room) => total + room[field], 0)
  if (!rooms.length) return undefined
  return { primevalPrice: sum('price'), primevalBasePrice: sum('basePrice'), houseArea: Number(sum('area').toFixed(2)) }
}

/** With other houses comes another area, also where somebody had typed one. */
export function changeRooms(
  store: Store,
  contract: TenantContract,
  changes: Pick<TenantContract, 'roomIds'> & Partial<TenantContract>,
): void {
  const signed = signedHouseOf(store, changes.roomIds)
  const signedHouse = signed && { ...signed, ...contract.signedHouse, houseArea: signed.houseArea }
  store.tenantContracts.change(contract, { ...changes, signedHouse })
}

/** What the terms settle of a contract. */
function fieldsOf(store: Store, terms: NewTenantContract) {
  const { roomIds, customerId, begin, end, price, signEmpId, depositMonth = 1, periodMonth = 1 } = terms
  if (begin > end) fail('开始时间不能大于结束时间')
  const home = store.houses.rooms.get(roomIds[0])?.home
  const own = {
    signTime: formatDate(store.now()),
    deptId: home?.deptId ?? '',
    maintainerId: home?.maintainerId ?? signEmpId,
  }
  return {
    roomIds,
    customerId,
    modelType: terms.modelType ?? (roomIds.length > 1 ? ContractModel.severalHouses : ContractModel.oneHouse),
    contractType: terms.contractType ?? ContractType.closed,
    begin,
    end,
    price,
    deposit: terms.deposit ?? depositFor(price, depositMonth),
    depositMonth: terms.depositMonth ?? (terms.deposit === undefined ? 1 : AMOUNT_OF_ITS_OWN),
    periodMonth,
    signEmpId,
    isSigned: terms.isSigned ?? true,
    awaitsConfirmation: terms.awaitsConfirmation ?? false,
    details: { ...usualDetails(), ...own, ...terms.details },
    signer: terms.signer ?? {},
    signedHouse: signedHouseOf(store, roomIds),
  }
}

export function addContractBills(
  store: Store,
  contract: TenantContract,
  plan: ConfirmedPlan | undefined,
  empId: string,
): void {
  const { id: sourceId, tenantId, roomIds, customerId, begin, end, price, deposit, periodMonth } = contract
  const owner = { tenantId, roomIds, customerId, source: 'tenantContract', sourceId } as const
  const bills = plan
    ? addPlannedBills(store, { ...owner, lesseeId: frameworkOf(store, sourceId)?.customerId }, plan, empId)
    : addRentBills(store, { ...owner, begin, end, price, deposit, periodMonth, direction: FeeDirection.receive })
  const joining = roomIds[0] && joiningOf(contract, roomIds[0])
  if (joining) for (const line of bills.flatMap(bill => bill.lines)) line.joining = joining
  contract.plannedBillIds.push(...bills.map(({ id }) => id))
}

function addSignedBills(store: Store, contract: TenantContract, terms: NewTenantContract, empId: string): void {
  const earlier = contract.plannedBillIds.length
  addContractBills(store, contract, terms.plan, empId)
  const followPeriodsNum = terms.plan?.followPeriodsNum
  contract.signedBills = { ...snapshotOf(store, contract.plannedBillIds.slice(earlier))!, followPeriodsNum }
}

/** Lets the rooms: bills for every period, the tenant moved in, a reservation used up. */
export function signTenantContract(store: Store, terms: NewTenantContract): TenantContract {
  const { tenantId, reservationId } = terms
  const fields = fieldsOf(store, terms)
  const left = store.tenantContracts.get(terms.details?.contractPid)
  for (const roomId of terms.roomIds) checkRoomIsFree(store, roomId, terms, left?.ended && left.id)
  const id = store.newId()
  const number = terms.number || `ZK${id.slice(1)}`
  const contract = store.tenantContracts.add({
    id,
    tenantId,
    number,
    ...fields,
    createTime: store.now(),
    plannedBillIds: [],
    keptBalances: [],
    reservationId,
  })
  addSignedBills(store, contract, terms, terms.empId ?? terms.signEmpId)
  if (reservationId) takeUpReservation(store, reservationId)
  const { contractPid, signType } = contract.details
  const renewed = signType === SigningKind.renewal ? store.tenantContracts.get(contractPid) : undefined
  if (renewed) {
    renewed.renewedBy = id
    handOnResidents(store, renewed, contract)
  }
  moveIn(store, contract)
  return contract
}

export const comparedValues = (store: Store, contract: TenantContract) => ({
  ...diffValues(store, contract, contract.details, contract.signer),
  contractPrimevalPrice: contract.signedHouse?.primevalPrice,
})

/** Of a contract that goes on: the bills that settled the rooms which have left it. */
export const roomSettlementsOf = (store: Store, { id }: TenantContract): Bill[] =>
  store.bills
    .by('source', id)
    .filter(({ kind, cause, closed }) => kind === BillKind.finalSettlement && !cause && !closed)

/** Gives the contract other terms. The plan's bills take the place of the open ones that its terms made; those added later stay. */
export function resetTenantContract(store: Store, contract: TenantContract, terms: NewTenantContract): void {
  if (contract.ended) fail('合同已退租或作废，不可重置')
  for (const roomId of terms.roomIds) checkRoomIsFree(store, roomId, terms, contract.id)
  const empId = terms.empId ?? terms.signEmpId
  const left = contract.roomIds.filter(id => !terms.roomIds.includes(id))
  const isAnother = contract.customerId !== terms.customerId
  for (const resident of residentsOf(store, contract)) {
    if (isAnother || left.includes(resident.roomId)) endWithContract(store, resident, 'void', store.now(), '合同重置')
    else if (resident.customerId === contract.customerId)
      Object.assign(resident, { begin: terms.begin, end: terms.end })
  }
  for (const room of store.houses.rooms.among(left)) logChange(store, room, 5, '租客合同重置，房态变更为空置', empId)
  const added = terms.roomIds.filter(id => !contract.roomIds.includes(id))
  const valuesBefore = comparedValues(store, contract)
  recordReset(store, { contractId: contract.id, empId, comment: '重置了合同', valuesBefore }, () => {
    replacePlannedBills(store, contract.plannedBillIds)
    for (const bill of roomSettlementsOf(store, contract)) bill.isReplaced = true
    forgetJoinings(store, contract)
    const number = terms.number || contract.number
    store.tenantContracts.change(contract, { ...fieldsOf(store, terms), number, confirmedAt: undefined })
    addSignedBills(store, contract, terms, empId)
  })
  moveIn(store, contract, added)
}

export const residentsOf = (store: Store, { id, roomIds }: TenantContract) =>
  roomIds
    .flatMap(roomId => store.checkIns.by('room', roomId))
    .filter(resident => resident.contractId === id && !resident.ended)

/** Those who stay on live there under the other contract from now on. */
export function handOnResidents(store: Store, from: TenantContract, to: TenantContract): void {
  for (const resident of residentsOf(store, from).filter(({ roomId }) => to.roomIds.includes(roomId))) {
    // Whoever was checked in apart has days and bills of their own, and extends the stay apart.
    const end = resident.customerId === from.customerId ? to.end : resident.end
    store.checkIns.change(resident, { contractId: to.id, end })
  }
}

export function moveIn(store: Store, contract: TenantContract, newRoomIds = contract.roomIds): void {
  const { id, tenantId, roomIds, customerId, begin, end, signEmpId } = contract
  for (const roomId of newRoomIds) {
    const room = store.houses.rooms.get(roomId)!
    room.setStatus = undefined
    logChange(store, room, 5, '签订租客合同，房态变更为已租', signEmpId)
  }
  const [roomId] = roomIds
  const isPerson = store.customers.get(customerId)?.type === CustomerType.person
  const isThere = residentsOf(store, contract).some(resident => resident.customerId === customerId)
  // An enterprise's people move in one by one.
  if (isPerson && !isThere && roomId && contract.modelType === ContractModel.oneHouse) {
    checkIn(store, { tenantId, roomId, customerId, contractId: id, begin, end, signEmpId })
  }
}

/** Lets a room under a contract that was made with a typed address. */
export function linkTenantContract(store: Store, contract: TenantContract, roomId: string): void {
  if (contract.roomIds.length || contract.ended) fail('合同已关联房源或已失效')
  checkRoomIsFree(store, roomId, contract)
  store.tenantContracts.change(contract, { roomIds: [roomId], signedHouse: signedHouseOf(store, [roomId]) })
  moveBills(store, contract.id, [roomId])
  moveIn(store, contract)
}

/** Frees one room of a contract about several; rent and bills are the caller's business. */
export function releaseRoom(
  store: Store,
  contract: TenantContract,
  roomId: string,
  time: number,
  empId: string,
  rent: LeftRent = {},
): void {
  if (!contract.roomIds.includes(roomId)) fail('该房间已退租')
  if (contract.roomIds.length === 1) fail('合同内的房源至少保留一间！')
  for (const resident of residentsOf(store, contract))
    if (resident.roomId === roomId) endWithContract(store, resident, 'left', time, '房间退租')
  changeRooms(store, contract, {
    roomIds: contract.roomIds.filter(id => id !== roomId),
    leftRooms: [...(contract.leftRooms ?? []), { roomId, time, ...rent }],
  })
  const room = store.houses.rooms.get(roomId)
  if (room) logChange(store, room, 5, '房间退租，房态变更为空置', empId)
}

export interface Voiding {
  reason: string
  /** False: the contract that it has renewed stays ended. */
  restores?: boolean
  /** It was quit already when this was asked for. One that is quit meanwhile isn't voided unseen. */
  wasQuit?: boolean
}

export function voidTenant(
  store: Store,
  id: string,
  empId: string,
  { reason, restores = true, wasQuit }: Voiding,
): void {
  const contract = store.tenantContracts.get(id) ?? fail('合同不存在')
  const renewed = store.tenantContracts.get(contract.details.contractPid)
  if (!restores && renewed?.renewedBy === id && hasGivenWay(store, renewed))
    renewed.ended ??= { how: 'renewed', time: renewed.end, reason: '' }
  if (!wasQuit || !contract.ended) quitTenantContract(store, { id, how: 'void', reason, empId })
  else {
    contract.ended = { how: 'void', time: today(store), reason }
    dropOpenBills(store, id)
  }
  reopenLead(store, contract, empId)
}

export interface Quit {
  id: string
  how?: TenantEnd
  time?: number
  reason?: string
  empId: string
  /** Rooms that go on under another contract: whoever lives there stays. */
  keptRoomIds?: string[]
}

/** Frees the rooms; what hasn't been paid by now is dropped. */
export function quitTenantContract(
  store: Store,
  { id, how = 'quit', time = today(store), reason = '', empId, keptRoomIds = [] }: Quit,
): void {
  const contract = store.tenantContracts.get(id) ?? fail('合同不存在')
  if (contract.ended) fail('合同已退租或作废')
  contract.ended = { how, time, reason }
  dropOpenBills(store, id, how !== 'void')
  if (how === 'void') releaseReservation(store, contract, empId)
  const renewed = store.tenantContracts.get(contract.details.contractPid)
  // A renewal that never was leaves the contract before it as it stood.
  if (how === 'void' && renewed?.renewedBy === id) {
    renewed.renewedBy = undefined
    for (const application of store.applications.all())
      if (application.kind === 'extend' && application.contractId === renewed.id && application.isCarriedOut)
        reopenApplication(application, '续签合同已作废')
    if (!renewed.ended) return handOnResidents(store, contract, renewed)
  }
  for (const roomId of contract.roomIds) {
    const room = store.houses.rooms.get(roomId)
    if (!room || keptRoomIds.includes(roomId)) continue
    room.tag = undefined
    for (const resident of store.checkIns.by('room', roomId)) {
      if (resident.contractId === id && !resident.ended)
        endWithContract(store, resident, how === 'void' ? 'void' : 'left', time, reason)
    }
    logChange(store, room, 5, how === 'void' ? '租客合同作废，房态变更为空置' : '租客合同退租，房态变更为空置', empId)
  }
}
