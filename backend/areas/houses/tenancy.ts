/*
 * Works out what a house view tells of the tenant: contract, bills, reservation, pending
 * applications and what the house earns. It is derived from the store on each call and nothing is
 * written back. tenancyOf reads the contract, bills and tag of the one room, but sums the money
 * over all the rooms handed in. noTenancy has the same shape with neutral values, for readers who
 * are not told of the tenant.
 */
import { AuditStatus } from '@/areas/approvals/codes'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { RoomStatus, TagType } from '@/areas/houses/codes'
import type { HouseTenant, HouseView } from '@/areas/houses/api/view'
import type { Fen } from '@/core/money'
import type { Context } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { auditStatusOf } from '../approvals/state'
import { currentContract, tenantStatus } from '../tenantContracts/actions'
import { residentWithoutContract } from '../checkIns/actions'
import { customerOf } from '../people/customers'
import { heldOwnerContract, ownersRent } from '../ownerContracts/state'
import { phoneFor } from '../people/phones'
import type { Room } from './model'
import { isLettable } from './rooms'
import { businessStatus, isBooked, isOccupied, openBills, renterRemainingDays, statusOf } from './state'

/** What a room that reads "已租" brings in. Where no contract of its own says so, its listed rent counts. */
function earningsOf(store: Store, room: Room): { price: Fen; deposit: Fen } | undefined {
  const contract = currentContract(store, room.id)
  // This comes before the occupancy check, so such a contract counts even in a room that staff
  // have closed, where statusOf no longer says that it is let. A contract of another model falls
  // through to the listed rent.
  if (contract?.modelType === ContractModel.oneHouse) return contract
  if (!isOccupied(statusOf(store, room))) return undefined
  // A stay's own price wins even when it is 0, as ?? passes over nothing but null and undefined.
  // The deposit is 0 here, so totalDeposit adds up one-house contracts alone.
  return { price: residentWithoutContract(store, room.id)?.price ?? room.price, deposit: 0 }
}

/** The rent that the rooms of a house earn, compared with the rent paid to its owner. */
function rentDifference(store: Store, rooms: readonly Room[]): HouseView['rentDifferenceInfo'] {
  // A room that earns nothing becomes an empty list, which flatMap drops.
  const shares = rooms.flatMap(room => earningsOf(store, room) ?? [])
  const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)
  const totalRentMoney = sum(shares.map(({ price }) => price))
  // The rooms must all be of one home, and there must be at least one, because the owner's
  // contract is found through the first.
  const contract = heldOwnerContract(store, rooms[0]!.home.id)
  // The owner's part is worked out anew for each rent passed in, so the actual and the estimated
  // total each get their own. If a rent of 500000 leaves 420000 to the owner, the result is 80000;
  // without an owner contract it is the full 500000. It turns negative when the owner gets more
  // than comes in.
  const leftOf = (rent: Fen) => rent - (contract ? ownersRent(store, contract, rent) : 0)
  // The estimate goes by listed prices, let or not. A room listed at 300000 and let by its own
  // contract at 280000 adds 300000 here, but 280000 to totalRentMoney.
  const open = rooms.filter(room => isLettable(room) && room.setStatus !== RoomStatus.closed)
  return {
    totalRentMoney,
    totalDeposit: sum(shares.map(({ deposit }) => deposit)),
    difference: leftOf(totalRentMoney),
    estimatedDifference: leftOf(sum(open.map(({ price }) => price))),
  }
}

function tenantOf({ store, me }: Context, room: Room): HouseTenant | undefined {
  const contract = currentContract(store, room.id)
  if (!contract) return undefined
  const customer = customerOf(store, contract)
  const auditStatus = auditStatusOf(store, contract.id)
  return {
    auditStatus,
    auditingAllowObsolete: flag(auditStatus === AuditStatus.passed),
    customerType: customer.type,
    renterName: customer.name,
    renterPhone: phoneFor(me, 'tenant', customer.phone),
    renterManagerName: customer.managerName,
    renterManagerPhone: phoneFor(me, 'tenant', customer.managerPhone),
  }
}

type Tenancy = Pick<
  HouseView,
  | 'bizStatus'
  | 'contractStatus'
  | 'contractId'
  | 'renterContractInfo'
  | 'renterRemainingDays'
  | 'rentDifferenceInfo'
  | 'isHasBook'
  | 'isContractBeSigned'
  | 'isSyncTenant'
  | 'isBillReceivable'
  | 'isBillOverdue'
  | 'isQuitApplyUndone'
  | 'isSubletApplyUndone'
  | 'isChangeApplyUndone'
  | 'isExtendApplyUndone'
  | 'quitApplyTime'
  | 'subletApplyTime'
  | 'changeApplyTime'
  | 'extendApplyTime'
>

/** How the room stands with its tenant. */
export function tenancyOf(context: Context, room: Room, rooms: readonly Room[]): Tenancy {
  const { store } = context
  const contract = currentContract(store, room.id)
  const { isReceivable, isOverdue } = openBills(store, room.id)
  // A room holds a single tag, so at most one of the four application flags is set, and only the
  // time that belongs to it is filled in.
  const { tag } = room
  return {
    bizStatus: businessStatus(store, room),
    contractStatus: contract && tenantStatus(store, contract),
    contractId: contract?.id ?? '',
    renterContractInfo: tenantOf(context, room),
    renterRemainingDays: renterRemainingDays(store, room),
    rentDifferenceInfo: rentDifference(store, rooms),
    isHasBook: flag(isBooked(store, room)),
    isContractBeSigned: flag(contract && !contract.isSigned),
    isSyncTenant: flag(contract?.awaitsConfirmation),
    isBillReceivable: flag(isReceivable),
    isBillOverdue: flag(isOverdue),
    isQuitApplyUndone: flag(tag?.type === TagType.quit),
    isSubletApplyUndone: flag(tag?.type === TagType.sublet),
    isChangeApplyUndone: flag(tag?.type === TagType.roomChange),
    isExtendApplyUndone: flag(tag?.type === TagType.extension),
    quitApplyTime: tag?.type === TagType.quit ? tag.time : undefined,
    subletApplyTime: tag?.type === TagType.sublet ? tag.time : undefined,
    changeApplyTime: tag?.type === TagType.roomChange ? tag.time : undefined,
    extendApplyTime: tag?.type === TagType.extension ? tag.time : undefined,
  }
}

/** What partners hear of it. */
export const noTenancy: Tenancy = {
  contractId: '',
  rentDifferenceInfo: { totalRentMoney: 0, totalDeposit: 0, difference: 0, estimatedDifference: 0 },
  isHasBook: 0,
  isContractBeSigned: 0,
  isSyncTenant: 0,
  isBillReceivable: 0,
  isBillOverdue: 0,
  isQuitApplyUndone: 0,
  isSubletApplyUndone: 0,
  isChangeApplyUndone: 0,
  isExtendApplyUndone: 0,
}
