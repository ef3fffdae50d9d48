/*
 * Answers the house pages' requests for tenant contracts, owner contracts, reservations and
 * check-ins. A handler turns the house or room asked for into room ids, gathers the records by
 * room or home, puts them in order and converts them into entries. The converters add what the
 * records don't hold themselves: the customer, the place, the current status and the approval
 * state. Phone numbers pass through phoneFor with the reader and the kind of record, so new
 * entries should take the same way.
 */
import type {
  BookEntry,
  CheckInEntry,
  ContractBase,
  ContractEntry,
  HouseOrRoom,
  OwnerContractEntry,
  OwnerPeriod,
} from '../../../src/areas/houses/api/records'
import { ownRecord, type Context, type Handlers } from '../../context'
import { flag, page } from '../../queries'
import { anyRoom, addressOf, findRoom, scopeOf } from '../houses/rooms'
import { auditOf } from '../approvals/approvals'
import { checkInStatus, checkInStatusNames, residents } from '../checkIns/actions'
import { openContracts, tenantStatus, tenantStatusNames } from '../tenantContracts/actions'
import { customerOf } from '../people/customers'
import type { CheckIn, OwnerContract, Reservation, TenantContract } from './model'
import { latestOwnerContract, ownerStatus, ownerStatusNames } from '../ownerContracts/actions'
import { phoneFor } from '../people/phones'
import { bookStatus, bookStatusNames, openReservations } from '../reservations/actions'

/**
 * A missing room gives empty texts instead of a failure, so a record whose room cannot be found is
 * still listed.
 */
const placeOf = ({ store }: Context, roomId: string | undefined) => {
  const room = anyRoom(store, roomId)
  return {
    houseId: room?.id ?? '',
    housePid: room?.home.id ?? '',
    roomName: room?.name ?? '',
    fullAddress: room ? addressOf(store, room) : '',
  }
}

/**
 * Builds the entry shared by the contract lists and the base info of a single contract. In the
 * result tenantId is the customer's id, not the company's.
 */
export function toContract(context: Context, contract: TenantContract): ContractEntry {
  const { store, me } = context
  const { id, begin, end, createTime, price, deposit, depositMonth, periodMonth, modelType, contractType } = contract
  const { name, phone, gender, type, managerName, managerPhone } = customerOf(store, contract)
  // The status is computed from the contract at each request, and its name is looked up by the
  // same number; a status without a name would come out undefined.
  const status = tenantStatus(store, contract)
  // The first room stands for the contract. With three rooms the full address becomes the first
  // one followed by 等3套, while roomName still names only the first.
  const { roomName, fullAddress } = placeOf(context, contract.roomIds[0])
  // The approval fields are spread first, so a field of the same name below would replace them.
  return {
    ...auditOf(store, me, contract.approval),
    id,
    contractId: id,
    contractNo: contract.number,
    status,
    statusName: tenantStatusNames[status]!,
    modelType,
    contractType,
    auditingAllowObsolete: flag(contract.approval?.status === 9),
    transitionType: 0,
    deptId: anyRoom(store, contract.roomIds[0])?.home.deptId ?? '',
    tenantId: contract.customerId,
    customerType: type,
    name,
    phone: phoneFor(me, 'tenant', phone),
    gender,
    managerName,
    managerPhone: phoneFor(me, 'tenant', managerPhone),
    roomName,
    fullAddress: contract.roomIds.length > 1 ? `${fullAddress}等${contract.roomIds.length}套` : fullAddress,
    beginTime: begin,
    endTime: end,
    createTime,
    price,
    deposit,
    depositMonth,
    periodMonth,
  }
}

/**
 * Owner phones are shown under the owner rule, not the tenant one. The end date goes out twice, as
 * endTime and ownerEndTime, and the two must stay equal.
 */
export function toOwnerContract({ store, me }: Context, contract: OwnerContract): OwnerContractEntry {
  const { id, begin, end, price, deposit, depositMonth, periodMonth, mode } = contract
  const { name, phone, managerName, managerPhone } = customerOf(store, contract)
  const status = ownerStatus(store, contract)
  return {
    ...auditOf(store, me, contract.approval),
    id,
    contractNo: contract.number,
    status,
    statusName: ownerStatusNames[status]!,
    name,
    phone: phoneFor(me, 'owner', phone),
    managerName,
    managerPhone: phoneFor(me, 'owner', managerPhone),
    beginTime: begin,
    endTime: end,
    ownerEndTime: end,
    price,
    deposit,
    depositMonth,
    periodMonth,
    ownerContractMode: mode,
    breakIsSyncTenant: 0,
    breakIsSign: 0,
  }
}

/**
 * The place is spread before the reservation's own fields, so id is the reservation's, while the
 * room is found in houseId. The status is computed anew here as well.
 */
export function toBooking(context: Context, reservation: Reservation): BookEntry {
  const { store, me } = context
  const { id, signDate, money, createTime } = reservation
  const { name, phone, gender, certificateType, certificateNo } = customerOf(store, reservation)
  const status = bookStatus(store, reservation)
  return {
    ...auditOf(store, me, reservation.approval),
    ...placeOf(context, reservation.roomId),
    id,
    gender,
    name,
    phone: phoneFor(me, 'reservation', phone),
    certificateType,
    certificateNo,
    bookStatus: status,
    bookStatusName: bookStatusNames[status]!,
    signDate,
    money,
    createTime,
    picList: [],
  }
}

/**
 * Combines the resident with the contract he lives under. The resident's phone follows the
 * check-in rule and the lessee's the tenant rule, so the same person may be shown differently in
 * the two places.
 */
export function toCheckIn(context: Context, resident: CheckIn): CheckInEntry {
  const { store, me } = context
  const { id, begin, end, ended, contractId, periodMonth } = resident
  const { name, phone, gender } = customerOf(store, resident)
  // The contract may be absent. Then modelType and renterContract stay undefined, while contractId
  // is passed on as stored.
  const contract = store.business.contracts.get(contractId)
  const lessee = contract && customerOf(store, contract)
  const status = checkInStatus(resident)
  // An actual end is reported only for a resident who left; one ended in another way has none.
  return {
    ...auditOf(store, me, resident.approval),
    ...placeOf(context, resident.roomId),
    id,
    name,
    phone: phoneFor(me, 'checkIn', phone),
    gender,
    status,
    statusName: checkInStatusNames[status]!,
    beginTime: begin,
    endTime: end,
    actualEndTime: ended?.how === 'left' ? ended.time : undefined,
    modelType: contract?.modelType,
    contractId,
    renterContract: contract &&
      lessee && {
        id: contract.id,
        name: lessee.name,
        phone: phoneFor(me, 'tenant', lessee.phone),
        beginTime: contract.begin,
        endTime: contract.end,
      },
    periodMonth,
    deduction: 1,
  }
}

/**
 * A contract for several rooms is gathered once per room, and the Set drops the repeats. It
 * compares by identity, so it must get the stored records and not converted entries, which are new
 * objects each time. The input array is left in its order, since the sort works on a copy.
 */
export const newestFirst = <Row extends { createTime: number }>(rows: Row[]): Row[] =>
  [...new Set(rows)].sort((one, other) => other.createTime - one.createTime)

/**
 * The room lookup leads to the home, whose id the owner contracts are filed under. Both list paths
 * for owner contracts share this.
 */
const ownerContracts = (context: Context, housePid: string) => {
  const { home } = findRoom(context, housePid)
  return newestFirst([...context.store.business.ownerContracts.by('home', home.id)]).map(contract =>
    toOwnerContract(context, contract),
  )
}

/** Tenants may come a little before the owner's contract begins, and never stay beyond it. */
const EARLY_DAYS = 7

export const houseContractHandlers: Handlers = {
  '/app2b/house/renter_contract_list': (query: HouseOrRoom, context) => {
    // A contract over three rooms of the scope appears three times here; newestFirst reduces it to
    // one before conversion.
    const contracts = scopeOf(context, query).flatMap(id => context.store.business.contracts.by('room', id))
    return newestFirst(contracts).map(contract => toContract(context, contract))
  },
  '/app2b/house/list_no_break_by_house_id': ({ id }: { id: string }, context) =>
    openContracts(context.store, findRoom(context, id).id).map(contract => toContract(context, contract)),
  '/app2b/house/list_no_break_by_house_pid': ({ id }: { id: string }, context) => {
    // Repeats are dropped here too, but the contracts stay in the order of the rooms instead of
    // newest first.
    const contracts = scopeOf(context, { housePid: id }).flatMap(roomId => openContracts(context.store, roomId))
    return [...new Set(contracts)].map(contract => toContract(context, contract))
  },
  '/app2b/renter_contract/view_base_info': ({ id }: { id: string }, context): ContractBase =>
    toContract(context, ownRecord(context, context.store.business.contracts.get(id), '合同不存在')),

  '/app2b/owner_contract/list_contract_simple_for_house': ({ housePid }: { housePid: string }, context) =>
    ownerContracts(context, housePid),
  '/app2b/owner_contract/list_contract_simple_by_housePId': ({ housePid }: { housePid: string }, context) =>
    ownerContracts(context, housePid),
  '/app2b/owner_contract/get_period': ({ housePid }: { housePid: string }, context): OwnerPeriod | undefined => {
    // Without an owner contract the answer is undefined and sets no limits. Otherwise the early
    // start is allowed by EARLY_DAYS and a late end is refused.
    const contract = latestOwnerContract(context.store, findRoom(context, housePid).home.id)
    return (
      contract && {
        beginTime: contract.begin,
        endTime: contract.end,
        isEarlyBegin: 1,
        earlyBeginDay: EARLY_DAYS,
        isLateEnd: 0,
      }
    )
  },

  '/app2b/house/house_book_list': (query: HouseOrRoom, context) => {
    // A reservation names a single room, so the scope's rooms are searched one by one and the
    // results joined before sorting.
    const reservations = scopeOf(context, query).flatMap(id => context.store.business.reservations.by('room', id))
    return newestFirst(reservations).map(reservation => toBooking(context, reservation))
  },
  '/app2b/house/list_open_book': ({ houseId }: { houseId: string }, context) =>
    openReservations(context.store, findRoom(context, houseId).id).map(reservation => toBooking(context, reservation)),

  '/app2b/house_check_in/list': (query: Partial<HouseOrRoom> & { current: number; size: number }, context) => {
    // Sorting happens over the whole scope before the page is cut, so that consecutive pages
    // continue one order.
    const found = scopeOf(context, query).flatMap(id => context.store.business.checkIns.by('room', id))
    return page(
      newestFirst(found).map(resident => toCheckIn(context, resident)),
      query,
    )
  },
  '/app2b/house/list_checked_in_by_house_id': ({ id }: { id: string }, context) =>
    residents(context.store, findRoom(context, id).id).map(resident => ({
      id: resident.id,
      name: customerOf(context.store, resident).name,
    })),
  '/app2b/house_check_in_person/get_list_by_house_id': ({ id }: { id: string }, context) =>
    residents(context.store, findRoom(context, id).id).map(resident => {
      // Goes through toCheckIn to get the phone as this reader may see it; reading it from the
      // customer directly would skip phoneFor.
      const { name, phone } = toCheckIn(context, resident)
      return { id: resident.id, name, phone }
    }),
}
