/*
 * Answers who books, rents, lives in and owns a house, and whether somebody may move in. The three
 * room lists resolve the id through roomsOf, describe each room with toPlace and add the
 * reservation, contract or resident found for it. Tenants and residents are looked up by room,
 * owners by home. The handlers change nothing: they derive each answer from the contracts,
 * reservations and check-ins in the store.
 */
import {
  checkUserLimit,
  getHouseBizContract,
  getHouseBizInfoById,
  judeHouseLeaseSettlement,
  refreshHouseBizInfo,
  validHouseGenderRequire,
  type HouseEntry,
} from '@/areas/houses/api/houses'
import {
  getRoomBookList,
  getRoomOwnerList,
  getRoomRenterList,
  type RoomOwner,
  type RoomPlace,
} from '@/areas/houses/api/records'
import { GenderRequirement } from '@/areas/houses/codes'
import { midnightOf, dateParts } from '@/core/date'
import { answer, fail, type Context } from '../../context'
import { flag } from '../../queries'
import { toRow } from './cells'
import type { Room } from './model'
import { addressOfHome, findHome, findRoom, isHome, isLettable } from './rooms'
import { lockedTypeOf } from './roomLock'
import { headcount, residents } from '../checkIns/actions'
import { currentContract, latestOf } from '../tenantContracts/actions'
import { latestOwnerContract } from '../ownerContracts/state'
import { openReservations } from '../reservations/actions'
import { today } from '../../clock'
import { toCheckIn } from '../checkIns/views'
import { toOwnerContract } from '../ownerContracts/lists'
import { toBooking } from '../reservations/views'
import { toContract } from '../tenantContracts/lists'

/** The rooms that a question about a house is about: the one named, or all of a house that is let by room. */
function roomsOf(context: Context, houseId: string): Room[] {
  // A lettable room answers for itself alone. Otherwise the id stands for a whole home, and the
  // lettable ones among its rooms are returned, which may be none.
  const room = findRoom(context, houseId)
  return isLettable(room) ? [room] : findHome(context, houseId).rooms.filter(isLettable)
}

function toPlace(context: Context, room: Room): RoomPlace {
  const { store } = context
  const entry: HouseEntry = toRow(context, room)
  // The row is spread first, so the fields below it win where names coincide. The address of the
  // shared part is left empty where the room is the home itself.
  return {
    ...entry,
    roomName: room.name,
    pubFullAddress: isHome(room) ? '' : addressOfHome(store, room.home),
    houseType: room.home.houseType,
    lockedType: lockedTypeOf(store, room),
    buildingInfoId: room.home.buildingId,
  }
}

/** Years, months and days that are left until then. */
function timeUntil(from: number, to: number): RoomOwner['betweenDateDTO'] {
  // A date already past gives no value instead of negative numbers; the same day gives zeros
  // throughout.
  if (to < from) return undefined
  const [begin, end] = [dateParts(from), dateParts(to)]
  const day = end.day - begin.day
  // A negative day difference means the last month is not complete, so one month is taken off.
  // From 20 November 2023 to 5 March 2025 the days differ by -15, and the months are 24 + 3 - 11 -
  // 1 = 15, which is 1 year and 3 months.
  const months = (end.year - begin.year) * 12 + end.month - begin.month - (day < 0 ? 1 : 0)
  // Day 0 is the last day of the month before, so this is that month's length. In the example
  // February 2025 has 28 days, and -15 + 28 leaves 13 days.
  const daysBefore = dateParts(midnightOf(end.year, end.month, 0)).day
  return { year: Math.floor(months / 12), mon: months % 12, day: day < 0 ? day + daysBefore : day }
}

export const occupancyHandlers = [
  answer(getRoomBookList, ({ houseId }, context) =>
    roomsOf(context, houseId).map(room => {
      // Only the first open reservation is shown. Without one, spreading undefined adds nothing
      // and the plain place remains.
      const [reservation] = openReservations(context.store, room.id)
      return { ...toPlace(context, room), ...(reservation && toBooking(context, reservation)) }
    }),
  ),

  answer(getRoomRenterList, ({ houseId }, context) =>
    roomsOf(context, houseId).map(room => {
      const contract = currentContract(context.store, room.id)
      const entry = contract && toContract(context, contract)
      // Looked up apart from the contract, so a room can show a resident without a contract or a
      // contract without a resident. Only the first resident is described, which is enough for
      // isCheckedIn.
      const [resident] = residents(context.store, room.id)
      return {
        ...toPlace(context, room),
        isCheckedIn: flag(resident),
        renterContractInfo: entry && { ...entry, contractMainId: entry.id, contractPrice: entry.price },
        houseCheckInInfo: resident && toCheckIn(context, resident),
      }
    }),
  ),

  answer(getRoomOwnerList, ({ houseId }, context) => {
    const { store } = context
    // The owner's contract covers the home, so it is fetched once and repeated on each room in the
    // result. The remaining time is left undefined for an ended contract, even if its end date is
    // still to come.
    const contract = latestOwnerContract(store, findHome(context, houseId).home.id)
    const entry = contract && toOwnerContract(context, contract)
    return roomsOf(context, houseId).map(room => ({
      ...toPlace(context, room),
      ...(contract && {
        ...entry,
        ownerName: entry?.name,
        ownerPhone: entry?.phone,
        betweenDateDTO: contract.ended ? undefined : timeUntil(today(store), contract.end),
      }),
    }))
  }),

  /** The contracts that the operations of a house work on. */
  answer(getHouseBizInfoById, ({ id }, context) => {
    const { store } = context
    const room = findRoom(context, id)
    const contract = currentContract(store, room.id)
    const owner = latestOwnerContract(store, room.home.id)
    const entry = contract && toContract(context, contract)
    // Either part is undefined where there is no such contract, so a vacant room is not an error.
    // Here tenantId is the customer who rents, not the company as in Home. contractId names the
    // current contract, while latestContractId names what latestOf finds from it.
    return {
      renterContract: entry && {
        contractId: entry.id,
        latestContractId: latestOf(store, contract).id,
        deptId: room.home.deptId,
        tenantId: contract.customerId,
        auditStatus: entry.auditStatus,
        auditRelationType: entry.auditRelationType,
        status: entry.status,
        modelType: entry.modelType,
      },
      ownerContract: owner && { auditStatus: toOwnerContract(context, owner).auditStatus, latestContractId: owner.id },
    }
  }),
  answer(getHouseBizContract, ({ houseId }, context) => {
    const contract = currentContract(context.store, findRoom(context, houseId).id)
    // A room without a tenant gets an empty object, not a failure.
    if (!contract) return {}
    const { name: renterName, phone: renterPhone } = toContract(context, contract)
    return { renterName, renterPhone }
  }),
  /** Everything is worked out when it is asked for. */
  answer(refreshHouseBizInfo, () => undefined),
  answer(judeHouseLeaseSettlement, ({ houseId }, context) =>
    flag(currentContract(context.store, findRoom(context, houseId).id)),
  ),

  answer(validHouseGenderRequire, ({ houseId, gender }, context) => {
    const { genderRequire } = findRoom(context, houseId)
    // An unset requirement lets everybody in. The gender is converted because the comparison is
    // strict and it may arrive as text; a missing one becomes NaN, which equals nothing, and is
    // refused where a requirement exists.
    if (genderRequire && genderRequire !== Number(gender))
      fail(genderRequire === GenderRequirement.men ? '该房源限男生入住' : '该房源限女生入住')
  }),
  answer(checkUserLimit, ({ houseId, contractId, houseCheckInId }, context) => {
    const room = findRoom(context, houseId)
    // People who are being edited must not take up their own places. A check-in id leaves out just
    // that check-in; failing that, a contract id leaves out the residents under that contract;
    // with neither, all residents count.
    const others = residents(context.store, room.id).filter(resident =>
      houseCheckInId ? resident.id !== houseCheckInId : !contractId || resident.contractId !== contractId,
    )
    // With a limit of 4 and 3 others, 1 place is left; with 5 others the result is 0, not -1.
    return {
      userLimit: room.userLimit,
      userSurplus: Math.max(room.userLimit - headcount(others), 0),
      breakUserTotal: 0,
      value: 0,
    }
  }),
]
