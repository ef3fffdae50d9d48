/*
 * Finds the rooms that can be let now or soon and returns them as a sorted list or as a diagram by
 * project or community. Both handlers go through select, which starts from offeredRooms, works out
 * each room's vacancy and applies the query's filters. The list turns the result into rows; the
 * diagram groups it first and lets toGroup split each group into units and, in centralized houses,
 * floors. Vacancy is worked out from the room's lock, status and contract on each call and is not
 * stored.
 */
import { diagramVacantHouseQuick, listVacantHouseQuick, type VacancyGroup, type VacancyQuery } from '@/areas/maps/api'
import { TenantStatus } from '@/areas/tenantContracts/codes'
import { Vacancy } from '@/areas/maps/codes'
import { RoomStatus } from '@/areas/houses/codes'
import type { HouseRow } from '@/areas/houses/api/board'
import { daysBetween } from '@/core/date'
import { today } from '../../clock'
import { answer, type Context } from '../../context'
import type { Store } from '../../store'
import { currentContract, tenantStatus } from '../tenantContracts/actions'
import { byDoor, groupBy, natural, pageOf, unitOf } from '../houses/boards'
import { toRow } from '../houses/cells'
import { matcher } from '../houses/criteria'
import type { Room } from '../houses/model'
import { communityOf, isCentralized, lettableRooms, partnerRooms } from '../houses/rooms'
import { availableFrom, sortRooms } from '../houses/sorting'
import { lockOf } from '../houses/roomLock'
import { statusOf, vacantDays } from '../houses/state'

/** Why a room can be let now or soon; nothing for all others, and for those that somebody has locked. */
function vacancyOf(store: Store, room: Room): Vacancy | undefined {
  if (lockOf(store, room)) return undefined
  const status = statusOf(store, room)
  if (status === RoomStatus.vacant) return Vacancy.vacant
  if (status === RoomStatus.configuring) return Vacancy.configuring
  // The room is neither vacant nor being configured, so its current contract decides. A contract
  // that is neither moving out nor expired gives no vacancy.
  const contract = currentContract(store, room.id)
  const lease = contract && tenantStatus(store, contract)
  return lease === TenantStatus.movingOut
    ? Vacancy.endsSoon
    : lease === TenantStatus.expired
      ? Vacancy.expired
      : undefined
}

type MoveIn = Pick<VacancyQuery, 'fewDays'>

/** Empty now, or empty within so many days. */
export function isFreeWithin(store: Store, room: Room, { fewDays }: MoveIn): boolean {
  const vacancy = vacancyOf(store, room)
  if (vacancy === Vacancy.vacant) return true
  // Without fewDays, or with 0, just the vacant rooms count. Otherwise a room that is being
  // configured, ending soon or expired counts if its date is near enough: available in 12 days
  // passes for fewDays 30 but not for 10.
  return (
    Boolean(fewDays) &&
    vacancy !== undefined &&
    daysBetween(today(store), availableFrom(store, room)) <= Number(fewDays)
  )
}

/** The company's rooms, and what its partners have empty. */
export function offeredRooms(context: Context): Room[] {
  // A partner's room that is ending soon or being configured is left out here, while the company's
  // own rooms come back whatever their state. Callers that need vacancies must still filter, as
  // select does.
  const ofPartners = partnerRooms(context).filter(room => vacancyOf(context.store, room) === Vacancy.vacant)
  return [...lettableRooms(context), ...ofPartners]
}

function select(context: Context, query: VacancyQuery): Room[] {
  const { store } = context
  // The fields named here are handled below; whatever remains in criteria goes to the shared room
  // matcher. A new query field therefore reaches the matcher unless it is taken out here.
  const { statusList, forewarningVacantDay, fewDays, externalHouseTypeList, houseType, ...criteria } = query
  // Accepts one status or a list. Empty values go before the conversion, since Number('') is 0 and
  // would turn "no choice" into a filter that matches nothing.
  const statuses = [statusList ?? []].flat().filter(Boolean).map(Number)
  const typeLists = [externalHouseTypeList, houseType]
  const isWanted = matcher(store, criteria)
  return offeredRooms(context).filter(room => {
    const vacancy = vacancyOf(store, room)
    if (!vacancy || (statuses.length && !statuses.includes(vacancy)) || !isWanted(room)) return false
    // A room must pass both type lists; an absent or empty list lets all types through.
    if (typeLists.some(types => types?.length && !types.includes(room.home.houseType))) return false
    if (fewDays && !isFreeWithin(store, room, { fewDays })) return false
    const days = vacantDays(store, room)
    // Choosing any warning level also excludes rooms that aren't vacant yet. Both ends count: a
    // level of 10 to 20 takes a room on its 10th and on its 20th vacant day, and one matching
    // level is enough.
    return (
      !forewarningVacantDay?.length ||
      (vacancy === Vacancy.vacant &&
        forewarningVacantDay.some(level => level.vacantDayMin <= days && days <= level.vacantDayMax))
    )
  })
}

/**
 * Rooms outside a project fall back to their community, so one diagram can mix both kinds of
 * group.
 */
const groupId = ({ home }: Room) => home.projectId ?? home.communityId

/**
 * Needs at least one room. The first room's home speaks for the whole group: its name, its area
 * and whether the floors are shown.
 */
function toGroup(context: Context, rooms: Room[]): VacancyGroup {
  const { home } = rooms[0]!
  const { areaName, name } = communityOf(context.store, home)
  const toRows = (part: Room[]): HouseRow[] => part.map(room => toRow(context, room))
  // Sorted by unit and then by door before grouping, so that units, floors and rooms come out in
  // reading order. toSorted leaves the given array as it was.
  const inOrder = rooms.toSorted((one, other) => natural(unitOf(one), unitOf(other)) || byDoor(one, other))
  return {
    groupId: groupId(rooms[0]!),
    groupName: context.store.houses.projects.get(home.projectId)?.name ?? name,
    areaName,
    typeGroupList: groupBy(inOrder, unitOf).map(unitRooms => {
      // The unit part is dropped when unit is an empty string: building 3 with unit 2 reads 3栋2单元,
      // without a unit 3栋.
      const { buildingNo, unit } = unitRooms[0]!.home
      return {
        buildingUnitName: `${buildingNo}栋${unit && `${unit}单元`}`,
        houseRoomList: isCentralized(home) ? [] : toRows(unitRooms),
        floorGroupList: isCentralized(home)
          ? groupBy(unitRooms, room => String(room.home.floor)).map(floorRooms => ({
              floorName: `${floorRooms[0]!.home.floor}层`,
              roomNum: floorRooms.length,
              houseRoomList: toRows(floorRooms),
            }))
          : [],
      }
    }),
  }
}

export const vacancyHandlers = [
  answer(listVacantHouseQuick, (query, context) =>
    pageOf(sortRooms(context.store, select(context, query), query), query, room => toRow(context, room)),
  ),
  answer(diagramVacantHouseQuick, (query, context) =>
    pageOf(groupBy(select(context, query), groupId), query, rooms => toGroup(context, rooms)),
  ),
]
